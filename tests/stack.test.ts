import { expect, test, type Page } from '@playwright/test'

const front = (page: Page) => page.locator('.page:not(.covered)')

async function openSample(page: Page): Promise<void> {
  await page.goto('/mobile/')
  await page.keyboard.press('F2')
  await page.getByRole('button', { name: '打开示例页面' }).click()
  await expect(front(page).getByRole('heading', { name: '示例' })).toBeVisible()
}

const scrollTop = (page: Page) => front(page).locator('.page-scroller').evaluate((element) => element.scrollTop)
const scrollTo = (page: Page, top: number) => front(page).locator('.page-scroller').evaluate((element, to) => element.scrollTo(0, to), top)

test('each page comes back as it was left, by the arrow and by the browser, and forward opens it anew', async ({ page }) => {
  await openSample(page)
  await front(page).getByLabel('写点什么').fill('第一页')
  await front(page).getByRole('button', { name: '再打开一页' }).click()
  await expect(front(page).getByRole('heading', { name: '造价 & 计量 #1 100%' })).toBeVisible()
  await front(page).getByLabel('写点什么').fill('第二页')
  await scrollTo(page, 500)

  await front(page).getByRole('button', { name: '返回' }).click()
  await expect(front(page).getByLabel('写点什么')).toHaveValue('第一页')
  await page.goForward()
  await expect(front(page).getByRole('heading', { name: '造价 & 计量 #1 100%' })).toBeVisible()
  await expect(front(page).getByLabel('写点什么')).toHaveValue('')
  expect(await scrollTop(page)).toBe(0)
  await page.goBack()
  await expect(front(page).getByLabel('写点什么')).toHaveValue('第一页')
  await page.goBack()
  await expect(front(page).getByRole('navigation')).toBeVisible()
})
