/*
 * Follows course orders from their list into the shop and back, and checks that both places agree
 * after a payment or a cancellation, and that an agreement is signed once. The tests with a member
 * begin with `openOrders`, which leaves the first five cards on screen. `card` then finds an order
 * by its course's name, anew at each use, so the same call reads the old state before an action
 * and the new one after it. Refusals are staged by answering a route with code 500 in the body.
 */
import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { inWallet, SHOP } from './shopping'

const ORDERS = '/packages/me/views/myOrder/myOrder'
const DETAIL = '/packages/me/views/myOrder/orderDetail/orderDetail'
const TO_PAY = `${SHOP}/order_details/index`

const cards = ({ front }: Phone): Locator => front.getByRole('article')
/**
 * Matches a part of the card's text, so the name must be long enough to single out one order; a
 * click on several matches fails.
 */
const card = (phone: Phone, course: string): Locator => cards(phone).filter({ hasText: course })

async function openOrders(phone: Phone): Promise<void> {
  await phone.signInAs('signer')
  await phone.open(ORDERS)
  await expect(cards(phone)).toHaveCount(5)
}

test('course orders are the shop’s: paid there or cancelled here, they are so in both places', async ({ page, phone }) => {
  await openOrders(phone)
  // Bringing the button into view is enough, nobody taps it. From 5 cards the list grows to 10, 15
  // and 16, and the closing text shows that the last batch of one was the end.
  for (const count of [10, 15, 16]) {
    await phone.front.getByRole('button', { name: '加载更多' }).scrollIntoViewIfNeeded()
    await expect(cards(phone)).toHaveCount(count)
  }
  await expect(phone.front.getByText('我也是有底线的')).toBeVisible()

  // Two unpaid orders, one for each way to end that state. With both dealt with, the filter '待付款'
  // at the end must find nothing.
  const [paid, cancelled] = ['《建设工程监理基本理论和相关法规》精讲班', '《建设工程合同管理》精讲班']
  await card(phone, paid).getByRole('button', { name: '去付款' }).click()
  await phone.expectPage(TO_PAY)
  await phone.press('立即付款')
  await page.getByRole('dialog', { name: '选择付款方式' }).getByRole('button', { name: '微信支付' }).click()
  await inWallet(phone, '支付')
  // Without this wait the way back could start before the shop shows the order as paid.
  await expect(phone.front.getByRole('button', { name: '立即付款' })).toHaveCount(0)
  await page.goBack()
  await phone.expectPage(ORDERS)
  await expect(card(phone, paid)).toContainText('已付款')
  // All 16 cards must still be there on return, not just the first five that a newly opened list
  // has.
  await expect(cards(phone)).toHaveCount(16)

  await card(phone, cancelled).getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定')
  await expect(card(phone, cancelled)).toContainText('已关闭')
  await phone.press('待付款')
  await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
})

test('who cancels an order in the shop is back among the course orders, also after a reload', async ({ page, phone }) => {
  await openOrders(phone)
  const unpaid = '《建设工程合同管理》精讲班'
  // The first round reloads the shop's page, which wipes what the app held in memory; the second
  // doesn't. Both must end at the course orders, not at the shop's own.
  for (const [course, isReloaded] of [['《建设工程监理基本理论和相关法规》精讲班', true], [unpaid, false]] as const) {
    await card(phone, course).getByRole('button', { name: '去付款' }).click()
    await phone.expectPage(TO_PAY)
    if (isReloaded) await page.reload()
    await phone.press('取消订单')
    await phone.answer('确定')
    await phone.expectPage(ORDERS)
    await expect(card(phone, course)).toContainText('已关闭')
  }

  await page.route('**/corder/detail?*', (route) => route.fulfill({ json: { code: 500, msg: '订单不存在' } }))
  await card(phone, unpaid).getByRole('button').first().click()
  await phone.expectPage(DETAIL)
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  // With the details refused, the page must keep its heading beside the button to try again.
  await expect(phone.front.getByRole('heading', { name: '订单详情' })).toBeVisible()
})

test('an order that can’t be cancelled any more shows as it is by now', async ({ page, phone }) => {
  await openOrders(phone)
  const course = '《建设工程合同管理》精讲班'
  // Another phone was first.
  await page.route('**/order/escOrder', async (route) => {
    // The cancellation really reaches the service, but its answer is replaced by a refusal. So the
    // order is closed there while this phone is told no, and the card can turn to '已关闭' only if
    // the app looks at the order again.
    await route.fetch()
    await route.fulfill({ json: { code: 500, msg: '该订单不能取消' } })
  })
  await card(phone, course).getByRole('button', { name: '取消订单' }).click()
  await phone.answer('确定')
  await expect(page.getByText('该订单不能取消')).toBeVisible()
  await expect(card(phone, course)).toContainText('已关闭')
})

test('an order that the shop doesn’t know is paid by buying its course', async ({ page, phone }) => {
  await openOrders(phone)
  await page.route('**/order/getOrderDetail?*', (route) => route.fulfill({ json: { code: 500, msg: '订单不存在' } }))
  await card(phone, '《建设工程合同管理》精讲班').getByRole('button', { name: '去付款' }).click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await expect(phone.front.getByRole('button', { name: '立即报名' })).toBeVisible()
  // One step back must reach the orders, so the failed try at the shop's order may leave no page
  // in between.
  await page.goBack()
  await phone.expectPage(ORDERS)
})

test('the agreement of an order is signed from there, once', async ({ page, phone }) => {
  await openOrders(phone)
  await card(phone, '《建设工程计价》历年真题解析班').getByRole('button').first().click()
  await phone.expectPage(DETAIL)
  await phone.press('签署协议')
  await phone.press('我已阅读并同意')
  await phone.front.getByLabel('真实姓名').fill('宋沅')
  await phone.front.getByLabel('身份证号').fill('430104199203041236')
  await phone.front.getByLabel('联系方式').fill('13800003333')
  await phone.press('提交')
  await expect(phone.front.getByText('签署成功！')).toBeVisible()
  // A single step back from the success must land on the details, past the form that was just
  // handed in.
  await page.goBack()

  await phone.expectPage(DETAIL)
  await expect(phone.front.getByRole('button', { name: '签署协议' })).toHaveCount(0)
  // The pattern allows other text between the title and the state in the button's label. Opened
  // from here, the agreement shows what was entered and no longer asks for consent.
  await phone.front.getByRole('button', { name: /课程协议.*已签署/ }).click()
  await expect(phone.front.getByText('13800003333')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '我已阅读并同意' })).toHaveCount(0)
})

test('a guest signs in before they see course orders, and finds the way there after closing the login', async ({ phone }) => {
  await phone.open(ORDERS)
  await phone.expectPage(`${SHOP}/users/login/index`)
  await phone.page.goBack()
  // Going back must not send the guest straight to the login again; the page stays and offers
  // '去登录' in place of the filters.
  await phone.expectPage(ORDERS)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '待付款' })).toHaveCount(0)
})
