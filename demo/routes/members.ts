/*
 * Serves a learner's majors, courses and progress out of the shared state. Most handlers start
 * from the member behind the call, and the two that choose majors write the choice back to that
 * same record. Ids from outside pass through the catalogue first, so what is stored or compared is
 * the major found there.
 */
import { findMember, needMember } from '../access'
import { findMajor, findSchool, majorRecord, majorsOf } from '../catalogue'
import { courseRow, findCourse } from '../courses'
import { list, same, text } from '../fields'
import { ok, Refusal, type Call, type Routes } from '../http'
import type { Member, State } from '../state'
import type { Major } from '../data/majors'

const offeredTo = (member: Member): Major[] => majorsOf(findSchool(member.orgDeptId)!)

/**
 * An unknown major and one that the member's school doesn't offer end in the same refusal, so
 * callers can use the result unchecked.
 */
function neededMajor(member: Member, id: unknown): Major {
  const major = findMajor(id)
  if (!major || !offeredTo(member).includes(major)) throw new Refusal(500, '专业不存在')
  return major
}

/** One page of rows; `total` counts all of them. */
const page = (rows: unknown[], { data }: Call) => {
  // A missing, zero or unreadable size becomes 10 and such a page number 1. Page 3 with size 10
  // starts at row 20; past the end the rows are empty while the total stays.
  const size = Number(data.pageSize) || 10
  const start = ((Number(data.pageNum) || 1) - 1) * size
  return { ...ok(), total: rows.length, rows: rows.slice(start, start + size) }
}

/**
 * A filter left blank lets every course through, but a major that can't be found matches none. The
 * member's own progress is spread last, so it wins over a field of that name in the course row.
 */
function ownCourses(member: Member, { data }: Call) {
  const { majorId, courseType, courseIds } = data
  return member.courses
    .map(({ courseId, learnProcess }) => ({ ...courseRow(findCourse(courseId)!, member), learnProcess }))
    .filter((row) => !text(majorId) || findMajor(majorId)?.majorId === row.majorId)
    .filter((row) => !text(courseType) || same(row.courseType, courseType))
    .filter((row) => !text(courseIds) || list(courseIds).includes(String(row.courseId)))
}

/** Subjects that the member's courses of a major teach. */
function openedSubjects(member: Member, major: Major) {
  // Majors and subjects are compared as objects, so the courses must refer to the very records
  // that the catalogue holds. A course without a subject opens all subjects of its major.
  const courses = member.courses.map(({ courseId }) => findCourse(courseId)!).filter((course) => course.major === major)
  return major.subjects.filter((subject) => courses.some((course) => !course.subject || course.subject === subject))
}

export const memberRoutes = (state: State): Routes => ({
  'GET /api-pro/school/member/major/list': (call) =>
    ok(needMember(state, call).intentions.map((id) => majorRecord(findMajor(id)!))),

  'POST /api-pro/school/member/choseMultIntentionMajor': (call) => {
    const member = needMember(state, call)
    // Replaces the former choice as a whole. Each id is checked before the assignment, so one bad
    // id leaves the old list in place.
    member.intentions = list(call.data.majorIds).map((id) => neededMajor(member, id).majorId)
    return ok()
  },

  'POST /api-pro/school/member/choseMajor': (call) => {
    const member = needMember(state, call)
    member.majorId = neededMajor(member, call.data.majorId).majorId
    return ok()
  },

  'GET /api-pro/school/member/getMyCourse': (call) => page(ownCourses(needMember(state, call), call), call),

  'GET /api-pro/school/member/mySubject/setting': (call) => {
    needMember(state, call)
    return ok(findMajor(call.data.specialtyId)?.subjects.map((subject) => ({ ...subject, isShow: 0 })) ?? [])
  },

  // The subject chooser asks for everybody.
  'GET /api-pro/school/member/getMySubject': (call) => {
    const member = findMember(state, call)
    const major = findMajor(call.data.specialtyId)
    return ok(member && major ? openedSubjects(member, major) : [])
  },

  'GET /api-pro/school/member/getSignContract': (call) => ok(needMember(state, call).contracts),

  'GET /api-pro/school/member/getLastVideoLog': (call) => {
    const member = needMember(state, call)
    // Takes the first course with progress in the stored order; no times are compared.
    const begun = member.courses.find(({ learnProcess }) => learnProcess > 0)
    if (!begun) return ok(null)
    const { courseId, courseName, goodsId, icon } = courseRow(findCourse(begun.courseId)!, member)
    return ok({ courseId, courseName, goodsId, icon, mealId: '', isAudition: 0, playTime: 754, learnProcess: begun.learnProcess })
  },
})
