import { takeAhead } from './ahead'
import { phone } from './phone'
import { hearTime } from './school-clock'

export interface RequestOptions {
  url: string
  /** In any case; GET unless named. */
  method?: string
  /** A list only as a JSON body. */
  data?: Record<string, unknown> | object[]
  header?: Record<string, string | number>
  /** In ms. */
  timeout?: number
}

export interface Answer<Body = unknown> {
  status: number
  statusText: string
  body: Body
}

/** No answer came: no network, no server, or none in time. Any answer, whatever its status, is no failure. */
export class NoAnswer extends Error {}

/** With these somebody on the way answers in the service's place. */
export const isFromGateway = (status: number): boolean => [502, 503, 504].includes(status)

const DEFAULT_TIMEOUT = 60_000
/** In bytes. The browser refuses calls that are to outlive their page once those under way exceed 64 KB together. */
const KEEPALIVE_LIMIT = 8_000

function encode(data: object): string {
  const pairs = Object.entries(data).filter(([, value]) => value !== undefined)
  return new URLSearchParams(pairs.map(([key, value]) => [key, Array.isArray(value) ? value.join(',') : String(value)])).toString()
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** A request as the browser's `fetch` takes it. */
export function toFetch(options: RequestOptions): [url: string, init: RequestInit] {
  const method = (options.method ?? 'GET').toUpperCase()
  const headers = new Headers()
  for (const [name, value] of Object.entries(options.header ?? {})) headers.set(name, String(value))
  const data = options.data ?? {}
  let { url } = options
  let body: string | undefined
  if (method === 'GET' || method === 'HEAD') {
    const query = encode(data)
    if (query) url += (url.includes('?') ? '&' : '?') + query
  } else if (options.data) {
    if (!headers.has('content-type')) headers.set('content-type', 'application/json')
    body = headers.get('content-type')!.includes('x-www-form-urlencoded') ? encode(data) : JSON.stringify(data)
  }
  const keepalive = method !== 'GET' && new Blob([body ?? '']).size < KEEPALIVE_LIMIT
  return [url, { method, headers, body, keepalive, signal: AbortSignal.timeout(options.timeout ?? DEFAULT_TIMEOUT) }]
}

export async function httpRequest<Body = unknown>(options: RequestOptions): Promise<Answer<Body>> {
  if (phone.network === 'none') throw new NoAnswer('no network')
  const [url, init] = toFetch(options)
  const asked = Date.now()
  const early = takeAhead(url)
  try {
    const response = await (early ?? fetch(url, init))
    if (!early) hearTime(response.headers.get('date'), asked)
    return { status: response.status, statusText: response.statusText, body: parse(await response.text()) as Body }
  } catch (error) {
    throw new NoAnswer(String(error))
  }
}
