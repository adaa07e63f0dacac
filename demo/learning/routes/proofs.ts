/*
 * Serves the proof of studied hours: one route reads the applicant's details, one replaces them,
 * and one lists each asked subject with its hours and exam outcome. The hours come from the
 * member's video logs, the outcome from their mock and timed papers. The applicant's details are
 * kept per member and start out from the identity and phone.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { coursesOf } from '../../course/courses'
import { list, number, text } from '../../fields'
import { contentOf } from '../../question/attempts'
import { practiceOf } from '../../question/own-practice'
import type { Attempt } from '../../question/practice'
import { findSubject } from '../../question/question-bank'
import { decisiveExam, hasPassed } from '../../question/reports'
import { majorOfSubject } from '../../school/catalogue'
import { ok, type Routes } from '../../topic'
import { timesOf, videoLogs, watchedOf } from '../learning'

/** What a member has written into their last application. */
export const applicant = rememberOfMember('proof applicant', ({ identity, phone }) => ({
  name: identity?.name ?? '',
  phoneNumber: phone ?? '',
  cardNumber: identity?.cardNumber ?? '',
}))

/** The hours of a subject's courses as far as they were watched. */
function hoursOf(member: Member, subjectId: number): number {
  // The subject must have a major, which is taken for granted here; the route passes only ids of
  // subjects that it has found.
  const courses = coursesOf([majorOfSubject(subjectId)!]).filter(({ courseType, subject }) => courseType === 1 && subject?.subjectId === subjectId)
  const hours = courses.reduce((sum, course) => {
    const { totalTimes } = timesOf(member, course)
    const logs = videoLogs(member).filter(({ courseId }) => courseId === course.courseId)
    const watched = logs.reduce((all, log) => all + watchedOf(member, log), 0)
    // A course counts by the share of its time that was watched: 10 hours with 1800 of 3600
    // watched add 5. With a total of 0 it adds 0, as a division would make the whole sum NaN.
    return sum + (totalTimes && (course.hours * watched) / totalTimes)
  }, 0)
  // One decimal is kept: 12.34 becomes 12.3.
  return Math.round(hours * 10) / 10
}

const isMock = ({ paperType }: Attempt): boolean => [PAPER_TYPE.mock, PAPER_TYPE.timed].some((type) => type === paperType)

function outcomeOf(member: Member, subjectId: number): string {
  const practice = practiceOf(member)
  const exam = decisiveExam(practice, (attempt) => isMock(attempt) && contentOf(practice, attempt).subjectId === subjectId)
  // Empty as long as there is no exam to decide it, which is not the same as failed.
  return exam ? (hasPassed(practice, exam) ? '合格' : '不合格') : ''
}

/** The proof of the hours that a member has studied, subject by subject. */
export const routes: Routes = {
  'GET /api-pro/school/member/selectProofLearningMemberInfo': (call) => {
    const member = needMember(call)
    return ok({ userId: member.userId, ...applicant(member) })
  },

  'POST /api-pro/school/member/selectProofLearning': (call) => {
    const member = needMember(call)
    // Ids without a subject are dropped, so the answer can be shorter than the list asked for.
    const subjects = list(call.data.subjectIdList).flatMap((id) => findSubject(number(id)) ?? [])
    return ok(
      subjects.map(({ subjectId, subjectName }) => ({
        majorName: subjectName,
        classHours: hoursOf(member, subjectId),
        pass: outcomeOf(member, subjectId),
      })),
    )
  },

  'POST /api-pro/school/member/updateProofLearningMemberInfo': (call) => {
    const { name, phoneNumber, cardNumber } = call.data
    // Written into the remembered object itself, which is what the first route reads again.
    Object.assign(applicant(needMember(call)), { name: text(name), phoneNumber: text(phoneNumber), cardNumber: text(cardNumber) })
    return ok()
  },
}
