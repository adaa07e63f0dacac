import type { PagePath, QueryInput } from '@/runtime'
import { useDownloads } from '@/store/downloads'
import { sameId, type Id } from '@/utils/ids'

const PAGES = '/packages/course/views/downloadPage'

/** Where a course, or a package, can be studied without a network; undefined when none of its lessons lies on the phone. */
export function offlinePage(id: Id | undefined): [to: PagePath, query: QueryInput] | undefined {
  const lessons = useDownloads().downloadArr.filter(({ courseId, selectCourseId }) => sameId(selectCourseId, id) || sameId(courseId, id))
  const [course, other] = new Set(lessons.map(({ selectCourseId }) => String(selectCourseId)))
  if (other) return [`${PAGES}/downloadPage`, { noNet: 1 }]
  return course ? [`${PAGES}/courseInfo/courseInfo`, { id: course }] : undefined
}
