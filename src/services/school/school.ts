import { callGate, getServerUrl, orNothing, readAs, readReply, requestShop, type Params, type Reads, type Reply } from '@/calls'
import { config } from '@/config'
import { events, httpRequest, log, quietLine, storage, systemFacts, tabBar, untilFetched, userAgent } from '@/runtime'
import { useLearner } from '@/store/learner'
import type { MajorCategory, OrgInfo, ShareInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { pause } from '@/utils/time'

/** A school's settings with its major tree. */
export interface SchoolAnswer {
  orgConfig: OrgInfo
  orgDeptId: Id
  childOrgId?: Id | null
  majors?: MajorCategory[]
  /** The years that stand below every category of public courses. */
  zjAllYears?: string[]
}

const reads: Reads<SchoolAnswer> = { orgConfig: { auditionType: 'number', isPay: 'number', isShowPrimaryPrice: 'number', isSysUpdating: 'number' } }

const TIMEOUT = 10_000
/** Of a later try: on a line that needs longer it gets through. */
export const LONGER_TIMEOUT = 30_000
/** Between two tries to load a school, in ms; the last one goes on. */
const PAUSES = [1000, 3000, 10_000, 30_000]

function withYears(majors?: MajorCategory[] | null, years?: string[] | null): MajorCategory[] {
  const children = (years ?? []).map((year) => ({ value: Number(year), label: year }))
  return (rowsIn(majors) ?? []).map((category) => (category.code === 'gx' ? { ...category, children } : category))
}

/** Nothing plays before the first screen stands. */
async function applyVideoAccounts({ ccLeaderAppId, ccOrgAppId, quoteId }: OrgInfo, id: Id): Promise<void> {
  await quietLine()
  const { decryptAes } = await untilFetched(() => import('@/runtime/ciphers'))
  const school = useSchool()
  // The learner may have gone on to another one.
  if (!sameId(id, school.served)) return
  try {
    const decrypt = (text?: string): string => (text ? decryptAes(text, config.aes, config.aes) : '')
    const [ccLeaderSecret = null, ccOrgSecret = null] = JSON.parse(decrypt(quoteId) || '[]') as string[]
    const accounts = { ccLeaderAppId: decrypt(ccLeaderAppId), ccLeaderSecret, ccOrgAppId: decrypt(ccOrgAppId), ccOrgSecret }
    if (accounts.ccOrgAppId === school.ccPlay.ccOrgAppId) return
    school.setCCPlay(accounts)
    events.emit('ccPlayUpdate')
  } catch (error) {
    log.error('video accounts', error)
  } finally {
    school.setAccountsOf(id)
    const { ccLeaderAppId, ccOrgAppId } = school.ccPlay
    school.setLastAccounts({ orgDeptId: id, ccLeaderAppId, ccOrgAppId })
  }
}

/** Without the school's own settings its name is shared. */
async function loadShare(): Promise<void> {
  const share = await requestShop.get<Partial<ShareInfo> | null>('share', {}, { quiet: true }).catch(orNothing)
  if (share) useSchool().setShare(share)
}

/** In review mode a school hides what is for sale, for exactly the version that is being reviewed. The number 0 says nothing of it. */
const isReviewed = ({ isOrgShow, version }: OrgInfo): boolean => isOrgShow === '0' && sameId(version, systemFacts().appVersionCode)

/** The one place where a school's answer becomes the app's school. */
export function applySchool({ orgConfig, orgDeptId, childOrgId, majors, zjAllYears }: SchoolAnswer): void {
  const school = useSchool()
  const hadNone = school.hasNone
  void applyVideoAccounts(orgConfig, childOrgId || orgDeptId)
  school.setOrgDeptId(orgDeptId)
  school.setChildOrgId(childOrgId || '')
  if (childOrgId) school.setLockOrgId(orgDeptId)
  useLearner().setMajorDicts(withYears(majors, zjAllYears))
  school.setMajorsOf(school.served)
  school.setSettingsOf(school.served)
  school.setOrgInfo(orgConfig)
  school.setIsAuditHide(isReviewed(orgConfig) ? 1 : 0)
  if (school.hasNone) tabBar.visible = false
  else if (hadNone) tabBar.visible = Boolean(storage.get('startFlag'))
  void loadShare()
}

/** "refused": the service knows no such school; undefined: nobody could tell. */
export type Found = SchoolAnswer | 'refused' | undefined

/** Whatever else it says may come of a service in trouble. */
const saysUnknown = ({ code, msg }: Reply): boolean => code === 404 || /不存在/.test(`${msg}`)

async function ask(path: string, data: Params, timeout = TIMEOUT, isNo = saysUnknown): Promise<Found> {
  const url = `${getServerUrl()}/api-pro/school/org/${path}`
  const answer = await httpRequest<Reply<SchoolAnswer>>({ url, data, timeout }).catch(() => null)
  if (answer?.status !== 200 || !isRecord(answer.body)) return undefined
  const reply = readReply<Reply<SchoolAnswer>>(answer.body)
  const { code, data: found } = reply
  if (code !== 200) return code !== undefined && isNo(reply) ? 'refused' : undefined
  return isRecord(found) && found.orgDeptId && isRecord(found.orgConfig) ? readAs(found, reads) : undefined
}

const whoAsks = (orgDeptId: Id, childOrgId: Id | null = ''): Params => ({
  orgDeptId,
  childOrgId: childOrgId ?? '',
  deviceId: systemFacts().deviceId,
  userAgent: userAgent(),
})

/** The settings of a school by its id. Those of another school are no answer. */
export async function findSchool(id: Id, timeout?: number): Promise<Found> {
  const { childOrgId } = useSchool()
  const found = await ask('getOrgInfo', { ...whoAsks(id, sameId(id, childOrgId) ? childOrgId : ''), siteType: config.siteType }, timeout)
  return id && typeof found === 'object' && ![found.orgDeptId, found.childOrgId].some((own) => sameId(own, id)) ? undefined : found
}

/** Any refusal is about the name, which the learner has typed. */
export const findSchoolByName = (name: string): Promise<Found> =>
  ask(`getOrgInfoByName?orgName=${encodeURIComponent(name)}`, whoAsks(useSchool().served), TIMEOUT, () => true)

/** The learner has found this school: the app stays with it. */
export function enterSchool(found: SchoolAnswer): void {
  applySchool(found)
  useSchool().setLockOrgId(found.orgDeptId)
}

/** The app stays with this school from now on, and asks for its settings until they are there. */
export function moveToSchool(id: Id): void {
  const school = useSchool()
  school.setChildOrgId('')
  school.setOrgDeptId(id)
  school.setLockOrgId(id)
  void getOrgInfo()
}

/** The service no longer knows the app's own school, whose members are none of another one's. */
function giveWay(): void {
  const { lockOrgId, served } = useSchool()
  const other = [lockOrgId, config.lockOrgId].find((id) => id && !sameId(id, served))
  if (!other) return
  useSession().clearUserInfo({ hasLapsed: true })
  moveToSchool(other)
}

async function askForSettings(id: Id, timeout?: number): Promise<Found> {
  const school = useSchool()
  const found = await findSchool(id, timeout)
  // The app has changed to another school meanwhile.
  if (!sameId(id, school.served)) return undefined
  if (typeof found === 'object') applySchool(found)
  return found
}

let asked: { id: Id; found: Promise<Found> } | undefined

/** Asks for the settings of the app's school, once for all who wait for them. */
export function loadSchool(timeout?: number): Promise<Found> {
  const id = useSchool().served
  if (!asked || !sameId(asked.id, id)) {
    const own = { id, found: askForSettings(id, timeout).finally(() => (asked = asked === own ? undefined : asked)) }
    asked = own
  }
  return asked.found
}

let newestLoad = 0

/**
 * Loads the settings of the app's school, and goes on trying while none have arrived in this run. Other calls wait for
 * the first try, and only while this phone knows nothing of the school.
 */
export async function getOrgInfo(): Promise<void> {
  const own = ++newestLoad
  const school = useSchool()
  let found = await (school.isKnown ? loadSchool() : callGate.during(() => loadSchool()))
  for (let tries = 0; !school.isLoaded && own === newestLoad; tries++) {
    const isRefused = found === 'refused'
    await pause(PAUSES[tries] ?? PAUSES.at(-1)!)
    if (own !== newestLoad) return
    found = await loadSchool(LONGER_TIMEOUT)
    // Said once may be a slip.
    if (isRefused && found === 'refused') giveWay()
  }
}
