/*
 * Drives the recharge page for coins in a browser, where a dialog plays the App Store, and checks
 * which balance each answer of the store leads to. `pay` opens the dialog and answers it;
 * `payUnheard` does so with the store's list of purchases cut off, so that the outcome stays open
 * until the test lifts that route. Routes on the page stay in force until `unroute`, and each test
 * picks the moment at which a lost or held answer gets through. Balances add up within a test, so
 * the order of its payments matters: one at the page's preset sum brings 30.
 */
import type { Route } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'
import { buy, SHOP } from './shopping'

const COINS = '/packages/me/views/studyCoin/recharge/recharge'
const ME = '/views/me/me'
const LOGIN = `${SHOP}/users/login/index`

const balance = (phone: Phone) => phone.front.locator('.balance b')
/**
 * Sought on the whole page rather than in `front`, and by the start of its name alone, so that a
 * dialog for any sum is found.
 */
const store = (phone: Phone) => phone.page.getByRole('dialog', { name: /^App Store ¥/ })

/** Presses the pay button, once it names a sum, and answers for the store. */
async function pay(phone: Phone, answer: string, meanwhile?: () => Promise<unknown>): Promise<void> {
  // A name given as a string matches a part of the label, so this finds '立即付款：30元' as well as
  // '立即付款：98元'.
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  await expect(store(phone)).toBeVisible()
  // Runs while the dialog is open and unanswered, so that a route set up here is in force before
  // the app hears the answer.
  await meanwhile?.()
  // By key: a finger so quick would count as an impatient one.
  await store(phone).getByRole('button', { name: answer, exact: true }).press('Enter')
}

/**
 * `unroute` has to be given the same pattern as `route`, hence one constant for the helper that
 * blocks the call and the tests that free it.
 */
const PURCHASES = '**/demo/app-store/purchases?*'

/** The store says that it has sold nothing, and can't be asked again at once. */
async function payUnheard(phone: Phone): Promise<void> {
  // The block goes up only once the dialog is open. Were it there sooner, a payment that is still
  // unsettled would keep the button from opening the store at all.
  await pay(phone, '已购买但提示失败', () => phone.page.route(PURCHASES, (route) => route.abort()))
  await expect(phone.page.getByText('支付结果待确认，请先查看余额')).toBeVisible()
  // Has to listen before the question is confirmed, as the request that follows may have failed
  // before a later listener is in place.
  const askedAgain = phone.page.waitForEvent('requestfailed')
  await phone.answer('确定')
  // On return the route is still blocked. The caller lifts it when the store may answer.
  await askedAgain
}

/**
 * Stores the iPhone before the first page opens, and ends on the coins page at a balance of 0,
 * from which the tests count.
 */
async function signInOnIphone(phone: Phone): Promise<string> {
  const { account } = await phone.personLike('buyer')
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.open(LOGIN)
  await phone.logIn(account)
  await phone.untilSignedIn()
  await phone.open(COINS)
  await expect(balance(phone)).toHaveText('0')
  return account
}

test('coins bought on an iPhone are spent there, and no other money is', async ({ page, phone }) => {
  const account = await signInOnIphone(phone)
  await pay(phone, '取消')
  await expect(page.getByText('支付失败')).toBeVisible()
  await expect(balance(phone)).toHaveText('0')

  await phone.press('更多充值金额')
  await phone.front.getByRole('button', { name: '98学币' }).first().click()
  await phone.expectPage(COINS)
  await expect(phone.front.getByRole('button', { name: '立即付款：98元' })).toBeVisible()
  // `pay` matches the answer exactly because '购买' is also a part of '购买失败' and of '已购买但提示失败'.
  await pay(phone, '购买')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(balance(phone)).toHaveText('98')
  await phone.press('明细')
  await expect(phone.front.getByRole('article')).toHaveText(/充值学币.*\+98\.00/)
  await buy(phone)
  await expect(phone.front.getByText('可用余额:98.00')).toBeVisible()

  // The other money is read from the server, over a session of the test's own: `nowMoney` is still
  // '500.00' after 98 coins have come in.
  const { access_token: token } = await phone.beginSession({ grant_type: 'password', userName: account, password: PASSWORD, tokenType: '6' })
  const member = await page.request.get('/api-shop/front/user', { headers: { Authorization: `Bearer ${token}`, 'Admin-Token': token } })
  expect((await member.json()).data.nowMoney).toBe('500.00')
})

test('who is tried from the school’s desk signs in on this very phone, and leaves no edition behind', async ({ page, phone }) => {
  await phone.store({ phone: { model: 'iPhone' }, startFlag: true, protrolFlag: true })
  await page.goto(`/demo/people/${(await phone.personLike('buyer')).account}`)
  await phone.untilSignedIn()
  await phone.open(COINS)
  await expect(balance(phone)).toHaveText('0')

  await page.goto(`/demo/people/${(await phone.personLike('trainee')).account}`)
  // The second person arrives while the buyer is still signed in, so there is a question to answer
  // here that the first visit didn't bring.
  await phone.answer('切换')
  const learning = page.getByRole('button', { name: '学习', exact: true })
  await learning.click()
  // Seen first on purpose: `toBeHidden` would also pass for a button that had never been there.
  await expect(phone.front.getByRole('button', { name: '我的考试' })).toBeVisible()
  await phone.openDesk()
  await page.getByRole('link', { name: '远航职业培训学校', exact: true }).click()
  await learning.click()
  await phone.expectPage('/views/study/study')
  await expect(phone.front.getByRole('button', { name: '我的考试' })).toBeHidden()
})

test('a receipt whose answer is lost waits on the phone, and brings its coins once', async ({ page, phone }) => {
  await signInOnIphone(phone)
  const receipts: string[] = []
  await page.route('**/appleReceipt', async (route) => {
    receipts.push(route.request().postData() ?? '')
    // The request does reach the server and only its answer is dropped. The catches keep a request
    // that breaks off midway from failing the test by itself.
    await route.fetch().catch(() => null)
    await route.abort().catch(() => null)
  })
  await pay(phone, '购买')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(phone.front.getByText('学币正在到账')).toBeVisible()
  await expect.poll(() => receipts.length).toBeGreaterThan(0)
  await phone.open('/packages/me/pages/cancel/cancel')
  await phone.press('已清楚风险，确定继续')
  await phone.answer('是')
  await expect(page.getByText('学币正在到账，暂时不能注销')).toBeVisible()
  await page.unroute('**/appleReceipt')
  // Set up before the app opens again, since the waiting receipt may be sent at once.
  const again = page.waitForResponse('**/appleReceipt')
  await phone.open()
  expect((await again).request().postData()).toBe(receipts[0])
  await phone.open(COINS)
  // The server has been sent this same receipt at least twice, so 30 rather than 60 shows that it
  // counted once.
  await expect(balance(phone)).toHaveText('30')
  await expect(phone.front.getByText('学币正在到账')).toBeHidden()
})

test('what the store has sold, and reported as failed, comes all the same, each with its own record', async ({ page, phone }) => {
  await signInOnIphone(phone)
  await pay(phone, '购买失败')
  await expect(page.getByText('支付失败')).toBeVisible()
  await pay(phone, '已购买但提示失败')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(balance(phone)).toHaveText('30')

  await payUnheard(phone)
  await expect(balance(phone)).toHaveText('30')
  await page.unroute(PURCHASES)
  // Going offline and back makes the browser report a connection again. That has to be enough for
  // the app to ask the store anew, without a tap or a reload.
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(balance(phone)).toHaveText('60')
  await payUnheard(phone)
  await page.unroute(PURCHASES)
  const sent = page.waitForRequest('**/appleReceipt')
  await phone.open(COINS)
  // The failed attempt used up a record too: it was the first, the purchases that led to 30 and 60
  // were the second and third, and this one is the fourth.
  expect((await sent).postDataJSON().appleRechargeId).toMatch(/-4$/)
  await expect(balance(phone)).toHaveText('90')
})

test('nobody pays again, or gives up their account, before the store has told what became of the last payment', async ({ page, phone }) => {
  await signInOnIphone(phone)
  await payUnheard(phone)
  const payButton = phone.front.getByRole('button', { name: '立即付款：' })
  // With the store still silent, the press may neither open the dialog nor pass over the earlier
  // payment.
  await payButton.click()
  await expect(page.getByText('暂时无法查询上次付款的结果')).toBeVisible()
  await page.unroute(PURCHASES)
  await payButton.click()
  // Now the store has told of the earlier purchase, so the app asks before it takes a second one.
  // Declining leaves 30, from that first payment alone.
  await phone.answer('取消', '确定要再充值一笔吗？')
  await expect(balance(phone)).toHaveText('30')
  await expect(store(phone)).toBeHidden()

  await payUnheard(phone)
  await phone.open('/packages/me/pages/cancel/cancel')
  const cancel = async (): Promise<void> => {
    await phone.press('已清楚风险，确定继续')
    await phone.answer('是')
  }
  await cancel()
  await expect(page.getByText('暂时无法查询上次付款的结果')).toBeVisible()
  await page.unroute(PURCHASES)
  // The same steps end differently once the store can be asked: the payment turns out to be made,
  // and its coins on their way now hold the account.
  await cancel()
  await expect(page.getByText('学币正在到账，暂时不能注销')).toBeVisible()

  await phone.open(COINS)
  await payUnheard(phone)
  await page.unroute(PURCHASES)
  const sent = page.waitForResponse('**/appleReceipt')
  await phone.open(ME)
  await sent
  await buy(phone)
  // Three payments of 30 have gone through, the last of them settled from a page other than the
  // coins page.
  await expect(phone.front.getByText('可用余额:90.00')).toBeVisible()
})

test('a school that refuses a receipt is quoted, and asked again', async ({ page, phone }) => {
  await signInOnIphone(phone)
  // `fulfill` answers with HTTP status 200 here, so the refusal is told only by the `code` in the
  // body.
  await page.route('**/appleReceipt', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await pay(phone, '购买')
  await expect(phone.front.getByText('已付款，学币尚未到账（系统繁忙')).toBeVisible()
  await page.unroute('**/appleReceipt')
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(balance(phone)).toHaveText('30')
})

test('without a record of its own no payment begins, nor for who has left the page', async ({ page, phone }) => {
  await signInOnIphone(phone)
  await page.route('**/appleRecharge', (route) => route.fulfill({ json: { code: 500, msg: '暂时不能充值' } }))
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  await expect(page.getByText('暂时不能充值')).toBeVisible()
  await expect(store(phone)).toBeHidden()

  await page.unroute('**/appleRecharge')
  // Enters by way of this page so that going back later has a page of the app to return to.
  await phone.open(ME)
  await phone.press('我的学币')
  // The handler only hands over its `Route`, so the request hangs until the test continues it,
  // after the page has been left.
  const record = new Promise<Route>((hold) => void page.route('**/appleRecharge', hold))
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  const held = await record
  await page.goBack()
  await phone.expectPage(ME)
  const offered = page.waitForResponse('**/app-store/products?*')
  await held.continue()
  await offered
  // That nothing appears can't be waited for, and `toBeHidden` passes at once. The pause gives a
  // late dialog time to show itself.
  await page.waitForTimeout(500)
  await expect(store(phone)).toBeHidden()

  // Nor where the phone has no room for the record.
  await page.unroute('**/appleRecharge')
  await phone.press('我的学币')
  await phone.fillStore()
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  await expect(page.getByText('手机存储空间不足')).toBeVisible()
  await expect(store(phone)).toBeHidden()
})

test('while a version is under review a guest may try it, and stays where they are', async ({ page, phone }) => {
  await phone.store({ phone: { model: 'iPhone', versionCode: 120 } })
  await phone.open(COINS)
  const question = page.getByRole('dialog', { name: '提示' })
  const button = phone.front.getByRole('button', { name: '立即付款：30元' })
  await button.click()
  await expect(question).toContainText('以游客身份试用')
  // Back closes just the question; the coins page beneath it has to stay.
  await page.goBack()
  await expect(question).toBeHidden()
  await phone.expectPage(COINS)
  await button.click()
  await page.getByRole('button', { name: '账号登录' }).click()
  await phone.expectPage(LOGIN)
  await page.goBack()
  await phone.expectPage(COINS)
  await button.click()
  await page.getByRole('button', { name: '游客试用' }).click()
  await expect(page.getByText('游客登录成功！')).toBeVisible()
  await phone.expectPage(COINS)
  await pay(phone, '购买')
  await expect(balance(phone)).toHaveText('30')

  await phone.open('/packages/me/pages/setting/setting')
  await phone.press('退出登录')
  // Signing out is declined, so the guest and their 30 coins must still be there.
  await phone.answer('取消', '您正以游客身份试用')
  await phone.open(COINS)
  await expect(balance(phone)).toHaveText('30')
})

test('a trial that was left while it began signs nobody in', async ({ page, phone }) => {
  await phone.store({ phone: { model: 'iPhone', versionCode: 120 } })
  await phone.open(ME)
  await phone.press('我的学币')
  const login = new Promise<Route>((hold) => void page.route('**/auth/oauth/token?*', hold))
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  await page.getByRole('button', { name: '游客试用' }).click()
  const held = await login
  await page.goBack()
  await phone.expectPage(ME)
  // Listens before the held login goes on, so that the token is looked for only after its answer
  // has arrived.
  const answered = page.waitForResponse('**/auth/oauth/token?*')
  await held.continue()
  await answered
  await page.waitForTimeout(300)
  expect(await phone.stored('token')).toBeFalsy()
})

test('any other guest signs in first', async ({ phone }) => {
  await phone.store({ phone: { model: 'iPhone' } })
  // The same tap as in the trial tests, but without the stored version 120: no question comes, and
  // the login page opens directly.
  await phone.open(COINS)
  await phone.front.getByRole('button', { name: '立即付款：' }).click()
  await phone.expectPage(LOGIN)
})
