/*
 * Signs in as the owner, opens the course's handouts and taps them by name, to see what becomes of
 * each kind. A PDF has to open in a tab of its own, even if it comes too late for the first tap;
 * other kinds have to arrive as downloads, with no further tab.
 */
import { findChromium } from '../scripts/chromium.mjs'
import { expect, test, type Phone } from './phone'

// As on a phone, a tab opens only soon after a tap.
test.use({ launchOptions: { executablePath: findChromium(), ignoreDefaultArgs: ['--disable-popup-blocking'] } })

async function openHandouts(phone: Phone): Promise<void> {
  await phone.signInAs('owner')
  await phone.open('/packages/course/views/coursePlay/coursePlay?id=110103&canplay=1')
  await phone.press('查看讲义')
}

const tap = ({ page }: Phone, name: string): Promise<void> =>
  page.getByRole('dialog', { name: '讲义' }).getByRole('button', { name }).click()

test('a handout that came slowly opens at another tap', async ({ page, phone }) => {
  await openHandouts(phone)
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/outline.pdf', (route) => held.then(() => route.continue()))
  await tap(phone, '框架与重点')
  // The browser forgets the tap after 5 s. Any look at the page meanwhile would count as another one.
  await page.waitForTimeout(5500)
  // Only now does the PDF get through, when a tab could no longer open by itself. The page count
  // below has to stay at one until the second tap.
  answer()
  await page.waitForTimeout(1000)
  expect(page.context().pages()).toHaveLength(1)
  // The wait begins before the click, or the tab could open with nobody listening.
  const opened = page.waitForEvent('popup')
  await page.getByRole('button', { name: '打开', exact: true }).click()
  await expect(await opened).toHaveURL(/^blob:/)
})

test('a handout that no browser can show is kept under its own name', async ({ page, phone }) => {
  await openHandouts(phone)
  for (const [name, file] of [['随堂练习', 'exercises.docx'], ['考前速记卡片', 'cards.pptx']] as const) {
    const kept = page.waitForEvent('download')
    await tap(phone, name)
    expect((await kept).suggestedFilename()).toBe(file)
  }
  expect(page.context().pages()).toHaveLength(1)
})
