/*
 * Checks the blocks above the study plans on the course tab: coupons, timed sales, group purchases
 * and bargains. Visitors can follow each block to its own page, and a block must vanish when its
 * activity is over. The later tests control the answer about sales, by holding it, dropping it or
 * rewriting it, to show that the tab neither waits for it nor goes on showing a sale that has
 * ended.
 */
import { ACTIVITY, endActivity } from './activities'
import { expect, test, type Phone } from './phone'
import { SHOP } from './shopping'

const TAB = '/views/majors/course/majorCourse'

/**
 * Finds a section by its exact heading. The inner locator starts from `page` because it is
 * searched inside the section; one starting from `phone.front` would look for the front within it.
 */
const block = (phone: Phone, title: string) =>
  phone.front.locator('section', { has: phone.page.getByRole('heading', { name: title, exact: true, level: 2 }) })

test('a guest finds coupons and activities above the plans, and receives a coupon once signed in', async ({ page, phone }) => {
  await phone.open(TAB)
  await expect(phone.front.getByRole('heading', { name: '辅导方案' })).toBeVisible()
  // Reads the headings at once without waiting, which is why the last of the six is awaited first.
  const titles = await phone.front.locator('main h2').allInnerTexts()
  expect(titles.slice(0, 6)).toEqual(['试听课程', '领取优惠券', '限时秒杀', '正在拼团', '全民砍价', '辅导方案'])

  const coupon = block(phone, '领取优惠券').getByRole('button', { name: '￥5 满39可用' })
  // For a guest this press only leads to the login. The coupon itself is received by a second
  // press after the return.
  await coupon.click()
  await phone.logIn((await phone.personLike('owner')).account)
  await phone.expectPage(TAB)
  await expect(coupon).toContainText('领取')
  await coupon.click()
  await expect(page.getByText('领取成功')).toBeVisible()
  await expect(coupon).toContainText('已领取')
  // A coupon already received stays pressable, and a further press explains itself instead of
  // receiving it again.
  await coupon.click()
  await expect(page.getByText('您已领取过该优惠券')).toBeVisible()
  await phone.press('查看更多')
  await phone.expectPage(`${SHOP}/users/user_get_coupon/index`)
  await expect(phone.front.locator('.coupon-card', { hasText: '全场通用券' })).toContainText('已领取')
})

test('each entry leads guests to its activity at the price that it shows, and goes when that has ended', async ({ page, phone }) => {
  await phone.open(TAB)
  await phone.press('00:00 场')
  await phone.expectPage(`${ACTIVITY}/goods_seckill/index`)
  await page.goBack()

  const sale = block(phone, '限时秒杀').locator('.product-tile').last()
  // The price is read from the tile, so the test holds for whichever product comes last.
  const price = await sale.locator('.money-text').innerText()
  // The tile holds a path without a host, which `URL` can't parse alone; the prefix `x:` makes it
  // parseable. A tile with `id=12` gives `1-12`, and `slice(2)` below turns that back into `12`.
  const activity = `1-${new URL(`x:${await sale.getAttribute('data-page')}`).searchParams.get('id')}`
  await sale.click()
  await phone.expectPage(`${ACTIVITY}/goods_seckill_details/index`)
  await expect(phone.front.locator('.money-text').first()).toHaveText(price)
  await endActivity(phone, activity)
  await page.goBack()
  await expect(phone.front.locator(`[data-page*="id=${activity.slice(2)}"]`)).toHaveCount(0)
  // Only the ended product leaves; the block stays for the others.
  await expect(block(phone, '限时秒杀')).toBeVisible()

  for (const [title, action, path] of [
    ['正在拼团', '去拼单', 'goods_combination_details'], ['全民砍价', '参与砍价', 'goods_bargain_details'],
  ] as const) {
    await block(phone, title).getByRole('button', { name: action }).first().click()
    await phone.expectPage(`${ACTIVITY}/${path}/index`)
    await page.goBack()
    await phone.expectPage(TAB)
  }
})

test('a silent shop holds nothing back, and what it says late waits for the next show', async ({ page, phone }) => {
  let answer = (): void => undefined
  const asked = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/activity/getSeckillIndexApi', async (route) => {
    await asked
    await route.continue()
  })
  await phone.open(TAB)
  await expect(phone.front.getByRole('heading', { name: '辅导方案' })).toBeVisible()
  await expect(block(phone, '限时秒杀')).toHaveCount(0)
  // Waiting starts before `answer` releases the call, so the response can't slip by.
  const late = page.waitForResponse('**/activity/getSeckillIndexApi')
  answer()
  // The whole body has arrived, and the next line gives the page a frame to draw in. Only then
  // does a missing block show that the late answer did not push the plans down.
  await (await late).finished()
  await page.evaluate(() => new Promise(requestAnimationFrame))
  await expect(block(phone, '限时秒杀')).toHaveCount(0)
  // Leaving the tab and coming back is the next show, where the block may appear.
  await phone.press('首页')
  await phone.press('选课')
  await expect(block(phone, '限时秒杀')).toBeVisible()
})

test('a sale that runs out while somebody looks at it is no longer offered, even if the network was away just then', async ({ page, phone }) => {
  let asked = 0
  await page.route('**/activity/getSeckillIndexApi', async (route) => {
    // The count goes up before the check. Call one is rewritten to end soon, call two is dropped,
    // and from call three on there is no sale.
    if (++asked === 2) return route.abort()
    const response = await route.fetch()
    const answer = await response.json()
    if (asked > 2) answer.data = null
    else answer.data.secKillResponse.timeSwap = Math.ceil(Date.now() / 1000) + 6
    await route.fulfill({ response, json: answer })
  })
  await phone.open(TAB)
  await expect(block(phone, '限时秒杀')).toBeVisible()
  // The end is set in whole seconds, rounded up, plus 6, so it lies 6 to 7 seconds ahead; 12
  // seconds leave room for the app to ask again by itself.
  await expect.poll(() => asked, { timeout: 12_000 }).toBe(2)
  // Going offline and back makes the browser announce a returned connection, the app's occasion to
  // repeat the dropped call.
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(block(phone, '限时秒杀')).toHaveCount(0)
})
