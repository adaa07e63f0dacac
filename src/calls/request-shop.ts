import { config } from '@/config'
import { httpRequest, isFromGateway, log, storage } from '@/runtime'
import type { Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import { begunBy } from './begun-by'
import { callGate } from './gate'
import { tellIfLate } from './left-pages'
import { numberIn, readAs, type Reads } from './reads'
import { isLoginCode, quietly, refusedToken, refuse, UNANSWERED, unanswered } from './refusals'
import type { Params } from './request'
import { getServerUrl } from './server'
import { withToken } from './with-token'

export interface ShopReply<Data = unknown> {
  code?: number
  msg?: string
  message?: string
  data: Data
}

interface Options {
  /** Nobody on the screen waits for the call, so a lapsed login opens no login page. */
  quiet?: boolean
  /** The call itself decides who is signed in, so it can't wait for that. */
  noWait?: boolean
  /** The shop wants to read the token in a header of its own as well. */
  adminToken?: boolean
  /** The school that it goes to, if not the app's. */
  orgId?: Id
  /** How its record is read, or each row of its list. */
  reads?: Reads
  /** Another `code` than that of a success by which the service refuses nothing. */
  answers?: string
  /** An answer that lacks this field of its record, or one of these, is none. */
  needs?: string | string[]
}

const refusals: Record<number, string> = {
  400: '参数校验失败',
  404: '没有找到相关数据',
  403: '没有相关权限',
}

/** The shop is in trouble, and says nothing of what was asked. */
const FAILS = '系统异常'

interface Call {
  method: string
  path: string
  data: Params
  options: Options
  isTheirs: () => boolean
}

async function send<Data>({ method, path, data, options, isTheirs }: Call): Promise<ShopReply<Data>> {
  const url = `${getServerUrl()}/api-shop/front/${path}`
  const waited = callGate.closed()

  async function ask(token: string): Promise<{ status: number; body: ShopReply<Data> }> {
    const header = {
      'content-type': 'application/json',
      orgId: options.orgId || storage.get<Id>('orgDeptId'),
      ...(token && { Authorization: `Bearer ${token}`, ...(options.adminToken && { 'Admin-Token': token }) }),
      ...(waited && { siteType: config.siteType }),
    }
    const answer = await httpRequest<ShopReply<Data>>({ url, method, data, header }).catch(() => null)
    // Only 200 is a success here.
    const body = (isRecord(answer?.body) ? { ...answer.body, code: numberIn(answer.body.code) } : {}) as ShopReply<Data>
    log.info('shop', path, body.code)
    return { status: answer?.status ?? 0, body }
  }

  const isRefused = ({ status, body }: Awaited<ReturnType<typeof ask>>): boolean => !isFromGateway(status) && isLoginCode(body.code)
  const {
    answer: { status, body },
    refused,
  } = await withToken(isTheirs, ask, isRefused, options)
  const { code, msg = '' } = body
  if (!status || refused === 'lost') throw UNANSWERED
  if (options.answers !== undefined && String(code) === options.answers) return body
  if (code === 200) {
    const record = body.data as Record<string, unknown> | null
    if ([options.needs ?? []].flat().some((name) => (record?.[name] ?? null) === null)) throw UNANSWERED
    return { ...body, data: readAs(body.data, options.reads) }
  }
  if (refused) throw refusedToken(refused, msg)
  if (isFromGateway(status) || code === undefined) throw unanswered('系统错误')
  if (code === 500 && (!msg || msg === FAILS)) throw unanswered(FAILS)
  throw refuse('refused', msg || refusals[code] || '系统错误', { code })
}

const calling =
  (method: string) =>
  <Data = unknown>(path: string, data: Params = {}, options: Options = {}): Promise<ShopReply<Data>> => {
    const asked = send<Data>({ method, path, data, options, isTheirs: begunBy() })
    return options.quiet ? quietly(asked) : asked
  }

const post = calling('POST')

/** Posts to the shop service, which has something to say to it, as `msg` or `message`. */
export const tellShop: typeof post = (path, data, options) => (options?.quiet ? post(path, data, options) : tellIfLate(post(path, data, options)))

const dataOf =
  (call: ReturnType<typeof calling>) =>
  async <Data = unknown>(path: string, data?: Params, options?: Options): Promise<Data> =>
    (await call<Data>(path, data, options)).data

/** Calls the shop service: answers the data, or rejects with a `Refusal`. */
export const requestShop = { get: dataOf(calling('GET')), post: dataOf(tellShop) }
