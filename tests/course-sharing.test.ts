/*
 * Drives the share sheet, the poster and the live rooms of a course as a learner on a phone would,
 * and checks where they lead. Taps, sign-in and stored state go through the phone fixture, while
 * Playwright's page fakes, holds or watches the network calls behind them. Sharing starts on the
 * course page, and the lesson rows of its directory lead to a live room or, without WeChat, to a
 * code. A wait for a download, request or response is registered before the step that causes it,
 * since an event that came earlier would be missed.
 */
import { expect, test, type Phone } from './phone'
import { codeOn } from './poster'

const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const POSTER = '/packages/course/views/shareCourse/shareCourse'
const LIVE = '/packages/course/views/live/web/h5'
const LOGIN = '/packages/shop/pages/users/login/index'

const COURSE = 110103
/** Of a single live lesson. */
const MINI_PROGRAM_COURSE = 110233

/** Live lessons that are to come and over, which play again. */
const rooms = [[110139, '经验分享', /^直播间 \d+/], [110235, '开班第一课', /^直播回放 \d+/]] as const

const message = (phone: Phone, text: string) => phone.page.getByRole('status').filter({ hasText: text })
const poster = (phone: Phone) => phone.front.getByRole('img', { name: /的海报$/ })

/**
 * Expects the course page to be in front with its share sheet closed. It returns only once the
 * image itself shows, so callers can save or reload at once.
 */
async function openPoster(phone: Phone): Promise<void> {
  await phone.press('分享')
  await phone.press('预览发图')
  await phone.expectPage(POSTER)
  await expect(poster(phone)).toBeVisible()
}

test('a course’s poster is saved and leads to the course; it outlives a reload, and a link that fails is told', async ({ page, phone }) => {
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  const { userId } = await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${COURSE}`)
  await openPoster(phone)
  const download = page.waitForEvent('download')
  await phone.press('保存相册')
  await phone.answer('是')
  await expect(message(phone, '保存相册成功，快去分享朋友圈吧')).toBeVisible()
  const { pathname, searchParams } = await codeOn(page, await download)
  // The scanned address carries the page's path behind /mobile, the course and the member who
  // shared it. Search parameters are strings, hence the String() around both numbers.
  expect([pathname, searchParams.get('id'), searchParams.get('spread')]).toEqual([`/mobile${DETAIL}`, String(COURSE), String(userId)])
  await phone.expectPage(DETAIL)

  await openPoster(phone)
  // A reload drops whatever the page held in memory, so the poster has to come back from what
  // outlives it.
  await page.reload()
  await expect(poster(phone)).toBeVisible()
  await page.goBack()
  await phone.expectPage(DETAIL)
  await phone.press('分享')
  await phone.press('微信好友')
  await page.getByRole('dialog', { name: '发送给微信好友' }).getByRole('button', { name: '失败' }).press('Enter')
  await expect(message(phone, '分享失败')).toBeVisible()
})

test('without a code the course’s link can be sent, and the poster says why it can’t be made', async ({ page, phone }) => {
  await phone.signInAs('learner')
  const codes = '**/misc/getQrcode?*'
  // The answer has HTTP status 200 and reports its failure only through the code in its body.
  await page.route(codes, (route) => route.fulfill({ json: { code: 5001, msg: '小程序码生成失败' } }))
  await phone.open(`${DETAIL}?id=${COURSE}`)
  await phone.press('分享')
  await expect(phone.front.getByRole('button', { name: '微信好友' })).toBeVisible()
  await phone.press('预览发图')
  await expect(message(phone, '小程序码生成失败')).toBeVisible()
  await page.unroute(codes)
  // The sheet is still open after the failure, so the second try needs no new press on 分享.
  await phone.press('预览发图')
  await phone.expectPage(POSTER)
})

test('a guest signs in before sharing a course', async ({ phone }) => {
  await phone.open(`${DETAIL}?id=${COURSE}`)
  await phone.press('分享')
  await phone.expectPage(LOGIN)
})

test('the web page of a live room names the member as they are called, and leads back to the course', async ({ phone }) => {
  await phone.signUp()
  await phone.open('/packages/shop/pages/users/user_info/index')
  // The ampersand would cut the name short in a query string that isn't encoded, which the
  // greeting in the room below would reveal.
  await phone.front.getByLabel('昵称').fill('A&B')
  await phone.press('保存修改')
  await expect(message(phone, '保存成功')).toBeVisible()
  for (const [course, lesson, title] of rooms) {
    await phone.open(`${DETAIL}?id=${course}`)
    await phone.front.getByRole('button', { name: '目录' }).click()
    await phone.front.locator('.lesson-row', { hasText: lesson }).click()
    await phone.expectPage(LIVE)
    const room = phone.front.frameLocator('iframe')
    await expect(room.getByRole('heading', { name: title })).toBeVisible()
    await expect(room.getByText('A&B 已进入直播间')).toBeVisible()
    // A sample title tells the two patterns apart: '直播回放 1' matches only that of the replay, which
    // must have one video, while the room that is still to come must have none.
    await expect(room.locator('video')).toHaveCount(title.test('直播回放 1') ? 1 : 0)
    await phone.press('返回')
    await phone.expectPage(DETAIL)
  }
})

test('where no film may start by itself, a tap starts that of a live room', async ({ page, phone }) => {
  await page.route('**/watch/*', async (route) => {
    const response = await route.fetch()
    // Status and headers stay those of the real answer, and only the first 'autoplay' in its text
    // goes, so the film waits for a tap.
    await route.fulfill({ response, body: (await response.text()).replace('autoplay', '') })
  })
  await phone.signInAs('daily')
  await phone.open('/views/study/study')
  await phone.press(/^今日直播/)
  await phone.expectPage(LIVE)
  const room = phone.front.frameLocator('iframe')
  await room.getByRole('button', { name: '开始观看' }).click()
  await expect.poll(() => room.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  await expect(room.getByRole('button', { name: '开始观看' })).toHaveCount(0)
})

test('a phone without WeChat shows a code for the live rooms of the mini program, and can’t share', async ({ phone }) => {
  await phone.store({ phone: { hasWechat: false } })
  await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${MINI_PROGRAM_COURSE}`)
  await phone.front.getByRole('button', { name: '目录' }).click()
  await phone.front.locator('.lesson-row', { hasText: '午间一题' }).click()
  const code = phone.front.getByRole('dialog', { name: '扫码看直播' })
  await expect(code.getByRole('img', { name: '直播间二维码' })).toBeVisible()
  await code.getByRole('button', { name: '关闭' }).click()
  await expect(code).toBeHidden()
  await phone.press('分享')
  await phone.press('微信朋友圈')
  await expect(message(phone, '分享失败')).toBeVisible()
})

test('who comes by a card in a chat belongs to the member who sent it', async ({ page, phone }) => {
  await phone.signInAs('learner')
  const told = page.waitForRequest('**/binding/spread')
  await phone.open(`${DETAIL}?orgDeptId=1184&inviteeId=10002&id=${COURSE}&curMajorId=`)
  // toEqual allows no further fields, so the other parameters of the address must not be sent
  // along. The id stays the string that it was in the address.
  expect((await told).postDataJSON()).toEqual({ spread: '10002' })
})

test('a guest signs in before the code of a live room shows, and no later than they tap', async ({ page, phone }) => {
  await phone.store({ phone: { hasWechat: false } })
  // A handler that does nothing leaves the request pending for good. The way to the login page
  // therefore can't depend on an answer about the code.
  await page.route('**/misc/getQrcode?*', () => undefined)
  await phone.open(`${DETAIL}?id=${MINI_PROGRAM_COURSE}&tabIndex=1`)
  await phone.front.locator('.lesson-row', { hasText: '午间一题' }).click()
  await phone.expectPage(LOGIN)
  await page.goBack()
  await expect(phone.front.getByRole('dialog', { name: '扫码看直播' })).toContainText('登录后才能查看')
})

test('a share sheet that was closed while the code was on its way opens no poster', async ({ page, phone }) => {
  await phone.signInAs('learner')
  let answer = (): void => undefined
  // The executor runs at once, so answer is the real resolve before a request can come. Once
  // resolved, the promise no longer delays later requests.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/misc/getQrcode?*', (route) => held.then(() => route.continue()))
  await phone.open(`${DETAIL}?id=${COURSE}`)
  await phone.press('分享')
  await phone.press('预览发图')
  await phone.press('取消')
  // The sheet is opened again before the code arrives, so the late answer meets an open sheet,
  // though not the one that asked for it.
  await phone.press('分享')
  const code = page.waitForResponse('**/misc/getQrcode?*')
  answer()
  await code
  // There is no event for a page that doesn't open, so half a second is left in which a wrong move
  // to the poster would show.
  await page.waitForTimeout(500)
  await phone.expectPage(DETAIL)
  await phone.press('预览发图')
  await phone.expectPage(POSTER)
})
