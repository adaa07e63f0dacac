/*
 * Drives the page where a bought course is studied: notes that belong to a second of the film,
 * questions with pictures, and lecture files that are kept on the phone. Each test signs in as an
 * owner and then opens the page, either through `study`, which waits for the film, or directly
 * where the film has to be late. Routes and event listeners are set up before the tap that sets
 * them off, as a later one would miss it.
 */
import type { Locator } from '@playwright/test'
import { findChromium } from '../scripts/chromium.mjs'
import { expect, late, test, type Phone } from './phone'

// Only a whole browser shows documents.
test.use({ launchOptions: { executablePath: findChromium() } })

const PLAY = '/packages/course/views/coursePlay/coursePlay'

/** Two courses of one package. Each has a file of its own that is called 讲义.pdf. */
const CLASS = 110103
const OTHER_CLASS = 110104

const PICTURE = 'demo/static/images/poster.png'

const film = (phone: Phone): Locator => phone.front.locator('video')
const second = (phone: Phone): Promise<number> => film(phone).evaluate((video: HTMLVideoElement) => video.currentTime)
const remark = (phone: Phone, text: string): Locator => phone.front.getByRole('article').filter({ hasText: text })

/** The learner owns it. */
async function study(phone: Phone, id = CLASS): Promise<void> {
  await phone.open(`${PLAY}?id=${id}&canplay=1`)
  await expect(film(phone)).toBeVisible()
}

test('a note keeps its second, and leads to that of another lesson', async ({ phone }) => {
  await phone.signInAs('owner')
  await study(phone)
  await expect.poll(() => second(phone)).toBeGreaterThan(306)
  await phone.press('笔记')
  const field = phone.front.getByRole('textbox')
  await field.fill('先看条件，')
  // The visit to the other tab shows that the draft survives. The rest is typed at its end, since
  // `fill` would replace what was kept.
  await phone.press('课程')
  await phone.press('笔记')
  await field.press('End')
  await field.pressSequentially('再看结果')
  await phone.front.getByRole('radio', { name: '难点标记' }).click()
  await phone.press('发表')
  const written = remark(phone, '先看条件，再看结果')
  await expect(written).toContainText('难点笔记')
  // The pattern takes 05:06 to 05:29, that is second 306 to 329. The film was seen past 306 (5 ×
  // 60 + 6) before the note was begun, so a note stamped 00:00 fails here.
  await expect(written.getByRole('button')).toContainText(/05:(0[6-9]|[12]\d)/)
  await expect(field).toHaveValue('')

  await remark(phone, '听不懂先往下走').getByRole('button').click()
  // The film may run on after the jump, so 49 still passes and 50 doesn't.
  await expect.poll(async () => Math.abs((await second(phone)) - 46)).toBeLessThan(4)
  await phone.press('课程')
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('怎样')
})

test('a note that is sent before its lesson is there waits for it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await page.route('**/video/playUrls?*', late(2000))
  await phone.open(`${PLAY}?id=${CLASS}&canplay=1`)
  await phone.press('笔记')
  await phone.front.getByRole('textbox').fill('开头就记一笔')
  await phone.press('发表')
  await expect(film(phone)).toBeHidden()
  await expect(remark(phone, '开头就记一笔')).toBeVisible()
})

test('a question takes three pictures, and waits for the one that is still on its way', async ({ page, phone }) => {
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await phone.signInAs('owner')
  await study(phone)
  await phone.press('提问')
  const add = phone.front.getByRole('button', { name: '添加图片' })
  async function choosePicture(): Promise<void> {
    const chooser = page.waitForEvent('filechooser')
    await add.click()
    await phone.answer('是')
    await (await chooser).setFiles(PICTURE)
  }

  // This upload fails and leaves nothing to delete. It takes none of the three places, so two
  // pictures and one more still fit below.
  await phone.once('**/uploadIcon', (route) => route.abort())
  await choosePicture()
  await expect(page.getByText('图片上传失败')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '删除图片' })).toHaveCount(0)

  let arrive = (): void => undefined
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  for (const _ of [1, 2]) await choosePicture()
  await expect(phone.front.getByRole('button', { name: '查看图片' }).last()).toBeVisible()
  // Comes after the first two pictures, so that the third is held until `arrive` is called.
  await page.route('**/uploadIcon', async (route) => {
    await arrival
    await route.continue()
  })
  await choosePicture()
  await expect(add).toBeHidden()
  // Everybody reads it, also who walks here next.
  const content = `表里第二行为什么是负数？（${Date.now()}）`
  await remark(phone, '例题要先自己做一遍').scrollIntoViewIfNeeded()
  await phone.front.getByRole('textbox').fill(content)
  await phone.front.getByRole('textbox').press('Enter')
  // A question that goes out too early gets half a second to show up. Without the wait the next
  // check could pass before it appears.
  await page.waitForTimeout(500)
  const asked = remark(phone, content)
  await expect(asked).toBeHidden()
  arrive()
  await expect(asked).toContainText('我的提问')
  await expect(asked).toBeInViewport()
  await expect(asked.getByRole('button', { name: '查看图片' })).toHaveCount(3)
  await expect(add).toBeVisible()
})

/** Taps a lecture file, and returns the size of what opens. */
async function openFile({ page }: Phone, name: string): Promise<number> {
  const opened = page.waitForEvent('popup')
  await page.getByRole('dialog', { name: '讲义' }).getByRole('button', { name }).click()
  const viewer = await opened
  await expect(viewer).toHaveURL(/^blob:/)
  // Fetched inside the page, because a blob address means nothing outside the browser that made
  // it.
  const size = await page.evaluate(async (file) => (await (await fetch(file)).blob()).size, viewer.url())
  await viewer.close()
  return size
}

/** Of a course's own file, as the school has it. */
async function sizeOf({ page }: Phone, id: number): Promise<number> {
  // Playwright sends this request itself, not the page, so it gets through while the context is
  // offline.
  return (await (await page.request.get(encodeURI(`/static/handouts/${id}/讲义.pdf`))).body()).length
}

test('a lecture file opens again without a network, and never in another course', async ({ context, page, phone }) => {
  await phone.signInAs('owner')
  await study(phone)
  await phone.press('查看讲义')
  expect(await openFile(phone, '课堂讲义')).toBe(await sizeOf(phone, CLASS))
  await context.setOffline(true)
  expect(await openFile(phone, '课堂讲义')).toBe(await sizeOf(phone, CLASS))
  // Nothing has opened this file before, so nothing is kept of it. The error proves that the
  // network is gone, and that the file above came from the phone.
  await page.getByRole('dialog', { name: '讲义' }).getByRole('button', { name: '随堂练习' }).click()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await context.setOffline(false)

  await phone.open(`${PLAY}?id=${OTHER_CLASS}&canplay=1`)
  await phone.press('查看讲义')
  // A file kept by its name alone would come back here with the size of the former course's. The
  // two files must differ in size for this to tell.
  expect(await openFile(phone, '课堂讲义')).toBe(await sizeOf(phone, OTHER_CLASS))
})

test('on a phone without room a lecture file opens whole, and isn’t taken for kept', async ({ context, page, phone }) => {
  await phone.signInAs('owner')
  await study(phone)
  const browser = await context.newCDPSession(page)
  // The origin is read from the open page, so this has to follow `study`, and it has to precede
  // the tap on the file.
  await browser.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize: 50_000 })
  await phone.press('查看讲义')
  expect(await openFile(phone, '课堂讲义')).toBe(await sizeOf(phone, CLASS))
  expect(await phone.stored('downloadNotes')).toBe(null)
})
