/*
 * Plays the lottery in a browser and checks what a member sees of it: the count of draws left, the
 * prize, its delivery and the refusals. The first test is one long path in which the count goes
 * from 3 to 2 to 1, so its steps depend on those before. The later tests bring in a false clock,
 * an account without draws and another school. Calls are cut or altered with routes, which have to
 * be set before the tap or the jump in time that sends them.
 */
import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { SHOP } from './shopping'

const POINTS = `${SHOP}/users/user_integral/index`
const LOTTERY = `${SHOP}/activity/lottery/grids/index`

const draws = (phone: Phone): Locator => phone.front.locator('.draws')
const own = (phone: Phone, name: string): Locator => phone.front.locator('section', { hasText: '我的奖品' }).last().getByRole('row', { name })

test('a draw counts once, its prize is sent where its winner says, and none gets lost', async ({ page, phone }) => {
  await phone.signInAs('collector')
  await phone.open(POINTS)
  await phone.press('积分抽大奖')
  await phone.expectPage(LOTTERY)
  await expect(draws(phone)).toHaveText('获得3次抽奖机会')
  // Two clicks must cost one draw, so 3 becomes 2. Had both counted, the draw further down would
  // end at 0 instead of 1.
  await phone.front.getByRole('button', { name: '抽奖', exact: true }).dblclick()
  await expect(draws(phone)).toHaveText('获得2次抽奖机会')
  const result = phone.front.getByRole('dialog', { name: '抽奖结果' })
  await expect(result).toContainText('学习笔记礼盒', { timeout: 10_000 })
  await expect(phone.front.locator('.lit')).toContainText('学习笔记礼盒')
  await phone.press('填写收货信息')

  const form = phone.front.getByRole('dialog', { name: '恭喜你' })
  await form.getByLabel('姓名').fill('闻溪')
  await form.getByLabel('手机号').fill('13900000071')
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请填写具体地址').first()).toBeVisible()
  await expect(form).toBeVisible()
  await form.getByLabel('收货地址').fill('麓山南路8号')
  await form.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('领取成功')).toBeVisible()
  await expect(form).toBeHidden()
  await own(phone, '学习笔记礼盒').getByRole('button', { name: '查看' }).click()
  const delivery = page.getByRole('dialog', { name: '发货信息' })
  await expect(delivery).toContainText('待发货，姓名:闻溪 电话:13900000071 地址:麓山南路8号')
  await delivery.getByRole('button').click()

  await phone.answerAtDesk('麓山南路8号', '寄出奖品')

  await phone.loseAnswer('**/activity/startLottery')
  // While this call fails the page can't learn the new count. It has to ask again by itself once
  // the route is gone, since nothing reloads the page before the count is checked.
  await page.route('**/activity/getLotteryTypeData*', (route) => route.abort())
  await phone.press('抽奖')
  await expect(page.getByText('请求失败')).toBeVisible()
  await phone.press('抽奖')
  await page.unroute('**/activity/getLotteryTypeData*')
  // Two taps were made since the count stood at 2, and together they cost one draw.
  await expect(draws(phone)).toHaveText('获得1次抽奖机会', { timeout: 10_000 })
  await expect(own(phone, '实务课程')).toBeVisible()
  await own(phone, '学习笔记礼盒').getByRole('button', { name: '查看' }).click()
  await expect(delivery).toContainText('已发货')
  await phone.open('/views/study/study')
  await expect(phone.front.locator('.my-course-card').filter({ hasText: '建筑工程管理与实务' }).first()).toBeVisible()
})

test('whoever waits for midnight has new draws then, even if the first call is lost', async ({ page, phone }) => {
  // Must come before the page loads, so that its timers run on the clock the test can move.
  await page.clock.install()
  await phone.signInAs('daily')
  await phone.open(LOTTERY)
  await expect(draws(phone)).toHaveText('获得0次抽奖机会')
  let asked = 0
  // Other answers would tell what time it really is.
  await page.route('**/api-*/**', (route) => route.abort())
  // The route set last is tried first, so this call gets here and not to the one above that
  // aborts.
  await page.route('**/activity/getLotteryTypeData*', async (route) => {
    if (++asked === 1) return route.abort()
    const answer = await (await route.fetch()).json()
    // The service doesn't share the page's clock and would still say 0.
    answer.data.lotteryNum = 3
    await route.fulfill({ json: answer })
  })
  await page.clock.fastForward(24 * 3600_000)
  await expect.poll(() => asked).toBe(1)
  // What is asked for in the same moment would be the same call.
  await page.clock.runFor(1000)
  await page.clock.fastForward(24 * 3600_000)
  await expect(draws(phone)).toHaveText('获得3次抽奖机会')
})

test('without draws a tap does nothing', async ({ page, phone }) => {
  await phone.signInAs('daily')
  await phone.open(LOTTERY)
  await expect(draws(phone)).toHaveText('获得0次抽奖机会')
  const asked: string[] = []
  page.on('request', (request) => request.url().includes('startLottery') && asked.push(request.url()))
  await phone.press('抽奖')
  await phone.front.locator('.place-2').click()
  expect(asked).toEqual([])
})

test('another school has no lottery', async ({ page, phone }) => {
  await phone.store({ orgDeptId: 900 })
  await phone.signInAs('otherSchool')
  await phone.open(POINTS)
  await phone.press('积分抽大奖')
  await expect(page.getByText('暂无活动')).toBeVisible()
  await phone.expectPage(POINTS)
})
