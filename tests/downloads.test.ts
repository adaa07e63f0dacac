/*
 * Takes lessons along from a course and disturbs the downloads on their way: by reloads, lost
 * networks, full storage, a lapsed login, a second tab and a failing plugin. Most journeys run
 * from the play page through the chooser to the queue with `takeAlong`, then read the queue's
 * words and percentages. Where it matters that a download goes on instead of starting anew,
 * `startsOf` listens to the film's answers; it has to be called before the download is resumed, as
 * it hears only what comes later.
 */
import { CHOOSER, openAsOwner, percentOf, PLAY, QUEUE, queued, takeAlong } from './downloads'
import { lesson } from './lessons'
import { expect, Phone, test } from './phone'

/** A course with a lesson that has no video, and one whose video lies in the video cloud only. */
const COURSE = 110127
const LONG = '重点内容逐条讲（上）'
const SHORT = '怎样听一节课'
const OTHER = '怎样安排复习'
const MISSING = '最新真题抢先看'
const IN_CLOUD = '一套真题的完整讲评'

const ARRIVAL = { timeout: 30_000 }

// A single arrival may take 30 s, and some tests wait for several in a row.
test.describe.configure({ timeout: 90_000 })

const openCourse = (phone: Phone): Promise<void> => openAsOwner(phone, `${PLAY}?id=${COURSE}&canplay=1`)

const expectArrived = (phone: Phone, name: string): Promise<void> => expect(queued(phone, name)).toContainText('已下载', ARRIVAL)

/** From which byte on the school has sent each film. */
function startsOf({ page }: Phone): number[] {
  // The caller gets this list while it is still empty, and the listener goes on filling it. An
  // entry is therefore undefined until its answer has come.
  const starts: number[] = []
  page.on('response', (response) => {
    const isFilm = response.url().includes('/videos/whole/') && response.ok()
    // The first number in the header is the first byte: "bytes 2500000-7999999/8000000" gives
    // 2500000. An answer without the header holds the film from its beginning and counts as 0.
    if (isFilm) starts.push(Number(/\d+/.exec(response.headers()['content-range'] ?? '') ?? 0))
  })
  return starts
}

test('of the live lessons those can be chosen that have taken place, and a replay is called so', async ({ phone }) => {
  await openAsOwner(phone, `${CHOOSER}?courseId=110150&selectCourseId=110150`)
  await expect(lesson(phone, '上周答疑')).toContainText('回放')
  await expect(lesson(phone, '开营仪式')).toContainText('已结束')
  await expect(lesson(phone, '名师面对面')).toHaveCount(0)
})

test('after a reload a lesson goes on where it was, and the school sends only the rest', async ({ page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, LONG)
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(20)
  await page.reload()
  const starts = startsOf(phone)
  await phone.open('/views/study/study')
  await phone.press('离线缓存')
  await phone.front.getByRole('button', { name: '下载列表（1）' }).click()
  // A reload leaves the queue paused, so nothing is fetched until 全部开始 is pressed and the listener
  // above misses no answer.
  await expect(queued(phone, LONG)).toContainText('已暂停')
  expect(await percentOf(phone, LONG)).toBeGreaterThan(20)
  await phone.press('全部开始')
  await expectArrived(phone, LONG)
  expect(starts).toHaveLength(1)
  // A single answer from beyond byte 2,000,000 shows that the part from before the reload was
  // kept.
  expect(starts[0]).toBeGreaterThan(2_000_000)
})

test('in a tunnel a download waits without a word, and goes on behind it', async ({ context, page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, LONG)
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(10)
  const starts = startsOf(phone)
  await context.setOffline(true)
  // What was already on its way may still be counted in these 3 s. Only then is the percentage
  // read that has to stand still.
  await page.waitForTimeout(3000)
  const before = await percentOf(phone, LONG)
  await page.waitForTimeout(1500)
  expect(await percentOf(phone, LONG)).toBe(before)
  await expect(page.getByText('去看离线视频')).toBeHidden()
  await context.setOffline(false)
  await expectArrived(phone, LONG)
  // One answer from a byte above 0: the download picked itself up, without a tap and without
  // starting over.
  expect(starts).toHaveLength(1)
  expect(starts[0]).toBeGreaterThan(0)
})

test('a lesson that can’t be had holds up no other, and is offered again at the end', async ({ page, phone }) => {
  await openCourse(phone)
  // The missing lesson stands in the middle, so the one behind it arrives only if the queue passes
  // over the failure.
  await takeAlong(phone, SHORT, MISSING, IN_CLOUD)
  const question = page.getByRole('dialog').filter({ hasText: '存在下载失败的视频，是否重新下载' })
  await expect(question).toBeVisible(ARRIVAL)
  for (const name of [SHORT, IN_CLOUD]) await expect(queued(phone, name)).toContainText('已下载')
  await expect(queued(phone, MISSING)).toContainText('下载失败')
  await question.getByRole('button', { name: '取消' }).click()
  // Declining to try again takes the failed lesson out of the queue.
  await expect(queued(phone, MISSING)).toHaveCount(0)
})

test('behind a Wi-Fi that wants a login lessons wait; one that alone gets no answer fails', async ({ context, phone }) => {
  await openCourse(phone)
  // The lessons have to be on show before the school's addresses are cut off.
  await expect(lesson(phone, SHORT)).toBeVisible()
  const school = /\/(api-pro|auth)\//
  // This answer has status 200 and differs from a real one only by its content, so a check of the
  // status alone would take it for the school's.
  await context.route(school, (route) => route.fulfill({ contentType: 'text/html', body: '<p>Wi-Fi</p>' }))
  await takeAlong(phone, SHORT, OTHER)
  await expect(queued(phone, SHORT)).toContainText('等待网络')
  let first: string | undefined
  await context.route('**/playSourceUrl?*', (route) => {
    const { searchParams } = new URL(route.request().url())
    // Whichever lesson asks first is the one to fail. Its id is kept, so that a repeated request
    // gets the empty answer too, while the other lesson gets through.
    first ??= searchParams.get('videoId')!
    return searchParams.get('videoId') === first ? route.fulfill({ body: '' }) : route.continue()
  })
  // The route for the single lesson is in place before this one goes, so no request of the waiting
  // queue slips through between them.
  await context.unroute(school)
  await expect(queued(phone, SHORT)).toContainText('下载失败', ARRIVAL)
  await expectArrived(phone, OTHER)
})

/** Back from the queue to the page of the course, without a reload. */
async function leaveLists({ page }: Phone): Promise<void> {
  // One step leads from the queue to the chooser, the next to the play page. That holds after
  // several lessons too, since `takeAlong` goes back before it picks another.
  await page.goBack()
  await page.goBack()
}

/** How the second lesson finds no room: `leave` sets how much there still is. */
const full = {
  'becomes full on the way': async (phone: Phone, leave: (bytes: number) => Promise<unknown>) => {
    // The limit is set before anything is fetched, so both lessons have to share these bytes.
    await leave(4_000_000)
    await takeAlong(phone, SHORT, OTHER)
  },
  'has no room at all': async (phone: Phone, leave: (bytes: number) => Promise<unknown>) => {
    await takeAlong(phone, SHORT)
    await expectArrived(phone, SHORT)
    // The limit comes only after the first lesson has arrived, so the second meets a full phone
    // from its first byte.
    await leave(0)
    await leaveLists(phone)
    await takeAlong(phone, OTHER)
  },
}

for (const [how, fill] of Object.entries(full)) {
  test(`a phone that ${how} says so; once a course is deleted there, the download goes on`, async ({ context, page, phone }) => {
    await openCourse(phone)
    const browser = await context.newCDPSession(page)
    const { origin } = new URL(page.url())
    await fill(phone, async (bytes) => {
      const { usage } = await browser.send('Storage.getUsageAndQuota', { origin })
      // The quota includes what is stored already. With 7,000,000 bytes in use, `leave(4_000_000)`
      // sets it to 11,000,000, and `leave(0)` sets it to exactly what is in use.
      await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + bytes })
    })
    const message = page.getByRole('dialog').filter({ hasText: '手机存储空间不足，请先删除一些视频' })
    await message.getByRole('button').click(ARRIVAL)
    await expect(queued(phone, OTHER)).toContainText('已暂停')
    // May be 0 or more, depending on how the room ran out; the last line of the test needs it.
    const before = await percentOf(phone, OTHER)

    await leaveLists(phone)
    await phone.press('返回')
    await phone.press('学习')
    await phone.press('离线缓存')
    // Its bar stands there before the list.
    await expect(phone.front.locator('main').getByRole('button')).toBeVisible()
    await phone.press('编辑')
    await phone.front.getByRole('checkbox').first().click()
    await phone.press('删除(1)')
    await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
    await phone.press('套餐')
    await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
    const starts = startsOf(phone)
    // The deleted course has left both lists, yet the lesson that was under way still waits in the
    // queue.
    await phone.front.getByRole('button', { name: '下载列表（1）' }).click()
    await phone.press('全部开始')
    await expectArrived(phone, OTHER)
    // Both sides have to agree: a lesson stopped at 30 percent goes on from a later byte, one
    // stopped at 0 starts at byte 0.
    expect(starts[0]! > 0).toBe(before > 0)
  })
}

test('a phone that can’t note a lesson any more loses none of those that it has', async ({ page, phone }) => {
  await openCourse(phone)
  await takeAlong(phone, SHORT)
  await expectArrived(phone, SHORT)
  await page.evaluate(() => {
    // Fills the storage to the last character by halving the size whenever an entry no longer
    // fits. With room for 5,000,000, one of 4,000,000 goes in, 2,000,000 and 1,000,000 fail
    // because the key needs room too, then 500,000 fits, and so on down to 1.
    for (let size = 4_000_000; size >= 1; size = Math.floor(size / 2)) {
      try {
        // The loop ends only when `setItem` throws. Each stored entry raises the length, which
        // gives the next one a new key.
        for (;;) localStorage.setItem(`filler${localStorage.length}`, 'x'.repeat(size))
      } catch {
        // Smaller ones may fit.
      }
    }
  })
  await leaveLists(phone)
  await takeAlong(phone, OTHER)
  await expectArrived(phone, OTHER)
  await page.evaluate(() => Object.keys(localStorage).forEach((key) => key.startsWith('filler') && localStorage.removeItem(key)))
  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  // The page gets 3 s with room in the storage again. The reload after it shows what has really
  // been kept.
  await page.waitForTimeout(3000)
  await phone.page.reload()
  for (const name of [SHORT, OTHER]) await expect(lesson(phone, name)).toContainText('已下载')
})

test('whose login lapses finds the queue again, and a page in place of the film destroys nothing', async ({ context, page, phone }) => {
  const { account } = await phone.signInAs('owner')
  await phone.open(`${PLAY}?id=${COURSE}&canplay=1`)
  await takeAlong(phone, LONG)
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(20)
  await phone.press('全部暂停')
  await page.evaluate(() => ['token', 'refresh_token'].forEach((key) => localStorage.setItem(key, '"gone"')))
  await phone.press('全部开始')
  await phone.logIn(account)
  await phone.expectPage(QUEUE)
  const before = await percentOf(phone, LONG)
  // Nobody presses 全部开始 again after the login: the queue has to go on by itself.
  await expect.poll(() => percentOf(phone, LONG)).toBeGreaterThan(before)
  // Paused first, so that the next request for the film is one that meets the route below.
  await phone.press('全部暂停')

  const film = '**/videos/whole/**'
  await context.route(film, (route) => route.fulfill({ contentType: 'text/html', body: '<p>Wi-Fi</p>' }))
  await phone.press('全部开始')
  const question = page.getByRole('dialog').filter({ hasText: '存在下载失败的视频，是否重新下载' })
  await expect(question).toBeVisible(ARRIVAL)
  await context.unroute(film)
  const starts = startsOf(phone)
  await question.getByRole('button', { name: '确定' }).click()
  await expectArrived(phone, LONG)
  // The web page that came in place of the film neither replaced nor emptied the part that was
  // there before.
  expect(starts[0]).toBeGreaterThan(2_000_000)
})

test('two tabs share one queue: neither loses what the other has, and one goes on when the other is closed', async ({ context, phone }) => {
  await openCourse(phone)
  // A second page of the same context shares its storage, as two tabs of one browser do.
  const other = new Phone(await context.newPage())
  await other.open(`${PLAY}?id=${COURSE}&canplay=1`)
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
  // The button offers to pause while the queue is running, so this tab too knows of the download
  // that the first one began.
  await expect(other.front.getByRole('button', { name: '全部暂停' })).toBeVisible()
  await other.page.reload()
  // A window that starts after the other one has closed begins with a paused queue.
  await other.untilQuiet()
  expect(await percentOf(other, LONG)).toBeGreaterThan(10)
  await phone.page.close()
  // The second tab has to take over without a tap once the first is gone.
  await expectArrived(other, LONG)
})

for (const model of ['Android', 'iPhone']) {
  test(`the download plugin of an ${model} can stop, go on and fail`, async ({ page, phone }) => {
    await phone.store({ phone: { model, plugins: { 'HD-CCView-CCDownload': true } } })
    await openCourse(phone)
    await takeAlong(phone, IN_CLOUD)
    await expect.poll(() => percentOf(phone, IN_CLOUD)).toBeGreaterThan(10)
    // Collects over the whole test: entry 0 belongs to the first resumption, entry 1 to the
    // second.
    const starts = startsOf(phone)
    await page.reload()
    await expect(queued(phone, IN_CLOUD)).toContainText('已暂停')
    expect(await percentOf(phone, IN_CLOUD)).toBeGreaterThan(10)
    await phone.press('全部开始')
    await expect.poll(() => starts[0]).toBeGreaterThan(0)
    await phone.press('全部暂停')
    await expect(queued(phone, IN_CLOUD)).toContainText('已暂停')
    const before = await percentOf(phone, IN_CLOUD)
    await phone.press('全部开始')
    await expect.poll(() => percentOf(phone, IN_CLOUD)).toBeGreaterThan(before)
    await expect.poll(() => starts[1]).toBeGreaterThan(0)

    await phone.press('全部暂停')
    await page.keyboard.press('F2')
    // The failure is switched on while the queue is paused, so that the next start runs into it.
    await page.getByLabel('插件下载失败').press('Space')
    await page.getByRole('button', { name: '关闭' }).press('Enter')
    await phone.press('全部开始')
    const question = page.getByRole('dialog').filter({ hasText: '视频下载失败，是否重新下载' })
    await question.getByRole('button', { name: '取消' }).click(ARRIVAL)
    await expect(queued(phone, IN_CLOUD)).toHaveCount(0)
  })
}
