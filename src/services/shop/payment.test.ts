/*
 * Drives `payForOrder` and `payWithoutOrder` through wallet outcomes, lost answers and refusals,
 * with the shop's `orderPay` mocked and the wallet's outcome set on `phone`. It checks both the
 * outcome returned and what `mayBePaid` remembers of an order, since that memory tells whether an
 * order may already be paid.
 */
import { UNANSWERED } from '@/calls'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, phone, type Page } from '@/runtime'
import { getUserInfo } from '@/services/account/session'
import { orderPay } from './order'
import { mayBePaid, payForOrder, payWithoutOrder } from './payment'

vi.mock('./order', () => ({ orderPay: vi.fn() }))
vi.mock('@/services/account/session', () => ({ getUserInfo: vi.fn(() => Promise.resolve()) }))

const alipay = { payType: 'alipay', alipayRequest: 'signed' } as const
let isFront = true
const page = { isFront: () => isFront } as Page
/** What the wallet's service answers. */
let provider: () => Promise<Response>

beforeEach(() => {
  isFront = true
  installPages([])
  // The counts of renewals are exact, so calls from the case before must not linger.
  vi.mocked(getUserInfo).mockClear()
  provider = () => Promise.resolve(Response.json({ code: 200 }))
  vi.stubGlobal('fetch', (url: string) => (url.endsWith('/demo/pay') ? provider() : Promise.resolve(Response.json({ code: 200 }))))
})

test.each([
  ['paid', 'paid', 1],
  ['held', 'paid', 1],
  ['failed', 'failed', 0],
  ['cancelled', 'cancelled', 0],
])('a recharge, when the wallet answers %s, is %s', async (answer, outcome, renewals) => {
  phone.outcomes = { payment: answer }
  expect(await payWithoutOrder(page, async () => alipay)).toMatchObject({ outcome })
  // `renewBalance` goes through `getUserInfo`, so its calls count the renewals: one for a payment
  // that went through, none for a failed or cancelled one.
  expect(getUserInfo).toHaveBeenCalledTimes(renewals)
})

test('without an answer a recharge hasn’t begun, and a wallet may have paid', async () => {
  phone.outcomes = { payment: 'paid' }
  await expect(payWithoutOrder(page, () => Promise.reject(UNANSWERED))).rejects.toBe(UNANSWERED)
  // Here the shop has already said how to pay, and only the wallet's service stays silent, so the
  // outcome is unclear instead of a rejection.
  provider = () => Promise.reject(new TypeError('offline'))
  expect(await payWithoutOrder(page, async () => alipay)).toMatchObject({ outcome: 'unclear' })
})

test.each([
  ['yue', '1.00', true],
  ['weixin', '0.00', true],
  ['weixin', '1.00', false],
] as const)('without an answer an order asked to be paid by %s, with ￥%s due, may be paid: %s', async (payType, payPrice, isOpen) => {
  // Outcomes are cached by order number, so each case takes its own, such as "yue1.00", and can't
  // read another's.
  const orderNo = payType + payPrice
  vi.mocked(orderPay).mockRejectedValueOnce(UNANSWERED)
  const outcome = await payForOrder(page, { orderNo, payType, payChannel: '', payPrice }).catch((refusal: unknown) => refusal)
  // With the balance, or with "0.00" due, the shop may book the order without a wallet, so a lost
  // answer leaves it open. With "1.00" due by a wallet that never opened, the rejection passes
  // through.
  expect(outcome).toEqual(isOpen ? { outcome: 'unclear' } : UNANSWERED)
  expect(mayBePaid(orderNo)).toBe(isOpen)
})

test('an order counts as perhaps paid from the moment the balance may be booked, until the shop refuses', async () => {
  let refuse: (reason: string) => void = () => undefined
  vi.mocked(orderPay).mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
  const paying = payForOrder(page, { orderNo: '2', payType: 'yue', payChannel: '', payPrice: '1' })
  // Checked before anything is awaited: the mark is set before the shop is even asked.
  expect(mayBePaid('2')).toBe(true)
  refuse('余额不足')
  await expect(paying).rejects.toBe('余额不足')
  // A refusal restores the former outcome, which is none for this order.
  expect(mayBePaid('2')).toBe(false)
})

// The shop's `payType` overrules the one asked for; the channel matters only for Alipay, where
// "weixinh5" leads to the browser and "appAliPay" opens the wallet.
test.each([
  ['weixinh5', 'weixinAppAndroid', 'inBrowser'],
  ['alipay', 'weixinh5', 'inBrowser'],
  ['alipay', 'appAliPay', 'paid'],
] as const)('an order that the shop wants to be paid by %s, asked for %s, is %s', async (payType, payChannel, outcome) => {
  phone.outcomes = { payment: 'paid' }
  vi.mocked(orderPay).mockResolvedValueOnce({ ...alipay, payType, orderNo: '3' })
  expect(await payForOrder(page, { orderNo: '3', payType: 'alipay', payChannel, payPrice: '1' })).toMatchObject({ outcome, payType })
})
