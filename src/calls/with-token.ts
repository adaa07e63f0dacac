import { callGate } from './gate'
import { DROPPED } from './refusals'
import { toLogin } from './to-login'
import { renewSession, storedToken } from './tokens'

interface Sent<Answer> {
  answer: Answer
  /**
   * The service doesn't take the token. "good": nor the renewed one, so another login wouldn't help; "ended": only a login helps,
   * and the learner is on the way there, unless the call is a `quiet` one; "lost": nobody could tell.
   */
  refused?: 'good' | 'ended' | 'lost'
}

interface Options {
  quiet?: boolean
  /** It doesn't wait for who is signed in to be settled. */
  noWait?: boolean
}

/**
 * Sends a call with the member's token, and once more with a renewed one where that `isRefused`. It is dropped once `isTheirs` no
 * longer holds: it goes out for nobody else, and nobody else hears of its answer.
 */
export async function withToken<Answer>(
  isTheirs: () => boolean,
  send: (token: string) => Promise<Answer>,
  isRefused: (answer: Answer) => boolean,
  { quiet, noWait }: Options = {},
): Promise<Sent<Answer>> {
  for (let isRenewed = false; ; isRenewed = true) {
    if (!noWait) await callGate.opened()
    if (!isTheirs()) throw DROPPED
    const token = storedToken()
    const answer = await send(token)
    if (!isTheirs()) throw DROPPED
    if (!isRefused(answer)) return { answer }
    if (isRenewed) return { answer, refused: 'good' }
    const refused = token ? await renewSession(token) : 'ended'
    if (!isTheirs()) throw DROPPED
    if (refused === 'ended' && !quiet) void toLogin()
    if (refused !== 'good') return { answer, refused }
  }
}
