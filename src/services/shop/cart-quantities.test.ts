/*
 * Drives the cart's quantity keeper against a shop whose answers the tests release by hand, so
 * that taps, refusals, lost answers and readings of the cart meet in a fixed order. `openShop`
 * gives the mocked `changeCartNum` its behaviour and records the numbers sent; the tests compare
 * these with what `numberOf` shows and what `ended` is told. A test that changes a quantity has to
 * call `openShop` first, since the mock is reset before each test.
 */
import { UNANSWERED } from '@/calls'
import { beforeEach, expect, test, vi } from 'vitest'
import { changeCartNum, type CartLine } from './cart-lines'
import { createCartQuantities } from './cart-quantities'

vi.mock('./cart-lines', () => ({ changeCartNum: vi.fn() }))

/**
 * The id is the same for all lines made here, so two objects from this function are one line to
 * the keeper. Without `stock` there is no upper limit.
 */
const line = (cartNum: number, stock?: number): CartLine => ({
  id: 7, productId: 1, cartNum, stock, attrStatus: true, price: '9.90', image: '', storeName: '', suk: '',
})

/** The numbers that the shop is sent, each answered when the test says so. */
function openShop() {
  const sent: { number: number; answer(refusal?: unknown): void }[] = []
  vi.mocked(changeCartNum).mockImplementation(
    (_, number) => new Promise((resolve, reject) => sent.push({ number, answer: (refusal) => (refusal ? reject(refusal) : resolve(null)) })),
  )
  const numbers = (): number[] => sent.map(({ number }) => number)
  // Settles the newest request only, so something must have been sent before. The timeout then
  // lets the keeper's promises run on to the next request or to the end.
  const answer = async (refusal?: unknown): Promise<void> => {
    sent.at(-1)!.answer(refusal)
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { numbers, answer }
}

// `mockReset` returns the mock itself, and Vitest would call a function returned from this hook as
// its cleanup; `void` prevents that.
beforeEach(() => void vi.mocked(changeCartNum).mockReset())

test('of quick taps the shop hears one at a time, then of the latest number', async () => {
  const shop = openShop()
  const ended = vi.fn()
  const quantities = createCartQuantities(ended)
  const own = line(1, 9)
  for (let taps = 0; taps < 3; taps++) quantities.step(own, true)
  // The first tap sends 2 at once. The other two only raise the shown number to 4, and 3 is never
  // sent.
  expect([quantities.numberOf(own), shop.numbers()]).toEqual([4, [2]])
  const all = quantities.settle()
  await shop.answer()
  expect([shop.numbers(), ended.mock.calls.length]).toEqual([[2, 4], 0])
  await shop.answer()
  // `[[]]` is one call without arguments: a change that went through passes no refusal.
  expect([await all, ended.mock.calls]).toEqual([true, [[]]])
})

test('a refusal brings back the last number that holds, and who waits to buy hears of it', async () => {
  const shop = openShop()
  const ended = vi.fn()
  const quantities = createCartQuantities(ended)
  const own = line(3, 9)
  quantities.step(own, true)
  quantities.step(own, true)
  const all = quantities.settle()
  await shop.answer()
  await shop.answer('商品库存不足')
  // From 3 the taps lead to 4 and 5. The shop takes 4, which becomes the number to fall back on,
  // and refuses 5.
  expect([quantities.numberOf(own), await all, ended.mock.calls]).toEqual([4, false, [['商品库存不足']]])
  expect(await quantities.settle()).toBe(true)
})

test('after a lost answer the next reading tells which number the shop has', async () => {
  const shop = openShop()
  const quantities = createCartQuantities(vi.fn())
  const own = line(1, 9)
  quantities.step(own, true)
  await shop.answer(UNANSWERED)
  // A lost answer is handled like a refusal, so 1 shows again although the shop may have taken 2.
  expect([quantities.numberOf(own), await quantities.settle()]).toEqual([1, true])
  await quantities.read(async () => [line(2, 9)])
  expect([quantities.numberOf(own), shop.numbers()]).toEqual([2, [2]])
})

test('a line that changes while the cart is read keeps its new number', async () => {
  const shop = openShop()
  const quantities = createCartQuantities(vi.fn())
  const own = line(1, 9)
  let bring: (lines: CartLine[]) => void
  const read = quantities.read(() => new Promise((resolve) => (bring = resolve)))
  quantities.step(own, true)
  await shop.answer()
  bring!([line(1)])
  // The reading began before the change ended, so its 1 is passed over. The next one begins
  // afterwards, and its 6 counts.
  expect((await read).map(quantities.numberOf)).toEqual([2])
  expect((await quantities.read(async () => [line(6)])).map(quantities.numberOf)).toEqual([6])
})

test('a cart that is opened again while a number is under way shows that number', async () => {
  const shop = openShop()
  const quantities = createCartQuantities(vi.fn())
  for (let taps = 0; taps < 3; taps++) quantities.step(line(2, 9), true)
  const lines = await quantities.read(async () => [line(2)])
  expect(lines.map(quantities.numberOf)).toEqual([5])
  await shop.answer()
  await shop.answer()
  expect([shop.numbers(), lines.map(quantities.numberOf)]).toEqual([[3, 5], [5]])
})

test('of two readings of the cart the one that was begun last counts', async () => {
  const quantities = createCartQuantities(vi.fn())
  let bring: (lines: CartLine[]) => void
  const former = quantities.read(() => new Promise((resolve) => (bring = resolve)))
  const [shown] = await quantities.read(async () => [line(4)])
  bring!([line(2)])
  await former
  expect(quantities.numberOf(shown!)).toBe(4)
})

// The last column is the number shown after the tap. With 9 wanted and 4 left, even a tap for less
// gives 4: 8 is cut down to the stock. A stock of 0 still leaves 1.
test.each([
  ['more than there are', line(9, 9), true, 9],
  ['more than there are left now', line(9, 4), true, 4],
  ['none', line(1, 0), true, 1],
  ['one more of what has no limit', line(5), true, 6],
  ['less than one', line(1, 9), false, 1],
  ['one less of what there are too many of', line(9, 4), false, 4],
])('a tap never asks for %s', (_, own, isMore, number) => {
  openShop()
  const quantities = createCartQuantities(vi.fn())
  quantities.step(own, isMore)
  expect(quantities.numberOf(own)).toBe(number)
})
