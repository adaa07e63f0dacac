import { createOutbox, requestShop } from '@/calls'
import type { Id } from '@/utils/ids'

/** Whose commission it is: the shop hears of it until it has answered. */
const outbox = createOutbox<string, unknown>('promoters', {
  send: ([spread]) => requestShop.post('binding/spread', { spread }, { quiet: true }),
  refusal: () => 'final',
})

export const tellPromoters = outbox.sendAll

/** That promoter has brought the member. */
export function tellPromoter(spread: string, memberId: Id): void {
  outbox.keep(spread, spread, { memberId, time: Date.now() })
  void tellPromoters()
}
