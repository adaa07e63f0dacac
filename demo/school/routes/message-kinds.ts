/*
 * Answers which kinds of message a member can still subscribe to or already has, and records new
 * subscriptions. Both routes work on one set per member, whose keys join exam, province and
 * message id.
 */
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { messageKinds } from '../../data/message-kinds'
import { number, same, text } from '../../fields'
import { ok, Refusal, type Call, type Routes } from '../../topic'

/** For which kinds of message a member has subscribed, each with its exam and province. */
const subscribed = rememberOfMember('message kinds', () => new Set<string>())

const keyOf = ({ data }: Call, id: number): string => [text(data.specialtyId), text(data.area), id].join(':')

export const routes: Routes = {
  'POST /api-pro/school/member/subscribe/routine': (call) => {
    const own = subscribed(needMember(call))
    const isOpen = same(call.data.isSubscribe, 1)
    // A kind's id is its place in the table plus one, and adding looks it up by `id - 1`.
    // Reordering the table would therefore change what stored keys mean.
    const kinds = messageKinds.map(({ name, tempId }, index) => ({ id: index + 1, name, tempId }))
    // With `isSubscribe` 1 this keeps the kinds not yet in the set, otherwise those already in it.
    return ok(kinds.filter(({ id }) => own.has(keyOf(call, id)) !== isOpen))
  },

  'POST /api-pro/school/member/subscribe/add': (call) => {
    const own = subscribed(needMember(call))
    const id = number(call.data.messageId)
    // An id of 0 reads index -1, finds nothing and is refused below.
    const kind = messageKinds[id - 1]
    if (!kind || !text(call.data.area) || !text(call.data.specialtyId)) throw new Refusal(500, '订阅消息不存在')
    if (kind.closed) throw new Refusal(500, '该提醒暂未开放订阅')
    own.add(keyOf(call, id))
    return ok()
  },
}
