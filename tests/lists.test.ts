/*
 * Checks how paged lists load, recover from refusals, refresh and keep their place, with the news
 * call answered by a route handler. playNews returns an object that this handler reads at each
 * request, so a test changes the service midway by assigning to its fields. The page numbers noted
 * in `asked` tell which loads took place, in their order. The tests at the end need no articles:
 * they refuse one call of another page, look for the notice, then let the call through.
 */
import type { Page } from '@playwright/test'
import { expect, test, type Phone } from './phone'

const CALL = '**/org/news/hot/list*'

/** Plays the service with some articles. Notes which pages are asked for; `held` answers wait, `broken` ones are refusals. */
async function playNews(page: Page, length = 12) {
  const service = { asked: [] as number[], broken: false, edition: '', held: Promise.resolve() }
  await page.route(CALL, async (route) => {
    // Read as the request arrives: a later change of `edition` or `held` leaves an answer that
    // already waits as it was.
    const { edition, broken, held } = service
    const query = new URL(route.request().url()).searchParams
    service.asked.push(Number(query.get('pageNum')))
    const articles = Array.from({ length }, (_, index) => ({ title: `${edition}第${index + 1}篇`, remark: '' }))
    await held
    // The answer starts at the first article whatever page is asked for; pageSize alone sets its
    // length. Of 12 articles, a size of 10 gives 10 and a size of 15 gives all 12.
    await route.fulfill({ json: broken ? { code: 500, msg: '服务繁忙' } : { code: 200, data: articles.slice(0, Number(query.get('pageSize'))) } })
  })
  return service
}

const rows = (phone: Phone) => phone.front.locator('.sample-list .sample-row')
/**
 * Goes to the end as it is now. Rows that load afterwards move the end further down, so long lists
 * need repeated calls.
 */
const toBottom = (phone: Phone, area = '.page-scroller') =>
  phone.front.locator(area).evaluate((element) => element.scrollTo(0, element.scrollHeight))

test('a list loads page after page as its end comes into view, up to the end note', async ({ page, phone }) => {
  const service = await playNews(page)
  await phone.open('/sample/list')
  // Five rows don't fill the screen.
  await expect(rows(phone)).toHaveCount(10)
  expect(service.asked).toEqual([1, 2])
  service.broken = true
  await toBottom(phone)
  const retry = phone.front.getByRole('button', { name: '服务繁忙，点击重试' })
  await expect(retry).toBeVisible()
  await expect(rows(phone)).toHaveCount(10)
  service.broken = false
  await retry.click()
  await expect(rows(phone)).toHaveCount(12)
  await expect(phone.front.getByText('我也是有底线的')).toBeVisible()
  // Page 3 stands there twice, once refused and once retried. The 12 rows end the list, so no page
  // 4 follows.
  expect(service.asked).toEqual([1, 2, 3, 3])
})

test('pulled down, a list keeps its old rows until the new ones are there', async ({ page, phone }) => {
  const service = await playNews(page)
  await phone.open('/sample/list')
  await expect(rows(phone)).toHaveCount(10)
  // Until then the page's cover takes the finger.
  await expect(phone.front.getByRole('status', { name: '加载中' })).toBeHidden()
  let release = (): void => {}
  // The promise runs its function at once, so `release` is the real one before any finger moves.
  Object.assign(service, { edition: '新', held: new Promise<void>((resolve) => (release = resolve)) })
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 180, y }] : [] })
  await touch('touchStart', 300)
  for (const y of [320, 380, 460, 520]) await touch('touchMove', y)
  await touch('touchEnd')
  // Only when page 1 has been asked for again does the next check mean anything: the refresh is
  // running, its answer held.
  await expect.poll(() => service.asked).toEqual([1, 2, 1])
  await expect(rows(phone).first()).toHaveText('第1篇')
  release()
  await expect(rows(phone).first()).toHaveText('新第1篇')
})

test('back on a list, on a slow line, the learner is where they were', async ({ page, phone }) => {
  const service = await playNews(page, 30)
  await phone.open('/sample/list')
  await expect(rows(phone)).toHaveCount(10)
  const row = rows(phone).filter({ hasText: /^第17篇$/ })
  // One scroll may load too few rows for the 17th, so scrolling and looking are repeated, with a
  // short wait each time.
  await expect(async () => {
    await toBottom(phone)
    await expect(row).toBeVisible({ timeout: 200 })
  }).toPass()
  await row.scrollIntoViewIfNeeded()
  // What the last scrolling has asked for.
  await expect(phone.front.getByText('加载中…')).toBeHidden()
  const place = await row.boundingBox()
  await phone.openSample()
  await phone.expectPage('/sample/sample')
  let release = (): void => {}
  Object.assign(service, { held: new Promise<void>((resolve) => (release = resolve)) })
  service.asked.length = 0
  await phone.press('返回')
  // The pages may be asked for in any order, and further ones may follow, hence the sorting and
  // the cut to four.
  await expect.poll(() => service.asked.toSorted().slice(0, 4)).toEqual([1, 2, 3, 4])
  // Measured while the answers are still held, and again after their release: neither the wait nor
  // the new rows may shift the place.
  expect(await row.boundingBox()).toEqual(place)
  release()
  await expect(phone.front.getByText('加载中…')).toBeHidden()
  expect(await row.boundingBox()).toEqual(place)
})

test('a list in a scrolling area of its own loads by that area', async ({ page, phone }) => {
  const service = await playNews(page)
  await phone.open('/sample/list')
  await expect(rows(phone)).toHaveCount(10)
  await phone.front.getByRole('button', { name: '在弹层中选择' }).click()
  const inner = phone.front.locator('.sample-area .sample-row')
  await expect(inner.first()).toBeVisible()
  service.asked.length = 0
  await expect(async () => {
    await toBottom(phone, '.sample-area')
    await expect(inner).toHaveCount(12, { timeout: 200 })
  }).toPass()
  // The list beneath has two more rows to load, but scrolling the inner area mustn't fetch them.
  await expect(rows(phone)).toHaveCount(10)
})

for (const [what, address, call] of [
  ['模考大赛', '/packages/exam/match/match', '**/mock/getMockList?*'],
  ['章节练习', '/packages/exam/chapter/chapter', '**/know/getKnowList?*'],
  ['科目', '/packages/exam/mockExams/mockExams', '**/mySubject/setting?*'],
  ['会员权益', '/packages/exam/vip/contrast/contrast', '**/vip/getBenefit?*'],
  ['秒杀', '/packages/shop/pages/activity/goods_seckill/index', '**/activity/getSeckillHeaderApi*'],
] as const) test(`learners read until when ${what} is closed`, async ({ page, phone }) => {
  const notice = `${what}正在维护，今晚八点恢复`
  await page.route(call, (route) => route.fulfill({ json: { code: 500, msg: notice } }))
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401 })
  await phone.open(address)
  const alert = phone.front.getByRole('alert')
  await expect(alert).toContainText(notice)
  // Without the refusing route the retry gets an ordinary answer.
  await page.unroute(call)
  await alert.getByRole('button', { name: '重新加载' }).click()
  await expect(alert).toBeHidden()
})
