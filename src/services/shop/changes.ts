import { events, usePage } from '@/runtime'

const CHANGED = 'shopChanged'

/**
 * For what changes something that the shop keeps for the member. Whatever comes of it, and however late, the page in front is
 * told once whoever has asked has dealt with the answer.
 */
export const changing = <Result>(asked: Promise<Result>): Promise<Result> =>
  asked.finally(() => void setTimeout(() => events.emit(CHANGED)))

/** Of a page in front, when such an answer has come: the learner may have left the page that has waited for it. */
export function onShopChange(renew: () => void): void {
  const page = usePage()
  page.on(CHANGED, () => void (page.isFront() && renew()))
}

/** For a page that shows what the shop keeps for the member: asks again at each show, and after each change. */
export function followShop(renew: () => void): void {
  usePage().onShow(renew)
  onShopChange(renew)
}
