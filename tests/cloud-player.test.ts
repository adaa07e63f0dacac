/*
 * Drives the course player and judges it by what the video element reports: its second, its
 * source, its volume and the film recognised in it. Nearly every test signs in as the owner, opens
 * a course, starts a lesson by its name and then steers by button, swipe or jump. Routes are
 * delayed, aborted or rewritten to bring about slow lines, lapsed sessions and unusable accounts.
 * A place in a film is checked against a range, as playback runs on while the test looks.
 */
import { PASSWORD } from '../demo/data/members'
import { filmIn } from './films'
import { film, jump, lesson, records, second } from './lessons'
import { expect, Phone, test } from './phone'

const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LOGIN = '/packages/shop/pages/users/login/index'
/** All of its lessons lie in the video cloud. */
const COURSE = 110154
const TASK_COURSE = 110155

/** A trial; one in all definitions and with a sound track; one without; and one that can't be played yet. */
const TRIAL = '怎样刷题更有效'
const LISTEN = '容易混淆的考点对比'
const NOTES = '典型例题带练'
const WAITING = '本周错题讲评'
/** Comes before that one. */
const LAST = '答题时间怎样分配'
/** Has no picture. */
const TALK = '路上听'
/** With questions, in the task course. */
const TASK = 11015514

/**
 * Takes one reading of the second and polls until it has grown by more than 0.2, so a film that
 * merely stands at a plausible place fails after 10 seconds.
 */
async function expectPlaying(phone: Phone): Promise<void> {
  const before = await second(phone)
  await expect.poll(() => second(phone), { timeout: 10_000 }).toBeGreaterThan(before + 0.2)
}

/**
 * Hands back the account, which a test needs to sign the same member in again on another phone or
 * after the session has ended.
 */
async function openAsOwner(phone: Phone, id: number): Promise<string> {
  const { account } = await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${id}&canplay=1`)
  return account
}

/**
 * Asks for both the mark in the list and a running film, as the mark alone doesn't prove that
 * anything plays.
 */
async function play(phone: Phone, name: string): Promise<void> {
  await phone.page.waitForTimeout(1000)
  await lesson(phone, name).click()
  await expect(lesson(phone, name)).toHaveAttribute('aria-current', 'true')
  await expectPlaying(phone)
}

/** By the axes of the player, which lies on its side: parts of its width and height. */
async function swipe({ page }: Phone, from: [number, number], to: [number, number], held = async () => {}): Promise<void> {
  const { width, height } = page.viewportSize()!
  // A quarter turn: the player's x runs down the viewport, and its y from right to left. In a
  // viewport of 375 by 812, [0.2, 0.5] becomes [187.5, 162.4].
  const at = ([x, y]: [number, number]): [number, number] => [width * (1 - y), height * x]
  await page.mouse.move(...at(from))
  await page.mouse.down()
  await page.mouse.move(...at(to), { steps: 5 })
  // Runs while the button is still down, for what can be seen only during the swipe.
  await held()
  await page.mouse.up()
}

/** A finger goes a little ahead, and another one touches the far end of the picture meanwhile. */
async function touchTwice({ page }: Phone): Promise<void> {
  // Playwright's mouse has a single pointer, so two fingers need the DevTools protocol. The index
  // of a place serves as its id, which keeps the first finger at id 0 when the second one joins.
  const fingers = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((y, id) => ({ x: 187, y, id })) })
  await touch('touchStart', 200)
  await touch('touchMove', 215)
  // Measured from the first finger's start, this place lies 500 of 812 pixels ahead, which on a
  // film of two minutes would be a swipe of some 74 seconds. The first finger itself has gone only
  // 15 pixels.
  await touch('touchStart', 215, 700)
  await touch('touchMove', 215, 705)
  await touch('touchEnd', 215)
  await touch('touchEnd')
}

async function fillScreen(phone: Phone): Promise<void> {
  await phone.press('全屏')
  // Swipes are counted in parts of the whole viewport, so they may begin only when the film, lying
  // on its side, has reached the full 812.
  await expect.poll(async () => (await film(phone).boundingBox())!.height).toBe(812)
}

/**
 * Sound is the element's volume; light is read from the opacity of the shade beside the film. [1,
 * 0] therefore means full sound and full light.
 */
const levels = (phone: Phone): Promise<number[]> =>
  film(phone).evaluate((element: HTMLVideoElement) => [element.volume, Number(getComputedStyle(element.parentElement!.querySelector('.video-shade')!).opacity)])

test('a guest watches a trial, and swipes over it to another second, less light and less sound', async ({ phone }) => {
  await phone.open(`${DETAIL}?id=${COURSE}`)
  await phone.front.getByRole('button', { name: '目录' }).click()
  await play(phone, TRIAL)
  expect(await filmIn(film(phone))).toBe('exercises')
  await fillScreen(phone)
  // From 0.2 to 0.7 is half the width, and half of a two-minute film is 60 seconds: hence the
  // readout in minute 01 during the swipe and a second above 59 after it.
  await swipe(phone, [0.2, 0.5], [0.7, 0.5], () => expect(phone.front.getByText(/^01:\d\d \/ 02:00/)).toBeVisible())
  await expect.poll(() => second(phone)).toBeGreaterThan(59)
  await expectPlaying(phone)
  await touchTwice(phone)
  expect(await second(phone)).toBeLessThan(90)
  expect(await levels(phone)).toEqual([1, 0])
  // One swipe down on each side of the picture, by 0.3 of its height. Both levels are read only
  // afterwards, and kept to show that the lock leaves them alone.
  await swipe(phone, [0.2, 0.3], [0.2, 0.6])
  await swipe(phone, [0.8, 0.3], [0.8, 0.6])
  const [volume, shade] = await levels(phone)
  expect(volume).toBeLessThan(0.7)
  expect(shade).toBeGreaterThan(0.2)

  const controls = phone.front.locator('.player-controls')
  await expect(controls).toContainClass('shown')
  // A long press is no tap.
  await controls.click({ delay: 1100 })
  await expect(controls).toContainClass('shown')
  await phone.press('锁定')
  const before = await second(phone)
  // Unlocked, this swipe back over half the width would take about a minute off, so a second no
  // lower than `before` proves that it was ignored.
  await swipe(phone, [0.7, 0.5], [0.2, 0.5])
  await swipe(phone, [0.2, 0.3], [0.2, 0.6])
  expect(await second(phone)).toBeGreaterThanOrEqual(before)
  expect(await levels(phone)).toEqual([volume, shade])
  // Here a double tap counts also while all is locked.
  await controls.click({ clickCount: 2 })
  await expect.poll(() => film(phone).evaluate((element: HTMLVideoElement) => element.paused)).toBe(true)
})

test('a lesson keeps its second in another definition, on another phone and in the other player', async ({ browser, phone }) => {
  // Triples the time limit, as the test goes through two phones and both players.
  test.slow()
  const account = await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  await fillScreen(phone)
  await swipe(phone, [0.2, 0.5], [0.7, 0.5])
  await expect.poll(() => second(phone)).toBeGreaterThan(59)
  // Whoever chooses another definition goes on watching.
  await phone.press('暂停')
  await phone.press('高清')
  await phone.press('超清')
  await expect(film(phone)).toHaveAttribute('src', /listen-720/)
  await expectPlaying(phone)
  // Above 59 and below 75: the new file has taken up the old place, and neither begun at zero nor
  // leapt ahead.
  expect(await second(phone)).toBeGreaterThan(59)
  expect(await second(phone)).toBeLessThan(75)
  // The first step back only leaves full screen; the second leaves the player.
  await phone.page.goBack()
  await phone.page.goBack()

  // A page taken from `browser` has a context of its own and shares no storage with the first one,
  // so the lesson's place can reach it only through the school.
  const other = new Phone(await browser.newPage())
  await other.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await other.open()
  // The school hears of it as the app closes, and may still have to.
  await expect.poll(async () => (await records(other, COURSE)).filter(({ playTime }) => playTime > 57)).toHaveLength(1)
  await other.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expect.poll(() => second(other)).toBeGreaterThan(57)
  expect(await second(other)).toBeLessThan(80)
  // Going on elsewhere must not leave a second record with such a place beside the first.
  expect((await records(other, COURSE)).filter(({ playTime }) => playTime > 50)).toHaveLength(1)

  await other.press('兼容模式')
  // The button names the mode that it leads to, so 标准模式 appears once the other player is in use.
  await expect(other.front.getByRole('button', { name: '标准模式' })).toBeVisible()
  await expect(other.front.getByRole('button', { name: '截图' })).toHaveCount(0)
  await expect(other.front.locator('.player-controls')).toContainClass('shown')
  await expect.poll(() => second(other)).toBeGreaterThan(57)
  expect(await second(other)).toBeLessThan(80)
  await other.page.reload()
  // Both the choice of player and the place in the lesson have to outlast a reload.
  await expect(other.front.getByRole('button', { name: '标准模式' })).toBeEnabled()
  await expect.poll(() => second(other)).toBeGreaterThan(57)
})

test('a slow line shows its speed, and without a session the player says so until the network is back', async ({ context, page, phone }) => {
  await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  const devtools = await context.newCDPSession(page)
  // Throughput is in bytes per second. At 3000 the film can't start soon, which leaves time to see
  // the loading text; -1 further down lifts the limit again.
  const slow = { offline: false, latency: 600, downloadThroughput: 3000, uploadThroughput: 3000 }
  await devtools.send('Network.emulateNetworkConditions', slow)
  await page.waitForTimeout(1000)
  await lesson(phone, NOTES).click()
  await expect(phone.front.getByText(/^加载中\.\.\.\d+KB\/s$/)).toBeVisible({ timeout: 15_000 })
  await devtools.send('Network.emulateNetworkConditions', { ...slow, latency: 0, downloadThroughput: -1, uploadThroughput: -1 })
  await expectPlaying(phone)

  // Only the request for the session fails here, while the rest of the network works. The player
  // then has to give its message and offer the play button again.
  await page.route('**/getCCSdkSid?*', (route) => route.abort())
  await page.waitForTimeout(1000)
  await lesson(phone, LISTEN).click()
  await expect(page.getByText('播放器获取sid失败, 请检查网络')).toBeVisible({ timeout: 15_000 })
  await expect(phone.front.getByRole('button', { name: '播放', exact: true })).toBeVisible()
  // With the whole network gone the next lesson is expected to keep loading at 0KB/s, and to start
  // later without another tap.
  await context.setOffline(true)
  await page.waitForTimeout(1000)
  await lesson(phone, NOTES).click()
  await expect(phone.front.getByText('加载中...0KB/s')).toBeVisible()
  // Has to go before the network returns, or a new request for the session could still run into
  // the abort.
  await page.unroute('**/getCCSdkSid?*')
  await context.setOffline(false)
  await expectPlaying(phone)
  await expect.poll(() => filmIn(film(phone))).toBe('notes')
})

test('a lesson waits neither for its address elsewhere nor for the school’s settings', async ({ page, phone }) => {
  await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  // The reload below gets no answer from getOrgInfo, so the test first makes sure that this visit
  // has stored its accounts.
  await expect.poll(() => phone.stored('lastAccounts')).toBeTruthy()
  // A handler that neither answers nor aborts leaves the request pending. An abort would be
  // another case, as the app would learn of the failure.
  await page.route(/playUrls|getOrgInfo/, () => undefined)
  await page.reload()
  await expectPlaying(phone)
})

for (const model of ['Android', 'iPhone']) {
  test(`on an ${model} a lesson goes on as sound alone where it has a track of its own`, async ({ page, phone }) => {
    await phone.store({ phone: { model } })
    await openAsOwner(phone, COURSE)
    await play(phone, LISTEN)
    const before = await second(phone)
    await phone.press('音频播放')
    await expect(film(phone)).toHaveAttribute('src', /listen\.m4a/)
    await expectPlaying(phone)
    // Rounded down because the sound may start at a whole second: left at 12.7, it may go on at
    // 12.
    expect(await second(phone)).toBeGreaterThanOrEqual(Math.floor(before))
    await phone.press('视频播放')
    await expect.poll(() => filmIn(film(phone))).toBe('listen')

    // The next one follows by itself.
    await jump(phone, 118)
    await expect(lesson(phone, NOTES)).toHaveAttribute('aria-current', 'true', { timeout: 10_000 })
    await expectPlaying(phone)
    await phone.press('音频播放')
    await expect(page.getByText('无音频文件')).toBeVisible()
  })
}

test('who listens goes on listening, and neither a swipe nor a lost answer costs anybody their place', async ({ page, phone }) => {
  let sound = ''
  await page.route('**/film?*', async (route) => {
    const film = await (await route.fetch()).json()
    // Keeps the first sound address that isn't empty and lends it to each film, with the film's
    // title behind a `#`. So NOTES, which has no track of its own, can be listened to as well, and
    // the source still tells which lesson is meant. The part behind `#` is not sent to the server.
    sound ||= film.audio
    await page.waitForTimeout(1500)
    await route.fulfill({ json: { ...film, audio: `${sound}#${film.title}` } })
  })
  await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  await jump(phone, 60)
  await phone.press('音频播放')
  await expectPlaying(phone)
  await play(phone, NOTES)
  await expect(film(phone)).toHaveAttribute('src', new RegExp(`m4a.*${NOTES}`))

  await phone.once('**/film?*', (route) => route.abort())
  // Set up before the tap, as a request that has already gone out would be missed and the wait
  // would run into its timeout.
  const asked = page.waitForRequest('**/film?*')
  await page.waitForTimeout(1000)
  await lesson(phone, LISTEN).click()
  await asked
  // The swipe comes right after the request, before the player can have the film's address. LISTEN
  // was left at about 60, so more than 57 at the end means that neither the swipe nor the aborted
  // answer has cost its place.
  await page.mouse.move(100, 120)
  await page.mouse.down()
  await page.mouse.move(160, 120, { steps: 4 })
  await page.mouse.up()
  await expectPlaying(phone)
  expect(await second(phone)).toBeGreaterThan(57)
})

// The swipe goes over the picture and the slider is dragged lower down, both with the player
// upright. At second 117 the film is about to run out under the held finger.
for (const [what, y, from, to] of [['swipe', 120, 150, 130], ['slider', 190, 200, 210]] as const) {
  test(`a ${what} that is held until the next lesson plays leads nowhere there`, async ({ page, phone }) => {
    await openAsOwner(phone, COURSE)
    await play(phone, LISTEN)
    await jump(phone, 117)
    await page.waitForTimeout(500)
    await page.mouse.move(from, y)
    await page.mouse.down()
    await page.mouse.move(to, y, { steps: 4 })
    // Shows that the drag has taken hold and aims at 0:20 or later. The second below 15 at the end
    // therefore proves that letting go didn't carry this aim into the next lesson.
    await expect(phone.front.locator('.position')).toHaveText(/^0[01]:[2-5]\d$/)
    await expect(lesson(phone, NOTES)).toHaveAttribute('aria-current', 'true', { timeout: 10_000 })
    await expectPlaying(phone)
    await page.mouse.up()
    await expectPlaying(phone)
    expect(await second(phone)).toBeLessThan(15)
  })
}

test('a lesson without a picture shows its cover, and offers nothing that a picture needs', async ({ page, phone }) => {
  await openAsOwner(phone, COURSE)
  const cover = phone.front.locator('.video-poster')
  await play(phone, TALK)
  await expect(cover).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '截图' })).toHaveCount(0)
  // Asking for the picture of a lesson that has none only brings a message.
  await phone.press('视频播放')
  await expect(page.getByText('无视频文件')).toBeVisible()
  await fillScreen(phone)
  await expect(phone.front.getByRole('button', { name: '倍速' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '高清' })).toHaveCount(0)
  await phone.press('退出全屏')

  // Nobody has chosen to listen: the next one has its picture.
  await play(phone, LISTEN)
  await expect(cover).toHaveCount(0)
  expect(await filmIn(film(phone))).toBe('listen')
  // The other player has to put up the cover for such a lesson too.
  await phone.press('兼容模式')
  await play(phone, TALK)
  await expect(cover).toBeVisible()
})

// Two ways to have no usable accounts: all three are missing, or one is there but can't be read.
for (const [name, accounts] of Object.entries({
  without: { ccLeaderAppId: null, ccOrgAppId: null, quoteId: null },
  'with unreadable': { ccOrgAppId: 'no cipher' },
})) {
  test(`a school ${name} accounts in the video cloud has its lessons say that they can’t be played`, async ({ page, phone }) => {
    await page.route('**/org/getOrgInfo?*', async (route) => {
      const answer = await (await route.fetch()).json()
      // The real answer is kept but for these fields; `accounts` is spread last so that it wins
      // over what the school has.
      const orgConfig = { ...answer.data.orgConfig, ...accounts }
      await route.fulfill({ json: { ...answer, data: { ...answer.data, orgConfig } } })
    })
    await openAsOwner(phone, COURSE)
    await expect(page.getByText('播放器获取sid失败, 请检查网络')).toBeVisible({ timeout: 10_000 })
    await expect(phone.front.getByRole('button', { name: '视频加载失败，点击重试' })).toBeVisible()
    // From full screen another lesson can be chosen.
    await fillScreen(phone)
    await expect(phone.front.getByRole('button', { name: '选集' })).toBeVisible()
  })
}

for (const isUniPlayer of [false, true]) {
  test(`a lesson that breaks off in the ${isUniPlayer ? 'phone' : 'cloud'}’s player goes on there when it is chosen again`, async ({ page, phone }) => {
    await phone.store({ isUniPlayer })
    await openAsOwner(phone, COURSE)
    await play(phone, LISTEN)
    await page.route('**/listen-*.mp4?*', (route) => route.fulfill({ status: 403 }))
    // What the browser has loaded already it goes on playing.
    await film(phone).evaluate((element: HTMLVideoElement) => {
      // Assigning `src` starts a new load even when the address is the same, and that load meets
      // the 403. The second set after it is the place at which the lesson has to go on when it is
      // chosen again.
      const { src } = element
      element.src = src
      element.currentTime = 60
    })
    await expect(phone.front.getByRole('button', { name: '视频加载失败，点击重试' })).toBeVisible()
    // Only the cloud's player is expected to put up a dialog here; it is answered before the
    // lesson is tapped again.
    if (!isUniPlayer) await phone.answer('确定')
    await page.unroute('**/listen-*.mp4?*')
    await page.waitForTimeout(1000)
    await lesson(phone, LISTEN).click()
    await expect.poll(() => second(phone)).toBeGreaterThan(60)
    await expectPlaying(phone)
  })
}

test('a picture of a lesson is saved, and one that can’t be played says why', async ({ page, phone }) => {
  await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  // The wait begins before the press, as a download that had already started would be missed.
  const saved = page.waitForEvent('download')
  await phone.press('截图')
  expect((await saved).suggestedFilename()).toMatch(/\.jpeg$/)
  await expect(page.getByText('已截图保存至本地')).toBeVisible()

  // Who stops to read wants it sharper.
  await fillScreen(phone)
  await phone.press('暂停')
  await phone.press('高清')
  await phone.press('超清')
  await expect(film(phone)).toHaveAttribute('src', /720/)
  // The film is paused, so the sharper file has to show its own picture without being played, and
  // not the cover.
  await expect.poll(() => filmIn(film(phone))).toBe('listen')
  await expect(phone.front.locator('.video-poster')).toHaveCount(0)
  // Leaves full screen, which makes the list of lessons available for the next tap.
  await page.goBack()

  await page.waitForTimeout(1000)
  await lesson(phone, WAITING).click()
  await expect(page.getByRole('dialog').filter({ hasText: '视频加载错误' })).toContainText('视频正在转码，请稍后再来观看')
})

test('one that is still being made ready is passed over by those that follow each other, without a word', async ({ page, phone }) => {
  await openAsOwner(phone, COURSE)
  await play(phone, LAST)
  await jump(phone, 118)
  // The lessons stand in the order LAST, WAITING, TALK, so TALK being current means that WAITING
  // was passed over. Tapped by hand, WAITING opens a dialog; here there must be none.
  await expect(lesson(phone, TALK)).toHaveAttribute('aria-current', 'true', { timeout: 15_000 })
  await expectPlaying(phone)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('whose login has lapsed signs in, and the lesson that they had chosen plays', async ({ page, phone }) => {
  const account = await openAsOwner(phone, COURSE)
  await play(phone, LISTEN)
  await page.route('**/playUrls?*', async (route) => {
    await page.waitForTimeout(1000)
    await route.continue()
  })
  await phone.endSession()
  await page.waitForTimeout(1000)
  await lesson(phone, NOTES).click()
  await phone.expectPage(LOGIN)
  // Going back from the login without signing in has to bring back the player, where a second tap
  // on the lesson leads to the login again.
  await page.goBack()
  await phone.expectPage(PLAY)
  await page.waitForTimeout(1000)
  await lesson(phone, NOTES).click()
  await phone.logIn(account)
  await phone.expectPage(PLAY)
  await expect(lesson(phone, NOTES)).toHaveAttribute('aria-current', 'true')
  await expectPlaying(phone)
})

test('knowledge points name the stretches of a film, and lead to them', async ({ phone }) => {
  await openAsOwner(phone, COURSE)
  await play(phone, '重点内容逐条讲（上）')
  await fillScreen(phone)
  await phone.press('听课')
  await phone.press('刷题 04:00')
  // The entry says 04:00, which is 4 × 60 = 240 seconds.
  await expect.poll(() => second(phone)).toBeGreaterThanOrEqual(240)
  expect(await second(phone)).toBeLessThan(250)
  await swipe(phone, [0.5, 0.5], [0.52, 0.5])
  await phone.front.locator('.player-controls').click()
  // `exact` keeps the entry 刷题 04:00 from matching: what counts is the button that names the
  // stretch now playing.
  await expect(phone.front.getByRole('button', { name: '刷题', exact: true })).toBeVisible()
})

test('a task goes on where it was left, and lets nobody get ahead by a drag or a swipe', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('owner')
  // Chosen for a lesson of the school's own.
  await phone.store({ currentSpeed: 5 })
  await phone.open(`${PLAY}?id=${TASK_COURSE}&canplay=1`)
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  const data = { memberId: userId, moduleId: TASK, playTime: 60, countTimePlay: 60, orgDeptId: 1184 }
  // Records 60 seconds as watched straight at the school, which saves the test from playing them.
  // The page learns of it by the reload further down.
  await page.request.post('/api-pro/school/member/videoLog/addVideoLog', { data, headers })
  await page.route('**/videoQuestions?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // Leaves one question and moves it to second 62, two seconds after the place where the task
    // goes on, so that it comes up soon and just once.
    await route.fulfill({ json: { ...answer, data: answer.data.slice(0, 1).map((row: object) => ({ ...row, showtime: 62 })) } })
  })
  await page.reload()
  await expect(phone.front.getByRole('dialog', { name: '课堂练习' })).toBeVisible({ timeout: 10_000 })
  await phone.press('跳过')
  await expectPlaying(phone)
  await expect(lesson(phone, '边听边答')).toHaveAttribute('aria-current', 'true')
  const begun = await second(phone)
  // The task resumes near 60 and halts at the question at 62, so the range is set closely around
  // these two.
  expect(begun).toBeGreaterThan(56)
  expect(begun).toBeLessThan(66)

  await fillScreen(phone)
  await expect(phone.front.getByRole('button', { name: '倍速' })).toHaveCount(0)
  // The speed stored at the start must have no effect on a task.
  expect(await film(phone).evaluate((element: HTMLVideoElement) => element.playbackRate)).toBe(1)
  const slider = phone.front.locator('.player-slider')
  await slider.hover()
  const { x, y, width, height } = (await slider.boundingBox())!
  // The slider lies on its side with the player, so 0.9 of its height on the screen is 0.9 of the
  // way through the film.
  await page.mouse.click(x + width / 2, y + height * 0.9)
  const refusal = page.getByText('课程完成前，禁止拖动！')
  await expect(refusal).toBeVisible()
  // The first message has to be gone, or the check after the swipe would be met by it instead of
  // by a new one.
  await expect(refusal).toBeHidden()
  await swipe(phone, [0.3, 0.5], [0.6, 0.5])
  await expect(refusal).toBeVisible()
  await expect.poll(() => second(phone)).toBeLessThan(80)
  await expectPlaying(phone)
  // To the end of all counts no more.
  await swipe(phone, [0.1, 0.5], [0.95, 0.5])
  await expect.poll(() => second(phone)).toBeLessThan(90)
  await expectPlaying(phone)
  // Had the swipe really reached the end, the next lesson could have become the current one.
  await expect(lesson(phone, '边听边答')).toHaveAttribute('aria-current', 'true')
})

test('where nobody plays the plugin, the phone’s video plays what lies in the video cloud', async ({ page, phone }) => {
  // Everything under `demo` now answers 404, and the film has to come from `/static/videos/`
  // instead.
  await page.route('**/demo/**', (route) => route.fulfill({ status: 404 }))
  await openAsOwner(phone, COURSE)
  await expectPlaying(phone)
  await play(phone, NOTES)
  expect(await film(phone).getAttribute('src')).toContain('/static/videos/')
})
