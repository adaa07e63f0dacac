/*
 * Runs the settings, account-deletion, version and download-list pages as a person would, with
 * `phone` driving the app and `page` the browser page around it. Tests first put the person or the
 * stored state in place, then press through the pages and check both what is shown and what the
 * phone still keeps. Where timing matters, a network call is caught by a route and held or
 * aborted, so that its answer comes after the app has moved on. Routes and event listeners are
 * therefore set up before the press that triggers them. A second `Phone` plays either another
 * device or another window, depending on whether it gets its own browser context.
 */
import type { Page, Route } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { expect, Phone, test } from './phone'
import { SHOP } from './shopping'

const ME = '/views/me/me'
const SETTINGS = '/packages/me/pages/setting/setting'
const CANCEL = '/packages/me/pages/cancel/cancel'
const LOGIN = `${SHOP}/users/login/index`

/**
 * Looks in the whole page, dialogs included, where `phone.front` would narrow the search. The
 * match must be exact because the names are as short as '是', which would otherwise match any
 * button whose name contains that character.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** What waits on the page of the school's people, beside those words. */
const onDesk = (page: Page, words: string) => page.locator('li').filter({ hasText: words })

test('a guest reads whom they deal with; who signs out is signed out though the service is silent', async ({ page, phone }) => {
  await phone.open(ME)
  await phone.press('设置')
  await expect(phone.front.getByRole('button', { name: '手机号' })).toContainText('请先登录')
  await expect(phone.front.getByRole('button', { name: '注销账号' })).toBeHidden()
  await phone.press('关于我们')
  await expect(phone.front.getByRole('heading', { name: '关于Kestrom教育' })).toBeVisible()
  await phone.press('用户协议')
  await expect(phone.front.frameLocator('iframe').getByText('欢迎您使用Kestrom教育的学习服务')).toBeVisible()

  const { phone: number } = await phone.signInAs('learner')
  await phone.open(SETTINGS)
  await expect(phone.front.getByRole('button', { name: '手机号' })).toContainText(number)
  // Set only after signing in, so that nothing but the sign-out call fails. Signing out must not
  // depend on the server's answer.
  await page.route('**/auth/token/logout', (route) => route.abort())
  await phone.press('退出登录')
  await phone.expectPage(ME)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  // The button above shows only what the page draws; this shows that the login itself is gone from
  // storage.
  expect(await phone.stored('token')).toBeNull()
})

test('who signs out leaves neither their name nor their numbers on the phone', async ({ page, phone }) => {
  const { nickname, phone: number } = await phone.signInAs('signer')
  // Reads both storages anew at each call, so the same function serves before and after signing
  // out. Spreading turns each storage into a plain object, and one string of everything lets the
  // test search without knowing the keys.
  const kept = () => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))
  await phone.open('/packages/me/views/agreement/agreement')
  await phone.press('已签署')
  await phone.front.getByRole('button', { name: '查看协议' }).last().click()
  await expect(phone.front.getByText('430104199203041236')).toBeVisible()
  // The number has to be in storage at this point, or its absence after signing out would prove
  // nothing.
  expect(await kept()).toContain('430104199203041236')
  await phone.open(SETTINGS)
  await phone.press('退出登录')
  await phone.expectPage(ME)
  const left = await kept()
  // `left` was taken after the phone had arrived at its page, and one copy is searched for all
  // three values.
  for (const own of [nickname, number, '430104199203041236']) expect(left).not.toContain(own)
})

test('an account with all its phones in use takes another one once the school has released one', async ({ phone }) => {
  const { account } = await phone.personLike('phonesUsedUp')
  await phone.open(LOGIN)
  await phone.logIn(account)
  await expect(phone.front.getByText('你的账号移动登陆设备已达到上限')).toBeVisible()
  // The desk lists bindings by account and device, so the text names both, joined by a full-width
  // comma. Releasing this one makes room for the phone under test.
  await phone.answerAtDesk(`${account}，iPhone-iOS`, '解除绑定')
  // Only the password is typed again; the form has to have kept the account from the refused
  // attempt.
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.press('立即登录')
  await phone.untilSignedIn()
  await phone.open(SETTINGS)
  await phone.press('登录设备管理')
  // Three were in use, the desk released one, which left two, and this login took the free place:
  // 3/3 again.
  await expect(phone.front.getByText('最多限制移动设备3/3')).toBeVisible()
  await expect(phone.front.getByRole('article').filter({ hasText: '(当前)' })).toHaveCount(1)
  // The school releases this one too.
  await phone.atDesk((desk) => onDesk(desk, `${account}，Android-Android`).first().getByRole('button', { name: '解除绑定' }).click())
  // The page is opened afresh after the release. The login ended with the binding, so asking for
  // the list of devices must lead to the login page.
  await phone.open(SETTINGS)
  await phone.press('登录设备管理')
  await phone.expectPage(LOGIN)
})

test('a deleted account is gone on every phone, though its answer was lost; its parcel is sent', async ({ page, phone, browser }) => {
  const person = await phone.personLike('daily')
  const login = { grant_type: 'password', userName: person.account, password: PASSWORD }
  await phone.signIn(login)
  // A new context has its own storage, so the two phones share the account but not the login. A
  // page in the same context would share both.
  const other = new Phone(await (await browser.newContext()).newPage())
  await other.signIn(login)
  await other.open(ME)
  await expect(other.front.getByRole('button', { name: '江禾' })).toBeVisible()

  await phone.open(SETTINGS)
  await phone.press('注销账号')
  await phone.press('已清楚风险，确定继续')
  // Refusing must close the dialog and leave the account alone; the same button is pressed again
  // below to go through with it.
  await press(page, '否')
  await expect(page.getByRole('dialog')).toBeHidden()
  await phone.expectPage(CANCEL)
  const asked: string[] = []
  // Resolves with the first deletion call while that call is still unanswered, so the test decides
  // when the phone loses it. The route is set before the press that sends the call.
  const lost = new Promise<Route>((hold) => {
    void page.route('**/front/user/cancel*', async (route) => {
      asked.push(route.request().url())
      // The request really goes to the server before anything is held back. By the time `lost`
      // resolves the server has dealt with the deletion, and only its answer is missing on the
      // phone.
      const response = await route.fetch()
      // The first answer is kept from the phone; a repeated call gets its real answer.
      if (asked.length === 1) hold(route)
      else await route.fulfill({ response })
    })
  })
  await phone.press('已清楚风险，确定继续')
  await press(page, '是')
  const held = await lost
  // The phone notices that the login has ended.
  await phone.returnToApp()
  await phone.expectPage(LOGIN)
  // Aborted only once the phone shows the login page, so the failure arrives when the app has
  // already noticed the ended login. It must still end as a finished deletion, on the page of a
  // guest.
  await held.abort()
  await phone.expectPage(ME)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  // One call whose answer was lost and one repeat that was answered. More would mean that the app
  // keeps asking, fewer that it never made sure.
  expect(asked).toHaveLength(2)

  // The other phone has not been told anything; its next request must find the login ended.
  await other.press('我的订单')
  await other.expectPage(LOGIN)
  await phone.press('我的订单')
  // The old password no longer opens the account, but the same phone number can register again
  // below.
  await phone.logIn(person.account)
  await expect(page.getByText('账号或密码错误').first()).toBeVisible()
  await phone.press('使用手机号快捷登录/注册')
  await phone.front.getByPlaceholder('输入手机号码').fill(person.phone)
  await phone.press('发送验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await phone.front.getByPlaceholder('请输入验证码').fill(await phone.receiveCode(person.phone))
  await phone.front.getByRole('checkbox').check()
  await phone.press('登录或注册')
  await phone.expectPage(ME)
  await phone.open('/packages/me/views/myCourse/myCourse')
  // No courses under the same number: the new account has inherited nothing from the deleted one.
  await expect(phone.front.getByText('暂无课程')).toBeVisible()
  await phone.openDesk()
  // The order outlives its buyer: the desk still offers to send the parcel, under the name for
  // deleted users.
  await expect(onDesk(page, '已注销用户').getByRole('button', { name: '快递发货' }).first()).toBeVisible()
})

test('what is left in an account keeps nobody, and is named before it is lost', async ({ page, phone }) => {
  await phone.signInAs('shopper')
  await phone.open(CANCEL)
  await phone.press('已清楚风险，确定继续')
  // The amounts are matched by shape, two decimals for money and whole points, so the test does
  // not depend on what this person owns.
  await expect(page.getByRole('dialog')).toContainText(/您的余额¥\d+\.\d\d、佣金¥\d+\.\d\d、积分\d+、未收到的商品、课程和学习记录将无法找回/)
  await phone.signInAs('buyer')
  // Stored before the page opens, so that it starts as this model. The warning then speaks of the
  // balance on other devices and names no amount, unlike the one above.
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.open(CANCEL)
  await phone.press('已清楚风险，确定继续')
  await expect(page.getByRole('dialog')).toContainText('您的其他设备上的余额、积分1200、课程和学习记录')
  await press(page, '是')
  await phone.expectPage(ME)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
})

test('who signs in while a deletion hangs hears nothing of it', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(SETTINGS)
  await phone.press('注销账号')
  // The promise's own `resolve` is the route handler, so the call is caught and left without an
  // answer until the test aborts it.
  const call = new Promise<Route>((resolve) => void phone.once('**/front/user/cancel*', resolve))
  await phone.press('已清楚风险，确定继续')
  await press(page, '是')
  const held = await call
  // Leaves the deletion page while its call still hangs; signing out and the next login all happen
  // before the abort.
  await page.goBack()
  await phone.press('退出登录')
  await phone.expectPage(ME)
  await phone.front.getByRole('button', { name: '去登录' }).click()
  await phone.logIn((await phone.personLike('buyer')).account)
  await phone.expectPage(ME)
  await held.abort()
  // A count of zero would pass at once, before a late message had time to appear, so the test
  // waits first.
  await page.waitForTimeout(500)
  await expect(page.getByText('请求失败')).toHaveCount(0)
})

test('two windows: neither a deletion nor a sign-out ends the login of who has signed in meanwhile; a login that can be renewed is', async ({ page, phone }) => {
  // Two different people of the same kind, so that a login can be told from the other by its
  // account.
  const [first, second] = [await phone.personLike('learner'), await phone.personLike('learner')]
  const sessionOf = (account: string) => phone.beginSession({ grant_type: 'password', userName: account, password: PASSWORD })
  await phone.signIn({ grant_type: 'password', userName: first.account, password: PASSWORD })
  await phone.open(CANCEL)
  await phone.press('已清楚风险，确定继续')
  // Any later call would notice the other one before a press does.
  await phone.untilQuiet()
  // Same context, so both windows share storage: a login here replaces the one that the first
  // window was opened with. The devices in the deletion test above needed separate contexts
  // instead.
  const window = new Phone(await page.context().newPage())
  await window.signIn({ grant_type: 'password', userName: second.account, password: PASSWORD })
  await window.open(ME)
  // Listening starts before the press, since the reload could be over before a later listener was
  // in place.
  let restarted = page.waitForEvent('load')
  await press(page, '是')
  await restarted
  // Both accounts must still accept their password, so the press deleted neither the one who
  // opened the page nor the one who signed in since.
  for (const { account } of [first, second]) await sessionOf(account)

  // The same for who signs out.
  await phone.open(SETTINGS)
  await phone.untilQuiet()
  // The roles are swapped: the settings page was opened under the second person's login, and now
  // the first one signs in elsewhere.
  await window.signIn({ grant_type: 'password', userName: first.account, password: PASSWORD })
  await window.open(ME)
  restarted = page.waitForEvent('load')
  await phone.press('退出登录')
  await restarted
  // The newer login has survived the sign-out that was pressed in the older window.
  expect(await phone.stored('token')).toBeTruthy()

  await phone.open(CANCEL)
  // The inner quotes make the value a JSON string, as the stored values are JSON. Only this token
  // is spoilt and `refresh_token` stays, so the login can be renewed and the deletion must go
  // through.
  await page.evaluate(() => localStorage.setItem('token', '"lapsed"'))
  await phone.press('已清楚风险，确定继续')
  await press(page, '是')
  await phone.expectPage(ME)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
})

test('a look for a new version tells whether there is one, or that nobody answers', async ({ page, phone }) => {
  // An older version than the 1.1.0 on offer, stored before the page opens so that there is
  // something to find.
  await phone.store({ phone: { version: '1.0.9', versionCode: 109 } })
  await phone.open(SETTINGS)
  const row = phone.front.getByRole('button', { name: '版本更新' })
  const offer = page.getByRole('dialog', { name: '发现新版本' })
  // Only the first check fails; the later presses of the row reach the server.
  await phone.once('**/checkUpdate?*', (route) => route.abort())
  await row.click()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await row.click()
  await offer.getByRole('button', { name: '关闭' }).click()
  await expect(offer).toBeHidden()
  // Closing the offer does not make the phone forget it: the row keeps its mark, and another press
  // brings the offer back.
  await expect(row.getByRole('img', { name: '有新版本' })).toBeVisible()
  await row.click()
  const restarted = page.waitForEvent('load')
  await offer.getByRole('button', { name: '立即更新' }).click()
  await restarted
  await phone.open(SETTINGS)
  // After the restart the row shows the new version, and the same press now reports that there is
  // nothing newer.
  await expect(row).toContainText('1.1.0')
  await row.click()
  await expect(page.getByText('已是最新版本')).toBeVisible()
  await expect(row.getByRole('img', { name: '有新版本' })).toBeHidden()
})

test('the list of downloads is forgotten at once only where it is empty', async ({ page, phone }) => {
  const ABOUT = '/packages/me/pages/about/about'
  await phone.open(ABOUT)
  const row = phone.front.getByRole('button', { name: '当前版本' })
  await expect(row).toContainText('ali 1.0.0 & 1184 & 1184')
  await row.click()
  // With no downloads there is nothing to lose, so the reset comes without a question.
  await expect(page.getByText('重置', { exact: true })).toBeVisible()
  await phone.store({ downloadNotes: [{ name: '讲义.pdf', link: '/x', filePath: '/kept/x' }] })
  await phone.open(ABOUT)
  // The next start of a phone without such a file has forgotten it by itself.
  await page.evaluate(() => localStorage.setItem('downloadNotes', '[{"name":"讲义.pdf","link":"/x","filePath":"/kept/x"}]'))
  await row.click()
  await press(page, '取消')
  // Cancelling keeps the entry.
  expect(await phone.stored('downloadNotes')).toHaveLength(1)
  await row.click()
  await press(page, '确定')
  await expect(page.getByText('重置', { exact: true })).toBeVisible()
  // An empty list, not a missing key: `toEqual([])` would fail on null.
  expect(await phone.stored('downloadNotes')).toEqual([])
})
