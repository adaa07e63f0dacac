import { watch } from 'vue'
import { type Flags, type Reply, request } from '@/calls/request'
import { COMMON_ACCOUNT } from '@/cloud-account'
import type { CloudAccount } from '@/runtime/download-plugin'
import type { LocalVideo } from '@/runtime/video/CCView.vue'
import type { Chapter } from '@/store/records'
import { useSchool } from '@/store/school'
import { sameId } from '@/utils/ids'

export interface CCSdkSession {
  sdkSid: string
  /** In seconds. */
  expire: number
}

/** A session of the video-cloud account `uid`, and for how many seconds it lasts. In `options` the patience of who waits. */
export const getCCSdkSid = ({ uid }: { uid: string }, flags?: Flags, options?: { timeout: number }): Promise<Reply<CCSdkSession>> =>
  request(`/api-pro/school/org/getCCSdkSid?userid=${encodeURIComponent(uid)}`, { data: { uid }, ...options }, flags)

/** The accounts come after the school's settings, some time after the app has begun. */
function untilKnown(signal: AbortSignal): Promise<void> {
  const school = useSchool()
  return new Promise((resolve, reject) => {
    const unwatch = watch(() => school.areAccountsRead, (are) => are && resolve(), { immediate: true })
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
}

/** The account that a lesson belongs to; its id is empty where the school has none. */
export async function accountOf({ isLeader, serviceProvider }: CloudLesson, signal: AbortSignal): Promise<CloudAccount> {
  await untilKnown(signal)
  const { ccOrgAppId, ccOrgSecret, ccLeaderAppId, ccLeaderSecret } = useSchool().ccPlay
  const account = sameId(isLeader, 0) ? { userId: ccOrgAppId, apiKey: ccOrgSecret } : { userId: ccLeaderAppId, apiKey: ccLeaderSecret }
  return sameId(serviceProvider, COMMON_SERVICE) ? { ...account, userId: COMMON_ACCOUNT } : account
}
