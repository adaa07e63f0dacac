import { log, toast } from '@/runtime'
import { isRecord } from '@/utils/records'
import { NO_ANSWER } from './server'

/**
 * - "refused": the service says no, and will say so again
 * - "gone": it doesn't have what the call is about, or no longer
 * - "unanswered": nobody can tell whether it has done what was asked
 * - "login": it answers members only, and the learner is on the way to the login, unless nobody waits
 * - "dropped": whoever the call was for is gone, and nobody else hears of it
 */
export type Kind = 'refused' | 'gone' | 'unanswered' | 'login' | 'dropped'

/** Why a call has come to nothing. It is no Error: that is a fault of ours. */
export interface Refusal {
  kind: Kind
  /** For the learner, in the service's words where it has said something. */
  text: string
  /** The service's own, where it has answered. */
  code?: number | string
  /** Nobody is to be told: nobody waits, or the learner knows. */
  isQuiet: boolean
}

const isTold = (kind: Kind): boolean => kind === 'login' || kind === 'dropped'

export const refuse = (kind: Kind, text = '', { code, isQuiet = isTold(kind) }: Partial<Refusal> = {}): Refusal => ({ kind, text, code, isQuiet })

export const unanswered = (text = NO_ANSWER): Refusal => refuse('unanswered', text)

export const DROPPED = refuse('dropped')

/** When no answer of the shop came, or none that anybody could go on with. */
export const UNANSWERED = unanswered('请求失败')

const NOT_FOUND = 404
const NO_MEMBER = 401
const LOGIN_CODES = [410000, 410001, 410002, NO_MEMBER]
/** The account was deleted or closed. */
const ENDED_CODES = [10105, 10102]

/** By these codes the shop tells that it answers members only. */
export const isLoginCode = (code: unknown): boolean => LOGIN_CODES.includes(code as number)

export const isAccountGone = (answer: unknown): boolean => isRecord(answer) && ENDED_CODES.includes((answer as { code: number }).code)

/** A service has said no. */
export function refusedWith(text: string, code?: number | string): Refusal {
  if (code === NO_MEMBER) return refuse('login', text, { code, isQuiet: false })
  return refuse(code === NOT_FOUND ? 'gone' : 'refused', text, { code })
}

/** What comes of a token that the service doesn't take, as `withToken()` tells it. */
export function refusedToken(verdict: 'good' | 'ended' | 'lost', text: string, code?: number | string): Refusal {
  if (verdict === 'lost') return unanswered()
  return verdict === 'ended' ? refuse('login', text, { code: NO_MEMBER }) : refusedWith(text || '没有相关权限', code)
}

export const isRefusal = (reason: unknown): reason is Refusal => isRecord(reason) && 'isQuiet' in reason

/** A text that the app itself says no with, such as "请输入姓名", is one like a service's. Undefined: a fault of ours. */
function toRefusal(reason: unknown): Refusal | undefined {
  if (isRefusal(reason)) return reason
  return typeof reason === 'string' ? refuse('refused', reason) : undefined
}

const isOf = (reason: unknown, ...kinds: Kind[]): boolean => kinds.includes(toRefusal(reason)?.kind as Kind)

/** Nobody can tell whether the service has done what was asked. */
export const isUnanswered = (reason: unknown): boolean => isOf(reason, 'unanswered')

/** The service says no, and will say so again. */
export const isRefused = (reason: unknown): boolean => isOf(reason, 'refused', 'gone')

export const isLoginDue = (reason: unknown): boolean => isOf(reason, 'login')

/** What was thrown, for the learner. */
export const refusalText = (reason: unknown): string => toRefusal(reason)?.text ?? '出错了，请重试'

/** No answer came to what may have happened, such as "反馈可能已提交". */
export const unclear = (maybe: string): Refusal => unanswered(`没有收到答复，${maybe}`)

/** Whatever comes of it, nobody is to be told. */
export const quietly = <Answer>(asked: Promise<Answer>): Promise<Answer> =>
  asked.catch((reason: unknown) => {
    throw isRefusal(reason) ? { ...reason, isQuiet: true } : reason
  })

/** Tells the learner what was thrown, unless nobody is to be told. */
export function tell(reason: unknown): void {
  if (!toRefusal(reason)) log.error('fault', reason)
  if (!toRefusal(reason)?.isQuiet) void toast(refusalText(reason))
}

/** The same for what nobody has dealt with: of a fault of ours the log hears alone. */
export const tellUnheard = (reason: unknown): void => (toRefusal(reason) ? tell(reason) : log.error('fault', reason))

/** For who can do without the answer: `call().catch(orNothing)`. */
export function orNothing(reason: unknown): undefined {
  if (!toRefusal(reason)) throw reason
}

/** Nothing where the service says no; where nobody can tell it still rejects. */
export function ifRefused(reason: unknown): undefined {
  if (!isRefused(reason)) throw reason
}

/** What was to be deleted is gone already, maybe by a call whose answer got lost. */
export function ifGone(reason: unknown): undefined {
  if (!isOf(reason, 'gone')) throw reason
}

export type Outcome<Data> = { data: Data; refusal?: undefined } | { data?: undefined; refusal: Refusal }

/** For who goes on with either: `const { data, refusal } = await outcomeOf(call())`. */
export const outcomeOf = <Data>(asked: Promise<Data>): Promise<Outcome<Data>> =>
  asked.then(
    (data) => ({ data }),
    (reason: unknown) => {
      const refusal = toRefusal(reason)
      if (!refusal) throw reason
      return { refusal }
    },
  )
