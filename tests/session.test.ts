/*
 * Puts sessions under strain: tokens that end, a lost network, taps that land on something new,
 * and members or schools that change in one tab while another is open. A second window comes from
 * the same browser context, so both share `localStorage` while each has its own `sessionStorage`.
 * Many checks say that something doesn't happen; these wait a little or count requests, since they
 * would pass at once otherwise. Calls are held, refused or failed by routes, which are set before
 * the tap that needs them and lifted before the app is to recover.
 */
import { expect, Phone, test } from './phone'

const LOGIN = '/packages/shop/pages/users/login/index'

/** The service no longer takes the token that the phone has now; a renewed one it does. */
async function endToken(phone: Phone): Promise<void> {
  // Read once, so that it stays the old one: after a renewal the header differs from it, and
  // `fallback` hands the call on to other routes or the network.
  const token = await phone.stored('token')
  await phone.page.route('**/api-pro/**', async (route) => {
    const isOld = (await route.request().headerValue('authorization')) === `Bearer ${token}`
    await (isOld ? route.fulfill({ status: 401, json: { code: 401 } }) : route.fallback())
  })
}

test('a token that ends while the app is open: the next tap works, and nobody sees a login page', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  await phone.open()
  await phone.openSample()
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  // The sample page has loaded by now, so it is the next page's call that first meets the 401.
  await endToken(phone)
  await phone.press('再打开一页')
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  // Searched in the whole document and not just in the front page, so a login page lying beneath
  // another would be found too.
  await expect(page.locator(`[data-page="${LOGIN}"]`)).toHaveCount(0)
  expect((await phone.stored('userInfo')).userId).toBe(userId)
})

test('a token that ends while the token service is in trouble: signed in all the same, and renewed at the next try', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  await phone.open()
  await phone.openSample()
  await endToken(phone)
  // With the renewal failing as well, the page can't load. But a 502 says nothing about the
  // member, who has to stay stored.
  await page.route('**/auth/oauth/token?*', (route) => route.fulfill({ status: 502, json: { code: 502, msg: 'Bad Gateway' } }))
  await phone.press('再打开一页')
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  expect((await phone.stored('userInfo')).userId).toBe(userId)
  // The old token is still refused from here on, so a page that loads proves that it has been
  // renewed.
  await page.unroute('**/auth/oauth/token?*')
  await phone.press('重新加载')
  await expect(phone.front.getByText('一级建造师')).toBeVisible()
  await expect(page.locator(`[data-page="${LOGIN}"]`)).toHaveCount(0)
})

test('back from another app without a network, a loaded page stays usable', async ({ page, phone }) => {
  await phone.signUp()
  // Before the app is opened, so that its timers run on this clock and `runFor` can make them due.
  await page.clock.install()
  await phone.open()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // The settings are a file of their own.
  await phone.returnToApp()
  await page.context().setOffline(true)
  await phone.returnToApp()
  // Longer than all attempts of a call.
  for (let attempt = 0; attempt < 6; attempt++) {
    // A second passes on the page's clock, then 50 real milliseconds let failed calls settle and
    // set their next timer. Six rounds make 6 seconds for the app in about 0.3 of waiting.
    await page.clock.runFor(1000)
    await page.waitForTimeout(50)
  }
  await expect(phone.front.getByText('网络异常，请检查好网络再加载试试')).toBeHidden()
  await phone.press('学习')
  await phone.expectPage('/views/study/study')
})

test('another school in a second tab: the first is there too, once it is shown again', async ({ phone, context }) => {
  await phone.open('/')
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // A page of the same context, so the school chosen here is stored for the first tab as well.
  const second = await context.newPage()
  await second.goto('/mobile/?orgDeptId=900')
  await expect(second.getByRole('button', { name: '施工员', exact: true })).toBeVisible()
  // One of its calls may have noticed before, and the app is starting anew: then nobody hears this.
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))).catch(() => undefined)
  await expect(phone.front.getByRole('button', { name: '施工员', exact: true })).toBeVisible()
})

test('the second tap of an impatient finger doesn’t choose the exam that has come under it', async ({ page, phone }) => {
  await phone.open()
  const majors = phone.front.getByRole('navigation', { name: '考试' }).getByRole('button')
  const chosen = await majors.nth(2).innerText()
  // Measured before the tap. The chosen exam moves to the front, and the second tap hits the same
  // spot, where another exam may be by then.
  const box = (await majors.nth(2).boundingBox())!
  const finger = [box.x + box.width / 2, box.y + box.height / 2] as const
  await page.touchscreen.tap(...finger)
  await page.waitForTimeout(50)
  await page.touchscreen.tap(...finger)
  await expect(majors.first()).toHaveText(chosen)
  // If the second tap did choose something, it might show late; so the order is looked at again
  // after a pause.
  await page.waitForTimeout(300)
  await expect(majors.first()).toHaveAttribute('aria-current', 'true')
  await expect(majors.first()).toHaveText(chosen)
})

test('a finger that came down on one button opens nothing that has come under it, and the button it came back to is pressed', async ({ page, phone }) => {
  const COURSES = '/packages/home/pages/courses/courses'
  // The failed list shows a button to try again, which gives the finger something to come down on.
  await page.route('**/course/list?*', (route) => route.fulfill({ json: { code: 500 } }))
  await phone.open(COURSES)
  const box = (await phone.front.getByRole('button', { name: '重新加载' }).boundingBox())!
  const finger = [{ x: box.x + box.width / 2, y: box.y + box.height / 2 }]
  // `touchscreen.tap` puts the finger down and lifts it at once. The browser's own protocol can do
  // the two apart, with a change of the page in between.
  const touch = await page.context().newCDPSession(page)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: finger })
  // With the finger still down, the failing route goes and the event makes the app ask again. A
  // course then appears where the button was.
  await page.unrouteAll()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  const course = phone.front.locator('.course-row').first()
  await expect(course).toBeVisible()
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  // Opening a page could take a moment, so the unchanged page is checked after a pause.
  await page.waitForTimeout(300)
  await phone.expectPage(COURSES)

  // A whole tap at the same spot does open something. So the spot wasn't empty, and the lifted
  // finger was ignored on purpose.
  await page.touchscreen.tap(finger[0]!.x, finger[0]!.y)
  await expect(phone.front).not.toHaveAttribute('data-page', COURSES)
  await page.goBack()
  await phone.expectPage(COURSES)
  // Back on the list the spot works again: having been pressed once doesn't leave it deaf.
  await page.touchscreen.tap(finger[0]!.x, finger[0]!.y)
  await expect(phone.front).not.toHaveAttribute('data-page', COURSES)
})

const PROFILE = '/packages/shop/pages/users/user_info/index'
const ADDRESS = '/packages/shop/pages/users/user_address/index'

test('what a member has begun does nothing for the next one, however late it is refused', async ({ page, phone }) => {
  const sent: (string | null)[] = []
  let refuse = (): void => undefined
  // Holds the refusal back until `refuse` is called. The request has been noted in `sent` before
  // it waits.
  const held = new Promise<void>((resolve) => (refuse = resolve))
  await page.route('**/user/edit', async (route) => {
    sent.push(route.request().postData())
    await held
    await route.fulfill({ json: { code: 410000, msg: '请先登录' } })
  })
  await phone.signInAs('learner')
  await phone.open('/views/me/me')
  await phone.front.getByRole('button', { name: '林小满' }).click()
  await phone.front.getByLabel('昵称').fill('前一位')
  await phone.press('保存修改')
  await phone.press('退出登录')
  await phone.answer('确定')
  await phone.front.getByRole('button', { name: '去登录' }).click()
  await phone.logIn((await phone.personLike('buyer')).account)
  await phone.expectPage('/views/me/me')
  // The first member's change is refused now that the next one is signed in. It may neither sign
  // them out, nor show a message, nor be sent again in their name, which would make `sent` longer
  // than 1.
  refuse()
  await page.waitForTimeout(500)
  await expect(phone.front.getByRole('button', { name: '温秋' })).toBeVisible()
  expect(sent).toHaveLength(1)
  await expect(page.getByText(/请先登录|保存失败/)).toHaveCount(0)
})

test('a window of one member beside that of the next one does nothing in their name, and starts anew', async ({ page, phone, context }) => {
  await phone.signInAs('learner')
  await phone.open(PROFILE)
  await phone.front.getByLabel('昵称').fill('前一位')
  // Any call would notice the other one before the press does.
  await phone.untilQuiet()
  // Signing in here replaces the member stored for both windows, while the first still shows the
  // form of the one before.
  const other = new Phone(await context.newPage())
  await other.signInAs('buyer')
  await other.open('/views/me/me')
  const sent: string[] = []
  // Listens to the first window alone, and before the press, so a change sent from there can't be
  // missed.
  page.on('request', (request) => request.url().endsWith('/user/edit') && sent.push(request.url()))
  await phone.press('保存修改')
  await phone.expectPage('/views/homes/home/home')
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ nickname: '温秋' })
  expect(sent).toEqual([])
})

test('a half-filled form waits for its member, and is empty for the next one', async ({ page, phone }) => {
  const { account } = await phone.signInAs('learner')
  await phone.open(ADDRESS)
  const name = phone.front.getByLabel('姓名')
  // The first round signs the same member in again and expects the name to be there; the second
  // signs in another and expects an empty field. The order matters, as the second round begins
  // with the first member's form.
  for (const [next, left] of [[account, '林小满'], [(await phone.personLike('buyer')).account, '']] as const) {
    await name.fill('林小满')
    await phone.endSession()
    await phone.returnToApp()
    await phone.logIn(next)
    await phone.expectPage(ADDRESS)
    await expect(name).toHaveValue(left)
  }
  // An account that is no more leaves nothing either.
  await name.fill('温秋')
  await page.route('**/api-shop/front/user', (route) => route.fulfill({ json: { code: 10105, msg: '账号已注销' } }))
  await page.evaluate(() => localStorage.setItem('refresh_token_expires_in', '0'))
  await phone.returnToApp()
  await phone.expectPage(LOGIN)
  // Lifted before the next login, which would otherwise be told as well that the account is no
  // more.
  await page.unroute('**/api-shop/front/user')
  await phone.logIn((await phone.personLike('learner')).account)
  await phone.expectPage(ADDRESS)
  await expect(name).toHaveValue('')
})

test('who signs out leaves nothing of what they have written, in no window', async ({ page, phone, context }) => {
  await phone.signInAs('learner')
  await phone.open(PROFILE)
  const other = new Phone(await context.newPage())
  await other.open(ADDRESS)
  await other.front.getByLabel('姓名').fill('林小满')
  // On the phone itself lie answers that are half written, and what they have told of their education.
  await page.evaluate((userId) => {
    localStorage.setItem('drafts:7:8', JSON.stringify({ memberId: userId, answer: ['林小满'] }))
    localStorage.setItem('result', JSON.stringify({ majorName: '林小满' }))
  }, (await phone.stored('userInfo')).userId)
  await phone.press('退出登录')
  await phone.answer('确定')
  await phone.expectPage('/views/homes/home/home')
  // It may be starting anew already, which two keys wouldn't outlive.
  await other.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))).catch(() => undefined)
  await other.expectPage('/views/homes/home/home')
  for (const { page: window } of [phone, other]) {
    // Both storages of each window are searched, since what a tab keeps in its `sessionStorage`
    // can't be seen from the other.
    const stored = await window.evaluate(() => Object.entries({ ...localStorage, ...sessionStorage }))
    // Compares keys instead of a number, so a failure names what was left behind.
    expect(stored.filter(([, text]) => text.includes('林小满')).map(([key]) => key)).toEqual([])
  }
})
