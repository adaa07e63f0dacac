/*
 * Goes down the list of news to its end and into an article, and reaches another article from the
 * contents of a course. Calls are answered by the test itself where one has to fail or an article
 * has to lack its details; those routes are set before the step that triggers the call.
 */
import { expect, test } from './phone'

test('the school’s news come down to the last, and one that fails can be tried again', async ({ phone }) => {
  await phone.open('/packages/home/pages/news/news')
  const rows = phone.front.locator('.article-row')
  await expect(rows).not.toHaveCount(0)
  // A page that loads moves the end further down. So the whole step is repeated, with half a
  // second for the closing line each time, until nothing more follows.
  await expect(async () => {
    await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
    await expect(phone.front.getByText('我也是有底线的')).toBeVisible({ timeout: 500 })
  }).toPass()
  // `count` doesn't wait, so it is asked after the end has been reached.
  expect(await rows.count()).toBeGreaterThan(20)

  await phone.once('**/news/getNews?*', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await rows.last().click()
  await expect(phone.front.getByText(/\d+阅读/)).toBeVisible()
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  await phone.press('重新加载')
  await expect(phone.front.locator('.rich-text')).not.toBeEmpty()
})

test('a lesson can be an article, which brings its own title', async ({ phone }) => {
  await phone.open('/packages/course/views/courseInfo/courseInfo?id=110103')
  await phone.front.getByRole('button', { name: '目录' }).click()
  await phone.front.getByRole('button', { name: '备考时间表：从今天到考前怎么安排' }).click()
  await phone.expectPage('/packages/home/pages/newsDetail/newsDetail')
  await expect(phone.front.getByRole('heading', { level: 2 })).toHaveText(/^\d{4}年一级建造师备考时间表/)
  await expect(phone.front.getByText(/^\d+阅读$/)).toBeVisible()
})

test('an article that nobody has read yet says so, and nothing of a time that it lacks', async ({ page, phone }) => {
  const article = { newsId: 1, title: '考前提醒', memo: null, createTime: null, readNum: null }
  await page.route('**/getOrgNews?*', (route) => route.fulfill({ json: { code: 200, data: { data: [article] } } }))
  await phone.open('/packages/home/pages/news/news')
  await phone.front.getByRole('button', { name: /考前提醒.*0阅读/ }).click()
  await expect(phone.front.locator('.rich-text')).not.toBeEmpty()
  // The missing number of readers has become 0 in the list; here no empty field may come out as
  // the word null.
  await expect(phone.front.getByText('null')).toHaveCount(0)
})
