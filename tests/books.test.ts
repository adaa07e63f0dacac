/*
 * Follows a guest from the start page to a book's details, and checks that the first picture of
 * its description ends within the right edge of the screen.
 */
import { expect, test } from './phone'

test('a guest looks at a book', async ({ phone }) => {
  await phone.open('/?orgDeptId=900')
  await phone.press('购买书籍')
  await phone.front.getByRole('button', { name: /一级建造师通关教材/ }).click()
  await phone.expectPage('/packages/course/views/bookCourse/bookDetailCourse/bookDetailCourse')
  await expect(phone.front.getByText('第一遍 = 读懂')).toBeVisible()
  const picture = phone.front.locator('.rich-text img').first()
  await picture.scrollIntoViewIfNeeded()
  const box = (await picture.boundingBox())!
  expect(box.x + box.width).toBeLessThanOrEqual(phone.page.viewportSize()!.width)
})
