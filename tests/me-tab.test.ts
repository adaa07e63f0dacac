/*
 * Checks what the 我的 tab shows to guests and members, and how it and the home tab stay right when
 * answers come late. Several tests hold an answer back with a promise or a delay, let the user go
 * on, release it and then look whether old data has overwritten the newer state. The last test
 * goes through the player and back, so that the position watched turns up on the home tab's card.
 * Waits for an answer are created before the step that triggers or releases it, because an answer
 * that came earlier would be missed.
 */
import { PASSWORD } from '../demo/data/members'
import { film, jump, second } from './lessons'
import { expect, test, type Phone } from './phone'

const HOME = '/views/homes/home/home'
const ME = '/views/me/me'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LOGIN = '/packages/shop/pages/users/login/index'
const PROFILE = '/packages/shop/pages/users/user_info/index'

const tab = (phone: Phone, name: string) => phone.front.locator('.tab-bar').getByRole('button', { name })
const card = (phone: Phone) => phone.front.getByRole('complementary', { name: '上次播放' })
const agreements = (phone: Phone) => phone.front.getByRole('button', { name: '我的协议' })
const unsigned = (phone: Phone) => agreements(phone).getByRole('img', { name: '待签署' })

async function fillIn(phone: Phone, account: string): Promise<void> {
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.front.getByRole('button', { name: '立即登录' }).click()
}

/** From the profile. */
async function signOut(phone: Phone): Promise<void> {
  await phone.expectPage(PROFILE)
  await phone.press('退出登录')
  await phone.answer('确定')
  await phone.expectPage(ME)
}

test('a guest finds the login, the help and nobody’s data; who signs in, what waits for them', async ({ page, phone }) => {
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/org/getOrgInfo?*', (route) => held.then(() => route.continue()))
  await phone.open(ME)
  // Nothing can be tapped before the whole menu is there.
  const cover = phone.front.getByRole('status', { name: '加载中' })
  await expect(cover).toBeVisible()
  answer()
  await expect(cover).toBeHidden()
  // count doesn't wait, so the menu must be complete at the very moment the cover goes.
  expect(await phone.front.getByRole('button', { name: '我的订单' }).count()).toBe(1)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '我的学币' })).toBeHidden()
  await phone.press('帮助中心')
  await phone.expectPage('/packages/me/pages/help/help')
  await phone.page.goBack()
  // The guest's tap is answered with the login, and signing in leads back to this tab rather than
  // to the orders.
  await phone.press('我的订单')
  await fillIn(phone, (await phone.personLike('unsigned')).account)
  await phone.expectPage(ME)
  await expect(phone.front.getByRole('button', { name: '何青' })).toBeVisible()
  await expect(unsigned(phone)).toBeVisible()

  await phone.front.getByRole('button', { name: '何青' }).click()
  await signOut(phone)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  await expect(unsigned(phone)).toBeHidden()
})

test('a member’s level, messages and invitation follow the school; an iPhone sells study coins', async ({ phone }) => {
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.signInAs('daily')
  await phone.open(ME)
  await expect(phone.front.getByText('钻石会员')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '我的消息' })).toContainText('13')
  await phone.press('我的学币')
  await phone.expectPage('/packages/me/views/studyCoin/recharge/recharge')
})

test('the home tab, first opened from another one, keeps its place when the banner comes', async ({ page, phone }) => {
  let release = (): void => undefined
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/static/images/banners/*', async (route) => {
    await isReleased
    await route.continue()
  })
  await phone.open(ME)
  await tab(phone, '首页').click()
  const shortcuts = phone.front.getByRole('navigation', { name: '快捷入口' })
  await expect(shortcuts).toBeVisible()
  // Taken while the banner pictures are still held back. The box holds position and size, so a
  // shift of one pixel fails the comparison below.
  const before = await shortcuts.boundingBox()
  release()
  // A width above 0 means the picture has loaded. Comparing before that would prove nothing.
  await expect.poll(() => phone.front.locator('.banners img').first().evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBeGreaterThan(0)
  expect(await shortcuts.boundingBox()).toEqual(before)
})

test('on a slow line the exam just chosen stays, whatever the member’s record says', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open()
  const exams = phone.front.getByRole('navigation', { name: '考试' })
  const chosen = exams.locator('[aria-current=true]')
  await expect(chosen).toHaveText('一级建造师')
  // The record was read before the service has heard of the choice, and arrives after that.
  const isTold = page.waitForResponse('**/member/choseMajor')
  await page.route('**/api-shop/front/user', async (route) => {
    // Fetched at once, so it carries the old exam, but handed over 400 ms after the service has
    // confirmed the new one.
    const response = await route.fetch()
    await isTold
    await page.waitForTimeout(400)
    await route.fulfill({ response })
  })
  await page.route('**/member/choseMajor', async (route) => {
    // This second gives the test time to open the other tab, whose request for the record must
    // reach the service before the choice does.
    await page.waitForTimeout(1000)
    await route.continue()
  })
  const record = page.waitForResponse('**/api-shop/front/user')
  await exams.getByRole('button', { name: '注册安全工程师' }).click()
  await tab(phone, '我的').click()
  await phone.expectPage(ME)
  await record
  await tab(phone, '首页').click()
  await phone.expectPage(HOME)
  await expect(chosen).toHaveText('注册安全工程师')
})

test('a record that comes after the member has signed out signs nobody in', async ({ page, phone }) => {
  let release = (): void => undefined
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await phone.signInAs('owner')
  await page.route('**/api-shop/front/user', async (route) => {
    // Read while the member is still signed in, and kept until after the sign-out.
    const response = await route.fetch()
    await isReleased
    await route.fulfill({ response })
  })
  await phone.open(ME)
  await phone.front.getByRole('button', { name: '周砚' }).click()
  await signOut(phone)
  const record = page.waitForResponse('**/api-shop/front/user')
  release()
  await record
  // Time for the page to deal with the late record, as the login button is there already.
  await page.waitForTimeout(300)
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  expect(await phone.stored('userInfo')).toEqual({})
})

test('the home tab offers to go on with the last lesson until its card is closed, and again once more was watched', async ({ page, phone }) => {
  test.setTimeout(60_000)
  await phone.signInAs('owner')
  await phone.open()
  await expect(card(phone)).toContainText('05:07')
  await card(phone).getByRole('button', { name: '精讲班' }).click()
  await phone.expectPage(PLAY)
  // The card's 05:07 is 307 seconds; playing has to go on from about there and not from the start.
  await expect.poll(() => second(phone)).toBeGreaterThan(306)
  await jump(phone, 400)
  await expect.poll(() => second(phone)).toBeGreaterThan(402)
  // Stopped so that the position stays close to 402: from 400 to 409 seconds the card reads 06:40
  // to 06:49.
  await film(phone).evaluate((video: HTMLVideoElement) => video.pause())
  await page.goBack()
  await phone.expectPage(HOME)
  await expect(card(phone)).toContainText(/06:4\d/)

  await card(phone).getByRole('button', { name: '关闭' }).click()
  await expect(card(phone)).toBeHidden()
  // The card could come back with this answer, so its absence counts once the answer is here.
  const asked = page.waitForResponse('**/getLastVideoLog?*')
  await tab(phone, '我的').click()
  await tab(phone, '首页').click()
  await asked
  await expect(card(phone)).toBeHidden()

  await phone.open(`${PLAY}?id=110103&canplay=1`)
  // The lesson starts where it was left, past 400, before the jump takes it on.
  await expect.poll(() => second(phone)).toBeGreaterThan(400)
  await jump(phone, 440)
  await expect.poll(() => second(phone)).toBeGreaterThan(442)
  await page.goBack()
  await phone.expectPage(HOME)
  // 440 seconds are 07:20. More was watched since the card was closed, so it is offered again.
  await expect(card(phone)).toContainText(/07:2\d/)
})
