import { expect, test } from './phone'

test('the back key closes what lies over the page, and only then the page', async ({ page, phone }) => {
  await phone.open('/sample/list')
  await phone.front.getByRole('button', { name: '再打开一页' }).click()
  const pages = page.locator('[data-page="/sample/list"]')
  await expect(pages).toHaveCount(2)
  await phone.front.getByRole('button', { name: '在弹层中选择' }).click()
  const drawer = phone.front.getByRole('dialog')
  await expect(drawer).toBeVisible()
  await page.goBack()
  await expect(drawer).toBeHidden()
  await page.waitForTimeout(300)
  await expect(pages).toHaveCount(2)
  await page.goBack()
  await expect(pages).toHaveCount(1)
})

test('the back key answers a question with no', async ({ page, phone }) => {
  await phone.open()
  await phone.openSample()
  await phone.front.getByRole('button', { name: '三种消息' }).click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toBeVisible()
  await page.goBack()
  await expect(question).toBeHidden()
  await phone.expectPage('/sample/sample')
})

test('keys reach only what lies on top, and come back to where they were', async ({ page, phone }) => {
  await phone.open('/sample/list')
  const opener = phone.front.getByRole('button', { name: '在弹层中选择' })
  const drawer = phone.front.getByRole('dialog')
  await opener.press('Enter')
  await expect(drawer).toBeFocused()
  for (let presses = 0; presses < 5; presses++) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.closest('.page-window'))).toBeNull()
  }
  await page.keyboard.press('Escape')
  await expect(drawer).toBeHidden()
  await expect(opener).toBeFocused()
})
