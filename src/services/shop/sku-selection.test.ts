import { expect, test } from 'vitest'
import { createSkuSelection } from './sku-selection'
import type { ProductDetail, Sku } from './store'

const sku = (id: number, suk: string, stock: number): Sku => ({ id, suk, image: `${id}.png`, price: id, otPrice: id + 5, stock })

/** Sold in both sizes in red, and in blue in S only. */
const colours = [sku(11, '红色,S', 5), sku(12, '红色,XL', 0), sku(13, '蓝色,S', 2)]

function select(skus: Sku[], ...attributes: [name: string, values: string][]) {
  const productInfo = { id: 1, storeName: '笔记本', image: 'all.png', sliderImage: '[]', price: 9, otPrice: 19, stock: 7 }
  const productAttr = attributes.map(([attrName, attrValues], id) => ({ id, attrName, attrValues }))
  const productValue = Object.fromEntries(skus.map((one) => [one.suk, one]))
  return createSkuSelection({ productInfo, productAttr, productValue, userCollect: false } as ProductDetail)
}

const shirt = (values = '红色,蓝色') => select(colours, ['颜色', values], ['尺码', 'S,XL'])

test('a combination that isn’t sold can’t be bought, at the start and later', () => {
  const selection = shirt('绿色,红色')
  const none = { attrValue: '', attrTxt: '请选择', attr: { productSelect: { price: 9, stock: 0, unique: 1 } } }
  expect(selection).toMatchObject(none)
  expect(selection.hasStock()).toBe(false)
  selection.ChangeAttr('红色,S')
  expect(selection).toMatchObject({ attrValue: '红色,S', attrTxt: '已选择', attr: { productSelect: { price: 11, stock: 5, unique: 11 } } })
  expect(selection.hasStock()).toBe(true)
  selection.ChangeAttr('红色,XL')
  expect(selection.hasStock()).toBe(false)
  selection.ChangeAttr('绿色,XL')
  expect(selection).toMatchObject(none)
})

test('without attributes the product stands for its SKU', () => {
  const selection = select([])
  expect(selection.attr.productSelect).toMatchObject({ price: 9, stock: 7, unique: 1, cart_num: 1 })
  expect(selection.hasStock()).toBe(true)
})

test('the quantity is a whole number from 1 on; the buttons stop at the stock', () => {
  const selection = shirt()
  const { productSelect } = selection.attr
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
  selection.ChangeAttr('红色,XL')
  selection.ChangeCartNum(true)
  expect(productSelect.cart_num).toBe(1)
})

test('chosen among the pictures, a SKU keeps the quantity and the former list price', () => {
  const selection = shirt()
  selection.iptCartNum('2')
  selection.changeSwitch(2)
  expect(selection.attrValue).toBe('蓝色,S')
  expect(selection.attr.productAttr.map(({ index }) => index)).toEqual(['蓝色', 'S'])
  expect(selection.attr.productSelect).toMatchObject({ price: 13, otPrice: 16, unique: 13, cart_num: 2 })
})

test('the first press of a button opens the popup, the second one closes it and acts, every time', () => {
  for (const selection of [shirt(), select([])]) {
    const presses = [1, 2, 3, 4].map(() => [selection.press(), selection.attr.cartAttr])
    expect(presses).toEqual([[false, true], [true, false], [false, true], [true, false]])
    selection.open()
    expect(selection.press()).toBe(true)
  }
})
