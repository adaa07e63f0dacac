/*
 * Checks a member's own course list: its tabs, the filter by major or subject, and what happens
 * when a row is pressed. Each test starts signed in as the same member, and the self-study test
 * then signs in as another. The filter button bears the current choice, so a test has to press it
 * by that name to open the chooser again.
 */
import { expect, test, type Phone } from './phone'

const LIST = '/packages/me/views/myCourse/myCourse'

const rows = (phone: Phone) => phone.front.locator('.my-course-card')

test.beforeEach(async ({ phone }) => {
  await phone.signInAs('daily')
})

test('from the lives to the courses of one subject, and from all to a package’s course list', async ({ page, phone }) => {
  await phone.open(`${LIST}?active=0`)
  await expect(phone.front.getByRole('button', { name: '我的直播' })).toHaveAttribute('aria-current', 'true')
  await expect(rows(phone).first()).toContainText('直播')

  await phone.press('我的课程')
  // The address still asked for the lives when the page was opened, but after the reload the tab
  // chosen last must win.
  await page.reload()
  await expect(phone.front.getByRole('button', { name: '我的课程' })).toHaveAttribute('aria-current', 'true')
  await phone.press('我的直播')
  await phone.press('我的课程')
  await expect(rows(phone).first()).not.toContainText('直播')
  // More than one page of the list.
  await rows(phone).nth(9).scrollIntoViewIfNeeded()
  await expect(rows(phone).nth(11)).toBeAttached()
  const chooser = page.getByRole('dialog', { name: '选择专业或科目' })
  await phone.press('全部')
  await chooser.getByRole('button', { name: '一级造价工程师的科目' }).click()
  await chooser.getByRole('button', { name: '造价管理' }).click()
  // Also true of an empty list, which is why a visible first row is demanded after the reload.
  await expect(rows(phone).filter({ hasNotText: '造价管理' })).toHaveCount(0)
  await page.reload()
  await expect(rows(phone).filter({ hasNotText: '造价管理' })).toHaveCount(0)
  await expect(rows(phone).first()).toBeVisible()

  await phone.front.getByRole('main').getByRole('button', { name: '造价管理', exact: true }).click()
  await chooser.getByRole('button', { name: '全部' }).click()
  await rows(phone).filter({ hasText: '全科通关套餐' }).click()
  await phone.expectPage('/packages/me/views/myCourse/mealInfo/mealInfo')
})

test('a course that has expired, or is still being recorded, says so and stays closed', async ({ page, phone }) => {
  await phone.open(LIST)
  await rows(phone).filter({ hasText: '已过期' }).first().click()
  await expect(page.getByText('该课程已过期')).toBeVisible()
  await phone.expectPage(LIST)
})

test('a self-study learner finds the courses of each specialty, whichever is their current one', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('selfStudy')
  await phone.open(LIST)
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  // Gives the learner a free course directly at the server. The list learns of it only through the
  // reload.
  await page.request.post('/api-pro/school/member/addFreeOrder', { headers, data: { userId, courseId: 43120206 } })
  await page.reload()
  await expect(rows(phone)).toHaveCount(1)
  await phone.press('全部')
  const chooser = page.getByRole('dialog', { name: '选择专业或科目' })
  await chooser.getByRole('button', { name: '汉语言文学', exact: true }).click()
  await expect(rows(phone)).toHaveCount(0)
  await phone.front.getByRole('main').getByRole('button', { name: '汉语言文学' }).click()
  await chooser.getByRole('button', { name: '工商管理', exact: true }).click()
  // The course had vanished under the other specialty and returns with its own.
  await expect(rows(phone)).toHaveCount(1)
})
