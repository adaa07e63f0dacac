import { events, log, storage } from '@/runtime'
import { getCCSdkSid } from '@/services/course/video-cloud'
import { GENERIC_SCHOOL, useSchool } from '@/store/school'
import { sameId } from '@/utils/ids'
import { overBreaks, whileWanted } from './network'
import { downloadEngine } from './own-engine'

/** Names the quality that is downloaded when the learner has chosen none. */
const QUALITY = 20

export const chosenQuality = (): number => Number(storage.get('curDefinitionQuality')) || QUALITY

/** By account, when its session is renewed. */
const renewals = new Map<string, ReturnType<typeof setTimeout>>()

/** Hands the plugin a session of an account, and another one whenever that has run out. */
export async function authorise(accountId: string, signal = new AbortController().signal): Promise<void> {
  const { sdkSid, expire } = await overBreaks(signal, () => whileWanted(signal, getCCSdkSid({ uid: accountId }, { quiet: true })))
  if (!sdkSid) throw new Error('no session id')
  downloadEngine()?.setSdkSid(accountId, sdkSid)
  clearTimeout(renewals.get(accountId))
  // A timer can't wait for weeks.
  const seconds = Math.min(Math.max(expire || 0, 60), 86_400)
  const renewal = setTimeout(() => void authorise(accountId).catch(log.error), seconds * 1000)
  renewals.set(accountId, renewal)
}

/** Makes the plugin ready for the school's accounts. */
async function downLoadInit(): Promise<void> {
  const { ccPlay, orgDeptId } = useSchool()
  const engine = downloadEngine()
  if (!engine || !ccPlay.ccLeaderAppId) return
  const accounts = (sameId(orgDeptId, GENERIC_SCHOOL) ? [] : [ccPlay.ccOrgAppId]).concat(ccPlay.ccLeaderAppId)
  await Promise.allSettled(accounts.map((id) => authorise(id)))
  engine.init({ userId: accounts[0]!, apiKey: null })
}

/** The accounts come with the school's settings, and change with the school. */
export function followAccounts(): void {
  events.on('ccPlayUpdate', () => void downLoadInit())
  void downLoadInit()
}
