import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { postOrderComputed, type OrderPrice } from './order'
import { orderFault, purchaseOf } from './purchase'
import type { PickupStore } from './store'
import type { DeliveryAddress } from './user'

vi.mock('./order', () => ({ postOrderComputed: vi.fn() }))

/** How each price that was asked for is answered, in the order of asking. */
let answers: { give: (payFee: string) => void; refuse: (reason: string) => void }[]
let lastNumber = 0

beforeEach(() => {
  setActivePinia(createPinia())
  answers = []
  vi.mocked(postOrderComputed).mockImplementation(
    () =>
      new Promise((resolve, refuse) => {
        answers.push({ give: (payFee) => resolve({ data: { payFee } as OrderPrice }), refuse })
      }),
  )
})

const begin = () => purchaseOf(String(++lastNumber))

test('an overtaken price is neither shown nor complained about, whenever it comes', async () => {
  const purchase = begin()
  const choices = [purchase.choose({ useIntegral: true }), purchase.choose({ shippingType: 1 }), purchase.choose({ useIntegral: false })]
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
  const settled = purchase.settlePrice()
  void purchase.choose({ shippingType: 1 })
  answers[1]!.give('47.00')
  await Promise.resolve()
  answers[2]!.give('41.00')
  await settled
  expect(purchase.price?.payFee).toBe('41.00')
  await purchase.settlePrice()
  expect(answers).toHaveLength(3)
})

const pickup = {
  payType: 'yue', shippingType: 1, addressInfo: undefined, contacts: '温秋', contactsTel: '19900000009', system_store: {} as PickupStore,
} as const

test.each([
  ['', {}],
  ['', { shippingType: 0, addressInfo: {} as DeliveryAddress, contacts: '' }],
  ['请选择支付方式', { payType: '', shippingType: 0 }],
  ['请选择收货地址', { shippingType: 0 }],
  ['请填写联系人或联系人电话', { contacts: '', contactsTel: '1' }],
  ['请填写联系人或联系人电话', { contactsTel: '' }],
  ['请填写正确的手机号', { contactsTel: '12900000009', contacts: '温' }],
  ['请填写您的真实姓名', { contacts: '温' }],
  ['请填写您的真实姓名', { contacts: '温 秋', system_store: undefined }],
  ['暂无门店,请选择其他方式', { system_store: undefined }],
] as const)('%s: %o', (fault, changes) => {
  expect(orderFault({ ...pickup, ...changes })).toBe(fault)
})
