/*
 * Stubs `fetch` with ready answers and checks what the order and address calls make of them:
 * counts sent as text arrive as numbers, missing lists as empty ones, and failures as a refusal of
 * a certain kind. Each test sets its answer first and then makes the call.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import { saveAddress } from './address'
import { getOrderDetail, getOrderList } from './my-orders'

beforeEach(() => {
  setActivePinia(createPinia())
  installPages([])
})
const answering = (answer: object): unknown => vi.stubGlobal('fetch', () => Promise.resolve(Response.json(answer)))

/**
 * As the shop sends it, with numbers as text; `read` below is the same order as callers get it,
 * where `orderId` alone stays text.
 */
const order = { orderId: '7', paid: '1', status: '2', refundStatus: '0', orderInfoList: [{ cartNum: '3', isReply: '0' }] }
const read = { orderId: '7', paid: 1, status: 2, refundStatus: 0, orderInfoList: [{ cartNum: 3, isReply: 0 }] }

test.each([
  ['a page of rows', { list: [order] }, [read]],
  ['rows without their own lists', { list: [{ ...order, orderInfoList: null }] }, [{ ...read, orderInfoList: [] }]],
  ['a null row', [null, order], [read]],
  ['null for a list', { list: null }, []],
  ['null', null, []],
  ['an empty text', '', []],
])('a list is read once, where it arrives: %s', async (_, data, rows) => {
  answering({ code: 200, data })
  expect(await getOrderList()).toEqual(rows)
})

// Code 500 stands in the first two cases alike: only the `msg` makes a refusal of it.
test.each([
  ['a refusal has the shop’s reason', { code: 500, msg: '订单不存在' }, { kind: 'refused', text: '订单不存在' }],
  ['a shop in trouble refuses nothing', { code: 500 }, { kind: 'unanswered' }],
  ['nor does an answer without the record', { code: 200, data: null }, { kind: 'unanswered' }],
  ['nor one without what makes it', { code: 200, data: {} }, { kind: 'unanswered' }],
])('%s', async (_, answer, refusal) => {
  answering(answer)
  await expect(getOrderDetail()).rejects.toMatchObject(refusal)
})

test('a record is read where it arrives, too', async () => {
  answering({ code: 200, data: order })
  expect(await getOrderDetail()).toEqual(read)
})

test('an address whose answer got lost is found again by a phone number that comes as a number', async () => {
  const own = { realName: '林小满', phone: '19900001111', detail: '市场路5号', isDefault: false }
  const place = { province: '湖北省', city: '武汉市', district: '江岸区', cityId: 420102 }
  // `phone` comes after `...own`, so the number replaces the text of the same digits.
  const listed = { code: 200, data: [{ id: 8, ...own, ...place, phone: 19_900_001_111 }] }
  // Only the saving fails; any other request gets the list, from which the id 8 must come.
  vi.stubGlobal('fetch', (url: string) => (url.includes('editAddress') ? Promise.reject(new Error('lost')) : Promise.resolve(Response.json(listed))))
  expect(await saveAddress({ id: 0, ...own, address: place })).toBe(8)
})
