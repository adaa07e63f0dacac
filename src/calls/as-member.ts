import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { begunBy } from './begun-by'
import { isLoginDue, isRefused, outcomeOf, refusedToken, type Outcome } from './refusals'
import type { Flags, Params } from './request'
import { toLogin } from './to-login'
import { isActive, renewSession, storedToken } from './tokens'

type Call<Given, Data> = (params: Given, flags?: Flags) => Promise<Data>

/** In ms. Who can't be told anything about a session takes it for a good one, which most are. */
const PATIENCE = 5000

/** "changed": the same call gets another answer now. */
async function settle(token: string, active: Promise<boolean | undefined>): Promise<'good' | 'changed' | 'ended' | 'lost'> {
  if (token === storedToken() && (await Promise.race([active, pause(PATIENCE)])) !== false) return 'good'
  const verdict = await renewSession(token)
  return verdict === 'good' ? 'changed' : verdict
}

/**
 * Some calls are open to everybody, and the school answers a member whose login has lapsed as it does a stranger: they own
 * nothing. An answer that `isStrangers` counts only once the session has been settled; else the call is made again, or the
 * learner signs in. With `beside` the session is looked at during the call, so that nobody waits longer for it.
 */
export const asMember =
  <Given extends Params, Data>(call: Call<Given, Data>, isStrangers: (outcome: Outcome<Data>) => boolean, { beside = false } = {}): Call<Given, Data> =>
  async (params, given = {}) => {
    const flags = { memberId: useSession().studentId, ...given }
    const isTheirs = begunBy(flags.memberId)
    const token = storedToken()
    const active = beside && token ? isActive(token) : undefined
    const asked = call(params, flags)
    const outcome = await outcomeOf(asked)
    const isAnswered = !outcome.refusal || isRefused(outcome.refusal) || isLoginDue(outcome.refusal)
    if (!token || !isAnswered || !isStrangers(outcome)) return asked
    const verdict = await settle(token, active ?? isActive(token))
    if (verdict === 'good') return asked
    if (verdict === 'changed' || !isTheirs()) return call(params, flags)
    if (verdict === 'ended' && !flags.quiet) void toLogin()
    const refusal = refusedToken(verdict, '登录已过期，请重新登录')
    throw { ...refusal, isQuiet: refusal.isQuiet || Boolean(flags.quiet) }
  }
