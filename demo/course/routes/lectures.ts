/*
 * Notes that a member enters or leaves a lecture. The checks run from the lecture itself to the
 * booking, the time and the type asked for, and notePresence comes last, so a refused call changes
 * nothing.
 */
import { needMember } from '../../account/access'
import { number } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { findCourse } from '../courses'
import { ABSENT, GONE, isRunning, notePresence, presenceAt, PRESENT } from '../lectures'
import { owns } from '../lessons'

/** Who has booked a lecture signs in at its door, and out again. */
export const routes: Routes = {
  'PUT /api-pro/school/member/lecture/signIn': (call) => {
    const member = needMember(call)
    const course = findCourse(number(call.data.courseId))
    const presence = number(call.data.type)
    if (course?.courseType !== 6) throw new Refusal(500, '讲座不存在')
    if (!owns(member, course)) throw new Refusal(500, '您还没有预约该讲座')
    if (!isRunning(course)) throw new Refusal(500, '当前不在签到时间内')
    if (presence !== PRESENT && presence !== GONE) throw new Refusal(400, '参数校验失败')
    const before = presenceAt(member, course)
    if (before === presence) throw new Refusal(500, presence === PRESENT ? '您已签到' : '您已签退')
    // Presence goes from ABSENT to PRESENT to GONE and never back. Asking for the present state
    // was refused above, so what is left is signing in after leaving, or leaving without having
    // signed in.
    if (presence === PRESENT ? before !== ABSENT : before !== PRESENT) throw new Refusal(500, before === GONE ? '您已签退' : '请先签到')
    notePresence(member, course, presence)
    return ok()
  },
}
