import { escapeHtml, same } from '../../fields'
import { send, toSend } from '../../shop/lottery'
import { Refusal, Reply, type Call, type Routes } from '../../topic'
import { deskEntry } from '../../web-page'

/** What members have won, and the shop's staff has to send. */
export function prizeDesk(call: Call): string {
  const entries = toSend(call).map(({ member, win, prize }) =>
    deskEntry('/demo/shop/prize', { id: win.id }, escapeHtml(`${member.nickname}，${prize.name}，${win.receiveInfo.trim()}`), 'answer', { send: '寄出奖品' }),
  )
  return `<h3>待寄奖品</h3>${entries.length ? `<ul>${entries.join('')}</ul>` : '<p>没有。</p>'}`
}

export const routes: Routes = {
  'POST /demo/shop/prize': (call) => {
    const asked = toSend(call).find(({ win }) => same(win.id, call.data.id))
    if (!asked) throw new Refusal(404, '没有这样的奖品', 404)
    send(asked.win)
    return new Reply(303, '', { location: '/demo' })
  },
}
