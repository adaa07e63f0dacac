/*
 * Checks the cart through its routes: its counts and totals against the checkout, ordering,
 * changes of quantity and the joining of lines. The tests rely on the cart that a `shopper` begins
 * with, and `regular` adds readers for its lines and counts. Lines come newest first, twenty to a
 * page.
 */
import { expect, it } from 'vitest'
import { customer } from '../../account/customer'

interface Line {
  id: number
  productId: number
  cartNum: number
  price: string
  vipPrice: string | null
  attrStatus: boolean
}

async function regular() {
  const own = await customer('shopper')
  const lines = async (isValid = true, page = 1): Promise<Line[]> =>
    (await own.get('order/getCartList', { page, limit: 20, isValid })).data.list
  const count = async (type: string) => (await own.get('order/getCartCounts', { numType: true, type })).data.count
  return { ...own, lines, count }
}

it('the cart’s lines cost together what the checkout asks for, and leave with the order', async () => {
  const { lines, count, preOrder, order, get } = await regular()
  // Two pages are needed because the cart holds more than twenty valid lines.
  const valid = [...(await lines()), ...(await lines(true, 2))]
  expect(valid.length).toBeGreaterThan(20)
  expect(await count('total')).toBe(valid.length)
  expect(await count('sum')).toBe(valid.reduce((sum, { cartNum }) => sum + cartNum, 0))
  const onSale = valid.filter(({ attrStatus }) => attrStatus)
  // One valid line has no stock: it stays in the list but can't be ordered.
  expect(valid.length - onSale.length).toBe(1)
  expect(onSale.some(({ vipPrice }) => vipPrice)).toBe(true)
  // The member's price counts where there is one, otherwise the normal price.
  const total = onSale.reduce((sum, { cartNum, price, vipPrice }) => sum + cartNum * Number(vipPrice ?? price), 0)
  const preOrderNo = await preOrder(...onSale.map(({ id }) => ({ shoppingCartId: id })))
  expect((await get('order/loadPreOrderApi', { preOrderNo })).data.orderInfoVo.proTotalFee).toBe(total.toFixed(2))
  // Going to the checkout takes nothing out of the cart; only the order does.
  expect(await count('total')).toBe(valid.length)
  expect((await order(preOrderNo)).code).toBe(200)
  expect((await lines()).map(({ attrStatus }) => attrStatus)).toEqual([false])
  expect(await lines(false)).toHaveLength(1)
})

it('a line that two windows have brought to the checkout is ordered once', async () => {
  const { lines, preOrder, order } = await regular()
  const line = (await lines()).find(({ attrStatus }) => attrStatus)!
  const [one, other] = [await preOrder({ shoppingCartId: line.id }), await preOrder({ shoppingCartId: line.id })]
  // The first order uses up the line, so the other window's is refused. Sending the first again
  // still answers 200.
  expect([(await order(one)).code, (await order(other)).code, (await order(one)).code]).toEqual([200, 500, 200])
})

it('a quantity stays where it was when there aren’t as many', async () => {
  const { lines, post } = await regular()
  const other = await regular()
  const [{ id }] = (await lines()) as [Line]
  const change = async (number: number) => (await post('order/changeCartNum', { id, number })).code
  // Only 3 is accepted: the others are more than there are, none at all, and no whole number.
  expect([await change(3), await change(100_000), await change(0), await change(1.5)]).toEqual([200, 500, 500, 500])
  expect((await lines())[0]!.cartNum).toBe(3)
  // The same kind of customer, yet with a cart of their own that the change didn't touch.
  expect((await other.lines())[0]!.cartNum).toBe(1)
})

it('a SKU that is chosen anew joins the line that has it already', async () => {
  const { lines, post } = await regular()
  const [kept, gone] = (await lines()) as [Line, Line]
  expect([gone.attrStatus, gone.productId]).toEqual([false, kept.productId])
  expect((await post('order/getResetCart', { id: gone.id, productId: 2001, num: 2, unique: 200101 })).code).toBe(200)
  const [joined, next] = (await lines()) as [Line, Line]
  // The line that had 1 takes in the 2 chosen anew and keeps its id, and the next line moves up.
  expect([joined.id, joined.cartNum, next.attrStatus]).toEqual([kept.id, 3, true])
  await post('order/cartDel', { ids: [joined.id, next.id] })
  expect((await lines()).some(({ id }) => id === joined.id || id === next.id)).toBe(false)
})
