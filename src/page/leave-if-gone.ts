import type { Params } from '@/calls/request'
import { toast, usePage } from '@/runtime'
import type { Call } from './answers'

/** The code of a record that the service doesn't have, or no longer. */
export const GONE = 404

/**
 * Loads the record that a page is about. Where there is none any more, no other try would help: the page closes and says so,
 * unless it has something else to show.
 */
export function leaveIfGone<Data>(call: Call<Data>, hasOther: (params: Params) => boolean = () => false): Call<Data> {
  const page = usePage()
  let isHere = false
  return async (params, flags) => {
    const reply = await call(params, flags)
    isHere ||= reply.code === 200
    if (reply.code === GONE && !isHere && !hasOther(params) && page.isFront()) {
      void toast(reply.msg!)
      await page.back()
    }
    return reply
  }
}
