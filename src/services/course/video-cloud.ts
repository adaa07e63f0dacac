import { type Flags, type Reply, request } from '@/calls/request'

/** A session of the video-cloud account `uid`, and for how many seconds it lasts. */
export const getCCSdkSid = ({ uid }: { uid: string }, flags?: Flags): Promise<Reply<{ sdkSid: string; expire: number }>> =>
  request(`/api-pro/school/org/getCCSdkSid?userid=${encodeURIComponent(uid)}`, { data: { uid } }, flags)
