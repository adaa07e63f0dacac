/*
 * Checks the limits on sending and trying SMS codes, through sendCode, useCode and the outbox.
 * Each test calls play for fresh state, then sends codes and tries them as different callers.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { Call } from '../topic'
import { outbox, sendCode, useCode } from './sms'

const PHONE = '13700000001'

// Otherwise a clock moved ahead would stay so for the next test.
afterEach(() => void vi.useRealTimers())

/** An SMS service of its own, as callers at several addresses see it. */
function play() {
  const memory = new Map()
  const from = (caller: string) => ({ memory, caller }) as Call
  const send = (): string => {
    sendCode(from('anywhere'), PHONE, '学校')
    // The outbox has the newest first, so this is the SMS just sent.
    return /\d{6}/.exec(outbox(from('anywhere'))[0]!.text)![0]
  }
  const isAccepted = (caller: string, code: string): boolean => {
    try {
      useCode(from(caller), PHONE, code)
      return true
    } catch {
      return false
    }
  }
  return { send, isAccepted }
}

it('a stranger who guesses is shut out over all codes for a while, the phone’s owner isn’t', () => {
  const { send, isAccepted } = play()
  send()
  // Codes start at 100000, so this one is always wrong.
  for (let tries = 0; tries < 5; tries++) expect(isAccepted('stranger', '000000')).toBe(false)
  // Five wrong tries shut the caller out, even with the right code.
  expect(isAccepted('stranger', send())).toBe(false)
  expect(isAccepted('owner', send())).toBe(true)

  // One minute past the 15 for which wrong tries count.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 })
  expect(isAccepted('stranger', send())).toBe(true)
})

it('strangers at many addresses don’t get further than some tries together', () => {
  const { send, isAccepted } = play()
  const code = send()
  // One try each keeps every caller below five, but together they reach the phone's limit of 15.
  for (let tries = 0; tries < 15; tries++) expect(isAccepted(`stranger ${tries}`, '000000')).toBe(false)
  expect(isAccepted('another stranger', code)).toBe(false)
})

it('a code that is asked for again stays valid', () => {
  const { send, isAccepted } = play()
  const first = send()
  send()
  expect(isAccepted('owner', first)).toBe(true)
  // Its use deleted the first code, so a new one is drawn.
  expect(send()).not.toBe(first)
})

it('nobody has a phone flooded, and its owner can still use the last code', () => {
  const { send, isAccepted } = play()
  const codes = Array.from({ length: 5 }, send)
  expect(send).toThrow('过于频繁')
  expect(isAccepted('owner', codes.at(-1)!)).toBe(true)
  // The five sendings count for five minutes only.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 6 * 60_000 })
  expect(send).not.toThrow()
})
