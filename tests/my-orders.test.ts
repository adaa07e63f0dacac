import type { Locator, Route } from '@playwright/test'
import { expect, test, textOf, type Phone } from './phone'
import { buy, CHECKOUT, inWallet, loseNetworkAfter, RESULT, SHOP, wallet } from './shopping'

const ORDERS = `${SHOP}/users/order_list/index`
const DETAILS = `${SHOP}/order_details/index`
const ME = '/views/me/me'

const cards = ({ front }: Phone): Locator => front.getByRole('article')
const counter = ({ front }: Phone, state: string): Locator => front.getByRole('navigation', { name: '订单状态' }).getByRole('button', { name: state })
const methods = ({ page }: Phone): Locator => page.getByRole('dialog', { name: '选择付款方式' })

async function openOrders(phone: Phone, address: string = ORDERS): Promise<void> {
  await phone.signInAs('shopper')
  await phone.open(address)
}

/** What the shop's own service answers the member. */
async function ask({ page }: Phone, call: string, params: Record<string, string | number> = {}) {
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('token')!))
  const answer = await page.request.get(`/api-shop/front/${call}`, { params, headers: { Authorization: `Bearer ${token}` } })
  return (await answer.json()).data
}

/** In the order of the list. */
const numbers = async (phone: Phone, type: number): Promise<string[]> =>
  (await ask(phone, 'order/getOrderList', { type, page: 1, limit: 50 })).list.map(({ orderId }: { orderId: string }) => orderId)

test('orders are paid and cancelled in the list, which goes on without a gap', async ({ page, phone }) => {
  await openOrders(phone, ME)
  await phone.press('我的订单')
  await phone.expectPage(ORDERS)
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  await expect(cards(phone)).toHaveCount(20)

  const paid = cards(phone).nth(1)
  await expect(paid).toContainText('错题活页本')
  await paid.getByRole('button', { name: '立即付款' }).click()
  // The shop is asked at once, not only when the message has gone.
  const asked = page.waitForRequest('**/order/orderData')
  await methods(phone).getByRole('button', { name: '余额支付' }).dblclick()
  await asked
  await expect(page.getByText('余额支付成功')).toBeVisible({ timeout: 1000 })
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
  await expect(phone.front.getByText('错题活页本')).toHaveCount(0)

  const usable = async (): Promise<number[]> =>
    (await ask(phone, 'misc/getUserCoupons', { type: 'usable', page: 1, limit: 20 })).list.map(({ id }: { id: number }) => id)
  expect(await usable()).not.toContain(64)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await page.getByRole('dialog').filter({ hasText: '确定取消该订单' }).getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款21')
  expect(await usable()).toContain(64)

  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect(phone.front.getByText('我也是有底线的')).toBeVisible()
  await expect(counter(phone, '待付款')).toBeInViewport()
  const times = await phone.front.locator('.order-card .head > span').allTextContents()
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
  await expect(counter(phone, '待付款')).toHaveText('待付款23')

  await first.getByRole('button', { name: '立即付款' }).click()
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeVisible()
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeHidden()
  await first.getByRole('button', { name: '取消订单' }).click()
  await page.getByRole('dialog').filter({ hasText: '确定取消该订单' }).getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('该订单已付款，正在等待支付结果')).toBeVisible()

  await page.request.post('/demo/pay/notices', { data: { orderNo } })
  await phone.returnToApp()
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
  await counter(phone, '待发货').click()
  await expect(first).toContainText('一级建造师通关教材')
})

test('after a payment without an answer, and one that fails, the list tells what the shop has booked', async ({ page, phone }) => {
  await openOrders(phone)
  await page.route('**/order/orderPay', async (route) => {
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
    const answer = await (await route.fetch({ postData: { ...given, orderNo: asked[0] } })).json()
    await route.fulfill({ json: { ...answer, data: { ...answer.data, orderNo: 'renumbered' } } })
  })
  for (let tries = 0; tries < 2; tries++) {
    await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
    await methods(phone).getByRole('button', { name: '微信支付' }).click()
    await inWallet(phone, '取消')
    await page.getByRole('dialog').filter({ hasText: '支付失败' }).getByRole('button').click()
    await expect(cards(phone).first().locator('.order-buttons')).not.toHaveAttribute('inert')
  }
  expect(asked[1]).toBe('renumbered')
})

test('a tap asks again for the ways to pay that couldn’t be fetched; without WeChat an order’s page offers the others', async ({ page, phone }) => {
  await page.route('**/order/getPayConfig', (route) => route.abort())
  await phone.signInAs('withoutWechat')
  await phone.store({ orgDeptId: 300, lockOrgId: 300 })
  await phone.open(ORDERS)
  const pay = cards(phone).getByRole('button', { name: '立即付款' })
  await pay.click()
  await expect(page.getByText('请求失败')).toBeVisible()
  await page.unroute('**/order/getPayConfig')
  await pay.click()
  await expect(methods(phone).getByRole('button', { name: /支付/ })).toHaveText([/^余额支付/, /^支付宝支付/])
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

test('an order stays on the screen without a network; one that is gone leads to the me tab', async ({ page, phone }) => {
  await openOrders(phone)
  const [first] = await numbers(phone, 0)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByText(first!)).toBeVisible()
  const details = '**/order/getOrderDetail*'
  await page.route(details, (route) => route.abort())
  const lost = page.waitForEvent('requestfailed')
  await phone.returnToApp()
  await lost
  await expect(phone.front.getByText(first!)).toBeVisible()
  await page.reload()
  await expect(phone.front.getByRole('alert')).toBeVisible()
  await page.unroute(details)
  await phone.press('重新加载')
  await expect(phone.front.getByText(first!)).toBeVisible()

  await phone.press('取消订单')
  await page.getByRole('dialog').filter({ hasText: '确认取消该订单?' }).getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('取消成功')).toBeVisible()
  await phone.expectPage(ME)
  await phone.open(`${DETAILS}?order_id=${first}`)
  await expect(page.getByText('订单不存在')).toBeVisible()
  await phone.expectPage(ME)
})

test('numbers that couldn’t be fetched aren’t told as none, and come with the list', async ({ page, phone }) => {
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
    await phone.returnToApp()
    await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
  }
})

test('what is picked up is handed over for its code', async ({ page, phone }) => {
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
    await expect(desk.getByLabel('核销码')).toHaveValue('')
  })
  await page.reload()
  await expect(phone.front.getByRole('heading', { name: '待评价' })).toBeVisible()
  await expect(phone.front.locator('[aria-current=step]')).toHaveText('待评价')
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
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
})

test('an order offers what its state and its kind allow', async ({ page, phone }) => {
  await openOrders(phone)
  const [sent] = await numbers(phone, 2)
  const record = await ask(phone, 'order/getOrderDetail', { orderNo: sent! })
  const done = { status: 3, deliveryType: 'express' }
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
  let shown = {}
  await page.route('**/order/getOrderDetail*', (route) => route.fulfill({ json: { code: 200, data: { ...record, ...shown } } }))
  for (const [index, [own, step, buttons]] of cases.entries()) {
    shown = { ...own, orderStatusMsg: `第${index}种` }
    await phone.open(`${DETAILS}?order_id=${sent}`)
    await expect(phone.front.getByRole('heading', { name: `第${index}种` })).toBeVisible()
    await expect(phone.front.locator('[aria-current=step]')).toHaveText(step ? [step] : [])
    await expect(phone.front.locator('footer').getByRole('button')).toHaveText(buttons)
  }
})

/** The shop does it, but its answer gets lost. */
async function loseAnswer(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

const confirm = ({ page }: Phone, question: string): Promise<void> =>
  page.getByRole('dialog').filter({ hasText: question }).getByRole('button', { name: '确定' }).click()

test('of two orders tapped on a slow line the later one is paid, and the popup stays with it', async ({ page, phone }) => {
  let calls = 0
  await page.route('**/order/getPayConfig', async (route) => {
    if (!calls++) return route.abort()
    setTimeout(() => void route.continue(), calls === 2 ? 1500 : 2500)
  })
  await openOrders(phone)
  const [first, second] = [cards(phone).nth(0), cards(phone).nth(2)]
  const price = (card: Locator): Promise<string> => textOf(card.locator('.total .money-text'))
  expect(await price(first)).not.toBe(await price(second))
  await first.getByRole('button', { name: '立即付款' }).click()
  // A finger so quick would count as an impatient one.
  await page.waitForTimeout(800)
  await second.getByRole('button', { name: '立即付款' }).click()
  const due = methods(phone).locator('.money-text').first()
  // As it opens: it mustn't turn from one order to the other either.
  expect(await textOf(due)).toBe(await price(second))
  await page.waitForTimeout(2000)
  await expect(due).toHaveText(await price(second))
})

test('an order that is cancelled after its page was left leaves the list beneath too; a reload keeps the list’s tab', async ({ page, phone }) => {
  await openOrders(phone)
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  const [first] = await numbers(phone, 0)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await page.route('**/order/orderCancel', (route) => setTimeout(() => void route.continue(), 1000))
  await phone.press('取消订单')
  await confirm(phone, '确认取消该订单?')
  await page.goBack()
  await phone.expectPage(ORDERS)
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  expect(await numbers(phone, 0)).not.toContain(first)
  await phone.expectPage(ORDERS)

  await counter(phone, '待收货').click()
  await page.reload()
  await expect(counter(phone, '待收货')).toHaveAttribute('aria-current', 'true')
})

test('an order whose cancelling got no answer is told to be cancelled once that is known', async ({ page, phone }) => {
  await openOrders(phone)
  await page.route('**/order/orderCancel', loseAnswer)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await confirm(phone, '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款22')

  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await phone.press('取消订单')
  await confirm(phone, '确认取消该订单?')
  await phone.expectPage(ME)
  await expect(page.getByText('取消成功')).toBeVisible()
  await page.waitForTimeout(500)
  await expect(page.getByText('取消成功')).toBeVisible()
})

test('an order that is paid at the mouth of a tunnel has left the list behind it', async ({ page, phone }) => {
  await openOrders(phone)
  await cards(phone).first().getByRole('button', { name: '立即付款' }).click()
  await loseNetworkAfter(phone, '**/order/orderPay')
  await methods(phone).getByRole('button', { name: '余额支付' }).click()
  await expect(page.getByText('余额支付成功')).toBeVisible()
  await expect(page.getByText('余额支付成功')).toBeHidden()
  await expect(counter(phone, '待付款')).toHaveText('待付款23')
  await expect(cards(phone).first().locator('.order-buttons')).toHaveAttribute('inert')
  await page.context().setOffline(false)
  await expect(counter(phone, '待付款')).toHaveText('待付款22')
  await expect(counter(phone, '待发货')).toHaveText('待发货3')
})

test('cancelled in a tunnel, an order is told to be cancelled behind it; so is one whose answer says nothing', async ({ page, phone }) => {
  await openOrders(phone)
  await cards(phone).first().getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  await page.route('**/order/orderCancel', async (route) => {
    await route.fetch()
    await page.context().setOffline(true)
    await route.abort()
  })
  await phone.press('取消订单')
  await confirm(phone, '确认取消该订单?')
  await expect(page.getByText('请求失败')).toBeVisible()
  await page.context().setOffline(false)
  await expect(page.getByText('取消成功')).toBeVisible()
  await phone.expectPage(ME)

  await page.unroute('**/order/orderCancel')
  await page.route('**/order/orderCancel', async (route) => {
    await route.fetch()
    await route.fulfill({ json: { code: 500 } })
  })
  await phone.open(ORDERS)
  await cards(phone).first().getByRole('button', { name: '取消订单' }).click()
  await confirm(phone, '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(counter(phone, '待付款')).toHaveText('待付款21')
})

test('a shop in trouble throws nobody out of a checkout, an order or a refund', async ({ page, phone }) => {
  await openOrders(phone)
  const [order] = await numbers(phone, 1)
  await buy(phone)
  const checkout = page.url().split('/mobile')[1]!
  const pages = [
    [checkout, CHECKOUT, 'loadPreOrderApi'],
    [`${DETAILS}?order_id=${order}`, DETAILS, 'getOrderDetail'],
    [`${SHOP}/users/goods_return/index?orderId=${order}`, `${SHOP}/users/goods_return/index`, 'applyRefund'],
  ] as const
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

test('the payment opens for the order that was tapped last, and not for one that is cancelled instead', async ({ page, phone }) => {
  let calls = 0
  await page.route('**/order/getPayConfig', (route) => (calls++ ? setTimeout(() => void route.continue(), 3000) : route.abort()))
  await openOrders(phone)
  const [first, second] = [cards(phone).nth(0), cards(phone).nth(2)]
  const price = await textOf(first.locator('.total .money-text'))
  for (const card of [first, second, first]) {
    await card.getByRole('button', { name: '立即付款' }).click()
    // A finger so quick would count as an impatient one.
    await page.waitForTimeout(600)
  }
  await expect(methods(phone).locator('.money-text').first()).toHaveText(price)

  calls = 0
  await page.reload()
  await first.getByRole('button', { name: '立即付款' }).click()
  await first.getByRole('button', { name: '取消订单' }).click()
  const answered = page.waitForResponse('**/order/getPayConfig')
  await confirm(phone, '确定取消该订单')
  await expect(page.getByText('取消成功')).toBeVisible()
  await answered
  await page.waitForTimeout(300)
  await expect(methods(phone)).toBeHidden()
})

test('a paid order can’t be paid or cancelled while the shop is slow to tell how it stands', async ({ page, phone }) => {
  await openOrders(phone)
  const first = cards(phone).first()
  const time = await textOf(first.locator('.head > span'))
  await first.getByRole('button', { name: '立即付款' }).click()
  await page.route('**/order/getOrderList*', (route) => setTimeout(() => void route.continue(), 1500))
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  await inWallet(phone, '支付')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(first.locator('.order-buttons')).toHaveAttribute('inert')
  // For as long as it is there.
  const wasFree = await first.evaluate(
    (card, own) =>
      new Promise<boolean>((resolve) => {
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
