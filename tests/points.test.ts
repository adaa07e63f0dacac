/*
 * Follows a learner's points and experience through the pages that show them, and checks that a
 * sign-in or a finished task is booked once and gives the same sum wherever it is read. Each test
 * signs in as a prepared account whose starting figures the expectations rely on, such as 660
 * points for 'collector'. Some tests make single calls fail, lose an answer or return made-up
 * data, to see that the pages stay usable and recover after a tap.
 */
import type { Locator } from '@playwright/test'
import { question } from './attempts'
import { expect, test, type Phone } from './phone'
import { buy, SHOP } from './shopping'

const ME = '/views/me/me'
const STUDY = '/views/study/study'
const CENTRE = `${SHOP}/users/new_integral/index`
const SIGN_IN = `${SHOP}/users/user_sgin/index`
const LEDGER = `${SHOP}/users/integral_details/index`
const LEVEL = `${SHOP}/users/user_vip/index`

const task = (phone: Phone, name: string): Locator => phone.front.getByRole('listitem').filter({ hasText: name })
/**
 * hasText matches part of the text, so a title may fit several entries; first() or nth() then
 * picks one.
 */
const rows = (phone: Phone, title: string): Locator => phone.front.getByRole('article').filter({ hasText: title })

test('a sign-in brings its points once, and each page has the same total', async ({ phone }) => {
  await phone.signInAs('collector')
  await phone.open(ME)
  await phone.front.getByRole('button', { name: '每日签到' }).click()
  await phone.expectPage(CENTRE)
  await expect(phone.front.getByText('当前积分')).toContainText('660')
  // The second press of the double click must book nothing: 660 + 50 for the day + 5 for the task
  // make 715.
  await phone.front.getByRole('button', { name: '签到', exact: true }).dblclick()
  await expect(phone.front.getByRole('button', { name: '已签到' })).toBeDisabled()
  await expect(phone.front.getByText('已签', { exact: true })).toHaveCount(7)
  await expect(task(phone, '签到之外')).toContainText('已完成')
  await expect(phone.front.getByText('当前积分')).toContainText('715')

  await phone.press('积分明细')
  await phone.expectPage(LEDGER)
  await expect(phone.front.getByText('当前积分：')).toContainText('715')
  await phone.press('收入')
  await expect(rows(phone, '任务：每日签到')).toContainText('+5')
  // This title is also part of '任务：每日签到', so both bookings match; the sign-in itself is the
  // second.
  await expect(rows(phone, '每日签到').nth(1)).toContainText('+50')
  await phone.press('支出')
  await expect(rows(phone, '购买商品').first()).toContainText('-300')

  await buy(phone)
  await expect(phone.front.getByText('当前积分 715')).toBeVisible()
})

test('a sign-in needs no list of what the days bring, and names no gain without it', async ({ page, phone }) => {
  // A refusal inside an answer that HTTP calls a success: the status is 200 and the code in the
  // body says 500.
  await page.route('**/user/getSignConfig*', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.signInAs('collector')
  await phone.open(CENTRE)
  await expect(phone.front.getByRole('heading', { name: '已连续签到' })).not.toContainText('今日')
  await phone.front.getByRole('button', { name: '签到', exact: true }).click()
  await expect(phone.front.getByRole('button', { name: '已签到' })).toBeDisabled()
})

test('a sign-in whose answer is lost counts once, and its task is done too', async ({ phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${SHOP}/users/user_money/index`)
  await phone.front.getByRole('button', { name: '签到领积分' }).click()
  await phone.expectPage(SIGN_IN)
  await expect(phone.front.getByText('已累计签到')).toHaveText('已累计签到0000天')
  // The answer to the sign-in never arrives, so the success has to be found out in another way,
  // while the list of bookings must show one entry and not two.
  await phone.loseAnswer('**/user/setSignIntegral')
  await phone.press('立即签到')
  await expect(phone.front.getByRole('dialog', { name: '签到成功' })).toContainText('获得5积分')
  await phone.press('好的')
  await expect(phone.front.getByRole('button', { name: '已签到' })).toBeDisabled()
  await expect(phone.front.getByText('已累计签到')).toHaveText('已累计签到0001天')
  await expect(phone.front.getByText('积分: 1210')).toBeVisible()
  await phone.press('明细')
  await expect(rows(phone, '每日签到')).toHaveCount(1)
  await phone.open(CENTRE)
  await expect(task(phone, '签到之外')).toContainText('已完成')
  await expect(phone.front.getByText('当前积分')).toContainText('1210')
})

test('who has the page open overnight signs in the next morning', async ({ page, phone }) => {
  // The clock has to be under control before the page reads it, or the day couldn't be skipped
  // later.
  await page.clock.install()
  await phone.signInAs('collector')
  await phone.open(SIGN_IN)
  await phone.press('立即签到')
  await expect(phone.front.getByRole('dialog', { name: '签到成功' })).toContainText('获得50积分')
  await phone.press('好的')
  // Other answers would tell what time it really is.
  await page.route('**/api-*/**', (route) => route.abort())
  // Playwright asks the route set last first, so this one answer gets past the abort above. It
  // says that the new day is not signed yet.
  await page.route('**/user/postSignUser*', (route) =>
    route.fulfill({ json: { code: 200, data: { sumSignDay: 42, isDaySign: false, signNum: 7, integral: 710 } } }),
  )
  await page.clock.fastForward(24 * 3600_000)
  await expect(phone.front.getByRole('button', { name: '立即签到' })).toBeEnabled()
})

test('tasks lead to where they are done, and are done then', async ({ page, phone }) => {
  await phone.signInAs('collector')
  await page.route('**/user/integralTask*', (route) => route.fulfill({ json: { code: 500, msg: '活动升级中' } }))
  await phone.open(CENTRE)
  await expect(phone.front.getByText('活动升级中')).toBeVisible()
  // toHaveText wants the whole text, so the entry shows its name alone and claims no state while
  // the tasks are missing.
  await expect(task(phone, '浏览')).toHaveText('浏览')
  await page.unroute('**/user/integralTask*')
  await phone.press('重新加载')

  await phone.press('试题纠错，去完成')
  await phone.expectPage('/packages/exam/error/error')
  // The report of this task is broken off, yet the task must be done by the time the learner is
  // back at the centre.
  await phone.once('**/user/integralSave', (route) => route.abort())
  await phone.front.getByRole('button', { name: '重做' }).first().click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  await page.goBack()
  await phone.expectPage('/packages/exam/error/error')
  await page.goBack()
  await expect(task(phone, '试题纠错')).toContainText('已完成')

  await phone.press('意见反馈，去完成')
  await phone.expectPage('/packages/me/pages/newFeedback/newFeedback')
  await phone.press('提交')
  await expect(page.getByText('请输入你描述的问题')).toBeVisible()
  await phone.front.getByLabel('问题描述').fill('字再大一点就好了')
  await phone.front.getByLabel('联系方式').fill('+86 198 0000-0091')
  await phone.press('提交')
  await expect(page.getByText('提交成功')).toBeVisible()
  await page.goBack()
  await expect(task(phone, '意见反馈')).toContainText('已完成')

  await phone.press('学习，去完成')
  await phone.expectPage(STUDY)
  await phone.front.locator('.my-course-card').first().click()
  await phone.expectPage('/packages/me/views/myCourseInfo/myCourseInfo')
  await phone.open(CENTRE)
  await expect(task(phone, '打开一门课程')).toContainText('已完成')
  // Opening the course must not count as watching one of its videos.
  await expect(task(phone, '看一节课程视频')).toContainText('去完成')
})

test('what was done before the tasks were looked at counts, and the study tab’s bar is as good as its list', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open('/packages/exam/everyDay/everyDay')
  await phone.press('开始打卡')
  // Set up before the tap, as an answer that came first would be missed. Once it is in, the centre
  // is opened for the first time in this test, so the practice has to count afterwards.
  const saved = page.waitForResponse('**/saveAnswers')
  await question(phone).getByRole('radio').first().click()
  await saved
  await phone.open(CENTRE)
  await expect(task(phone, '每日一练打卡')).toContainText('已完成')

  await phone.signInAs('owner')
  await phone.open(CENTRE)
  await phone.press('学习，去完成')
  const reported = page.waitForRequest('**/user/integralSave')
  await phone.front.getByRole('button', { name: '上次播放：' }).click()
  await reported
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
})

test('a sign-in lifts the level, on each page that shows it', async ({ phone }) => {
  await phone.signInAs('collector')
  await phone.open(ME)
  await expect(phone.front.getByText('普通会员')).toBeVisible()
  await phone.front.getByRole('button', { name: '会员中心' }).click()
  await phone.expectPage(LEVEL)
  // 295 and the 5 of a sign-in make 300, where 普通会员 turns into 黄金会员.
  await expect(phone.front.getByText('当前经验值')).toContainText('295')
  const bar = phone.front.locator('.track i')
  const before = (await bar.boundingBox())!.width
  const records = rows(phone, '每日签到')
  await expect(records.first()).toContainText('+5')
  await phone.press('签到，去获取')
  await phone.press('立即签到')
  await phone.press('好的')
  await phone.press('返回')
  await expect(phone.front.getByText('当前经验值')).toContainText('300')
  await expect.poll(async () => (await bar.boundingBox())!.width).toBeGreaterThan(before)
  await expect(phone.front.getByText('黄金会员')).toBeVisible()
  // The page beneath was opened with the old level and isn't reloaded by the test, so it has to
  // bring itself up to date.
  await phone.press('返回')
  await expect(phone.front.getByText('黄金会员')).toBeVisible()
})

test('the points’ records and the tasks have a tab each', async ({ phone }) => {
  await phone.signInAs('collector')
  await phone.open(`${SHOP}/users/user_integral/index`)
  await expect(rows(phone, '每日签到').first()).toBeVisible()
  await expect(task(phone, '公众号')).toBeHidden()
  await phone.press('分值提升')
  await expect(task(phone, '公众号')).toContainText('去完成')
  await expect(rows(phone, '每日签到').first()).toBeHidden()
})

test('a level’s bookings that don’t come are asked for again by a tap alone', async ({ page, phone }) => {
  let asked = 0
  const call = '**/user/getlevelExpList?*'
  await page.route(call, (route) => {
    asked++
    // The body is HTML, so it can't be read as JSON either; the page must still end in its
    // message.
    return route.fulfill({ status: 502, body: '<html>Bad Gateway</html>' })
  })
  await phone.signInAs('collector')
  await phone.open(LEVEL)
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  await page.waitForTimeout(500)
  // Half a second on there is still one call, so the page doesn't repeat it by itself.
  expect(asked).toBe(1)
  await page.unroute(call)
  await phone.press('重新加载')
  await expect(rows(phone, '签到').first()).toBeVisible()
})

test('a try at a list that has failed brings the sum above it, too; a centre without tasks says so', async ({ page, phone }) => {
  // Catches both calls, the sum's and the list's, so that a single press has to bring back both.
  const calls = /user\/(postIntegralUser|getIntegralList)/
  await page.route(calls, (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.signInAs('collector')
  await phone.open(LEDGER)
  // An unknown sum shows as dashes, not as 0, which would be a claim.
  await expect(phone.front.getByText('当前积分：')).toContainText('--')
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await page.unroute(calls)
  await phone.press('重新加载')
  await expect(phone.front.getByText('当前积分：')).toContainText('660')

  // Both groups are null and not empty lists; neither may leave a heading without tasks under it.
  await page.route('**/user/integralTask*', (route) => route.fulfill({ json: { code: 200, data: { novice: null, daily: null } } }))
  await phone.open(CENTRE)
  await expect(phone.front.getByText('暂无积分任务')).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: /任务/ })).toHaveCount(0)
})
