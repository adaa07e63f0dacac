import { isRefused, isUnanswered } from '@/calls'
import { events, onNetworkChange } from '@/runtime'

/**
 * An event: what the shop keeps for the member may have changed, or can be asked for again because the network has returned.
 */
export const SHOP_CHANGED = 'shopChanged'

/** After a lost answer the shop may still be at it, or out of reach: pages ask once more so much later. */
const LATER_MS = 5000

const tellPages = (ms = 0): void => void setTimeout(() => events.emit(SHOP_CHANGED), ms)
onNetworkChange((type) => void (type !== 'none' && tellPages()))

/**
 * For what changes something that the shop keeps for the member. Whatever comes of it, and however late, the page in front is
 * told once whoever has asked has dealt with the answer.
 */
export function changing<Result>(asked: Promise<Result>): Promise<Result> {
  asked.catch((refusal: unknown) => isUnanswered(refusal) && tellPages(LATER_MS))
  return asked.finally(() => tellPages())
}

/** For what only asks whether something can still be had: once that is refused, the page in front offers what is gone. */
export function checking<Result>(asked: Promise<Result>): Promise<Result> {
  asked.catch((refusal: unknown) => isRefused(refusal) && tellPages())
  return asked
}
