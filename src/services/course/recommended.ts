/*
 * Picks the courses of the catalogue that a member could still get. `getRecommended` asks for the
 * catalogue and for the member's own ids side by side, then leaves out what is owned. `ownIds`
 * also opens each owned package, so that its parts count as owned.
 */
import { orNothing, type Flags, type Params } from '@/calls'
import { getMyCourseList } from '@/services/learning/my-courses'
import { useSession } from '@/store/session'
import { rowsIn } from '@/utils/records'
import { getCatalogue } from './catalogue'
import { getCourseInfo } from './course-info'
import { COURSE_TYPE, type Course } from './courses'

const EXPIRED = 0

/** What the member can study, also as a part of a package. */
async function ownIds(flags?: Flags): Promise<Set<string>> {
  const { isLogin, uid } = useSession()
  // An empty set, unlike undefined, means that nothing is owned: a visitor is shown the whole
  // answer of the catalogue.
  if (!isLogin) return new Set()
  const courses = await getMyCourseList({ userId: uid, pageNum: 1, pageSize: 100 }, flags)
  // An expired course doesn't count as owned and may be recommended again.
  const own = (rowsIn(courses) ?? []).filter(({ isValid }) => isValid !== EXPIRED)
  const packages = own.filter(({ courseType }) => courseType === COURSE_TYPE.package)
  // If one package can't be read, the whole set fails rather than lacking its parts.
  const infos = await Promise.all(packages.map(({ courseId }) => getCourseInfo({ courseId }, flags)))
  const members = infos.flatMap(({ courses, lives, relevanceCourses }) => [...courses, ...lives, ...relevanceCourses])
  // As text, since a Set holds 5 and '5' to be different.
  return new Set([...own, ...members].map(({ courseId }) => String(courseId)))
}

/** Courses of the catalogue that the member doesn't have yet; none where nobody can tell. */
export async function getRecommended(params: Params, flags?: Flags): Promise<Course[]> {
  // Only the ids may fail quietly; an error of the catalogue reaches the caller.
  const [courses, own] = await Promise.all([getCatalogue(params, flags), ownIds(flags).catch(orNothing)])
  return own ? (rowsIn(courses) ?? []).filter(({ courseId }) => !own.has(String(courseId))) : []
}
