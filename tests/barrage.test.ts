/*
 * These tests write and read the comments that run over a film. watch opens a film and switches
 * them on, and write fills the field without sending, so that each test decides what happens to
 * the text. A sent comment is kept with its second in the film, which lets another viewer meet it
 * there.
 */
import { watchFromCloud } from './lessons'
import { expect, Phone, test } from './phone'

async function watch(phone: Phone): Promise<void> {
  await watchFromCloud(phone)
  // This button is a switch: a second press takes the comments away again.
  await phone.press('弹幕')
}

const comments = (phone: Phone) => phone.front.getByRole('log', { name: '弹幕' }).locator('span')

async function write(phone: Phone, text: string): Promise<void> {
  await phone.press('点我发弹幕')
  await phone.front.getByPlaceholder('弹幕走一波').fill(text)
}

test('a viewer reads comments over the film and writes one, which others see at its second', async ({ browser, phone }) => {
  test.slow()
  // Comments outlast a run, so a random text keeps this one from being confused with an earlier
  // one.
  const text = `加油${Math.random().toString(36).slice(2, 12)}`
  await watch(phone)
  await expect(comments(phone).first()).toBeVisible()
  // The player lies on its side.
  const [logo, area] = [await phone.front.locator('.logo').boundingBox(), await phone.front.getByRole('log', { name: '弹幕' }).boundingBox()]
  expect(area!.x + area!.width).toBeLessThanOrEqual(logo!.x)

  await write(phone, text)
  await phone.press('弹幕颜色')
  await phone.front.getByRole('radio', { name: '#E6151E' }).click()
  await phone.press('发送')
  await expect(phone.page.getByText('发送成功')).toBeVisible()
  // The chosen #E6151E in decimal: E6 is 230, 15 is 21 and 1E is 30.
  await expect(comments(phone).filter({ hasText: text })).toHaveCSS('color', 'rgb(230, 21, 30)')
  // One press may not open the field yet, so press and look are repeated together, with 100 ms for
  // each look.
  await expect(async () => {
    await phone.press('点我发弹幕')
    await expect(phone.front.getByPlaceholder('弹幕走一波')).toBeVisible({ timeout: 100 })
  }).toPass()
  await expect(phone.front.getByPlaceholder('弹幕走一波')).toHaveValue('')

  const other = new Phone(await browser.newPage())
  await watch(other)
  // Back to the start, so that the film passes the comment's second for this viewer too.
  await other.front.getByRole('slider', { name: '播放进度' }).fill('0')
  await expect(comments(other).filter({ hasText: text })).toBeVisible()
})

test('in half of a split screen comments can be switched off again, and the next lesson is at hand', async ({ page, phone }) => {
  await page.setViewportSize({ width: 375, height: 400 })
  await watch(phone)
  // The names are exact because 弹幕 is also part of other buttons, such as 点我发弹幕. At least nine
  // tenths of each button must be inside the low window.
  for (const name of ['下一节', '弹幕', '选集']) await expect(phone.front.getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 0.9 })
  await phone.press('弹幕')
  await expect(phone.front.getByRole('log', { name: '弹幕' })).toHaveCount(0)
})

test('a comment that didn’t get through is still there to be sent again', async ({ context, phone }) => {
  await watch(phone)
  await write(phone, '听懂了')
  // Cut off only after the text is written, so that just the sending fails. The field must then
  // keep the text, while a successful sending empties it.
  await context.setOffline(true)
  await phone.press('发送')
  await expect(phone.page.getByText('发送失败')).toBeVisible()
  await context.setOffline(false)
  await phone.press('点我发弹幕')
  await expect(phone.front.getByPlaceholder('弹幕走一波')).toHaveValue('听懂了')
  await phone.press('发送')
  await expect(phone.page.getByText('发送成功')).toBeVisible()
})

test('who looks at comments sets how they cross the picture', async ({ phone }) => {
  await watch(phone)
  await phone.press('弹幕设置')
  await phone.page.waitForTimeout(400)
  await phone.front.getByRole('slider', { name: '不透明度' }).fill('50')
  // The slider counts in percent, so 50 becomes an opacity of 0.5 for the whole layer.
  await expect(phone.front.getByRole('log', { name: '弹幕' })).toHaveCSS('opacity', '0.5')
  await phone.press('关闭弹幕设置')
  await expect(phone.front.getByRole('button', { name: '点我发弹幕' })).toBeInViewport()
})
