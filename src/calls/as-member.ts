import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { begunBy } from './begun-by'
import type { Flags, Params, Reply } from './request'
import { NO_ANSWER } from './server'
import { toLogin } from './to-login'
import { isActive, renewSession, storedToken } from './tokens'

type Call<Given, Data> = (params: Given, flags?: Flags) => Promise<Reply<Data>>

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
  <Given extends Params, Data>(call: Call<Given, Data>, isStrangers: (reply: Reply<Data>) => boolean, { beside = false } = {}): Call<Given, Data> =>
  async (params, given = {}) => {
    const flags = { memberId: useSession().studentId, ...given }
    const isTheirs = begunBy(flags.memberId)
    const token = storedToken()
    const active = beside && token ? isActive(token) : undefined
    const reply = await call(params, flags)
    if (!token || reply.code === 'fail' || !isStrangers(reply)) return reply
    const verdict = await settle(token, active ?? isActive(token))
    if (verdict === 'good') return reply
    if (verdict === 'changed' || !isTheirs()) return call(params, flags)
    if (verdict === 'ended' && !flags.quiet) void toLogin()
    const refusal = verdict === 'ended' ? { code: 401, msg: '登录已过期，请重新登录' } : { code: 'fail' as const, msg: NO_ANSWER }
    return refusal as Reply<Data>
  }
