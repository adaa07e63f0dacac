/*
 * Sends calls to the shop service and turns each outcome into the answer's body or a rejection.
 * The functions of `requestShop` all end in `send`, which waits at `callGate`, reads the token and
 * judges the answer by the `code` in its body, not by the HTTP status.
 */
import { config } from '@/config'
import { httpRequest, log, storage } from '@/runtime'
import { callGate, isDoubtful, sessionGate, storedToken } from './gate'
import type { Params } from './request'
import { getServerUrl } from './server'
import { redirectToLogin, toLogin } from './to-login'

export interface ShopReply<Data = unknown> {
  code?: number
  msg?: string
  message?: string
  data: Data
}

interface Options {
  noAuth?: boolean
  /** Any answer counts, whatever its `code`. */
  noVerify?: boolean
}

const LOGIN_CODES = [410000, 410001, 410002, 401]

const refusals: Record<number, string> = {
  500: '系统异常',
  400: '参数校验失败',
  404: '没有找到相关数据',
  403: '没有相关权限',
}

const methods = ['options', 'get', 'post', 'put', 'head', 'delete', 'trace', 'connect'] as const

interface Call {
  method: string
  path: string
  data: Params
  options: Options
  form: boolean
}

async function send<Data>(call: Call, again = false): Promise<ShopReply<Data>> {
  const { method, path, data, options, form } = call
  const url = `${getServerUrl()}/api-shop/front/${path}`
  // Asked before the wait, because the `siteType` header depends on whether this call was held up.
  const waited = callGate.closed()
  await callGate.opened()
  // Read after the gate has opened, so that a token stored during the wait is the one that goes
  // out.
  const token = storedToken()
  const header = {
    'content-type': form ? 'application/x-www-form-urlencoded' : 'application/json',
    orgId: storage.get<string>('orgDeptId'),
    ...(token && !options.noAuth && { Authorization: `Bearer ${token}` }),
    ...(waited && { siteType: config.siteType }),
  }
  const answer = await httpRequest<ShopReply<Data>>({ url, method, data, header }).catch(() => null)
  if (!answer) throw '请求失败'
  const { body } = answer
  log.info('shop', path, body.code)
  // With `noVerify` even a login code comes back as an answer, without a redirect.
  if (options.noVerify || body.code === 200) return body
  if (body.code && LOGIN_CODES.includes(body.code)) {
    // `send` starts over and reads the token anew. `again` limits this to one repeat: a second
    // login code goes on to the login page instead of looping.
    if (!again && isDoubtful(token)) {
      await sessionGate.opened()
      return send(call, true)
    }
    void redirectToLogin(toLogin)
    throw body
  }
  // A missing `code` looks up 0, which has no entry, and so ends at the general text.
  throw body.msg || refusals[body.code ?? 0] || '系统错误'
}

type Operation = <Data = unknown>(path: string, data?: Params, options?: Options, form?: unknown) => Promise<ShopReply<Data>>

/**
 * Calls the shop service, by HTTP method. It rejects on every refusal: with the whole answer when the login has
 * lapsed, else with a text for the learner. `refusalText` reads either.
 */
export const requestShop = Object.fromEntries(
  methods.map((method) => [
    method,
    ((path, data = {}, options = {}, form = null) =>
      send({ method: method.toUpperCase(), path, data, options, form: form !== null })) satisfies Operation,
  ]),
) as Record<(typeof methods)[number], Operation>

export function refusalText(refusal: unknown): string {
  return typeof refusal === 'string' ? refusal : ((refusal as ShopReply | undefined)?.msg ?? '')
}
