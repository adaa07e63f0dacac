import { needMember } from '../../account/access'
import { mustSign } from '../../account/due-signatures'
import type { Member } from '../../account/members'
import { courseRow, findCourse, inTime, yearOf } from '../../course/courses'
import { hasExpired, membersOf, purchasesOf, recordingOf, rightsTo } from '../../course/lessons'
import { lastDay } from '../../course/purchases'
import type { Course } from '../../data/courses'
import { list, same, text } from '../../fields'
import { findMajor } from '../../school/catalogue'
import { ok, pageOf, Refusal, type Call, type Routes } from '../../topic'
import { progressOf } from '../learning'

const LIVE = 2

const bought = (member: Member): Course[] => member.courses.map(({ courseId }) => findCourse(courseId)!)

/** What is studied on the phone, live lessons apart. */
const ownCourses = (member: Member): Course[] => bought(member).filter(({ courseType }) => courseType === 1 || courseType === 5)

/** All of one kind that they have booked or bought, also within a package: what runs and is to come first. */
function ownOf(member: Member, courseType: unknown): Course[] {
  const packed = bought(member).flatMap((course) => [course, ...membersOf(course).lives])
  const booked = member.bookings.map((id) => findCourse(id)!)
  return inTime([...new Set([...packed, ...booked])].filter((course) => same(course.courseType, courseType)))
}

const ownLives = (member: Member): Course[] => ownOf(member, LIVE)

/** A package has the subjects of its courses. */
const isAbout = (course: Course, subjectId: unknown): boolean =>
  [course, ...Object.values(membersOf(course)).flat()].some(({ subject }) => same(subject?.subjectId, subjectId))

function ownRow(member: Member, course: Course) {
  const purchases = purchasesOf(member, course)
  return {
    // A live lesson that they have needs no booking.
    ...courseRow(course, { ...member, bookings: [course.courseId] }),
    ...recordingOf(course),
    agreementStatus: mustSign(member, rightsTo(member, course)) ? 1 : 0,
    learnProcess: progressOf(member, course),
    isValid: hasExpired(member, course) ? 0 : 1,
    validEndTime: purchases.length ? lastDay(purchases) : '',
  }
}

/** Whatever exam the learner prepares for at the moment, all that they have is there until they filter it. */
function answer(call: Call, of: (member: Member) => Course[]) {
  const member = needMember(call)
  const { majorId, subjectId, relateYear, courseIds } = call.data
  const courses = of(member)
    .filter(({ major }) => !text(majorId) || major === findMajor(majorId))
    .filter((course) => !text(subjectId) || isAbout(course, subjectId))
    .filter((course) => !text(relateYear) || same(yearOf(course), relateYear))
    .filter(({ courseId }) => !text(courseIds) || list(courseIds).includes(String(courseId)))
  return { ...ok(), total: courses.length, rows: pageOf(call, courses).map((course) => ownRow(member, course)) }
}

const kinds: Record<string, (member: Member) => Course[]> = { course: ownCourses, live: ownLives }

/** What a member has to study. */
export const routes: Routes = {
  'GET /api-pro/school/member/getMyCourse': (call) => {
    const { courseType } = call.data
    return answer(call, text(courseType) ? (member) => ownOf(member, courseType) : ownCourses)
  },

  'GET /api-pro/school/member/getMyLiveCourse': (call) => answer(call, ownLives),

  // What those lists can be filtered by.
  'GET /api-pro/school/member/course/major/:kind': (call) => {
    const member = needMember(call)
    const own = kinds[call.params.kind!]?.(member)
    if (!own) throw new Refusal(404, '没有这个列表', 404)
    const majors = [...new Set(own.map(({ major }) => major))]
    return ok({
      majors: majors.map(({ majorId, specialtyId = majorId, majorName }) => ({ specialtyId, majorName })),
      year: [...new Set(own.map(yearOf))].sort((a, b) => b - a).map(String),
    })
  },
}
