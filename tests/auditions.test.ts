/*
 * A learner goes from the start page to the free courses, narrows them by subject, watches one and
 * comes back to higher counts. Both counts are read before the course is opened, as the later
 * checks compare against them.
 */
import type { Locator } from '@playwright/test'
import { film, second } from './lessons'
import { expect, test, textOf, type Phone } from './phone'

const AUDITIONS = '/packages/course/views/activityAudition/activityAudition'
const COURSE = '/packages/course/views/courseInfo/courseInfo'

const tabs = (phone: Phone) => phone.front.locator('.majors').getByRole('button')
const rows = (phone: Phone) => phone.front.locator('.course-row')

test('a learner finds a course of their subject, tries it, and counts', async ({ page, phone }) => {
  await phone.signUp(902)
  await phone.store({ orgDeptId: 902, lockOrgId: 902 })
  await phone.open()
  await phone.front.getByText('精品课程免费听').click()
  await phone.expectPage(AUDITIONS)
  const sum = phone.front.getByText('人都在学的课程')
  await expect(rows(phone)).toHaveCount(10)

  await phone.press('筛选')
  const sheet = page.getByRole('dialog', { name: '筛选' })
  await sheet.getByRole('button', { name: '安全员' }).click()
  await expect(tabs(phone).nth(1)).toHaveText('安全员')
  // A choice in the sheet already renames the second tab, but the first one stays current until 确定
  // is pressed.
  await expect(tabs(phone).nth(0)).toHaveAttribute('aria-current', 'true')
  await sheet.getByRole('button', { name: '管理能力' }).click()
  await sheet.getByRole('button', { name: '确定' }).click()
  await expect(tabs(phone).nth(1)).toHaveAttribute('aria-current', 'true')
  await expect(rows(phone)).toHaveCount(2)
  await expect(rows(phone).first()).toContainText('《管理能力》')

  // Takes the first run of digits, so a text like 12次学习 gives 12. A text without digits throws,
  // which fails the test.
  const countIn = async (place: Locator): Promise<number> => Number(/\d+/.exec(await textOf(place))![0])
  const tried = rows(phone).first().locator('.foot')
  const [times, learners] = [await countIn(tried), await countIn(sum)]
  await rows(phone).first().click()
  await phone.expectPage(COURSE)
  await expect(film(phone)).toBeVisible()
  // The film has to be really running, past its first second, before the way back.
  await expect.poll(() => second(phone)).toBeGreaterThan(1)
  await expect(phone.front.getByRole('button', { name: '咨询' })).toBeVisible()
  // Checked after 咨询 is visible, so the button is absent from a page that has been drawn.
  await expect(phone.front.getByRole('button', { name: '立即报名' })).toBeHidden()
  await page.goBack()
  await phone.expectPage(AUDITIONS)
  await expect(tried).toContainText(`${times + 1}次学习`)
  // The course gains exactly one, while the sum only has to grow. It is polled because a number
  // read from a text isn't retried by itself.
  await expect.poll(() => countIn(sum)).toBeGreaterThan(learners)

  await tabs(phone).first().click()
  await expect(rows(phone)).toHaveCount(10)
})
