import { answerNext, handIn, openPaper } from './attempts'
import { expect, test, textOf } from './phone'

test('a report leads to a package: its classes, their lessons and papers, and where it is sold', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  await openPaper(phone, 'mock', 'test')
  await answerNext(phone, 1)
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  await phone.front.locator('.courses .course-row').first().click()
  await phone.expectPage('/packages/exam/courseInfo/courseInfo')
  const id = new URL(page.url()).searchParams.get('id')
  await phone.press('目录')

  const classes = phone.front.locator('.class-strip button')
  await expect(classes.first()).toHaveAttribute('aria-current', 'true')
  // They stand by subject.
  await expect(classes.nth(1)).toContainText('建设工程经济')
  const lessons = phone.front.locator('.lesson-row')
  const other = classes.filter({ hasText: '建设工程项目管理' }).first()
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/course/info?*', (route) => held.then(() => route.continue()))
  await other.click()
  // Who looks at all classes meanwhile has chosen no other.
  await phone.press('全部班级')
  answer()
  await expect(other).toHaveAttribute('aria-current', 'true')
  await expect(lessons.filter({ hasText: '建设工程项目管理' }).first()).toBeAttached()

  const sheet = page.getByRole('dialog', { name: '全部班级' })
  await expect(sheet.locator('.course-papers').getByRole('button').first()).toBeVisible()
  await sheet.getByRole('button', { name: '我的资料' }).click()
  await expect(sheet.locator('.handouts')).toBeVisible()
  await sheet.getByRole('button', { name: '关闭' }).click()

  await lessons.first().click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  expect(new URL(page.url()).searchParams.get('id')).toBe(id)
})

test('who has the package studies the lesson that they have chosen, of whichever class', async ({ phone }) => {
  await phone.signInAs('owner')
  await phone.open('/packages/exam/courseInfo/courseInfo?id=110101')
  await phone.press('目录')
  await phone.front.locator('.class-strip button').filter({ hasText: '建设工程项目管理' }).first().click()
  const lesson = phone.front.locator('.lesson-row').filter({ hasText: '建设工程项目管理' }).first()
  const name = await textOf(lesson.locator('b'))
  // A tap of its own, not the second of an impatient finger.
  await phone.page.waitForTimeout(600)
  await lesson.click()
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText(name)
})
