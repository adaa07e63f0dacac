/*
 * Tests the web pages outside the app through which people register, bind an account to WeChat or
 * download the app, and how the school and the inviter are handed on from there. These pages speak
 * by alerts, so a test first calls alertsOn and then compares the collected messages, either the
 * whole list or what is new since the last look. receiveCode and register carry out the steps with
 * number and code. Lost answers are played by aborting requests, sometimes after the service has
 * already handled them.
 */
import type { Page, Route } from '@playwright/test'
import { PASSWORD, people } from '../demo/data/members'
import { expect, newNumber, Phone, test } from './phone'

const PAGES = '/mobile/hybrid/html'
/**
 * MicroMessenger in the user agent is the mark of WeChat's built-in browser.
 */
const WECHAT = 'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 Chrome/120.0 Mobile Safari/537.36 MicroMessenger/8.0'
const PROMOTED = '/packages/shop/pages/users/promoter-list/index'

/** What the page says by alerts, from now on. */
function alertsOn(page: Page): string[] {
  // The same array goes on filling after it has been returned, so callers poll it. Each dialog has
  // to be accepted, because an open alert stops the page's script and the next click would hang.
  const alerts: string[] = []
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
  return alerts
}

/**
 * Exact, since 登录 alone would also fit 账号密码登录 and 登录并绑定.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function receiveCode(phone: Phone, number: string): Promise<void> {
  const { page } = phone
  await page.getByLabel('请输入您的手机号码').fill(number)
  // Takes either wording of the button. Once the code is on its way the label turns into seconds,
  // such as 60s, and only then is the code fetched.
  await page.getByRole('button', { name: /^(发送|获取)验证码$/ }).click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await page.getByLabel('请输入验证码').fill(await phone.receiveCode(number))
}

async function register(phone: Phone, number: string): Promise<void> {
  await receiveCode(phone, number)
  await button(phone.page, '使用手机号快捷登录/注册').click()
}

const isRegistered = (page: Page) => expect(page.getByText('长按识别二维码进入小程序')).toBeVisible()

test('who follows an invitation registers, opens the app at that school and belongs to the inviter', async ({ browser, baseURL, page, phone }) => {
  const alerts = alertsOn(page)
  const number = newNumber()
  await phone.follow('远航职业培训学校注册邀请（叶知）')
  // One digit too few, then one too many. Each is tried with two buttons, which makes the four
  // equal alerts below.
  for (const wrong of [number.slice(1), `${number}0`]) {
    await page.getByLabel('请输入您的手机号码').fill(wrong)
    await button(page, '发送验证码').click()
    await button(page, '使用手机号快捷登录/注册').click()
  }
  expect(alerts).toEqual(Array(4).fill('手机号格式不正确'))
  await register(phone, number)
  await isRegistered(page)

  await button(page, '立即下载').click()
  await expect(page).toHaveURL(/\/mobile\//)
  await phone.expectPage('/views/homes/home/home')
  // The text form makes the check hold whether the number or a string was stored.
  await expect.poll(async () => String(await phone.stored('orgDeptId'))).toBe('900')
  // Registering on the web page doesn't sign the app in. The new member does so here with a second
  // code.
  await phone.open('/packages/shop/pages/users/login/index')
  await phone.press('使用手机号快捷登录/注册')
  await phone.front.getByPlaceholder('输入手机号码').fill(number)
  await phone.press('发送验证码')
  await expect(page.getByText('验证码发送成功')).toBeVisible()
  await phone.front.getByPlaceholder('请输入验证码').fill(await phone.receiveCode(number))
  await phone.front.getByRole('checkbox').check()
  await phone.press('登录或注册')
  await expect.poll(async () => (await phone.stored('userInfo'))?.phone).toBe(number)

  // A context of its own keeps the inviter's login apart from that of the new member.
  const inviter = new Phone(await (await browser.newContext({ baseURL })).newPage())
  await inviter.store({ orgDeptId: 900, lockOrgId: 900 })
  await inviter.signIn({ grant_type: 'password', userName: people.otherSchool.account, password: PASSWORD }, 900)
  await inviter.open(PROMOTED)
  // The list shows the last four digits: a number ending in 5678 appears as 学员5678.
  await expect(inviter.front.getByText(`学员${number.slice(-4)}`)).toBeVisible()
})

test('a registration whose answer is lost may have worked: with another code, which can be had at once, it is the same account', async ({ page, phone }) => {
  const alerts = alertsOn(page)
  const number = newNumber()
  const users: number[] = []
  await page.goto(`${PAGES}/register?orgDeptId=900`)
  await page.route('**/auth/oauth/token?*', async (route) => {
    // The request does reach the service, so the first code is spent and the account may exist,
    // although the page never hears of it. The first answer is dropped after its user has been
    // noted, and the second is passed on.
    const answer = await route.fetch()
    users.push((await answer.json()).user_id)
    await (users.length > 1 ? route.fulfill({ response: answer }) : route.abort())
  })
  await register(phone, number)
  await expect.poll(() => alerts).toEqual(['没有收到答复，验证码可能已用过，请重新获取'])
  await expect(page.getByText('长按识别二维码进入小程序')).toBeHidden()
  // Asks for a new code without waiting, which works only if the button's countdown has been
  // lifted after the loss.
  await register(phone, number)
  await isRegistered(page)
  // There are exactly two logins with the same user. The first entry must be a number, so that two
  // missing ids can't count as equal.
  expect(users).toEqual([expect.any(Number), users[0]])
})

test('a member of two branches chooses one before their code is spent, or beside their password', async ({ page, phone }) => {
  const alerts = alertsOn(page)
  const { phone: number, account } = await phone.personLike('branches')
  // Presses once without a branch and once with it. The page was opened for school 900, and the
  // login must go to the chosen branch 902. The wait for the request starts after the first press,
  // which is to end in the alert.
  const submit = async (name: string): Promise<void> => {
    await button(page, name).click()
    // splice empties the list as it is read, so the second form starts without the message of the
    // first.
    await expect.poll(() => alerts.splice(0)).toEqual(['请选择分校'])
    await page.getByLabel('请选择分校').filter({ visible: true }).selectOption('远航职业培训学校江北分校')
    const login = page.waitForRequest('**/auth/oauth/token?*')
    await button(page, name).click()
    expect((await login).headers().orgid).toBe('902')
  }
  await page.goto(`${PAGES}/register?orgDeptId=900`)
  // The code is fetched once for both presses. That the second one succeeds shows that the first
  // didn't use it up.
  await receiveCode(phone, number)
  await submit('使用手机号快捷登录/注册')
  await isRegistered(page)
  await page.goto(`${PAGES}/bind?orgDeptId=900`)
  await button(page, '账号密码登录').click()
  await page.getByLabel('账号', { exact: true }).fill(account)
  await page.getByLabel('密码', { exact: true }).fill(PASSWORD)
  await submit('登录')
  await expect(page.getByRole('heading', { name: '登录成功' })).toBeVisible()
})

test('a code whose answer is lost can be asked for again, and another one for the number that was meant', async ({ page, phone }) => {
  const alerts = alertsOn(page)
  await phone.once('**/common/sendCode', (route) => route.abort())
  await page.goto(`${PAGES}/register`)
  await page.getByLabel('请输入您的手机号码').fill(newNumber())
  await button(page, '发送验证码').click()
  await expect.poll(() => alerts).toEqual(['网络异常请重试！'])
  // The code now belongs to this number. The next line enters a different one, and the code must
  // not be accepted for it.
  await receiveCode(phone, newNumber())
  await page.getByLabel('请输入您的手机号码').fill(newNumber())
  await button(page, '使用手机号快捷登录/注册').click()
  // Leaves out the first alert, which was about the lost request.
  await expect.poll(() => alerts.slice(1)).toEqual(['验证码已失效，请重新获取'])
  await register(phone, newNumber())
  await isRegistered(page)
})

test.describe('in WeChat', () => {
  // The invitation travels by the clipboard, and the browser lets a test read and write that only
  // with these permissions.
  test.use({ userAgent: WECHAT, permissions: ['clipboard-read', 'clipboard-write'] })

  test('an invitation reaches the app by the clipboard', async ({ context, page, phone }) => {
    const { userId } = await phone.signInAs('otherSchool')
    await page.goto(`${PAGES}/register?orgDeptId=900&inviteeId=${userId}`)
    await register(phone, newNumber())
    await isRegistered(page)
    await button(page, '立即下载').click()
    await expect(page).toHaveURL(/download\.html\?orgDeptId=900&iswx=1$/)
    await expect(page.getByText('请在浏览器中打开')).toBeVisible()
    const clipboard = (where: Page) => where.evaluate(() => navigator.clipboard.readText())
    // Compares the exact text, in which both values are strings: user 12 would give
    // "inviteeId":"12".
    expect(await clipboard(page)).toBe(`{"orgDeptId":"900","inviteeId":"${userId}"}`)

    // Pages of one context share their storage. Clearing it leaves the clipboard as the only way
    // by which the next page can learn of the school.
    await page.evaluate(() => localStorage.clear())
    const fresh = new Phone(await context.newPage())
    await fresh.store({ config: { lockOrgId: '' } })
    await fresh.open()
    await expect.poll(async () => String(await fresh.stored('orgDeptId'))).toBe('900')
    // The school may show its name as text or as the description of its logo. first() avoids an
    // error if both are there.
    await expect(fresh.front.getByText('远航职业培训学校').or(fresh.front.getByAltText('远航职业培训学校')).first()).toBeVisible()
    expect(await clipboard(fresh.page)).toBe('')
  })

  test('a link that names no school leaves the clipboard as it is', async ({ page }) => {
    const alerts = alertsOn(page)
    await page.goto(`${PAGES}/download?orgDeptId=99999`)
    // Puts in a text of the user's own, which must still be there after the download has been
    // refused.
    await page.evaluate(() => navigator.clipboard.writeText('自己的'))
    await button(page, '立即下载').click()
    await expect.poll(() => alerts).toEqual(['机构不存在'])
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('自己的')
  })
})

test('a school without a package says so; where its answer is lost the button asks again', async ({ page, phone }) => {
  const alerts = alertsOn(page)
  await phone.follow('暮禾助学中心下载')
  await button(page, '立即下载').click()
  await expect.poll(() => alerts.splice(0)).toEqual(['未找到安装包！'])

  // Nor has one whose package is a script, which would run with the member's login at hand.
  await phone.once('**/org/app/info?*', (route) => route.fulfill({ json: { code: 200, data: { apkDownloadUrl: 'javascript:alert(1)' } } }))
  await page.reload()
  await button(page, '立即下载').click()
  await expect.poll(() => alerts.splice(0)).toEqual(['未找到安装包！'])

  await page.route('**/org/app/info?*', (route) => route.abort())
  // Lets the call made on loading fail before the button is pressed. The one alert afterwards then
  // belongs to the press.
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes('/org/app/info'))
  await page.goto(`${PAGES}/download?orgDeptId=900`)
  await lost
  await button(page, '立即下载').click()
  await expect.poll(() => alerts).toEqual(['网络异常请重试！'])
  // The page isn't reloaded, so the next press has to ask again by itself in order to reach the
  // app.
  await page.unroute('**/org/app/info?*')
  await button(page, '立即下载').click()
  await expect(page).toHaveURL(/\/mobile\/(\?orgDeptId=900|views|$)/)
})

test.describe('on an iPhone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148' })

  test('the app of a school that names no page of the store still opens at that school', async ({ page, phone }) => {
    await phone.follow('暮禾助学中心下载')
    // Read before the button leads away from this address.
    const school = new URL(page.url()).searchParams.get('orgDeptId')
    await button(page, '立即下载').click()
    await expect(phone.front).toBeVisible()
    await expect.poll(async () => String(await phone.stored('orgDeptId'))).toBe(school)
  })
})

test('a member downloads the app out of the app, and stays signed in', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('owner')
  await phone.follow('APP下载')
  await expect(phone.front.getByRole('heading', { name: 'APP下载' })).toBeVisible()
  const opened = page.waitForEvent('popup')
  // The download page is shown in a frame within the app, so the button has to be sought inside
  // that frame.
  await phone.front.frameLocator('iframe').getByRole('button', { name: '立即下载' }).click()
  const other = new Phone(await opened)
  await other.expectPage('/views/homes/home/home')
  // The window that opens shares the app's storage, and must show the same member instead of a
  // guest.
  expect((await other.stored('userInfo')).userId).toBe(userId)
})

test('a link binds one account to the WeChat that it was made for, and says so first', async ({ page, phone }) => {
  const alerts = alertsOn(page)
  const [own, another] = [await phone.personLike('learner'), await phone.personLike('learner')]
  await phone.follow('绑定账号')
  await expect(page.getByText('生成此链接的微信')).toBeVisible()
  // Kept because each later login starts afresh from this same link, with its key.
  const address = page.url()
  const logIn = async (account: string, more = ''): Promise<void> => {
    await page.goto(address + more)
    await button(page, '账号密码登录').click()
    await page.getByLabel('账号', { exact: true }).fill(account)
    await page.getByLabel('密码', { exact: true }).fill(PASSWORD)
    await button(page, '登录并绑定').click()
  }
  await button(page, '账号密码登录').click()
  await button(page, '登录并绑定').click()
  await expect.poll(() => alerts).toEqual(['请输入账号'])
  // The later times as if the first answer had been lost. A code that the link brings has to be the platform's own.
  for (const [brought, shown] of [['', /^data:/], ['https://elsewhere.example/code.png', /^data:/], ['/static/upload/code.png', /^data:/], ['/static/images/qrcode.svg', /\/static\/images\/qrcode\.svg$/]] as const) {
    await logIn(own.account, brought && `&qrcode=${encodeURIComponent(brought)}`)
    await expect(page.getByRole('heading', { name: '绑定成功' })).toBeVisible()
    // Only the last address, below /static/images, is shown as brought. One from elsewhere gives
    // way to an image built into the page, and so does one from the platform's own /static/upload.
    await expect(page.getByAltText('二维码')).toHaveAttribute('src', shown)
  }
  // The app's own login would bind it too.
  await phone.open(`/packages/shop/pages/users/login/index?authKey=${new URL(address).searchParams.get('key')}`)
  await expect(phone.front.getByText('发起这次登录的微信')).toBeVisible()
  await logIn(another.account)
  // The link stays with the first account: another one is refused, though its password is right.
  await expect.poll(() => alerts.slice(1)).toEqual(['此链接的微信已绑定其他账号'])
  await expect(page.getByAltText('二维码')).toBeHidden()
  await phone.openDesk()
  // Fits the whole line, so the account has to stand directly after the WeChat it is bound to,
  // with nothing following.
  await expect(page.getByText(new RegExp(`^微信 \\w+：${own.account}$`))).toBeVisible()
  await expect(page.getByText(new RegExp(`^微信 \\w+：${another.account}$`))).toBeHidden()
})

test('a binding that worked stays on screen when a login by password fails after it', async ({ page }) => {
  const alerts = alertsOn(page)
  const logins: Route[] = []
  // Keeps the logins unanswered, so that the test decides when each one gets its reply. The
  // service isn't asked, which is why any key and code will do.
  await page.route('**/auth/oauth/token?*', (route) => void logins.push(route))
  await page.goto(`${PAGES}/bind?key=any`)
  await page.getByLabel('请输入您的手机号码').fill(newNumber())
  await page.getByLabel('请输入验证码').fill('123456')
  await button(page, '登录并绑定').click()
  await button(page, '账号密码登录').click()
  await page.getByLabel('账号', { exact: true }).fill('account')
  await page.getByLabel('密码', { exact: true }).fill('wrong')
  await button(page, '登录并绑定').click()
  // Both logins are under way before either is answered: the one by code is at index 0, the one by
  // password at index 1.
  await expect.poll(() => logins).toHaveLength(2)
  await logins[0]!.fulfill({ json: { access_token: 'token' } })
  const success = page.getByRole('heading', { name: '绑定成功' })
  await expect(success).toBeVisible()
  // The later refusal is told by an alert, but must not take away the success that the first login
  // has brought.
  await logins[1]!.fulfill({ json: { code: 500, msg: '账号或密码错误' } })
  await expect.poll(() => alerts).toEqual(['账号或密码错误'])
  await expect(success).toBeVisible()
})
