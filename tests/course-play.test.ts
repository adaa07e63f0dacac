/*
 * Plays courses as owner, learner and guest, and checks which lesson runs, from which second, and
 * what the school has recorded of it. Most tests open the player by its address, move the film
 * with `jump` and compare `second` with bounds a few seconds wide, since the film runs on while it
 * is read. Several phones are simulated: a page from `browser` has a storage of its own and knows
 * only what the school tells, while one from `context` shares the first phone's storage. Records
 * are read before and after, so that a gain can be told from what was there already.
 */
import type { Browser } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { film, jump, lesson, records, second, studyFor } from './lessons'
import { expect, Phone, test } from './phone'

const HOME = '/views/homes/home/home'
const TAB = '/views/majors/course/majorCourse'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const LIVE = '/packages/course/views/live/web/h5'
const LOGIN = '/packages/shop/pages/users/login/index'
const FORM = '/packages/material/requirement/requirement'

/** The owner has left its fourth lesson at 05:07. */
const COURSE = 110103
/**
 * The course's id followed by two digits for the lesson, here 110103 and 04. The addresses with a
 * moduleId further down are put together in the same way.
 */
const LEFT = 11010304
/**
 * 5 × 60 + 7 seconds.
 */
const LEFT_AT = 307
const WITH_YEARS = 110131
const WITH_LIVE = 110139
const WITH_FORM = 110403

const current = (phone: Phone) => phone.front.locator('.lesson-row[aria-current=true]')

/** As who owns some courses. */
async function openAsOwner(phone: Phone, id: number): Promise<void> {
  // The sign-in has to come first, because the player sends a guest to the login.
  await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${id}&canplay=1`)
}

/** A tap of its own, not the second of an impatient finger. */
async function tapLesson(phone: Phone, name: string): Promise<void> {
  // Taps in quick succession count as one, as the test with two lessons shows. Where the second
  // tap is meant, a second has to pass before it.
  await phone.page.waitForTimeout(1000)
  await lesson(phone, name).click()
}

/** The lesson of that name is marked, and its film runs. */
async function expectPlaying(phone: Phone, name: string): Promise<void> {
  await expect(current(phone)).toContainText(name)
  const before = await second(phone)
  // Any progress will do, but there must be some: the mark on the row alone would also fit a film
  // that has stopped.
  await expect.poll(() => second(phone)).toBeGreaterThan(before)
}

const courseHead = (phone: Phone) => phone.front.getByRole('heading', { level: 2 }).first()

test('a course goes on where it was left, on another phone too, and the school has counted the time', async ({ browser, page, phone }) => {
  // Playwright's clock replaces the page's time and timers, so it is installed before the first
  // page opens.
  await page.clock.install()
  const { account } = await phone.signInAs('owner')
  await phone.open(TAB)
  await phone.front.getByRole('button', { name: /《建设工程经济》精讲班$/ }).click()
  await phone.expectPage(PLAY)
  await expectPlaying(phone, '重点内容逐条讲（上）')
  const begun = await second(phone)
  // The film may have run a little before it is read, hence a span: 307 up to just under 317.
  expect(begun).toBeGreaterThanOrEqual(LEFT_AT)
  expect(begun).toBeLessThan(LEFT_AT + 10)
  // This lesson was studied before, so its counted time is kept now and subtracted at the end.
  const before = (await records(phone, COURSE)).find(({ moduleId }) => moduleId === LEFT)!
  await studyFor(phone, 68)
  // Read right before leaving, as this is the place where the other phone has to go on.
  const left = await second(phone)
  await page.goBack()
  await phone.expectPage(TAB)

  // A page from `browser` gets a fresh context, without anything that the first phone has stored.
  // It can know the place only from the school.
  const other = new Phone(await browser.newPage())
  await other.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await other.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await film(other).waitFor()
  await expect.poll(() => second(other)).toBeGreaterThan(left - 2)
  // Together with the wait before, this allows from 2 seconds under to 4 over: left at 375, the
  // film must be between 373 and 379.
  expect(await second(other)).toBeLessThan(left + 4)
  const logs = (await records(other, COURSE)).filter(({ moduleId }) => moduleId === LEFT)
  // The lesson keeps its one record; studying it again adds to that and creates no second one.
  expect(logs).toHaveLength(1)
  const counted = logs[0]!.countTimePlay - before.countTimePlay
  // 68 seconds were studied, so the gain must lie between 67 and 80. Counting them twice would
  // give 136 and fail.
  expect(counted).toBeGreaterThan(67)
  expect(counted).toBeLessThan(80)
})

test('of two lessons tapped quickly the first plays; a lesson nearly over goes on before its end, and the last one says so', async ({ phone }) => {
  await openAsOwner(phone, COURSE)
  await expectPlaying(phone, '重点内容逐条讲（上）')
  await lesson(phone, '《建设工程经济》的框架与常用概念').click()
  // Follows without a pause, so it must be ignored and the lesson tapped first must be the one
  // that plays.
  await lesson(phone, '典型例题带练').click()
  await expectPlaying(phone, '《建设工程经济》的框架与常用概念')
  // Seen to 01:54 of 02:00.
  expect(await second(phone)).toBeGreaterThanOrEqual(104)
  // Left at 114 seconds, the lesson starts earlier than that, at 104 or a little later, so that
  // the learner still sees something before it ends at 120.
  expect(await second(phone)).toBeLessThan(112)

  await tapLesson(phone, '答题时间怎样分配')
  await expectPlaying(phone, '答题时间怎样分配')
  // The end is reached by playing on, not by a tap, since the message is due when the film runs
  // out.
  await jump(phone, 118)
  await expect(phone.front.getByRole('button', { name: '已经全部播放完毕了哦' })).toBeVisible()
})

test('from a live lesson the way back leads to the course, where its room is a tap away until another lesson plays', async ({ page, phone }) => {
  await openAsOwner(phone, WITH_LIVE)
  await lesson(phone, '怎样听一节课').click()
  await expect(film(phone)).toBeVisible()
  // Keeps the tap on the live lesson apart from the one before, which would otherwise swallow it.
  await page.waitForTimeout(1000)
  await lesson(phone, '经验分享').click()
  await phone.expectPage(LIVE)
  await page.goBack()
  await phone.press('进入直播间')
  await phone.expectPage(LIVE)
  await page.goBack()
  await tapLesson(phone, '怎样听一节课')
  await expectPlaying(phone, '怎样听一节课')
  // The button belongs to the live lesson that was chosen before; once another lesson plays it
  // must go.
  await expect(phone.front.getByRole('button', { name: '进入直播间' })).toBeHidden()
})

test('without a network the next lesson leaves nothing of the former one, whose place reaches the school later', async ({ context, page, phone }) => {
  await openAsOwner(phone, COURSE)
  await expectPlaying(phone, '重点内容逐条讲（上）')
  await jump(phone, 400)
  // Two seconds are really played after the jump, so that there is both a new place and new time
  // to report.
  await expect.poll(() => second(phone)).toBeGreaterThan(402)
  const before = (await records(phone, COURSE)).find(({ moduleId }) => moduleId === LEFT)!
  await context.setOffline(true)
  await lesson(phone, '典型例题带练').click()
  // Gets 20 seconds instead of the usual wait, as without a network the failure may take long to
  // show.
  await expect(page.getByText('视频暂时无法播放')).toBeVisible({ timeout: 20_000 })
  await expect(film(phone)).toBeHidden()
  // Neither lesson may be marked: the former has been left and the new one doesn't play.
  await expect(current(phone)).toHaveCount(0)
  // The page closes while still offline, so it can't report the place itself. Only the next page
  // in the same context, which shares its storage, can hand it in.
  await page.close()
  await context.setOffline(false)

  const next = new Phone(await context.newPage())
  await next.open()
  // Polled, because the report goes out only after the app has opened again. The lesson must then
  // come first among the records.
  await expect.poll(async () => (await records(next, COURSE))[0]).toMatchObject({ moduleId: LEFT })
  await expect.poll(async () => (await records(next, COURSE))[0]!.playTime).toBeGreaterThan(401)
  expect((await records(next, COURSE))[0]!.countTimePlay).toBeGreaterThan(before.countTimePlay + 2)
})

test('another definition goes on at the same second; another year has its own lessons and place, and one that is refused leaves the former', async ({ page, phone }) => {
  await openAsOwner(phone, WITH_YEARS)
  await expectPlaying(phone, '重点内容逐条讲（下）')
  // Only the path is compared, so whatever query the address carries doesn't matter.
  const address = () => film(phone).evaluate((video: HTMLVideoElement) => new URL(video.src).pathname)
  await expect.poll(address).toBe('/static/videos/listen-480.mp4')
  await jump(phone, 60)
  await phone.front.locator('.player-controls').click()
  await phone.press('全屏')
  await phone.front.locator('.player-controls').click()
  await phone.press('高清')
  await phone.press('流畅')
  await expect.poll(address).toBe('/static/videos/listen-360.mp4')
  // The other file must go on from where the jump led and not from its beginning; the upper bound
  // of 70 rules out a place further on.
  await expect.poll(() => second(phone)).toBeGreaterThan(60)
  expect(await second(phone)).toBeLessThan(70)
  // This step back leaves the full screen only; the button for the years shows that the course is
  // still open.
  await page.goBack()

  const years = phone.front.getByRole('button', { name: /^年份/ })
  await expect(years).toBeVisible()
  // The heading gives the year that is open now. The other year is a course with an id of its own,
  // 900000000 + 110131 = 900110131, and the routes are matched by that.
  const [newest, former] = [await courseHead(phone).innerText(), 900_000_000 + WITH_YEARS]
  const year = Number(/\d{4}/.exec(newest)![0])
  const choose = async (wanted: number): Promise<void> => {
    await years.click()
    await phone.front.getByRole('radio', { name: String(wanted) }).click()
    await phone.press('确定')
  }

  // Refused for one request only. The first choice therefore fails and must leave lesson and list
  // as they were, while the same choice made again gets through.
  await phone.once(`**/course/info?*courseId=${former}*`, (route) => route.fulfill({ json: { code: 500, msg: '该版本暂未开放' } }))
  await choose(year - 1)
  await expect(page.getByText('该版本暂未开放')).toBeVisible()
  await expectPlaying(phone, '重点内容逐条讲（下）')
  await expect(lesson(phone, '这次考到了哪些考点')).toBeHidden()

  await choose(year - 1)
  await expect(lesson(phone, '这次考到了哪些考点')).toBeVisible()
  await expectPlaying(phone, '《建设工程经济》的框架与常用概念')
  // This year has a place of its own, from 65 to just under 75, though the lesson of the other
  // year stood past 60 in another film.
  expect(await second(phone)).toBeGreaterThanOrEqual(65)
  expect(await second(phone)).toBeLessThan(75)
})

test('a note opens its course as the learner’s own, also where the school doesn’t say that it is', async ({ page, phone }) => {
  await page.route('**/course/info?*', async (route) => {
    // The real answer is kept but for `useStatus`, which is set to 0. Passing `response` along
    // keeps its status and headers.
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...data, useStatus: 0 } } })
  })
  await phone.signInAs('owner')
  // The moduleId becomes 11013105. The film must reach second 44 although the answer above doesn't
  // call the course the learner's own.
  await phone.open(`${PLAY}?id=${WITH_YEARS}&canplay=1&moduleId=${WITH_YEARS}05&skipTime=44`)
  await expect.poll(() => second(phone)).toBeGreaterThanOrEqual(44)
})

test('a note leads to its second; over a reload the learner stays where they have gone on from there', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${WITH_YEARS}&canplay=1&moduleId=${WITH_YEARS}02&skipTime=44`)
  await expectPlaying(phone, '怎样听一节课')
  expect(await second(phone)).toBeGreaterThanOrEqual(44)
  expect(await second(phone)).toBeLessThan(54)
  await phone.front.getByRole('button', { name: /^年份/ }).click()
  await phone.front.getByRole('radio').last().click()
  await phone.press('确定')
  await expectPlaying(phone, '《建设工程经济》的框架与常用概念')
  // The address was opened with a lesson and a second of the first year. The reload must not lead
  // back there but to the other year and the lesson chosen since.
  await page.reload()
  await expect(lesson(phone, '这次考到了哪些考点')).toBeVisible()
  await expect(current(phone)).toContainText('《建设工程经济》的框架与常用概念')
})

test('a course with a study form plays nothing before that is handed in', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${WITH_FORM}&canplay=1`)
  const dialog = phone.front.getByRole('dialog', { name: '系统提示' })
  await expect(dialog).toBeVisible()
  await expect(film(phone)).toBeHidden()
  await dialog.getByRole('button').click()
  await phone.expectPage(FORM)
  const query = Object.fromEntries(new URL(page.url()).searchParams)
  // `toEqual` allows no further parameter, and both values are strings as they come from the
  // address.
  expect(query).toEqual({ formId: '301', courseId: String(WITH_FORM) })
  // Going back without handing in the form must not get round it: the dialog stands there again.
  await page.goBack()
  await expect(dialog).toBeVisible()
  await dialog.getByRole('button').click()

  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  // The form is handed in by a direct request with the member's token, so no field has to be
  // filled. `formJson` is itself a JSON string within the JSON body, and `dataId` is the course.
  const data = { formId: query.formId, dataId: query.courseId, formJson: JSON.stringify({ company: '第一建筑公司', years: 1 }) }
  expect((await (await page.request.post('/api-pro/school/member/material/save', { data, headers })).json()).code).toBe(200)
  // Until that is answered the form is still due.
  const asked = page.waitForResponse('**/courseForm/query?*')
  await page.goBack()
  await asked
  await expect(dialog).toBeHidden()
  await lesson(phone, '典型例题带练').click()
  await expectPlaying(phone, '典型例题带练')
})

test('what opens for whoever has its address gives them only what the school allows; else it says that it is over', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await lesson(phone, '怎样听一节课').click()
  await expectPlaying(phone, '怎样听一节课')
  // The first lesson plays even for who doesn't own the course, this one doesn't; the handout
  // below is refused as well.
  await tapLesson(phone, '典型例题带练')
  await expect(page.getByText('购买课程后，才能学习哦')).toBeVisible()
  await phone.press('查看讲义')
  await page.getByRole('dialog', { name: '讲义' }).getByRole('button', { name: '框架与重点' }).click()
  await expect(page.getByText('讲义打开失败')).toBeVisible()

  // The same learner and course, only without `canplay=1`: now the page says that the course is
  // over, and confirming leads home.
  await phone.open(`${PLAY}?id=${COURSE}`)
  await expect(page.getByText('该课程已过期')).toBeVisible()
  // Nobody has touched anything yet, and still no button has a frame.
  await expect(page.getByRole('button', { name: '确定' })).toHaveCSS('outline-style', 'none')
  await phone.answer('确定')
  await phone.expectPage(HOME)
})

test('a guest signs in and the course opens; what they share leads friends to where it is sold', async ({ page, phone }) => {
  const { account } = await phone.personLike('owner')
  // Opened without `canplay`, since the owner needs no such hint: after the login the course plays
  // where it was left.
  await phone.open(`${PLAY}?id=${COURSE}`)
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  await phone.expectPage(PLAY)
  await expectPlaying(phone, '重点内容逐条讲（上）')

  await phone.press('分享')
  await phone.press('微信好友')
  const text = await page.getByRole('dialog', { name: '发送给微信好友' }).innerText()
  // Takes the link out of the message, from its scheme up to the first blank or line break.
  const { pathname, searchParams } = new URL(/https?:\S+/.exec(text)![0])
  const { userId } = await phone.stored('userInfo')
  // The link must point to the page that sells the course, not to the player, and carry the id of
  // who shared it as `spread`.
  expect([pathname, searchParams.get('id'), searchParams.get('spread')]).toEqual([`/mobile${DETAIL}`, String(COURSE), String(userId)])
})

/**
 * Returns the account so that a second device can sign in as the same member, and waits for the
 * film because the callers go on with it at once.
 */
async function study(phone: Phone, id: number): Promise<string> {
  const { account } = await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${id}&canplay=1`)
  await film(phone).waitFor()
  return account
}

test('who has bought one year of a course studies another under its own id, also after a reload', async ({ page, phone }) => {
  const former = String(900_000_000 + WITH_YEARS)
  // The other year's answer says `useStatus: 0`, as if it weren't bought. The course must open all
  // the same, on the strength of the year that is.
  await page.route(`**/course/info?*courseId=${former}*`, async (route) => {
    const { data, ...answer } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: { ...data, useStatus: 0 } } })
  })
  // Both the call and the course's id must fit, so requests for the year that was open before
  // don't count.
  const asksFor = (call: string) =>
    page.waitForRequest((request) => request.url().includes(call) && new URL(request.url()).searchParams.get('courseId') === former)
  await study(phone, WITH_YEARS)
  await phone.front.getByRole('button', { name: /^年份/ }).click()
  await phone.front.getByRole('radio').last().click()
  // The two waits are started here and awaited after the confirming tap. Both the film's addresses
  // and the form must be asked for under the other year's id.
  const asked = Promise.all([asksFor('/playUrls'), asksFor('/courseForm/query')])
  await phone.press('确定')
  await asked
  await expectPlaying(phone, '《建设工程经济》的框架与常用概念')
  await page.reload()
  await expect(lesson(phone, '这次考到了哪些考点')).toBeVisible()
  await expect(phone.front.getByRole('img', { name: '未解锁' })).toHaveCount(0)
})

/** The film is paused on the phone; then it goes on on a tablet, which is closed after a while. */
async function goOnWithTablet(browser: Browser, phone: Phone): Promise<void> {
  const account = await study(phone, COURSE)
  await expect.poll(() => second(phone)).toBeGreaterThan(LEFT_AT + 2)
  // Stopped on the element itself at a little over 309, which is then older than what the tablet
  // is about to report.
  await film(phone).evaluate((video: HTMLVideoElement) => video.pause())

  const tablet = new Phone(await browser.newPage())
  await tablet.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await tablet.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expect(film(tablet)).toBeVisible()
  await jump(tablet, 400)
  await expect.poll(() => second(tablet)).toBeGreaterThan(401)
  await tablet.returnToApp()
  // The tablet may close only when the school has the new place, or the phone would have nothing
  // to learn.
  await expect.poll(async () => (await records(tablet, COURSE))[0]!.playTime).toBeGreaterThan(400)
  await tablet.page.close()
}

test('a film that stands still on one phone goes on where the other has played it meanwhile', async ({ browser, phone }) => {
  await goOnWithTablet(browser, phone)
  await phone.returnToApp()
  await expect.poll(() => second(phone)).toBeGreaterThanOrEqual(400)
  // The film must move to the new second but stay paused; nobody has asked it to play.
  expect(await film(phone).evaluate((video: HTMLVideoElement) => video.paused)).toBe(true)
})

test('who closes the app over a film that stands still takes the other phone nowhere back', async ({ browser, context, phone }) => {
  await goOnWithTablet(browser, phone)
  const next = new Phone(await context.newPage())
  // The phone closes with its older place of about 309, while the school already has more than
  // 400. Neither its farewell nor what it leaves in the shared storage may win over that.
  await phone.page.close()
  await next.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expectPlaying(next, '重点内容逐条讲（上）')
  expect(await second(next)).toBeGreaterThan(400)
  expect((await records(next, COURSE))[0]!.playTime).toBeGreaterThan(400)
})

test('neither an answer that came too late nor a new phone that was told nothing takes a lesson back', async ({ browser, context, phone }) => {
  const account = await study(phone, COURSE)
  // Each call gives a phone with an empty storage, signed in as the same member.
  const signInAnew = async (): Promise<Phone> => {
    const other = new Phone(await browser.newPage())
    await other.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
    return other
  }
  await expectPlaying(phone, '重点内容逐条讲（上）')
  await jump(phone, 330)
  await expect.poll(() => second(phone)).toBeGreaterThan(332)
  // `route.fetch` hands the report to the school, yet the page is never given the answer. So the
  // phone must hold the report for undelivered although it has arrived, and `arrived` tells when
  // the school has answered.
  const arrived = new Promise((resolve) => void phone.once('**/addVideoLog', (route) => route.fetch().then(resolve)))
  await phone.returnToApp()
  await arrived
  await phone.page.close()

  const tablet = await signInAnew()
  await tablet.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expect.poll(() => second(tablet)).toBeGreaterThan(331)
  // The tablet goes past the first phone's place of about 332, so a late repetition of that older
  // report would now take the lesson back.
  await jump(tablet, 400)
  await expect.poll(() => second(tablet)).toBeGreaterThan(402)
  await tablet.returnToApp()
  await expect.poll(async () => (await records(tablet, COURSE))[0]!.playTime).toBeGreaterThan(400)
  await tablet.page.close()

  const next = new Phone(await context.newPage())
  // Created before the opening. The first phone's storage is in use again here, and the wait shows
  // that the app has asked for the records before the test goes on.
  const heard = next.page.waitForResponse('**/getLogByCourseId?*')
  await next.open()
  await heard
  const newest = await signInAnew()
  // This phone has nothing stored and its question for the records is refused. Over 401 seconds
  // are still expected, so it may neither start from nothing for good nor report such a start.
  await newest.once('**/getLogByCourseId?*', (route) => route.fulfill({ json: { code: 500 } }))
  await newest.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await expectPlaying(newest, '重点内容逐条讲（上）')
  await expect.poll(() => second(newest)).toBeGreaterThan(401)
})

test('a list that still scrolls when its page has closed causes no error', async ({ page, phone }) => {
  const errors: string[] = []
  // Listens from the beginning, since an error in the scroll handler would show up only in the
  // console.
  page.on('console', (line) => line.text().includes('TypeError') && errors.push(line.text()))
  await openAsOwner(phone, COURSE)
  // An element handle keeps hold of this very element. A locator would search again after the page
  // has closed and could not reach the old list.
  const list = await phone.front.locator('main').elementHandle()
  await phone.press('返回')
  await phone.expectPage(HOME)
  // The event makes sense only once the list has been taken out of the document, so that is
  // awaited first.
  await expect.poll(() => list!.evaluate(({ isConnected }) => isConnected)).toBe(false)
  await list!.evaluate((element) => element.dispatchEvent(new Event('scroll')))
  expect(errors).toEqual([])
})
