import { config } from '@/config'
import { exclusively, httpRequest, storage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { callGate } from './gate'
import { readAs, type Reads } from './reads'
import { getServerUrl } from './server'

/** What the token endpoint answers; `access_token` only on success. */
export interface LoginAnswer {
  access_token?: string
  refresh_token?: string
  /** In seconds. */
  expires_in?: number
  user_id?: Id
  openId?: string
  unionId?: string
  data?: { openId?: string; unionId?: string }
  org_dept_id?: Id
  code?: number
  msg?: string
}

export const tokenReads: Reads<LoginAnswer> = { code: 'number', expires_in: 'number' }

/** The token is renewed this long before it expires, in seconds. */
const AHEAD = 3600

export const storedToken = (): string => storage.get<string>('token') || ''

/** Keeps the tokens of a login or of a renewal: the whole session, nothing of a former one stays. */
export function storeTokenSet({ access_token, refresh_token, expires_in = 0 }: LoginAnswer): void {
  storage.set('token', access_token)
  storage.set('refresh_token', refresh_token)
  storage.set('expires_in', expires_in)
  storage.set('refresh_token_expires_in', (Math.floor(Date.now() / 1000) + expires_in - AHEAD) * 1000)
}

export const isRenewalDue = (): boolean => Number(storage.get('refresh_token_expires_in') || 0) < Date.now()

/** "lost": nobody could tell, so the session stays as it is, to be asked about again. */
type Verdict = 'good' | 'ended' | 'lost'

/** Returns nothing while the service, or somebody on the way to it, has trouble: that says nothing about a session. */
async function askTokenService<Body extends object>(path: string, data: Record<string, unknown>): Promise<Partial<Body> | undefined> {
  const answer = await httpRequest<Body | string | null>({ url: `${getServerUrl()}/auth/oauth/${path}`, data }).catch(() => null)
  const isVerdict = answer && [200, 400, 401].includes(answer.status) && answer.body && typeof answer.body === 'object'
  return isVerdict ? readAs(answer.body as Body, tokenReads) : undefined
}

/** Whether the service knows a token; undefined when that can't be told. */
export async function isActive(token: string): Promise<boolean | undefined> {
  const answer = await askTokenService<{ active: boolean }>('check_token', { token })
  return answer && Boolean(answer.active)
}

/** A session handed over by a link can't be renewed, only looked at. */
async function lookAt(token: string): Promise<Verdict> {
  const active = await isActive(token)
  if (active === undefined) return 'lost'
  return active ? 'good' : 'ended'
}

async function exchange(token: string, refreshToken: string): Promise<Verdict> {
  const answer = await askTokenService<LoginAnswer>('token', {
    client_id: config.clientId,
    client_secret: config.clientSecret,
    grant_type: 'refresh_token',
    token,
    refresh_token: refreshToken,
  })
  if (!answer) return 'lost'
  if (!answer.access_token) return 'ended'
  if (token === storedToken()) storeTokenSet(answer)
  return 'good'
}

/** Another tab, or another login, has settled it meanwhile. */
const settledElsewhere = (): Verdict => (storedToken() ? 'good' : 'ended')

async function renew(token: string): Promise<Verdict> {
  if (token !== storedToken()) return settledElsewhere()
  const refreshToken = storage.get<string>('refresh_token')
  const verdict = await (refreshToken ? exchange(token, refreshToken) : lookAt(token))
  if (token !== storedToken()) return settledElsewhere()
  if (verdict === 'ended') useSession().clearUserInfo({ hasLapsed: true })
  return verdict
}

let renewing: Promise<Verdict> | undefined

/**
 * A token has been refused or is about to end. It is renewed once for all who ask, in one tab at a time, and calls wait
 * for it. Only the token service's own refusal ends the session.
 */
export function renewSession(token: string): Promise<Verdict> {
  renewing ??= callGate.during(() => exclusively('session', () => renew(token))).finally(() => (renewing = undefined))
  return renewing
}
