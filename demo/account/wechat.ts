import { randomBytes } from 'node:crypto'
import { text } from '../fields'
import { Refusal, remember, type Call } from '../topic'
import { members, type Member } from './members'

/** What stands for somebody's WeChat in a link that binds it, with the member that it is bound to: 0 until somebody is. */
const bindings = remember('wechat bindings', () => new Map<string, number>())

export function newBindingKey(call: Call): string {
  const key = randomBytes(12).toString('hex')
  bindings(call).set(key, 0)
  return key
}

/** A key binds one account. The same member may come again: the answer to their login may have been lost. */
export function checkBinding(call: Call, member?: Member): void {
  const key = text(call.data.key)
  const owner = bindings(call).get(key)
  if (key && owner === undefined) throw new Refusal(500, '绑定链接已失效，请重新获取')
  if (owner && owner !== member?.userId) throw new Refusal(500, '此链接的微信已绑定其他账号')
}

export function bindWechat(call: Call, member: Member): void {
  const key = text(call.data.key)
  if (key) bindings(call).set(key, member.userId)
}

export const boundMembers = (call: Call): { key: string; member: Member }[] =>
  [...bindings(call)].flatMap(([key, userId]) => (userId ? [{ key, member: members(call).get(userId)! }] : []))
