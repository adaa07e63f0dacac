/*
 * Plays courses as their owner and checks that the login, the notes, the directory and the film
 * survive lapses, lost answers and reloads. The tests start through study or sign in by
 * themselves, then break one thing, such as the session, the network or a single call, and look at
 * what the learner is left with. Notes are checked by counting the articles with their text, which
 * shows both a lost note and a doubled one. Routes stay in force until they are removed or used
 * up, so the order of routing, pressing and unrouting decides which call is hit.
 */
import type { Route } from '@playwright/test'
import { keys } from '../src/keys'
import { film, jump, lesson, records, second } from './lessons'
import { expect, test, type Phone } from './phone'

const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LOGIN = '/packages/shop/pages/users/login/index'

const COURSE = 110103
const WITH_YEARS = 110131
const WITH_FORM = 110403
const LARGE = 110151

/** As who owns the course. Returns their account. */
async function study(phone: Phone, query: string): Promise<string> {
  const { account } = await phone.signInAs('owner')
  await phone.open(`${PLAY}?${query}`)
  return account
}

test('an owner whose token has lapsed still owns the course, and once their login has ended is asked for it', async ({ page, phone }) => {
  const account = await study(phone, `id=${COURSE}`)
  await expect(film(phone)).toBeVisible()
  const files = phone.front.getByRole('button', { name: '查看讲义' })
  // The token has been exchanged for another one, whose answer got lost.
  const refresh_token = await phone.stored('refresh_token')
  const params = { client_id: keys.clientId, client_secret: keys.clientSecret, grant_type: 'refresh_token', refresh_token }
  // The request goes past the page, so the phone's storage still holds the token that has just
  // been spent.
  await page.request.get('/auth/oauth/token', { params })
  const asked = page.waitForResponse('**/course/info?*')
  await phone.returnToApp()
  await asked
  // A changed token shows that the app has got over the lapse by itself. The pause after it gives
  // a late move to the login page time to show.
  await expect.poll(() => phone.stored('refresh_token')).not.toBe(refresh_token)
  await page.waitForTimeout(500)
  await phone.expectPage(PLAY)
  await expect(files).toBeVisible()

  await phone.press('笔记')
  await phone.front.getByRole('textbox').fill('还没写完')
  await phone.endSession()
  await phone.returnToApp()
  await phone.expectPage(LOGIN)
  // A login that has ended must not be mistaken for a course that has expired.
  await expect(page.getByText('该课程已过期')).toHaveCount(0)
  await phone.logIn(account)
  await phone.expectPage(PLAY)
  // The draft was never sent, so it can only come from what the phone kept while its owner logged
  // in again.
  await expect(phone.front.getByRole('textbox')).toHaveValue('还没写完')
  await phone.press('课程')
  await expect(files).toBeVisible()
  await expect(lesson(phone, '重点内容逐条讲（上）')).toHaveAttribute('aria-current', 'true')
})

test('who studies on after their login has ended is asked for it when they are back, once, and nothing is lost', async ({ page, phone }) => {
  // The clock has to be in place before the page loads, so that the page's timers are the ones
  // which runFor can drive later on.
  await page.clock.install()
  const account = await study(phone, `id=${COURSE}`)
  await expect.poll(() => second(phone)).toBeGreaterThan(307)
  await phone.endSession()
  await jump(phone, 400)
  // Beyond 401 the film is really playing on after the jump to 400, and not just standing there.
  await expect.poll(() => second(phone)).toBeGreaterThan(401)
  // Runs a minute's worth of timers at once, in which the app finds out that the login has ended.
  // It notes that in lapsedId but leaves the learner on the film until they return to the app.
  await page.clock.runFor(60_000)
  await expect.poll(() => phone.stored('lapsedId')).toBeTruthy()
  await phone.expectPage(PLAY)
  await phone.returnToApp()
  await phone.expectPage(LOGIN)
  // Going back without logging in turns the request down. The next return to the app, with a
  // second for its timers, must not bring the login page up again.
  await page.goBack()
  await phone.returnToApp()
  await page.clock.runFor(1000)
  await phone.expectPage(PLAY)
  await phone.open(LOGIN)
  await phone.logIn(account)
  await phone.untilSignedIn()
  // The jump to 400 came after the session had ended, so this time can reach the school only if
  // the phone kept it until the new login.
  await expect.poll(async () => (await records(phone, COURSE))[0]!.playTime).toBeGreaterThan(400)
})

test('the next member on the phone reads nothing of what the former one has written', async ({ page, phone }) => {
  await study(phone, `id=${COURSE}&canplay=1`)
  await phone.press('笔记')
  const note = phone.front.getByText('三个关键词')
  await expect(note).toBeVisible()
  await phone.front.getByRole('textbox').fill('只给自己看')
  await phone.endSession()
  await phone.returnToApp()
  await phone.expectPage(LOGIN)
  const { account } = await phone.personLike('learner')
  // With the course's answer held back, the page can show only what it already has. A note of the
  // former member that was left over would appear here.
  await page.route('**/course/info?*', () => undefined)
  await phone.logIn(account)
  await phone.expectPage(PLAY)
  await expect(note).toHaveCount(0)
  await page.unroute('**/course/info?*')
  await phone.returnToApp()
  await phone.press('笔记')
  await expect(phone.front.getByText('无笔记，开始记录难点笔记吧')).toBeVisible({ timeout: 15_000 })
  await expect(phone.front.getByRole('textbox')).toHaveValue('')
})

test('what has been written stands in the list once, though its answer or the list gets lost', async ({ page, phone }) => {
  await study(phone, `id=${COURSE}&canplay=1`)
  await expect(film(phone)).toBeVisible()
  await phone.press('笔记')
  const field = phone.front.getByRole('textbox')
  const note = (text: string) => phone.front.getByRole('article').filter({ hasText: text })
  // The school receives the call and handles it, but the page sees a broken connection. With times
  // set to 1 only the first call is hit; without it the answers stay lost until unroute.
  const lose = (answer: string, times?: number) =>
    page.route(answer, async (route) => {
      await route.fetch()
      await route.abort()
    }, { times })

  await lose('**/courseNotes/add', 1)
  await field.fill('答案丢了')
  await phone.press('发表')
  // The note is already with the school when its answer is lost, so a second copy would show here
  // if it were simply sent again as new.
  await expect(note('答案丢了')).toHaveCount(1)
  await expect(field).toHaveValue('')

  // Nobody can tell whether it has arrived, until the school answers again.
  await lose('**/courseNotes/add', 1)
  // Losing the course's answers as well takes away the means to look whether the note has arrived,
  // so the app has to admit a network error.
  await lose('**/course/info?*')
  await field.fill('什么都没回来')
  await phone.press('发表')
  await expect(page.getByText('网络异常请重试！')).toBeVisible({ timeout: 15_000 })
  await page.unroute('**/course/info?*')
  // The first try had reached the school, so this press must end in one article and not in two.
  await phone.press('发表')
  await expect(field).toHaveValue('')
  await expect(note('什么都没回来')).toHaveCount(1)

  // The list never answers now, so the new note has to show without it.
  await page.route('**/course/info?*', () => undefined)
  await field.fill('列表很慢')
  await phone.press('发表')
  await expect(note('列表很慢')).toHaveCount(1)
})

test('a note from a tunnel goes out once there is a network, and one that is half written waits', async ({ page, phone }) => {
  await study(phone, `id=${COURSE}&canplay=1`)
  await expect(film(phone)).toBeVisible()
  await phone.press('笔记')
  const field = phone.front.getByRole('textbox')
  await page.context().setOffline(true)
  for (const text of ['隧道里的第一条', '隧道里的第二条']) {
    await field.fill(text)
    await phone.press('发表')
    await expect(page.getByText('没有网络，已先存下，联网后自动发布')).toBeVisible()
    await expect(field).toHaveValue('')
  }
  await field.fill('写到一半')
  // The page is left while still offline and the network returns only afterwards. What was put
  // aside must outlive the page that it was written on.
  await page.goBack()
  await page.context().setOffline(false)

  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await phone.press('笔记')
  // Only what was published with 发表 goes out by itself; the third text is still a draft and
  // returns to the field.
  await expect(field).toHaveValue('写到一半')
  for (const text of ['隧道里的第一条', '隧道里的第二条']) {
    await expect(phone.front.getByRole('article').filter({ hasText: text })).toHaveCount(1, { timeout: 15_000 })
  }
})

test('a note whose writer left before anybody could tell whether it has arrived is there once', async ({ page, phone }) => {
  await study(phone, `id=${COURSE}&canplay=1`)
  await expect(film(phone)).toBeVisible()
  await phone.press('笔记')
  const note = phone.front.getByRole('article').filter({ hasText: '下车前写的' })
  // The route itself is handed to the test, so the call hangs until abort. Unlike in the tests
  // with a lost answer, this call never reaches the school.
  const sent = new Promise<Route>((hold) => void phone.once('**/courseNotes/add', hold))
  await phone.front.getByRole('textbox').fill('下车前写的')
  await phone.press('发表')
  const call = await sent
  await phone.press('返回')
  await expect(note).toBeHidden()
  // An aborted call has no response, so this wait can only end with a second attempt, made after
  // the writer has left the page.
  const again = page.waitForResponse('**/courseNotes/add')
  await call.abort()
  await again
  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await phone.press('笔记')
  await expect(note).toHaveCount(1)
  await expect(phone.front.getByRole('textbox')).toHaveValue('')
})

test('a note that is sent again after a reload, which came before its answer, is there once', async ({ page, phone }) => {
  await study(phone, `id=${COURSE}&canplay=1`)
  await expect(film(phone)).toBeVisible()
  await phone.press('笔记')
  const field = phone.front.getByRole('textbox')
  await field.fill('刷新之前写的')
  const arrived = new Promise<void>((resolve) => {
    // The school gets the note, but the page's call is never answered. The promise resolves once
    // the school has replied, so the reload surely comes after the note was stored and before the
    // page knows.
    void phone.once('**/courseNotes/add', (route) => route.fetch().then(() => resolve()))
  })
  await phone.press('发表')
  await arrived
  await page.reload()
  await phone.press('笔记')
  await expect(field).toHaveValue('刷新之前写的')
  await phone.press('发表')
  await expect(field).toHaveValue('')
  await expect(phone.front.getByRole('article').filter({ hasText: '刷新之前写的' })).toHaveCount(1)
})

test('the directory stays where it is while the years are on their way', async ({ page, phone }) => {
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/selectCourseRelevance?*', (route) => held.then(() => route.continue()))
  await study(phone, `id=${WITH_YEARS}&canplay=1`)
  const first = phone.front.locator('.lesson-row').first()
  await expect(film(phone)).toBeVisible()
  // Position and size are taken before the years arrive and must be the same afterwards, so late
  // content may not push the rows down.
  const before = await first.boundingBox()
  const years = page.waitForResponse('**/selectCourseRelevance?*')
  answer()
  await years
  await page.waitForTimeout(300)
  expect(await first.boundingBox()).toEqual(before)
})

test('on a small phone the lesson that goes on is in view among three hundred, unless the learner looks around', async ({ page, phone }) => {
  await page.setViewportSize({ width: 320, height: 568 })
  // The lesson's id is the course's with 00250 behind it, here 11015100250, which lies far down
  // the list.
  await study(phone, `id=${LARGE}&canplay=1&moduleId=${LARGE}00250`)
  const current = phone.front.locator('.lesson-row[aria-current=true]')
  await expect(current).toBeInViewport({ ratio: 1 })
  // The second look catches content that comes late and pushes the lesson out of view again.
  await page.waitForTimeout(500)
  await expect(current).toBeInViewport({ ratio: 1 })

  const top = phone.front.getByRole('button', { name: '分享', exact: true })
  await page.route('**/playUrls?*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500))
    await route.continue()
  })
  await page.route('**/getLogByCourseId?*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500))
    await route.continue()
  })
  await page.reload()
  // The touch on the head comes while both delayed calls are still out. When the lesson is marked
  // as current after that, the page must not scroll away from the learner.
  await phone.front.locator('.course-head').click()
  await expect(current).toHaveCount(1)
  await expect(top).toBeInViewport()
})

test('a course opens at the lesson that goes on, with nothing above it cut in half', async ({ phone }) => {
  await study(phone, `id=${COURSE}`)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toBeInViewport({ ratio: 1 })
  // Runs inside the browser, so it can use nothing from outside its own body. With the edge at
  // 300, a block from 280 to 340 is cut, while one from 299.5 is not: a pixel either way allows
  // for fractions.
  const isCut = (block: Element): boolean => {
    const { top, bottom } = block.getBoundingClientRect()
    const edge = block.closest('main')!.getBoundingClientRect().top
    return top < edge - 1 && bottom > edge + 1
  }
  // Proves that the page has scrolled at all; at the very top nothing could be cut and the check
  // below would mean little.
  await expect(phone.front.getByText('查看讲义')).not.toBeInViewport()
  const blocks = await phone.front.locator('.course-head, .course-tools, .year-row, .lesson-row').all()
  expect(await Promise.all(blocks.map((block) => block.evaluate(isCut)))).not.toContain(true)
})

test('a year that has been withdrawn gives way to the page’s own after a reload', async ({ page, phone }) => {
  await study(phone, `id=${WITH_YEARS}&canplay=1`)
  await expect(film(phone)).toBeVisible()
  await phone.front.getByRole('button', { name: /^年份/ }).click()
  await phone.front.getByRole('radio').last().click()
  await phone.press('确定')
  await expect(lesson(phone, '这次考到了哪些考点')).toBeVisible()
  await expect.poll(() => film(phone).evaluate((video: HTMLVideoElement) => !video.paused)).toBe(true)
  // The other year is a course with an id of its own, 900110131 for 110131. Only that one is
  // refused after the reload, so the page can still load the course in its address.
  const former = 900_000_000 + WITH_YEARS
  await page.route(`**/course/info?*courseId=${former}*`, (route) => route.fulfill({ json: { code: 500, msg: '课程不存在或已下架' } }))
  await page.reload()
  await expect(lesson(phone, '怎样听一节课')).toBeVisible()
  await expect(lesson(phone, '这次考到了哪些考点')).toHaveCount(0)
})

test('while a study form is due, the play button leads to it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${WITH_FORM}&canplay=1`)
  const dialog = phone.front.getByRole('dialog', { name: '系统提示' })
  await expect(dialog).toBeVisible()
  // The query for the form hangs from here on, so after the way back the play button must lead to
  // the dialog without waiting for a new answer.
  await page.route('**/courseForm/query?*', () => undefined)
  await dialog.getByRole('button').click()
  await page.goBack()
  await phone.expectPage(PLAY)
  await phone.press('播放')
  await expect(dialog).toBeVisible()
})

test('the film waits while the school’s notice lies over it', async ({ page, phone }) => {
  const { account } = await phone.personLike('owner', { warned: false })
  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await phone.logIn(account)
  await phone.expectPage(PLAY)
  const notice = page.getByRole('button', { name: '我已了解' })
  await expect(notice).toBeVisible()
  await expect(film(phone)).toBeVisible()
  const isPaused = () => film(phone).evaluate((video: HTMLVideoElement) => video.paused)
  await page.waitForTimeout(1500)
  // A single look after the pause, because a poll would be content with a film that is paused for
  // just a moment before it starts.
  expect(await isPaused()).toBe(true)
  await notice.click()
  await expect.poll(isPaused).toBe(false)
})

test('a note that is written on the page of a package stays there', async ({ phone }) => {
  await study(phone, 'id=110101')
  await expect(film(phone)).toBeVisible()
  await phone.press('笔记')
  await phone.front.getByRole('textbox').fill('先看大纲')
  await phone.press('发表')
  await phone.untilQuiet()
  await expect(phone.front.getByText('先看大纲')).toBeVisible()
})
