/*
 * Checks that a withdrawal whose answer was lost is not paid out twice. `loseFirst` stands in for
 * the shop and returns the list of amounts it has booked, which a test compares at the end. The
 * first try ends without an answer; the second, 61 seconds later, is sent or held back by what the
 * records tell.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { refusalText } from '@/calls'
import { installPages } from '@/runtime'
import { withdraw, type WithdrawalRequest } from './promotion'

const request = (money: string): WithdrawalRequest => ({ extractType: 'weixin', name: 'qm', wechat: 'qm', money })

/** A shop that hears of the first withdrawal or doesn't; its answer gets lost, and so do the records that would tell. */
function loseFirst(isHeard: boolean): string[] {
  const booked: string[] = []
  let tries = 0
  let isOut = false
  vi.stubGlobal('fetch', async (url: string, { body }: { body?: string } = {}) => {
    if (!url.includes('extractCash')) {
      // The assignment inside the condition uses the flag up: one request for records fails after
      // the lost answer, and later ones are answered.
      if (isOut && !(isOut = false)) throw new TypeError('lost')
      // Newest first, with a day of its own for each booking: the first gets 2027-01-01.
      // `newestWithdrawal` reads row 0, so a booking changes what it finds.
      const list = booked.map((money, index) => ({ status: 0, extractPrice: money, createTime: `2027-01-0${index + 1} 12:00:00` })).toReversed()
      return Response.json({ code: 200, data: { list: list.length ? [{ date: '2027-01', list }] : [] } })
    }
    const isFirst = !tries++
    // Booking comes before the throw below, so a withdrawal can be heard although its answer is
    // lost.
    if (!isFirst || isHeard) booked.push(JSON.parse(body!).money)
    if (isFirst && (isOut = true)) throw new TypeError('lost')
    return Response.json({ code: 200 })
  })
  return booked
}

beforeEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

// "70.0" and "70" are the same amount once `withdraw` turns them into numbers. An undefined text
// means that the second try went through.
test.each([
  ['is told of the first where the shop has booked it', true, '70.0', '上一笔提现已提交，请先查看提现记录', ['70']],
  ['is sent again where it hasn’t', false, '70', undefined, ['70']],
  ['of another amount waits for the learner to look', true, '90', '上一笔提现已提交，请先查看提现记录', ['70']],
])('a minute after a lost answer the next try %s', async (_, isHeard, money, told, all) => {
  const booked = loseFirst(isHeard)
  await expect(withdraw(request('70'))).rejects.toMatchObject({ text: '没有收到答复，提现可能已提交' })
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000)
  expect(await withdraw(request(money)).catch(refusalText)).toBe(told)
  expect(booked).toEqual(all)
})
