import { events, navigation } from '@/runtime'
import { isRefusal } from './refusals'

/** An event: what was sent from a page that has been left since has had its effect, so the page in front may be outdated. */
export const CHANGED_LATE = 'changedLate'

export function tellIfLate<Answer>(sent: Promise<Answer>): Promise<Answer> {
  const page = navigation.top()
  return sent.finally(() => void (navigation.top() === page || setTimeout(() => events.emit(CHANGED_LATE))))
}

/** What was only asked for by a page that has been closed since fails for nobody. */
export function forPage<Answer>(asked: Promise<Answer>): Promise<Answer> {
  const page = navigation.top()
  return asked.catch((reason: unknown) => {
    throw page?.view.closed && isRefusal(reason) ? { ...reason, isQuiet: true } : reason
  })
}
