/*
 * Buys goods through the checkout and its wallet, and checks sums, orders and payments when
 * answers fail, come late or are asked for twice. After signing in, a test usually calls buy to
 * reach the checkout, reads the price with total, pays and follows the app to the result. Where it
 * matters how often something was sent, a route or a listener notes the requests; it has to be set
 * before the tap that causes them. The tests lean on the demo shop's prices, so a change there
 * changes the expected sums.
 */
import type { Locator } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'
import { ADDRESSES, ALIPAY_RESULT, buy, CHECKOUT, chooseRegion, GOODS, inWallet, RESULT, SHOP, wallet } from './shopping'

const ORDERS = `${SHOP}/users/order_list/index`

const total = (phone: Phone): Locator => phone.front.getByText('合计:')

/** With an impatient finger. */
async function tapCoupon(phone: Phone, button: string): Promise<void> {
  // The coupon's name is the same whether it is in use or not, so the text of its button picks the
  // state. The double tap must count as one: if the second undid the first, the price wouldn't
  // change.
  await phone.front.getByRole('button', { name: /^优惠券/ }).click()
  await phone.front.getByRole('dialog', { name: '优惠券' }).getByRole('button', { name: /全场通用券/ }).filter({ hasText: button }).dblclick()
}

/** The number of each order that the shop makes. With `losesFirst` it makes one of which the app gets no answer. */
async function watchOrders({ page }: Phone, losesFirst = false): Promise<string[]> {
  // Returned while still empty and filled by the route later, so callers read it after the orders
  // have been sent.
  const numbers: string[] = []
  await page.route('**/orderCreate', async (route) => {
    // The request is let through to the shop first. The order thus exists and its number is noted
    // even when the app gets no answer.
    const response = await route.fetch()
    numbers.push((await response.json()).data.orderNo)
    if (losesFirst && numbers.length === 1) await route.abort()
    else await route.fulfill({ response })
  })
  return numbers
}

test('a coupon lowers the price and can be dropped; the wallet asks for what the checkout shows', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone, 2)
  // One book comes to ￥65 and two to ￥124: the second adds 59, so 6 of the price are charged once.
  await expect(total(phone)).toHaveText('合计:￥124.00')
  await tapCoupon(phone, '立即使用')
  await expect(total(phone)).toHaveText('合计:￥119.00')
  await tapCoupon(phone, '不使用')
  await expect(total(phone)).toHaveText('合计:￥124.00')
  await phone.front.getByRole('checkbox', { name: '积分抵扣' }).check()
  await expect(total(phone)).toHaveText('合计:￥112.00')
  await phone.front.getByRole('button', { name: /岳麓区/ }).click()
  await phone.front.getByRole('dialog', { name: '选择地址' }).getByRole('button', { name: /天山区/ }).click()
  // The points had taken off 12 and the postage to the far district adds 12, which gives the 124
  // from before. The sum alone therefore doesn't show that the points are still used; the checkbox
  // after the reload does.
  await expect(total(phone)).toHaveText('合计:￥124.00')
  await phone.front.getByRole('radio', { name: '支付宝支付' }).click()
  // The phone has put the app away: nothing goes elsewhere than was chosen.
  await page.reload()
  await expect(total(phone)).toHaveText('合计:￥124.00')
  await expect(phone.front.getByRole('button', { name: /天山区/ })).toBeVisible()
  await expect(phone.front.getByRole('checkbox', { name: '积分抵扣' })).toBeChecked()
  await expect(phone.front.getByRole('radio', { name: '支付宝支付' })).toBeChecked()
  await phone.front.getByRole('radio', { name: '微信支付' }).click()
  await phone.press('立即结算')
  await expect(wallet(phone)).toContainText('¥124.00')
  // Nothing more of the app can be fetched from here on.
  await page.route(/\.(js|css)$/, (route) => route.abort())
  // The code of the result page must have been loaded by now, or paying would lead nowhere.
  await inWallet(phone, '支付')
  await expect(page.getByText('支付成功')).toBeVisible()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
})

test('however often it is tapped, and whatever gets lost, it is one order at the newest price', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  await expect(total(phone)).toHaveText('合计:￥65.00')
  const price = '**/postOrderComputed'
  // Just the price with a coupon fails; one without is still answered, and 65 stays on the screen.
  await page.route(price, (route) => (route.request().postDataJSON().couponId ? route.abort() : route.continue()))
  await tapCoupon(phone, '立即使用')
  await expect(page.getByText('请求失败')).toBeVisible()
  await expect(total(phone)).toHaveText('合计:￥65.00')
  await page.unroute(price)

  const numbers = await watchOrders(phone, true)
  const pay = phone.front.getByRole('button', { name: '立即结算' })
  // Listening starts before the tap, as the request may fail at once.
  const lost = page.waitForEvent('requestfailed')
  await pay.dblclick()
  expect((await lost).url()).toContain('orderCreate')
  // The chosen coupon has outlived the failed price. With the route gone the sum is worked out
  // again, and 65 becomes 60.
  await expect(total(phone)).toHaveText('合计:￥60.00')
  // Waits until the first attempt is over, so that the next taps start a second one.
  await expect(pay).toHaveAttribute('aria-busy', 'false')
  await pay.dblclick()
  await expect(wallet(phone)).toContainText('¥60.00')
  // Four taps have sent two requests, one for each double tap, and the shop answered both with the
  // same number: the second try found the order whose answer had been lost.
  expect(numbers).toHaveLength(2)
  expect(new Set(numbers).size).toBe(1)
})

test('who leaves after the answer to an order was lost is told that there may be one', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  // The shop makes the order, but the app sees a failed request and can't know which of the two
  // happened.
  await watchOrders(phone, true)
  await phone.press('立即结算')
  await expect(page.getByText('请求失败')).toBeVisible()
  await page.goBack()
  await phone.expectPage(GOODS)
  await expect(page.getByText('订单可能已提交')).toBeVisible()
  await phone.answer('查看订单')
  await phone.expectPage(ORDERS)
})

test('who leaves while the order is being made isn’t asked to pay it', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  // The balance needs no wallet, so a payment made by mistake would show directly as a request.
  await phone.front.getByRole('radio', { name: '余额支付' }).click()
  // Replaced inside the route by the function that lets the held request go on. The test thereby
  // decides when the shop gets the order.
  let answer = (): void => undefined
  await page.route('**/orderCreate', async (route) => {
    await new Promise<void>((resolve) => (answer = resolve))
    await route.continue()
  })
  const asked = page.waitForRequest('**/orderCreate')
  await phone.press('立即结算')
  // Leaving before the request is on its way would test something else: there would be no order
  // yet.
  await asked
  await page.goBack()
  await phone.expectPage(GOODS)
  const payments: string[] = []
  // Listens from before the answer is released, the moment from which a payment could follow.
  page.on('request', (request) => request.url().includes('/orderPay') && payments.push(request.url()))
  answer()
  await expect(page.getByText('订单已提交，尚未支付')).toBeVisible()
  await page.getByRole('button', { name: '稍后再看' }).click()
  // What is left of the order leads on from its page.
  await page.goForward()
  await phone.expectPage(ORDERS)
  expect(payments).toEqual([])
})

test('what the keyboard reaches doesn’t lie behind the checkout’s foot', async ({ phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  const foot = phone.front.locator('footer')
  const place = phone.front.getByRole('button', { name: /岳麓区/ })
  for (const name of ['微信支付', '余额支付', '支付宝支付']) {
    // Going back to the address first lets the page scroll up again, so that focusing the next
    // method has to bring it into view anew.
    await place.focus()
    const method = phone.front.getByRole('radio', { name })
    await method.focus()
    const [{ y, height }, { y: top }] = [(await method.boundingBox())!, (await foot.boundingBox())!]
    // Measured from the top of the screen: the lower edge of the method may touch the foot but not
    // reach below its upper edge.
    expect(y + height).toBeLessThanOrEqual(top)
  }
})

test('a checkout that can’t be fetched can be tried again', async ({ phone }) => {
  await phone.signInAs('buyer')
  // Set before buy, which already fetches the checkout. The failure is for one request, so loading
  // again succeeds.
  await phone.once('**/loadPreOrderApi?*', (route) => route.abort())
  await buy(phone)
  await phone.press('重新加载')
  await expect(total(phone)).toHaveText('合计:￥65.00')
})

test('a video’s checkout offers neither coupons nor points nor pickup, whichever of its pages is reloaded', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${GOODS}?id=7000110102&type=video`)
  await phone.press('立即购买')
  await phone.front.getByRole('dialog', { name: '选择规格' }).getByRole('button', { name: '立即购买' }).click()
  const expectVideo = async (): Promise<void> => {
    await phone.expectPage(CHECKOUT)
    // The price comes first because it shows that the checkout is filled; the missing offers would
    // also be missing from an empty page.
    await expect(total(phone)).toHaveText(/^合计:￥\d{4}/)
    for (const own of ['优惠券', '积分抵扣', '到店自提']) await expect(phone.front.getByText(own)).toHaveCount(0)
  }
  await expectVideo()
  await page.reload()
  await expectVideo()

  await phone.front.getByRole('button', { name: /岳麓区/ }).click()
  await phone.press('添加或管理地址')
  await phone.expectPage(ADDRESSES)
  // The address book and then the form are reloaded on the way, and the checkout reached after
  // saving must still know that it sells a video.
  await page.reload()
  await phone.press('添加新地址')
  await page.reload()
  await phone.front.getByLabel('姓名').fill('林小满')
  await phone.front.getByLabel('联系电话').fill('19900001111')
  await phone.front.getByRole('textbox', { name: '详细地址' }).fill('解放北路8号')
  await chooseRegion(phone, '新疆维吾尔自治区')
  await phone.press('立即保存')
  await expectVideo()
  await expect(phone.front.getByText('天山区解放北路8号')).toBeVisible()
})

test('a first address in a far district: dearer postage, and all else as it was chosen; back from the result is the book', async ({ page, phone }) => {
  await phone.signInAs('learner')
  const token = await phone.open().then(() => phone.stored('token'))
  // Collects the coupon directly from the shop, so that the checkout has one to offer. The request
  // doesn't come from the app's own code, hence the token is read from the storage and sent by
  // hand.
  await page.request.post('/api-shop/front/misc/setCouponReceive', { data: { id: 61 }, headers: { Authorization: `Bearer ${token}` } })
  await buy(phone)
  await tapCoupon(phone, '立即使用')
  await phone.front.getByLabel('备注信息').fill('请放在门卫处')
  await expect(total(phone)).toHaveText('合计:￥60.00')
  // No address yet: this leads to a message instead of an order, and the choices made so far stay.
  await phone.press('立即结算')
  await expect(page.getByText('请选择收货地址')).toBeVisible()

  await phone.press('设置收货地址')
  await phone.press('添加新地址')
  await phone.front.getByLabel('姓名').fill('林小满')
  // Written with spaces, as people do; the form has to take it all the same.
  await phone.front.getByLabel('联系电话').fill('199 0000 1111')
  await phone.front.getByRole('textbox', { name: '详细地址' }).fill('解放北路8号')
  await chooseRegion(phone, '新疆维吾尔自治区')
  await phone.press('立即保存')

  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('乌鲁木齐市天山区解放北路8号')).toBeVisible()
  // The 60 with the coupon plus 12 for the far district. Had the coupon been lost on the way, it
  // would be 77.
  await expect(total(phone)).toHaveText('合计:￥72.00')
  await expect(phone.front.getByLabel('备注信息')).toHaveValue('请放在门卫处')
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  // The way back skips the checkout, whose order is already paid.
  await page.goBack()
  await phone.expectPage(GOODS)
})

test('an iPhone pays with study coins alone, and only with as many as there are', async ({ page, phone }) => {
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.signInAs('buyer')
  // Nine of them cost more than this person has in coins.
  await buy(phone, 9)
  await expect(phone.front.getByRole('radio')).toHaveCount(1)
  await expect(phone.front.getByRole('radio', { name: '学币支付' })).toBeChecked()
  const sent: string[] = []
  page.on('request', (request) => sent.push(request.url()))
  await phone.press('立即结算')
  await expect(page.getByText('余额不足！请到“我的”中的“我的学币”充值')).toBeVisible()
  // Read after the message is there, when the app has already decided. Neither an order nor a
  // payment may have been sent.
  expect(sent.filter((url) => /order(Create|Pay)$/.test(url))).toEqual([])
})

test('where there is no App Store an iPhone pays as every phone does', async ({ page, phone }) => {
  // Without this answer the app can't tell that it runs beside an App Store. The stored model is
  // still an iPhone, yet the three usual ways to pay are offered and coins can't be topped up.
  await page.route('**/demo/phone', (route) => route.fulfill({ status: 404 }))
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.signInAs('buyer')
  await buy(phone)
  await page.reload()
  await expect(phone.front.getByRole('radio')).toHaveCount(3)
  await expect(phone.front.getByRole('radio', { name: '微信支付' })).toBeChecked()
  await expect(phone.front.getByRole('button', { name: '充值' })).toHaveCount(0)
  await phone.press('立即结算')
  // Without exact, a button whose name merely contains 支付 would match as well.
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('支付成功')
})

/**
 * Names the product, its variant and the task that the purchase fulfils. The task's 7 comes back
 * in a later test as the string '7', as it is taken from the link.
 */
const courseLink = `${CHECKOUT}?isFromCourse=1&productId=7000110102&attrValueId=700011010201&taskId=7`

test('a guest with the link to a course’s checkout signs in first', async ({ page, phone }) => {
  const { account } = await phone.personLike('buyer')
  let preOrders = 0
  // Adds 1 for a matching request and 0 for others. It has to stay at 0 until the guest has signed
  // in and then reach exactly 1.
  page.on('request', (request) => (preOrders += Number(request.url().endsWith('/preOrderApi'))))
  await phone.open(courseLink)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  expect(preOrders).toBe(0)
  await phone.press('立即登录')
  await phone.expectPage(CHECKOUT)
  await expect(total(phone)).toHaveText(/^合计:￥\d{4}/)
  expect(preOrders).toBe(1)
})

test('a course is ordered from its own page’s link once, also after a reload', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(courseLink)
  await expect(phone.front.getByText('麓山南路12号3栋')).toBeVisible()
  // The location is kept once the checkout is filled, to be opened again after the order.
  const checkout = page.url()
  await phone.front.getByRole('button', { name: /岳麓区/ }).click()
  const addresses = phone.front.getByRole('dialog', { name: '选择地址' })
  await addresses.getByRole('button', { name: /天山区/ }).click()
  // The dialog has to be gone and the new address taken over before paying, or the order could be
  // sent while the change is under way.
  await expect(addresses).toBeHidden()
  await expect(phone.front.getByRole('button', { name: /解放北路8号/ })).toBeVisible()
  await phone.front.getByRole('radio', { name: '支付宝支付' }).click()

  const tasks: unknown[] = []
  page.on('request', (request) => request.url().endsWith('/integralSave') && tasks.push(request.postDataJSON()))
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(ALIPAY_RESULT)
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
  // One entry means that the task was reported once for the payment, not again when the result was
  // shown.
  expect(tasks).toEqual([{ id: '7' }])

  await page.goBack()
  await phone.expectPage(CHECKOUT)
  // Going back still shows the checkout, but loading it afresh leads to the orders, as does
  // opening its old location. Neither offers the course for a second order.
  await page.reload()
  await phone.expectPage(ORDERS)
  await page.goto(checkout)
  await phone.expectPage(ORDERS)
})
