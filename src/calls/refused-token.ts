import { toLogin } from './to-login'
import { renewSession } from './tokens'

/**
 * A service has refused the token that a call went out with. "again": the same call is to go out once more; "ended": only a login
 * helps, and the learner is on the way there, unless the call is a `quiet` one; "lost": nobody could tell.
 */
export async function settleRefusal(token: string, isTheirs: () => boolean, quiet = false): Promise<'again' | 'ended' | 'lost'> {
  const verdict = token ? await renewSession(token) : 'ended'
  if (verdict === 'good' || !isTheirs()) return 'again'
  if (verdict === 'ended' && !quiet) void toLogin()
  return verdict
}
