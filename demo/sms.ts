/*
 * Sends login codes as demo SMS and checks them. Each phone has at most one code, which ends by
 * use, by time or by too many wrong tries.
 */
import { randomInt } from 'node:crypto'
import { dateTimeText } from './dates'
import { isMobile } from './fields'
import { Refusal, remember, type Call } from './topic'

/**
 * The text of the SMS names the same 5 minutes, so change both together.
 */
const LIFE = 5 * 60_000
const MAX_WRONG_TRIES = 5
const OUTBOX_SIZE = 500

/** By phone. */
const codes = remember('sms codes', () => new Map<string, { code: string; ends: number; wrongTries: number }>())

/** SMS that a phone would have received, the newest first. */
export const outbox = remember('sms', (): { phone: string; text: string; time: string }[] => [])

export function sendCode(call: Call, phone: string, sender: string): void {
  if (!isMobile(phone)) throw new Refusal(500, '请输入正确的手机号码')
  // The upper bound is exclusive, so a code has six digits and no leading zero.
  const code = String(randomInt(100_000, 1_000_000))
  // Replaces an earlier code for this phone, and the count of wrong tries starts again.
  codes(call).set(phone, { code, ends: Date.now() + LIFE, wrongTries: 0 })
  const text = `【${sender}】您的验证码是${code}，5分钟内有效，请勿告诉他人。`
  const messages = outbox(call)
  messages.unshift({ phone, text, time: dateTimeText(new Date()) })
  // Cuts off the oldest. Without the minimum, a short list would be stretched with empty slots.
  messages.length = Math.min(messages.length, OUTBOX_SIZE)
}

/** Accepts the code that was sent to this phone, once. */
export function useCode(call: Call, phone: string, code: string): void {
  const sent = codes(call).get(phone)
  if (!sent || sent.ends < Date.now()) throw new Refusal(500, '验证码已失效，请重新获取')
  if (sent.code === code) return void codes(call).delete(phone)
  sent.wrongTries += 1
  // The fifth wrong try removes the code, so even the right one is then refused as expired.
  if (sent.wrongTries >= MAX_WRONG_TRIES) codes(call).delete(phone)
  throw new Refusal(500, '验证码错误')
}
