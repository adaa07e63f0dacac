/*
 * Checks the question bank tab against what the school's API answers for the same person and
 * subject. The locators find the strip of subjects, the tiles, the figures and the learner's own
 * collection by their labels or classes. Expected figures are fetched during the test, so they
 * follow the test data and aren't written down here. Four zeros stand for somebody without a
 * membership or a sign-in, and several tests rely on telling these apart from real results.
 */
import type { Locator } from '@playwright/test'
import { call, dialog } from './attempts'
import { expect, test, type Phone } from './phone'

const BANK = '/views/exam/home/newHome'

/**
 * The page has further navigations, such as the subjects and the tiles; the bar with the tabs is
 * the last of them.
 */
const tabBar = (phone: Phone, tab: string): Promise<void> => phone.front.getByRole('navigation').last().getByRole('button', { name: tab }).click()
const subjects = (phone: Phone): Locator => phone.front.getByRole('navigation', { name: '科目' }).getByRole('button')
const current = (phone: Phone): Locator => phone.front.getByRole('navigation', { name: '科目' }).locator('[aria-current="true"]')
const tiles = (phone: Phone): Locator => phone.front.getByRole('navigation', { name: '刷题' }).locator('b')
const figures = (phone: Phone): Locator => phone.front.locator('.bank-banners dd')
const kept = (phone: Phone): Locator => phone.front.getByRole('navigation', { name: '我的题库' }).locator('b')

/** As the school tells them. */
async function figuresOf(phone: Phone, subjectId: number): Promise<string[]> {
  // The texts are put together in the order in which the tab shows them, units included: an
  // accuracy of 80 with 25 answers begins 80%, 25个.
  const { accuracy, answerNum, avgScore, paperNum } = await call<Record<string, number>>(phone, 'get', 'user/getQuestionData', { subjectId })
  return [`${accuracy}%`, `${answerNum}个`, `${avgScore}分`, `${paperNum}套`]
}

test('each subject has its own figures and the tiles that the school has chosen, and the tab stays with it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(BANK)
  await expect(subjects(phone)).toHaveText(['工程经济', '项目管理', '工程法规', '建筑实务'])
  await expect(tiles(phone)).toHaveCount(11)
  const first = await figuresOf(phone, 11011)
  // Makes sure that the owner has answered something. With zeros the comparison below would also
  // hold for a tab that had loaded nothing.
  expect(first).not.toContain('0个')
  await expect(figures(phone)).toHaveText(first)
  await expect(phone.front.getByText('上次练习到')).toBeVisible()

  // Run after the choice, after a reload and after a visit to another tab. The subject, its tiles
  // and its figures have to agree each time, and the expected figures are asked for anew.
  async function expectManagement(): Promise<void> {
    await expect(current(phone)).toHaveText('项目管理')
    await expect(tiles(phone)).toHaveText(['每日一练', '模拟考试', '历年真题', '顺序练习'])
    await expect(figures(phone)).toHaveText(await figuresOf(phone, 11012))
  }
  await subjects(phone).getByText('项目管理').click()
  await expectManagement()
  await page.reload()
  await expectManagement()
  await tabBar(phone, '首页')
  await phone.expectPage('/views/homes/home/home')
  await tabBar(phone, '题库')
  await expectManagement()

  // Only the chapters, and nothing at all.
  await subjects(phone).getByText('工程法规').click()
  // The tiles differ by subject: 11 for the first, 4 for the second, a single one here.
  await expect(tiles(phone)).toHaveText(['每日一练'])
  await expect(phone.front.getByRole('button', { name: '开始练习' })).toBeVisible()
  await subjects(phone).getByText('建筑实务').click()
  await expect(phone.front.getByRole('button', { name: '开始练习' })).toBeHidden()
})

test('a guest signs in at a tile and finds their own figures, of which none is left when they have signed out', async ({ phone }) => {
  // Supplies an account without signing in on this phone, so the test starts as a guest and uses
  // the account at the login.
  const { account } = await phone.personLike('subjectMember')
  // The guest prepares for the exam 1101. The member's own exam is another one, which shows after
  // the login when the strip changes its subjects.
  await phone.store({ curMajorId: 1101 })
  await phone.open(BANK)
  await expect(figures(phone)).toHaveText(['0%', '0个', '0分', '0套'])
  await expect(current(phone)).toHaveText('工程经济')
  await tiles(phone).getByText('顺序练习').click()
  await phone.logIn(account)
  await phone.expectPage(BANK)
  // They prepare for another exam.
  await expect(subjects(phone)).toHaveText(['会计实务', '经济法基础'])
  await expect(tiles(phone)).toHaveCount(11)
  await expect(figures(phone)).toHaveText(await figuresOf(phone, 14011))
  // The school could have answered with zeros too, and the line above would still hold. This one
  // proves that the member's figures have replaced the guest's.
  await expect(figures(phone)).not.toHaveText(['0%', '0个', '0分', '0套'])
  await expect(kept(phone)).not.toHaveText(['0', '0', '0'])
  await expect(phone.front.getByRole('button', { name: '已购买' })).toBeVisible()

  await tabBar(phone, '我的')
  await phone.front.locator('.member-card').click()
  await phone.press('退出登录')
  await phone.answer('确定')
  await tabBar(phone, '题库')
  // Signing out happens on another tab, so the figures here must have been dropped as well, not
  // merely hidden there.
  await expect(figures(phone)).toHaveText(['0%', '0个', '0分', '0套'])
  await expect(kept(phone)).toHaveText(['0', '0', '0'])
  await expect(phone.front.getByText('进度：0/0')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '购买会员' })).toBeVisible()
})

test('what has failed on the tab says why, and comes by itself once the network returns', async ({ page, phone }) => {
  await phone.signInAs('owner')
  // The status stays 200 and the failure is told in the body, so the app has to look at code, not
  // just at the HTTP status.
  await page.route(/exam\/(know\/KnowledgeRecord|user)\//, (route) => route.fulfill({ json: { code: 500, msg: '题库正在维护' } }))
  await phone.open(BANK)
  const chapters = phone.front.locator('.chapter-block')
  await expect(chapters).toContainText('题库正在维护，点击重试')
  // The false answers go first. If the event came before, the retry that it sets off would fail
  // again.
  await page.unrouteAll()
  // The browser was never offline, so it sends no such event by itself. Nobody taps to retry: the
  // tab has to load again because of the event.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(chapters).toContainText('上次练习到')
  await expect(phone.front).not.toContainText('–')
})

test('a subject that is hidden leaves the strip at once, and the tab goes on with the first one left', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(BANK)
  await expect(current(phone)).toHaveText('工程经济')
  await phone.press('设置备考科目')
  // Hides the very subject that is current. The tab can't stay on it and must pass to the first
  // one left, along with that one's tiles.
  await phone.front.getByRole('switch', { name: '显示工程经济' }).click()
  await page.goBack()
  await expect(subjects(phone)).toHaveText(['项目管理', '工程法规', '建筑实务'])
  await expect(current(phone)).toHaveText('项目管理')
  await expect(tiles(phone)).toHaveText(['每日一练', '模拟考试', '历年真题', '顺序练习'])
})

test('the school asks for an opinion, and a paper of one’s own takes a membership', async ({ page, phone }) => {
  await phone.signInAs('surveyed')
  await phone.store({ curMajorId: 1104 })
  await phone.open(BANK)
  await dialog(phone).getByRole('button', { name: '用户调研问卷' }).click()
  await phone.expectPage('/packages/material/investigation/investigation')
  await phone.press('开始填写')
  await expect(phone.front.getByText('您平时主要在什么时候做题')).toBeVisible()
  await page.goBack()
  // The sheet with the survey is still open after the way back and has to be closed before the
  // tiles can be used.
  await dialog(phone).getByRole('button', { name: '关闭' }).click()

  await expect(subjects(phone)).toHaveText(['造价管理', '技术计量', '案例分析'])
  await tiles(phone).getByText('智能组卷').click()
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
})

test('what a membership lacks is told on the tab, also when it was missed before the tab was ever opened', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  await phone.openSample()
  // The membership is missed here, on a page outside the tab, which hasn't been opened yet. The
  // message has to wait for its first opening.
  await phone.press('会员可看')
  await page.goBack()
  await tabBar(phone, '题库')
  await expect(dialog(phone)).toContainText('您还没有开通题库会员 暂无此服务')
  await dialog(phone).getByRole('button', { name: '关闭' }).click()
  await tabBar(phone, '首页')
  await tabBar(phone, '题库')
  // The figures are awaited first. A check for a hidden dialog would pass at once on a tab that is
  // still loading, and a message told twice would go unnoticed.
  await expect(figures(phone)).toHaveText(['0%', '0个', '0分', '0套'])
  await expect(dialog(phone)).toBeHidden()
})

test('a tab without the school’s settings doesn’t say that an exam has no subjects', async ({ page, phone }) => {
  await page.route('**/org/getOrgInfo?*', (route) => route.abort())
  await phone.open(BANK)
  // The button may come much later than an ordinary element, hence the longer limit. Its arrival
  // also gives the next check a meaning, since an empty page wouldn't show the sentence about
  // missing subjects either.
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible({ timeout: 20_000 })
  await expect(phone.front.getByText('该考试暂无备考科目')).toHaveCount(0)
})
