/*
 * Checks the list of orders and the page of a single one, above all when answers fail, come late
 * or get lost. openOrders brings most tests to the list, and numbers supplies the order numbers
 * they work with. Trouble is staged by routes: aborting at once keeps a request from the shop,
 * while fetching first and aborting then lets the shop act without the app hearing of it. What the
 * app tells afterwards must agree with what the shop has done.
 */
import type { Route } from '@playwright/test'
import { ask, cards, counter, DETAILS, numbers, openOrders, ORDERS } from './orders'
import { expect, late, test } from './phone'
import { buy, CHECKOUT, SHOP } from './shopping'

const ME = '/views/me/me'

test('an order stays on the screen without a network; one that is gone leads to the me tab', async ({ page, phone }) => {
  await openOrders(phone)
  const [first] = await numbers(phone, 0)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByText(first!)).toBeVisible()
  const details = '**/order/getOrderDetail*'
  await page.route(details, (route) => route.abort())
  // Listens before the return to the app, which fetches the order again. Only after that request
  // has failed does the next check prove that the order stays on the screen.
  const lost = page.waitForEvent('requestfailed')
  await phone.returnToApp()
  await lost
  await expect(phone.front.getByText(first!)).toBeVisible()
  // A reload leaves nothing to fall back on, so the failure has to be shown now.
  await page.reload()
  await expect(phone.front.getByRole('alert')).toBeVisible()
  await page.unroute(details)
  await phone.press('重新加载')
  await expect(phone.front.getByText(first!)).toBeVisible()

  await phone.press('取消订单')
  await phone.answer('确定', '确认取消该订单?')
  await expect(page.getByText('取消成功')).toBeVisible()
  await phone.expectPage(ME)
  // The order has just been cancelled, so its address leads to none.
  await phone.open(`${DETAILS}?order_id=${first}`)
  await expect(page.getByText('订单不存在')).toBeVisible()
  await phone.expectPage(ME)
})

test('numbers that couldn’t be fetched aren’t told as none, and come with the list', async ({ page, phone }) => {
  // Covers both the numbers and the list, so one retry has to bring back the two of them.
  const calls = /order\/(orderData|getOrderList)/
  await page.route(calls, (route) => route.abort())
  await openOrders(phone)
  await expect(phone.front.getByRole('alert')).toBeVisible()
  await expect(phone.front.getByText('总消费')).toHaveText('总消费：--')
  await expect(counter(phone, '待付款')).toHaveText('待付款--')
  await page.unroute(calls)
  await phone.press('重新加载')
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
})

test('at an orange school the shop is orange too, and so is a question about an order', async ({ page, phone }) => {
  await phone.signInAs('withoutWechat')
  await phone.store({ orgDeptId: 300, lockOrgId: 300, themeName: 'orange' })
  await phone.open(ORDERS)
  await cards(phone).getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await expect(phone.front).toHaveClass(/\btheme2\b/)
  const cancel = phone.front.getByRole('button', { name: '取消订单' })
  // The colour is taken from the page itself and compared with the dialog's button, so the test
  // needs no fixed value.
  const color = await cancel.evaluate((button) => getComputedStyle(button).color)
  await cancel.click()
  await expect(page.getByRole('dialog').getByRole('button', { name: '确定' })).toHaveCSS('color', color)
})

test('who turns back from the login isn’t sent there again', async ({ page, phone }) => {
  for (const address of [ORDERS, `${DETAILS}?order_id=7`]) {
    await phone.open(address)
    await phone.expectPage(`${SHOP}/users/login/index`)
    await page.goBack()
    await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
    // Returning to the app refreshes the page, and this too may not send a guest to the login once
    // more.
    await phone.returnToApp()
    await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
  }
})

test('what is picked up is handed over for its code', async ({ page, phone }) => {
  // The second number is taken because it has to be the order whose card says 待核销: its code is
  // expected on the page opened from that card.
  const [, orderNo] = await openOrders(phone).then(() => numbers(phone, 1))
  await counter(phone, '待发货').click()
  await cards(phone).filter({ hasText: '待核销' }).getByRole('button', { name: '查看详情' }).click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByRole('img', { name: '核销二维码' })).toBeVisible()
  await phone.press('查看位置')
  await expect(page.getByRole('dialog', { name: '岳麓自提点' })).toContainText('麓山南路36号')
  await page.getByRole('button', { name: '关闭地图' }).click()
  const { verifyCode } = await ask(phone, 'order/getOrderDetail', { orderNo: orderNo! })
  await expect(phone.front.getByText(verifyCode)).toBeVisible()

  await phone.atDesk(async (desk) => {
    await desk.getByLabel('核销码').fill(verifyCode)
    await desk.getByRole('button', { name: '核销' }).click()
    // The emptied field is the sign that the desk has finished. Without this wait the reload could
    // overtake it and still show the old state.
    await expect(desk.getByLabel('核销码')).toHaveValue('')
  })
  await page.reload()
  await expect(phone.front.getByRole('heading', { name: '待评价' })).toBeVisible()
  await expect(phone.front.locator('[aria-current=step]')).toHaveText('待评价')
})

test('an order offers what its state and its kind allow', async ({ page, phone }) => {
  await openOrders(phone)
  const [sent] = await numbers(phone, 2)
  // A real order serves as the base, and each case below only replaces the fields that matter to
  // it.
  const record = await ask(phone, 'order/getOrderDetail', { orderNo: sent! })
  const done = { status: 3, deliveryType: 'express' }
  // Each case gives the fields, the step expected as current and the buttons in their order.
  // Status 0, for example, means 待发货, but with shippingType 2 it becomes 待核销, and a finished order
  // with a seckillId loses 再次购买.
  const cases: [own: object, step: string, buttons: string[]][] = [
    [{ paid: false, status: 0, pinkId: 3 }, '待付款', ['取消订单', '立即付款', '查看拼团']],
    [{ status: 0 }, '待发货', ['申请退款']],
    [{ status: 0, shippingType: 2 }, '待核销', ['申请退款']],
    [{ status: 1, deliveryType: 'express' }, '待收货', ['申请退款', '查看物流', '确认收货']],
    [{ status: 1, deliveryType: 'send', pinkId: 3 }, '待收货', ['申请退款', '查看拼团', '确认收货']],
    [{ status: 2, type: 1, deliveryType: 'fictitious' }, '待评价', []],
    [done, '已完成', ['申请退款', '查看物流', '删除订单', '再次购买']],
    [{ ...done, seckillId: 5 }, '已完成', ['申请退款', '查看物流', '删除订单']],
    [{ ...done, type: 1, deliveryType: 'fictitious' }, '已完成', ['删除订单']],
    [{ ...done, refundStatus: 1 }, '', []],
  ]
  // The route reads this variable whenever a request arrives, so one handler serves all cases,
  // provided it is set before the page opens.
  let shown = {}
  await page.route('**/order/getOrderDetail*', (route) => route.fulfill({ json: { code: 200, data: { ...record, ...shown } } }))
  for (const [index, [own, step, buttons]] of cases.entries()) {
    // The numbered message makes each case recognisable. Waiting for it as a heading keeps the
    // checks from looking at the page of the case before.
    shown = { ...own, orderStatusMsg: `第${index}种` }
    await phone.open(`${DETAILS}?order_id=${sent}`)
    await expect(phone.front.getByRole('heading', { name: `第${index}种` })).toBeVisible()
    // An empty list demands that no step is marked, whereas an empty text would demand a marked
    // one without words.
    await expect(phone.front.locator('[aria-current=step]')).toHaveText(step ? [step] : [])
    await expect(phone.front.locator('footer').getByRole('button')).toHaveText(buttons)
  }
})

/** The shop does it, but its answer gets lost. */
async function loseAnswer(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

test('an order that is cancelled after its page was left leaves the list beneath too; a reload keeps the list’s tab', async ({ page, phone }) => {
  await openOrders(phone)
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  const [first] = await numbers(phone, 0)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  // Keeps the cancelling under way while the page is left.
  await page.route('**/order/orderCancel', late(1000))
  await phone.press('取消订单')
  await phone.answer('确定', '确认取消该订单?')
  await page.goBack()
  await phone.expectPage(ORDERS)
  await expect(page.getByText('取消成功')).toBeVisible()
  // One unpaid order less, 22 of 23, although its own page was gone when the answer came.
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  expect(await numbers(phone, 0)).not.toContain(first)
  // On its own page a cancelled order leads to the me tab. The late answer may not do that to
  // somebody who is back at the list.
  await phone.expectPage(ORDERS)

  await counter(phone, '待收货').click()
  await page.reload()
  await expect(counter(phone, '待收货')).toHaveAttribute('aria-current', 'true')
})

test('an order whose cancelling got no answer is told to be cancelled once that is known', async ({ page, phone }) => {
  await openOrders(phone)
  // The app sees a failed request for an order that is in fact cancelled, so it has to find out
  // the truth before it says anything.
  await page.route('**/order/orderCancel', loseAnswer)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定', '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款22')

  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await phone.press('取消订单')
  await phone.answer('确定', '确认取消该订单?')
  await phone.expectPage(ME)
  await expect(page.getByText('取消成功')).toBeVisible()
  // The message has to outlast the change to the me tab, so it is looked for a second time after a
  // while.
  await page.waitForTimeout(500)
  await expect(page.getByText('取消成功')).toBeVisible()
})

test('cancelled in a tunnel, an order is told to be cancelled behind it; so is one whose answer says nothing', async ({ page, phone }) => {
  await openOrders(phone)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await page.route('**/order/orderCancel', async (route) => {
    await route.fetch()
    // The network goes before the answer is dropped, so asking the shop how the order stands fails
    // as well. Once it is back, success must be told without another press.
    await page.context().setOffline(true)
    await route.abort()
  })
  await phone.press('取消订单')
  await phone.answer('确定', '确认取消该订单?')
  await expect(page.getByText('请求失败')).toBeVisible()
  await page.context().setOffline(false)
  await expect(page.getByText('取消成功')).toBeVisible()
  await phone.expectPage(ME)

  await page.unroute('**/order/orderCancel')
  await page.route('**/order/orderCancel', async (route) => {
    await route.fetch()
    // An answer without a message gives no reason for a failure, though the shop has cancelled the
    // order.
    await route.fulfill({ json: { code: 500 } })
  })
  await phone.open(ORDERS)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定', '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  // Both orders of this test are gone: 23 less 2.
  await expect(counter(phone, '待付款')).toHaveText('待付款21')
})

test('a shop in trouble throws nobody out of a checkout, an order or a refund', async ({ page, phone }) => {
  await openOrders(phone)
  const [order] = await numbers(phone, 1)
  await buy(phone)
  // Keeps the path and query after /mobile, the form in which phone.open takes its addresses. It
  // is read while the checkout is still open.
  const checkout = page.url().split('/mobile')[1]!
  const pages = [
    [checkout, CHECKOUT, 'loadPreOrderApi'],
    [`${DETAILS}?order_id=${order}`, DETAILS, 'getOrderDetail'],
    [`${SHOP}/users/goods_return/index?orderId=${order}`, `${SHOP}/users/goods_return/index`, 'applyRefund'],
  ] as const
  // Each page gets an error in place of its main call, must stay where it is with an alert, and
  // must recover by 重新加载. The path at the end shows that nobody was sent elsewhere.
  for (const [address, path, call] of pages) {
    await page.route(`**/${call}*`, (route) => route.fulfill({ json: { code: 500 } }))
    await phone.open(address)
    await expect(phone.front.getByRole('alert')).toBeVisible()
    await page.unroute(`**/${call}*`)
    await phone.press('重新加载')
    await expect(phone.front.getByRole('alert')).toBeHidden()
    await phone.expectPage(path)
  }
})
