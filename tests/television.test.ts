/*
 * Lets a lesson play on a television, which is another browser page at `/demo/tv`, while the phone
 * steers it. Phone and television find each other by the name of their Wi-Fi, so `watch` makes one
 * up and `switchOn` has to be given the same. After that the tests compare what `seen` reads from
 * the television's video with the position, sound and speed of the phone's own film. Both run in
 * real time, so most comparisons are polled and leave a few seconds of room.
 */
import type { Page } from '@playwright/test'
import { openAsOwner, PLAY, queued, takeAlong } from './downloads'
import { film, lesson, second, watchFromCloud } from './lessons'
import { expect, Phone, test, textOf } from './phone'

/** Phone and television in a Wi-Fi of their own. */
async function watch(phone: Phone): Promise<string> {
  // Televisions are looked up by Wi-Fi, so a random name keeps those of other tests out of the
  // list.
  const wifi = `宿舍 ${Math.random()}`
  // With this stored `currentSpeed` the phone's film runs at a `playbackRate` of 2, which the
  // first test expects back once casting has ended.
  await phone.store({ phone: { outcomes: { wifi } }, currentSpeed: 5 })
  await watchFromCloud(phone)
  // The film is paused before it is sent, yet the television is expected to start playing.
  await phone.press('暂停')
  await phone.press('投屏')
  await phone.expectPage('/packages/course/views/tv/tv')
  await expect(phone.front.getByText('正在搜索可投屏设备...')).toBeVisible()
  return wifi
}

async function switchOn(television: Page, wifi: string, name = '客厅电视'): Promise<void> {
  await television.goto('/demo/tv')
  await television.getByLabel('名称').fill(name)
  await television.getByLabel('Wi-Fi').fill(wifi)
  await television.getByRole('button', { name: '打开电视' }).click()
}

interface Seen {
  paused: boolean
  volume: number
  second: number
}

/**
 * A snapshot of one moment, with `second` as the video's `currentTime`. Poll it where the
 * television first has to react.
 */
const seen = (television: Page): Promise<Seen> =>
  television.locator('video').evaluate(({ paused, volume, currentTime }: HTMLVideoElement) => ({ paused, volume, second: currentTime }))

const isMuted = (phone: Phone): Promise<boolean> => film(phone).evaluate(({ muted }: HTMLVideoElement) => muted)

const rate = (phone: Phone): Promise<number> => film(phone).evaluate(({ playbackRate }: HTMLVideoElement) => playbackRate)

test('a lesson goes on on the television, which the phone steers in silence', async ({ context, phone }) => {
  const television = await context.newPage()
  const wifi = await watch(phone)
  await switchOn(television, wifi)
  await expect(phone.front.getByText(`当前WiFi: ${wifi}`)).toBeVisible()
  await phone.press('客厅电视')
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await expect.poll(async () => (await seen(television)).paused).toBe(false)
  expect(await isMuted(phone)).toBe(true)
  // While casting the phone runs at normal speed like the television, whatever speed was chosen;
  // otherwise the two would drift apart.
  expect(await rate(phone)).toBe(1)
  await phone.press('立即报名')
  // The television plays on for five seconds while another page is open. A phone that resumed
  // where it had left off would be about five seconds behind, more than the three allowed below.
  await phone.page.waitForTimeout(5000)
  await phone.page.goBack()
  await expect.poll(async () => Math.abs((await second(phone)) - (await seen(television)).second)).toBeLessThan(3)

  // The slider takes 50 as a share of the film, not as a second: both have to end up beyond second
  // 59.
  await phone.front.getByRole('slider', { name: '播放进度' }).fill('50')
  await expect.poll(async () => (await seen(television)).second).toBeGreaterThan(59)
  expect(await second(phone)).toBeGreaterThan(59)
  await phone.press('提高电视音量')
  // Compared loosely because a volume reached by adding steps need not be exactly 0.6 in floating
  // point.
  await expect.poll(async () => (await seen(television)).volume).toBeCloseTo(0.6)
  await phone.press('暂停')
  await expect.poll(async () => (await seen(television)).paused).toBe(true)

  await phone.press('停止投屏')
  expect(await isMuted(phone)).toBe(false)
  expect(await rate(phone)).toBe(2)
  await expect(television.getByText('客厅电视，等待投屏')).toBeVisible()
  await expect(phone.front.locator('.player-controls')).toBeVisible()
})

test('another lesson plays on the phone alone until it is sent to the television, which goes on meanwhile', async ({ context, phone }) => {
  const television = await context.newPage()
  await switchOn(television, await watch(phone))
  await phone.press('客厅电视')
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  // The first lesson must really be playing on the television before the phone turns to another
  // one.
  await expect.poll(async () => (await seen(television)).second).toBeGreaterThan(1)
  const [first, other] = [lesson(phone, '怎样刷题更有效'), phone.front.locator('.lesson-row', { hasText: '试听' }).last()]
  const name = await textOf(other.locator('b'))
  await other.click()
  await expect(phone.front.getByText('正在投屏：怎样刷题更有效')).toBeVisible()
  // The phone now plays a film of its own, so its sound has to be back although casting goes on.
  expect(await isMuted(phone)).toBe(false)
  const slider = phone.front.getByRole('slider', { name: '播放进度' })
  await expect(slider).toBeEnabled()
  await slider.fill('50')
  await expect.poll(() => second(phone)).toBeGreaterThan(59)
  // Moving the slider of this lesson must leave the television alone. It would be beyond second 59
  // had it followed.
  expect((await seen(television)).second).toBeLessThan(50)

  // Back there the phone goes on where the television is.
  await first.click()
  // `exact` tells the plain 正在投屏 from the notice that goes on with the title of another lesson.
  await expect(phone.front.getByText('正在投屏', { exact: true })).toBeVisible()
  await expect.poll(async () => Math.abs((await second(phone)) - (await seen(television)).second)).toBeLessThan(3)
  expect(await isMuted(phone)).toBe(true)

  await phone.page.waitForTimeout(1000)
  await other.click()
  await expect(slider).toBeEnabled()
  // Moved ahead before sending, so that the television can be seen to start from the phone's place
  // and not from the beginning.
  await slider.fill('50')
  await phone.press('投屏本节')
  await expect(phone.front.locator('.casting-controls')).toContainText(name)
  await expect.poll(async () => (await seen(television)).second).toBeGreaterThan(59)
  expect(await isMuted(phone)).toBe(true)

  // Where it was paused both go on.
  await phone.press('暂停')
  await expect.poll(async () => (await seen(television)).paused).toBe(true)
  // Looks at the first lesson and returns while the television is paused in the other one; coming
  // back must set both going again.
  await first.click()
  await expect(phone.front.getByText(`正在投屏：${name}`)).toBeVisible()
  await phone.page.waitForTimeout(1000)
  await other.click()
  await expect.poll(async () => (await seen(television)).paused).toBe(false)
})

test('who would send a lesson to a television that was switched off and on hears that it has to be chosen anew', async ({ context, page, phone }) => {
  const television = await context.newPage()
  const wifi = await watch(phone)
  await switchOn(television, wifi)
  await phone.press('客厅电视')
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await phone.front.locator('.lesson-row', { hasText: '试听' }).last().click()
  await expect(phone.front.getByText('正在投屏：怎样刷题更有效')).toBeVisible()
  // The reload switches the television off. Opened again with the same name and Wi-Fi it still
  // does not count as the one chosen before.
  await television.reload()
  await switchOn(television, wifi)
  await phone.press('投屏本节')
  await expect(page.getByText('请停止投屏后重新选择')).toBeVisible()
  // The way out that the message names: stop casting, then choose the television from the list
  // again.
  await phone.press('停止投屏')
  await phone.press('全屏')
  await phone.press('投屏')
  await phone.press('客厅电视')
  await expect.poll(async () => (await seen(television)).paused).toBe(false)
})

test('the phone follows its television, whatever keeps its own film back', async ({ context, phone }) => {
  const television = await context.newPage()
  await switchOn(television, await watch(phone))
  await phone.press('客厅电视')
  await expect.poll(async () => (await seen(television)).second).toBeGreaterThan(1)
  await expect.poll(() => second(phone)).toBeGreaterThan(1)
  // As during a call.
  await film(phone).evaluate((element: HTMLVideoElement) => {
    // `play` is replaced before the film is paused, so any attempt of the page to resume it is
    // refused, as a browser does when it does not allow playback.
    element.play = () => Promise.reject(new DOMException('', 'NotAllowedError'))
    element.pause()
  })
  await expect.poll(async () => (await seen(television)).second, { timeout: 15_000 }).toBeGreaterThan(8)
  // The button has to go by the television, which is playing, and not by the phone's own film,
  // which stands still.
  await expect(phone.front.getByRole('button', { name: '暂停' })).toBeVisible()
  // With its film unable to play, the phone can keep up just by taking its position from the
  // television.
  await expect.poll(async () => Math.abs((await second(phone)) - (await seen(television)).second)).toBeLessThan(3)
})

test('a television waits for the answer to a question as the phone does, and for what it has passed while that was elsewhere', async ({ context, page, phone }) => {
  // Triples the time limit, as the test waits for films to reach certain seconds.
  test.slow()
  const wifi = `宿舍 ${Math.random()}`
  await phone.store({ phone: { outcomes: { wifi } } })
  await page.route('**/videoQuestions?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // The first question of the real answer is used twice, at seconds 10 and 16: one for when the
    // lesson is in front, one to be passed while it is not.
    await route.fulfill({ json: { ...answer, data: [10, 16].map((showtime) => ({ ...answer.data[0], showtime })) } })
  })
  await openAsOwner(phone, `${PLAY}?id=110155&canplay=1`)
  await page.waitForTimeout(1000)
  await lesson(phone, '边听边答').click()
  await expect(lesson(phone, '边听边答')).toHaveAttribute('aria-current', 'true')
  await phone.press('全屏')
  await phone.press('暂停')
  await phone.press('投屏')
  const television = await context.newPage()
  await switchOn(television, wifi)
  await phone.press('客厅电视')
  const question = phone.front.getByRole('dialog', { name: '课堂练习' })
  await expect(question).toBeVisible({ timeout: 20_000 })
  // The question opens on the phone, but the television has to stop as well, and to go on when it
  // is skipped.
  await expect.poll(async () => (await seen(television)).paused).toBe(true)
  await phone.press('跳过')
  await expect.poll(async () => (await seen(television)).paused).toBe(false)

  await phone.press('评价课程')
  // Beyond 18 the television has certainly passed the second question, which nobody could answer
  // because the course page was not in front.
  await expect.poll(async () => (await seen(television)).second, { timeout: 15_000 }).toBeGreaterThan(18)
  await page.goBack()
  await expect(question).toBeVisible()
  await expect.poll(async () => (await seen(television)).paused).toBe(true)
  await phone.press('跳过')
  await expect.poll(async () => (await seen(television)).paused).toBe(false)
  // Answering late must not send either of them back: both go on from beyond the place of the
  // question.
  expect((await seen(television)).second).toBeGreaterThan(16)
  expect(await second(phone)).toBeGreaterThan(16)
})

test('after a reload the page with the televisions leads back to the lesson', async ({ page, phone }) => {
  await watch(phone)
  // The reload drops whatever the page with the televisions had been handed about the lesson, so
  // it has to give way to the lesson itself.
  await page.reload()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await expect(film(phone)).toBeVisible()
})

test('where there is no television the learner is told why, and also when it is switched off', async ({ context, phone }) => {
  test.slow()
  // Installed before the page loads, so that its timers can be run ahead. The 30 seconds of
  // searching then pass without waiting for them.
  await phone.page.clock.install()
  const wifi = await watch(phone)
  await phone.page.clock.runFor(30_000)
  await expect(phone.front.getByText('当前网络下暂未找到可投屏设备')).toBeVisible()

  const television = await context.newPage()
  await switchOn(television, wifi)
  // The search has to go on after it has reported finding nothing: two more seconds must be enough
  // to show a television that was switched on late.
  await phone.page.clock.runFor(2000)
  await expect(phone.front.getByRole('button', { name: '客厅电视' })).toBeVisible()
  await expect(phone.front.getByText('当前网络下暂未找到可投屏设备')).toHaveCount(0)
  await phone.press('刷新')
  await expect(phone.front.getByRole('button', { name: '客厅电视' })).toBeVisible()
  // Before the next search can miss it.
  await phone.page.route('**/demo/tv/found?*', (route) => route.abort())
  // With the search cut off, the list keeps the button of a television that is gone, and pressing
  // it has to end in the message about a failed connection.
  await television.close()
  await phone.press('客厅电视')
  await expect(phone.front.getByText('投屏连接失败')).toBeVisible()
})

test('the television chosen last plays, and stops with the app', async ({ context, page, phone }) => {
  const [kitchen, living] = [await context.newPage(), await context.newPage()]
  const wifi = await watch(phone)
  await switchOn(kitchen, wifi, '厨房电视')
  await switchOn(living, wifi)
  let reachKitchen = (): void => undefined
  // The function given to a promise runs at once, so `reachKitchen` is already the real resolver
  // when the route is set up.
  const isReached = new Promise<void>((resolve) => (reachKitchen = resolve))
  // Holds back the order to the kitchen, so that the one to the living room, though given later,
  // overtakes it.
  await phone.once('**/cast', async (route) => {
    await isReached
    await route.continue()
  })
  await phone.press('厨房电视')
  await phone.press('客厅电视')
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  // Listening begins before the held order is let go, as its response could otherwise pass
  // unnoticed.
  const answered = page.waitForResponse('**/cast')
  reachKitchen()
  await answered
  // The kitchen's order arrived last but was given first, so it must not leave that television
  // playing.
  await expect(kitchen.getByText('厨房电视，等待投屏')).toBeVisible()
  await expect.poll(async () => (await seen(living)).paused).toBe(false)

  // A reload ends the app in the ordinary way, and the television has to go back to waiting.
  await page.reload()
  await expect(living.getByText('客厅电视，等待投屏')).toBeVisible()
})

test('a television plays on while a locked phone ends the app, which goes on from there', async ({ context, page, phone }) => {
  const television = await context.newPage()
  await phone.signInAs('learner')
  await switchOn(television, await watch(phone))
  await phone.press('客厅电视')
  await expect.poll(async () => (await seen(television)).second).toBeGreaterThan(2)
  await page.evaluate(() => {
    // The page is in front and would report itself as visible. The property has to be replaced
    // before the event is sent, because listeners read it then.
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  const before = await second(phone)
  await page.waitForTimeout(5000)
  // A crash gives the page no chance to run its closing steps, unlike a reload. The navigation
  // never succeeds, so its error is swallowed, and the wait for the crash starts ahead of it.
  await Promise.all([page.waitForEvent('crash'), page.goto('chrome://crash').catch(() => undefined)])

  const next = new Phone(await context.newPage())
  await watchFromCloud(next)
  // Had `before` been 10, the new phone would have to pass 14: it must take the place of the
  // television, which played on for five seconds, not the last one the old phone knew.
  await expect.poll(() => second(next)).toBeGreaterThan(before + 4)
  expect((await seen(television)).paused).toBe(false)
})

test('a phone hears when another one takes its television over', async ({ context, page, phone }) => {
  const television = await context.newPage()
  const wifi = await watch(phone)
  await switchOn(television, wifi)
  await phone.press('客厅电视')
  await expect(phone.front.getByText('正在投屏')).toBeVisible()
  // The Wi-Fi name is unique to this test, so the first television found is the one in use.
  const { data } = await (await page.request.get('/demo/tv/found', { params: { wifi } })).json()
  // Sends a different film straight to the television, as another phone would, without the first
  // phone having any part in it.
  await page.request.post(`/demo/tv/${data[0].id}/cast`, { data: { address: '/static/videos/listen-480.mp4' } })
  await expect(phone.front.getByText('投屏连接失败')).toBeVisible({ timeout: 10_000 })
})

test('a lesson goes to no television before the phone knows where it lies', async ({ page, phone }) => {
  await watchFromCloud(phone)
  const cast = phone.front.getByRole('button', { name: '投屏' })
  await expect(cast).toBeEnabled()
  let answer = (): void => undefined
  const isTime = new Promise<void>((resolve) => (answer = resolve))
  // Keeps the answer about the film waiting until `answer` is called, so the state in between can
  // be looked at for as long as needed.
  await page.route('**/film?*', async (route) => {
    await isTime
    await route.continue()
  })
  await phone.press('下一节')
  // The button must not stay enabled from the lesson before, since there is no film yet to send
  // for the new one.
  await expect(cast).toBeDisabled()
  answer()
  await expect(cast).toBeEnabled()
})

const KEPT = '容易混淆的考点对比'

// Both phones take the same steps with a downloaded lesson and part ways at 投屏: one is led to a
// page of advice, the other to the search for televisions.
for (const { model, page: path, text } of [
  { model: 'Android', page: '/packages/course/views/tv/warn', text: '加密视频不可直接投屏， 请使用手机系统投屏功能' },
  { model: 'iPhone', page: '/packages/course/views/tv/tv', text: '正在搜索可投屏设备...' },
]) {
  test(`a lesson that an ${model} has brought along leads to what that phone can do with it`, async ({ context, phone }) => {
    test.slow()
    const wifi = `宿舍 ${Math.random()}`
    // The model must be stored before the app opens, because it decides which of the two pages
    // comes up.
    await phone.store({ phone: { model, outcomes: { airPlay: 'chosen', wifi } } })
    await openAsOwner(phone, `${PLAY}?id=110154&canplay=1`)
    await takeAlong(phone, KEPT)
    // The download has to be complete before the lesson is opened, or it would not be played from
    // the phone.
    await expect(queued(phone, KEPT)).toContainText('已下载', { timeout: 30_000 })
    await phone.page.goBack()
    await phone.page.goBack()
    await phone.expectPage(PLAY)
    await lesson(phone, KEPT).click()
    await expect(lesson(phone, KEPT)).toHaveAttribute('aria-current', 'true')
    await phone.press('全屏')
    await expect(phone.front.getByRole('button', { name: '弹幕' })).toHaveCount(0)
    await phone.press('投屏')
    await phone.expectPage(path)
    await expect(phone.front.getByText(text)).toBeVisible()
    // The advice is where this model's way ends; there is no list of televisions to go on with.
    if (model === 'Android') return
    await switchOn(await context.newPage(), wifi)
    await phone.press('客厅电视')
    // Even where televisions are listed, they do not take a downloaded lesson. AirPlay does, and
    // leads back to the lesson.
    await expect(phone.page.getByText('请使用手机系统投屏功能')).toBeVisible()
    await phone.press('AirPlay')
    await phone.expectPage(PLAY)
  })
}
