/*
 * Plays through attempts at exam papers, in practice and in exam mode, and compares what the phone
 * shows with what the school has stored. Tests open a paper, answer through the page, and then ask
 * the school's interface for the answer card or report of the same answerId. Since answers travel
 * in the background, those questions are polled rather than asked once. Network, clock, storage
 * and answers of the school are changed along the way, mostly after the first question has loaded,
 * so that the attempt itself exists.
 */
import { PASSWORD } from '../demo/data/members'
import { call, card, dialog, handIn, openPaper, PAPERS, question } from './attempts'
import { expect, Phone, test } from './phone'

const REPORT = '/packages/exam/report/report'

/**
 * Holds just the fields that are read here. A result of 0 stands for a question without an answer.
 */
interface Card {
  answerTime: number
  items: { name: string; questionItems: { questionId: number; result: number }[] }[]
}

/** How many questions the school has an answer to. */
async function answered(phone: Phone, answerId: string): Promise<number> {
  const { items } = await call<Card>(phone, 'get', 'paper/getAnswerCard', { answerId })
  // Counts over all groups of the card: results 1, 0 and 2 make two answered questions.
  return items.flatMap(({ questionItems }) => questionItems).filter(({ result }) => result).length
}

test('in practice an answer shows at once what was right, and holds', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'test')
  const options = question(phone).getByRole('radio')
  await options.first().click()
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
  await expect(question(phone).getByText('解析', { exact: true })).toBeVisible()
  // Forced, because Playwright would otherwise wait for an option that no longer takes clicks. The
  // click must change nothing.
  await options.last().click({ force: true })
  await expect(options.last()).toHaveAttribute('aria-checked', 'false')

  await phone.swipeLeft()
  await expect(card(phone)).toContainText('2/27')
  const star = question(phone).getByRole('button', { name: '收藏' })
  // The mark may be there from earlier, so the test expects the opposite of what it finds rather
  // than a fixed state.
  const wasMarked = (await star.getAttribute('aria-pressed')) === 'true'
  await star.click()
  await expect(star).toHaveAttribute('aria-pressed', String(!wasMarked))
  await card(phone).click()
  await dialog(phone).getByRole('button', { name: /^第11题/ }).click()
  await expect(question(phone).getByText('多选题')).toBeVisible()

  // What has been chosen counts when the question is left.
  await question(phone).getByRole('checkbox').first().click()
  // The ticked box hasn't been settled by leaving the question, but it has to survive a reload all
  // the same.
  await page.reload()
  await expect(question(phone).getByRole('checkbox').first()).toBeChecked()
  await phone.press('下一题')
  await phone.press('上一题')
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  // Questions 1 and 11 were answered; question 2 was only marked. That leaves 25 of 27 for the
  // hand-in below.
  await expect.poll(() => answered(phone, answerId)).toBe(2)

  await handIn(phone, '还有25题未做')
  await phone.expectPage(REPORT)
})

test('a text that was written in practice is handed in, after the question whether it is to be compared first', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'test')
  await question(phone).getByRole('radio').first().click()
  const goTo = async (place: number): Promise<void> => {
    await card(phone).click()
    // The sign after the number keeps the places apart: the pattern for 1 doesn't match 11 or 12.
    await dialog(phone).getByRole('button', { name: new RegExp(`^第${place}题`) }).click()
  }
  await goTo(22)
  await question(phone).getByLabel('您的答案').fill('看经济实质，不看名称')
  await goTo(1)
  // Just the choice in question 1 counts. The text in question 22 isn't an answer for the school
  // until it has been compared or handed in.
  await expect.poll(() => answered(phone, answerId)).toBe(1)
  await page.reload()

  await card(phone).click()
  await dialog(phone).getByRole('button', { name: '交卷' }).click()
  // 27 questions less the answered one and the written one make 25: the text is named on its own
  // and not counted as open.
  await expect(dialog(phone)).toContainText('还有25题未做；第22题写了答案，还没有对照自评')
  await phone.answer('去自评')
  await expect(question(phone).getByLabel('您的答案')).toHaveValue('看经济实质，不看名称')
  await goTo(1)
  // This time the learner hands in without comparing, so the report has to carry the text, judged
  // by keywords.
  await handIn(phone, '第22题')
  await phone.expectPage(REPORT)
  await phone.front.getByRole('button', { name: /^第22题，(部分答对|错误)/ }).click()
  await expect(question(phone).getByLabel('您的答案')).toHaveValue('看经济实质，不看名称')
  await expect(question(phone)).toContainText('本题由系统按关键词判分')
})

test('while an exam asks the same, practice takes answers of any type and judges none', async ({ phone }) => {
  const [EXAM, PRACTICE] = [1101124, 1101120]
  await phone.signInAs('owner')
  await phone.open()
  // The exam is begun first and stays open during the whole test; that is what makes practice keep
  // its verdicts to itself.
  const exam = await call(phone, 'post', 'paper/startAnswer', { paperId: EXAM, timingId: 50_000_000 + EXAM, paperType: 9 })
  const { items } = await call<Card>(phone, 'get', 'paper/getAnswerCard', { answerId: exam })
  const answerId = await call<string>(phone, 'post', 'paper/startAnswer', { paperId: PRACTICE, paperType: 15, examType: 0 })
  const told = question(phone).getByText('已作答，考试结束后可查看答案和解析')
  for (const type of ['单选题', '填空题', '简答题']) {
    // The question is taken from the exam's card but opened in the practice attempt, so it is
    // certain that the exam asks it.
    const { questionId } = items.find(({ name }) => name === type)!.questionItems[0]!
    await phone.open(`/packages/exam/begin/examBegin?${new URLSearchParams({ examType: 'test', paperKnowId: String(PRACTICE), answerId, paperType: '15', questionId: String(questionId) })}`)
    // A single choice counts with the click, while a typed answer has to be confirmed.
    if (type === '单选题') await question(phone).getByRole('radio').first().click()
    else {
      await question(phone).getByRole('textbox').fill('财务内部收益率')
      await question(phone).getByRole('button', { name: '确定' }).click()
    }
    await expect(told).toBeVisible()
    // Checked after the notice has appeared, since on a page still loading the absence of a
    // verdict would prove nothing.
    await expect(question(phone).getByText(/答对|答错|参考答案/)).toHaveCount(0)
  }
})

test('answers given in a tunnel wait on the phone, and are with the school at the next start', async ({ context, page, phone }) => {
  // Installed before the app opens, so that its timers run on a clock that the test can move
  // forward.
  await page.clock.install()
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'test')
  // The paper must have loaded before the network goes; the test is about answers, not about
  // opening a paper offline.
  await question(phone).getByRole('radio').first().waitFor()
  await context.setOffline(true)
  for (let given = 0; given < 3; given++) {
    await question(phone).getByRole('radio').first().click()
    await expect(question(phone).getByText('正确答案').first()).toBeVisible()
    await phone.press('下一题')
  }
  // Gives attempts at sending the time to fail. The learner must still see the question and not an
  // error.
  await page.clock.runFor(5000)
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  // Closed while still offline, so this page can't deliver anything itself. The next one belongs
  // to the same context and finds the stored answers there.
  await page.close()
  await context.setOffline(false)

  const next = new Phone(await context.newPage())
  await next.open()
  await expect.poll(() => answered(next, answerId), { timeout: 10_000 }).toBe(3)
})

test('where the phone has no room for them the learner hears of it at once, and they reach the school all the same', async ({ context, page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'test')
  await question(phone).getByRole('radio').first().waitFor()
  // Filled only after the paper has opened, so that the lack of room concerns the answer.
  await phone.fillStore()
  await context.setOffline(true)
  await question(phone).getByRole('radio').first().click()
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
  await expect(page.getByText('手机存储空间不足')).toBeVisible()
  // The page stays open here, unlike in the tunnel: with no room in the store, it has to deliver
  // the answer itself.
  await context.setOffline(false)
  await expect.poll(() => answered(phone, answerId), { timeout: 10_000 }).toBe(1)
})

test('an exam tells nothing, keeps the back key, and goes on with its answers and its time', async ({ page, phone }) => {
  await page.clock.install()
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'exam')
  const options = question(phone).getByRole('radio')
  await options.first().click()
  // In practice the first choice is final; in an exam it may be changed, and the second one has to
  // hold.
  await options.nth(1).click()
  await expect(options.nth(1)).toBeChecked()
  await expect(question(phone).getByText('正确答案')).toHaveCount(0)

  await page.goBack()
  await expect(page.getByText('当前考试中，是否交卷？')).toBeVisible()
  // While the question is open, the back key closes it instead of leaving the exam. The next press
  // asks again, and the closing button has the same effect.
  await page.goBack()
  await expect(page.getByText('当前考试中，是否交卷？')).toBeHidden()
  await page.goBack()
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page.getByText('当前考试中，是否交卷？')).toBeHidden()
  await expect(options.nth(1)).toBeChecked()

  // Lets 2.5 seconds pass, of which the school must know at least 2 in the end. The clock also
  // runs by itself, so no exact value is expected.
  await page.clock.runFor(2500)
  await page.goBack()
  // Declining the hand-in leaves the exam but keeps the attempt open, with its one answer and the
  // time used.
  await phone.answer('否')
  await phone.expectPage('/views/homes/home/home')
  await expect.poll(() => answered(phone, answerId)).toBe(1)
  await expect.poll(async () => (await call<Card>(phone, 'get', 'paper/getAnswerCard', { answerId })).answerTime).toBeGreaterThanOrEqual(2)
})

test('when the time is over the exam is handed in', async ({ page, phone }) => {
  await page.clock.install()
  await phone.signInAs('subjectMember')
  await phone.open()
  await openPaper(phone, 'minute', 'exam')
  // Fits any time from 00:59 down to 00:50, so a slow start doesn't matter.
  await expect(phone.front.getByRole('timer')).toContainText('00:5')
  // One second more than the minute, so that the end is passed for certain. Nobody presses
  // anything.
  await page.clock.runFor(61_000)
  await phone.expectPage(REPORT)
})

test('a hand-in without a network waits on the phone', async ({ context, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'minute', 'test')
  await question(phone).getByRole('radio').first().click()
  await context.setOffline(true)
  await handIn(phone)
  // Has more time than usual, because the hand-in may be tried for a while before the phone gives
  // up and says this.
  await expect(phone.front.getByText('答案已保存在手机上，联网后自动交卷')).toBeVisible({ timeout: 8000 })
  await phone.front.getByRole('status').getByRole('button', { name: '返回' }).click()
  await phone.expectPage('/views/homes/home/home')
  await context.setOffline(false)
  // There may be no report before the hand-in has arrived, hence the optional access. No further
  // press follows: going online has to be enough.
  await expect.poll(async () => (await call<{ answerNum?: number }>(phone, 'get', `paper/getReport/${answerId}`))?.answerNum, { timeout: 10_000 }).toBe(1)
})

test('two phones answer one attempt: the report counts both, and the later one is told', async ({ browser, phone }) => {
  const { account } = await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'test')
  await question(phone).getByRole('radio').first().click()
  // A new context shares neither storage nor login with the first, so it acts as a second phone
  // and has to sign in with the same account.
  const other = new Phone(await (await browser.newContext({ hasTouch: true, viewport: { width: 375, height: 812 } })).newPage())
  await other.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await other.page.goto(phone.page.url())
  // The first phone's answer shows here, so the attempt has loaded with it before the second phone
  // goes on to question 2.
  await question(other).getByText('正确答案').first().waitFor()
  await other.press('下一题')
  await question(other).getByRole('radio').first().click()
  await expect.poll(() => answered(phone, answerId)).toBe(2)

  await handIn(phone)
  await phone.expectPage(REPORT)
  expect((await call<{ answerNum: number }>(phone, 'get', `paper/getReport/${answerId}`)).answerNum).toBe(2)

  // The attempt has been handed in on the first phone. This third answer comes too late, and the
  // learner has to hear that it isn't counted and get to the report.
  await other.press('下一题')
  await question(other).getByRole('radio').first().click()
  await expect(other.page.getByText('本次答题已结束')).toBeVisible()
  await expect(dialog(other)).toContainText('有1题的答案送达太晚')
  await other.expectPage(REPORT)
})

test('two windows of one exam know how many questions are open, and what was answered', async ({ context, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await openPaper(phone, 'mock', 'exam')
  await question(phone).getByRole('radio').first().click()
  // A page of the same context shares login and storage, so this is a second window on one phone
  // and not a second phone.
  const other = new Phone(await context.newPage())
  await other.page.goto(phone.page.url())
  await other.press('下一题')
  await question(other).getByRole('radio').nth(1).click()
  await expect.poll(() => answered(phone, answerId)).toBe(2)

  await card(phone).click()
  await dialog(phone).getByRole('button', { name: '交卷' }).click()
  // This window has answered one question itself; 25 open ones of 27 means that it counts the
  // other window's answer, too.
  await expect(dialog(phone)).toContainText('还有25题未做')
  await phone.answer('取消')
  await phone.press('下一题')
  await expect(question(phone).getByRole('radio').nth(1)).toBeChecked()
})

test('the school may send digits as texts, and null for what is empty', async ({ page, phone }) => {
  // JSON.stringify calls this for every value within the answer: 5 becomes "5", an empty list
  // becomes null, and anything else stays. So {"a":5,"b":[]} arrives as {"a":"5","b":null}.
  const loosely = (_: string, value: unknown): unknown => (typeof value === 'number' ? String(value) : Array.isArray(value) && !value.length ? null : value)
  await page.route('**/api-pro/exam/**', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: JSON.stringify(await response.json(), loosely) })
  })
  await phone.signInAs('subjectMember')
  await phone.open(`/packages/exam/examInfo/examInfo?type=0&id=${PAPERS.minute}`)
  await phone.press('考试模式')
  await question(phone).getByRole('radio').first().click()
  // One answer and 4 open questions: the count has to come out right although the numbers arrived
  // as texts.
  await handIn(phone, '还有4题未做')
  await phone.expectPage(REPORT)
  await expect(phone.front.getByText('不合格')).toBeVisible()
  await phone.front.getByRole('button', { name: /^第1题/ }).click()
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
})

test('what doesn’t come is neither an empty paper nor a missing membership, but no membership is one', async ({ page, phone }) => {
  // Answers with success whatever the data are. JSON leaves out a field that is undefined, so such
  // an answer has no data at all, whereas null is sent as null.
  const answer = (path: string, data: unknown) => page.route(`**/api-pro/exam/${path}*`, (route) => route.fulfill({ json: { code: 200, data } }))
  await phone.signInAs('subjectMember')
  await phone.open()
  // A card without its groups has to count as failed loading, not as a paper that has no
  // questions.
  await answer('paper/getAnswerCard', { answerId: 1 })
  await openPaper(phone, 'mock', 'test')
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  await page.unrouteAll()
  // Now the card comes but the questions don't, so the failure shows in the question while the
  // card can still be used to move about.
  await answer('paper/getQuestions', undefined)
  await phone.press('重新加载')
  await card(phone).click()
  await dialog(phone).getByRole('button', { name: /^第20题/ }).click()
  await expect(question(phone).getByText('加载失败')).toBeVisible()
  await expect(dialog(phone)).toBeHidden()

  // Null is a real answer here: the member has no membership, and the app should offer one instead
  // of reporting an error.
  await answer('vip/index', null)
  await phone.open('/packages/exam/order/order?curSubjectId=14012')
  await phone.press('开始练习')
  await expect(dialog(phone)).toContainText('您还没有开通题库会员')
})

test('a paper without questions runs no clock, and is left without being handed in', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(`/packages/exam/examInfo/examInfo?type=0&id=${PAPERS.empty}`)
  await phone.press('考试模式')
  await expect(phone.front.getByText('暂无试题，请联系客服')).toBeVisible()
  await expect(phone.front.getByRole('timer')).toBeHidden()
  // Going back leaves at once, without the question about handing in that an exam with questions
  // asks.
  await page.goBack()
  await phone.expectPage('/packages/exam/examInfo/examInfo')
})

test('in a paper of 2,000 questions the card leads anywhere, also after a reload', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  await openPaper(phone, 'large', 'test')
  await card(phone).click()
  // So many groups are folded, but for the current question's.
  await dialog(phone).getByRole('button', { name: '填空题' }).click()
  // By key: a finger so quick would count as an impatient one.
  await dialog(phone).getByRole('button', { name: /^第1800题/ }).press('Enter')
  await expect(card(phone)).toContainText('1800/2000')
  await question(phone).getByRole('textbox').fill('39')
  // A typed answer is judged only when confirmed, also this far into the paper.
  await question(phone).getByRole('button', { name: '确定' }).click()
  await expect(question(phone).getByText('正确答案')).toBeVisible()
  await phone.swipeLeft()
  await expect(question(phone).getByRole('textbox')).toBeVisible()
  await page.reload()
  await expect(card(phone)).toContainText('1800/2000')
})

test('where no group is folded the card opens at the current question, too', async ({ page, phone }) => {
  await page.route(/getAnswerCard/, async (route) => {
    const response = await route.fetch()
    const json: { data: Card } = await response.json()
    // Cuts every group to at most 140 questions and, below, the card to three groups. That makes
    // 278 questions, few enough for the groups to stay unfolded.
    for (const { questionItems } of json.data.items) questionItems.splice(140)
    json.data.items.splice(3)
    await route.fulfill({ response, json })
  })
  await phone.signInAs('subjectMember')
  await phone.open()
  await openPaper(phone, 'large', 'test')
  await card(phone).click()
  // By key: a finger so quick would count as an impatient one.
  await dialog(phone).getByRole('button', { name: /^第155题/ }).press('Enter')
  await expect(card(phone)).toContainText('155/278')
  // Opened a second time, with question 155 as the current one. As no group has more than 140
  // questions, it lies beyond the first group.
  await card(phone).click()
  // The last question's button shows that the whole list is there, so the next check is about the
  // position: the current question has to be completely in view without scrolling by the learner.
  await expect(dialog(phone).getByRole('button', { name: /^第278题/ })).toBeAttached()
  await expect(dialog(phone).getByRole('button', { name: /^第155题/ })).toBeInViewport({ ratio: 1 })
})
