import { randomBytes } from 'node:crypto'
import { same, text } from '../fields'
import { Refusal, remember, type Call } from '../topic'
import { members, type Member } from './members'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const TOKEN_LIFE = 12 * HOUR
const REFRESH_LIFE = 30 * 24 * HOUR

export interface Session {
  token: string
  refreshToken: string
  userId: number
  ends: number
  refreshEnds: number
  /** Token of the session that it was exchanged for. */
  next?: string
  /** The phone that the member has signed in on, where it has said which one it is. */
  deviceId: string
  isIos: boolean
}

/** By access token. */
const sessions = remember('sessions', () => new Map<string, Session>())

const newToken = (): string => randomBytes(24).toString('hex')

export function openSession(call: Call, { userId, deviceId, isIos }: Pick<Session, 'userId' | 'deviceId' | 'isIos'>): Session {
  const now = Date.now()
  const session: Session = {
    token: newToken(),
    refreshToken: newToken(),
    userId,
    deviceId,
    isIos,
    ends: now + TOKEN_LIFE,
    refreshEnds: now + REFRESH_LIFE,
  }
  sessions(call).set(session.token, session)
  return session
}

/**
 * Exchanges a refresh token for a new session; the old one ends with it. The answer may get lost on its way, so for a
 * minute the old refresh token brings the same new session again.
 */
export function renewSession(call: Call, refreshToken: string): Session {
  const now = Date.now()
  const old = [...sessions(call).values()].find((session) => session.refreshToken === refreshToken && session.refreshEnds > now)
  const next = old && (old.next ? sessions(call).get(old.next) : openSession(call, old))
  if (!next) throw new Refusal(500, '登录已过期，请重新登录')
  if (!old.next) Object.assign(old, { next: next.token, ends: now, refreshEnds: now + MINUTE })
  return next
}

export const closeSession = (call: Call): void => void sessions(call).delete(tokenOf(call))

export function endSessions(call: Call, fits: (session: Session) => boolean): void {
  for (const session of sessions(call).values()) if (fits(session)) session.ends = session.refreshEnds = 0
}

export function liveSession(call: Call, token: string): Session | undefined {
  const session = sessions(call).get(token)
  return session && session.ends > Date.now() ? session : undefined
}

export const tokenOf = (call: Call): string => /^Bearer (.+)$/.exec(call.headers.authorization ?? '')?.[1] ?? ''

/** Whom the token was given to, also when their session has ended since. */
export const bearerOf = (call: Call): Member | undefined => members(call).get(sessions(call).get(tokenOf(call))?.userId ?? 0)

const viewerToken = ({ headers }: Call): string => /\bviewer=(\w+)/.exec(headers.cookie ?? '')?.[1] ?? ''

/**
 * Pictures, files and live rooms are asked for without the token. So the school lays it into a cookie as well, as soon as the
 * app has used it; it is good for nothing else.
 */
export function viewerCookie(call: Call): Record<string, string> {
  const token = tokenOf(call)
  // The shop is always told who asks. By now that is a guest, also when nobody heard that the member has signed out.
  if (!token && viewerToken(call) && call.path.startsWith('/api-shop/')) return { 'set-cookie': 'viewer=; Path=/; Max-Age=0' }
  if (token === viewerToken(call) || !liveSession(call, token)) return {}
  return { 'set-cookie': `viewer=${token}; Path=/; HttpOnly; SameSite=Lax` }
}

/** Who looks at a picture or a file. Their session may have been renewed since, or will be by the app's next call. */
export function viewerOf(call: Call): Member | undefined {
  let session = sessions(call).get(viewerToken(call))
  while (session?.next) session = sessions(call).get(session.next)
  return session && session.refreshEnds > Date.now() ? members(call).get(session.userId) : undefined
}

/** Whether the member has signed in on an iPhone. */
export const isOnIphone = (call: Call): boolean => Boolean(liveSession(call, tokenOf(call))?.isIos)

/** The member whose token the call carries. Without a valid one the call gets the public answer. */
export function findMember(call: Call): Member | undefined {
  const session = liveSession(call, tokenOf(call))
  const member = session && members(call).get(session.userId)
  const named = text(call.data.userId)
  if (member && named && !same(named, member.userId)) throw new Refusal(403, '没有相关权限')
  return member
}

/** The same for calls that only a member may make; each service refuses a lapsed login in its own way. */
export function needMember(call: Call): Member {
  const member = findMember(call)
  if (member) return member
  if (!call.path.startsWith('/api-shop/')) throw new Refusal(401, '登录已过期，请重新登录', 401)
  throw tokenOf(call) ? new Refusal(410001, '登录已过期，请重新登录') : new Refusal(410000, '请先登录')
}
