import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import type { Course } from '../../data/courses'
import type { Major } from '../../data/majors'
import { PUBLIC_COURSE } from '../../data/schools'
import { number, same, text } from '../../fields'
import { categoriesOf, findMajor, findSchool, majorsOf, schoolOf, taughtAt } from '../../school/catalogue'
import { ok, page, Refusal, rows, type Call, type Routes } from '../../topic'
import { bookRows } from '../books'
import { courseRow, coursesOf, findCourse, hasBegun, inTime, TIMED } from '../courses'
import { learnerOf } from '../lessons'
import { giveCourse, hasCourse } from '../purchases'

/** How many rows a top list has: fewer on the home page. */
const TOP = { home: 6, elsewhere: 8 }

/** What a list is about: one major, a whole industry, a year of the public course, or all professional exams. */
function majorsAsked(call: Call): Major[] {
  const { majorId, industryId, year } = call.data
  const school = schoolOf(call)
  if (text(majorId)) return majorsOf(school).filter((major) => major === findMajor(majorId))
  if (!text(industryId)) return majorsOf(school).filter((major) => !major.specialtyId)
  const industry = categoriesOf(school).find(({ value }) => same(value, industryId))?.majors ?? []
  return same(industryId, PUBLIC_COURSE) && text(year) ? industry.filter((major) => same(major.majorId, year)) : industry
}

const specialtyAsked = (call: Call): Major[] => majorsOf(schoolOf(call)).filter((major) => major.specialtyId && major === findMajor(call.data.regionCategoryId))

const BOOK = 4

/** Only who asks for these gets them. */
const APART = [BOOK, 7]

const isTimed = ({ data }: Call): boolean => TIMED.includes(number(data.courseType))

/** The courses of these majors that the call's own filters leave. */
function coursesAsked({ data }: Call, majors: Major[]): Course[] {
  const { courseType, subjectId, isFreeGet } = data
  return coursesOf(majors)
    .filter((course) => (text(courseType) ? same(course.courseType, courseType) : !APART.includes(course.courseType)))
    .filter(({ subject }) => !text(subjectId) || same(subject?.subjectId, subjectId))
    .filter(({ salePrice }) => !text(isFreeGet) || same(salePrice ? 0 : 1, isFreeGet))
}

/** Lives and lectures as they come, else the courses most in demand; unless a type is asked for, a few packages and then single classes. */
function topCourses(call: Call, majors: Major[]) {
  const learner = learnerOf(call)
  const most = same(call.data.homePage, 1) ? TOP.home : TOP.elsewhere
  const asked = coursesAsked(call, majors)
  if (isTimed(call))
    return ok(
      inTime(asked)
        .slice(0, most)
        .map((course) => courseRow(course, learner)),
    )
  const courses = asked.map((course) => courseRow(course, learner)).sort((a, b) => b.useNum - a.useNum)
  const of = (type: number) => courses.filter(({ courseType }) => courseType === type)
  return ok((text(call.data.courseType) ? courses : [...of(5).slice(0, most / 2), ...of(1)]).slice(0, most))
}

function courseList(call: Call, majors: Major[], courses = coursesAsked(call, majors)) {
  const learner = learnerOf(call)
  const inOrder = isTimed(call) ? inTime(courses) : courses
  return page(
    call,
    inOrder.map((course) => courseRow(course, learner)),
  )
}

/** A free course becomes the member's, once. */
function claim(member: Member, courseId: unknown) {
  const course = findCourse(number(courseId))
  if (!course || !taughtAt(findSchool(member.orgDeptId)!).includes(course.major)) throw new Refusal(500, '课程不存在')
  if (course.salePrice) throw new Refusal(500, '该课程需要购买')
  if (hasCourse(member, course.courseId)) return ok({ status: 1 })
  if (hasBegun(course)) throw new Refusal(500, '讲座已经开始，不能再预约')
  if (course.full) return ok({ status: 0 })
  giveCourse(member, course.courseId)
  return ok({ status: 1 })
}

/** Courses that the school offers. */
export const routes: Routes = {
  // What promoters can share.
  'GET /api2/course/shareGoodsList': (call) => {
    const majors = majorsAsked(call)
    return courseList(
      call,
      majors,
      coursesAsked(call, majors).filter((course) => !hasBegun(course)),
    )
  },

  'GET /api-pro/school/course/tops': (call) => topCourses(call, majorsAsked(call)),
  'GET /api-pro/school/course/zk/tops': (call) => topCourses(call, specialtyAsked(call)),

  // Nobody asks for a page of the books, which are the same for all exams.
  'GET /api-pro/school/course/list': (call) => (same(call.data.courseType, BOOK) ? rows(bookRows) : courseList(call, majorsAsked(call))),
  'GET /api-pro/school/course/zk/list': (call) => courseList(call, specialtyAsked(call)),

  'GET /api-pro/school/course/selectLatelyLiveList': (call) => {
    const learner = learnerOf(call)
    const lives = inTime(coursesAsked(call, majorsAsked(call)).filter(({ courseType }) => courseType === 2))
    const shown = lives.slice(0, number(call.data.topSize) || 20).map((course) => courseRow(course, learner))
    return { ...rows(shown), total: lives.length }
  },

  'POST /api-pro/school/member/addFreeOrder': (call) => claim(needMember(call), call.data.courseId),
}
