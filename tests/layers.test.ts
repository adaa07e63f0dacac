/*
 * Checks how the back key, Escape and Tab behave while a drawer or a dialog lies over a page, and
 * how dialogs that open by themselves take turns. page.goBack() plays the back key, so a step back
 * must take off the upper layer before it touches the page beneath.
 */
import { expect, test } from './phone'

test('the back key closes what lies over the page, and only then the page', async ({ page, phone }) => {
  await phone.open('/sample/list')
  await phone.front.getByRole('button', { name: '再打开一页' }).click()
  // Pages further down stay in the document, so this count is the depth of the stack: 2 after
  // 再打开一页, 1 once the upper page is closed.
  const pages = page.locator('[data-page="/sample/list"]')
  await expect(pages).toHaveCount(2)
  await phone.front.getByRole('button', { name: '在弹层中选择' }).click()
  const drawer = phone.front.getByRole('dialog')
  await expect(drawer).toBeVisible()
  await page.goBack()
  await expect(drawer).toBeHidden()
  // Without this pause the count could still be 2 merely because a page closing along with the
  // drawer had not gone yet.
  await page.waitForTimeout(300)
  await expect(pages).toHaveCount(2)
  await page.goBack()
  await expect(pages).toHaveCount(1)
})

test('over the first page the back key closes a layer as well, and leaves the app only then', async ({ page, phone }) => {
  // Puts an entry before the app into the history, for the last step back to land on.
  await page.goto('/demo')
  await phone.open('/sample/list')
  const drawer = phone.front.getByRole('dialog')
  // Escape stands between two steps back: if it left a history entry behind, a later goBack would
  // be spent on that entry and not reach /demo in the end.
  for (const close of [() => page.goBack(), () => page.keyboard.press('Escape'), () => page.goBack()]) {
    await phone.front.getByRole('button', { name: '在弹层中选择' }).click()
    await expect(drawer).toBeVisible()
    await close()
    await expect(drawer).toBeHidden()
    await phone.expectPage('/sample/list')
  }
  await page.goBack()
  await expect(page).toHaveURL(/\/demo$/)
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
    // closest gives null when the focus is outside every page window, be it in the drawer or on
    // the body.
    expect(await page.evaluate(() => document.activeElement?.closest('.page-window'))).toBeNull()
  }
  await page.keyboard.press('Escape')
  await expect(drawer).toBeHidden()
  await expect(opener).toBeFocused()
})

test('what opens by itself comes one at a time', async ({ page, phone }) => {
  await phone.signInAs('unsigned', { warned: false })
  await phone.store({ phone: { version: '1.0.9', versionCode: 109 } })
  // Listens before the page opens, as the answer may come while it is still loading.
  const offered = page.waitForResponse('**/checkUpdate?*')
  await phone.open()
  await offered
  const open = phone.front.getByRole('dialog')
  const seen: (string | null)[] = []
  for (let left = 3; left > 0; left--) {
    await expect(open).toHaveCount(1)
    // The order of the three isn't laid down, so their labels are collected and both lists sorted
    // before they are compared.
    seen.push(await open.getAttribute('aria-label'))
    await open.getByRole('button', { name: '关闭' }).click()
  }
  expect(seen.toSorted()).toEqual(['协议待签署', '发现新版本', '重要安全提醒'].toSorted())
  await expect(open).toHaveCount(0)
})
