import { KEPT, openAsOwner, openPastNotice, percentOf, PLAY, queued, takeAlong } from './downloads'
import { lesson } from './lessons'
import { expect, Phone, test } from './phone'

/** A course with a lesson that has no video, and one whose video lies in the video cloud only. */
const COURSE = 110127
const LONG = '重点内容逐条讲（上）'
const SHORT = '怎样听一节课'
const OTHER = '怎样安排复习'
const ELSEWHERE = '怎样做课堂笔记'
const MISSING = '最新真题抢先看'
const IN_CLOUD = '一套真题的完整讲评'

const ARRIVAL = { timeout: 30_000 }

test.describe.configure({ timeout: 90_000 })

const openCourse = (phone: Phone): Promise<void> => openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)

const expectArrived = (phone: Phone, name: string): Promise<void> => expect(queued(phone, name)).toContainText('已下载', ARRIVAL)

/** From which byte on the school has sent each film. */
function startsOf({ page }: Phone): number[] {
  const starts: number[] = []
  page.on('response', (response) => {
    const isFilm = response.url().includes('/videos/whole/') && response.ok()
    if (isFilm) starts.push(Number(/\d+/.exec(response.headers()['content-range'] ?? '') ?? 0))
  })
  return starts
}

test('after a reload a lesson goes on where it was, and the school sends only the rest', async ({ page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, LONG)
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(20)
  await page.reload()
  const starts = startsOf(phone)
  await phone.open('/views/study/study')
  await phone.press('离线缓存')
  await phone.front.getByRole('button', { name: '下载列表（1）' }).click()
  await expect(queued(phone, LONG)).toContainText('已暂停')
  expect(await percentOf(phone, LONG)).toBeGreaterThan(20)
  await phone.press('全部开始')
  await expectArrived(phone, LONG)
  expect(starts).toHaveLength(1)
  expect(starts[0]).toBeGreaterThan(2_000_000)
})

test('in a tunnel a download waits without a word, and goes on behind it', async ({ context, page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, LONG)
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(10)
  const starts = startsOf(phone)
  await context.setOffline(true)
  await page.waitForTimeout(3000)
  const before = await percentOf(phone, LONG)
  await page.waitForTimeout(1500)
  expect(await percentOf(phone, LONG)).toBe(before)
  await expect(page.getByText('去看离线视频')).toBeHidden()
  await context.setOffline(false)
  await expectArrived(phone, LONG)
  expect(starts).toHaveLength(1)
  expect(starts[0]).toBeGreaterThan(0)
})

test('a lesson that can’t be had holds up no other, and is offered again at the end', async ({ page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, SHORT, MISSING, IN_CLOUD)
  const question = page.getByRole('dialog').filter({ hasText: '存在下载失败的视频，是否重新下载' })
  await expect(question).toBeVisible(ARRIVAL)
  for (const name of [SHORT, IN_CLOUD]) await expect(queued(phone, name)).toContainText('已下载')
  await expect(queued(phone, MISSING)).toContainText('下载失败')
  await question.getByRole('button', { name: '取消' }).click()
  await expect(queued(phone, MISSING)).toHaveCount(0)
})

test('a full phone says so; once a course is deleted there, the download goes on', async ({ context, page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, SHORT)
  await expectArrived(phone, SHORT)
  const browser = await context.newCDPSession(page)
  const { usage } = await browser.send('Storage.getUsageAndQuota', { origin: new URL(page.url()).origin })
  await browser.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize: usage + 1_500_000 })

  await phone.open(`${PLAY}?id=110128&canplay=1`)
  await takeAlong(phone, ELSEWHERE)
  const message = page.getByRole('dialog').filter({ hasText: '手机存储空间不足，请先删除一些视频' })
  await message.getByRole('button').click(ARRIVAL)
  await expect(queued(phone, ELSEWHERE)).toContainText('已暂停')
  const before = await percentOf(phone, ELSEWHERE)
  expect(before).toBeGreaterThan(0)

  await phone.open(KEPT)
  await phone.press('编辑')
  await phone.front.getByRole('checkbox').first().click()
  await phone.press('删除(1)')
  await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
  const starts = startsOf(phone)
  await phone.front.getByRole('button', { name: '下载列表（1）' }).click()
  await phone.press('全部开始')
  await expectArrived(phone, ELSEWHERE)
  expect(starts[0]).toBeGreaterThan(0)
})

test('two tabs share one queue: neither loses what the other has, and one goes on when the other is closed', async ({ context, phone }) => {
  await openCourse(phone)
  const other = new Phone(await context.newPage())
  await openPastNotice(other, `${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, SHORT)
  await expectArrived(phone, SHORT)
  await expect(lesson(other, SHORT)).toContainText('已下载')
  await takeAlong(other, OTHER)
  await expectArrived(other, OTHER)
  await phone.page.goBack()
  await phone.page.goBack()
  for (const name of [SHORT, OTHER]) await expect(lesson(phone, name)).toContainText('已下载')

  await takeAlong(phone, LONG)
  await expect(queued(other, LONG)).toBeVisible()
  await expect(other.front.getByRole('button', { name: '全部暂停' })).toBeVisible()
  await phone.page.close()
  await expectArrived(other, LONG)
})

for (const model of ['Android', 'iPhone']) {
  test(`the download plugin of an ${model} can stop, go on and fail`, async ({ page, phone }) => {
    await phone.store({ phone: { model, plugins: { 'HD-CCView-CCDownload': true } } })
    await openCourse(phone)
    await takeAlong(phone, IN_CLOUD)
    await expect.poll(() => percentOf(phone, IN_CLOUD)).toBeGreaterThan(10)
    const starts = startsOf(phone)
    await phone.press('全部暂停')
    await expect(queued(phone, IN_CLOUD)).toContainText('已暂停')
    const before = await percentOf(phone, IN_CLOUD)
    await phone.press('全部开始')
    await expect.poll(() => percentOf(phone, IN_CLOUD)).toBeGreaterThan(before)
    expect(starts[0]).toBeGreaterThan(0)

    await phone.press('全部暂停')
    await page.keyboard.press('F2')
    await page.getByLabel('插件下载失败').press('Space')
    await page.getByRole('button', { name: '关闭' }).press('Enter')
    await phone.press('全部开始')
    const question = page.getByRole('dialog').filter({ hasText: '视频下载失败，是否重新下载' })
    await question.getByRole('button', { name: '取消' }).click(ARRIVAL)
    await expect(queued(phone, IN_CLOUD)).toHaveCount(0)
  })
}
