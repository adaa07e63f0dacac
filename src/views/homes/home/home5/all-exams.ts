import { useRows } from '@/page/answers'
import { getCourses } from '@/services/course/catalogue'
import { COURSE_TYPE, selectLatelyLivelist } from '@/services/course/courses'
import { getHotNews } from '@/services/school/news'
import { useSession } from '@/store/session'

/** The lists of the home page about no exam in particular, asked for while they are open. */
export function useAllExams(isOpen: () => boolean) {
  const session = useSession()
  const whileOpen = (params: () => object) => () => (isOpen() ? { ...params() } : undefined)
  const courses = (params: () => object) => useRows(getCourses, whileOpen(params), { stays: true })
  return {
    lives: useRows(selectLatelyLivelist, whileOpen(() => ({ userId: session.uid, topSize: 20 })), { stays: true }),
    lectures: courses(() => ({ courseType: COURSE_TYPE.lecture, userId: session.uid })),
    packages: courses(() => ({ courseType: COURSE_TYPE.package, homePage: 1 })),
    basics: courses(() => ({ courseType: COURSE_TYPE.basic, homePage: 1 })),
    news: useRows(getHotNews, whileOpen(() => ({ pageSize: 3 })), { stays: true }),
  }
}
