/*
 * Walks through a learner's practice records in the browser: going on with a chapter, opening a
 * report, handing in offline and clearing wrong questions. Each test gets a person through the
 * `phone` fixture, by signing in first or by logging in where a guest is stopped, and then follows
 * a record to the question, report or list behind it. The question card, with text such as "3/10",
 * is the usual gauge of where the learner stands. Two tests also ask the server through `call`,
 * for what the page alone can't prove or tell.
 */
import { answerNext, call, card, dialog, handIn, node, question } from './attempts'
import { expect, test, type Phone } from './phone'

const RECORDS = '/packages/exam/record/record'
const REPORT = '/packages/exam/report/report'

/** Their chapter practice stands at the third of ten questions. */
async function goOnInChapter(phone: Phone): Promise<void> {
  // Several chapters may be open to go on with, and a click on more than one match would throw,
  // hence `first()`.
  await phone.front.getByRole('button', { name: /章节练习.*继续/ }).first().click()
}

test('chapter practice goes on from the records as far as the membership reaches', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(RECORDS)
  await goOnInChapter(phone)
  await expect(card(phone)).toContainText('3/10')
  // The third question is as far as this membership goes: the swipe brings the upgrade dialog
  // instead of 4/10, and going back from the offer must still find 3/10.
  await phone.swipeLeft()
  await dialog(phone).getByRole('button', { name: '立即升级' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await page.goBack()
  await expect(card(phone)).toContainText('3/10')

  // Nor does the report open what is still to be answered.
  await handIn(phone, '还有7题未做')
  await phone.front.getByRole('button', { name: '第8题，未做' }).click()
  await expect(page.getByText('快去升级题库会员吧')).toBeVisible()
  // Question 8 was asked for, but the learner lands on the first one. The next test makes the same
  // tap with the whole membership and gets 8/10.
  await expect(card(phone)).toContainText('1/10')
})

test('with the whole membership chapter practice goes on, and its record with it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(RECORDS)
  await goOnInChapter(phone)
  await phone.press('下一题')
  await expect(card(phone)).toContainText('4/')
  // The record counts what has been answered, so the fourth question needs an answer before going
  // back; only looking at it wouldn't prove 已做4/.
  await question(phone).getByRole('radio').first().click()
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: /章节练习.*继续/ }).first()).toContainText('已做4/')
  await goOnInChapter(phone)
  await handIn(phone)
  await phone.front.getByRole('button', { name: '第8题，未做' }).click()
  await expect(card(phone)).toContainText('8/10')
})

test('a self-study learner finds again what they have practised and marked', async ({ phone }) => {
  await phone.open(RECORDS)
  await phone.logIn((await phone.personLike('selfStudy')).account)
  await phone.expectPage(RECORDS)
  await phone.open('/packages/exam/chapter/chapter')
  await node(phone, '第一章 文字与词汇').click()
  await phone.front.getByRole('button', { name: '做题' }).first().click()
  await answerNext(phone, 1)
  await question(phone).getByRole('button', { name: '收藏' }).click()
  await phone.open(RECORDS)
  // The exact count holds because this person starts without records: one question answered makes
  // one row, as one marked question makes one entry in the collection below.
  await expect(phone.front.locator('.practice-row')).toHaveCount(1)
  await phone.open('/packages/exam/collect/collect')
  await expect(phone.front.locator('.listed-question')).toHaveCount(1)
})

test('records by kind and by subject; a guest signs in first', async ({ phone }) => {
  const { account } = await phone.personLike('subjectMember')
  await phone.open(RECORDS)
  await phone.logIn(account)
  await phone.expectPage(RECORDS)
  // A locator is looked up afresh at each use, so the same `rows` serves before and after the
  // filter, and `toHaveCount(2)` waits until the filtered list has come.
  const rows = phone.front.locator('.practice-row')
  await expect(rows.first()).toBeVisible()
  await phone.front.getByRole('button', { name: '做题记录' }).click()
  await dialog(phone).getByRole('radio', { name: '模拟考试' }).click()
  await dialog(phone).getByRole('button', { name: '确定' }).click()
  await expect(rows).toHaveCount(2)
  await rows.filter({ hasText: '查看报告' }).click()
  await phone.expectPage(REPORT)
  await phone.page.goBack()
  await phone.front.getByRole('button', { name: '科目：全部' }).click()
  await phone.press('经济法基础')
  await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
  // A package names its subject by the id alone.
  await phone.open('/packages/exam/reportList/reportList?curSubjectId=14011&componentSpecialtyId=1401')
  await expect(phone.front.getByRole('button', { name: '科目：会计实务' })).toBeVisible()
})

test('a paper handed in without a network is among the records once there is one', async ({ context, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(RECORDS)
  await phone.front.getByRole('button', { name: /模拟卷（一）.*继续/ }).click()
  // The paper has to be loaded before the network goes, or there would be nothing to hand in.
  await question(phone).first().waitFor()
  await context.setOffline(true)
  await card(phone).click()
  await dialog(phone).getByRole('button', { name: '交卷' }).click()
  await phone.answer('确定')
  await phone.front.getByRole('status').getByRole('button', { name: '返回' }).click({ timeout: 10_000 })
  await phone.expectPage(RECORDS)
  // Handed in offline, the paper waits in the records. Nothing is pressed after the network
  // returns, so the change to 查看报告 shows that it was sent by itself.
  await expect(phone.front.getByRole('button', { name: /模拟卷（一）.*等待交卷/ })).toBeVisible()
  await context.setOffline(false)
  await expect(phone.front.getByRole('button', { name: /模拟卷（一）.*查看报告/ })).toBeVisible({ timeout: 10_000 })
  // The row could have changed on the phone alone; the server's own newest record has to say that
  // the exam is ended.
  const [newest] = await call<{ isEnd: number }[]>(phone, 'get', 'user/getExamHis', { pageNum: 1, pageSize: 1 })
  expect(newest!.isEnd).toBe(1)
})

interface ErrorCard {
  questions: { id: number; questionType: number; rightAnswer: string[] }[]
}

test('a wrong question that is answered right leaves the open errors for the cleared ones', async ({ phone }) => {
  await phone.signInAs('subjectMember')
  await phone.store({ curMajorId: 1401 })
  const list = (type: string, questionId = ''): string => `/packages/exam/begin/examBegin?${new URLSearchParams({ examType: type, subjectId: '14011', questionId })}`
  // Counting opens the list anew, so it leaves whatever page was there. The total is read from the
  // card: "1/12" gives 12.
  const countOf = async (type: string): Promise<number> => {
    await phone.open(list(type))
    return Number(/\/(\d+)/.exec(await card(phone).innerText())![1])
  }
  // The two counts share one page and must run one after the other; `Promise.all` would have them
  // navigate against each other.
  const [open, cleared] = [await countOf('error'), await countOf('myAllError')]
  const { questions } = await call<ErrorCard>(phone, 'get', 'user/getMyQuestionCard', { type: 'error', subjectId: 14011, lookAnalysis: true })
  const { id, rightAnswer } = questions.find(({ questionType }) => questionType === 1)!
  await phone.open(list('error', String(id)))
  // The letter becomes a position among the options: "C" has index 2 in "ABCD", which is the third
  // radio.
  await question(phone).getByRole('radio').nth('ABCD'.indexOf(rightAnswer[0]!)).click()
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
  // Each try of the poll reloads the list, until the answer has been counted. With 5 open and 2
  // cleared before, it ends at 4 and 3.
  await expect.poll(() => countOf('error')).toBe(open - 1)
  await expect.poll(() => countOf('myAllError')).toBe(cleared + 1)
})
