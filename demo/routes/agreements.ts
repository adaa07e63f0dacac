import { needMember } from '../access'
import { rememberOfMember } from '../members'
import { ok, type Routes } from '../topic'

const unsigned = rememberOfMember('unsigned agreements', ({ unsignedCourse: courseId }) =>
  courseId ? [{ recordId: 5001, contractId: 61, templateId: 7, courseId }] : [],
)

/** Agreements on courses that a member has bought. */
export const routes: Routes = {
  'GET /api-pro/school/member/getSignContract': (call) => ok(unsigned(needMember(call))),
}
