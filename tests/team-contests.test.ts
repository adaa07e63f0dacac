/*
 * Plays contests that are taken in teams of two, from the list of contests over the team page to
 * the paper, the exam, its report and the ranking. Helpers find a subject's card and buttons, pass
 * invitations between phones, and read `answerId` or `logId` from the address, so those two work
 * just on the exam and the report. Friends are phones with a browser context of their own. Many
 * tests break one request on purpose and mend it later, to see that nothing is lost or done twice.
 */
import type { Browser, Locator } from '@playwright/test'
import { findQuestion } from '../demo/question/question-bank'
import { call, dialog, handIn, question } from './attempts'
import { expect, Phone, test } from './phone'
import { minutesText } from '../src/utils/duration'

const MATCH = '/packages/exam/match/match'
const TEAM = '/packages/exam/match/shareGroup/shareGroup'
const PAPER = '/packages/exam/match/paperDetails/paperDetails'
const ANSWERING = '/packages/exam/begin/examBegin'
const REPORT = '/packages/exam/report/report'

/** The teammate's subjects in the running contest, by how far they have come in each. */
const [FREE, WAITING, COMPLETE] = ['建设工程经济', '建设工程项目管理', '建设工程法规及相关知识'] as const

const card = (phone: Phone, subject: string): Locator => phone.front.locator('.contest-card').filter({ hasText: subject })
/**
 * The accessible name holds subject and action, such as 建设工程经济，去组队, so one button can be told from
 * those of other cards.
 */
const action = (phone: Phone, subject: string, name: string): Locator => phone.front.getByRole('button', { name: `${subject}，${name}` })
const button = (phone: Phone, name: string): Locator => phone.front.getByRole('button', { name, exact: true })
/**
 * Counts from 0. The tests below use 1 for a contest that is over and 3 for one to come.
 */
const period = (phone: Phone, place: number): Locator => phone.front.getByRole('navigation', { name: '活动时间' }).getByRole('button').nth(place)

async function openMatch(phone: Phone, who: 'teammate' | 'punctual' | 'challenger' = 'teammate'): Promise<void> {
  await phone.signInAs(who)
  // Stored before the page opens, so that it finds the subject area on its first load.
  await phone.store({ curMajorId: 1101 })
  await phone.open(MATCH)
}

/**
 * A new context shares neither storage nor cookies with the first phone, so each can be signed in
 * as somebody else.
 */
const newPhone = async (browser: Browser): Promise<Phone> => new Phone(await (await browser.newContext()).newPage())

/** Sends the invitation of the team in front, and answers its link. */
async function invite(phone: Phone): Promise<string> {
  await phone.press('立即分享组队')
  const link = await phone.page.getByRole('link', { name: '在新窗口打开链接' }).getAttribute('href')
  await phone.page.getByRole('button', { name: '发送' }).click()
  return link!
}

async function openLink(phone: Phone, link: string): Promise<void> {
  // Both flags must be in place before the link loads, because the page it leads to is the first
  // one this phone sees.
  await phone.store({ startFlag: true, protrolFlag: true })
  await phone.page.goto(link)
}

/** From the contests on, with a team that is complete. */
async function openPaper(phone: Phone): Promise<void> {
  await action(phone, COMPLETE, '开始挑战').click()
  await phone.press('开始比赛')
  await phone.expectPage(PAPER)
}

/** Of the exam in front. */
const answerId = (phone: Phone): string => new URL(phone.page.url()).searchParams.get('answerId')!

/** The first question, which takes one option. */
async function answerRightly(phone: Phone): Promise<void> {
  const options = question(phone).getByRole('radio')
  await expect(options.first()).toBeVisible()
  // The question numbers come from the school's answer card for this attempt, since the page shows
  // options but not the number. The exam must therefore be the page in front.
  const { questions } = await call<{ questions: { id: number }[] }>(phone, 'get', 'paper/getAnswerCard', { answerId: answerId(phone) })
  // The letter gives the place of the option: C is at 2 in ABCD, and `nth(2)` is the third radio
  // button. Just the first letter is used, which is enough for a question with a single answer.
  await options.nth('ABCD'.indexOf(findQuestion(questions[0]!.id)!.right![0]!)).click()
}

/** The one in front, as the school has it. */
const report = (phone: Phone) =>
  call<{ answerScore: number; answerTime: number; answerNum: number }>(phone, 'get', `paper/getReport/${new URL(phone.page.url()).searchParams.get('logId')}`)

test('who enters a contest invites a friend, and begins with them', async ({ phone }) => {
  const { account } = await phone.signInAs('teammate')
  await phone.store({ curMajorId: 1101 })
  await phone.open('/views/exam/home/newHome')
  await phone.front.getByText('模考大赛').click()
  await action(phone, FREE, '去组队').click()
  const mates = phone.front.getByRole('listitem')
  await expect(mates.first()).toHaveText('队长季云')
  expect(new URL(await invite(phone)).searchParams.get('orgDeptId')).toBe('1184')

  // At the desk somebody joins the team in the friend's place. Filtering by account and subject
  // picks this team's entry and leaves others alone.
  await phone.atDesk((desk) =>
    desk.getByRole('listitem').filter({ hasText: account }).filter({ hasText: FREE }).getByRole('button', { name: '同学加入' }).click(),
  )
  // The team was completed elsewhere, so the phone learns of it on coming back to the app, without
  // a reload.
  await phone.returnToApp()
  await expect(button(phone, '开始比赛')).toBeVisible()
  await expect(mates).toHaveCount(2)
  await expect(mates.last()).not.toHaveText('')
})

test('an attempt leads to its report, and into the ranking', async ({ page, phone }) => {
  await openMatch(phone)
  await expect(card(phone, COMPLETE)).toContainText('组队成功')
  // Reads 12 out of 参与人数：12. It throws if the card does not show the number.
  const people = async (): Promise<number> => Number(/参与人数：(\d+)/.exec((await card(phone, COMPLETE).textContent())!)![1])
  const before = await people()
  await openPaper(phone)
  await phone.press('开始做题')
  await answerRightly(phone)
  await handIn(phone, '题未做')
  await phone.expectPage(REPORT)
  // Must be read while the report is in front, because `logId` is taken from its address.
  const { answerScore, answerTime } = await report(phone)
  expect(answerScore).toBeGreaterThan(0)
  await expect(phone.front.getByText(/得分/)).toContainText(`${answerScore}/`)

  await page.goBack()
  // Going back from the report must not lead into the finished exam, but to a page that offers to
  // view it. Two more steps reach the contests.
  await expect(button(phone, '查看考试')).toBeVisible()
  await page.goBack()
  await page.goBack()
  await expect(action(phone, COMPLETE, '查看考试')).toBeVisible()
  // Other journeys take part in it, too.
  await expect.poll(people).toBeGreaterThan(before)
  // The own place in the ranking has a request of its own. When that fails the row says so, and it
  // must recover on the return to the app once the route is lifted.
  await page.route('**/mockMyGroupUserTop?*', (route) => route.fulfill({ status: 502 }))
  await card(phone, COMPLETE).getByRole('button', { name: '排行榜' }).click()
  const own = phone.front.getByRole('row', { name: /我自己/ })
  await expect(own).toContainText('加载失败')
  await page.unroute('**/mockMyGroupUserTop?*')
  await phone.returnToApp()
  await expect(own).toContainText(`用时 ${minutesText(answerTime)}`)
  // The third cell holds the score, which has to be the one the report gave.
  await expect(own.getByRole('cell').nth(2)).toHaveText(String(answerScore))
  await expect(own.getByRole('img', { name: '有奖励' })).toBeVisible()
})

test('an invitation takes one friend into the team, who may be new', async ({ browser, phone }) => {
  await openMatch(phone)
  await action(phone, WAITING, '开始挑战').click()
  const link = await invite(phone)

  const friend = await newPhone(browser)
  await openLink(friend, link)
  // The friend has no account yet; the invitation has to survive the sign-up, as 立即组队 is expected
  // right after it.
  await friend.signUpThere()
  await friend.press('立即组队')
  await expect(friend.front.getByRole('listitem')).toHaveCount(2)
  await friend.press('开始比赛')
  await friend.press('开始做题')
  await expect(question(friend).getByRole('radio').first()).toBeVisible()

  const third = await newPhone(browser)
  // The same link a second time: the team is full, so this phone is told so, and pressing the
  // button leaves it on the team page.
  await openLink(third, link)
  await third.logIn((await third.personLike('learner')).account)
  await third.press('TA已组队成功')
  await third.expectPage(TEAM)
  await third.press('返回')
  await third.expectPage('/views/homes/home/home')
})

test('of two teams that friends have made for each other one is left', async ({ browser, phone }) => {
  const friend = await newPhone(browser)
  const links: string[] = []
  // Both teams have to exist before either link is opened, or there would be no second team to
  // give up.
  for (const each of [phone, friend]) {
    await openMatch(each)
    await action(each, FREE, '去组队').click()
    links.push(await invite(each))
  }
  await openLink(friend, links[0]!)
  await friend.press('立即组队')
  await expect(button(friend, '开始比赛')).toBeVisible()
  // The first phone still shows its own unfinished team and has to find the shared one on its
  // return.
  await phone.returnToApp()
  await expect(button(phone, '开始比赛')).toBeVisible()
  // What the friend had sent leads there, too.
  await openLink(phone, links[1]!)
  await expect(button(phone, '开始比赛')).toBeVisible()
})

test('without the benefit there is a way to it, and no team', async ({ page, phone }) => {
  await openMatch(phone, 'punctual')
  // While the membership cannot be looked up, an error must appear and the offer to upgrade must
  // not: a failed request is no proof that the benefit is missing.
  await page.route('**/vip/index?*', (route) => route.fulfill({ status: 502 }))
  await action(phone, FREE, '去组队').click()
  await expect(page.getByText(/服务器内部错误/)).toBeVisible({ timeout: 10_000 })
  await expect(dialog(phone)).toBeHidden()
  await page.unroute('**/vip/index?*')
  await action(phone, FREE, '去组队').click()
  await expect(dialog(phone)).toContainText('组队模考您的题库会员 暂无此服务')
  await dialog(phone).getByRole('button', { name: '立即升级' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  // The first membership has no teams.
  const tier = phone.front.getByRole('article').and(page.locator('[aria-current=true]'))
  await expect(tier).toContainText('全科')
  // At least nine tenths of the tier must be on the screen without scrolling, so the page has to
  // bring it into view itself.
  await expect(tier).toBeInViewport({ ratio: 0.9 })
  await expect(phone.front.getByRole('heading', { name: '组队模考' })).toBeVisible()

  // Asks the school for a subject's id, so that the team page can be opened by its address, past
  // the check on the contests page. The team page has to refuse by itself.
  const { rows } = await (await page.request.get('/api-pro/exam/mock/getMockInfoList', { params: { mockId: 3, orgDeptId: 1184, specialtyId: 1101 } })).json()
  await phone.open(`${TEAM}?mockDetailId=${rows[0].id}`)
  await expect(phone.front.getByText('组队需要含有组队模考的题库会员')).toBeVisible()
  await expect(button(phone, '重新加载')).toBeVisible()
  // The pattern covers every button whose name ends in 组队, such as 立即分享组队.
  await expect(phone.front.getByRole('button', { name: /组队$/ })).toBeHidden()
  await phone.open(MATCH)
  // 去组队 is still on offer, so opening the team page without the benefit has made no team.
  await expect(action(phone, FREE, '去组队')).toBeVisible()
})

test('a team is made once, and an attempt outlives lost questions', async ({ page, phone }) => {
  await openMatch(phone)
  // The request is carried out by the school and just its answer is thrown away. The phone sees a
  // failure although the work is done, which is the case where a second try could do it twice.
  const lose = (call: string) => page.route(call, async (route) => (await route.fetch(), await route.abort()))
  await lose('**/mockApplyGroup?*')
  await action(phone, FREE, '去组队').click()
  await expect(button(phone, '重新加载')).toBeVisible({ timeout: 15_000 })
  await page.unroute('**/mockApplyGroup?*')
  await page.reload()
  await expect(button(phone, '立即分享组队')).toBeVisible()
  await page.goBack()
  await phone.press('组队记录')
  // One record for the subject shows that asking again after the lost answer found the existing
  // team.
  await expect(phone.front.getByRole('article').filter({ hasText: FREE })).toHaveCount(1)
  await expect(phone.front.getByText('组队中')).toHaveCount(2)
  await expect(phone.front.getByText('组队成功')).toHaveCount(2)

  await phone.open(MATCH)
  await openPaper(phone)
  // Waiting starts before the press, since a request that had already gone out would be missed.
  const asked = page.waitForRequest('**/paper/getAnswerCard?*')
  await lose('**/paper/getAnswerCard?*')
  await phone.press('开始做题')
  await phone.expectPage(ANSWERING)
  // The request must have gone out before the phone leaves the exam; otherwise there would be no
  // lost answer to recover from.
  await asked
  const lost = answerId(phone)
  await phone.open(MATCH)
  await page.unroute('**/paper/getAnswerCard?*')
  await openPaper(phone)
  await phone.press('开始做题')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  // The same id means that the attempt was taken up again rather than replaced by a new one.
  expect(answerId(phone)).toBe(lost)
})

test('who leaves the exam is told that there is no way back, and no answer is lost', async ({ page, phone }) => {
  await openMatch(phone)
  await openPaper(phone)
  await phone.press('开始做题')
  await answerRightly(phone)
  // From here on no answers can be saved, so both the first and the second question are still
  // unsaved when the exam is left.
  await page.route('**/paper/saveAnswers', (route) => route.fulfill({ status: 502 }))
  await phone.press('下一题')
  await question(phone).getByRole('radio').first().click()
  await page.goBack()
  await expect(dialog(phone)).toContainText('不能再回来答题')
  await phone.answer('离开')
  await phone.answer('否')
  await phone.press('查看考试')
  await phone.answer('交卷并查看')
  // Handing in now would lose the answers, so the report is held back until they have been
  // delivered.
  await expect(phone.front.getByText('答案还没有交上，请稍后再试')).toBeVisible({ timeout: 15_000 })
  await page.unroute('**/paper/saveAnswers')
  await phone.press('重新加载')
  await expect(phone.front.getByText(/得分/)).toBeVisible()
  // Both answers must have arrived, the one given before the line broke and the one given after.
  expect(await report(phone)).toMatchObject({ answerNum: 2 })
})

test('a contest that is over can be made up for, beside its ranking', async ({ page, phone }) => {
  await openMatch(phone, 'challenger')
  await period(phone, 1).click()
  await expect(phone.front.getByText('0天0时0分')).toBeVisible()
  // Kept as text to be looked for again later: making up for a contest must not raise the number
  // of those who took part.
  const people = await card(phone, FREE).getByText(/^参与人数/).textContent()
  await action(phone, FREE, '去补考').click()
  const minutes = /(\d+)分钟/.exec((await phone.front.getByText(/^\d+分钟$/).textContent())!)![1]!
  await phone.press('开始做题')
  // With 90 minutes the clock may read 90:00 or 89:50 to 89:59, which allows the page ten seconds
  // to come up.
  await expect(phone.front.getByText(new RegExp(`^(${minutes}:00|${Number(minutes) - 1}:5\\d)$`))).toBeVisible()
  await handIn(phone, '题未做')
  await phone.expectPage(REPORT)
  await page.goBack()
  await page.goBack()
  await expect(action(phone, FREE, '查看考试')).toBeVisible()
  await expect(card(phone, FREE).getByText(people!)).toBeVisible()
  await card(phone, FREE).getByRole('button', { name: '排行榜' }).click()
  // Beside the number of people the ranking ignores the late attempt as well, and still counts the
  // learner as not having taken part.
  await expect(phone.front.getByRole('row', { name: /我自己/ })).toContainText('还未参与')
})

test('former contests can be looked through by subject', async ({ page, phone }) => {
  await openMatch(phone)
  await phone.press('往期大赛')
  const cards = phone.front.locator('.contest-card')
  await expect(cards).toHaveCount(8)
  const choose = async (from: string, to: string): Promise<void> => {
    // The button names the present choice, so a caller has to say which one is set: 科目：全部 at
    // first, 科目：工程经济 after that.
    await phone.press(`科目：${from}`)
    await phone.press(to)
  }
  await choose('全部', '工程经济')
  await expect(cards).toHaveCount(2)
  // Schools tell it only while a contest runs.
  await expect(phone.front.getByText('最高分')).toHaveCount(0)
  for (const place of [0, 1]) {
    // Cards are found anew in each round; going back must therefore keep the filter, or the second
    // round would open another subject's ranking.
    await cards.nth(place).getByRole('button', { name: '排行榜' }).click()
    await expect(phone.front.getByRole('row').nth(2).getByRole('cell').nth(2)).toHaveText(/\d/)
    await page.goBack()
  }
  await choose('工程经济', '全部')
  await expect(cards).toHaveCount(8)
})

test('a contest to come stays closed, but tells its prizes; who has won a former one finds theirs', async ({ browser, page, phone }) => {
  await openMatch(phone)
  await period(phone, 3).click()
  await action(phone, FREE, '未开始').click()
  await expect(dialog(phone)).toContainText('活动暂未开始!')
  await phone.answer('确定')
  await phone.press('奖品规则')
  const first = phone.front.getByRole('listitem').filter({ hasText: '排行榜第1名' })
  await expect(first).toContainText('静音学习计时器')
  await phone.press('建筑实务')
  // `first` is a locator and is looked up again here, so the same line now has to show the prize
  // of the other subject.
  await expect(first).toContainText('答题卡专用铅笔套装')
  await page.goBack()
  await period(phone, 1).click()
  await phone.press('我的奖励')
  await expect(phone.front.getByRole('article')).toContainText('答题卡专用铅笔套装')

  const guest = await newPhone(browser)
  await guest.store({ curMajorId: 1101 })
  await guest.open(MATCH)
  // This phone is not signed in. It may look at the contests, but its prizes need a login, and the
  // failed look must not stand in the way of going back.
  await guest.press('我的奖励')
  await expect(guest.front.getByText('登录后才能查看')).toBeVisible()
  await guest.page.goBack()
  await action(guest, FREE, '去组队').click()
  await expect(dialog(guest)).toContainText('您还没有开通题库会员')
})
