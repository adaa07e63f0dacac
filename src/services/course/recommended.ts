import type { Flags, Params, Reply } from '@/calls'
import { getMyCourseList } from '@/services/learning/my-courses'
import { useSession } from '@/store/session'
import { rowsIn } from '@/utils/records'
import { getCatalogue } from './catalogue'
import { getCourseInfo } from './course-info'
import { COURSE_TYPE, type Course } from './courses'

const EXPIRED = 0

/** What the member can study, also as a part of a package; undefined when nobody can tell. */
async function ownIds(flags?: Flags): Promise<Set<string> | undefined> {
  const { isLogin, uid } = useSession()
  if (!isLogin) return new Set()
  const { code, rows } = await getMyCourseList({ userId: uid, pageNum: 1, pageSize: 100 }, flags)
  if (code !== 200) return undefined
  const own = (rowsIn(rows) ?? []).filter(({ isValid }) => isValid !== EXPIRED)
  const packages = own.filter(({ courseType }) => courseType === COURSE_TYPE.package)
  const answers = await Promise.all(packages.map(({ courseId }) => getCourseInfo({ courseId }, flags)))
  if (answers.some(({ code }) => code !== 200)) return undefined
  const members = answers.flatMap(({ data }) => (data ? [...data.courses, ...data.lives, ...data.relevanceCourses] : []))
  return new Set([...own, ...members].map(({ courseId }) => String(courseId)))
}

/** Courses of the catalogue that the member doesn't have yet. */
export async function getRecommended(params: Params, flags?: Flags): Promise<Reply<Course[]>> {
  const [reply, own] = await Promise.all([getCatalogue(params, flags), ownIds(flags)])
  const rows = own ? (rowsIn(reply.rows) ?? []).filter(({ courseId }) => !own.has(String(courseId))) : []
  return { ...reply, data: rows, rows }
}
