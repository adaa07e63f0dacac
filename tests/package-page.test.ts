/*
 * These journeys go through the page of a package: its subjects, the progress on its entries, its
 * papers, its chart of days, and the ways in and out. Small helpers find a subject, an entry or a
 * course by part of its name. The tests of progress note what is shown at first, study by means of
 * watch or hand in a paper, then go back page by page and expect the new state. Two tests step in
 * between page and school with page.route, one to delay a record and one to empty a list.
 */
import { answerNext, handIn } from './attempts'
import { filmIn } from './films'
import { expect, test, type Phone } from './phone'

const PAGE = '/packages/me/views/myCourseInfo/myCourseInfo'
/**
 * Cuts the last name off PAGE but keeps its folder, which gives
 * /packages/me/views/myCourseInfo/myVideo/myVideo.
 */
const VIDEOS = `${PAGE.replace(/\w+$/, '')}myVideo/myVideo`
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const ADDRESS = `${PAGE}?courseId=110101`

const subject = (phone: Phone, name: string) => phone.front.getByRole('navigation', { name: '科目' }).getByRole('button', { name })
const entry = (phone: Phone, name: string) => phone.front.getByRole('button', { name })
const course = (phone: Phone, name: string) => phone.front.locator('.meal-course', { hasText: name })

/** The first number in a text. */
const figure = async (phone: Phone, name: string): Promise<number> => Number(/\d+/.exec(await entry(phone, name).innerText())?.[0])

/** Far enough for its course to show it; `from`: a second to go to first. */
async function watch(phone: Phone, from = 0): Promise<void> {
  await phone.expectPage(PLAY)
  const film = phone.front.locator('video')
  // currentTime is not touched until filmIn has found a film in the player.
  await expect.poll(() => filmIn(film)).toBeTruthy()
  const second = (): Promise<number> => film.evaluate((video: HTMLVideoElement) => video.currentTime)
  // With 0 the film plays on from where it stands. The starting point is read after the jump, so
  // with 100 the wait ends a little past 103, and the jump alone cannot satisfy it.
  if (from) await film.evaluate((video: HTMLVideoElement, to) => void (video.currentTime = to), from)
  const before = await second()
  await expect.poll(second).toBeGreaterThan(before + 3)
}

test('a package opens at the subject studied last; a course of another one brings that forward', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open('/views/study/study')
  await entry(phone, '一级建造师全科通关套餐').click()
  await phone.expectPage(PAGE)
  await expect(subject(phone, '建设工程经济')).toHaveAttribute('aria-current', 'true')
  // The pattern asks for a first digit from 1 to 9, so 0% does not pass.
  await expect(entry(phone, '我的视频')).toContainText(/学习进度:[1-9]\d*%/)

  await subject(phone, '建设工程项目管理').click()
  await expect(entry(phone, '我的视频')).toContainText('学习进度:0%')
  await entry(phone, '我的视频').click()
  await phone.expectPage(VIDEOS)
  await phone.press('其他阶段')
  await expect(page.getByText('当前阶段还没有配置课程!')).toBeVisible()
  await phone.press('冲刺阶段')
  // A locator is looked up anew at each use. After the way back it finds the same card with its
  // new text, because it does not depend on 未学习.
  const opened = course(phone, '考前串讲班').first()
  await expect(opened).toContainText('未学习')
  await opened.click()
  await watch(phone, 100)
  await page.goBack()
  await expect(opened).toContainText(/最近学习- 已学[1-9]\d*%/)
  await page.goBack()
  // The chosen subject has to survive the way through the videos and the lesson; a page that
  // started afresh could open at another one.
  await expect(subject(phone, '建设工程项目管理')).toHaveAttribute('aria-current', 'true')
  await expect(entry(phone, '我的视频')).toContainText(/学习进度:[1-9]\d*%/)
})

test('a package opens the papers of its exam, whichever the learner prepares for, and counts them', async ({ page, phone }) => {
  await phone.signInAs('daily')
  await phone.store({ curMajorId: 1104 })
  await phone.open(ADDRESS)
  await subject(phone, '建设工程经济').click()
  await expect(entry(phone, '历年真题')).toContainText('学习进度:0%')
  // figure gives NaN while the text holds no digits, so polling goes on until a count is really
  // shown. The 0 here is the base for the 1 expected at the end.
  await expect.poll(() => figure(phone, '做题记录')).toBe(0)
  await entry(phone, '历年真题').click()
  const papers = phone.front.getByText(/《建设工程经济》真题/)
  await papers.nth(1).click()
  await phone.expectPage('/packages/exam/examInfo/examInfo')
  await phone.front.getByRole('button', { name: /练习/ }).first().click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  await answerNext(phone, 1)
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  // The first step back from the report leads to examInfo and not to the exam page, so a paper
  // that was handed in cannot be entered again by going back.
  for (const at of ['/packages/exam/examInfo/examInfo', '/packages/exam/history/history', PAGE]) {
    await page.goBack()
    await phone.expectPage(at)
  }
  await expect(entry(phone, '历年真题')).toContainText(/学习进度:[1-9]\d*%/)
  await expect.poll(() => figure(phone, '做题记录')).toBe(1)
})

test('what is given with a package plays like its other courses', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(ADDRESS)
  await subject(phone, '建设工程合同管理').click()
  // Names match by part, so this counts every button that shows a progress; for this subject there
  // is just one.
  await expect(entry(phone, '学习进度')).toHaveCount(1)
  await entry(phone, '我的视频').click()
  const given = course(phone, '监理工程师《建设工程合同管理》')
  await expect(given).toContainText('未学习')
  // The school hears of it after the learner is back.
  await page.route(/addVideoLog/, async (route) => {
    // The record is held back for 1.5 seconds and then sent on unchanged. The card is thus visible
    // again before the school knows of the lesson, and still has to change within the wait below.
    await new Promise((resolve) => setTimeout(resolve, 1500))
    await route.continue()
  })
  await given.click()
  await watch(phone, 100)
  await page.goBack()
  await expect(given).toContainText(/最近学习- 已学[1-9]\d*%/)
  await page.goBack()
  await expect(subject(phone, '建设工程合同管理')).toHaveAttribute('aria-current', 'true')

  // One subject by its name, though each exam has its own.
  await subject(phone, '赠 建设工程法规及相关知识').click()
  await entry(phone, '我的视频').click()
  await expect(course(phone, '一级建造师')).toHaveCount(1)
  // The two courses share the subject but lie in different stages, so each stage shows one.
  await phone.press('其他阶段')
  await expect(course(phone, '二级建造师')).toHaveCount(1)
})

test('the days of a package: a week back and forward, and the week that ends on a marked day', async ({ phone }) => {
  await phone.signInAs('daily')
  await phone.open(ADDRESS)
  const days = phone.front.locator('.days-panel')
  // The chart opens at its latest week, so there is no way forward until the learner has gone
  // back.
  await expect(days.getByRole('button', { name: '后七天' })).toHaveCount(0)
  await expect(days.locator('li small').first()).toBeVisible()
  // A column ends where the lines beside it say.
  await expect.poll(() => days.locator('.week-chart').evaluate((chart) => {
    const lines = chart.querySelector('.lines')!
    // Label divided by height gives what one pixel is worth. With a label of 50 over 100 pixels
    // that is 0.5, so a column of 40 pixels stands for 20, and its own label may differ by 0.5 at
    // most, which is one pixel. All seven columns must pass.
    const scale = Number(lines.querySelector('small')!.textContent) / lines.clientHeight
    return Array.from(chart.querySelectorAll('li'), (day) =>
      Math.abs(day.querySelector('i')!.clientHeight * scale - Number(day.querySelector('small')!.textContent)) <= scale)
  })).toEqual(Array(7).fill(true))
  await days.getByRole('button', { name: '前七天' }).click()
  await days.getByRole('button', { name: '后七天' }).click()
  await expect(days.getByRole('button', { name: '后七天' })).toHaveCount(0)
  // On the first of a month nothing is marked yet.
  await days.getByRole('button', { name: '前七天' }).click()
  await days.getByRole('button', { name: /月$/ }).click()
  const marked = days.locator('.marked').first()
  // parseInt drops whatever follows the digits in the cell, and padStart turns 7 into 07, the form
  // in which the range shown above the chart ends.
  const day = String(parseInt(await marked.innerText())).padStart(2, '0')
  await marked.click()
  await expect(days.getByText(new RegExp(`-\\d{4}\\.\\d{2}\\.${day}$`))).toBeVisible()
})

test('by its address: after the login, or to what it offers; from a lesson to the list of its courses', async ({ phone }) => {
  // Gets an account without signing in, so that opening the address has to pass through the login
  // and then return to the package.
  const { account } = await phone.personLike('owner')
  await phone.open(ADDRESS)
  await phone.logIn(account)
  await phone.expectPage(PAGE)
  await entry(phone, '我的视频').click()
  await course(phone, '精讲班').first().click()
  await watch(phone)
  await phone.press('切换课程')
  await phone.expectPage('/packages/me/views/myCourse/mealInfo/mealInfo')

  // This address names something else, and the same page has to hand over to the course's own
  // page.
  await phone.open(`${PAGE}?courseId=110201`)
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
})

test('a package of live courses alone leads to these', async ({ page, phone }) => {
  await phone.signInAs('owner')
  // Must be in place before the page opens. The school's real answer is kept except for its
  // courses, which become an empty list, so the live ones remain as the only way on.
  await page.route('**/course/info?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...answer.data, courses: [] } } })
  })
  await phone.open(ADDRESS)
  await entry(phone, '我的视频').click()
  await course(phone, '直播').first().click()
  await phone.expectPage(PLAY)
  await phone.open('/packages/me/views/myCourse/mealInfo/mealInfo?courseId=110101')
  await course(phone, '直播').first().click()
  await phone.expectPage(PLAY)
})
