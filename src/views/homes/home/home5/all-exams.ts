/*
 * Builds five lists whose parameters name no exam or major. All go through one helper that passes
 * parameters on while `isOpen` is true and gives undefined otherwise, which holds the request
 * back.
 */
import type { Params } from '@/calls'
import { useRows, type Call } from '@/page'
import { getCourses } from '@/services/course/catalogue'
import { COURSE_TYPE, selectLatelyLivelist } from '@/services/course/courses'
import { getHotNews } from '@/services/school/news'
import { useSession } from '@/store/session'

/** The lists of the home page about no exam in particular, asked for only while they are open. */
export function useAllExams(isOpen: () => boolean) {
  const session = useSession()
  // `isOpen` and `params` run inside the callback, so the open state and `session.uid` are read
  // afresh whenever parameters are worked out.
  const rows = <Row>(call: Call<Row[]>, params: () => Params) => useRows(call, () => (isOpen() ? params() : undefined), { stays: true })
  return {
    lives: rows(selectLatelyLivelist, () => ({ userId: session.uid, topSize: 20 })),
    lectures: rows(getCourses, () => ({ userId: session.uid, courseType: COURSE_TYPE.lecture })),
    packages: rows(getCourses, () => ({ courseType: COURSE_TYPE.package, homePage: 1 })),
    basics: rows(getCourses, () => ({ courseType: COURSE_TYPE.basic, homePage: 1 })),
    news: rows(getHotNews, () => ({ pageSize: 3 })),
  }
}
