/*
 * Drives the course player the way a finger would, with taps, drags and swipes, and judges the
 * outcome by the video element itself: its clock, pause flag, speed, address and size on the
 * screen. A film is started first, by tapCourse or from a lesson's row, and a tap on the picture
 * brings up the controls that are then pressed or dragged. Routes that hold back or alter answers
 * are set before the request they are meant for. Since the film runs on while a test works,
 * seconds are compared with bounds.
 */
import { filmIn } from './films'
import { expect, test, type Phone } from './phone'

const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const TASK_COURSE = 110155

const video = (phone: Phone) => phone.front.locator('video')
const second = (phone: Phone): Promise<number> => video(phone).evaluate((element: HTMLVideoElement) => element.currentTime)
/**
 * Gives back a function, not an answer, so that expect.poll can ask again and again; a single look
 * needs a second pair of brackets, as in isPaused(phone)().
 */
const isPaused = (phone: Phone) => (): Promise<boolean> => video(phone).evaluate((element: HTMLVideoElement) => element.paused)
const controls = (phone: Phone) => phone.front.locator('.player-controls')
const tapPicture = (phone: Phone, clickCount = 1) => controls(phone).click({ clickCount })

/** Drags the thumb from where it is; in a turned player along the screen's height. `held`: before the finger lets go. */
async function drag(phone: Phone, to: number, from = 0, { label = '播放进度', held = async () => {} } = {}): Promise<void> {
  const slider = phone.front.locator('.player-slider', { has: phone.page.getByRole('slider', { name: label }) })
  // Controls that have just come aren't awake yet.
  await slider.hover()
  const { x, y, width, height } = (await slider.locator('.track').boundingBox())!
  // A box higher than wide means a turned player, where parts count downwards from the top. With a
  // track 300 wide at x 40, part 0.5 is x 190; with one 600 high at y 100, it is y 400.
  const at = (part: number): [number, number] => (height > width ? [x + width / 2, y + height * part] : [x + width * part, y + height / 2])
  await phone.page.mouse.move(...at(from))
  await phone.page.mouse.down()
  await phone.page.mouse.move(...at((from + to) / 2))
  await phone.page.mouse.move(...at(to))
  await held()
  await phone.page.mouse.up()
}

/** From the home tab: after a tap films may start by themselves. */
async function tapCourse(phone: Phone): Promise<void> {
  await phone.open()
  await phone.front.getByRole('button', { name: '《建设工程项目管理》精讲班' }).click()
  await phone.expectPage(DETAIL)
  await expectPlaying(phone)
}

async function expectPlaying(phone: Phone): Promise<void> {
  // Reads the clock once and waits until it is more than 0.2 s further, so a film that is paused
  // or stuck fails when the poll runs out. After a jump back it waits for the old second to be
  // passed.
  const before = await second(phone)
  await expect.poll(() => second(phone)).toBeGreaterThan(before + 0.2)
}

test('a learner steers the video, upright and on its side, and the back key leaves only full screen', async ({ page, phone }) => {
  await tapCourse(phone)
  await tapPicture(phone)
  await phone.press('暂停')
  await expect.poll(isPaused(phone)).toBe(true)
  // The film lasts 120 seconds, so half the track is second 60; the bounds leave five seconds on
  // either side for an imprecise finger.
  await drag(phone, 0.5)
  await expect.poll(() => second(phone)).toBeGreaterThan(55)
  expect(await second(phone)).toBeLessThan(65)
  await phone.press('播放')
  await expectPlaying(phone)

  await phone.press('全屏')
  const { width, height } = (await video(phone).boundingBox())!
  expect([width, height]).toEqual([375, 812])
  await expectPlaying(phone)
  await tapPicture(phone)
  await drag(phone, 0.25, 0.5)
  await expect.poll(() => second(phone)).toBeLessThan(40)

  await phone.press('锁定')
  // Locked, a double tap may neither stop the film nor bring the pause button. The same double tap
  // after unlocking does pause, which shows that the lock made the difference.
  await tapPicture(phone, 2)
  await expect(phone.front.getByRole('button', { name: '暂停' })).toHaveCount(0)
  await expectPlaying(phone)
  await phone.press('解锁')
  await tapPicture(phone, 2)
  await expect.poll(isPaused(phone)).toBe(true)

  await page.goBack()
  await phone.expectPage(DETAIL)
  await expect.poll(async () => (await video(phone).boundingBox())!.width).toBe(375)
  expect((await video(phone).boundingBox())!.height).toBeLessThan(250)
  await expect(phone.front.getByRole('button', { name: '目录' })).toBeVisible()

  // By Esc or a gesture the browser ends it without asking.
  await tapPicture(phone)
  await phone.press('全屏')
  // Full screen is entered asynchronously, and exitFullscreen is rejected while no element is in
  // it.
  await page.waitForFunction(() => document.fullscreenElement)
  await page.evaluate(() => document.exitFullscreen())
  // The width is 375 in full screen as well as on the page, so the height tells them apart: 812
  // against less than 250.
  await expect.poll(async () => (await video(phone).boundingBox())!.height).toBeLessThan(250)
  await phone.expectPage(DETAIL)
})

test('a double tap anywhere on the picture is a pause, whatever controls its first tap brings', async ({ page, phone }) => {
  await tapCourse(phone)
  // Clicks at a point of the screen and not on an element, so the second tap hits whatever the
  // first has brought up there.
  const tapTwice = async (x: number, y: number): Promise<void> => {
    await page.mouse.click(x, y)
    await page.waitForTimeout(100)
    await page.mouse.click(x, y)
  }
  const pausesAt = async (x: number, y: number): Promise<void> => {
    const before = await second(phone)
    await tapTwice(x, y)
    await expect.poll(isPaused(phone)).toBe(true)
    // A second tap that reached the progress track would have made the film leap; one that reached
    // the button for the next lesson would show below as another film.
    expect(await second(phone)).toBeLessThan(before + 2)
    expect((await video(phone).boundingBox())!.width).toBe(width)
    await expect.poll(() => filmIn(video(phone))).toBe('listen')
    await page.waitForTimeout(500)
    await tapTwice(x, y)
    await expectPlaying(phone)
    await page.waitForTimeout(500)
  }
  const { x, y, height, width } = (await video(phone).boundingBox())!
  await pausesAt(x + width / 2, y + height - 20)
  await pausesAt(x + width - 20, y + height - 20)

  await tapPicture(phone)
  await phone.press('全屏')
  await tapPicture(phone)
  // The button can be measured only while the controls are up. The tap after it hides them again,
  // so that pausesAt begins with a bare picture and its own first tap brings the button under the
  // second.
  const next = (await phone.front.getByRole('button', { name: '下一节' }).boundingBox())!
  await page.waitForTimeout(500)
  await tapPicture(phone)
  await page.waitForTimeout(500)
  await pausesAt(next.x + next.width / 2, next.y + next.height / 2)
})

test('a film whose address has expired plays on from a new one, also in full screen', async ({ page, phone }) => {
  // Addresses from the latest answer of playUrls. Until one has come, and after expire has emptied
  // the list, no film gets through.
  let valid: string[] = []
  await page.route('**/playUrls?*', async (route) => {
    const response = await route.fetch()
    valid = (await response.json()).data.map(({ playURL }: { playURL: string }) => playURL)
    await route.fulfill({ response })
  })
  await page.route('**/*.mp4?*', (route) => (valid.includes(route.request().url()) ? route.continue() : route.fulfill({ status: 403 })))
  const retry = phone.front.getByRole('button', { name: '视频加载失败，点击重试' })
  const expire = async (to: number): Promise<void> => {
    valid = []
    // What the browser has loaded already it goes on playing.
    await video(phone).evaluate((element: HTMLVideoElement, time) => {
      const { src } = element
      // Setting the same address again makes the element drop what it has loaded and ask anew,
      // which now ends in a 403.
      element.src = src
      // With nothing loaded yet, the element keeps this second as its place to start from, and the
      // retry must come back to it: 30, later 60.
      element.currentTime = time
    }, to)
    await expect(retry).toBeVisible()
  }
  await tapCourse(phone)
  await expire(30)
  await retry.click()
  await expectPlaying(phone)
  expect(await second(phone)).toBeGreaterThanOrEqual(30)

  await tapPicture(phone)
  await phone.press('全屏')
  await expire(60)
  await retry.click()
  await expectPlaying(phone)
  expect(await second(phone)).toBeGreaterThanOrEqual(60)
  expect((await video(phone).boundingBox())!.height).toBe(812)
})

test('speed and definition are chosen in full screen, and hold for the next lessons', async ({ page, phone }) => {
  const plays = (): Promise<[number, string]> =>
    video(phone).evaluate((element: HTMLVideoElement) => [element.playbackRate, new URL(element.src).pathname])
  await tapCourse(phone)
  await expect.poll(plays).toEqual([1, '/static/videos/listen-480.mp4'])
  await tapPicture(phone)
  await phone.press('全屏')
  await tapPicture(phone)
  await phone.press('倍速')
  await phone.press('1.5X')
  await page.waitForTimeout(500)
  await expect(phone.front.getByRole('status', { name: '加载中' })).toHaveCount(0)
  await drag(phone, 0.5)
  await expect.poll(() => second(phone)).toBeGreaterThan(55)
  await phone.press('高清')
  await phone.press('流畅')
  // Loading another source sets an element's playbackRate back to its default, so the 1.5 has to
  // be applied again to the 360 film.
  await expect.poll(plays).toEqual([1.5, '/static/videos/listen-360.mp4'])
  await expect.poll(() => second(phone)).toBeGreaterThan(55)

  await phone.press('选集')
  await expect(phone.front.getByRole('button', { name: '怎样听一节课' })).toHaveAttribute('aria-current', 'true')
  await phone.press('怎样做课堂笔记')
  await expect.poll(() => filmIn(video(phone))).toBe('notes')
  expect(await plays()).toEqual([1.5, '/static/videos/notes-360.mp4'])
  await expectPlaying(phone)
  // An article, which needs the screen upright.
  await phone.press('下一节')
  await phone.expectPage('/packages/home/pages/newsDetail/newsDetail')
  await expect(phone.front.getByRole('heading', { name: /备考时间表/, level: 2 })).toBeVisible()
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '目录' })).toBeVisible()

  // A reload clears what the page holds in memory, so speed, definition and lesson must come from
  // somewhere that outlasts it.
  await page.reload()
  await expect.poll(plays).toEqual([1.5, '/static/videos/notes-360.mp4'])
})

test('while another definition is on its way, the film keeps its picture and its place, and can be dragged', async ({ page, phone }) => {
  let arrive = (): void => undefined
  // The promise runs its function at once, so from here on arrive lets the held requests go; those
  // that come after it pass without waiting.
  const late = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/listen-360.mp4?*', async (route) => (await late, route.continue()))
  await tapCourse(phone)
  await tapPicture(phone)
  await drag(phone, 0.25)
  await expect.poll(() => second(phone)).toBeGreaterThan(29)
  await phone.press('全屏')
  await tapPicture(phone)
  await phone.press('高清')
  await phone.press('流畅')
  await expect(video(phone)).toHaveAttribute('src', /360/)
  const still = phone.front.locator('.player canvas')
  await expect(still).toBeVisible()
  expect(await filmIn(still)).toBe('listen')
  const times = phone.front.locator('.player-controls .position, .player-controls .duration')
  await expect(times).toHaveText([/^00:3\d$/, '02:00'])
  // The thumb stands at 0.25. At 0.75 of 120 seconds the time reads 01:30, or 01:29 if the finger
  // falls a little short, and it must do so while the finger is still down.
  await drag(phone, 0.75, 0.25, { held: () => expect(times).toHaveText([/^01:(29|30)$/, '02:00']) })
  arrive()
  await expectPlaying(phone)
  await expect(still).toBeHidden()
  expect(await second(phone)).toBeGreaterThan(88)
})

/** How loud the film is, and how dark the shade over it. */
const levels = (phone: Phone): Promise<number[]> =>
  video(phone).evaluate((element: HTMLVideoElement) => [element.volume, Number(getComputedStyle(element.parentElement!.querySelector('.video-shade')!).opacity)])

test('a finger moves over the film to another second, less light and less sound, which no other player keeps', async ({ page, phone }) => {
  const swipe = async (from: [number, number], to: [number, number]): Promise<void> => {
    const { x, y, width, height } = (await video(phone).boundingBox())!
    await page.mouse.move(x + width * from[0], y + height * from[1])
    await page.mouse.down()
    await page.mouse.move(x + width * to[0], y + height * to[1], { steps: 5 })
    await page.mouse.up()
  }
  await tapCourse(phone)
  await swipe([0.2, 0.5], [0.7, 0.5])
  await expect.poll(() => second(phone)).toBeGreaterThan(55)
  await expectPlaying(phone)
  expect(await levels(phone)).toEqual([1, 0])
  await swipe([0.2, 0.3], [0.2, 0.6])
  await swipe([0.8, 0.3], [0.8, 0.6])
  const [volume, shade] = await levels(phone)
  expect(volume).toBeLessThan(0.8)
  expect(shade).toBeGreaterThan(0.2)
  await phone.press('返回')
  await phone.front.getByRole('button', { name: '《建设工程项目管理》精讲班' }).click()
  await phone.expectPage(DETAIL)
  await expectPlaying(phone)
  // Coming back to the course makes a new player at full volume and without shade; the next test
  // shows that a change of lesson inside one player keeps both.
  expect(await levels(phone)).toEqual([1, 0])
})

test('brightness and volume are set in full screen, and hold for the next lesson', async ({ phone }) => {
  await tapCourse(phone)
  await tapPicture(phone)
  await phone.press('全屏')
  await tapPicture(phone)
  await phone.press('更多设置')
  expect(await levels(phone)).toEqual([1, 0])
  await drag(phone, 0.5, 1, { label: '音量' })
  await drag(phone, 0, 1, { label: '亮度' })
  const [volume, shade] = await levels(phone)
  expect(volume).toBeCloseTo(0.5, 1)
  expect(shade).toBeGreaterThan(0.5)
  // Something can still be seen.
  expect(shade).toBeLessThan(0.95)
  await phone.page.goBack()
  await phone.front.getByRole('button', { name: '目录' }).click()
  await phone.front.locator('.lesson-row', { hasText: '怎样做课堂笔记' }).click()
  await expect.poll(() => filmIn(video(phone))).toBe('notes')
  expect(await levels(phone)).toEqual([volume, shade])
})

test('a question holds the film whatever starts it, and leaves who has chosen another lesson alone', async ({ page, phone }) => {
  await page.route('**/videoQuestions?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // One row becomes two questions, at seconds 3 and 5, so the second is due soon after the first
    // has been skipped. A lesson without a question keeps its empty list.
    const [row] = answer.data
    await route.fulfill({ json: { ...answer, data: row ? [{ ...row, showtime: 3 }, { ...row, showtime: 5 }] : [] } })
  })
  await phone.open(`${DETAIL}?id=${TASK_COURSE}`)
  await phone.front.getByRole('button', { name: '目录' }).click()
  await phone.front.locator('.lesson-row', { hasText: '怎样听一节课' }).click()
  const question = phone.front.getByRole('dialog', { name: '课堂练习' })
  await expect(question).toBeVisible()
  // Starts the element itself, past the player's buttons. Its promise is rejected when the pause
  // comes before playing has begun, and that is no failure here.
  await video(phone).evaluate((element: HTMLVideoElement) => element.play().catch(() => undefined))
  await expect.poll(isPaused(phone)).toBe(true)
  expect(await second(phone)).toBeLessThan(4)
  await phone.press('跳过')

  // Holds the new lesson's address back until the old film has passed 5.5. The question due at 5
  // must therefore not stop it: a stopped film would never get there, and the poll would fail.
  await page.route('**/playUrls*', async (route) => {
    await expect.poll(() => second(phone)).toBeGreaterThan(5.5)
    await route.continue()
  })
  await phone.front.locator('.lesson-row', { hasText: '怎样做课堂笔记' }).click()
  await expect.poll(() => filmIn(video(phone))).toBe('notes')
  await expect(question).toBeHidden()
})

test('a task lets nobody skip ahead, and asks until the answer is right, also after a hiccup of the school', async ({ page, phone }) => {
  test.setTimeout(60_000)
  // For six seconds the questions can't be had, so the list has to be asked for again before the
  // question can appear.
  const until = Date.now() + 6000
  await page.route('**/videoQuestions?*', (route) => (Date.now() < until ? route.fulfill({ status: 502 }) : route.continue()))
  await phone.open(`${DETAIL}?id=${TASK_COURSE}`)
  await phone.front.getByRole('button', { name: '目录' }).click()
  await phone.front.locator('.lesson-row', { hasText: '怎样听一节课' }).click()
  await expectPlaying(phone)
  await tapPicture(phone)
  await drag(phone, 0.5)
  await expect(page.getByText('课程完成前，禁止拖动！')).toBeVisible()
  expect(await second(phone)).toBeLessThan(10)

  const question = phone.front.getByRole('dialog', { name: '课堂练习' })
  await expect(question).toBeVisible({ timeout: 15_000 })
  expect(await isPaused(phone)()).toBe(true)
  // Also on a phone on its side nothing has to be scrolled to.
  await page.setViewportSize({ width: 812, height: 375 })
  for (const part of [question.getByRole('heading'), ...(await question.getByRole('radio').all()), question.getByRole('button', { name: '提交' })]) {
    await expect(part).toBeInViewport({ ratio: 1 })
  }
  await page.setViewportSize({ width: 375, height: 812 })
  await phone.press('提交')
  await expect(page.getByText('至少选择一项')).toBeVisible()
  await question.getByRole('radio', { name: '看一遍目录' }).click()
  await phone.press('提交')
  await expect(question.getByText('回答正确')).toBeVisible()
  await phone.press('继续播放')
  await expectPlaying(phone)

  await phone.press('全屏')
  await tapPicture(phone)
  await drag(phone, 0.9, 0.1)
  // In a turned picture messages are turned as well.
  const message = (await page.getByText('课程完成前，禁止拖动！').boundingBox())!
  // Upright, a line of text is wider than high. Here the box must be more than twice as high as
  // wide.
  expect(message.height).toBeGreaterThan(message.width * 2)
  await phone.press('倍速')
  await phone.press('2.0X')
  await expect(question).toBeVisible({ timeout: 20_000 })
  await expect(phone.front.getByRole('button', { name: '跳过' })).toBeHidden()
  await question.getByRole('checkbox', { name: '一次只听一个知识点' }).click()
  await phone.press('提交')
  await expect(question.getByText('回答错误')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '继续播放' })).toBeHidden()
  await phone.press('回放知识点')
  await expect(question).toBeHidden()
  // The replay has taken the film back, so the same question becomes due a second time, and
  // without the tick from the first try.
  expect(await second(phone)).toBeLessThan(22)
  await expect(question).toBeVisible({ timeout: 15_000 })
  await expect(question.getByRole('checkbox', { checked: true })).toHaveCount(0)
})
