/*
 * Checks what a start of the app makes of its link and of the login it has stored: which school it
 * opens for, who is signed in afterwards, who is asked first, and what shows while calls or code
 * are late or fail. School, token and inviter come in the link's query; the tests compare
 * `orgDeptId`, `userInfo` and `token` in the phone's storage with what they expect. Routes and
 * listeners are set up before the step that sends the calls. Where nothing should happen, a test
 * first waits for an answer, some content or a short while, since an absence would pass at once.
 */
import type { Request, Route } from '@playwright/test'
import { PASSWORD, type Who } from '../demo/data/members'
import { expect, test, type Phone } from './phone'

const SAMPLE = '/sample/sample'
const parameter = (request: Request, name: string) => new URL(request.url()).searchParams.get(name)

test('the app opens for its own school, and every call carries it', async ({ page, phone }) => {
  const settings = page.waitForRequest('**/org/getOrgInfo?*')
  const majors = page.waitForRequest('**/org/getHotMajor?*')
  await phone.open(SAMPLE)
  expect(parameter(await settings, 'orgDeptId')).toBe('1184')
  expect(parameter(await majors, 'orgDeptId')).toBe('1184')
})

test('a link to another school signs out who agrees, and stays with that school', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${SAMPLE}?orgDeptId=900`)
  await expect(page.getByRole('dialog', { name: '切换网校' })).toContainText(/远航职业培训学校.*Kestrom教育/)
  // `exact`, because 不切换 contains 切换, and a name that matches both buttons would fail the click.
  await page.getByRole('button', { name: '切换', exact: true }).click()
  await expect(phone.front.getByText('施工员')).toBeVisible()
  expect(await phone.stored('token')).toBeNull()
  // The school has gone from the address, so the 900 sent after the reload below has to come from
  // storage.
  expect(page.url()).not.toContain('orgDeptId')
  const settings = page.waitForRequest('**/org/getOrgInfo?*')
  await page.reload()
  expect(parameter(await settings, 'orgDeptId')).toBe('900')
})

test('who declines another school stays as they are, on the home page, and is asked once', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  // Declining the school declines the inviter with it: the link's `spread=10001` must not be sent.
  // The list collects such calls until the end of the test.
  const promoted: string[] = []
  page.on('request', (request) => request.url().endsWith('/binding/spread') && promoted.push(request.url()))
  await phone.open(`${SAMPLE}?orgDeptId=900&spread=10001`)
  await page.getByRole('button', { name: '不切换' }).click()
  await phone.expectPage('/views/homes/home/home')
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  expect((await phone.stored('userInfo')).userId).toBe(userId)
  expect(await phone.stored('orgDeptId')).toBe(1184)
  // Coming back to the app checks the token again. Once that is answered, a second question would
  // have had its occasion, so the missing dialog means something.
  const member = page.waitForResponse('**/check_token?*')
  await phone.returnToApp()
  await member
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(promoted).toEqual([])
})

test('a shared link of their own school asks nobody', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${SAMPLE}?orgDeptId=1184&curMajorId=1102`)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(await phone.stored('curMajorId')).toBe(1102)
})

/** A link's token, and whose it is. */
async function tokenLike(phone: Phone, who: Who): Promise<{ token: string; account: string; userId: number }> {
  const { account, schools } = await phone.personLike(who)
  // The session is begun at the first of the person's schools, which decides where the token is
  // valid: for `otherSchool` that isn't the school the app opens with.
  const session = await phone.beginSession({ grant_type: 'password', userName: account, password: PASSWORD }, schools[0])
  return { token: session.access_token, account, userId: session.user_id }
}

/**
 * Without a login there is no `userInfo`, and the result is `undefined`, which tests take as
 * nobody signed in.
 */
const memberId = async (phone: Phone) => (await phone.stored('userInfo'))?.userId

test('a link signs in a guest, also at the school that it brings, once the service has answered', async ({ page, phone }) => {
  const { token, userId } = await tokenLike(phone, 'otherSchool')
  // The call for the member fails at first, so the link's token alone must not sign anybody in
  // yet. After `returnToApp` the call gets through, and the same link's member is there without
  // opening it again.
  await phone.once('**/api-shop/front/user', (route) => route.abort())
  const lost = page.waitForEvent('requestfailed')
  await phone.open(`${SAMPLE}?token=${token}&orgDeptId=900&examPreview=1`)
  await lost
  await expect(phone.front.getByText('施工员')).toBeVisible()
  expect(await memberId(phone)).toBeUndefined()
  await phone.returnToApp()
  await expect(page.getByText('已登录“叶知”的账号')).toBeVisible()
  expect(await memberId(phone)).toBe(userId)
  // A guest has no login to lose, so not even the change of school is put as a question.
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

// The same start in two orders: `call` is held back for 1.5 seconds, so that once the settings and
// once the member arrive last. `as const` keeps `who` a literal, which `tokenLike` needs for its
// parameter of type `Who`.
for (const { comes, who, link, call } of [
  { comes: 'the school', who: 'selfStudy', link: '', call: '**/org/getOrgInfo?*' },
  { comes: 'the member', who: 'withoutWechat', link: '&orgDeptId=300', call: '**/api-shop/front/user' },
] as const) {
  test(`a link signs in a self-study learner on a new phone, and their exam is there, though ${comes} comes last`, async ({ page, phone }) => {
    const { token } = await tokenLike(phone, who)
    await page.route(call, async (route) => {
      await page.waitForTimeout(1500)
      await route.continue()
    })
    await phone.open(`/?token=${token}${link}`)
    await expect(phone.front.getByLabel('考试', { exact: true }).locator('[aria-current=true]')).toHaveText('汉语言文学')
    // The home page is in front already; the pause gives a late move to another page the time to
    // happen.
    await page.waitForTimeout(300)
    await phone.expectPage('/views/homes/home/home')
  })
}

test('a link to another member’s session names both, and replaces nobody who declines', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('learner')
  const other = await tokenLike(phone, 'buyer')
  const question = page.getByRole('dialog', { name: '切换账号' })
  // Declining comes first because it leaves the learner signed in, and so the second round meets
  // the same question. After 切换 the link's member would be the one signed in already.
  for (const [choice, expected] of [['不切换', userId], ['切换', other.userId]] as const) {
    await phone.open(`${SAMPLE}?token=${other.token}`)
    // The order matters: first the member whom the link brings, then the one who is signed in.
    await expect(question).toContainText(/温秋.*林小满/)
    await question.getByRole('button', { name: choice, exact: true }).click()
    await expect(phone.front.getByText('一级建造师')).toBeVisible()
    await expect.poll(() => memberId(phone)).toBe(expected)
    await phone.expectPage(SAMPLE)
  }
})

test('a login that has lapsed is still its member’s: they are asked before a link signs in somebody else', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('learner')
  const other = await tokenLike(phone, 'buyer')
  await phone.open()
  await phone.endSession()
  await phone.returnToApp()
  // The app has to notice the lapse before the link is opened. It then keeps the member's id as
  // `lapsedId`, which tells whose login it was although nobody is signed in any more.
  await expect.poll(() => phone.stored('lapsedId')).toBe(userId)
  await phone.open(`${SAMPLE}?token=${other.token}`)
  const question = page.getByRole('dialog', { name: '切换账号' })
  await expect(question).toContainText('该链接将登录“温秋”的账号，您自己的登录已过期')
  await question.getByRole('button', { name: '不切换', exact: true }).click()
  // Declining doesn't revive the lapsed login: what needs a member still leads to the login page.
  await phone.press('登录后可看')
  await phone.expectPage('/packages/shop/pages/users/login/index')
  expect(await memberId(phone)).toBeUndefined()
})

test('a member of another school isn’t signed in by a link', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  const { token } = await tokenLike(phone, 'otherSchool')
  // The token itself is valid, but this link names no school. With `orgDeptId=900` beside it, as
  // in the guest's test above, the school would change along.
  await phone.open(`${SAMPLE}?token=${token}`)
  await expect(page.getByText('机构不匹配')).toBeVisible()
  expect(await memberId(phone)).toBe(userId)
})

test('whoever is picked on the desk is signed in, from another school too', async ({ page, phone }) => {
  await phone.store({ startFlag: true, protrolFlag: true })
  const pick = async (name: string): Promise<void> => {
    await phone.openDesk()
    await page.getByRole('link', { name }).click()
  }
  await pick('林小满')
  await phone.expectPage('/views/homes/home/home')
  // Polled, since the home page may be in front before the member is stored; until then `userInfo`
  // can be missing.
  await expect.poll(async () => (await phone.stored('userInfo'))?.nickname).toBe('林小满')
  await pick('叶知 yezhi')
  await page.getByRole('dialog', { name: '切换网校' }).getByRole('button', { name: '切换', exact: true }).click()
  await expect.poll(async () => (await phone.stored('userInfo'))?.nickname).toBe('叶知')
  // `Number` lets the value count, whether it was stored as text or as a number.
  expect(Number(await phone.stored('orgDeptId'))).toBe(900)
})

test('a reload at a green school shows the same page, green from its first frame', async ({ page, phone }) => {
  const login = '/packages/shop/pages/users/login/index'
  await phone.open(`${login}?orgDeptId=900`)
  await expect.poll(() => phone.stored('themeName')).toBe('green')
  // Runs in each new document before the page's own scripts, and so watches the reload from its
  // start. A plain variable would be lost with the document, while `sessionStorage` remains.
  await page.addInitScript(() => {
    const look = (): void => {
      const color = getComputedStyle(document.documentElement).getPropertyValue('--color-main')
      // Collects each distinct colour once. At first `seen` is undefined, which makes an empty
      // set; `#12a672` in every frame leaves just `#12a672`. One frame in another colour would add
      // a second entry after a space, and the comparison at the end would fail.
      if (color) sessionStorage.seen = [...new Set(sessionStorage.seen?.split(' ')).add(color)].join(' ')
      requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  })
  // The app itself comes after the first frame.
  await page.route(/\/assets\/app-.*\.js/, async (route) => {
    // `seen` is unset until some frame has had a colour. The app's script is held until then, so
    // the first entry can't be its work.
    await page.waitForFunction(() => sessionStorage.seen)
    await route.fallback()
  })
  await page.reload()
  await phone.expectPage(login)
  await expect(phone.front.getByRole('button', { name: '立即登录' })).toBeVisible()
  expect(await page.evaluate(() => sessionStorage.seen)).toBe('#12a672')
})

test('a link to a school that doesn’t exist leaves the app with its own', async ({ page, phone }) => {
  await phone.open(`${SAMPLE}?orgDeptId=7777`)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  // The unknown school must not have been kept for the next start either.
  await page.reload()
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  expect(await phone.stored('orgDeptId')).toBe(1184)
})

const WAITING = '正在打开网校'

test('a link whose school answers late: the app waits and says so, and who then signs up belongs to that school and to the inviter', async ({ page, phone }) => {
  const inviter = await phone.personLike('otherSchool')
  const { user_id } = await phone.beginSession({ grant_type: 'password', userName: inviter.account, password: PASSWORD }, 900)
  // The route calls whatever `meet` holds at that moment, so a new assignment changes the answers
  // without a new route. It goes through three stages: no connection, a gateway's error page, and
  // at last the service itself.
  let meet = (route: Route): Promise<void> => route.abort()
  await page.route('**/org/getOrgInfo?*', (route) => meet(route))
  await phone.open(`/packages/course/views/courseInfo/courseInfo?id=160102&orgDeptId=900&spread=${user_id}`)
  const waiting = page.getByRole('dialog', { name: WAITING })
  await expect(waiting).toBeVisible()
  // What somebody on the way to the service says tells nothing of a school. By now every other call would have gone out.
  meet = (route) => route.fulfill({ status: 502, body: '<h1>Bad Gateway</h1>' })
  await page.waitForTimeout(8000)
  await expect(waiting).toBeVisible()
  meet = (route) => route.continue()
  await expect(waiting).toBeHidden()
  await phone.press('立即报名')
  await phone.signUpThere()
  // Matches these two fields and ignores the others: the new member has the link's school and, as
  // `spreadPid`, the inviter's id.
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ orgDeptId: 900, spreadPid: user_id })
})

test('who doesn’t wait for a link’s school goes on at their own', async ({ page, phone }) => {
  // Refuses the calls for school 900 alone; those for the learner's own school get through, or
  // there would be nothing to go on with.
  await page.route('**/org/getOrgInfo?orgDeptId=900&*', (route) => route.abort())
  await phone.open(`${SAMPLE}?orgDeptId=900`)
  await phone.answer('不再等待', WAITING)
  await phone.expectPage('/views/homes/home/home')
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  expect(await phone.stored('orgDeptId')).toBe(1184)
})

test('a link’s token signs in only when the service knows it', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  await phone.open(`${SAMPLE}?token=unknown&memberId=10001`)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  expect((await phone.stored('userInfo')).userId).toBe(userId)
  // `toEqual` also proves that the token isn't kept here: of the link's two parameters just
  // `memberId` remains, and the address has lost both.
  expect(await phone.stored('appQuery')).toEqual({ memberId: '10001' })
  expect(page.url()).not.toMatch(/token|memberId/)
})

test('calls wait for the renewed token, and the member stays signed in', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  // With this value the app renews its token at the next start, before its other calls.
  await phone.store({ refresh_token_expires_in: 1 })
  let renewed = ''
  await page.route('**/auth/oauth/token?*', async (route) => {
    const answer = await route.fetch()
    renewed = (await answer.json()).access_token
    // `renewed` is known here, but the app gets the answer 1.5 seconds later. A call that didn't
    // wait would leave in the meantime with the old token, and the header checked below would
    // differ.
    await page.waitForTimeout(1500)
    await route.fulfill({ response: answer })
  })
  const member = page.waitForRequest('**/api-shop/front/user*')
  const majors = page.waitForRequest('**/org/getHotMajor?*')
  await phone.open(SAMPLE)
  expect(await (await majors).headerValue('authorization')).toBe(`Bearer ${renewed}`)
  await member
  expect((await phone.stored('userInfo')).userId).toBe(userId)
})

test('a refused renewal signs out without a word; only a call that needs a member asks for the login', async ({ page, phone }) => {
  await phone.signUp()
  await phone.store({ refresh_token_expires_in: 1, refresh_token: 'lapsed' })
  await phone.open(SAMPLE)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  expect(await phone.stored('token')).toBeNull()
  await phone.expectPage(SAMPLE)
  // The same 401 serves both halves. Coming back to the app must not lead to the login, but the
  // page that the learner opens next asks for the majors itself, and there the refusal does.
  await page.route('**/org/getHotMajor?*', (route) => route.fulfill({ status: 401, json: { code: 401, msg: '请先登录' } }))
  await phone.returnToApp()
  await page.waitForTimeout(300)
  await phone.expectPage(SAMPLE)
  await phone.press('再打开一页')
  await phone.expectPage('/packages/shop/pages/users/login/index')
})

test('a gateway’s error page in place of the renewal ends no session', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  await phone.store({ refresh_token_expires_in: 1 })
  // Unlike a refusal by the service, a 502 says nothing about the token, so the member has to stay
  // signed in.
  await page.route('**/auth/oauth/token?*', (route) => route.fulfill({ status: 502, body: '<h1>Bad Gateway</h1>' }))
  await phone.open(SAMPLE)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  expect((await phone.stored('userInfo')).userId).toBe(userId)
})

test('links let in whom they may', async ({ phone }) => {
  await phone.open(SAMPLE)
  await phone.press('登录后可看')
  await phone.expectPage('/packages/shop/pages/users/login/index')
  await phone.page.goBack()
  await phone.press('游客可看')
  await phone.expectPage('/packages/home/pages/news/news')
  await phone.signUp()
  await phone.page.goto('/mobile/sample/sample')
  await phone.press('会员可看')
  // `SAMPLE` is in front before the press as well, so the check needs a moment in which the page
  // could have changed.
  await phone.page.waitForTimeout(300)
  await phone.expectPage(SAMPLE)
})

test('a dead server: after five attempts the learner can change to the next one', async ({ page, phone }) => {
  const list = page.waitForResponse('**/tavrel.jpg')
  // Matches paths that begin with `api-` or `auth` right after the host. Calls to the next server
  // begin with `/apis/`, which doesn't match, so they get through after the change.
  await page.route(/localhost:\d+\/(api-|auth)/, (route) => route.abort())
  await page.clock.install()
  await phone.open(SAMPLE)
  await list
  const panel = phone.front.getByRole('alert').filter({ hasText: '网络异常，请检查好网络再加载试试' })
  // Each attempt fails in real time and may set a timer on the mocked clock for the next one. One
  // long jump could come before that timer exists, so the clock moves in steps of 800 ms with a
  // short look in between.
  await expect(async () => {
    await page.clock.runFor(800)
    await expect(panel).toBeVisible({ timeout: 100 })
  }).toPass()
  // Waited for from here on, so that none of the failed attempts before counts as the call to the
  // next server.
  const settings = page.waitForRequest('**/org/getOrgInfo?*')
  await panel.getByRole('button', { name: '重新加载' }).click()
  expect(new URL((await settings).url()).pathname).toMatch(/^\/apis\//)
  await phone.expectPage(SAMPLE)
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
})

test('the spinner of a page on its way doesn’t vanish when the page has come and waits for its answer', async ({ page, phone }) => {
  let fetched = (): void => {}
  const held = new Promise<void>((resolve) => (fetched = resolve))
  await page.route(/assets\/sample-.*\.js/, (route) => held.then(() => route.fallback()))
  await page.route('**/org/getHotMajor?*', () => {})
  await phone.open(SAMPLE)
  // Gives the opacity at the first moment the spinner exists. An invisible one counts too, since
  // `'0'` is a non-empty string and thus truthy.
  const opacity = (spinner: string) =>
    page.waitForFunction((selector) => {
      const found = document.querySelector(selector)
      return found && getComputedStyle(found).opacity
    }, spinner)
  await expect.poll(async () => (await opacity('.page-loading .spinner')).jsonValue()).toBe('1')
  fetched()
  // Read once, unlike the polled one above: the second spinner takes over and has to be fully
  // visible at once, without fading in again.
  expect(await (await opacity('.waiting-cover .spinner')).jsonValue()).toBe('1')
})

test('a slow first answer is called slow, and then the page is there', async ({ page, phone }) => {
  let answer = (): void => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/org/getHotMajor?*', (route) => held.then(() => route.fallback()))
  await page.clock.install()
  await phone.open(SAMPLE)
  await expect(phone.front.locator('.waiting-cover')).toBeVisible()
  // Moves the app's timers on by five seconds without really waiting. The cover has to be there
  // first, or the page's own countdown might not have begun.
  await page.clock.runFor(5000)
  await expect(phone.front.getByText('网络加载缓慢')).toBeVisible()
  answer()
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  await expect(phone.front.getByText('网络加载缓慢')).toBeHidden()
})

test('who owns a course is warned of fraud until they have read it', async ({ page, phone }) => {
  await phone.signInAs('owner', { warned: false })
  await phone.open(SAMPLE)
  const notice = page.getByRole('dialog', { name: '重要安全提醒' })
  await expect(notice).toBeVisible()
  // A click beside the dialog closes it but doesn't count as having read it, so the next return to
  // the app shows it again.
  await page.mouse.click(187, 60)
  await expect(notice).toBeHidden()
  await phone.returnToApp()
  await notice.getByRole('button', { name: '我已了解' }).click()
  await expect(notice).toBeHidden()
  // After 我已了解 the notice has to stay away. That tells something only once the app has asked again
  // and got its answer.
  const asked = page.waitForResponse('**/notice?*')
  await phone.returnToApp()
  await asked
  await expect(notice).toBeHidden()
})

test('a school where an exam has to be chosen: nothing covers the login form of who returns from reading the SMS', async ({ page, phone }) => {
  const login = '/packages/shop/pages/users/login/index'
  await phone.open(`${login}?type=1&orgDeptId=300`)
  await phone.front.getByPlaceholder('输入手机号码').fill('13900001234')
  const settings = page.waitForResponse('**/org/getOrgInfo?*')
  await phone.returnToApp()
  await settings
  // The settings have arrived; the pause leaves the app time to act on them, for instance by
  // opening another page over the form.
  await page.waitForTimeout(300)
  await phone.expectPage(login)
  await expect(phone.front.getByPlaceholder('输入手机号码')).toHaveValue('13900001234')
})

test('an app that couldn’t be fetched says so, and starts at the next try', async ({ page, phone }) => {
  await phone.once(/\/assets\/app-.*\.js/, (route) => route.abort())
  await phone.open()
  await expect(page.getByText('页面没有加载出来，请检查网络')).toBeVisible()
  // The app's own script is what failed, so message and button have to work without it.
  await page.getByRole('button', { name: '重试' }).click()
  await phone.expectPage('/views/homes/home/home')
})

for (const [part, address, shown] of [
  ['StartPage', '/', '用户协议和隐私权政策'],
  ['NoSchool', '/?orgDeptId=200', '扫网校二维码进入学习'],
] as const) {
  test(`${part}, in place of the home page, is there after another try`, async ({ page, phone }) => {
    // `part` is the title's beginning and the file's name alike: `StartPage` gives
    // `/assets/StartPage-.*\.js`. The doubled backslash leaves one for the expression, so that the
    // dot means a dot.
    const file = new RegExp(`/assets/${part}-.*\\.js`)
    await page.route(file, (route) => route.abort())
    await phone.open(address, { fresh: part === 'StartPage' })
    await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible()
    await page.unroute(file)
    await phone.press('重试')
    await expect(page.getByText(shown)).toBeVisible()
  })
}

test('what the first screen begins with is asked for once, while the app is still on its way', async ({ page, phone }) => {
  let order: string[] = []
  // A request for `org/getBanner?` adds `getBanner`; any other adds an empty string, which the
  // filter removes before the comparison.
  page.on('request', (request) => order.push(/org\/(getBanner|getHomeTemplate|getOrgInfo)\?/.exec(request.url())?.[1] ?? ''))
  await page.route(/assets\/app-.*\.js/, async (route) => {
    await page.waitForTimeout(300)
    order.push('app')
    await route.fallback()
  })
  const expectOnce = async (): Promise<void> => {
    await expect(phone.front.getByText('近期直播').first()).toBeVisible()
    // The whole list is compared, so a call made twice, or one sent after the app's script was let
    // through, fails as well.
    expect(order.filter(Boolean)).toEqual(['getBanner', 'getHomeTemplate', 'getOrgInfo', 'app'])
    order = []
  }
  await phone.open()
  await expectOnce()
  await page.reload()
  await expectOnce()
  await phone.signUp()
  await page.reload()
  await expectOnce()
})

test('what was asked for ahead and gets no answer leaves no error behind', async ({ page, phone }) => {
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await page.route('**/api-pro/**', (route) => route.abort())
  // The app's script is held for 300 ms, so the calls sent ahead can fail before the app is there
  // to take them. A rejection that nobody handles would then show up as a `pageerror`.
  await page.route(/assets\/app-.*\.js/, (route) => page.waitForTimeout(300).then(() => route.fallback()))
  await phone.open()
  await phone.expectPage('/views/homes/home/home')
  expect(errors).toEqual([])
})

test('a page that can’t load without a network leaves what others show', async ({ page, phone, context }) => {
  await phone.open()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  const open = () => phone.front.getByText('选课报名').click()
  await open()
  await phone.expectPage('/packages/home/pages/courses/courses')
  // By then the phone has the page's own code.
  await expect(phone.front.locator('.course-row').first()).toBeVisible()
  // The second visit, without a network, is to lack the data but not the code; otherwise another
  // message would appear.
  await page.goBack()
  await context.setOffline(true)
  await open()
  await expect(phone.front.getByText('网络异常，请检查好网络再加载试试')).toBeVisible()
  await page.goBack()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // The failure belongs to the page that was left; the home page keeps its content and shows no
  // alert of its own.
  await expect(phone.front.getByRole('alert')).toHaveCount(0)
})
