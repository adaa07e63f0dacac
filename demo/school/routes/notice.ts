/*
 * Tells whether a member has seen the warning of fraud, and records that they have. Both routes
 * first pass `readerOf`, which checks service, app and member in that order and refuses at the
 * first mismatch.
 */
import { keys } from '../../../src/keys'
import { members, type Member } from '../../account/members'
import { number, text } from '../../fields'
import { ok, Refusal, type Call, type Routes } from '../../topic'

/** Whom the app asks about. */
function readerOf(call: Call, service: string): Member {
  const { s, id, appid, appsecret, uid } = call.data
  if (s !== 'httpapi' || text(id) !== service) throw new Refusal(404, '接口不存在')
  if (text(appid) !== String(keys.noticeAppId) || appsecret !== keys.noticeAppSecret) throw new Refusal(403, '应用未授权')
  const member = members(call).get(number(uid))
  if (!member) throw new Refusal(400, '参数错误')
  return member
}

/** An outside content service: who has read its warning of fraud. */
export const routes: Routes = {
  'GET /notice': (call) => {
    const { userId, warned } = readerOf(call, '9')
    return ok(warned ? { uid: userId } : null)
  },

  'POST /notice': (call) => {
    // The mark is set on the member record itself, where the other route reads it; setting it
    // again changes nothing.
    readerOf(call, '8').warned = true
    return ok()
  },
}
