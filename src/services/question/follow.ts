import { usePage } from '@/runtime'
import { ANSWERS_SAVED } from './kept-answers'

/**
 * For what shows how far a learner has come: asks for it at each show, and once the service has heard of more. Who goes back
 * right after an answer is faster than that.
 */
export function followAnswers(load: () => unknown): void {
  const page = usePage()
  page.onShow(load)
  page.on(ANSWERS_SAVED, () => page.isFront() && load())
}
