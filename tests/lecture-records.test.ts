/*
 * Follows what a learner has watched, from the list of days through the details of a course into
 * the player and back. The player is what moves the records on, so the tests watch for a few
 * seconds, go back and expect the list or the lesson to show it without being reopened. Expired
 * courses, courses only tried, and visitors who aren't signed in are turned away, each in its own
 * manner.
 */
import { film, second } from './lessons'
import { expect, test, type Phone } from './phone'

const RECORDS = '/packages/me/views/lectureRecord/lectureRecord'
const DETAILS = '/packages/me/views/lectureRecord/lectureRecordList/lectureRecordList'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const LOGIN = '/packages/shop/pages/users/login/index'

const cards = (phone: Phone) => phone.front.locator('.record-card')
/**
 * The headings of the second level carry the dates that the cards are grouped under.
 */
const days = (phone: Phone) => phone.front.getByRole('heading', { level: 2 })

/**
 * Signing in has to come first: without it the records lead to the login page, as the last test
 * shows.
 */
async function openAs(phone: Phone, who: Parameters<Phone['signInAs']>[0], address: string): Promise<void> {
  await phone.signInAs(who)
  await phone.open(address)
}

/**
 * The button is named after the current choice, such as 科目：全部, so the caller has to pass what is
 * chosen now as well as what is wanted.
 */
async function chooseSubject(phone: Phone, before: string, name: string): Promise<void> {
  await phone.press(`科目：${before}`)
  // Those that the learner has courses for stand above all others.
  await phone.front.getByRole('button', { name, exact: true }).first().click()
  await phone.expectPage(RECORDS)
}

test('what was watched stands day by day, goes on at its second, and is found again at the same place', async ({ page, phone }) => {
  // Has to precede the loading of the page, so that its timers run on this clock and runFor can
  // push them forward later.
  await page.clock.install()
  await openAs(phone, 'daily', RECORDS)
  await expect(cards(phone)).toHaveCount(10)
  await chooseSubject(phone, '全部', '工程经济')
  await expect(cards(phone)).toHaveCount(6)
  for (const card of await cards(phone).all()) await expect(card).toContainText('《建设工程经济》')
  await chooseSubject(phone, '工程经济', '全部')
  await expect(cards(phone)).toHaveCount(10)

  // The second day goes on there.
  await cards(phone).last().scrollIntoViewIfNeeded()
  await expect(cards(phone)).toHaveCount(20)
  const dates = await days(phone).allTextContents()
  // Each date may stand only once, newest first. A day whose cards arrive in two loads must
  // therefore not get a second heading.
  expect(dates).toEqual([...new Set(dates)].sort().reverse())

  const record = (lesson: string) => cards(phone).filter({ hasText: '《建设工程项目管理》精讲班' }).filter({ hasText: lesson })
  const next = record('重点内容逐条讲（上）')
  await next.scrollIntoViewIfNeeded()
  const place = (await next.boundingBox())!.y
  await record('重点内容逐条讲（下）').getByRole('button').first().click()
  await phone.expectPage(PLAY)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('重点内容逐条讲（下）')
  // The film must go on near the second where it was left: past 33 rules out a start from the
  // beginning, and below 43 a jump too far ahead.
  await expect.poll(() => second(phone)).toBeGreaterThan(33)
  expect(await second(phone)).toBeLessThan(43)
  // So many seconds have to be told.
  await page.clock.runFor(3000)
  await page.goBack()
  await phone.expectPage(RECORDS)
  // The Swedish format writes a date as year-month-day, like the headings. The time zone is fixed,
  // because elsewhere it may already be, or still be, another day.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
  await expect(days(phone).first()).toHaveText(today)
  await expect(cards(phone).first()).toContainText('重点内容逐条讲（下）')
  // The lesson just watched moves to the top under today, yet its former neighbour must stay
  // within 60 pixels of its old place on the screen.
  expect(Math.abs((await next.boundingBox())!.y - place)).toBeLessThan(60)
})

test('the details of a course tell of each lesson how much has been watched, and open it there', async ({ page, phone }) => {
  await openAs(phone, 'daily', RECORDS)
  await cards(phone).first().getByRole('button', { name: '查看听课明细' }).click()
  await phone.expectPage(DETAILS)
  const lesson = (name: string) => phone.front.getByRole('button', { name })
  await expect(lesson('容易混淆的考点对比')).toContainText('已学62%')
  await expect(lesson('典型例题带练')).toContainText('未学')
  await phone.press('基础精讲')
  await expect(lesson('典型例题带练')).toBeHidden()
  await lesson('高频考点速记').click()
  await phone.expectPage(PLAY)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('高频考点速记')
  await expect.poll(() => second(phone)).toBeGreaterThan(3)
  await page.goBack()
  // Any share from 1% up will do, but 已学0% won't.
  await expect(lesson('高频考点速记')).toContainText(/已学[1-9]/)
  // This lesson was folded away before the player opened; on the way back it has to be in sight
  // again.
  await expect(lesson('典型例题带练')).toBeVisible()
})

test('where the school has no records of a course, each of its lessons is still to be studied', async ({ page, phone }) => {
  // The call succeeds but brings null in place of records. The lesson checked below is the one
  // that shows 已学62% with them.
  await page.route('**/videoLog/getLogByCourseId?*', (route) => route.fulfill({ json: { code: 0, data: null } }))
  await openAs(phone, 'daily', RECORDS)
  await cards(phone).first().getByRole('button', { name: '查看听课明细' }).click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByRole('button', { name: '容易混淆的考点对比' })).toContainText('未学')
})

test('an expired course stays closed, and one that was only tried opens where it is sold', async ({ page, phone }) => {
  await openAs(phone, 'owner', RECORDS)
  const expired = cards(phone).filter({ hasText: '已过期' })
  for (const button of await expired.getByRole('button').all()) {
    await button.click()
    await expect(page.getByText('该课程已过期')).toBeVisible()
    // The message has to go before the next button is pressed, or the old one would pass for the
    // answer to it.
    await expect(page.getByText('该课程已过期')).toBeHidden()
  }
  await phone.expectPage(RECORDS)

  await phone.open(`${DETAILS}?courseId=110501`)
  await expect(phone.front.getByRole('button', { name: '未解锁' }).first()).toBeDisabled()
  // A lesson that may be tried leads to the page of the course with its film, not into the player.
  await phone.front.getByRole('button', { name: '怎样' }).first().click()
  await phone.expectPage(DETAIL)
  await expect(film(phone)).toBeVisible()
})

test('signed out there is nothing to see but the way to sign in', async ({ page, phone }) => {
  await phone.open(RECORDS)
  await phone.expectPage(LOGIN)
  // Going back from the login must show this text and not lead straight to the login again.
  await page.goBack()
  await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
})
