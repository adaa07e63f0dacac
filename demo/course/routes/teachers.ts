/*
 * Lists the teachers of a school and, for one of them, the courses and live classes in which they
 * appear. Whom a call gets follows from its school and, if it names one, its major. Teachers leave
 * through teacherRow and courses through courseList, so both look alike on every route here.
 */
import type { Course } from '../../data/courses'
import type { School } from '../../data/schools'
import { teachers, type Teacher } from '../../data/teachers'
import { same } from '../../fields'
import { categoriesOf, findMajor, schoolOf, taughtAt } from '../../school/catalogue'
import { ok, page, pageOf, rows, type Call, type Routes } from '../../topic'
import { courseRow, coursesOf, inTime, lecturersOf, teachersOf } from '../courses'
import { learnerOf } from '../lessons'

const HOUR = 3600

/** With an exam or two of each category that they teach here. */
function teacherRow({ categories, ...teacher }: Teacher, school: School) {
  // Taking categories out of the teacher also keeps it out of the answer.
  const majors = categoriesOf(school)
    .filter(({ value }) => categories.includes(value))
    .flatMap((category) => category.majors.slice(0, 2))
  // Several majors may share a name, so names are made unique before the cut: three categories
  // give up to six majors, of which at most four names are shown.
  const names = new Set(majors.map(({ majorName }) => majorName))
  return { ...teacher, majorList: [...names].slice(0, 4).map((majorName) => ({ majorName })) }
}

const findTeacher = ({ data }: Call): Teacher | undefined => teachers.find(({ teacherId }) => same(teacherId, data.teacherId))

/** Of the exam that a call is about, or else the whole staff. */
function teachersAsked(call: Call) {
  const school = schoolOf(call)
  const major = findMajor(call.data.majorId)
  // One category in common with the school is enough to belong to its staff.
  const staff = teachers.filter(({ categories }) => categories.some((value) => school.categories.includes(value)))
  return (major ? teachersOf(major) : staff).map((teacher) => teacherRow(teacher, school))
}

/** What the school teaches of these types, if its row names the teacher. */
function taughtBy(call: Call, types: number[]): Course[] {
  const teacher = findTeacher(call)
  const offered = coursesOf(taughtAt(schoolOf(call))).filter(({ courseType }) => types.includes(courseType))
  // This compares objects, so lecturersOf has to return the very entries of teachers, not copies.
  // An unknown teacher gives an empty list instead of a refusal.
  return teacher ? offered.filter((course) => lecturersOf(course).includes(teacher)) : []
}

function courseList(call: Call, courses: Course[]) {
  // Looked up once for the whole list; the rows then depend on who is asking.
  const learner = learnerOf(call)
  return page(
    call,
    courses.map((course) => ({ ...courseRow(course, learner), totalTimes: course.hours * HOUR })),
  )
}

export const routes: Routes = {
  'GET /api-pro/school/teacher/top/list': (call) => ok(pageOf(call, teachersAsked(call))),
  'GET /api-pro/school/teacher/list': (call) => rows(teachersAsked(call)),

  'GET /api-pro/school/teacher/info': (call) => {
    // An unknown teacher is answered with null, not with an error.
    const teacher = findTeacher(call)
    return ok(teacher ? teacherRow(teacher, schoolOf(call)) : null)
  },

  'GET /api-pro/school/teacher/liveList': (call) => courseList(call, inTime(taughtBy(call, [2]))),
  'GET /api-pro/school/teacher/courseList': (call) => courseList(call, taughtBy(call, [1, 5])),
}
