import { config } from '@/config'
import { httpRequest, log, storage, toast, type Answer, type RequestOptions } from '@/runtime'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { callGate, isDoubtful, sessionGate, storedToken } from './gate'
import { getServerUrl } from './server'
import { redirectToLogin } from './to-login'

export type Params = Record<string, unknown>

/** What the school service answers. `data` and `rows` are there when `code` is 200, but an empty list may come as null. */
export interface Reply<Data = unknown> {
  /** 200 and 0 mean success; "fail" that there was no usable answer. */
  code?: number | 'fail'
  msg?: string
  data: Data
  rows: Data
  total?: number
  /** Only the token check answers it. */
  active?: boolean
  access_token?: string
}

export interface Flags {
  /** The call neither raises nor lowers the loading overlay. */
  noLoading?: boolean
  /** The call goes out without the session's token. */
  noCheckAuth?: boolean
  /** A refusal shows no message. */
  noToast?: boolean
  /** The call itself decides about the session, so it can't wait for that. */
  noWait?: boolean
}

type Header = NonNullable<RequestOptions['header']>
type Options = Omit<Partial<RequestOptions>, 'header'> & { header?: Header | ((token: string) => Header) }

const ATTEMPTS = 5
const TIMEOUT = 10_000
export const NO_ANSWER = '网络异常请重试！'

const secret = /pass|pwd|^code$|captcha|token|secret|^key$/i

/** For the log: what was sent, without what must stay secret. */
const withoutSecrets = (params: Params): Params =>
  Object.fromEntries(Object.entries(params).map(([name, value]) => [name, secret.test(name) ? '***' : value]))

const failed = (msg: string): Reply<never> => ({ code: 'fail', msg }) as Reply<never>

/** Read anew at each attempt: token, school and major can have changed since the last. */
function build(path: string, options: Options, flags: Flags, token: string): RequestOptions {
  const own = typeof options.header === 'function' ? options.header(token) : options.header
  const given: Params = {
    ...options.data,
    orgDeptId: storage.get('orgDeptId'),
    specialtyId: options.data?.majorId || storage.get('curMajorId'),
  }
  const data = Object.fromEntries(Object.entries(given).filter(([, value]) => value !== null && value !== undefined))
  const header: Header = flags.noCheckAuth
    ? (own ?? { 'content-type': 'application/x-www-form-urlencoded', multiportType: 1, siteType: config.siteType })
    : { ...own, ...(token && { Authorization: `Bearer ${token}` }) }
  return { timeout: TIMEOUT, ...options, url: getServerUrl() + path, data, header }
}

function statusMessage({ status, statusText }: Answer): string {
  if (status >= 500) return `服务器内部错误：${status}|${statusText}`
  return status >= 300 ? `请求状态码：${status}` : NO_ANSWER
}

/**
 * Calls the school service. It always resolves: with the answer, or after five attempts with `code` "fail";
 * the learner has then been told. Callers only look at `code`.
 */
export async function request<Data = unknown>(
  path: string,
  options: Options = {},
  flags: Flags = {},
): Promise<Reply<Data>> {
  const screen = useScreen()
  const isWaiting = !flags.noWait && callGate.closed()
  if (!isWaiting && !flags.noLoading) screen.showLoadingCustom()
  const { page } = screen.loadding
  const lower = (): void => void (flags.noLoading || screen.hideLoadingCustom(page))
  let again = false
  if (isWaiting) await callGate.opened()

  for (let attempt = 1; ; attempt++) {
    const token = storedToken()
    const sent = build(path, options, flags, token)
    const answer = await httpRequest<Reply<Data> | string | null>(sent).catch(() => null)
    const body = (answer?.body && typeof answer.body === 'object' ? answer.body : {}) as Reply<Data>

    if (answer?.status === 200) {
      lower()
      return settle(path, sent, body, flags)
    }
    if (answer?.status === 401) {
      if (!flags.noWait && !again && isDoubtful(token)) {
        again = true
        await sessionGate.opened()
        continue
      }
      lower()
      await redirectToLogin(() => {
        useSession().clearUserInfo()
        return screen.setLoginModal()
      })
      return body
    }
    if (attempt < ATTEMPTS) {
      await pause(answer ? 500 : 800)
      continue
    }
    lower()
    if (!answer) {
      screen.setTimeoutShow(true)
      return failed(NO_ANSWER)
    }
    void toast(statusMessage(answer))
    return failed(statusMessage(answer))
  }
}

function settle<Data>(path: string, sent: RequestOptions, body: Reply<Data>, flags: Flags): Reply<Data> {
  if (body.code === 0 || body.code === 200 || body.access_token || body.active) return body
  if (body.code === 406) void redirectToLogin(useScreen().setLoginModal)
  else {
    if (!flags.noToast) void toast(body.msg || '接口异常')
    log.info('refused', path, withoutSecrets(sent.data ?? {}), body.code, body.msg)
  }
  return body
}

/**
 * Whether a call has done what it should. For forms without the page wrapper, whose panel tells elsewhere that no
 * answer came: here a message does.
 */
export function hasWorked({ code, msg = '' }: Reply): boolean {
  if (code === 'fail') void toast(msg)
  return code === 200
}

/** One endpoint of the school service as a function of its parameters. */
export const endpoint =
  <Data = unknown>(method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, own: Flags = {}) =>
  (params: Params = {}, flags: Flags = {}): Promise<Reply<Data>> =>
    request<Data>(path, { method, data: params }, { ...own, ...flags })
