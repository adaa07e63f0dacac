import { createOutbox, isRefused, requestShop, type Reply } from '@/calls'
import type { Id } from '@/utils/ids'

const reply = (code: Reply['code']): Reply => ({ code, data: null, rows: null })

/** Whose commission it is: the shop hears of it until it has answered. */
const outbox = createOutbox<string>('promoters', {
  send: ([spread]) =>
    requestShop.post('binding/spread', { spread }, { quiet: true }).then(
      () => reply(200),
      (refusal: unknown) => reply(isRefused(refusal) ? 500 : 'fail'),
    ),
  refusal: () => 'final',
})

export const tellPromoters = outbox.sendAll

/** That promoter has brought the member. */
export function tellPromoter(spread: string, memberId: Id): void {
  outbox.keep(spread, spread, { memberId, time: Date.now() })
  void tellPromoters()
}
