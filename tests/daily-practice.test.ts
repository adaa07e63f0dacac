/*
 * Follows the daily paper from the question bank through answering and the report to the calendar,
 * the figures and the ranking. The helpers find the parts of the daily page, and answerAll works
 * through a paper that is open. Where an exam is stored as curMajorId, that happens before the
 * page opens, since subjects and days depend on it. Faked answers under /everyday/ show what the
 * page does with failures, missing data and shared places. Above all, it must neither keep old
 * figures nor invent new ones.
 */
import type { Locator } from '@playwright/test'
import { card, dialog, handIn, question } from './attempts'
import { expect, test, type Phone } from './phone'
import { RESULT, wallet } from './shopping'

const BANK = '/views/exam/home/newHome'
const HOME = '/views/homes/home/home'
const DAILY = '/packages/exam/everyDay/everyDay'
const ANSWERING = '/packages/exam/begin/examBegin'
const DONE = '已打卡，可以切换其他科目继续打卡哦'

const tile = (phone: Phone): Locator => phone.front.getByRole('button', { name: /^每日一练/ }).first()
const figure = (phone: Phone, label: string): Locator => phone.front.locator('dl div').filter({ hasText: label }).locator('dd')
/**
 * The calendar ends with the current day, so the last item is today.
 */
const today = (phone: Phone): Locator => phone.front.getByRole('list', { name: '打卡日历' }).getByRole('listitem').last()
const start = (phone: Phone): Locator => phone.front.getByRole('button', { name: '开始打卡' })
const places = (phone: Phone): Locator => phone.front.locator('.daily-rank')

/** In the chooser, where the subjects of the learner's courses stand twice. */
const choose = (phone: Phone, subject: string): Promise<void> => phone.front.getByRole('button', { name: subject, exact: true }).last().click()

/** Each question, whether it takes one answer or several. */
async function answerAll(phone: Phone, count: number): Promise<void> {
  for (let place = 1; place <= count; place++) {
    await expect(card(phone)).toContainText(`${place}/${count}`)
    // Takes the first option, right or wrong, as the days count papers and not right answers.
    await question(phone).getByRole('radio').or(question(phone).getByRole('checkbox')).first().click()
    const confirm = question(phone).getByRole('button', { name: '确定' })
    // Only some questions have a button to confirm; the others are settled by the tap on an
    // option.
    if (await confirm.isVisible()) await confirm.click()
    await expect(question(phone).getByText('正确答案').first()).toBeVisible()
    // The last question has no next one, so the loop ends there and leaves handing in to the
    // caller.
    if (place < count) await phone.press('下一题')
  }
}

test('the paper of the day fills the calendar, and every page counts one day more', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open(BANK)
  await expect(tile(phone)).toContainText('累计打卡5天')
  await tile(phone).click()
  await phone.expectPage(DAILY)
  await expect(today(phone)).toContainText('今天')
  // The last day must be fully in view without a swipe by the learner.
  await expect(today(phone)).toBeInViewport({ ratio: 1 })
  await expect(today(phone).getByRole('img', { name: '未打卡' })).toBeVisible()
  await expect(figure(phone, '我的正确率')).toHaveText('今日未打卡')

  // A school may have filed the paper under another kind.
  await page.route('**/getPaperInfo/*', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    // Only paperType is changed, to 2; the rest of the real answer goes through as it came.
    await route.fulfill({ response, json: { ...answer, data: { ...data, paperType: 2 } } })
  })
  const begun = page.waitForRequest('**/startAnswer')
  await start(phone).click()
  // The start must report 8 although the paper claims 2. The pattern allows for quotes, colons or
  // line breaks between name and number, so it fits JSON and form data alike, and it refuses 80.
  expect((await begun).postData()).toMatch(/paperType\W+8\b/)
  await phone.expectPage(ANSWERING)
  await answerAll(phone, 5)
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  // From here the calls for the day fail, so the way back from the report can't refresh the page.
  // It must then hide the start button and the old count rather than show what was true before the
  // paper.
  await page.route('**/everyday/**', (route) => route.fulfill({ status: 502 }))
  await page.goBack()
  await phone.expectPage(DAILY)
  await expect(start(phone)).toBeHidden()
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(figure(phone, '已经累计打卡')).toBeHidden()
  await page.unroute('**/everyday/**')
  await phone.press('重新加载')
  await expect(phone.front.getByText(DONE)).toBeVisible()
  await expect(start(phone)).toBeHidden()
  await expect(today(phone).getByRole('img', { name: '已打卡' })).toBeVisible()
  // The paper adds one day to the 5 that the bank showed at first, and the bank must say 6 as
  // well.
  await expect(figure(phone, '已经累计打卡')).toHaveText('6天')
  await expect(figure(phone, '我的正确率')).toHaveText(/^\d+%$/)
  await page.goBack()
  await expect(tile(phone)).toContainText('累计打卡6天')
})

test('a guest sees the days and the ranking, signs in to start, and buys the membership that it takes', async ({ page, phone }) => {
  const { account } = await phone.personLike('learner')
  // Without courses, so the home tab offers its question bank.
  await phone.store({ curMajorId: 1205 })
  await phone.open(HOME)
  await phone.front.getByRole('button', { name: /每天5道题/ }).click()
  await phone.expectPage(DAILY)
  await expect(today(phone)).toContainText('今天')
  await expect(places(phone)).toHaveCount(3)
  await start(phone).click()
  await phone.logIn(account)
  await phone.expectPage(DAILY)
  // The guest saw three places; signing in brings a fourth row, which stands first.
  await expect(places(phone)).toHaveCount(4)
  await expect(places(phone).first()).toContainText('林小满')

  await start(phone).click()
  await expect(dialog(phone)).toContainText('您还没有开通题库会员 暂无此服务')
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await phone.front.getByRole('checkbox', { name: /初级会计实务/ }).click()
  await phone.press('立即结算')
  await dialog(phone).getByRole('button', { name: '微信支付' }).click()
  await wallet(phone).getByRole('button', { name: '支付', exact: true }).press('Enter')
  await phone.expectPage(RESULT)
  await page.goBack()
  await phone.expectPage(DAILY)
  // Coming back from the payment, the same button must now lead to the paper, without a reload in
  // between.
  await start(phone).click()
  await expect(card(phone)).toContainText('1/5')
})

test('a member who signs in to start is asked for no membership, however late their benefits come', async ({ page, phone }) => {
  const { account } = await phone.personLike('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open(`${DAILY}?taskId=7`)
  await start(phone).click()
  await phone.logIn(account)
  await phone.expectPage(DAILY)
  // Set only after the login, so it takes hold with the reload. The benefits then come a second
  // late, and a press on start before that must wait for them instead of offering a membership.
  await page.route('**/exam/vip/index?*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await page.reload()
  await expect(figure(phone, '已经累计打卡')).toHaveText('5天')
  const reported = page.waitForRequest('**/user/integralSave')
  await start(phone).click()
  // The task's id from the address has to survive both the login and the reload. It is reported as
  // a string, just as the address had it.
  expect((await reported).postDataJSON()).toMatchObject({ id: '7' })
  await expect(card(phone)).toContainText('1/5')
})

test('where the exam has no subject to see, the one that the page is opened with will do', async ({ page, phone }) => {
  await page.route('**/mySubject/setting?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // Every subject gets isShow 1, which leaves the exam with none to see. Only the subject named
    // in the address remains.
    await route.fulfill({ json: { ...answer, data: answer.data.map((subject: object) => ({ ...subject, isShow: 1 })) } })
  })
  await phone.signInAs('buyer')
  await phone.store({ curMajorId: 1101 })
  await phone.open(`${DAILY}?curSubjectId=11012&curSubjectName=${encodeURIComponent('项目管理')}`)
  await expect(phone.front.getByRole('button', { name: '科目：项目管理' })).toBeVisible()
  await expect(start(phone)).toBeVisible()
})

test('each subject has its own days, and no figures that didn’t come are made up', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.store({ curMajorId: 1101 })
  await phone.open(BANK)
  await tile(phone).click()
  await expect(figure(phone, '已经累计打卡')).toHaveText('5天')
  // Takes the second row, because the first is the learner's own and wouldn't prove that the
  // ranking belongs to another subject.
  const first = await places(phone).nth(1).innerText()

  const asked: string[] = []
  // Listens only from here, so the calls of the first load don't count. Changing the subject must
  // ask for the day's data exactly once.
  page.on('request', (request) => request.url().includes('/everyday/') && asked.push(new URL(request.url()).pathname))
  await phone.press('科目：工程经济')
  await choose(phone, '项目管理')
  await phone.expectPage(DAILY)
  await expect(figure(phone, '已经累计打卡')).toHaveText('0天')
  await expect(places(phone).nth(1)).not.toHaveText(first)
  expect(asked.filter((path) => path.endsWith('/getData'))).toHaveLength(1)

  await page.route('**/everyday/getData', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.press('科目：项目管理')
  await choose(phone, '工程法规')
  await phone.expectPage(DAILY)
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(phone.front.getByText(DONE)).toBeHidden()
  await expect(start(phone)).toBeHidden()
  // An answer that reports success but has no data must count as a failure too. Playwright asks
  // the newest matching route first, so this one wins over the refusal above, and the later
  // unroute removes both.
  await page.route('**/everyday/getData', (route) => route.fulfill({ json: { code: 200, data: null } }))
  const answered = page.waitForResponse('**/everyday/getData')
  await phone.press('重新加载')
  // The button to reload was already there before the press, so without this wait the next check
  // could pass on the old state.
  await answered
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await page.unroute('**/everyday/getData')
  await phone.press('重新加载')
  await expect(start(phone)).toBeVisible()
  await page.goBack()
  // The subject chosen on the daily page must be the current one in the question bank as well.
  await expect(phone.front.getByRole('navigation', { name: '科目' }).locator('[aria-current="true"]')).toHaveText('工程法规')
})

test('the ranking counts nobody’s place beyond a hundred, and has medals for the first three', async ({ phone }) => {
  await phone.signInAs('owner')
  await phone.store({ curMajorId: 1101 })
  await phone.open(DAILY)
  await phone.press('全部排行')
  await phone.expectPage('/packages/exam/rank/everydayRank')
  await expect(places(phone).first()).toContainText(/^100\+\s*周砚\s*5天$/)
  await expect(phone.front.getByRole('img', { name: /^第.名$/ })).toHaveCount(3)
  // The list goes on past a hundred rows, so the 100+ in the learner's own row isn't due to a
  // short list.
  expect(await places(phone).count()).toBeGreaterThan(100)
  const own = await places(phone).first().innerText()
  await phone.open('/packages/exam/rank/everydayRank')
  // The ranking must show the same own row when it is opened directly instead of from the daily
  // page. Both texts are read as displayed, since text content lacks the breaks that the layout
  // adds.
  await expect(places(phone).first()).toHaveText(own, { useInnerText: true })
})

test('learners who share a place have the same medal wherever they stand', async ({ page, phone }) => {
  // Equal days share a place because indexOf finds the first of them: 33, 33, 29 and 28 give
  // places 1, 1, 3 and 4.
  const places = [33, 33, 29, 28].map((day, at, days) => ({ ranking: 1 + days.indexOf(day), nickName: `学员${at}`, name: '', avatar: '', day }))
  // The null in front must neither break the page nor take up a place.
  await page.route('**/everyday/getTopList/**', (route) => route.fulfill({ json: { code: 200, data: [null, ...places] } }))
  await phone.store({ curMajorId: 1101 })
  await phone.open(DAILY)
  const medals = phone.front.getByRole('img', { name: /^第.名$/ })
  // A list of texts also fixes the number of matches: the learner in fourth place gets no medal,
  // and nobody has the second.
  await expect(medals).toHaveText(['1', '1', '3'])
  await phone.press('全部排行')
  await phone.expectPage('/packages/exam/rank/everydayRank')
  await expect(medals).toHaveText(['1', '1', '3'])
})

test('today stays in view when the phone is turned', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1101 })
  await phone.open(DAILY)
  await expect(today(phone)).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 812, height: 375 })
  // The wide screen has room for the first day too. Turned back to 375, the calendar must bring
  // today into view again.
  await expect(phone.front.getByRole('list', { name: '打卡日历' }).getByRole('listitem').first()).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 375, height: 812 })
  await expect(today(phone)).toBeInViewport({ ratio: 1 })
})

test('the school’s day is today, whatever the phone believes', async ({ page, phone }) => {
  // The phone is one day ahead, 86,400,000 milliseconds, before the page loads. If the page went
  // by the phone's clock, the last day of the calendar wouldn't be called 今天.
  await page.clock.setFixedTime(Date.now() + 86_400_000)
  await phone.store({ curMajorId: 1101 })
  await phone.open(DAILY)
  await expect(today(phone)).toContainText('今天')
})
