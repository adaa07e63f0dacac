/*
 * Checks the choice of SKU and quantity, for plain products and for activities with a quota. The
 * helpers build an offer from a few SKUs, the tests then press, type and choose as a buyer would,
 * and compare the facts shown and the reason for refusing. The last test goes through
 * `useSkuSelection`, where a new offer replaces the former one and takes over its choice.
 */
import { expect, test } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import type { Sku } from './products'
import { createSkuSelection, useSkuSelection, type SkuOffer } from './sku-selection'

/**
 * Price, list price and image all follow from the id, so an expected price of 11 also tells that
 * SKU 11 is shown.
 */
const sku = (id: number, suk: string, stock: number): Sku => ({ id, suk, image: `${id}.png`, price: id, otPrice: id + 5, stock })

/** Sold in both sizes in red, and in blue in S only. */
const colours = [sku(11, '红色,S', 5), sku(12, '红色,XL', 0), sku(13, '蓝色,S', 2)]

/**
 * The product's own price 9 and stock 7 differ from those of every SKU, which shows when its facts
 * stand in for a SKU's.
 */
function offer(skus: Sku[], ...attributes: [name: string, values: string][]): SkuOffer {
  const productInfo = { id: 1, storeName: '笔记本', image: 'all.png', price: 9, otPrice: 19, stock: 7, unitName: '本' }
  const productAttr = attributes.map(([attrName, attrValues], id) => ({ id, attrName, attrValues }))
  const productValue = Object.fromEntries(skus.map((one) => [one.suk, one]))
  return { productInfo, productAttr, productValue }
}

const select = (...given: Parameters<typeof offer>) => createSkuSelection(offer(...given))

const shirt = (values = '红色,蓝色') => select(colours, ['颜色', values], ['尺码', 'S,XL'])

test('a combination that isn’t sold can’t be bought, at the start and later', () => {
  // The start takes the first value of each attribute, 绿色,S, which is no key here. So the
  // product's facts are shown, with stock 0 instead of its 7.
  const selection = shirt('绿色,红色')
  const none = { attrValue: '', attrTxt: '请选择', attr: { productSelect: { price: 9, stock: 0, unique: 1 } } }
  expect(selection).toMatchObject(none)
  expect(selection.refusal()).toBe('产品库存不足，请选择其它')
  selection.ChangeAttr('红色,S')
  expect(selection).toMatchObject({ attrValue: '红色,S', attrTxt: '已选择', attr: { productSelect: { price: 11, stock: 5, unique: 11 } } })
  expect(selection.refusal()).toBe('')
  // This one is a key, but has stock 0: it is chosen and refused all the same.
  selection.ChangeAttr('红色,XL')
  expect(selection.refusal()).toBe('产品库存不足，请选择其它')
  selection.ChangeAttr('绿色,XL')
  expect(selection).toMatchObject(none)
})

test('without attributes the product stands for its SKU', () => {
  const selection = select([])
  expect(selection.attr.productSelect).toMatchObject({ price: 9, stock: 7, unique: 1, cart_num: 1 })
  expect(selection.refusal()).toBe('')
})

test('the quantity is a whole number from 1 on; the buttons stop at the stock', () => {
  const selection = shirt()
  // Can be kept for the whole test, since a new choice is assigned into the same object.
  const { productSelect } = selection.attr
  // `parseInt` makes 1 of "1.5"; what gives no number or less than 1 becomes 1. 999 stays although
  // the stock is 5, as typing isn't held to the stock.
  const typed = ['3', '0', '-2', '1.5', 'x', '', '999'].map((text) => {
    selection.iptCartNum(text)
    return productSelect.cart_num
  })
  expect(typed).toEqual([3, 1, 1, 1, 1, 1, 999])
  selection.iptCartNum('5')
  selection.ChangeCartNum(true)
  expect(productSelect.cart_num).toBe(5)
  for (let times = 0; times < 6; times++) selection.ChangeCartNum(false)
  expect(productSelect.cart_num).toBe(1)
  // With stock 0 the button's upper bound is 0, but the quantity never goes below 1.
  selection.ChangeAttr('红色,XL')
  selection.ChangeCartNum(true)
  expect(productSelect.cart_num).toBe(1)
})

test('chosen among the pictures, a SKU keeps the quantity and the former list price', () => {
  const selection = shirt()
  selection.iptCartNum('2')
  // Position 2 is the key 蓝色,S. Its own list price would be 18; the 16 is that of SKU 11, chosen
  // before.
  selection.changeSwitch(2)
  expect(selection.attrValue).toBe('蓝色,S')
  expect(selection.attr.productAttr.map(({ index }) => index)).toEqual(['蓝色', 'S'])
  expect(selection.attr.productSelect).toMatchObject({ price: 13, otPrice: 16, unique: 13, cart_num: 2 })
})

test('the first press of a button opens the popup, the second one closes it and acts, every time', () => {
  for (const selection of [shirt(), select([])]) {
    const presses = [1, 2, 3, 4].map(() => [selection.press(), selection.attr.cartAttr])
    expect(presses).toEqual([[false, true], [true, false], [false, true], [true, false]])
    // After four presses the popup is closed. Opened by other means, it counts as the first press.
    selection.open()
    expect(selection.press()).toBe(true)
  }
})

/** The same in an activity, which has none left of the first and the second. */
const quotas = [0, 3, 4]
/**
 * The stock of 9 is above every quota, so the quota alone decides what can be had.
 */
const activity = (more: Partial<SkuOffer>): SkuOffer => ({
  ...offer(colours.map((one, at) => ({ ...one, stock: 9, quota: quotas[at]! })), ['颜色', '红色,蓝色'], ['尺码', 'S,XL']),
  ...more,
})

test('an activity begins with what it still has, and limits the quantity by purchase and by quota', () => {
  // 红色,S has quota 0 and is passed over; 红色,XL with 3 is the first that can be had.
  const selection = createSkuSelection(activity({ num: 5 }))
  const { productSelect } = selection.attr
  expect(selection).toMatchObject({ attrValue: '红色,XL', isSoldOut: false, attr: { productSelect: { unique: 12, quota: 3, num: 5, cart_num: 1 } } })
  // From 1 the presses give 2, 3, 3, 3: the quota of 3 stops them before the purchase limit of 5.
  for (let times = 0; times < 4; times++) selection.ChangeCartNum(true)
  expect(productSelect.cart_num).toBe(3)
  // Typing is cut to the purchase limit only, so 8 becomes 5 despite the quota of 3.
  selection.iptCartNum('8')
  expect(productSelect.cart_num).toBe(5)
  selection.ChangeAttr('红色,S')
  expect(selection).toMatchObject({ attrValue: '红色,S', isSoldOut: true })
  // No such SKU: unlike the sold-out one before, it leaves the key empty and the quantity 0, and
  // the buyer is asked to choose.
  selection.ChangeAttr('蓝色,XL')
  expect(selection).toMatchObject({ attrValue: '', isSoldOut: true, attr: { productSelect: { quota: 0, cart_num: 0 } } })
  expect(selection.refusal()).toBe('请选择属性')
})

test('a seckill that sells one at a time refuses what is typed beyond that until it is corrected', () => {
  const selection = createSkuSelection(activity({ num: 1, keepsTyped: true }))
  selection.ChangeCartNum(true)
  expect(selection.attr.productSelect.cart_num).toBe(1)
  // `keepsTyped` lets the 3 stand, and `refusal` compares it with the limit of 1.
  selection.iptCartNum('3')
  expect(selection.refusal()).toBe('该商品每人限购1本')
  selection.iptCartNum('1')
  expect(selection.refusal()).toBe('')
})

test('an activity that has nothing left says so at the start', () => {
  const productValue = Object.fromEntries(colours.map((one) => [one.suk, { ...one, quota: 0 }]))
  const selection = createSkuSelection(activity({ num: 1, productValue }))
  expect(selection).toMatchObject({ attrValue: '', attrTxt: '请选择', isSoldOut: true })
})

test('a group tells what a SKU is by its key alone', () => {
  // The SKUs lose their `suk` here, so the choice has to work with the keys of the record.
  const productValue = Object.fromEntries(colours.map(({ suk, ...one }) => [suk, { ...one, quota: 1 } as Sku]))
  expect(createSkuSelection(activity({ num: 1, productValue }))).toMatchObject({ attrValue: '红色,S', isSoldOut: false })
})

test('what was chosen stays chosen when the product comes anew, as long as it is sold', async () => {
  const product = shallowRef<SkuOffer>()
  const selection = useSkuSelection(() => product.value)
  const shirts = (skus: Sku[]) => offer(skus, ['颜色', '红色,蓝色'], ['尺码', 'S,XL'])
  product.value = shirts(colours)
  // The watcher runs after the change, not during it, so each new offer needs a tick before it
  // shows.
  await nextTick()
  selection.value!.changeSwitch(2)
  selection.value!.iptCartNum('2')
  selection.value!.open()
  // While there is no offer, the former selection stays, and the next one resumes from it.
  product.value = undefined
  await nextTick()
  product.value = shirts(colours.map((one) => ({ ...one, price: 1 })))
  await nextTick()
  expect(selection.value).toMatchObject({ attrValue: '蓝色,S', attr: { cartAttr: true, productSelect: { price: 1, cart_num: 2 } } })
  // 蓝色,S is gone now, so the choice and the quantity are those of a fresh start.
  product.value = shirts(colours.slice(0, 2))
  await nextTick()
  expect(selection.value).toMatchObject({ attrValue: '红色,S', attr: { productSelect: { cart_num: 1 } } })
})
