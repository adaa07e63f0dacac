/*
 * Drives a purchase through pricing and ordering with `./order` mocked, so that a test decides
 * when and how the shop answers. Each price asked for adds an entry to `answers`, which can be
 * given or refused in any order, and this is how overtaken answers are staged. The later tests go
 * on to `order`, and the table at the end checks which fault `orderFault` names first.
 */
import { UNANSWERED } from '@/calls'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DeliveryAddress } from './address'
import type { CouponRecord } from './coupons'
import { orderCreate, postOrderComputed, type OrderPrice } from './order'
import type { PickupStore } from './pickup'
import { orderFault, purchaseOf } from './purchase'

vi.mock('./order', () => ({ postOrderComputed: vi.fn(), orderCreate: vi.fn() }))

/** How each price that was asked for is answered, in the order of asking. */
let answers: { give: (payFee: string) => void; refuse: (reason: string) => void }[]
/**
 * Purchases are kept by pre-order number for as long as the module lives, so every `begin` takes a
 * new number to get a fresh one.
 */
let lastNumber = 0

beforeEach(() => {
  setActivePinia(createPinia())
  answers = []
  vi.mocked(postOrderComputed).mockImplementation(
    () =>
      new Promise((resolve, refuse) => {
        // `choose` gets here before it returns, so the entry can be used on the very next line.
        answers.push({ give: (payFee) => resolve({ payFee } as OrderPrice), refuse })
      }),
  )
})

/**
 * Stands where `settlePrice` would look up the address. As it rejects, a test fails if the lookup
 * is made although the address is known.
 */
const unasked = (): Promise<void> => Promise.reject('地址已知')

function begin() {
  const purchase = purchaseOf({ preOrderNo: String(++lastNumber) })
  // With delivery by courier no price counts as current while this is false.
  purchase.isAddressKnown = true
  return purchase
}

test('an overtaken price is neither shown nor complained about, whenever it comes', async () => {
  const purchase = begin()
  const choices = [purchase.choose({ useIntegral: true }), purchase.choose({ shippingType: 1 }), purchase.choose({ useIntegral: false })]
  // The newest request is answered first. The 47.00 that follows must not replace 59.00, and the
  // refusal must not reject its `choose`, or `Promise.all` would throw.
  answers[2]!.give('59.00')
  answers[0]!.give('47.00')
  answers[1]!.refuse('系统异常')
  await Promise.all(choices)
  expect(purchase.price?.payFee).toBe('59.00')
  expect(purchase.isPriced()).toBe(true)
})

test('the price settles on what is chosen last, and is asked for again after a refusal', async () => {
  const purchase = begin()
  const refused = purchase.choose({ useIntegral: true })
  answers[0]!.refuse('请求失败')
  await expect(refused).rejects.toBe('请求失败')
  const settled = purchase.settlePrice(unasked)
  // Chosen while `settlePrice` waits for answer 1. That one is overtaken, so 47.00 is dropped and
  // the loop goes on to wait for answer 2 instead of asking a further time.
  void purchase.choose({ shippingType: 1 })
  answers[1]!.give('47.00')
  await Promise.resolve()
  answers[2]!.give('41.00')
  await settled
  expect(purchase.price?.payFee).toBe('41.00')
  await purchase.settlePrice(unasked)
  // The price was already that of the choices, so the second `settlePrice` asked for nothing.
  expect(answers).toHaveLength(3)
})

test('a coupon that another order has taken goes, and the price is that without it', async () => {
  const purchase = begin()
  const chosen = purchase.choose({ coupon: { id: 61 } as CouponRecord })
  answers[0]!.refuse('优惠券不可用')
  // The request without the coupon follows once the refusal has been handled, some turns later, so
  // it has to be waited for.
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!.give('65.00')
  await chosen
  // `isPriced` holds because both sides now have `couponId` 0: the price was asked for with it,
  // and the coupon has become null.
  expect([purchase.coupon, purchase.price?.payFee, purchase.isPriced()]).toEqual([null, '65.00', true])
})

test('after an absence the old price counts no more, until the address has been looked up and priced anew', async () => {
  const purchase = begin()
  const chosen = purchase.choose({ addressId: 5 })
  answers[0]!.give('65.00')
  await chosen
  purchase.outdate()
  expect(purchase.isPriced()).toBe(false)
  // A failed lookup ends `settlePrice` before any price is asked for, so the count stays at 1.
  await expect(purchase.settlePrice(() => Promise.reject(UNANSWERED))).rejects.toBe(UNANSWERED)
  expect(answers).toHaveLength(1)

  // The lookup is done without waiting for the price that it starts; the loop in `settlePrice`
  // then finds that request under way and joins it.
  const settled = purchase.settlePrice(async () => void purchase.choose({ addressId: 5, isAddressKnown: true }))
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(purchase.isPriced()).toBe(false)
  answers[1]!.give('77.00')
  await settled
  expect(purchase.price?.payFee).toBe('77.00')
})

test('an order is to be paid as the checkout shows it; after a refusal that is asked for anew', async () => {
  const purchase = begin()
  const chosen = purchase.choose({ useIntegral: true })
  answers[0]!.give('53.00')
  await chosen
  vi.mocked(orderCreate).mockRejectedValueOnce('积分不足')
  await expect(purchase.order()).rejects.toBe('积分不足')
  // The refused order has itself asked for a new price, which is `answers[1]`; `settlePrice` below
  // waits for it.
  expect(purchase.isPriced()).toBe(false)
  answers[1]!.give('65.00')
  await purchase.settlePrice(unasked)

  // The order exists although it costs 77.00 and 65.00 was shown: `order` rejects, yet the number
  // is kept.
  vi.mocked(orderCreate).mockResolvedValueOnce({ orderNo: '7', payPrice: '77.00' })
  await expect(purchase.order()).rejects.toContain('￥77.00')
  expect(purchase.orderNo).toBe('7')
  // Another checkout doesn't make it once more.
  await expect(purchase.order()).rejects.toContain('￥77.00')
})

test('two checkouts that order at the same time make one order, and nothing can be chosen meanwhile', async () => {
  const purchase = begin()
  const chosen = purchase.choose({ useIntegral: true })
  answers[0]!.give('53.00')
  await chosen
  // Forgets the calls of the test before, which would spoil the count at the end.
  vi.mocked(orderCreate).mockClear()
  // "53.0" equals "53.00" as a number, so both calls return the price as shown.
  vi.mocked(orderCreate).mockResolvedValueOnce({ orderNo: '7', payPrice: '53.0' })
  const orders = [purchase.order(), purchase.order()]
  // Already true before any answer, since `order` stores the promise before it first waits; the
  // second call finds it there.
  expect(purchase.isSettled).toBe(true)
  expect(await Promise.all(orders)).toEqual(['53.00', '53.00'])
  expect(orderCreate).toHaveBeenCalledTimes(1)
})

/**
 * A pickup order without a fault; each row below changes just what it is about.
 */
const pickup = {
  payType: 'yue', shippingType: 1, addressInfo: undefined, contacts: '温秋', contactsTel: '19900000009', system_store: {} as PickupStore,
} as const

// Several rows hold two faults to fix which is told first: the payment before the address, the
// phone's form before the name, the name before the store. By courier the empty contact is no
// fault. "温·" has two characters, but a part must follow the dot.
test.each([
  [undefined, undefined, {}],
  [undefined, undefined, { shippingType: 0, addressInfo: {} as DeliveryAddress, contacts: '' }],
  [undefined, undefined, { contacts: '买买提·艾力' }],
  [undefined, undefined, { contacts: '温秋 ' }],
  ['请选择支付方式', undefined, { payType: '', shippingType: 0 }],
  ['请选择收货地址', 'place', { shippingType: 0 }],
  ['请填写联系人或联系人电话', 'contacts', { contacts: '', contactsTel: '1' }],
  ['请填写联系人或联系人电话', 'contactsTel', { contactsTel: '' }],
  ['请填写正确的手机号', 'contactsTel', { contactsTel: '12900000009', contacts: '温' }],
  ['请填写您的真实姓名', 'contacts', { contacts: '温' }],
  ['请填写您的真实姓名', 'contacts', { contacts: '温·' }],
  ['请填写您的真实姓名', 'contacts', { contacts: '温 秋', system_store: undefined }],
  ['暂无门店,请选择其他方式', 'place', { system_store: undefined }],
] as const)('%s at %s: %o', (reason, at, changes) => {
  // `toEqual` treats an undefined `at` like a missing one, as in the fault about the payment.
  expect(orderFault({ ...pickup, ...changes })).toEqual(reason && { reason, at })
})
