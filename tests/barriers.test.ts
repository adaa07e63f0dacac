/*
 * Plays the contest of barriers from the challenger's side: entering the map from a contest card,
 * sitting the exam, winning or failing, and paying for another try with a card. Many tests begin
 * with openMap, press 开始闯关 and then answer or hand in through the small helpers; startAgain and
 * expectWon check what an attempt that was left behind has become. Routes delay or replace the
 * school's answers, while tryElsewhere calls the school directly, so that the page in front falls
 * behind. A route has to stand before the tap that sends its call.
 */
import type { Locator, Route } from '@playwright/test'
import { findQuestion } from '../demo/question/question-bank'
import { call, dialog, handIn, question } from './attempts'
import { expect, test, type Phone } from './phone'

const COMPETITION = '/packages/exam/competition/competition'
const MAP = '/packages/exam/competition/competitionDetails/competitionDetails'
const RESULT = '/packages/exam/competition/result/result'
const ANSWERING = '/packages/exam/begin/examBegin'

/** The challenger's subjects in the running contest, by how far they have come in each. */
const CARDS = ['fresh', 'tried', 'spent', 'last'] as const

/**
 * The position in CARDS picks the button, so that list must keep the order in which the page shows
 * the subjects: 'spent' is index 2, the third 开始闯关. The major is stored before the page opens, and
 * query goes onto the contest's address, as '?taskId=31' does.
 */
async function openMap(phone: Phone, card: (typeof CARDS)[number], query = ''): Promise<void> {
  await phone.signInAs('challenger')
  await phone.store({ curMajorId: 1101 })
  await phone.open(COMPETITION + query)
  await phone.front.getByRole('button', { name: /开始闯关/ }).nth(CARDS.indexOf(card)).click()
  await phone.expectPage(MAP)
}

/**
 * The closing 关 keeps the numbers apart: 第1关 is not found within 第11关.
 */
const tile = (phone: Phone, order: number): Locator => phone.front.getByRole('listitem').filter({ hasText: `第${order}关` })

/** Answers all questions of the exam in front. */
async function answerRightly(phone: Phone): Promise<void> {
  // The running attempt is known only from the address, so the exam page must already be in front.
  const answerId = new URL(phone.page.url()).searchParams.get('answerId')
  const { items } = await call<{ items: { questionItems: { questionId: number }[] }[] }>(phone, 'get', 'paper/getAnswerCard', { answerId })
  // The groups are flattened in the order of the answer card, which has to be the order in which
  // 下一题 walks through the questions.
  const ids = items.flatMap(({ questionItems }) => questionItems.map(({ questionId }) => questionId))
  for (const [turn, id] of ids.entries()) {
    // Turn 0 is already on the screen, so the first press comes before the second question.
    if (turn) await phone.press('下一题')
    const options = question(phone).getByRole('radio').or(question(phone).getByRole('checkbox'))
    // A letter becomes a position: 'C' is index 2, the third option. A question with several right
    // letters gets one tap for each.
    for (const key of findQuestion(id)!.right!) await options.nth('ABCDEF'.indexOf(key)).click()
  }
}

async function clear(phone: Phone): Promise<void> {
  await answerRightly(phone)
  await handIn(phone)
  await phone.expectPage(RESULT)
}

/** From the contests on, where the exam has been left. */
async function startAgain(phone: Phone): Promise<void> {
  // Takes the first card, so it fits attempts that were begun with openMap(phone, 'fresh').
  // Nothing is expected after the last press, because the callers await different ends: a notice,
  // the won result or the questions.
  await phone.expectPage(COMPETITION)
  await phone.front.getByRole('button', { name: /开始闯关/ }).first().click()
  await phone.expectPage(MAP)
  await phone.press('开始闯关')
}

/**
 * The count of cards shows whether the win was paid for: the fresh subject starts with 3, the
 * default. The exact match keeps longer texts such as 闯关成功人数 from passing as a win.
 */
async function expectWon(phone: Phone, cards = 3): Promise<void> {
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('闯关成功', { exact: true })).toBeVisible()
  await expect(phone.front.getByText(`复活卡x${cards}`)).toBeVisible()
}

test('a contest that is yet to begin stays closed, and the running one leads up its barriers', async ({ phone }) => {
  await phone.signInAs('challenger')
  await phone.store({ curMajorId: 1101 })
  await phone.open('/views/exam/home/newHome')
  await phone.front.getByText('刷题闯关').click()
  await phone.expectPage(COMPETITION)
  const periods = phone.front.getByRole('navigation', { name: '活动时间' }).getByRole('button')
  // A locator is looked up anew at each use, so this one means the second card of whichever period
  // is chosen at that moment.
  const second = phone.front.getByRole('button', { name: /开始闯关/ }).nth(1)
  await periods.nth(2).click()
  await expect(phone.front.getByText('该时间没有大赛，敬请期待')).toBeVisible()
  await periods.nth(1).click()
  await second.click()
  await expect(dialog(phone)).toContainText('活动暂未开始!')
  await phone.answer('确定')
  await periods.first().click()
  await expect(phone.front.getByText('复活卡x2')).toBeVisible()
  await second.click()
  await phone.expectPage(MAP)
  await expect(tile(phone, 4).getByRole('button', { name: '开始闯关' })).toBeVisible()
  // A locked barrier does nothing when tapped, hence the same page is expected again before the
  // third tile is tried.
  await tile(phone, 5).getByRole('img', { name: '未解锁' }).click()
  await phone.expectPage(MAP)
  await tile(phone, 3).getByRole('button').click()
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('闯关成功', { exact: true })).toBeVisible()
})

test('who clears a barrier goes on to the next, and back leads to the contests', async ({ page, phone }) => {
  await openMap(phone, 'fresh')
  await phone.press('开始闯关')
  await phone.expectPage(ANSWERING)
  // Up to ten seconds may pass before the clock is read: 10:00 and 09:50 to 09:59 are accepted.
  await expect(phone.front.getByText(/^(10:00|09:5\d)$/)).toBeVisible()
  await clear(phone)
  await expect(phone.front.getByText('闯关成功', { exact: true })).toBeVisible()
  await phone.press('下一关')
  await phone.expectPage(ANSWERING)
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  await handIn(phone, '还有6题未做')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('第2关')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '重新闯关' })).toBeVisible()
  // One step back from the result reaches the contests, past both exams and the map.
  await page.goBack()
  await phone.expectPage(COMPETITION)
})

test('another try costs one card, and nothing when the start is refused', async ({ page, phone }) => {
  await openMap(phone, 'tried')
  await phone.press('开始闯关')
  const ask = '还有2个复活卡，是否消耗一个进行闯关？'
  const say = (answer: string): Promise<void> => dialog(phone).getByRole('button', { name: answer, exact: true }).click()
  await expect(dialog(phone)).toContainText(ask)
  await say('否')
  await phone.expectPage(MAP)
  // Only one start is refused. The route is set after 否, so it meets the start that 是 sends.
  await phone.once('**/paper/startAnswer', (route) => route.fulfill({ json: { code: 500, msg: '开始失败，请稍后再试' } }))
  await phone.press('开始闯关')
  await say('是')
  await expect(page.getByText('开始失败，请稍后再试')).toBeVisible()
  await phone.press('开始闯关')
  // The question still speaks of 2 cards, which shows that the refused start cost none. The
  // attempt that follows does cost one and leaves 复活卡x1.
  await expect(dialog(phone)).toContainText(ask)
  await say('是')
  await phone.expectPage(ANSWERING)
  await handIn(phone, '还有8题未做')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('复活卡x1')).toBeVisible()
  await phone.press('重新闯关')
  await expect(dialog(phone)).toContainText('还有1个复活卡')
})

test('a barrier that is won by its answers takes no card, however late the school hears of them', async ({ page, phone }) => {
  await openMap(phone, 'fresh')
  await phone.press('开始闯关')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  const calls = /\/paper\/(saveAnswers|paperSubmit)/
  // Saving and handing in both fail from here on, so the right answers exist on the phone alone
  // until the pattern is unrouted.
  await page.route(calls, (route) => route.fulfill({ status: 502 }))
  await answerRightly(phone)
  await handIn(phone)
  await expect(phone.front.getByText('答案已保存在手机上，联网后自动交卷')).toBeVisible({ timeout: 10_000 })
  await page.goBack()
  await startAgain(phone)
  // While those answers are outstanding a new start is held back on the map. Once the calls get
  // through, the same press ends on the won result with all 3 cards.
  await expect(page.getByText('上次闯关的答案还没有交上，请稍后再试')).toBeVisible({ timeout: 10_000 })
  await phone.expectPage(MAP)
  await page.unroute(calls)
  await phone.press('开始闯关')
  await expectWon(phone)
})

test('who has left a barrier with enough right answers has won it', async ({ page, phone }) => {
  await openMap(phone, 'fresh')
  await phone.press('开始闯关')
  await phone.expectPage(ANSWERING)
  await answerRightly(phone)
  // The first step back only opens the dialog, and 继续答题 must close it again without leaving the
  // exam. The second one really leaves, without anything having been handed in.
  await page.goBack()
  await expect(dialog(phone)).toContainText('离开即放弃本次闯关')
  await phone.answer('继续答题')
  await expect(dialog(phone)).toBeHidden()
  await page.goBack()
  await phone.answer('离开')
  await phone.answer('否')
  await startAgain(phone)
  await expectWon(phone)
})

test('who goes back before the questions have come has tried nothing yet', async ({ page, phone }) => {
  await openMap(phone, 'fresh')
  const held = new Promise<void>((resolve) => {
    // The request reaches the school but its answer is not passed on, so the page goes on waiting
    // for its questions. Awaiting held makes sure that the school has dealt with the call before
    // the step back.
    const hold = async (route: Route): Promise<void> => (await route.fetch(), resolve())
    void phone.once('**/paper/getAnswerCard?*', hold)
  })
  await phone.press('开始闯关')
  await phone.expectPage(ANSWERING)
  await held
  await page.goBack()
  await startAgain(phone)
  // Questions instead of a dialog about cards: the attempt without questions was not counted as
  // the free one.
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
})

/** On another phone: another try at the open barrier, with all answers right or none at all. */
async function tryElsewhere(phone: Phone, arcadeDetailsId: number, isRight = false): Promise<void> {
  const { barrierList } = await call<{ barrierList: { paperId: number; status: string }[] }>(phone, 'get', 'arcade/getBarrierList', { arcadeDetailsId })
  const { paperId } = barrierList.find(({ status }) => status === '2')!
  // A card is spent before each start, and the page in front hears nothing of it.
  await call(phone, 'get', 'arcade/useRevive', { arcadeDetailsId })
  const answerId = await call<string>(phone, 'post', 'paper/startAnswer', { paperId, paperType: 11, examType: 1 })
  const { questions } = await call<{ questions: { id: number }[] }>(phone, 'get', 'paper/getAnswerCard', { answerId })
  const answers = questions.map(({ id }) => ({ questionId: id, answer: isRight ? findQuestion(id)!.right : [], time: Date.now() }))
  // Handing in sends only the answerId, so the answers have to be saved first.
  await call(phone, 'post', 'paper/saveAnswers', { answerId, answers })
  await call(phone, 'post', 'paper/paperSubmit', { answerId })
}

test('no other try is sold at a barrier that was cleared elsewhere', async ({ phone }) => {
  await openMap(phone, 'fresh')
  await phone.press('开始闯关')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  await handIn(phone, '还有5题未做')
  await expect(phone.front.getByRole('button', { name: '重新闯关' })).toBeVisible()
  // The subject must be the one that is open in front. Of its 3 cards this try spends one and
  // wins, so expectWon awaits 2: pressing 重新闯关 afterwards must not take another.
  await tryElsewhere(phone, 10_011_011, true)
  await phone.press('重新闯关')
  await expectWon(phone, 2)
})

test('cards that were used up elsewhere are offered no more', async ({ phone }) => {
  await openMap(phone, 'tried')
  await expect(phone.front.getByText('复活卡x2')).toBeVisible()
  // One after the other, since each try has to find the barrier still open. Two lost tries bring
  // the cards from 2 to 0 while the map still shows 2.
  for (let turn = 0; turn < 2; turn++) await tryElsewhere(phone, 10_011_012)
  await phone.press('开始闯关')
  await expect(dialog(phone)).toContainText('今日已经没有复活卡了!')
  await expect(phone.front.getByText('复活卡x0')).toBeVisible()
})

test('without cards there is no other try today, but a points task counts', async ({ page, phone }) => {
  await openMap(phone, 'spent', '?taskId=31')
  // Waiting starts before the press, or the request could be gone by the time anybody listens. It
  // is sent although the try itself is then turned down.
  const task = page.waitForRequest('**/user/integralSave')
  await phone.press('开始闯关')
  expect((await task).postDataJSON()).toMatchObject({ id: '31' })
  await expect(dialog(phone)).toContainText('今日已经没有复活卡了!')
})

// The figures fail in two ways: a refusal whose own words are shown, and a success without data,
// for which the page has the general 加载失败.
for (const [answer, said] of [
  [{ code: 500, msg: '统计正在更新' }, '统计正在更新'],
  [{ code: 200, data: null }, '加载失败'],
] as const) test(`a failed attempt is never called a success, however late its figures come: ${said}`, async ({ page, phone }) => {
  await openMap(phone, 'fresh')
  await phone.press('开始闯关')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  // The promise below puts its resolver here at once, so calling tell() later lets the held answer
  // go.
  let tell = (): void => undefined
  const told = new Promise<void>((resolve) => (tell = resolve))
  await phone.once('**/arcade/getBarrierInfo?*', async (route) => {
    await told
    await route.fulfill({ json: answer })
  })
  await page.evaluate(() => {
    // Leaves a lasting mark on the html element as soon as words of success appear, so even a
    // flash between two checks is noticed at the end. 闯关成功人数 is excluded because it is a plain
    // figure.
    const seen = (): void => void (/闯关成功(?!人数)|下一关/.test(document.body.innerText) && (document.documentElement.dataset.cheered = 'yes'))
    new MutationObserver(seen).observe(document.body, { childList: true, subtree: true, characterData: true })
  })
  await handIn(phone, '还有5题未做')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('正确率')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: /下一关|重新闯关/ })).toBeHidden()
  tell()
  await expect(phone.front.getByText(said).first()).toBeVisible()
  await expect(phone.front.getByRole('button', { name: /下一关|重新闯关/ })).toBeHidden()
  // The route served a single call, so this one gets the school's real figures and the failure can
  // be named.
  await phone.press('重新加载')
  await expect(phone.front.getByText('闯关失败，继续加油')).toBeVisible()
  await expect(page.locator('html')).not.toHaveAttribute('data-cheered')
})

test('the last barrier ends the way, and its learner stands above the others', async ({ page, phone }) => {
  await openMap(phone, 'last')
  await phone.press('开始闯关')
  await phone.expectPage(ANSWERING)
  await clear(phone)
  await phone.press('下一关')
  await expect(dialog(phone)).toContainText('已经是最后关卡!')
  await phone.answer('确定')
  await page.goBack()

  await phone.front.getByRole('button', { name: '排行' }).last().click()
  const rows = phone.front.getByRole('row')
  // Index 0 is the heading row and index 1 the learner's own, which leaves 50 rows below it.
  await expect(rows).toHaveCount(52)
  await expect(rows.nth(1)).toContainText('我自己')
  await page.goBack()

  await phone.front.getByRole('button', { name: '通关记录' }).first().click()
  // Two groups, each a heading with its rows: 3 records of one subject and 6 of the other make 11
  // rows. Choosing 项目管理 leaves the first group, 4 rows.
  await expect(rows).toHaveCount(1 + 3 + 1 + 6)
  // The button carries the present choice in its name, so from must be what is chosen now.
  const choose = async (from: string, to: string): Promise<void> => {
    await phone.front.getByRole('button', { name: `科目：${from}` }).click()
    await phone.front.getByRole('button', { name: to, exact: true }).click()
  }
  await expect(rows.filter({ hasText: '第1关' }).filter({ hasText: '建设工程项目管理' })).toHaveCount(1)
  await choose('全部', '项目管理')
  await expect(rows).toHaveCount(1 + 3)
  // Read after a subject was chosen, to show that going back to 全部 leaves the stored subject as it
  // is.
  const subject = await phone.stored('curSubjectId')
  await choose('项目管理', '全部')
  await expect(rows).toHaveCount(1 + 3 + 1 + 6)
  expect(await phone.stored('curSubjectId')).toEqual(subject)
})

test('who has no exam yet chooses one to see its prizes', async ({ phone }) => {
  await phone.open(`${COMPETITION}?orgDeptId=300`)
  await phone.press('活动规则')
  await expect(phone.front.getByText(/每一关的第一次挑战免费/)).toBeVisible()
  await expect(phone.front.getByText('暂无奖品')).toBeHidden()
  await phone.press('选择意向考试')
  await phone.expectPage('/packages/course/views/majors/newMajors')
})

test('nothing shows behind the title of the bar that comes with the scrolling', async ({ page, phone }) => {
  await page.setViewportSize({ width: 375, height: 600 })
  await phone.store({ curMajorId: 1101 })
  await phone.open(COMPETITION)
  // All cards must be there before the heading is measured, since late content could still move
  // it.
  await expect(phone.front.getByRole('button', { name: /开始闯关/ })).toHaveCount(4)
  const heading = phone.front.getByRole('heading', { name: '闯关大赛', level: 2 })
  const top = (await heading.boundingBox())!.y
  await phone.front.locator('.page-scroller').evaluate((scroller) => scroller.scrollTo(0, 45))
  await expect.poll(async () => (await heading.boundingBox())!.y).toBe(top - 45)
  const bar = (): Promise<Buffer> => page.screenshot({ clip: { x: 0, y: 0, width: 375, height: 34 } })
  const shown = await bar()
  // Hiding by visibility keeps the layout, so the heading's own pixels are all that can change.
  // Equal pictures mean that none of them showed through the bar.
  await heading.evaluate((element) => (element.style.visibility = 'hidden'))
  expect(shown.equals(await bar())).toBe(true)
})

test('a guest reads the rules, and signs in for the ranking', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1101 })
  await phone.open(COMPETITION)
  await phone.press('活动规则')
  await expect(phone.front.getByText('四色荧光笔')).toBeVisible()
  await expect(phone.front.getByText(/每一关的第一次挑战免费/)).toBeVisible()
  await page.goBack()
  await phone.front.getByRole('button', { name: '排行' }).first().click()
  await phone.expectPage('/packages/shop/pages/users/login/index')
})
