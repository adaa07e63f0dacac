import { config } from '@/config'
import { httpRequest, log, networkType, storage, type Answer, type RequestOptions } from '@/runtime'
import { isBlank, showLoadingCustom } from '@/store/loading'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { begunBy } from './begun-by'
import { forPage } from './left-pages'
import { isEmptyList, readAs, readReply, type Reads } from './reads'
import { quietly, refuse, refusedToken, refusedWith, unanswered, type Refusal } from './refusals'
import { getServerUrl, NO_ANSWER } from './server'
import { toLogin } from './to-login'
import { withToken } from './with-token'

/** What a call is told. Each names an exam as `specialtyId` by itself; whoever wants another than the current one passes its `majorId`. */
export interface Params {
  [name: string]: unknown
  specialtyId?: never
}

/** Some calls take a list in place of parameters. */
export type Given = Params | object[]

/** What the school service answers with success. A list may come as `rows`, and an empty one as null. */
export interface Reply<Data = unknown> {
  code?: number
  msg?: string
  data: Data
  rows?: Data
  /** Of a list that comes page by page: how many rows there are. */
  total?: number
}

export interface Flags {
  /** The page doesn't show that it waits. */
  noLoading?: boolean
  /** The call goes out without the session's token. */
  noCheckAuth?: boolean
  /** The page in front is nothing without the answer: the failure panel takes its place where none comes. */
  covers?: boolean
  /** Nobody on the screen waits for the call: whatever comes of it, nothing shows. */
  quiet?: boolean
  /** The call doesn't depend on who is signed in and on the school's settings, so it doesn't wait for them. */
  noWait?: boolean
  /** The call does something each time that it arrives, so it goes out once, and its answer may take its time. */
  once?: boolean
  /** Nobody can do anything with an answer that lacks its record or list, or this part of its record: it is none. */
  needed?: boolean | string
  /** What the learner hears of a refusal without words. */
  wordless?: string
  /** What it sends tells of a person: the log keeps none of it. */
  isPrivate?: boolean
  /** Whose call it is, if not that of who is signed in: it goes out for nobody else, and nobody else hears of its answer. */
  memberId?: Id
}

type Header = NonNullable<RequestOptions['header']>
type Options = Omit<Partial<RequestOptions>, 'header'> & { header?: Header | ((token: string) => Header) }

const ATTEMPTS = 5
/** Of the first attempt. On a line that needs longer, the later ones get through. */
const TIMEOUT = 10_000
const LONGER_TIMEOUT = 25_000

const secret = /pass|pwd|^code$|captcha|token|secret|card|^key$|name|phone|mobile/i

/** For the log: what was sent, without what must stay secret or tells who somebody is. */
const withoutSecrets = (params: object): object => Object.fromEntries(Object.entries(params).map(([name, value]) => [name, secret.test(name) ? '***' : value]))

/** With the school, and the exam that it is about. */
function withOurs(own: Record<string, unknown> = {}): Record<string, unknown> {
  const given = { ...own, orgDeptId: storage.get('orgDeptId'), specialtyId: own.majorId || storage.get('curMajorId') }
  return Object.fromEntries(Object.entries(given).filter(([, value]) => value !== null && value !== undefined))
}

/** Read anew at each attempt: token, school and major can have changed since the last. */
function build(path: string, options: Options, flags: Flags, token: string, attempt: number): RequestOptions {
  const own = typeof options.header === 'function' ? options.header(token) : options.header
  const data = Array.isArray(options.data) ? options.data : withOurs(options.data)
  const header: Header = flags.noCheckAuth
    ? (own ?? { 'content-type': 'application/x-www-form-urlencoded', multiportType: 1, siteType: config.siteType })
    : { ...own, ...(token && { Authorization: `Bearer ${token}` }) }
  const timeout = attempt === 1 ? TIMEOUT : LONGER_TIMEOUT
  return { timeout: flags.once ? undefined : timeout, ...options, url: getServerUrl() + path, data, header }
}

function statusMessage({ status, statusText }: Answer): string {
  if (status >= 500) return `服务器内部错误：${status}|${statusText}`
  return status >= 300 ? `请求状态码：${status}` : NO_ANSWER
}

/**
 * Calls the school service, and rejects with a `Refusal` where it says no or nothing, after five attempts. It shows nothing by
 * itself but the failure panel and the login.
 */
export async function request<Data = unknown>(path: string, options: Options = {}, flags: Flags = {}): Promise<Reply<Data>> {
  const isTheirs = flags.noCheckAuth ? () => true : begunBy(flags.memberId)
  const hideLoading = flags.noLoading || flags.quiet ? undefined : showLoadingCustom()
  const asked = send<Data>(path, options, flags, isTheirs)
  return (flags.quiet ? quietly(asked) : asked).finally(hideLoading)
}

const LOGIN_OVER = 406

/** The service tells it in either way. */
const isLoginOver = (answer: Answer | null): boolean => answer?.status === 401 || readReply<Reply>(answer?.body).code === LOGIN_OVER

async function send<Data>(path: string, options: Options, flags: Flags, isTheirs: () => boolean): Promise<Reply<Data>> {
  const attempts = flags.once ? 1 : ATTEMPTS
  /** Who has sent something hears of the line, whatever has come in place of an answer. */
  const silence = (text: string): Refusal => unanswered(flags.once ? NO_ANSWER : text)

  for (let attempt = 1; ; attempt++) {
    const ask = (token: string) => httpRequest(build(path, options, flags, token, attempt)).catch(() => null)
    const { answer, refused } = await withToken(isTheirs, ask, isLoginOver, flags)
    const body = readReply<Reply<Data>>(answer?.body)
    const { code, msg = '' } = body

    if (answer?.status === 200 && (!refused || refused === 'good')) {
      useScreen().setTimeoutShow(false)
      if (code === 200) return body
      log.info('refused', path, flags.isPrivate ? '***' : withoutSecrets(options.data ?? {}), code, msg)
      if (code === LOGIN_OVER) {
        if (!flags.quiet) {
          // A page beneath the login that still took them for signed in would lead there again and again.
          useSession().clearUserInfo({ hasLapsed: true })
          void toLogin()
        }
        throw refuse('login', msg, { code })
      }
      // Without a code it has been cut off, or somebody on the way has answered, such as a Wi-Fi that wants a login.
      throw code === undefined ? silence(msg || '接口异常') : refusedWith(msg || flags.wordless || '接口异常', code)
    }
    if (refused) throw refusedToken(refused, msg, code)

    const mayCover = !answer && Boolean(flags.covers) && isBlank()
    // Where the phone knows that it has no network, nobody waits for the last attempt to be told.
    if (mayCover && (attempt === attempts || (await networkType()) === 'none')) useScreen().setTimeoutShow(true)
    if (attempt === attempts) throw { ...silence(answer ? statusMessage(answer) : NO_ANSWER), isQuiet: mayCover }
    await pause(answer ? 500 : 800)
  }
}

export interface Endpoint<Data> extends Flags {
  /** How its record is read, or each of its rows. */
  reads?: Reads<Data extends (infer Row)[] | null ? Row : NonNullable<Data>>
}

type Whole<Data> = (params?: Given, flags?: Flags) => Promise<Reply<Data>>

/** A call as `endpoint()` and `change()` make it, with what comes beside its data. */
export const wholeCall =
  <Data>(method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, { reads, ...own }: Endpoint<Data>): Whole<Data> =>
  async (params = {}, flags = {}) => {
    const address = path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(String((params as Params)[name])))
    const told = { ...own, ...flags }
    const { rows, ...reply } = await request<Data>(address, { method, data: params }, told)
    const data = (reply.data === undefined ? rows : (reply.data ?? rows ?? null)) as Data
    const { needed } = told
    const part = typeof needed === 'string' ? data?.[needed as keyof Data] : data
    if (needed && !part && !isEmptyList(part, reads?.[needed as keyof typeof reads])) throw refuse('unanswered', NO_ANSWER, { isQuiet: told.quiet })
    return { ...reply, data: readAs(data, reads) }
  }

export interface EndpointCall<Data> {
  (params?: Given, flags?: Flags): Promise<Data>
  /** The same with what comes beside it, such as how many rows there are. */
  whole: Whole<Data>
}

/**
 * One endpoint of the school service as a function of its parameters, of which a path may hold some, such as `/paper/:id`. It
 * answers the record or the list, or rejects with a `Refusal`. Each call also names the app's school and, as `specialtyId`, its
 * `majorId` or else the current exam; whoever wants another one passes that `majorId`.
 */
export function endpoint<Data = unknown>(method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, options: Endpoint<Data> = {}): EndpointCall<Data> {
  const whole = wholeCall(method, path, options)
  const call = async (params?: Given, flags?: Flags): Promise<Data> => (await forPage(whole(params, flags))).data
  return Object.assign(call, { whole })
}

/** How many rows the list has, for who wants to know no more of it. */
export const totalOf =
  ({ whole }: EndpointCall<unknown>) =>
  async (params?: Given, flags?: Flags): Promise<number> =>
    Number((await whole(params, flags)).total) || 0
