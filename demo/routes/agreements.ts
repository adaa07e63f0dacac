/*
 * Tells which agreements and contracts a member still has to sign, and whether one of them holds
 * back a course. The route and mustSign read the same two sources, so a course that is held back
 * also shows up in the member's list.
 */
import { needMember } from '../access'
import { contractRow, unsignedContracts } from '../contracts'
import { courseRow, findCourse } from '../courses'
import { rememberOfMember, type Member } from '../members'
import { lastDay } from '../purchases'
import { ok, type Routes } from '../topic'
import type { Course } from '../data/courses'

/** Courses whose agreement waits for the member's signature. */
const agreements = rememberOfMember('unsigned agreements', ({ unsignedAgreement: courseId }) => (courseId ? [courseId] : []))

/** A course can't be studied before. */
export const mustSign = (member: Member, { courseId }: Course): boolean =>
  agreements(member).includes(courseId) || unsignedContracts(member).some((contract) => contract.courseId === courseId)

/**
 * Expects the id of an existing course; the lookup isn't checked.
 */
const nameOf = (courseId: number): string => courseRow(findCourse(courseId)!).courseName

/** Agreements on courses that a member has bought. */
export const routes: Routes = {
  'GET /api-pro/school/member/agreement/getUnSignAgreementInfo': (call) => {
    const member = needMember(call)
    // The order id is derived from the course, so course 12 gives A12 on every call. The end time
    // is worked out from the member's purchases of that one course.
    return ok({
      agreementList: agreements(member).map((courseId) => ({
        title: '课程服务协议',
        agreementEndTime: lastDay(member.courses.filter((own) => own.courseId === courseId)),
        isReSign: 0,
        orderDetailVo: { orderId: `A${courseId}`, productName: nameOf(courseId) },
      })),
      contractList: unsignedContracts(member).map(contractRow),
    })
  },
}
