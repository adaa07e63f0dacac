/*
 * Plays exam papers through as a learner meets them: found in the catalogue, practised or sat
 * against the clock, left, handed in, read in the report and shared. Each test prepares a person
 * and the phone's storage first, because what signInAs and store lay down reaches the app only at
 * its next start, and then loads the app with open. After that it presses what is on the page in
 * front and uses expectPage to wait for the next page before going on. What the school has
 * recorded is read apart from the screen, through attemptsOf.
 */
import { call, card, dialog, handIn, openPaper, PAPERS, question } from './attempts'
import { expect, Phone, test } from './phone'

const REPORT = '/packages/exam/report/report'
const CATALOGUE = '/packages/exam/mockExams/mockExams'
const DETAIL = '/packages/exam/examInfo/examInfo'

/**
 * Holds just the fields read here. isEnd and examType are numbers used as conditions, so 0 counts
 * as no.
 */
interface Attempt {
  answerId: string
  paperName: string
  isEnd: number
  examType: number
}

/** What the learner has done already, as the school tells it. */
const attemptsOf = (phone: Phone): Promise<Attempt[]> => call(phone, 'get', 'user/getExamHis', { pageNum: 1, pageSize: 50 })

test('a guest finds a paper, signs in to practise, and reads in the report what went wrong', async ({ phone }) => {
  // personLike makes the account without signing in, so the phone starts as a guest.
  const { account } = await phone.personLike('learner')
  await phone.store({ curMajorId: 1401 })
  await phone.open(`${CATALOGUE}?type=2`)
  await phone.front.getByRole('button', { name: /模拟卷（一）/ }).click()
  await phone.expectPage(DETAIL)
  await phone.press('练习模式')
  await phone.logIn(account)
  await phone.expectPage(DETAIL)
  // The first press led to the login, which comes back to the paper without starting it, so the
  // same button is needed twice.
  await phone.press('练习模式')
  // One of two is wrong.
  for (const option of [0, 1]) {
    // option picks both question and answer: question 1 gets its first radio, question 2 its
    // second.
    await expect(card(phone)).toContainText(`${option + 1}/27`)
    await question(phone).getByRole('radio').nth(option).click()
    await expect(question(phone).getByText('正确答案').first()).toBeVisible()
    await phone.swipeLeft()
  }
  await card(phone).click()
  await dialog(phone).getByRole('button', { name: /^第9题/ }).click()
  await expect(card(phone)).toContainText('9/27')
  // 27 questions less the 2 answered leaves 25; jumping to question 9 answers nothing.
  await handIn(phone, '还有25题未做')
  await phone.expectPage(REPORT)
  await phone.front.getByRole('button', { name: /错误$/ }).first().click()
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  await phone.page.goBack()
  await phone.expectPage(REPORT)
  await phone.front.getByRole('button', { name: '返回' }).last().click()
  await phone.expectPage(DETAIL)
  await phone.page.goBack()
  await expect(phone.front.getByRole('button', { name: /模拟卷（一）.*重做/ })).toBeVisible()
})

test('a locked paper tells what opens it, and never what opens another', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401 })
  await phone.open(`${CATALOGUE}?type=2`)
  // A string name matches any button whose name contains it, so part of a title is enough.
  const paper = (name: string) => phone.front.getByRole('button', { name })
  await paper('2027年《初级会计实务》模拟卷（二）').click()
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await page.goBack()
  await paper('名师密训卷').click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await page.goBack()
  await paper('线下集训卷').click()
  await expect(page.getByText('请联系招生老师开通试题包！')).toBeVisible()
  await phone.expectPage(CATALOGUE)
})

test('a report recommends no course that its learner has, alone or in a package', async ({ phone }) => {
  await phone.signInAs('owner')
  await phone.open()
  await openPaper(phone, 'mock', 'test')
  await question(phone).getByRole('radio').first().click()
  await handIn(phone)
  const courses = phone.front.locator('.titled-block', { hasText: '推荐课程' })
  // Comes before the negative check, which a block still empty would pass.
  await expect(courses).toContainText('护航套餐')
  await expect(courses).not.toContainText(/全科通关套餐|精讲班/)
})

test('a shared report tells others how it went, and leads them nowhere', async ({ browser, phone }) => {
  const { userId } = await phone.signInAs('subjectMember')
  await phone.open()
  // Relies on this person having a finished attempt with a non-zero examType among the first 50.
  const { answerId, paperName } = (await attemptsOf(phone)).find(({ isEnd, examType }) => isEnd && examType)!
  const address = (logId: string): string => `${REPORT}?${new URLSearchParams({ orgDeptId: '1184', userId: String(userId), logId, examType: 'test' })}`
  await phone.open(address(answerId))
  await expect(phone.front.getByRole('button', { name: '查看解析' })).toBeVisible()
  await phone.front.getByRole('button', { name: /错误$/ }).first().click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  await expect(question(phone).getByText('您的答案')).toBeVisible()

  for (const who of ['guest', 'learner'] as const) {
    // A new browser context shares no storage with the owner's, so nobody is signed in there at
    // first.
    const other = new Phone(await (await browser.newContext({ viewport: { width: 375, height: 812 } })).newPage())
    if (who !== 'guest') await other.signInAs(who)
    await other.open(address(answerId))
    await expect(other.front.getByRole('heading', { name: paperName })).toBeVisible()
    // The mark must be on the page before its button is counted as absent; otherwise a report not
    // yet drawn would pass.
    await expect(other.front.getByLabel(/错误$/).first()).toBeVisible()
    await expect(other.front.getByRole('button', { name: /错误$|查看解析/ })).toHaveCount(0)
    await other.open(address('100000000000001'))
    await expect(other.page.getByText('报告不存在')).toBeVisible()
  }
})

test('a paper that was left goes on where it stood, until its record is cleared', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(`/packages/exam/examInfo/examInfo?type=0&id=${PAPERS.minute}`)
  await phone.press('考试模式')
  await question(phone).getByRole('radio').nth(1).click()
  // Who is back before the school has told of it goes on all the same.
  await page.route('**/getLastExamHis/**', () => undefined)
  // The held call above is never answered, so the paper's page has to offer 继续做题 from what the
  // phone itself knows.
  await page.goBack()
  await phone.answer('否')
  await phone.press('继续做题')
  await page.unroute('**/getLastExamHis/**')
  await expect(phone.front.getByRole('timer')).toBeVisible()
  await expect(question(phone).getByRole('radio').nth(1)).toBeChecked()
  await page.goBack()
  await phone.answer('否')
  await phone.press('清除做题记录')
  await phone.answer('确定')
  await expect(phone.front.getByRole('button', { name: '练习模式' })).toBeVisible()
  // Asks the school itself, since the button alone wouldn't prove that the record is gone.
  expect((await attemptsOf(phone)).some(({ paperName }) => paperName.includes('热身'))).toBe(false)
})

test('a paper that was handed in without a network doesn’t offer to go on', async ({ context, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(`${DETAIL}?type=0&id=${PAPERS.minute}`)
  await phone.press('考试模式')
  await question(phone).getByRole('radio').first().click()
  await context.setOffline(true)
  await handIn(phone)
  await expect(phone.front.getByRole('timer')).toBeHidden()
  await phone.front.getByRole('status').getByRole('button', { name: '返回' }).click({ timeout: 10_000 })
  await phone.expectPage(DETAIL)
  // The network stays off to the end, so the page has to settle this without the school.
  await expect(phone.front.getByRole('button', { name: '考试模式' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '继续做题' })).toBeHidden()
})

test('an exam that runs out of time ends in its report, with its paper beneath', async ({ page, phone }) => {
  // Installed before the app loads, so that its timers run on the fake clock from the start.
  await page.clock.install()
  await phone.signInAs('subjectMember')
  await phone.open(`${DETAIL}?type=0&id=${PAPERS.minute}`)
  await phone.press('考试模式')
  await expect(phone.front.getByRole('timer')).toContainText('00:')
  // 61 seconds go by at once; runFor fires every timer due on the way, so the countdown isn't
  // skipped over.
  await page.clock.runFor(61_000)
  await expect(page.getByText('考试时间到，已自动交卷')).toBeVisible()
  await phone.expectPage(REPORT)
  await expect(phone.front.getByText('不合格')).toBeVisible()
  await page.goBack()
  await phone.expectPage(DETAIL)
  await expect(phone.front.getByRole('button', { name: '考试模式' })).toBeVisible()
})

test('a paper is shared without anything of the learner', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(`${DETAIL}?type=0&id=${PAPERS.mock}&isOriginal=0&filterType=&isFromCourseInfo=0`)
  await phone.press('分享')
  await phone.press('微信好友')
  const link = await page.getByRole('link', { name: '在新窗口打开链接' }).getAttribute('href')
  // toEqual allows no further parameter: isOriginal, filterType and isFromCourseInfo from the
  // opened address must be gone, and so must any userId, while orgDeptId is added.
  expect(Object.fromEntries(new URL(link!).searchParams)).toEqual({ type: '0', id: String(PAPERS.mock), orgDeptId: '1184' })
})
