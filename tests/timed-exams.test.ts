/*
 * Sits timed exams and an assessment through the app's pages, and checks what a learner sees
 * before, during and after. Each test signs in through `phone` before it opens its first page. A
 * faked clock is installed ahead of the sign-in, and altered answers are in place before the page
 * that asks for them opens. Locators look at the page anew on each use, so one name serves across
 * several pages.
 */
import type { Page } from '@playwright/test'
import { call, handIn, question } from './attempts'
import { expect, test, textOf } from './phone'

const DAY = 86_400_000
const LIST = '/packages/exam/timingExamList/timingExamList'
const RESULT = '/packages/exam/examRankingInfo/examRankingInfo'
const SHARED = '/packages/exam/examInfo/examInfo?type=0&id=1401124&orgDeptId=1184'

/** An exam begins and ends by the school's clock. */
test.use({ timezoneId: 'Europe/London' })

test('an exam of the school is sat once, also on a phone that is two days behind, and then shows its result and all places', async ({ page, phone }) => {
  // Faked before the sign-in, so that no page of the app has read the true time. `Date.now()` is
  // the test's own clock: the phone runs 172,800,000 ms behind it, and the exam must still be 进行中.
  await page.clock.install({ time: Date.now() - 2 * DAY })
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open(LIST)
  const exam = phone.front.getByRole('button', { name: /阶段测验/ })
  await exam.filter({ hasText: '进行中' }).click()
  await phone.press('开始考试')
  await question(phone).getByRole('radio').first().click()
  await page.goBack()
  // 否 leaves the exam open, so the next button reads 继续考试 and not 开始考试. The one answer given
  // counts on: 26 questions are left undone.
  await phone.answer('否')
  await phone.press('继续考试')
  await handIn(phone, '还有26题未做')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('不合格')).toBeVisible()
  await phone.press('考试排行')
  await expect(phone.front.getByRole('row', { name: /我自己 用时/ })).toBeVisible()
  await page.goBack()
  await phone.press('查看解析')
  await phone.expectPage('/packages/exam/report/report')
  // One step back leads from the report to the result, the second to the exam's page. The
  // questions must not lie between these in the history, or the second step would land in an exam
  // already handed in.
  await page.goBack()
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '考试数据' })).toBeVisible()
  await page.goBack()
  await exam.filter({ hasText: '已完成' }).click()
  await phone.expectPage(RESULT)
})

/** A school may tell of an exam only where the link names it. */
const hideExam = (page: Page) =>
  page.route('**/getPaperInfo/*', async (route) => {
    // The real answer is fetched and loses `timing` alone. JSON has no undefined, so the key is
    // missing from what the app gets, rather than null.
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...data, timing: undefined } } })
  })

test('an exam that was opened by a shared link is sat as that exam, and ends at its result', async ({ page, phone }) => {
  // Without `timing` the app has to find the exam in the learner's list: the next test empties
  // `getTimingList` and gets 没有找到这场考试.
  await hideExam(page)
  await phone.signInAs('subjectMember')
  await phone.open(SHARED)
  await phone.press('开始考试')
  await question(phone).getByRole('radio').first().click()
  await handIn(phone, '还有26题未做')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('不合格')).toBeVisible()
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '考试数据' })).toBeVisible()
})

test('an exam that isn’t among the learner’s own is no practice either', async ({ page, phone }) => {
  await hideExam(page)
  await page.route('**/getTimingList?*', (route) => route.fulfill({ json: { code: 200, data: [] } }))
  await phone.signInAs('subjectMember')
  await phone.open(SHARED)
  await expect(phone.front.getByText('没有找到这场考试')).toBeVisible()
  // The message is awaited first, because a count of 0 is also true of a page that hasn't loaded
  // yet.
  await expect(phone.front.getByRole('button', { name: /模式/ })).toHaveCount(0)
})

test('while an exam runs old results stay as they were, and new ones come after it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  const records = '/packages/exam/record/record?titleType=2'
  const row = phone.front.getByRole('button', { name: /模拟卷.*查看报告/ })
  await phone.open(records)
  const before = await textOf(row)
  // A score that begins with 1 to 9 proves that there is a result to lose. Comparing a hidden one
  // with itself would prove nothing.
  expect(before).toMatch(/得分[1-9]/)
  await phone.open(LIST)
  await phone.front.getByRole('button', { name: /阶段测验/ }).click()
  await phone.press('开始考试')
  await question(phone).getByRole('radio').first().waitFor()
  const exam = new URL(page.url()).searchParams.get('answerId')!
  await page.goBack()
  await phone.answer('否')

  await phone.open(records)
  await expect(row).toHaveText(before)
  await row.click()
  await expect(phone.front.getByText(/^(不)?合格$/)).toBeVisible()

  // Practice with one of its questions.
  const { questionId } = await call<{ questionId: number }>(phone, 'get', 'paper/getAnswerCard', { answerId: exam })
  // This attempt is made by calls alone: start, fetch, save, submit. Its single question comes
  // from the running exam's answer card, which ties the practice to that exam, so its report has
  // to wait for the exam's end.
  const answerId = await call<string>(phone, 'post', 'paper/startAnswer', { paperId: 1101120, paperType: 15 })
  await call(phone, 'get', 'paper/getQuestions', { answerId, ids: questionId })
  await call(phone, 'post', 'paper/saveAnswers', { answerId, answers: [{ questionId, answer: ['A'], time: Date.now() }] })
  await call(phone, 'post', 'paper/paperSubmit', { answerId })
  await phone.open(`/packages/exam/report/report?logId=${answerId}`)
  await expect(phone.front.getByText('考试结束后可查看成绩')).toBeVisible()
})

test('an assessment begins with its form, for members of the subject who have a try left', async ({ page, phone }) => {
  await phone.signInAs('owner')
  const assessment = '/packages/exam/evaluating/evaluating'
  await phone.open(`${assessment}?curSubjectId=11012`)
  await phone.press('开始评测')
  await expect(page.getByText('已经没有评测次数！')).toBeVisible()
  await phone.open(`${assessment}?curSubjectId=11011`)
  await phone.press('开始评测')
  // Checked before the button, since the page left behind has a 开始评测 of its own that would pass
  // for the form's.
  await phone.expectPage('/packages/material/evaluationForm/evaluationForm')
  await expect(phone.front.getByRole('button', { name: '开始评测' })).toBeVisible()
  await phone.open(`${assessment}?curSubjectId=14011`)
  await phone.press('开始评测')
  await expect(page.getByText('快去开通题库会员吧')).toBeVisible()
})

test('a phone whose clock was set ahead hands no exam in before the time has passed', async ({ page, phone }) => {
  await page.clock.install()
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open(LIST)
  await phone.front.getByRole('button', { name: /阶段测验/ }).click()
  await phone.press('开始考试')
  const timer = phone.front.getByRole('timer')
  await expect(timer).toBeVisible()
  // This handler neither answers nor aborts, so requests hang and the app can't ask the school for
  // the time.
  await page.route('**/api-pro/**', () => undefined)
  // `setSystemTime` moves the date without firing timers; `runFor` then lets 15 seconds of them
  // pass. The phone now believes it is a day later, yet the exam goes on: the countdown hides, and
  // answers can still be chosen.
  await page.clock.setSystemTime(Date.now() + DAY)
  await page.clock.runFor(15_000)
  await expect(timer).toBeHidden()
  await expect(question(phone).getByRole('radio').first()).toBeEnabled()
  await page.unroute('**/api-pro/**')
  await page.clock.runFor(10_000)
  await expect(timer).toBeVisible()
})

test('an exam that was handed in without a network says so, and until when that counts', async ({ context, page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  await phone.open(LIST)
  await phone.front.getByRole('button', { name: /阶段测验/ }).click()
  await phone.press('开始考试')
  await question(phone).getByRole('radio').first().click()
  await context.setOffline(true)
  await handIn(phone, '还有26题未做')
  // The whole text is kept, such as 请在14:05前联网, so the page that 等待交卷 opens must name the very
  // same minute.
  const deadline = await phone.front.getByText(/^请在\d\d:\d\d前联网$/).innerText({ timeout: 10_000 })
  await page.goBack()
  await phone.press('等待交卷')
  await expect(phone.front.getByText(deadline)).toBeVisible()
  await page.goBack()
  await context.setOffline(false)
  await expect(phone.front.getByRole('button', { name: '考试数据' })).toBeVisible({ timeout: 20_000 })
})

test('nobody leaves an account, or takes its place, unheard of what it has yet to hand in and until when', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  // Only saving and handing in fail. Other requests still get through, so the pages and the
  // sign-in below keep working.
  await page.route(/saveAnswers|paperSubmit/, (route) => route.abort())
  await phone.open(LIST)
  await phone.front.getByRole('button', { name: /阶段测验/ }).click()
  await phone.press('开始考试')
  await question(phone).getByRole('radio').first().click()
  await handIn(phone, '还有26题未做')
  await expect(phone.front.getByText('联网后自动交卷')).toBeVisible({ timeout: 8000 })

  // One question was answered and one exam handed in, hence 1题 and 1份. Both sign-out pages and the
  // change of account must ask this.
  const asked = page.getByRole('dialog').filter({ hasText: /还有1份试卷（\d\d:\d\d前交卷有效）、1题答案没有提交/ })
  await phone.open('/packages/shop/pages/users/user_info/index')
  await phone.press('退出登录')
  await expect(asked).toContainText('确认退出登录?')
  await phone.answer('取消')
  await phone.open('/packages/me/pages/setting/setting')
  await phone.press('退出登录')
  await expect(asked).toBeVisible()
  await phone.answer('取消')

  await phone.endSession()
  await phone.press('登录设备管理')
  const { account } = await phone.personLike('learner')
  await phone.logIn(account)
  await expect(asked).toBeVisible()
  await phone.answer('取消')
  await phone.press('立即登录')
  await phone.answer('确定')
  await phone.untilSignedIn()
  await phone.open('/packages/me/pages/setting/setting')
  // No dialog is answered here, so the sign-out has to go straight through: the account that took
  // over owes nothing.
  await phone.press('退出登录')
  await phone.expectPage('/views/me/me')
})
