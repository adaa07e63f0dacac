import { randomInt } from 'node:crypto'
import { dateTimeText } from './dates'
import { isMobile } from './fields'
import { Refusal } from './http'
import type { State } from './state'

const LIFE = 5 * 60_000
const MAX_WRONG_TRIES = 5
const OUTBOX_SIZE = 500

export function sendCode(state: State, phone: string, sender: string): void {
  if (!isMobile(phone)) throw new Refusal(500, '请输入正确的手机号码')
  const code = String(randomInt(100_000, 1_000_000))
  state.smsCodes.set(phone, { code, ends: Date.now() + LIFE, wrongTries: 0 })
  const text = `【${sender}】您的验证码是${code}，5分钟内有效，请勿告诉他人。`
  state.outbox.unshift({ phone, text, time: dateTimeText(new Date()) })
  state.outbox.length = Math.min(state.outbox.length, OUTBOX_SIZE)
}

/** Accepts the code that was sent to this phone, once. */
export function useCode(state: State, phone: string, code: string): void {
  const sent = state.smsCodes.get(phone)
  if (!sent || sent.ends < Date.now()) throw new Refusal(500, '验证码已失效，请重新获取')
  if (sent.code === code) return void state.smsCodes.delete(phone)
  sent.wrongTries += 1
  if (sent.wrongTries >= MAX_WRONG_TRIES) state.smsCodes.delete(phone)
  throw new Refusal(500, '验证码错误')
}
