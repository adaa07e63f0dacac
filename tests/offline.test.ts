/*
 * These journeys take lessons to the phone and use them without a network, after a release, or on
 * a line that gives no answer. A download journey signs in as the owner, queues a lesson with
 * takeAlong and waits until queued shows it as downloaded before it cuts the line. The cut applies
 * to the whole browser context, so a new page in that context starts offline and still finds what
 * an earlier page stored. Fresh starts offline also need the service worker, which untilKept waits
 * for. The release tests run against a school of their own and end it themselves.
 */
import { KEPT, openAsOwner, PLAY, queued, takeAlong } from './downloads'
import { film, jump, lesson, second } from './lessons'
import { expect, Phone, test } from './phone'
import { startOwnSchool } from './release'

const CATALOGUE = '/views/majors/course/majorCourse'
const PACKAGE_LIST = '/packages/me/views/myCourse/mealInfo/mealInfo'
/**
 * Swaps the closing downloadPage of KEPT for the course page in the same folder. If KEPT ended
 * otherwise, nothing would be cut off and the new part would just be appended.
 */
const KEPT_COURSE = `${KEPT.replace(/downloadPage$/, '')}courseInfo/courseInfo`

const COURSE = 110103
const PACKAGE = 110101
const GIFT = 110204
/** It has to be watched whole. */
const TASK_COURSE = 110155
/** Its lessons lie in the video cloud. */
const IN_CLOUD = 110154

// The offline starts below are answered by a service worker, and untilKept would wait in vain if
// none could be registered.
test.use({ serviceWorkers: 'allow' })
// Films come at the speed of a phone's line.
test.describe.configure({ timeout: 60_000 })

/** From then on the app starts without a network. */
const untilKept = (phone: Phone) => phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))

test('a page that a release has replaced comes after another try, and without a network the app starts all the same', async ({ browser }) => {
  // release() changes what the server hands out, hence a server for this test alone. The context
  // is made by hand so that relative addresses lead to that server.
  const school = await startOwnSchool()
  const context = await browser.newContext({ baseURL: school.origin })
  const phone = new Phone(await context.newPage())
  try {
    await phone.open()
    await untilKept(phone)
    // A freshly installed worker does not control the page that registered it unless it claims it;
    // after a reload it does.
    await phone.page.reload()
    await expect(phone.front.getByText('近期直播').first()).toBeVisible()
    // The release happens while the old app is running. The first way to the catalogue therefore
    // ends at the button 重试, and the second try has to get through.
    school.release()
    await phone.press('选课')
    await phone.press('重试')
    await expect(phone.front.getByText('页面没有加载出来')).toBeHidden()
    await phone.expectPage(CATALOGUE)
    await expect(phone.front.getByRole('button', { name: /精讲班/ }).first()).toBeVisible()

    await context.setOffline(true)
    await phone.open()
    await phone.press('去看离线视频')
    await phone.expectPage(KEPT)
  } finally {
    // The context is closed before the school ends, so no page is left asking a server that has
    // gone.
    await context.close()
    school.end()
  }
})

for (const fate of ['are refused', 'never come']) {
  test(`after a release whose files ${fate} the one that the phone has kept starts`, async ({ browser }) => {
    const school = await startOwnSchool()
    const context = await browser.newContext({ baseURL: school.origin })
    const phone = new Phone(await context.newPage())
    try {
      await phone.open()
      await untilKept(phone)
      school.release()
      // An aborted request fails at once, and the learner presses 重试. A handler that returns
      // without answering leaves the request open, so in that case nobody presses anything and the
      // app has to give up waiting by itself within the ten seconds allowed below.
      await context.route('**/assets/**', (route) => (fate === 'are refused' ? route.abort() : undefined))
      await phone.open()
      if (fate === 'are refused') await phone.page.getByRole('button', { name: '重试' }).click()
      await expect(phone.front.getByText('近期直播').first()).toBeVisible({ timeout: 10_000 })

      await context.unroute('**/assets/**')
      // reload() returns the response for the page itself, so its text tells which release was
      // served. With the files reachable again it has to name the new asset, whose name begins
      // with app-R.
      const answer = await phone.page.reload()
      expect(await answer!.text()).toMatch(/assets\/app-R/)
    } finally {
      await context.close()
      school.end()
    }
  })
}

test('lessons of a course come to the phone one after the other, wherever the learner goes meanwhile', async ({ page, phone }) => {
  await openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, '重点内容逐条讲（上）', '怎样听一节课')
  await expect(queued(phone, '怎样听一节课')).toContainText('等待下载')
  // A bar without the attribute reads as 0, since Number(null) is 0; the polling below then simply
  // goes on.
  const percent = async () => Number(await queued(phone, '重点内容逐条讲（上）').getByRole('progressbar').getAttribute('aria-valuenow'))
  const before = await percent()
  await expect.poll(percent).toBeGreaterThan(before)
  // The first lesson must still be under way when the learner leaves, or the rest would not show
  // that downloads go on elsewhere.
  expect(await percent()).toBeLessThan(100)

  // takeAlong leaves two pages on top of the list of lessons, hence two steps back.
  await page.goBack()
  await page.goBack()
  await phone.expectPage(PLAY)
  for (const name of ['重点内容逐条讲（上）', '怎样听一节课']) await expect(lesson(phone, name)).toContainText('已下载', { timeout: 20_000 })
  // This lesson was never asked for, so the queue must not have fetched it along with the others.
  await expect(lesson(phone, '怎样安排复习')).toContainText('未下载')
})

test('without a network the app opens, a lesson plays from the phone, and goes on there after the next start', async ({ context, phone }) => {
  await openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, '怎样听一节课')
  await expect(queued(phone, '怎样听一节课')).toContainText('已下载', { timeout: 20_000 })
  await untilKept(phone)

  // The line is cut before the page is closed, so the new page has to start from what the context
  // has stored.
  await context.setOffline(true)
  await phone.page.close()
  const onTrain = new Phone(await context.newPage())
  await onTrain.open()
  await onTrain.press('去看离线视频')
  await onTrain.front.getByRole('button', { name: '《建设工程经济》精讲班' }).click()
  await onTrain.expectPage(KEPT_COURSE)
  await expect(lesson(onTrain, '重点内容逐条讲（上）')).toContainText('已学63%')
  // Collects the requests for questions from here on; the list must still be empty after the
  // lesson has played, as the app should not even ask without a network.
  const questions: string[] = []
  onTrain.page.on('request', (request) => request.url().includes('/videoQuestions') && questions.push(request.url()))
  await lesson(onTrain, '怎样安排复习').click()
  await expect(onTrain.page.getByText('这节课没有下载哦')).toBeVisible()
  await lesson(onTrain, '怎样听一节课').click()
  await expect.poll(() => second(onTrain)).toBeGreaterThan(0.5)
  await jump(onTrain, 66)
  // The app hears of it up to a second later.
  await expect.poll(() => second(onTrain)).toBeGreaterThan(68)
  expect(questions).toEqual([])
  // close() skips the page's beforeunload handlers unless told otherwise. With this option they
  // run, as they do when a learner leaves.
  await onTrain.page.close({ runBeforeUnload: true })

  const later = new Phone(await context.newPage())
  await later.open(`${KEPT}?noNet=1`)
  await expect(later.front.getByText(/^已学5[5-9]%$/)).toBeVisible()
  await later.front.getByRole('button', { name: '《建设工程经济》精讲班' }).click()
  // The lesson was left just after second 68, which reads 01:08. The pattern accepts 01:00 to
  // 01:19, and playing has to resume near that place: past 66.5 but below 85.
  await later.front.getByRole('button', { name: /^记忆您上次看到01:[01]\d继续播放$/ }).click()
  await expect.poll(() => second(later)).toBeGreaterThan(66.5)
  expect(await second(later)).toBeLessThan(85)

  // The school has heard of nothing.
  await context.setOffline(false)
  await later.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expect(lesson(later, '怎样听一节课')).toHaveAttribute('aria-current', 'true')
  await expect.poll(() => second(later)).toBeGreaterThan(66.5)
})

test('the pictures of a page that the learner knows are there without a network', async ({ context, phone }) => {
  const picture = (on: Phone) => on.front.getByRole('button', { name: '离线缓存' }).locator('img')
  // complete is also true for an image that failed to load; only a natural width above 0 proves
  // that there is a picture.
  const isDrawn = (image: HTMLImageElement): boolean => image.complete && image.naturalWidth > 0
  /** The browser's own cache lets nobody see it once it is a while old. */
  const isKept = ({ src }: HTMLImageElement): Promise<boolean> => fetch(src, { cache: 'no-cache' }).then(({ ok }) => ok, () => false)
  await openAsOwner(phone, '/')
  // Waits for control and not just for an active worker, because only the requests of a controlled
  // page pass through it. The picture on the next page is thus loaded by way of the worker.
  await phone.page.waitForFunction(() => navigator.serviceWorker.controller)
  await phone.press('我的')
  await expect.poll(() => picture(phone).evaluate(isDrawn)).toBe(true)
  await context.setOffline(true)
  await phone.page.close()
  const onTrain = new Phone(await context.newPage())
  await onTrain.open('/views/me/me')
  await expect.poll(() => picture(onTrain).evaluate(isDrawn)).toBe(true)
  // A drawn picture might still come from the browser's HTTP cache. With no-cache that cache must
  // ask the server first, which fails offline, so an ok answer has to come from the service
  // worker.
  expect(await picture(onTrain).evaluate(isKept)).toBe(true)
})

test('in a tunnel every way to a course leads to its lessons on the phone, which go on where they were watched last', async ({ context, phone }) => {
  await openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, '重点内容逐条讲（上）')
  await expect(queued(phone, '重点内容逐条讲（上）')).toContainText('已下载', { timeout: 30_000 })
  await phone.open('/views/study/study')
  const card = phone.front.getByRole('button', { name: '《建设工程经济》精讲班' })
  // The course has more than one card on this page. This filter finds the one played last, and its
  // opposite below finds another.
  const lastPlayed = card.filter({ hasText: '上次播放' })
  await expect(lastPlayed).toBeVisible()
  await untilKept(phone)
  await context.setOffline(true)

  await lastPlayed.click()
  await phone.press('去看离线视频')
  await phone.expectPage(KEPT_COURSE)
  // The card played last leads there by way of 去看离线视频, which costs two steps back; the other card
  // goes straight to the kept course.
  await phone.page.goBack()
  await phone.page.goBack()
  await card.filter({ hasNotText: '上次播放' }).first().click()
  await phone.expectPage(KEPT_COURSE)
  await expect(lesson(phone, '重点内容逐条讲（上）')).toContainText('已学63%')
  // 05:00 to 05:19 are the seconds 300 to 319, which fits the wait for more than 300 that follows.
  await phone.front.getByRole('button', { name: /^记忆您上次看到05:[01]\d继续播放$/ }).click()
  await expect.poll(() => second(phone)).toBeGreaterThan(300)

  await phone.page.goBack()
  await phone.press('我的')
  await phone.press('去看离线视频')
  await phone.expectPage(KEPT)
})

test('a film that came to the phone while it played online goes on in the tunnel', async ({ context, phone }) => {
  await openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)
  await lesson(phone, '重点内容逐条讲（上）').click()
  await expect.poll(() => second(phone)).toBeGreaterThan(300)
  await takeAlong(phone, '重点内容逐条讲（上）')
  await expect(queued(phone, '重点内容逐条讲（上）')).toContainText('已下载', { timeout: 30_000 })
  await phone.page.goBack()
  await phone.page.goBack()
  await phone.expectPage(PLAY)
  await context.setOffline(true)
  // A blob: address points at data held by the browser, so the player has left the online file
  // behind.
  await expect(film(phone)).toHaveAttribute('src', /^blob:/)
  // Online the film played beyond second 300, so second 20 was not on the way. Playing on from
  // there shows that the whole film is at hand, and the bound of 40 rules out a jump that was
  // ignored.
  await jump(phone, 20)
  await expect.poll(() => second(phone)).toBeGreaterThan(20.5)
  expect(await second(phone)).toBeLessThan(40)
})

test('in the tunnel a lesson goes on where it played when it was taken along, and a task lets nobody skip ahead', async ({ context, phone }) => {
  const name = '怎样听一节课'
  await openAsOwner(phone, `${PLAY}?id=${TASK_COURSE}&canplay=1`)
  await lesson(phone, name).click()
  await expect(lesson(phone, name)).toHaveAttribute('aria-current', 'true')
  await expect.poll(() => second(phone)).toBeGreaterThan(4)
  await takeAlong(phone, name)
  await expect(queued(phone, name)).toContainText('已下载', { timeout: 30_000 })
  await untilKept(phone)
  await context.setOffline(true)
  await phone.open(`${KEPT_COURSE}?id=${TASK_COURSE}`)
  await lesson(phone, name).click()
  await expect.poll(() => second(phone)).toBeGreaterThan(4)
  await phone.front.locator('.player-controls').click()
  const slider = phone.front.locator('.player-slider')
  await slider.hover()
  // hover() has already waited for the slider to be visible, so there is a box to measure.
  const { x, y, width, height } = (await slider.boundingBox())!
  // Clicks at nine tenths of the width and half the height. For a slider 300 pixels wide that
  // begins at x = 20, this is x = 290. The task has to refuse the jump, so the film stays below
  // second 30.
  await phone.page.mouse.click(x + width * 0.9, y + height / 2)
  await expect(phone.page.getByText('课程完成前，禁止拖动！')).toBeVisible()
  expect(await second(phone)).toBeLessThan(30)
})

for (const [model, way] of [['Android', '请使用手机系统投屏功能'], ['iPhone', 'AirPlay']] as const) {
  test(`what the plugin of an ${model} has brought plays without a network, also on a television`, async ({ context, phone }) => {
    const name = '容易混淆的考点对比'
    // Stored before the app is opened, so that it starts as this model; the hint for the
    // television differs between the two.
    await phone.store({ phone: { model } })
    await openAsOwner(phone, `${PLAY}?id=${IN_CLOUD}&canplay=1`)
    await takeAlong(phone, name)
    await expect(queued(phone, name)).toContainText('已下载', { timeout: 30_000 })
    await untilKept(phone)
    await context.setOffline(true)
    await phone.open(`${KEPT_COURSE}?id=${IN_CLOUD}`)
    await lesson(phone, name).click()
    await expect(film(phone)).toHaveAttribute('src', /^blob:/)
    await expect.poll(() => second(phone)).toBeGreaterThan(0.5)
    await phone.press('全屏')
    await phone.press('投屏')
    await expect(phone.front.getByText(way)).toBeVisible()
  })
}

test('on a line that answers nothing a slow start leads to what lies on the phone', async ({ context, phone }) => {
  await openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, '怎样听一节课')
  await expect(queued(phone, '怎样听一节课')).toContainText('已下载', { timeout: 20_000 })
  // Calls to the services stay open without failing, unlike with setOffline, while the app's own
  // files still arrive. The start must therefore offer the way out although no error ever comes.
  await context.route(/\/(api-pro|auth)\//, () => undefined)
  await phone.open()
  await phone.press('去看离线视频')
  await phone.expectPage(KEPT)
})

test('what was studied in a package is found there, and nothing else of it', async ({ context, phone }) => {
  await openAsOwner(phone, `${PACKAGE_LIST}?courseId=${PACKAGE}`)
  await phone.front.getByRole('button', { name: '《建设工程经济》精讲班' }).first().click()
  await phone.expectPage(PLAY)
  await expect(film(phone)).toBeVisible()
  await takeAlong(phone, '怎样听一节课')
  await expect(queued(phone, '怎样听一节课')).toContainText('已下载', { timeout: 20_000 })

  await phone.open(KEPT)
  await phone.press('套餐')
  await phone.front.getByRole('button', { name: '全科通关套餐' }).click()
  await phone.expectPage(PACKAGE_LIST)
  // The page is the one this test began on, but reached from the kept downloads it is narrowed to
  // courses with a lesson on the phone: one card here, two once the gift's lesson has come.
  await expect(phone.front.locator('.meal-course')).toHaveCount(1)
  await expect(phone.front.locator('.meal-course')).toContainText('《建设工程经济》精讲班')

  // So is a course that is given with it.
  await phone.open(`${PLAY}?id=${GIFT}&mealId=${PACKAGE}&canplay=1&isMeal=1&canDownload=1`)
  await takeAlong(phone, '怎样听一节课')
  await expect(queued(phone, '怎样听一节课')).toContainText('已下载', { timeout: 20_000 })
  await phone.open(`${PACKAGE_LIST}?courseId=${PACKAGE}&isComeDownload=1`)
  await expect(phone.front.locator('.meal-course')).toHaveCount(2)
  await phone.front.locator('.meal-course', { hasText: '二级建造师' }).click()
  await phone.expectPage(PLAY)

  await phone.open(KEPT)
  // The list has to be drawn before the line is cut, so that it is the change to 套餐 which meets
  // the missing network.
  await expect(phone.front.getByRole('button', { name: '《建设工程经济》精讲班' })).toBeVisible()
  await context.setOffline(true)
  await phone.press('套餐')
  await phone.press('去看离线视频')
  await expect(phone.front.getByRole('button', { name: '《建设工程经济》精讲班' })).toBeVisible()
})
