/*
 * Buys goods through the checkout and interferes with the payment: cancelled, failed, booked late,
 * answered too late or not at all. buy brings a signed-in phone to the checkout, 立即结算 sends
 * orderCreate and then orderPay, and inWallet acts for the payer where a wallet opens; the result
 * page then has to tell what became of the order. Several tests hold, drop or replace a call with
 * page.route to stop the app at a chosen moment, and several use countCalls to prove that nothing
 * was ordered or paid twice.
 */
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'
import { ADDRESSES, ALIPAY_RESULT, buy, CHECKOUT, GOODS, inWallet, RESULT, SHOP, wallet } from './shopping'

/** The shop hasn't heard of a payment. */
const UNHEARD = '暂未收到付款结果，请稍后查看订单'

/** The calls by which something is ordered or paid. */
function countCalls(phone: Phone): string[] {
  // Filled as requests are sent, so callers keep the array and read it at the end. A call counts
  // even if its answer is held or lost.
  const calls: string[] = []
  phone.page.on('request', (request) => {
    // The $ wants the address to end there: …/order/orderPay gives 'orderPay', while other calls
    // give undefined and are passed over.
    const call = /order(Create|Pay)$/.exec(request.url())?.[0]
    if (call) calls.push(call)
  })
  return calls
}

test('who cancels in the wallet reads just that at once', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  for (const [way, result] of [['微信支付', RESULT], ['支付宝支付', ALIPAY_RESULT]] as const) {
    await buy(phone)
    await phone.front.getByRole('radio', { name: way }).click()
    await phone.press('立即结算')
    await inWallet(phone, '取消')
    await phone.expectPage(result)
    // The short limit makes sure the reason doesn't wait for the shop's answer, which gets 2.5
    // seconds before the second look below.
    await expect(phone.front.getByText('取消支付')).toBeVisible({ timeout: 1500 })
    await expect(phone.front.getByRole('status')).toHaveText('未支付')
    // The shop has been asked by now.
    await page.waitForTimeout(2500)
    await expect(phone.front.getByRole('status')).toHaveText('未支付')
  }
})

for (const way of ['确定', 'the back key']) {
  test(`a failed payment leads to the order by ${way}`, async ({ page, phone }) => {
    await phone.signInAs('buyer')
    await buy(phone)
    await phone.press('立即结算')
    await inWallet(phone, '支付失败')
    const failure = page.getByRole('dialog').filter({ hasText: '支付失败' }).last()
    await expect(failure.getByRole('button')).toHaveCount(1)
    if (way === '确定') await failure.getByRole('button', { name: way }).click()
    else await page.goBack()
    await phone.expectPage(RESULT)
    await expect(phone.front.getByText('订单支付异常')).toBeVisible()
    await expect(phone.front.getByText(UNHEARD)).toBeVisible()
    // The first dd holds the order number; finding it again on the order page proves that the
    // right order was opened.
    const orderNo = await phone.front.locator('dd').first().textContent()
    await phone.press('查看订单')
    await phone.expectPage(`${SHOP}/order_details/index`)
    await expect(phone.front.getByText(orderNo!)).toBeVisible()
  })
}

test('a payment that the shop hasn’t heard of is neither ordered nor paid again', async ({ page, phone }) => {
  const calls = countCalls(phone)
  await phone.signInAs('buyer')
  await buy(phone)
  await phone.press('立即结算')
  await inWallet(phone, '已付款但商家未收到通知')
  await expect(page.getByText(UNHEARD)).toBeVisible()
  await phone.expectPage(CHECKOUT)
  // The second press must lead to the result of the same order; the list of calls below would show
  // another orderCreate or orderPay.
  await phone.press('立即结算')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('支付结果确认中')
  expect(calls).toEqual(['orderCreate', 'orderPay'])

  const orderNo = new URL(page.url()).searchParams.get('order_id')!
  // Brings the shop the notice it has missed. page.request sends it without touching the open
  // page, so that has to ask again.
  await page.request.post('/demo/pay/notices', { data: { orderNo } })
  await phone.press('重新加载')
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
})

test('an Alipay payment that the shop hears of late never reads as unpaid', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  await phone.front.getByRole('radio', { name: '支付宝支付' }).click()
  await phone.press('立即结算')
  await inWallet(phone, '已付款但商家未收到通知')
  await phone.expectPage(ALIPAY_RESULT)
  const status = phone.front.getByRole('status')
  await expect(status).toHaveText('支付结果确认中')
  const orderNo = new URL(page.url()).searchParams.get('out_trade_no')!
  await page.request.post('/demo/pay/notices', { data: { orderNo } })
  // Nothing is pressed here: the page has to find the payment by asking again itself.
  await expect(status).toHaveText('支付成功')
})

test('paid on a page of the browser, the app opens anew on the result, and nothing can be paid again', async ({ page, phone }) => {
  const calls = countCalls(phone)
  await phone.signInAs('otherSchool')
  await phone.store({ orgDeptId: 900, lockOrgId: 900 })
  await phone.open()
  await buy(phone)
  await phone.press('立即结算')
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
  await expect(phone.front.getByText('微信支付')).toBeVisible()

  // The pay page, and the checkout: as it was left, or loaded anew.
  await page.goBack()
  await page.goBack()
  // isVisible below doesn't wait, so some page must be in front before it is asked.
  await expect(phone.front).toBeVisible()
  const again = phone.front.getByRole('button', { name: '立即结算' })
  if (await again.isVisible()) await again.click()
  await expect(phone.front).not.toHaveAttribute('data-page', CHECKOUT)
  expect(calls).toEqual(['orderCreate', 'orderPay'])
})

for (const [moment, call] of [['the shop is asked how', '**/order/orderPay'], ['the wallet is about to open', '**/demo/pay/due*']]) {
  test(`who goes back while ${moment} has left: no wallet opens over another page, but the order is spoken of`, async ({ page, phone }) => {
    await phone.signInAs('buyer')
    await buy(phone)
    let answer: (() => void) | undefined
    // Holds the call until the test runs answer. That is undefined until the request arrives, so
    // polling for it tells when the app is really waiting.
    await page.route(call!, async (route) => {
      await new Promise<void>((resolve) => (answer = resolve))
      await route.continue()
    })
    await phone.press('立即结算')
    await expect.poll(() => answer).toBeDefined()
    await expect(page.getByText('订单支付中')).toBeVisible()
    await page.goBack()
    await phone.expectPage(GOODS)
    await expect(page.getByText('订单支付中')).toBeHidden()
    await expect(page.getByText('付款仍在处理中')).toBeVisible()
    answer!()
    await expect(page.getByText('订单已提交，尚未支付')).toBeVisible()
    await page.getByRole('button', { name: '稍后再看' }).click()
    // Listens before the press, or a quick answer could be missed. The round trip to the shop also
    // gives a wallet time to open, so that its absence means something.
    const marked = page.waitForResponse('**/store/collectAdd')
    await phone.press('收藏')
    await marked
    await expect(wallet(phone)).toBeHidden()
  })
}

test('two checkouts of one purchase make one order, and whoever pays it isn’t reminded of it', async ({ page, phone }) => {
  const calls = countCalls(phone)
  await phone.signInAs('buyer')
  await buy(phone)
  await phone.front.getByRole('button', { name: /岳麓区/ }).click()
  await phone.press('添加或管理地址')
  await phone.expectPage(ADDRESSES)
  // The checkout that has led here isn't open any more; the back key opens it anew.
  await page.reload()
  await phone.front.getByRole('article').first().getByRole('button').first().click()
  await phone.expectPage(CHECKOUT)
  let answer: (() => void) | undefined
  await page.route('**/order/orderCreate', async (route) => {
    await new Promise<void>((resolve) => (answer = resolve))
    await route.continue()
  })
  await phone.press('立即结算')
  await expect.poll(() => answer).toBeDefined()
  await page.goBack()
  await expect(page.getByText('订单支付中')).toBeHidden()
  // Behind the checkout that sent the order lies another of the same purchase, and the next press
  // is made there while the first orderCreate is still held.
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  await expect(page.getByText('订单支付中')).toBeVisible()
  answer!()
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('支付成功')
  // Longer than a reminder would wait.
  await page.waitForTimeout(1000)
  await expect(page.getByText('尚未支付')).toBeHidden()
  // Both presses share one order: a second orderCreate would be listed even while held.
  expect(calls).toEqual(['orderCreate', 'orderPay'])
})

test('who has left while the balance was booked, and no answer came, is led to the result instead of buying again', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  await phone.front.getByRole('radio', { name: '余额支付' }).click()
  let lose: (() => void) | undefined
  await page.route('**/order/orderPay', async (route) => {
    // fetch lets the shop book the payment; abort then loses the answer, so the app can't know
    // whether it was paid.
    await route.fetch()
    await new Promise<void>((resolve) => (lose = resolve))
    await route.abort()
  })
  await phone.press('立即结算')
  await expect.poll(() => lose).toBeDefined()
  await page.goBack()
  await phone.expectPage(GOODS)
  lose!()
  await expect(page.getByText('订单可能已支付')).toBeVisible()
  await page.getByRole('button', { name: '查看结果' }).click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('支付成功')
})

test('a payment that is booked after a gateway has given up is found by itself, and reports its task once', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  await phone.open(`${CHECKOUT}${new URL(page.url()).search}&taskId=7`)
  await phone.front.getByRole('radio', { name: '余额支付' }).click()
  const tasks: string[] = []
  page.on('request', (request) => request.url().endsWith('/integralSave') && tasks.push(request.postData()!))
  let book = async (): Promise<unknown> => undefined
  await page.route('**/order/orderPay', async (route) => {
    // Keeps the real call for later: the app gets its 504 now, and the shop hears of the payment
    // only when the test runs book.
    book = () => route.fetch()
    await route.fulfill({ status: 504, contentType: 'text/html', body: '<h1>Gateway Time-out</h1>' })
  })
  await phone.press('立即结算')
  await phone.expectPage(RESULT)
  const status = phone.front.getByRole('status')
  await expect(status).toHaveText('支付结果确认中')
  await expect(phone.front.getByText('请勿重复购买')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  expect(tasks).toEqual([])
  // Waits for one more inquiry before booking, which shows that the page goes on asking without a
  // press.
  const request = page.waitForRequest('**/getOrderDetail*')
  await request
  await book()
  await expect(status).toHaveText('支付成功', { timeout: 10_000 })
  await page.reload()
  await expect(status).toHaveText('支付成功')
  // The reload shows the paid order again but mustn't report the task again.
  expect(tasks).toHaveLength(1)
})

test('the result of an Alipay payment shows after a login, and once the network is back', async ({ page, phone }) => {
  const { account } = await phone.signInAs('buyer')
  await buy(phone)
  await phone.front.getByText('支付宝支付').click()
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(ALIPAY_RESULT)
  const status = phone.front.getByRole('status')
  await expect(status).toHaveText('支付成功')

  // As somebody opens it later: just after a payment it would ask again by itself.
  const later = page.url().replace('&unsure=1', '')
  // The app would start anew when it sees that its member has gone.
  await page.goto('/demo')
  // signIn's entries don't come back at the next start: its store left a mark in localStorage,
  // which stays and makes the script skip them.
  await page.evaluate(() => ['token', 'userInfo'].forEach((key) => localStorage.removeItem(key)))
  await page.goto(later)
  await phone.expectPage(`${SHOP}/users/login/index`)
  // Filled in here rather than with logIn, which would press the button before the order call is
  // cut off.
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await page.route('**/order/getOrderDetail*', (route) => route.abort())
  await phone.press('立即登录')
  await expect(phone.front.getByRole('alert')).toContainText('加载失败')
  await page.unroute('**/order/getOrderDetail*')
  await phone.press('重新加载')
  await expect(status).toHaveText('支付成功')
})

test('the result tells what the order’s record holds', async ({ page, phone }) => {
  await phone.signInAs('learner')
  const record = { orderId: '7', createTime: '', payPrice: '59.00', paid: false, payType: 'yue', pinkId: 0 }
  // Each row holds what differs from record, the extra query, then the expected status, reason and
  // button. The last two rows have the same paid record: with status=1 the button is 返回首页, without
  // it 邀请好友参团.
  const cases = [
    [{ payType: 'offline' }, '', '订单创建成功', null, '返回首页'],
    [{}, '', '未支付', null, '返回首页'],
    [{}, '&status=2', '未支付', '取消支付', '返回首页'],
    [{ paid: true, pinkId: 5 }, '&status=1', '支付成功', null, '返回首页'],
    [{ paid: true, pinkId: 5 }, '', '支付成功', null, '邀请好友参团'],
  ] as const
  for (const [own, query, status, reason, button] of cases) {
    // Of several handlers for an address Playwright runs the newest first, so each row's record
    // replaces the one before.
    await page.route('**/order/getOrderDetail*', (route) => route.fulfill({ json: { code: 200, data: { ...record, ...own } } }))
    await phone.open(`${RESULT}?order_id=7${query}`)
    await expect(phone.front.getByRole('status')).toHaveText(status)
    await expect(phone.front.locator('dl')).toContainText('下单时间-')
    // An empty array demands that no such dd exists, where an empty text would still accept one.
    await expect(phone.front.locator('dt', { hasText: '失败原因' }).locator('+ dd')).toHaveText(reason ? [reason] : [])
    await expect(phone.front.getByRole('button', { name: button })).toBeVisible()
  }

  // Left while the shop is given time to hear of a payment.
  await page.route('**/order/getOrderDetail*', (route) => route.fulfill({ json: { code: 200, data: { ...record, payType: 'weixin' } } }))
  // An unpaid weixin record without a status in the address keeps the page loading; leaving must
  // clear that message within a second.
  await phone.open(`${RESULT}?order_id=7`)
  await expect(phone.front.getByText('微信支付')).toBeVisible()
  await expect(page.getByText('正在加载中')).toBeVisible()
  await phone.press('返回首页')
  await expect(page.getByText('正在加载中')).toBeHidden({ timeout: 1000 })
})

test('a browser without wallets pays on the shop’s own page', async ({ page, phone }) => {
  // Takes the wallets away from the page. signInAs still reaches /demo/people, because
  // page.request doesn't pass through page.route.
  await page.route('**/demo/**', (route) => route.fulfill({ status: 404, body: '' }))
  await phone.signInAs('buyer')
  for (const [way, address] of [['微信支付', /\/demo\/pay\/browser/], ['支付宝支付', /\/pay\/alipay\/h5\?form=/]] as const) {
    await buy(phone)
    await phone.front.getByRole('radio', { name: way }).click()
    // Only the request matters, and it is listened for before the press so that it isn't missed;
    // /demo/pay/browser itself gets the 404 set above.
    const left = page.waitForRequest(address)
    await phone.press('立即结算')
    await left
  }
})
