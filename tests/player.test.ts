/*
 * Tests the player by itself, on a sample page that prints what the player reports, event by event
 * with its second. As a rule a test opens that page with a start second, presses a lesson's
 * button, and then compares three witnesses: the film recognised in the picture, the element's
 * clock and the printed events. Where a test slows, cuts or blocks the connection, it does so from
 * outside and before the lesson is chosen.
 */
import type { Page } from '@playwright/test'
import { filmIn } from './films'
import { expect, test, type Phone } from './phone'

const video = (phone: Phone) => phone.front.locator('video')
const film = (phone: Phone) => () => filmIn(video(phone))
const spinner = (phone: Phone) => phone.front.getByRole('status', { name: '加载中' })
const second = (phone: Phone): Promise<number> => video(phone).evaluate((element: HTMLVideoElement) => element.currentTime)

/** What the player has told so far, each event with its second. */
const told = (phone: Phone): Promise<string[]> => phone.front.getByRole('list', { name: '事件' }).getByRole('listitem').allTextContents()

async function expectPlaying(phone: Phone): Promise<void> {
  const before = await second(phone)
  await expect.poll(() => second(phone)).toBeGreaterThan(before + 0.3)
}

async function open(phone: Phone, start = 0): Promise<void> {
  await phone.open(`/sample/player?start=${start}`)
  // Waits until the page can be used, so that a network slowed or cut next doesn't hit the page's
  // own loading.
  await expect(phone.front.getByRole('button', { name: '怎样听一节课' })).toBeVisible()
}

async function slowDown(page: Page, kilobits: number, latency: number): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  // Devtools wants bytes a second: 200 kilobits are 25,000.
  const bytes = (kilobits * 1000) / 8
  await devtools.send('Network.emulateNetworkConditions', { offline: false, latency, downloadThroughput: bytes, uploadThroughput: bytes })
}

test('a start that the browser refuses is a pause, and a tap plays from the right second', async ({ page, phone }) => {
  // Whatever looks into the page counts as a tap, so nothing may until the start has been tried.
  const tried = page.waitForResponse('**/listen-480.mp4?*')
  await phone.open('/sample/player?lesson=0&start=50')
  await tried
  const start = phone.front.getByRole('button', { name: '播放', exact: true })
  await expect(start).toBeVisible()
  await expect(spinner(phone)).toBeHidden()
  // The refused start must be reported as a pause at the second asked for, not at 0.
  expect(await told(phone)).toContain('pause 50')
  await phone.front.locator('.player-controls').click()
  await expectPlaying(phone)
  expect(Math.floor(await second(phone))).toBeLessThan(53)
  await expect(start).toBeHidden()
})

test('on a slow line a lesson begins at its second, and names no other', async ({ page, phone }) => {
  await open(phone, 90)
  await slowDown(page, 200, 600)
  await phone.press('怎样听一节课')
  await expect(spinner(phone)).toBeVisible()
  await expect(spinner(phone)).toBeHidden({ timeout: 20_000 })
  await expectPlaying(phone)
  // An event reads like "pause 50", so the second word is its second. One report from before the
  // jump to 90, at 0 say, would pull the minimum down.
  const seconds = (await told(phone)).map((event) => Number(event.split(' ')[1]))
  expect(Math.min(...seconds)).toBe(90)
})

test('a second that is none is the first', async ({ phone }) => {
  await open(phone, NaN)
  await phone.press('怎样听一节课')
  await expectPlaying(phone)
})

test('of two lessons chosen quickly the second plays', async ({ phone }) => {
  await open(phone, 30)
  await phone.press('怎样听一节课')
  // Pressed without waiting for the first film, so the first lesson's answer may still come in
  // after this choice.
  await phone.press('怎样做课堂笔记')
  await expect.poll(film(phone)).toBe('notes')
  await expectPlaying(phone)
})

test('another lesson at the same address begins at its own second, and at the speed chosen last', async ({ phone }) => {
  // What is stored is no rate: 4 comes out as a playbackRate of 1.5 below, and has to hold for the
  // second lesson, too.
  await phone.store({ currentSpeed: 4 })
  await open(phone, 30)
  await phone.press('怎样听一节课')
  await expectPlaying(phone)
  // The lesson that follows has the same address, so a changed address can't be the sign for the
  // jump to 80.
  await phone.front.getByLabel('从第几秒开始').fill('80')
  await phone.press('再听一遍')
  await expect.poll(() => second(phone)).toBeGreaterThan(80)
  expect(await video(phone).evaluate((element: HTMLVideoElement) => element.playbackRate)).toBe(1.5)
})

test('a lesson begun without a network starts when it is back; one that can’t be played says so', async ({ page, phone }) => {
  await open(phone, 40)
  await page.context().setOffline(true)
  await phone.press('怎样做课堂笔记')
  await expect(spinner(phone)).toBeVisible()
  await page.context().setOffline(false)
  await expect.poll(film(phone)).toBe('notes')
  expect(await second(phone)).toBeGreaterThanOrEqual(40)
  await phone.press('没有上传的视频')
  await expect(phone.front.getByRole('button', { name: '视频加载失败，点击重试' })).toBeVisible()
  expect(await told(phone)).toContain('error 40')
  // No picture of the lesson before may be left behind the message.
  expect(await film(phone)()).toBeUndefined()
})

test('when a line brings nothing any more, the video tries a new one', async ({ page, phone }) => {
  // Installed before the page opens, so that the player's timers run on the clock that fastForward
  // moves.
  await page.clock.install()
  let asked = 0
  // The first request gets neither an answer nor an error and hangs; from the second on they go
  // through. The 20 seconds below must be enough for the player to give the first one up.
  await page.route('**/notes-480.mp4?*', (route) => (++asked > 1 ? route.continue() : undefined))
  await open(phone, 20)
  await phone.press('怎样做课堂笔记')
  await expect.poll(() => asked).toBe(1)
  await page.clock.fastForward(20_000)
  await expect.poll(film(phone)).toBe('notes')
  expect(await second(phone)).toBeGreaterThanOrEqual(20)
})

test('only a video that was playing goes on when the learner returns', async ({ page, phone }) => {
  await open(phone)
  await phone.press('怎样听一节课')
  await expectPlaying(phone)
  const covered = video(phone)
  await phone.press('再打开一页')
  const paused = () => page.locator('video').evaluate((element: HTMLVideoElement) => element.paused)
  await expect.poll(paused).toBe(true)
  await page.goBack()
  await expectPlaying(phone)
  await covered.evaluate((element: HTMLVideoElement) => element.pause())
  // The player must have taken note of the pause before the next page covers it, or the check
  // would be about a film still playing.
  await expect.poll(async () => (await told(phone)).at(-1)).toMatch(/^pause/)
  await phone.press('再打开一页')
  await expect(page.locator('[data-page="/sample/player"]')).toHaveCount(2)
  await page.goBack()
  await page.waitForTimeout(500)
  expect(await paused()).toBe(true)
})

test('a lesson that is due while another page lies on top waits for its page', async ({ page, phone }) => {
  await open(phone)
  await phone.press('怎样听一节课')
  await expect.poll(film(phone)).toBe('listen')
  await phone.press('一秒后换课')
  await phone.press('再打开一页')
  const beneath = page.locator('video')
  await expect(beneath).toHaveAttribute('aria-label', '怎样做课堂笔记')
  await page.waitForTimeout(500)
  // The label has changed already, yet no film may show until the page is back in front.
  expect(await filmIn(beneath)).toBeUndefined()
  await page.goBack()
  await expect.poll(film(phone)).toBe('notes')
  await expectPlaying(phone)
})

test('a player that goes loads no more', async ({ page, phone }) => {
  const devtools = await page.context().newCDPSession(page)
  const films = new Set<string>()
  let bytes = 0
  devtools.on('Network.requestWillBeSent', ({ requestId, type }) => type === 'Media' && films.add(requestId))
  devtools.on('Network.dataReceived', ({ requestId, dataLength }) => (bytes += films.has(requestId) ? dataLength : 0))
  await devtools.send('Network.enable')
  await open(phone)
  await slowDown(page, 800, 50)
  await phone.press('怎样听一节课')
  await expectPlaying(phone)
  await phone.press('关闭播放器')
  await expect(video(phone)).toBeHidden()
  await page.waitForTimeout(300)
  const before = bytes
  expect(before).toBeGreaterThan(0)
  await page.waitForTimeout(1500)
  // What was on its way may still arrive; a film that went on loading would bring 75 KB.
  expect(bytes - before).toBeLessThan(10_000)
})

test('one end is told once', async ({ page, phone }) => {
  // Two seconds before the end of 120; the 400 ms after the first report leave time for a second
  // one to show up.
  await open(phone, 118)
  await phone.press('怎样听一节课')
  await expect.poll(() => told(phone)).toContain('ended 120')
  await page.waitForTimeout(400)
  expect((await told(phone)).filter((event) => event.startsWith('ended'))).toHaveLength(1)
})

test('on its way into full screen a video plays on, and tells nothing', async ({ phone }) => {
  await open(phone, 60)
  await phone.press('怎样听一节课')
  await expectPlaying(phone)
  const before = await told(phone)
  await phone.front.locator('.player-controls').click()
  await phone.press('全屏')
  await expect(phone.front.locator('.page-layers video')).toBeVisible()
  await expectPlaying(phone)
  // Cuts off what was told before the button was pressed. The seconds going by are no news, but a
  // pause or another start would mean that the move had been noticed.
  expect((await told(phone)).slice(before.length).filter((event) => !event.startsWith('timeupdate'))).toEqual([])
})
