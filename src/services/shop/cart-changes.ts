import { UNANSWERED } from '@/calls'
import { pause } from '@/utils/time'

/** In ms: nobody waits longer for a call that may never be answered. */
const PATIENCE = 8000

/** What is changing the member's cart, also for pages that are closed by now. */
const underWay = new Set<Promise<unknown>>()

/** Goes around each call that changes the cart. */
export function changingCart<Result>(asked: Promise<Result>): Promise<Result> {
  const end = (): void => void underWay.delete(asked)
  underWay.add(asked)
  asked.then(end, end)
  return asked
}

/**
 * Done when all that is changing the cart now has ended. What builds on the cart waits for it: the shop may take in any order
 * what is on its way together.
 */
export async function cartSettled(): Promise<void> {
  const late = pause(PATIENCE).then(() => {
    throw UNANSWERED
  })
  await Promise.race([Promise.allSettled(underWay), late])
}
