import { findCourse } from '../../course/courses'
import type { Major } from '../../data/majors'
import { list } from '../../fields'
import { findMajor, findSchool, majorRecord, majorsOf } from '../../school/catalogue'
import { ok, Refusal, type Routes } from '../../topic'
import { findMember, needMember } from '../access'
import type { Member } from '../members'

const offeredTo = (member: Member): Major[] => majorsOf(findSchool(member.orgDeptId)!)

function neededMajor(member: Member, id: unknown): Major {
  const major = findMajor(id)
  if (!major || !offeredTo(member).includes(major)) throw new Refusal(500, '专业不存在')
  return major
}

/** Subjects that the member's courses of a major teach. */
function openedSubjects(member: Member, major: Major) {
  const courses = member.courses.map(({ courseId }) => findCourse(courseId)!).filter((course) => course.major === major)
  return major.subjects.filter((subject) => courses.some((course) => !course.subject || course.subject === subject))
}

/** The exams that a member prepares for, and their subjects. */
export const routes: Routes = {
  'GET /api-pro/school/member/major/list': (call) =>
    ok(needMember(call).intentions.map((id) => majorRecord(findMajor(id)!))),

  'POST /api-pro/school/member/choseMultIntentionMajor': (call) => {
    const member = needMember(call)
    member.intentions = list(call.data.majorIds).map((id) => neededMajor(member, id).majorId)
    return ok()
  },

  'POST /api-pro/school/member/choseMajor': (call) => {
    const member = needMember(call)
    member.majorId = neededMajor(member, call.data.majorId).majorId
    return ok()
  },

  // The subject chooser asks for everybody.
  'GET /api-pro/school/member/getMySubject': (call) => {
    const member = findMember(call)
    const major = findMajor(call.data.specialtyId)
    return ok(member && major ? openedSubjects(member, major) : [])
  },
}
