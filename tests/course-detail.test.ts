/*
 * Follows a visitor through the page of a course: which lesson starts, what a tap on another one
 * does, where a lesson goes on after a reload, on another phone or after a lost network, and how
 * live lessons and missing things are met. Most steps end in `expectPlaying`, which compares the
 * film, its progress and the marked row of the directory. Some tests put the page's clock under
 * control before anything opens, so that studied time can be counted in numbers. Others hold,
 * change or refuse the school's answers by a route, to fix an order that would otherwise depend on
 * chance.
 */
import { filmTitles, type Film } from '../demo/data/lessons'
import { PASSWORD } from '../demo/data/members'
import { pause } from '../src/utils/time'
import { filmIn } from './films'
import { film, jump, lesson, records, second, studyFor } from './lessons'
import { expect, Phone, test, textOf } from './phone'

const HOME = '/views/homes/home/home'
const LOGIN = '/packages/shop/pages/users/login/index'
const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LIVE = '/packages/course/views/live/web/h5'

const PACKAGE = 110101
/** The first two classes of that package. */
const CLASS = 110103
const SECOND_CLASS = 110104

const openCourse = (phone: Phone, id: number): Promise<void> => phone.open(`${DETAIL}?id=${id}`)

/** From the home tab; after a tap films may start by themselves. */
async function tapCourse(phone: Phone, name = '《建设工程项目管理》精讲班'): Promise<void> {
  await phone.store({ curMajorId: 1101 })
  await phone.open()
  await phone.front.getByRole('button', { name }).click()
  await phone.expectPage(DETAIL)
}

/** The tab carries a badge. */
const openDirectory = (phone: Phone): Promise<void> => phone.front.getByRole('button', { name: '目录' }).click()

/** The film of that name runs, also by its picture, and the directory marks it. */
async function expectPlaying(phone: Phone, name: string): Promise<void> {
  // The title comes first: only when the new film is there may its time be read. A `before` of 70
  // taken from the former film would leave the new one, which starts at 0, far behind it.
  await expect.poll(async () => filmTitles[(await filmIn(film(phone))) as Film]).toBe(name)
  const before = await second(phone)
  await expect.poll(() => second(phone)).toBeGreaterThan(before)
  await openDirectory(phone)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText(name)
}

test('the first trial plays by itself, a locked lesson does nothing, the other trial takes its place', async ({ phone }) => {
  await tapCourse(phone)
  await expectPlaying(phone, '怎样听一节课')
  // The lesson is locked, so the same film must still be running afterwards, with the same row
  // marked.
  await lesson(phone, '典型例题带练').click()
  await expectPlaying(phone, '怎样听一节课')
  await lesson(phone, '怎样做课堂笔记').click()
  await expectPlaying(phone, '怎样做课堂笔记')
  const still = phone.front.locator('.lesson-row[aria-current=true] .still')
  await expect(still).toHaveCount(0)
  // Pauses the video element itself and not through a button of the page, so the mark in the row
  // has to follow the element's own state.
  await film(phone).evaluate((video: HTMLVideoElement) => video.pause())
  await expect(still).toBeVisible()
})

test('what the school no longer has, or only for somebody else, says so and leads back', async ({ page, phone }) => {
  await phone.signInAs('owner')
  // Each pair is an address below `/packages/` and the words expected there. `getByText` also
  // finds part of a text, so `不存在` fits whatever stands before it.
  for (const [address, message] of [
    ['course/views/courseInfo/courseInfo?id=119999', '课程不存在或已下架'],
    ['course/views/coursePlay/coursePlay?id=119999', '课程不存在或已下架'],
    ['me/views/myCourseInfo/myCourseInfo?courseId=119999', '课程不存在或已下架'],
    ['course/views/activeInfo/activeInfo?id=999', '活动不存在'],
    ['me/views/agreement/resign/resign?treatyId=999', '协议不存在'],
    ['course/pages/resign/resign?treatyId=999', '协议不存在'],
    ['me/views/myOrder/orderDetail/orderDetail?orderId=999', '订单不存在'],
    ['exam/examInfo/examInfo?id=999', '试卷不存在'],
    ['exam/report/report?logId=999&examType=test', '报告不存在'],
    ['exam/begin/examBegin?examType=test&answerId=999&paperKnowId=999', '不存在'],
    ['exam/questionInfo/questionInfo?questionId=999', '试题不存在'],
    ['exam/match/shareGroup/shareGroup?groupId=999&mockDetailId=999', '不存在'],
    ['exam/match/matchRank/matchRank?mockDetailId=999', '该科目没有模考大赛'],
    ['exam/competition/competitionRank/competitionRank?arcadeDetailsId=999', '该科目没有闯关'],
    ['me/views/agreement/agreementSign/agreementSign?orderId=999', '该订单没有需要签署的协议'],
    ['material/materialList/materialList?id=999', '合同不存在'],
    ['shop/pages/users/goods_comment_list/index?productId=999', '商品不存在'],
    ['exam/competition/competitionDetails/competitionDetails?arcadeDetailsId=999', '该科目没有闯关'],
  ] as const) {
    await phone.open(`/packages/${address}`)
    await expect(page.getByText(message)).toBeVisible()
    await phone.expectPage('/views/homes/home/home')
  }
})

test('a school whose trials are for members leads who taps one to the login, and back', async ({ page, phone }) => {
  // The school is named in this address and not in the one of the course below. Its home tab must
  // be seen first, so that the choice has taken effect.
  await phone.open('/?orgDeptId=900')
  await expect(phone.front.getByText('施工员').first()).toBeVisible()
  await openCourse(phone, 160104)
  await openDirectory(phone)
  await expect(film(phone)).toBeHidden()
  await lesson(phone, '怎样听一节课').click()
  await expect(page.getByText('登录后才能试听哦')).toBeVisible()
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill((await phone.personLike('otherSchool')).account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  // The login returns to the course and not to the lesson, so the test taps a trial again.
  await phone.expectPage(DETAIL)
  await lesson(phone, '怎样做课堂笔记').click()
  await expectPlaying(phone, '怎样做课堂笔记')
})

test('a course goes on where it was left, on another phone too, and the school has counted the time', async ({ browser, page, phone }) => {
  // Has to come before the page opens, so that its timers already run on the controlled clock.
  await page.clock.install()
  const { account } = await phone.signInAs('learner')
  await tapCourse(phone)
  await expectPlaying(phone, '怎样听一节课')
  await studyFor(phone, 60)
  await studyFor(phone, 8)
  // Read before the page closes, as there is no film to ask afterwards.
  const left = await second(phone)
  await page.close()

  // `browser.newPage` makes a context of its own, which shares no storage with the first. What
  // this phone knows of the lesson has to come from the school.
  const other = new Phone(await browser.newPage())
  await other.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await openCourse(other, SECOND_CLASS)
  // With 70 as the second that was left, the film may go on anywhere above 68 and below 74.
  await expect.poll(() => second(other)).toBeGreaterThan(left - 2)
  expect(await second(other)).toBeLessThan(left + 4)
  // Both stretches of study must have gone into one record. They make 60 + 8 = 68 seconds, and the
  // upper limit leaves room for what played while the test was checking.
  const [record, ...others] = await records(other, SECOND_CLASS)
  expect(others).toEqual([])
  expect(record!.countTimePlay).toBeGreaterThan(67)
  expect(record!.countTimePlay).toBeLessThan(74)
})

test('what is studied before the network goes and the app is closed arrives at the next start, once', async ({ context, page, phone }) => {
  await page.clock.install()
  await phone.signInAs('learner')
  await tapCourse(phone)
  await expectPlaying(phone, '怎样听一节课')
  await studyFor(phone, 5)
  await context.setOffline(true)
  // Three more seconds are studied offline. The network returns after the page has closed, so that
  // page can't deliver them any more. The next one belongs to the same context and finds what was
  // stored.
  await page.clock.runFor(3000)
  await page.close()
  await context.setOffline(false)

  const next = new Phone(await context.newPage())
  await next.open()
  // Five seconds with the network and three without make about 8. The limit of 6 lies between, so
  // the offline part has to be in it. Until a record exists the count is taken as 0.
  await expect.poll(async () => (await records(next, SECOND_CLASS))[0]?.countTimePlay ?? 0).toBeGreaterThan(6)
  const [{ countTimePlay } = { countTimePlay: 0 }] = await records(next, SECOND_CLASS)
  // Another start must not send the same seconds again. The home tab is awaited first, to give it
  // the chance.
  await next.page.reload()
  await expect(next.front.getByText('近期直播').first()).toBeVisible()
  expect((await records(next, SECOND_CLASS))[0]!.countTimePlay).toBe(countTimePlay)
})

test('after a reload in the middle of a lesson a tap goes on at the same second', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await tapCourse(phone)
  await expectPlaying(phone, '怎样听一节课')
  await film(phone).evaluate((video: HTMLVideoElement) => void (video.currentTime = 60))
  await expect.poll(() => second(phone)).toBeGreaterThan(62)
  const left = await second(phone)
  // Whatever looks into the page counts as a tap, so nothing may until the start has been tried.
  const tried = page.waitForResponse('**/*.mp4?*')
  await page.reload()
  await tried
  await phone.press('播放')
  await expectPlaying(phone, '怎样听一节课')
  // The tap must not start the lesson over: from 63, say, it has to go on between 59 and 67.
  expect(Math.abs((await second(phone)) - left)).toBeLessThan(4)
})

test('where the learner stopped is known at once on the same phone, however late the school tells its records', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await tapCourse(phone)
  await openDirectory(phone)
  await lesson(phone, '怎样做课堂笔记').click()
  await expectPlaying(phone, '怎样做课堂笔记')
  await jump(phone, 72)
  await expect.poll(() => second(phone)).toBeGreaterThan(73)
  // Leaving the course sends the log, so the wait is set up before going back. It ends before the
  // records are held below, which keeps the two requests apart.
  const counted = page.waitForResponse('**/addVideoLog')
  await page.goBack()
  await phone.expectPage(HOME)
  await counted
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // The school's records stay unanswered until `answer` is called, so the lesson and the second
  // found below can come from the phone alone.
  await page.route('**/getLogByCourseId?*', (route) => held.then(() => route.continue()))
  await phone.front.locator('.course-row').filter({ hasText: '《建设工程项目管理》精讲班' }).click()
  await phone.expectPage(DETAIL)
  await expectPlaying(phone, '怎样做课堂笔记')
  expect(await second(phone)).toBeGreaterThanOrEqual(72)
  // Set up before the answer is let go. When the records do arrive, they must not move the learner
  // to another lesson.
  const told = page.waitForResponse('**/getLogByCourseId?*')
  answer()
  await told
  await expectPlaying(phone, '怎样做课堂笔记')
})

test('a reload keeps the course of a package, its lesson and the second, for a guest too', async ({ page, phone }) => {
  await openCourse(phone, PACKAGE)
  await openDirectory(phone)
  await phone.front.getByRole('button', { name: '《建设工程项目管理》精讲班' }).click()
  await expectPlaying(phone, '怎样听一节课')
  await lesson(phone, '怎样做课堂笔记').click()
  await expectPlaying(phone, '怎样做课堂笔记')
  await jump(phone, 72)
  await expect.poll(() => second(phone)).toBeGreaterThan(73)
  const asked: string[] = []
  // Listens from here on, after both lessons have asked for their films, so that what is counted
  // belongs to the reload. A first lesson that started before the right one would make it two.
  page.on('request', (request) => request.url().includes('/playUrls') && asked.push(request.url()))
  await page.reload()
  await openDirectory(phone)
  await expect(lesson(phone, '《建设工程项目管理》的框架与常用概念')).toBeVisible()
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('怎样做课堂笔记')
  await expect.poll(() => second(phone)).toBeGreaterThanOrEqual(72)
  // No other lesson has begun meanwhile.
  expect(asked).toHaveLength(1)
})

test('an impatient finger opens a live room once', async ({ page, phone }) => {
  // The course has a lesson that is live every other half minute, and would take the learner there.
  await page.route('**/course/info?*', async (route) => {
    // The real answer is fetched and changed on its way, so the rest of the course stays as the
    // school tells it.
    const answer = await (await route.fetch()).text()
    await route.fulfill({ body: answer.replaceAll('"liveStatus":1', '"liveStatus":3'), contentType: 'application/json' })
  })
  await openCourse(phone, 110150)
  await openDirectory(phone)
  await lesson(phone, '名师面对面').dblclick()
  const dialog = page.getByRole('dialog').filter({ hasText: '直播间' })
  await expect(dialog).toBeVisible()
  // A second dialog may come a little later than the first. Counting at once could miss it.
  await page.waitForTimeout(500)
  await expect(dialog).toHaveCount(1)
})

test('a lesson that is playing can be closed and changed without an error', async ({ page, phone }) => {
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  // Catches errors that the page handles and merely logs, while `pageerror` reports the uncaught
  // ones. Both listeners stay for all three rounds.
  page.on('console', (line) => line.text().includes('TypeError') && errors.push(line.text()))
  for (let time = 0; time < 3; time++) {
    await tapCourse(phone)
    await expectPlaying(phone, '怎样听一节课')
    // It can't be had, so the player goes.
    await page.route('**/playUrls?*', (route) => route.fulfill({ json: { code: 500, msg: '该视频正在转码' } }))
    await lesson(phone, '怎样做课堂笔记').click()
    await expect(film(phone)).toBeHidden()
    // The refusal has to go before the same lesson is tapped again, which must then bring the
    // player back.
    await page.unroute('**/playUrls?*')
    await lesson(phone, '怎样做课堂笔记').click()
    await expectPlaying(phone, '怎样做课堂笔记')
    await page.goBack()
    await phone.expectPage(HOME)
  }
  expect(errors).toEqual([])
})

test('without a network a lesson waits as long as that lasts, and goes on', async ({ context, page, phone }) => {
  test.setTimeout(120_000)
  // The film comes in parts of some 15 s, all but the first one late: the player has little in hand.
  await page.route('**/review-360.mp4?*', async (route) => {
    const headers = route.request().headers()
    // The first number in the header is where the part starts: `bytes=200000-` gives 200000, and
    // no header gives 0.
    const start = Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0)
    if (start) await pause(3000)
    // Cuts the request to 100,000 bytes: a start of 200000 becomes `bytes=200000-299999`. The
    // player has to ask again for what follows, and runs dry soon after the network goes.
    await route.continue({ headers: { ...headers, range: `bytes=${start}-${start + 99_999}` } })
  })
  await openCourse(phone, CLASS)
  await openDirectory(phone)
  await lesson(phone, '怎样安排复习').click()
  await expectPlaying(phone, '怎样安排复习')
  await context.setOffline(true)
  const spinner = phone.front.locator('.course-video').getByRole('status', { name: '加载中' })
  await expect(spinner).toBeVisible({ timeout: 30_000 })
  // The browser gives a video up after half a minute.
  await page.waitForTimeout(35_000)
  await expect(spinner).toBeVisible()
  await expect(page.getByText('网络异常，请检查好网络再加载试试')).toBeHidden()
  const left = await second(phone)
  await context.setOffline(false)
  // The film has to move on by itself, without a tap. The limit of ten seconds below shows that it
  // continues from where it stood and skips nothing.
  await expect.poll(() => second(phone)).toBeGreaterThan(left + 1)
  await expect(spinner).toBeHidden()
  expect(await second(phone)).toBeLessThan(left + 10)
})

test('a lesson that follows while there is no network starts when it is back', async ({ context, phone }) => {
  await tapCourse(phone)
  await expectPlaying(phone, '怎样听一节课')
  // Shortly before the end, so that the next lesson falls due while the network is away. Playing
  // past 117.5 shows that the film runs there before it is cut.
  await film(phone).evaluate((video: HTMLVideoElement) => void (video.currentTime = 117))
  await expect.poll(() => second(phone)).toBeGreaterThan(117.5)
  await context.setOffline(true)
  // Waits until the next lesson is due and can't start. With the network back any earlier, the
  // change would be an ordinary one.
  await expect(phone.front.getByRole('button', { name: '播放', exact: true })).toBeVisible({ timeout: 15_000 })
  await context.setOffline(false)
  await expectPlaying(phone, '怎样做课堂笔记')
})

test('a lesson whose video is missing leaves nothing of the former one; of two tapped quickly the second plays', async ({ page, phone }) => {
  await openCourse(phone, 110127)
  await openDirectory(phone)
  await expect(film(phone)).toBeVisible()
  await lesson(phone, '最新真题抢先看').click()
  await expect(page.getByText('视频暂时无法播放')).toBeVisible()
  await expect(film(phone)).toBeHidden()
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toHaveCount(0)

  const trials = phone.front.locator('.lesson-row', { hasText: '试听' })
  // The name is read before the taps, which follow each other without a wait. The first lesson's
  // answer may therefore still be on its way when the second is tapped.
  const name = await textOf(trials.nth(1).locator('b'))
  await trials.nth(0).click()
  await trials.nth(1).click()
  await expectPlaying(phone, name)
})

test('who owns a package is taken to the page where it is studied, and from there back home', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open()
  await phone.front.getByRole('button', { name: '全科通关套餐' }).click()
  await phone.expectPage(PLAY)
  await expect(phone.front.getByRole('heading', { name: '《建设工程经济》精讲班' })).toHaveCount(2)
  await expect(phone.front.getByRole('button', { name: '切换课程' })).toBeVisible()
  await expect.poll(() => second(phone)).toBeGreaterThan(0)
  // One step back is enough, so no other page is left in the history between the home tab and this
  // one.
  await page.goBack()
  await phone.expectPage(HOME)
})

test('a package opens its other courses, and one whose new year is still empty in the year before', async ({ phone }) => {
  await openCourse(phone, PACKAGE)
  await expectPlaying(phone, '怎样安排复习')
  await phone.front.getByRole('button', { name: '《建设工程项目管理》精讲班' }).click()
  await expectPlaying(phone, '怎样听一节课')
  await expect(lesson(phone, '《建设工程项目管理》的框架与常用概念')).toBeVisible()

  await phone.press('全部课程')
  await phone.page.getByRole('dialog', { name: '全部课程' }).getByRole('button', { name: '新教材精讲班' }).click()
  const years = phone.front.getByRole('button', { name: '购买当前版课程送以往版课程' })
  await expect(years).toBeVisible()
  await expect(phone.front.locator('.lesson-row').first()).toBeVisible()
})

test('a live lesson is counted down to, entered by a tap, and gives way to a recorded one', async ({ page, phone }) => {
  test.setTimeout(120_000)
  // The lesson is live in the first half of each minute, and whoever opens the course then is taken there at once.
  const now = new Date().getSeconds()
  // Outside seconds 31 to 50 this waits for second 35: at 10 it is (95 − 10) % 60 = 25 seconds, at
  // 55 it is 40. At least ten seconds of countdown are then left when the course is opened.
  if (now < 31 || now > 50) await page.waitForTimeout(((95 - now) % 60) * 1000)
  await openCourse(phone, 110150)
  await expect(phone.front.getByText('直播开始还有')).toBeVisible()
  await expect(phone.front.getByText('直播结束还有')).toBeVisible({ timeout: 40_000 })
  await openDirectory(phone)
  const live = phone.front.locator('.nearest-live')
  await expect(live).toContainText('直播中')
  await live.click()
  await phone.expectPage(LIVE)
  await page.goBack()
  // The room is entered in two ways, by the entry in the directory above and by the button in the
  // place of the film here.
  await phone.press('进入直播间')
  await phone.expectPage(LIVE)
  // Who comes back stays, even though the course loads afresh.
  await page.reload()
  await phone.expectPage(LIVE)
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '进入直播间' })).toBeVisible()
  // Gives the page time to lead into the room by itself, which would be wrong now. Checked at
  // once, the address would still be right.
  await page.waitForTimeout(1000)
  await phone.expectPage(DETAIL)
  await openDirectory(phone)
  await lesson(phone, '怎样安排复习').click()
  await expectPlaying(phone, '怎样安排复习')
  await expect(phone.front.getByRole('button', { name: '进入直播间' })).toBeHidden()
})
