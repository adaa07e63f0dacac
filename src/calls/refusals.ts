import { isRecord } from '@/utils/records'
import { NO_ANSWER } from './server'

/** What `change()` and `requestShop` reject with: a text for the learner, or the service's whole answer where its code says more. */

/** What a call rejects with once its member is gone: nobody is told anything. */
export const DROPPED = ''
/** When no answer came. */
export const UNANSWERED = '请求失败'
/** The same when something came that isn't the shop's answer. */
export const UNREADABLE = '系统错误'
/** The shop is in trouble, and says nothing of what was asked. */
export const SHOP_FAILS = '系统异常'

const LOGIN_CODES = [410000, 410001, 410002, 401]
/** When the login page says all there is to say. */
export const LOGIN_DUE = { code: 401 }
/** The account was deleted or closed. */
const GONE_CODES = [10105, 10102]

const hasCode = (refusal: unknown, codes: number[]): boolean => isRecord(refusal) && codes.includes((refusal as { code?: number }).code ?? 0)

export const isAccountGone = (refusal: unknown): boolean => hasCode(refusal, GONE_CODES)

/** Only members are answered, and the learner has been sent to the login. */
export const isLoginDue = (refusal: unknown): boolean => hasCode(refusal, LOGIN_CODES)

const UNCLEAR = '没有收到答复，'
/** The same in words that say what may have happened, such as "反馈可能已提交". */
export const unclear = (maybe: string): string => UNCLEAR + maybe

/** The service hasn't refused: whether it has done what was asked, nobody can tell. */
export const isUnanswered = (refusal: unknown): boolean =>
  [UNANSWERED, UNREADABLE, SHOP_FAILS, NO_ANSWER].includes(refusal as string) || String(refusal).startsWith(UNCLEAR)

/** The service says no, and will say so again. Else nobody can tell, or the learner is on the way to the login. */
export const isRefused = (refusal: unknown): boolean => !isUnanswered(refusal) && !isLoginDue(refusal)

export const refusalText = (refusal: unknown): string => (typeof refusal === 'string' ? refusal : ((refusal as { msg?: string } | undefined)?.msg ?? ''))
