import { toast, usePage } from '@/runtime'
import { offlinePage } from '@/services/downloads/offline-page'
import type { Id } from '@/utils/ids'
import { GONE, loadData } from './course-info'

/**
 * Loads the course that a page is about. Where there is none any more, no other try would help: the page closes and says so,
 * unless the learner has lessons of it on the phone.
 */
export function courseOrLeave(): typeof loadData {
  const page = usePage()
  let isHere = false
  return async (params, flags) => {
    const reply = await loadData(params, flags)
    isHere ||= reply.code === 200
    if (reply.code === GONE && !isHere && !offlinePage(params.courseId as Id) && page.isFront()) {
      void toast(reply.msg!)
      await page.back()
    }
    return reply
  }
}
