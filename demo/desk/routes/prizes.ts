/*
 * Shows the wins that await dispatch as desk rows and marks one as sent when its button is
 * pressed. A row posts just the win's id, which the route looks up in a fresh list, so an outdated
 * row gets 404.
 */
import { escapeHtml, same } from '../../fields'
import { send, toSend } from '../../shop/lottery'
import { Refusal, type Call, type Routes } from '../../topic'
import { deskEntry, toDesk } from '../parts'

/** What members have won, and the shop's staff has to send. */
export const prizes = (call: Call): string[] =>
  toSend(call).map(({ member, win, prize }) =>
    deskEntry('/demo/shop/prize', { id: win.id }, escapeHtml(`${member.nickname}，${prize.name}，${win.receiveInfo.trim()}`), 'answer', { send: '寄出奖品' }),
  )

export const routes: Routes = {
  'POST /demo/shop/prize': (call) => {
    const asked = toSend(call).find(({ win }) => same(win.id, call.data.id))
    if (!asked) throw new Refusal(404, '没有这样的奖品', 404)
    send(asked.win)
    return toDesk()
  },
}
