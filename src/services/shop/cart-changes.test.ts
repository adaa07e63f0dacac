/*
 * Checks the order in which changes of the cart reach the shop. Its calls are recorded and held
 * open, so a later change shows up only once the test has answered the one before it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { requestShop } from '@/calls'
import { putIntoCart } from './cart'
import { cartSettled } from './cart-changes'
import { cartDel, type CartLine } from './cart-lines'
import { createCartQuantities } from './cart-quantities'

/** What the shop has been asked, each answered when the test says so. */
const asked: { call: string; answer(): void }[] = []
const calls = (): string[] => asked.map(({ call }) => call)
/**
 * Answers the newest call, then lets a timer pass, so that waiting promise callbacks have run and
 * the next call is recorded.
 */
const answer = async (): Promise<void> => {
  asked.at(-1)!.answer()
  await new Promise((resolve) => setTimeout(resolve))
}

beforeEach(() => {
  setActivePinia(createPinia())
  asked.length = 0
  // Keeps the part behind the first slash: "order/cartDel" is recorded as "cartDel".
  const ask = (path: string): Promise<never> =>
    new Promise((resolve) => asked.push({ call: path.split('/')[1]!, answer: () => resolve({ count: 2 } as never) }))
  vi.spyOn(requestShop, 'get').mockImplementation(ask)
  vi.spyOn(requestShop, 'post').mockImplementation(ask)
})

test('what is put into the cart comes after a quantity that is on its way, a removal after both, and an order after all', async () => {
  const line: CartLine = { id: 7, productId: 1, cartNum: 2, stock: 9, attrStatus: true, price: '9.90', image: '', storeName: '', suk: '' }
  createCartQuantities(vi.fn()).step(line, true)
  void putIntoCart({ productId: 1, cartNum: 2, isNew: false, productAttrUnique: 3 })
  void cartDel([7])
  const order = vi.fn()
  // Has to come after the three changes, as it waits only for what is under way when it is called.
  void cartSettled().then(order)
  await new Promise((resolve) => setTimeout(resolve))
  expect(calls()).toEqual(['changeCartNum'])
  await answer()
  expect(calls()).toEqual(['changeCartNum', 'getCartList'])
  await answer()
  expect(calls().at(-1)).toBe('postCartAdd')
  await answer()
  // The removal is sent but not answered yet, so the order still waits.
  expect([calls().at(-1), order.mock.calls.length]).toEqual(['cartDel', 0])
  await answer()
  expect(order).toHaveBeenCalled()
})
