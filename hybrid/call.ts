import { numberIn, readAs, type Reads } from '@/calls/reads'
import { isRecord } from '@/utils/records'

export interface Answer<Data = unknown> {
  code: number
  msg?: string
  data?: Data
  /** Of a login that worked. */
  access_token?: string
}

interface Request<Data> {
  /** With it the call is posted. */
  form?: Record<string, string>
  headers?: Record<string, string>
  reads?: Reads<Data>
}

/** In the place of a code when no answer came. */
export const UNANSWERED = -1
export const unanswered = { code: UNANSWERED, msg: '网络异常请重试！' }

const TIMEOUT = 30_000
/** There the services are reached through a server of the developer's. */
const start = location.hostname === 'localhost' ? '/apis' : ''

/** Calls a service of the host that has served the page. It always resolves: look at `code`. */
export async function call<Data>(path: string, { form, headers, reads }: Request<Data> = {}): Promise<Answer<Data>> {
  const init = form ? { method: 'POST', headers, body: new URLSearchParams(form) } : { headers: { 'content-type': 'application/json', ...headers } }
  try {
    const response = await fetch(start + path, { ...init, signal: AbortSignal.timeout(TIMEOUT) })
    const answer = (await response.json()) as Answer<Data>
    if (!isRecord(answer)) return unanswered
    // A server that breaks down answers in its own words, without a code.
    const code = numberIn(answer.code) ?? (response.ok ? answer.code : response.status)
    return { ...answer, code, data: readAs(answer.data, reads) }
  } catch {
    return unanswered
  }
}

/** The same with the school service, which tells a success by 200 or 0: it is 200 from then on. Others mean something else by each. */
export async function callSchool<Data>(path: string, request?: Request<Data>): Promise<Answer<Data>> {
  const answer = await call(path, request)
  return answer.code === 0 ? { ...answer, code: 200 } : answer
}
