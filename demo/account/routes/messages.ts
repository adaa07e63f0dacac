/*
 * Answers a member's notices a page at a time and marks a notice as read when it is fetched.
 */
import { ok, oneOf, pageOf, type Routes } from '../../topic'
import { needMember } from '../access'
import { markRead, messagesOf } from '../messages'

/** A page of the list has so many rows, whatever is asked for. */
const PAGE_SIZE = 5

export const routes: Routes = {
  'GET /api-pro/school/member/getSystemNotice': (call) => {
    const all = messagesOf(call, needMember(call))
    // PAGE_SIZE comes after the spread, so it replaces any pageSize in the request; total counts
    // all messages, not the page's.
    return ok({ data: pageOf({ ...call, data: { ...call.data, pageSize: PAGE_SIZE } }, all), total: all.length })
  },

  'GET /api-pro/school/member/readNotice': (call) => {
    const member = needMember(call)
    const message = oneOf(messagesOf(call, member), call.data.id, '消息不存在')
    markRead(member, message)
    return ok(message)
  },
}
