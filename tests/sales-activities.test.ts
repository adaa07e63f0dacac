/*
 * Follows the price of a course from an activity to the course's page and the checkout, then
 * visits activities that have nothing to sell. Answers of `activitytopics/info` are changed or
 * replaced on their way to the app, so a route is set before the page asks: ahead of the first
 * visit, or ahead of a reload.
 */
import { expect, test } from './phone'
import { CHECKOUT } from './shopping'

test('a course costs in the activity, on its page and at the checkout the same', async ({ page, phone }) => {
  await phone.signInAs('trainee')
  await phone.store({ orgDeptId: 900, lockOrgId: 900 })
  // A course without a discount of its own doesn't make the offer free.
  await page.route('**/activitytopics/info?*', async (route) => {
    const answer = await (await route.fetch()).json()
    answer.data.productList[0].discount = null
    await route.fulfill({ json: answer })
  })
  await phone.follow('活动详情：取证季')
  await expect(phone.front.getByRole('heading', { name: /^限时报名[1-9]/ })).toBeVisible()
  const left = phone.front.getByRole('timer')
  // One reading that the timer must leave behind shows that it runs, whatever time is left.
  const before = await left.innerText()
  await expect(left).not.toHaveText(before)
  const row = phone.front.getByRole('button', { name: /《理论知识》考点速学/ })
  // The row itself says what to expect later. The pattern takes the digits up to a decimal point:
  // ¥199.00 would give 199.
  const price = /¥(\d+)/.exec(await row.innerText())![1]!
  await row.click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  expect(new URL(page.url()).searchParams.get('activityId')).toBe('9001')
  await expect(phone.front.locator('.price').first()).toContainText(price)
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('合计')).toContainText(price)
})

test('an activity that is over offers nothing; one that the school can’t tell has no countdown', async ({ page, phone }) => {
  await phone.follow('活动详情：开学周')
  await expect(phone.front.getByRole('heading', { name: '活动已结束' })).toBeVisible()
  await expect(phone.front.getByText('¥')).toHaveCount(0)
  await expect(phone.front.getByRole('timer')).toHaveText(/^00\s*天\s*00\s*时\s*00\s*分\s*00\s*秒$/)
  await page.route('**/activitytopics/info?*', (route) => route.fulfill({ json: { code: 500, msg: '活动已下架' } }))
  await page.reload()
  await expect(phone.front.getByText('活动已下架')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  // An activity that is over shows a timer of zeros, but after a failed answer there must be none
  // at all.
  await expect(phone.front.getByRole('timer')).toBeHidden()
})
