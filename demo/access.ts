import { randomBytes } from 'node:crypto'
import { same, text } from './fields'
import { Refusal, type Call } from './http'
import type { Member, Session, State } from './state'

const HOUR = 3600_000
const TOKEN_LIFE = 12 * HOUR
const REFRESH_LIFE = 30 * 24 * HOUR

const newToken = (): string => randomBytes(24).toString('hex')

export function openSession(state: State, userId: number): Session {
  const now = Date.now()
  const session: Session = {
    token: newToken(), refreshToken: newToken(), userId, ends: now + TOKEN_LIFE, refreshEnds: now + REFRESH_LIFE, mayChangePhone: 0,
  }
  state.sessions.set(session.token, session)
  return session
}

/** Exchanges a refresh token for a new session; the old pair ends with it. */
export function renewSession(state: State, refreshToken: string): Session {
  const old = [...state.sessions.values()].find((session) => session.refreshToken === refreshToken)
  if (!old || old.refreshEnds < Date.now()) throw new Refusal(500, '登录已过期，请重新登录')
  state.sessions.delete(old.token)
  return openSession(state, old.userId)
}

export function liveSession(state: State, token: string): Session | undefined {
  const session = state.sessions.get(token)
  return session && session.ends > Date.now() ? session : undefined
}

export const tokenOf = (call: Call): string => /^Bearer (.+)$/.exec(call.headers.authorization ?? '')?.[1] ?? ''

/** The member whose token the call carries. Without a valid one the call gets the public answer. */
export function findMember(state: State, call: Call): Member | undefined {
  const session = liveSession(state, tokenOf(call))
  const member = session && state.members.get(session.userId)
  const named = text(call.data.userId)
  if (member && named && !same(named, member.userId)) throw new Refusal(403, '没有相关权限')
  return member
}

/** The same for calls that only a member may make; each service refuses a lapsed login in its own way. */
export function needMember(state: State, call: Call): Member {
  const member = findMember(state, call)
  if (member) return member
  if (!call.path.startsWith('/api-shop/')) throw new Refusal(401, '登录已过期，请重新登录', 401)
  throw tokenOf(call) ? new Refusal(410001, '登录已过期，请重新登录') : new Refusal(410000, '请先登录')
}
