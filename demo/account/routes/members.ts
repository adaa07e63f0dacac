/*
 * Keeps the exams that a member prepares for and tells which subjects their courses open. Each
 * route that stores a major runs its id through neededMajor first, so only what the member's
 * school offers gets in. Beside the current major, which choseMajor changes, base holds the first
 * one apart, and getMajor uses it to split its answer into the main exam and the others.
 */
import { findCourse } from '../../course/courses'
import type { Major } from '../../data/majors'
import { list } from '../../fields'
import { findMajor, findSchool, majorRecord, majorsOf } from '../../school/catalogue'
import { ok, Refusal, type Routes } from '../../topic'
import { findMember, needMember } from '../access'
import { rememberOfMember, type Member } from '../members'

const offeredTo = (member: Member): Major[] => majorsOf(findSchool(member.orgDeptId)!)

function neededMajor(member: Member, id: unknown): Major {
  const major = findMajor(id)
  if (!major || !offeredTo(member).includes(major)) throw new Refusal(500, '专业不存在')
  return major
}

/** Subjects that the member's courses of a major teach. */
function openedSubjects(member: Member, major: Major) {
  const courses = member.courses.map(({ courseId }) => findCourse(courseId)!).filter((course) => course.major === major)
  // A course without a subject counts for the whole major and opens all its subjects; one with a
  // subject opens just that.
  return major.subjects.filter((subject) => courses.some((course) => !course.subject || course.subject === subject))
}

/** The exam that a member has signed up for; all others have come since. */
const base = rememberOfMember('base major', ({ majorId = null }) => ({ majorId: majorId as number | null }))

/**
 * The first read settles it: while nothing is stored, the current majorId is copied in and stays.
 * A null leaves the matter open until the next time.
 */
const baseOf = (member: Member): number | null => (base(member).majorId ??= member.majorId)

/** What they have chosen, and what their courses belong to. */
function furtherMajors(member: Member): Major[] {
  // The Set drops a major that is both chosen and taught, and keeps the order: intentions first,
  // then those of courses.
  const majors = new Set([...member.intentions.map((id) => findMajor(id)!), ...member.courses.map(({ courseId }) => findCourse(courseId)!.major)])
  // Majors that come from courses haven't passed neededMajor, so they are held to the school's
  // offer here. The base major is left out because getMajor tells it as nowMajor.
  return [...majors].filter((major) => offeredTo(member).includes(major) && major.majorId !== baseOf(member))
}

/** The exams that a member prepares for, and their subjects. */
export const routes: Routes = {
  'GET /api-pro/school/member/major/list': (call) => ok(needMember(call).intentions.map((id) => majorRecord(findMajor(id)!))),

  'POST /api-pro/school/member/choseMultIntentionMajor': (call) => {
    const member = needMember(call)
    // Replaces the whole list, and only once every id has passed: a single bad one throws and
    // leaves the old intentions as they were.
    member.intentions = list(call.data.majorIds).map((id) => neededMajor(member, id).majorId)
    return ok()
  },

  'POST /api-pro/school/member/choseMajor': (call) => {
    const member = needMember(call)
    const { majorId } = neededMajor(member, call.data.majorId)
    // Must run before majorId is overwritten, or the new exam would pass for the first. With
    // nothing stored, a member at 1301 who chooses 1302 gets 1301 stored; one who had none gets
    // 1302.
    base(member).majorId ??= member.majorId ?? majorId
    member.majorId = majorId
    return ok()
  },

  'GET /api-pro/school/member/getMajor': (call) => {
    const member = needMember(call)
    const major = findMajor(baseOf(member))
    return ok({ nowMajor: major ? majorRecord(major) : null, otherList: furtherMajors(member).map(majorRecord) })
  },

  'POST /api-pro/school/member/choseSingleIntentionMajor': (call) => {
    const member = needMember(call)
    const { majorId } = neededMajor(member, call.data.majorId)
    if (!member.intentions.includes(majorId)) member.intentions.push(majorId)
    return ok()
  },

  // The subject chooser asks for everybody.
  'GET /api-pro/school/member/getMySubject': (call) => {
    // Where no member or no major is found, the answer is an empty list and not a refusal.
    const member = findMember(call)
    const major = findMajor(call.data.specialtyId)
    return ok(member && major ? openedSubjects(member, major) : [])
  },
}
