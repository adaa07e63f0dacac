/*
 * Pays and cancels orders from the list while the shop, the wallet or the network misbehaves, and
 * checks that the list agrees with what the shop has booked. Most tests tap 立即付款 on a card, choose
 * a way in the `methods` popup, then compare the counters above the list. Answers are held back,
 * dropped or altered through routes, which have to be in place before the tap that needs them.
 * While an order's state is in doubt its buttons are `inert`, and several tests wait for that or
 * for its end.
 */
import type { Locator } from '@playwright/test'
import { ask, cards, counter, DETAILS, numbers, openOrders, ORDERS } from './orders'
import { expect, late, type Phone, test, textOf } from './phone'
import { buy, inWallet, loseNetworkAfter, RESULT, wallet } from './shopping'

const ME = '/views/me/me'
const methods = ({ page }: Phone): Locator => page.getByRole('dialog', { name: '选择付款方式' })

test('orders are paid and cancelled in the list, which goes on without a gap', async ({ page, phone }) => {
  await openOrders(phone, ME)
  await phone.press('我的订单')
  await phone.expectPage(ORDERS)
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  // The first 20 of the 23 orders; the others are loaded only when the end of the list comes into
  // view.
  await expect(cards(phone)).toHaveCount(20)

  const paid = cards(phone).nth(1)
  await expect(paid).toContainText('错题活页本')
  await paid.getByRole('button', { name: '立即付款' }).click()
  // The shop is asked at once, not only when the message has gone.
  const asked = page.waitForRequest('**/order/orderData')
  // The double tap of an impatient finger must pay once only: the counters below move by a single
  // order.
  await methods(phone).getByRole('button', { name: '余额支付' }).dblclick()
  await asked
  await expect(page.getByText('余额支付成功')).toBeVisible({ timeout: 1000 })
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
  await expect(phone.front.getByText('错题活页本')).toHaveCount(0)

  // Asks the shop itself which coupons can be used. Number 64 is tied to the order that is
  // cancelled next and has to be free again afterwards.
  const usable = async (): Promise<number[]> =>
    (await ask(phone, 'misc/getUserCoupons', { type: 'usable', page: 1, limit: 20 })).list.map(({ id }: { id: number }) => id)
  expect(await usable()).not.toContain(64)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定', '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款21')
  expect(await usable()).toContain(64)

  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect(phone.front.getByText('我也是有底线的')).toBeVisible()
  await expect(counter(phone, '待付款')).toBeInViewport()
  const times = await phone.front.locator('.order-card .head > span').allTextContents()
  // Two orders have left the first 20, so those once at 21 to 23 now stand at 19 to 21. A second
  // page that simply began at 21 would skip two of them; comparing the times with the shop's full
  // list would show that gap.
  expect(times).toEqual((await ask(phone, 'order/getOrderList', { type: 0, page: 1, limit: 50 })).list.map(({ createTime }: { createTime: string }) => createTime))
})

test('an order whose payment the shop hasn’t heard of is neither paid again nor cancelled', async ({ page, phone }) => {
  await openOrders(phone)
  const [orderNo] = await numbers(phone, 0)
  const first = cards(phone).first()
  await first.getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  // It opens under the finger, which would count as an impatient one.
  await wallet(phone).getByRole('button', { name: '已付款但商家未收到通知' }).press('Enter')
  await expect(methods(phone)).toBeHidden()
  // The wallet has paid, but the shop still counts the order as due.
  await expect(counter(phone, '待付款')).toHaveText('待付款23')

  await first.getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await phone.answer('确定', '该订单可能已支付')
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeVisible()
  // The message has to be gone first, or the same check after the cancelling would be met by this
  // old one.
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeHidden()
  await first.getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定', '确定取消该订单')
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeVisible()

  // Now the shop hears of the payment. The app looks again when the learner returns to it.
  await page.request.post('/demo/pay/notices', { data: { orderNo } })
  await phone.returnToApp()
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
  await counter(phone, '待发货').click()
  // `first` is looked up anew and now means the first card among the orders to be sent.
  await expect(first).toContainText('一级建造师通关教材')
})

test('after a payment without an answer, and one that fails, the list tells what the shop has booked', async ({ page, phone }) => {
  await openOrders(phone)
  await page.route('**/order/orderPay', async (route) => {
    // The payment reaches the shop and is booked there; only its answer is kept from the page.
    await route.fetch()
    await route.abort()
  })
  await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await expect(page.getByText('支付结果确认中，请勿重复支付')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  await page.unroute('**/order/orderPay')

  await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  await inWallet(phone, '取消')
  // Set up before the button is pressed, since that press is what has to make the list ask again.
  const asked = page.waitForRequest('**/order/orderData')
  await page.getByRole('dialog').filter({ hasText: '支付失败' }).getByRole('button').click()
  await asked
  await expect(wallet(phone)).toBeHidden()
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
})

test('an order that the shop goes on with under another number is paid under that', async ({ page, phone }) => {
  await openOrders(phone)
  const asked: string[] = []
  await page.route('**/order/orderPay', async (route) => {
    const given = route.request().postDataJSON()
    asked.push(given.orderNo)
    // The shop knows only the original number, so it gets that one each time, while the page is
    // told of a new one. The first round sends the original, and the second has to send
    // `renumbered`.
    const answer = await (await route.fetch({ postData: { ...given, orderNo: asked[0] } })).json()
    await route.fulfill({ json: { ...answer, data: { ...answer.data, orderNo: 'renumbered' } } })
  })
  for (let tries = 0; tries < 2; tries++) {
    await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
    await methods(phone).getByRole('button', { name: '微信支付' }).click()
    await inWallet(phone, '取消')
    await page.getByRole('dialog').filter({ hasText: '支付失败' }).getByRole('button').click()
    // The buttons stay locked until the failed payment is settled. A tap before that would have no
    // effect.
    await expect(cards(phone).first().locator('.order-buttons')).not.toHaveAttribute('inert')
  }
  expect(asked[1]).toBe('renumbered')
})

test('a tap asks again for the ways to pay that couldn’t be fetched; without WeChat an order’s page offers the others', async ({ page, phone }) => {
  await page.route('**/order/getPayConfig', (route) => route.abort())
  await phone.signInAs('withoutWechat')
  await phone.store({ orgDeptId: 300, lockOrgId: 300 })
  await phone.open(ORDERS)
  // Deliberately without `first()`: a click throws if more than one order here can be paid.
  const pay = cards(phone).getByRole('button', { name: '立即付款' })
  await pay.click()
  await expect(page.getByText('请求失败')).toBeVisible()
  await page.unroute('**/order/getPayConfig')
  await pay.click()
  // A list of patterns checks number and order too, so a third way to pay would fail here.
  await expect(methods(phone).getByRole('button', { name: /支付/ })).toHaveText([/^余额支付/, /^支付宝支付/])
  // The way back closes the popup and leaves the list where it was, as the next step taps a card
  // in it.
  await page.goBack()
  await expect(methods(phone)).toBeHidden()

  await cards(phone).getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await phone.press('立即付款')
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await expect(page.getByText('余额支付成功')).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: '待发货' })).toBeVisible()
  // This school has no chat.
  await phone.press('联系客服')
  await expect(page.getByRole('dialog', { name: '客服' })).toBeVisible()
})

test('paid on a page of the browser, an order of the list leads to its result', async ({ page, phone }) => {
  await phone.signInAs('otherSchool')
  await phone.store({ orgDeptId: 900, lockOrgId: 900 })
  await phone.open()
  await buy(phone)
  await phone.press('立即结算')
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await phone.expectPage(RESULT)
  await phone.open(ORDERS)
  await cards(phone).getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  // What became of the first page of the browser nobody knows.
  await phone.answer('确定', '该订单可能已支付')
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
})

test('of two orders tapped on a slow line the later one is paid, and the popup stays with it', async ({ page, phone }) => {
  let calls = 0
  await page.route('**/order/getPayConfig', async (route) => {
    // The call made before any tap fails, so the taps have to ask again. The first tap's answer
    // takes 1500 ms and the second's 2500 ms, which makes the earlier answer arrive while the
    // later order is already chosen.
    if (!calls++) return route.abort()
    return late(calls === 2 ? 1500 : 2500)(route)
  })
  await openOrders(phone)
  const [first, second] = [cards(phone).nth(0), cards(phone).nth(2)]
  const price = (card: Locator): Promise<string> => textOf(card.locator('.total .money-text'))
  // With equal prices the popup's amount couldn't tell which order it belongs to.
  expect(await price(first)).not.toBe(await price(second))
  await first.getByRole('button', { name: '立即付款' }).click()
  // A finger so quick would count as an impatient one.
  await page.waitForTimeout(800)
  await second.getByRole('button', { name: '立即付款' }).click()
  const due = methods(phone).locator('.money-text').first()
  // As it opens: it mustn't turn from one order to the other either.
  expect(await textOf(due)).toBe(await price(second))
  // The second tap came at about 800 ms, so its own answer is due at about 3300 ms. This wait
  // lasts beyond that, to see that the late answer changes nothing.
  await page.waitForTimeout(2000)
  await expect(due).toHaveText(await price(second))
})

test('an order that is paid at the mouth of a tunnel has left the list behind it', async ({ page, phone }) => {
  await openOrders(phone)
  await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
  // Set up only once the popup can open, so that the payment is the last thing to get through.
  await loseNetworkAfter(phone, '**/order/orderPay')
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await expect(page.getByText('余额支付成功')).toBeVisible()
  await expect(page.getByText('余额支付成功')).toBeHidden()
  // Without a network the list can't learn of the payment and still shows the old count. The
  // locked buttons on the next line keep the order from being paid twice.
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  await expect(cards(phone).first().locator('.order-buttons')).toHaveAttribute('inert')
  await page.context().setOffline(false)
  // Nothing is tapped here: the return of the network alone has to bring the list up to date.
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
})

test('the payment opens for the order that was tapped last, and not for one that is cancelled instead', async ({ page, phone }) => {
  let calls = 0
  await page.route('**/order/getPayConfig', (route) => (calls++ ? late(3000)(route) : route.abort()))
  await openOrders(phone)
  const [first, second] = [cards(phone).nth(0), cards(phone).nth(2)]
  const price = await textOf(first.locator('.total .money-text'))
  // The three taps take about 1.8 s, less than the 3 s of an answer, so they fall into the same
  // wait. Returning to the first order shows that the last tap counts, even on a card tapped
  // before.
  for (const card of [first, second, first]) {
    await card.getByRole('button', { name: '立即付款' }).click()
    // A finger so quick would count as an impatient one.
    await page.waitForTimeout(600)
  }
  await expect(methods(phone).locator('.money-text').first()).toHaveText(price)

  // Counts from the start again: after the reload the first call fails once more, and the tap has
  // to wait 3 s for the ways to pay.
  calls = 0
  await page.reload()
  await first.getByRole('button', { name: '立即付款' }).click()
  await first.getByRole('button', { name: '取消订单' }).click()
  // The tap's answer is still under way. Listening starts before the dialog is confirmed, as the
  // answer could come while the order is being cancelled.
  const answered = page.waitForResponse('**/order/getPayConfig')
  await phone.answer('确定', '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await answered
  // A popup that isn't there passes the next check at once, so a wrong one first gets time to
  // open.
  await page.waitForTimeout(300)
  await expect(methods(phone)).toBeHidden()
})

test('a paid order can’t be paid or cancelled while the shop is slow to tell how it stands', async ({ page, phone }) => {
  await openOrders(phone)
  const first = cards(phone).first()
  // The time tells this order from others, as its card may later show another one.
  const time = await textOf(first.locator('.head > span'))
  await first.getByRole('button', { name: '立即付款' }).click()
  // Slowed only now, so that the list opens quickly and just the look after the payment takes
  // long.
  await page.route('**/order/getOrderList*', late(1500))
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  await inWallet(phone, '支付')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(first.locator('.order-buttons')).toHaveAttribute('inert')
  // For as long as it is there.
  const wasFree = await first.evaluate(
    (card, own) =>
      new Promise<boolean>((resolve) => {
        // Looks once per frame inside the page, where a moment of free buttons can't slip between
        // two checks of the test. It ends with true as soon as the buttons are free, and with
        // false once the card is gone or shows another order.
        const look = (): void => {
          const shown = card.isConnected && card.querySelector('.head > span')?.textContent === own
          if (!shown) resolve(false)
          else if (card.querySelector('.order-buttons:not([inert])')) resolve(true)
          else requestAnimationFrame(look)
        }
        look()
      }),
    time,
  )
  expect(wasFree).toBe(false)
})
