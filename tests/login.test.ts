/*
 * Plays the ways into an account, by password, by SMS code and by binding a phone, along with
 * password reset and sessions that end, and checks which page follows and what the app has stored.
 * Tests take a member from personLike, signUp or signInAs, fill the fields through the small
 * helpers, then press a button. Lost, late or refused answers are staged with routes, which must
 * stand before the press that sends the call. A code has to be sent to a number before receiveCode
 * can read it. Where a message could be left over from an earlier step, the test first waits for
 * it to go or for the new response.
 */
import type { Page, Route } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { MAY_BE_SPENT } from '../src/utils/account-rules'
import { expect, late, newNumber, test, type Phone } from './phone'

/**
 * Written as phone.open and phone.expectPage take them. A bare page.goto needs '/mobile' in front.
 */
const LOGIN = '/packages/shop/pages/users/login/index'
const BINDING = '/packages/shop/pages/users/app_login/index'
const PROFILE = '/packages/shop/pages/users/user_info/index'
const HOME = '/views/homes/home/home'

/**
 * A part of the placeholder is enough, since getByPlaceholder matches substrings. fill replaces
 * what the field holds, so an empty text clears it.
 */
const fill = (phone: Phone, field: string, text: string) => phone.front.getByPlaceholder(field).fill(text)
/**
 * check() leaves a ticked box as it is, so a second call does no harm.
 */
const agree = (phone: Phone) => phone.front.getByLabel('我已阅读并同意').check()

async function fillPassword(phone: Phone, account: string, password = PASSWORD): Promise<void> {
  await fill(phone, '请输入账号/手机号', account)
  await fill(phone, '请输入密码', password)
  await agree(phone)
}

/** From now on the service knows this phone's session no longer, nor renews it. */
async function endSession(page: Page): Promise<void> {
  // The refusal travels in the body of an answer with HTTP status 200, so the app has to go by
  // `code`.
  await page.route('**/api-shop/front/**', (route) => route.fulfill({ json: { code: 410000, msg: '请登录' } }))
  // Logins use this address as well. While the route stands, a test can reach the login page but
  // not sign in.
  await page.route('**/auth/oauth/token*', (route) => route.fulfill({ json: { code: 500, msg: '会话已失效' } }))
}

/** The logins that reach the service. */
function countLogins(phone: Phone): () => number {
  let logins = 0
  // Counts from this call on, so it has to come before the press. Whatever goes to the token
  // address counts, a renewal too.
  phone.page.on('request', (request) => (logins += request.url().includes('/auth/oauth/token') ? 1 : 0))
  return () => logins
}

test('from a guarded link and back to the same live page, signed in once by a double tap', async ({ phone }) => {
  const learner = await phone.personLike('learner')
  await phone.open()
  await phone.openSample()
  // Text that was never saved: finding it after the login shows that the page stayed alive and
  // wasn't loaded anew.
  await phone.front.getByLabel('写点什么').fill('还在')
  await phone.press('登录后可看')
  await phone.expectPage(LOGIN)
  // The agreement isn't ticked yet, so this press brings only the reminder.
  await phone.press('立即登录')
  await expect(phone.page.getByText('请先同意用户隐私协议')).toBeVisible()

  const logins = countLogins(phone)
  await fillPassword(phone, learner.account)
  // Two clicks in quick succession; the count below must still be one.
  await phone.front.getByRole('button', { name: '立即登录' }).dblclick()
  await phone.expectPage('/sample/sample')
  await expect(phone.front.getByLabel('写点什么')).toHaveValue('还在')
  expect(logins()).toBe(1)
  expect(await phone.stored('userInfo')).toMatchObject({ nickname: learner.nickname })
  // The first press led back to the sample page only. Now signed in, the learner gets through the
  // same link to its target.
  await phone.press('登录后可看')
  await phone.expectPage('/packages/me/pages/message/message')
})

test('a login page on its own leads home; the enter key signs in', async ({ phone }) => {
  const { account } = await phone.personLike('learner')
  // Opened directly, the login page has no page of the app beneath it to return to, hence the home
  // page afterwards.
  await phone.open(LOGIN)
  await fillPassword(phone, account)
  await phone.front.getByPlaceholder('请输入密码').press('Enter')
  await phone.expectPage(HOME)
})

test('signed in while the agreement was being read: nothing is left of the login page', async ({ page, phone }) => {
  const learner = await phone.personLike('learner')
  await phone.open()
  await phone.openSample()
  await phone.press('登录后可看')
  await fillPassword(phone, learner.account)
  let answer = (): void => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  // The login is sent but goes on to the service only when answer() is called, which leaves time
  // to open the agreement.
  await page.route('**/auth/oauth/token*', (route) => held.then(() => route.fallback()))
  await phone.press('立即登录')
  await phone.press('“用户协议”')
  await phone.expectPage('/packages/me/pages/protrol/protrol')
  answer()
  // The stored member shows that the login is through. Only then does it count that the agreement
  // is still in front.
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ nickname: learner.nickname })
  await phone.expectPage('/packages/me/pages/protrol/protrol')
  // One step back must pass over the login page and land where the learner came from.
  await page.goBack()
  await phone.expectPage('/sample/sample')
})

test('a wrong password: the reason stays until the next try, and the field is empty', async ({ phone }) => {
  const { account } = await phone.personLike('learner')
  await phone.open(LOGIN)
  await fillPassword(phone, account, 'Falsch123')
  await phone.press('立即登录')
  const reason = phone.front.getByText('失败原因:账号或密码错误')
  await expect(reason).toBeVisible()
  await expect(phone.front.getByPlaceholder('请输入密码')).toHaveValue('')
  // Focus alone, with nothing typed, counts as the start of the next try and clears the reason.
  await phone.front.getByPlaceholder('请输入密码').focus()
  await expect(reason).toBeHidden()
})

test('without an answer the learner is told and can try again', async ({ page, phone }) => {
  const { account } = await phone.personLike('learner')
  await phone.open(LOGIN)
  await fillPassword(phone, account)
  const message = page.getByText('网络异常请重试！')
  // Two ways to get no proper answer: a connection that breaks off, and a gateway error whose body
  // lacks the service's `code`. Both must lead to the same message.
  for (const lose of [(route: Route) => route.abort(), (route: Route) => route.fulfill({ status: 502, json: { error: 'Bad Gateway' } })]) {
    await phone.once('**/auth/oauth/token*', lose)
    await phone.press('立即登录')
    await expect(message).toBeVisible()
    // Without this wait the second round could take the first round's message for its own.
    await expect(message).toBeHidden()
  }
  // Nothing is filled in again: unlike after a wrong password, the fields must have kept their
  // text.
  await phone.press('立即登录')
  await phone.expectPage(HOME)
})

test('an account of two branches signs in at the chosen one, and the app follows', async ({ page, phone }) => {
  const { account } = await phone.personLike('branches')
  await phone.open('/?orgDeptId=900')
  // This address no longer names the school; 900 came with the one before.
  await page.goto('/mobile' + LOGIN)
  await fillPassword(phone, account)
  await phone.front.getByLabel('请选择分校').waitFor()
  await phone.press('立即登录')
  await expect(page.getByRole('status').getByText('请选择分校')).toBeVisible()
  await phone.front.getByLabel('请选择分校').selectOption('远航职业培训学校江北分校')
  // Waiting starts before the press, or the request could be gone before anyone listens.
  const request = page.waitForRequest('**/auth/oauth/token*')
  await phone.press('立即登录')
  // Playwright gives header names in lower case. The value is text here, while the store holds the
  // number 902.
  expect((await request).headers().orgid).toBe('902')
  await phone.expectPage(HOME)
  await expect.poll(() => phone.stored('orgDeptId')).toBe(902)
})

test('who types in their account before the link’s school has come can choose their branch there', async ({ page, phone }) => {
  const { account } = await phone.personLike('branches')
  // Holds the school's record back, so that the account is typed before it is there. The branch
  // field must appear all the same.
  await page.route('**/org/getOrgInfo?*', late(2500))
  await phone.open(`${LOGIN}?orgDeptId=900`)
  await fillPassword(phone, account)
  await phone.front.getByLabel('请选择分校').selectOption('远航职业培训学校江北分校')
  await phone.press('立即登录')
  await phone.expectPage(HOME)
})

test('who has followed a link to another school returns from the login page to their own, and to their courses', async ({ phone }) => {
  // The account is kept because the same member signs in again at the end, after the detour to
  // school 900.
  const { account } = await phone.signInAs('owner')
  await phone.open('/?orgDeptId=900')
  await phone.answer('切换', '可从登录页返回')
  await phone.press('学习')
  await phone.press('立即登录')
  await phone.press('返回该网校')
  await expect(phone.front.getByAltText('Kestrom教育')).toBeVisible()
  await phone.logIn(account)
  await expect(phone.front.locator('.my-course-card').first()).toBeVisible()
  // Back to the owner's own school: the 900 from the link must not stay locked in.
  expect(await phone.stored('lockOrgId')).toBe(1184)
})

/** As the browser does for who has signed in here before: nobody touches the field. */
const fillUntouched = (phone: Phone, field: string, text: string) =>
  phone.front.getByPlaceholder(field).evaluate((input: HTMLInputElement, value) => {
    input.value = value
    // Assigning `value` fires no event, so the app learns of the text from this one. No focus, key
    // press or blur comes with it, which sets this apart from typing.
    input.dispatchEvent(new Event('input', { bubbles: true }))
  }, text)

async function chooseBranch(phone: Phone): Promise<void> {
  // The notice comes from a login tried without a branch, so press the login button before calling
  // this, and once more afterwards.
  await expect(phone.page.getByRole('status').getByText('请选择分校')).toBeVisible()
  await phone.front.getByLabel('请选择分校').selectOption('远航职业培训学校江北分校')
}

test('a password that the browser has filled in: the branch is asked for all the same', async ({ phone }) => {
  const { account } = await phone.personLike('branches')
  // Puts the app at school 900 before it starts, without a link that names it.
  await phone.store({ orgDeptId: 900, lockOrgId: 900 })
  await phone.open(LOGIN)
  await fillUntouched(phone, '请输入账号/手机号', account)
  await fillUntouched(phone, '请输入密码', PASSWORD)
  await agree(phone)
  await phone.press('立即登录')
  await chooseBranch(phone)
  await phone.press('立即登录')
  await phone.expectPage(HOME)
})

// Each row holds the name for the title, the address, the button that sends the code and the
// button that signs in.
for (const [place, address, ask, enter] of [
  ['the login page, after a look at the forgotten password', LOGIN, '发送验证码', '登录或注册'],
  ['the page that binds a phone', BINDING, '获取验证码', '立即登录'],
] as const) test(`${place}: a code still works once its owner has chosen their branch, and the app follows there`, async ({ page, phone }) => {
  const { phone: number } = await phone.personLike('branches')
  await phone.store({ orgDeptId: 900, lockOrgId: 900 })
  await phone.open(address)
  if (address === BINDING) await fillUntouched(phone, '输入手机号码', number)
  else {
    await fill(phone, '请输入账号/手机号', number)
    // The number isn't typed again after this detour, so it must still be there when the code is
    // asked for.
    await phone.press('忘记密码?')
    await phone.press('返回')
  }
  await phone.press(ask)
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  // The page that binds a phone is used without ticking an agreement.
  if (address !== BINDING) await agree(phone)
  await phone.press(enter)
  await chooseBranch(phone)
  // The same code goes in a second time. The first press, which only asked for the branch, must
  // not have used it up.
  await phone.press(enter)
  await phone.expectPage(HOME)
  await expect.poll(() => phone.stored('orgDeptId')).toBe(902)
  // The member's record has to name the chosen branch too, not just the app's own setting.
  expect(await phone.stored('userInfo')).toMatchObject({ phone: number, orgDeptId: 902 })
})

for (const [address, ask, enter] of [[`${LOGIN}?type=1`, '发送验证码', '登录或注册'], [BINDING, '获取验证码', '立即登录']] as const) {
  test(`a login at ${address} whose answer is lost has spent its code: another one comes at once`, async ({ page, phone }) => {
    const number = newNumber()
    await phone.open(address)
    await fill(phone, '输入手机号码', number)
    if (address !== BINDING) await agree(phone)
    // The two pages sign in through different calls, so the one to lose depends on the address.
    await phone.loseAnswer(address === BINDING ? '**/binding/login' : '**/auth/oauth/token*')
    // Asks for a fresh code at each call. The second call therefore also shows that the button is
    // free again at once, with no minute to wait.
    const logIn = async (): Promise<void> => {
      await phone.press(ask)
      await expect(page.getByText('验证码发送成功')).toBeVisible()
      await fill(phone, '请输入验证码', await phone.receiveCode(number))
      await phone.press(enter)
    }
    await logIn()
    await expect(page.getByText(MAY_BE_SPENT)).toBeVisible()
    // It works, but whose login it is doesn't come: the next try goes on with it.
    await phone.once('**/api-shop/front/user', (route) => route.abort())
    await logIn()
    await expect(page.getByText('请求失败')).toBeVisible()
    // No new code here: the last one has done its work, and this press has only to fetch the
    // member's record.
    await phone.press(enter)
    await phone.expectPage(HOME)
    // While this polls, userInfo may not be stored yet, hence the `?.`.
    await expect.poll(async () => (await phone.stored('userInfo'))?.phone).toBe(number)
  })
}

test('too many devices: the notice leads to customer service', async ({ page, phone, context }) => {
  const { account } = await phone.personLike('phonesUsedUp')
  // The test reads the clipboard itself below, which the browser refuses without this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.open(LOGIN)
  await fillPassword(phone, account)
  await phone.press('立即登录')
  await phone.front.getByText('你的账号移动登陆设备已达到上限').click()
  await expect(phone.front.getByRole('heading', { name: '咨询客服' })).toBeVisible()
  await phone.front.getByRole('button', { name: '复制' }).click()
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('kestrom-zhushou')
  // More than one button in front can bear this name; the notice's own is the last.
  await phone.front.getByRole('button', { name: '关闭' }).last().click()
  await expect(phone.front.getByRole('heading', { name: '咨询客服' })).toBeHidden()
})

test('a new number signs up by SMS; while it counts down no second code is sent', async ({ page, phone }) => {
  const number = newNumber()
  await phone.open(LOGIN)
  await phone.press('使用手机号快捷登录/注册')
  // It has the eleven digits of a phone number, so length alone can't be what gets it refused.
  await fill(phone, '输入手机号码', '12345678901')
  await phone.press('发送验证码')
  await expect(page.getByText('请输入正确的手机号码')).toBeVisible()
  // Pasted from the phone's own list of people.
  await fill(phone, '输入手机号码', '')
  // insertText puts the whole text into the focused field in one go, as pasting does, with no key
  // presses. From "+86 139 0000-0000" the field must keep 13900000000.
  await page.keyboard.insertText(`+86 ${number.slice(0, 3)} ${number.slice(3, 7)}-${number.slice(7)}`)
  await expect(phone.front.getByPlaceholder('输入手机号码')).toHaveValue(number)
  await phone.press('发送验证码')
  // The name runs from 59s down to 50s, so this presses the button while it is counting.
  await phone.front.getByRole('button', { name: /^5\ds$/ }).click()
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  // Looks at what was really sent: the press during the countdown must not have added a second
  // message.
  expect(await (await page.request.get('/demo/outbox', { params: { phone: number } })).json()).toHaveLength(1)

  // With the blank before it in the SMS.
  await fill(phone, '请输入验证码', '')
  await page.keyboard.insertText(` ${await phone.receiveCode(number)}`)
  await agree(phone)
  await phone.press('登录或注册')
  await phone.expectPage(HOME)
  expect(await phone.stored('userInfo')).toMatchObject({ phone: number })
})

test('the code control is free again after a refusal at once, else after a minute, even if the app slept', async ({ page, phone }) => {
  // Has to come before the app opens, so that its timers run on the clock that the test moves.
  await page.clock.install()
  await phone.open(`${LOGIN}?type=1`)
  // Refuses the first call only; the second press gets through and starts the countdown.
  await phone.once('**/sendCode*', (route) => route.fulfill({ json: { code: 500, msg: '发送太频繁' } }))
  await fill(phone, '输入手机号码', newNumber())
  await phone.press('发送验证码')
  await expect(page.getByText('发送太频繁')).toBeVisible()
  await phone.press('发送验证码')
  await expect(phone.front.getByRole('button', { name: /^5\ds$/ })).toBeVisible()
  // The clock jumps, and a timer due many times over fires at most once, as after a sleep. A
  // countdown that took off one second per tick would still show about 58s.
  await page.clock.fastForward(60_000)
  await expect(phone.front.getByRole('button', { name: '发送验证码' })).toBeVisible()
})

test('a code that went to a mistyped number is refused, and the right one gets its own at once', async ({ page, phone }) => {
  const number = newNumber()
  await phone.open(`${LOGIN}?type=1`)
  await agree(phone)
  // This number gets the code; the one typed in afterwards has none yet.
  await fill(phone, '输入手机号码', newNumber())
  await phone.press('发送验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '输入手机号码', number)
  await fill(phone, '请输入验证码', '123456')
  await phone.press('登录或注册')
  await expect(phone.front.getByText('验证码已失效，请重新获取')).toBeVisible()
  // What was said of the first code may still stand there.
  const sent = page.waitForResponse('**/sendCode*')
  // The first number's minute is still running, yet the button must send at once for the corrected
  // one.
  await phone.press('发送验证码')
  await sent
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  await phone.press('登录或注册')
  await phone.expectPage(HOME)
})

test('a forgotten password: the new one signs in, the old one no longer', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  // Gives the new member a known password through the service itself, so that the end of the test
  // can show that it no longer works.
  await page.request.post('/api-pro/common/sendCode', { data: { phone: number } })
  const old = { phone: number, code: await phone.receiveCode(number), pwd: 'Vorher123', orgId: 1184 }
  expect((await (await page.request.post('/api-pro/school/member/resetPwd', { data: old })).json()).code).toBe(200)

  await phone.open(LOGIN)
  await phone.press('忘记密码?')
  await fill(phone, '请输入手机号', number)
  // This step sends the code by itself: it is read below without a press on the send button.
  await phone.press('下一步')
  await expect(phone.front.getByRole('heading', { name: '设置新密码' })).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  // Each message differs from the one before, so an older one still on show can't pass for the
  // answer.
  const submit = async (password: string, answer: string): Promise<void> => {
    await fill(phone, '请设置新的密码', password)
    await phone.press('提交')
    await expect(page.getByText(answer)).toBeVisible()
  }
  await fill(phone, '请输入验证码', '')
  await submit('Nachher123', '请输入验证码')
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  // Seven characters and no digit, so it breaks the first rule. The next has ten characters with
  // digits, but no capital letter.
  await submit('Nachher', '密码规则为8-20位字母加数字')
  await submit('nachher123', '输入密码必须包含大小写和数字')
  await phone.loseAnswer('**/member/resetPwd')
  // The blanks around the password must be dropped: the login at the end uses it without them.
  // With its answer lost, the change may or may not have happened, and the message has to say so.
  await submit(' Nachher123 ', '新密码可能已生效')
  // The code may be spent along with the lost answer, so a new one must be to be had right away.
  await phone.press('发送验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  await submit(' Nachher123 ', '重置密码成功')

  await fillPassword(phone, number, old.pwd)
  await phone.press('立即登录')
  await expect(phone.front.getByText('失败原因:账号或密码错误')).toBeVisible()
  await fill(phone, '请输入密码', 'Nachher123')
  await phone.press('立即登录')
  await phone.expectPage(HOME)
})

test('several refused calls open one login page; who closes it can ask for it again', async ({ page, phone }) => {
  await phone.signUp()
  await endSession(page)
  await phone.open('/packages/shop/pages/users/user_pwd_edit/index')
  await phone.expectPage(LOGIN)
  // Searches the whole app, not just the front page, because a second login page would lie hidden
  // beneath the first.
  await expect(page.locator(`[data-page="${LOGIN}"]`)).toHaveCount(1)
  await phone.press('关闭')
  await phone.expectPage('/packages/shop/pages/users/user_pwd_edit/index')
  // The page that was refused stays open after the login page is closed, and offers the way back
  // to it.
  await phone.press('去登录')
  await phone.expectPage(LOGIN)
})

test('signed in again after the service ended the session: the page that asked loads, typed text stays', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  await phone.open(PROFILE)
  await phone.front.getByLabel('昵称').fill('还没保存')
  const token = await phone.stored('token')
  // Ended at the service only: the app still holds its token and learns of the end from the next
  // refused call. Unlike with endSession, a new login works.
  await page.request.delete('/auth/token/logout', { headers: { Authorization: `Bearer ${token}` } })
  await phone.front.getByText('点击修改密码').click()
  await phone.expectPage(LOGIN)
  await phone.press('使用手机号快捷登录/注册')
  await fill(phone, '输入手机号码', number)
  await phone.press('发送验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  await agree(phone)
  await phone.press('登录或注册')
  // The page whose call was refused must load by itself after the login.
  await expect(phone.front.getByText(`当前手机号：${number.slice(0, 3)}`)).toBeVisible()
  // The profile lay beneath all the while. As the same member is back, the unsaved text must still
  // be there.
  await page.goBack()
  await expect(phone.front.getByLabel('昵称')).toHaveValue('还没保存')
})

test('a login page that couldn’t be fetched can be asked for again', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(PROFILE)
  // The profile has to be loaded before the session ends, or its own calls would already be
  // refused.
  await expect(phone.front.getByText('点击修改密码')).toBeVisible()
  await endSession(page)
  // Stays in place for the rest of the test, so what counts below is that the app turns to the
  // login page a second time.
  await page.route('**/assets/login*', (route) => route.abort())
  await phone.front.getByText('点击修改密码').click()
  await phone.expectPage(LOGIN)
  await phone.press('返回')
  await phone.press('去登录')
  await phone.expectPage(LOGIN)
})

for (const isLost of [false, true]) test(`a member without a phone binds one${isLost ? ', though no answer comes,' : ''} and is back on the profile`, async ({ page, phone }) => {
  const number = newNumber()
  if (isLost) {
    await page.route('**/binding/first', async (route) => {
      // The service does receive the request and binds the number; only its answer is dropped.
      // Aborting at once would test a binding that never took place.
      await route.fetch()
      await route.abort()
    })
  }
  await phone.signInAs('phoneless')
  await phone.open(PROFILE)
  await phone.front.getByText('点击绑定手机号').click()
  await phone.expectPage(BINDING)
  await fill(phone, '输入手机号码', number)
  await phone.press('获取验证码')
  await expect(phone.front.getByRole('button', { name: /^5\ds$/ })).toBeDisabled()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  await phone.press('立即绑定')
  await phone.expectPage(PROFILE)
  await expect(phone.front.getByText(number)).toBeVisible()
})

test('a login that lapses on the page that binds a phone: signed in again the member binds it, and no second account does', async ({ page, phone }) => {
  const number = newNumber()
  const { account, userId } = await phone.signInAs('phoneless')
  await phone.open(BINDING)
  await fill(phone, '输入手机号码', number)
  await phone.press('获取验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  // This is the phone's own method, not the function above, whose routes would keep the member
  // from signing in again.
  await phone.endSession()
  await phone.press('立即绑定')
  await phone.expectPage(LOGIN)
  // Closing the login page must not block the way to it: the next press has to open it again.
  await phone.press('关闭')
  await phone.press('立即绑定')
  await phone.logIn(account)
  await phone.expectPage(BINDING)
  // Neither number nor code is typed again, so both must have outlived the trip to the login page.
  await phone.press('立即绑定')
  // The same userId as before shows that the number went to this member and not to a new account.
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ userId, phone: number })
})

test('a login by phone replaces the former session as a whole and starts at the page that asked', async ({ page, phone }) => {
  const former = await phone.signUp()
  const number = newNumber()
  await page.clock.install()
  // Set before the page opens. The login has to lead there with the query intact, which the
  // heading checked below shows.
  await phone.store({ login_back_url: '/sample/sample?name=%E5%9B%9E%E6%9D%A5' })
  await phone.open(BINDING)
  await fill(phone, '输入手机号码', number)
  await phone.press('获取验证码')
  await expect(phone.front.getByRole('button', { name: /^5\ds$/ })).toBeVisible()
  await fill(phone, '请输入验证码', await phone.receiveCode(number))
  await phone.press('立即登录')
  await expect(phone.front.getByRole('heading', { name: '回来' })).toBeVisible()

  // By then the former session would have been renewed.
  await page.clock.fastForward('48:00:00')
  // Set up before the return to the app, which sets off the call.
  const checked = page.waitForResponse('**/auth/oauth/**')
  await phone.returnToApp()
  await checked
  // That nothing gets overwritten has no event to wait for, so the app gets a moment to store
  // whatever the answer brought.
  await page.waitForTimeout(300)
  const member = await phone.stored('userInfo')
  expect(member).toMatchObject({ phone: number })
  // Had anything of the former login survived, its renewal could have brought the first member
  // back.
  expect(member.userId).not.toBe(former.userId)
})

test('what one member has typed isn’t saved to the next', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(PROFILE)
  await phone.front.getByLabel('昵称').fill('还没保存')
  // Ends the session at the service, so that the next call leads to the login page while the
  // profile with its unsaved text lies beneath.
  await page.request.delete('/auth/token/logout', { headers: { Authorization: `Bearer ${await phone.stored('token')}` } })
  await phone.front.getByText('点击修改密码').click()
  await phone.expectPage(LOGIN)
  const other = await phone.personLike('learner')
  await fillPassword(phone, other.account)
  await phone.press('立即登录')
  await expect(phone.front.getByText('当前手机号：')).toBeVisible()
  await page.goBack()
  // The text belonged to the first member. For another one the field must show their own nickname,
  // or saving would rename them.
  await expect(phone.front.getByLabel('昵称')).toHaveValue(other.nickname)
})

test('an exam chosen while the member’s record is on its way stays', async ({ page, phone }) => {
  const learner = await phone.personLike('learner')
  await phone.open(LOGIN)
  await fillPassword(phone, learner.account)
  await phone.press('立即登录')
  const exams = phone.front.getByLabel('考试', { exact: true })
  await expect(exams.locator('[aria-current=true]')).toHaveText('初级会计')

  await phone.store({ refresh_token_expires_in: 1 })
  await page.route('**/api-shop/front/user', async (route) => {
    // Fetched at once but handed over a second later: the record still names the old exam when it
    // arrives after the new choice.
    const record = await route.fetch()
    await page.waitForTimeout(1000)
    await route.fulfill({ response: record })
  })
  // Waiting begins before the reload, which is what asks for the record.
  const record = page.waitForResponse('**/api-shop/front/user')
  await page.reload()
  // Takes an exam other than the current one, since choosing the same again would prove nothing.
  await exams.getByRole('button').filter({ hasNotText: '初级会计' }).first().click()
  const chosen = await exams.locator('[aria-current=true]').textContent()
  await record
  // Gives the app time to apply the late record; checked sooner, the choice would stand in any
  // case.
  await page.waitForTimeout(300)
  await expect(exams.locator('[aria-current=true]')).toHaveText(chosen!)
})

test('a member whose exams were on their way as the app ended finds them at the next start', async ({ phone }) => {
  const learner = await phone.personLike('learner')
  await phone.open(LOGIN)
  await fillPassword(phone, learner.account)
  // The route handler is the promise's own resolve: the promise settles once the list is asked
  // for, and the request itself never gets an answer.
  const asked = new Promise((hold) => void phone.once('**/member/major/list?*', hold))
  await phone.press('立即登录')
  await asked
  // Loads the app anew while that request hangs, so this start has to fetch the exams itself.
  await phone.open('/packages/course/views/majors/newMajors')
  await expect(phone.front.getByText('已选考试意向(')).toBeVisible()
})
