import { change, endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** A kind of message about an exam. */
export interface SubscribeRoutine {
  id: Id
  name: string
  /** By which the phone asks for the permission. */
  tempId: string
}

/** With `isSubscribe` 1 those still to be had, with 0 the member's own. */
export const subscribeRoutine = endpoint<SubscribeRoutine[]>('POST', '/api-pro/school/member/subscribe/routine')
export const subscribeAdd = change('POST', '/api-pro/school/member/subscribe/add', { repeats: true })
