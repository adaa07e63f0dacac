import { watch } from 'vue'
import { request, type Flags } from '@/calls'
import { COMMON_ACCOUNT } from '@/cloud-account'
import type { CloudAccount } from '@/runtime/download-plugin'
import type { LocalVideo } from '@/runtime/video/CCView.vue'
import type { CcPlay, Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { sameId } from '@/utils/ids'
import { pause } from '@/utils/time'

export interface CCSdkSession {
  sdkSid: string
  /** In seconds. */
  expire: number
}

/** A session of the video-cloud account `uid`, and for how many seconds it lasts. In `options` the patience of who waits. */
export const getCCSdkSid = async ({ uid }: { uid: string }, flags?: Flags, options?: { timeout: number }): Promise<CCSdkSession> =>
  (await request<CCSdkSession>(`/api-pro/school/org/getCCSdkSid?userid=${encodeURIComponent(uid)}`, { data: { uid }, ...options }, flags)).data

/** In ms. Who wants to watch a film hears after so long that there are no accounts. */
const PATIENCE = 15_000

/** The accounts come after the school's settings, some time after the app has begun. */
function untilKnown(signal: AbortSignal): Promise<void> {
  const school = useSchool()
  return new Promise((resolve, reject) => {
    const unwatch = watch(
      () => school.areAccountsRead,
      (are) => are && resolve(),
      { immediate: true },
    )
    signal.addEventListener('abort', () => {
      unwatch()
      reject(signal.reason)
    })
  })
}

/** Its lessons all lie in one account of the platform. */
export const COMMON_SERVICE = 11

export type CloudLesson = Pick<Chapter, 'isLeader' | 'serviceProvider'>

/** A lesson that the video cloud's player plays. */
export interface CloudVideo extends CloudLesson {
  videoId: string
  /** It lies on the phone, where the download plugin has put it: it needs neither session nor network. */
  playLocalVideoInfo?: LocalVideo
  /** It plays while the school is still asked whether it may be watched: settles with the answer. */
  said?: Promise<unknown>
}

/** Its id is empty where the school has none. */
function accountIn({ ccOrgAppId, ccLeaderAppId }: Pick<CcPlay, 'ccOrgAppId' | 'ccLeaderAppId'>, { isLeader, serviceProvider }: CloudLesson): string {
  if (sameId(serviceProvider, COMMON_SERVICE)) return COMMON_ACCOUNT
  return sameId(isLeader, 0) ? ccOrgAppId : ccLeaderAppId
}

/** The account that a lesson belongs to. */
export async function accountOf(lesson: CloudLesson, signal: AbortSignal): Promise<CloudAccount> {
  await untilKnown(signal)
  const { ccPlay } = useSchool()
  return { userId: accountIn(ccPlay, lesson), apiKey: sameId(lesson.isLeader, 0) ? ccPlay.ccOrgSecret : ccPlay.ccLeaderSecret }
}

/** Its id alone, for whoever waits in front of a film: as the last run knew it, until the school's settings are there. */
export async function accountIdOf(lesson: CloudLesson, signal: AbortSignal): Promise<string> {
  const school = useSchool()
  const { areAccountsRead, lastAccounts, served } = school
  if (!areAccountsRead && lastAccounts && sameId(lastAccounts.orgDeptId, served)) return accountIn(lastAccounts, lesson)
  await Promise.race([untilKnown(signal), pause(PATIENCE)])
  return accountIn(school.ccPlay, lesson)
}
