import { randomInt } from 'node:crypto'
import { isMobile } from '../../src/utils/account-rules'
import { dateTimeText } from '../dates'
import { Refusal, remember, type Call } from '../topic'

const MINUTE = 60_000
const LIFE = 5 * MINUTE
const OUTBOX_SIZE = 500

/**
 * How many wrong codes a phone takes within this time, whichever codes it was sent. Those of one caller count by
 * themselves as well, so that a stranger who guesses shuts out themselves and not the phone's owner.
 */
const GUARD = { time: 15 * MINUTE, fromOne: 5, fromAll: 15 }

/** So many codes of a kind a phone gets while one is valid, whoever asks for them: the last of them can still be used. */
const MOST = 5

/** By what they are for, and phone, when they were sent. */
const sendings = remember('sms sendings', () => new Map<string, number[]>())

/** By what they are for, and phone. */
const codes = remember('sms codes', () => new Map<string, { code: string; ends: number }>())
const wrongTries = remember('wrong sms codes', () => new Map<string, { caller: string; at: number }[]>())

/** SMS that a phone would have received, the newest first. */
export const outbox = remember('sms', (): { phone: string; text: string; time: string }[] => [])

/**
 * What a code is for, as its SMS says; without it for the member's account. One for another use isn't accepted, or who asks
 * somebody for the code of a login could sign for them.
 */
export type Use = '' | '签署合同'

/** Sent again while it is valid, a code stays the same: who asks for more of them makes none useless. */
export function sendCode(call: Call, phone: string, sender: string, use: Use = ''): void {
  if (!isMobile(phone)) throw new Refusal(500, '请输入正确的手机号码')
  const before = (sendings(call).get(use + phone) ?? []).filter((at) => at > Date.now() - LIFE)
  if (before.length >= MOST) throw new Refusal(500, '获取验证码过于频繁，请稍后再试')
  sendings(call).set(use + phone, [...before, Date.now()])
  const sent = codes(call).get(use + phone)
  const code = sent && sent.ends > Date.now() ? sent.code : String(randomInt(100_000, 1_000_000))
  codes(call).set(use + phone, { code, ends: Date.now() + LIFE })
  const text = `【${sender}】您的验证码是${code}，${use && `用于${use}，`}5分钟内有效，请勿告诉他人。`
  const messages = outbox(call)
  messages.unshift({ phone, text, time: dateTimeText(new Date()) })
  messages.length = Math.min(messages.length, OUTBOX_SIZE)
}

/** Accepts the code that was sent to this phone for this use, once. */
export function useCode(call: Call, phone: string, code: string, use: Use = ''): void {
  const { caller } = call
  const tries = (wrongTries(call).get(phone) ?? []).filter(({ at }) => at > Date.now() - GUARD.time)
  const own = tries.filter((wrong) => wrong.caller === caller)
  if (own.length >= GUARD.fromOne || tries.length >= GUARD.fromAll) throw new Refusal(500, '验证码错误次数过多，请稍后再试')
  const sent = codes(call).get(use + phone)
  if (!sent || sent.ends < Date.now()) throw new Refusal(500, '验证码已失效，请重新获取')
  if (sent.code === code) return void codes(call).delete(use + phone)
  wrongTries(call).set(phone, [...tries, { caller, at: Date.now() }])
  throw new Refusal(500, '验证码错误')
}
