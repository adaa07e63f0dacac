/*
 * These tests drive the form that has an exam paper assembled, from its fields and chosen points
 * to the exam itself. openForm brings a member to the form with 20 assemblies left, and the later
 * counts of 19, 21 or 0 are reckoned from there. Lost or failing answers are staged with
 * page.route, and the matching unroute has to come before the step that is meant to succeed. Much
 * of what is checked is what survives: a reload, a way back, a second tab or an answer that never
 * arrived.
 */
import type { Locator } from '@playwright/test'
import { card, dialog, handIn, node, question } from './attempts'
import { expect, Phone, test } from './phone'

const PAGE = '/packages/exam/makeUp/makeUp'
const BEGIN = '/packages/exam/begin/examBegin'

const createButton = (phone: Phone): Locator => phone.front.getByRole('button', { name: /^创建试卷/ })

/** A member of 会计实务 with 20 papers to assemble. */
async function openForm(phone: Phone): Promise<void> {
  // Signing in and storing the subject come before opening, because a guest who opens this page is
  // led to the login page instead.
  await phone.signInAs('reviewer')
  await phone.store({ curMajorId: 1401, curSubjectId: 14011 })
  await phone.open(PAGE)
  // The count arrives with an answer of its own, and until then the button can read just 创建试卷.
  // Waiting for 20 here gives each test a known start.
  await expect(createButton(phone)).toHaveText('创建试卷（剩20次）')
}

test('a paper of chosen points is sat as an exam; another subject begins without any', async ({ page, phone }) => {
  await openForm(phone)
  const number = phone.front.getByLabel('题目数量（1-30）')
  // 45 lies above the range in the label, so the field falls back to its upper end, 30. The same
  // 30 has to be there again after the reload and the way back.
  await number.fill('45')
  await expect(number).toHaveValue('30')
  await phone.press('指定知识点')
  await node(phone, '第一章 会计概述').getByRole('button').click()
  await node(phone, '会计基本假设与会计基础').getByRole('button').click()
  await phone.front.getByRole('checkbox', { name: '会计信息质量要求' }).check()
  // Names match by substring unless told otherwise, and 会计基本假设 is also the beginning of
  // 会计基本假设与会计基础. Without exact, two checkboxes could match and the step would fail.
  await phone.front.getByRole('checkbox', { name: '会计基本假设', exact: true }).check()
  // The browser may put the app away meanwhile.
  await page.reload()
  await expect(phone.front.locator('.list-head')).toContainText('已选2个')
  await page.goBack()
  await expect(phone.front.getByText('已添加2条指定知识点')).toBeVisible()
  await expect(number).toHaveValue('30')

  // The fraction is dropped: 2.5 becomes 2 minutes, so the clock soon shows between 1:59 and 1:50.
  // Had the half minute been kept, it would start near 2:30 and miss the pattern below.
  await phone.front.getByLabel('做题时间（1-60分钟）').fill('2.5')
  await createButton(phone).click()
  await phone.expectPage(BEGIN)
  await expect(phone.front.getByText(/^0?1:5\d$/)).toBeVisible()
  await question(phone).getByRole('radio').first().click()
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  await page.goBack()
  // One assembly is spent and the number is empty again, while the chosen points stay, as the next
  // steps show.
  await expect(createButton(phone)).toHaveText('创建试卷（剩19次）')
  await expect(number).toHaveValue('')

  await phone.press('指定知识点')
  await expect(phone.front.locator('.list-head')).toContainText('已选2个')
  await expect(phone.front.getByRole('button', { name: /已选/ })).toHaveText('第一章 会计概述已选2个')
  await page.goBack()
  // Points belong to a subject, so changing it has to bring the choice down from 2 to 0.
  await phone.front.getByRole('button', { name: /^当前科目/ }).click()
  await phone.press('经济法基础')
  await phone.expectPage(PAGE)
  await phone.press('指定知识点')
  await expect(phone.front.getByText('已选0个')).toBeVisible()
})

test('where no membership opens it, the form leads to one', async ({ page, phone }) => {
  await openForm(phone)
  await phone.front.getByRole('button', { name: /^当前科目/ }).click()
  await phone.press('经济法基础')
  await expect(createButton(phone)).toHaveText('创建试卷')
  // toBeHidden also passes for something not drawn yet. It says something here because the button
  // has already lost its count, which shows that the new subject has taken effect.
  await expect(phone.front.getByText(/每次可多得一次组卷机会/)).toBeHidden()
  await createButton(phone).click()
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await page.goBack()
  await phone.press('立即分享')
  await phone.expectPage('/packages/exam/makeUp/share/share')
})

test('a lost answer costs no second assembly', async ({ page, phone }) => {
  await openForm(phone)
  // The request does reach the school and a paper is assembled; only the answer is replaced by a
  // 502. Fulfilling without the fetch would test a paper that never existed.
  await page.route('**/paper/customize', async (route) => {
    await route.fetch()
    await route.fulfill({ status: 502 })
  })
  await createButton(phone).click()
  await expect(page.getByText('试卷可能已生成')).toBeVisible()
  await expect(phone.front.getByLabel('题目数量（1-30）')).toHaveValue('20')
  await page.unroute('**/paper/customize')
  // The same form sent once more has to ask before it submits. After the consent the count is 19
  // and not 18, so both submissions cost one assembly together.
  await createButton(phone).click()
  await phone.answer('确定', '要再提交一次吗')
  await phone.expectPage(BEGIN)
  await expect(card(phone)).toContainText('1/20')
  await page.goBack()
  await phone.answer('否')
  await expect(createButton(phone)).toHaveText('创建试卷（剩19次）')
})

/** Has other papers assembled until so many uses are left. */
async function useUpTo(phone: Phone, left: number): Promise<void> {
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  // Counts down from 20, so it has to run on a member who has used none: with left = 1 it posts 19
  // papers. limitTime is also the counter, which gives each paper a different time.
  for (let limitTime = 1; limitTime <= 20 - left; limitTime++) {
    const data = { name: '以前的', subjectId: 14011, questionNum: 1, limitTime, knowledgeList: [] }
    // A refusal doesn't throw here, since post resolves whatever the status is. It would show in
    // the count that the caller expects next.
    await phone.page.request.post('/api-pro/exam/paper/customize', { data, headers })
  }
}

test('the last assembly isn’t lost with its answer, nor with the form', async ({ page, phone }) => {
  await openForm(phone)
  await useUpTo(phone, 1)
  // The papers were posted past the app, so the form still has its old count until it is returned
  // to.
  await phone.returnToApp()
  await expect(createButton(phone)).toHaveText('创建试卷（剩1次）')
  // Assembling works and only the start of the attempt fails. The last use is therefore gone, the
  // count is 0, and the paper has to be reachable in some other way.
  await page.route('**/paper/startAnswer', (route) => route.fulfill({ status: 502 }))
  await createButton(phone).click()
  await expect(page.getByText(/服务器内部错误/)).toBeVisible({ timeout: 10_000 })
  await expect(createButton(phone)).toHaveText('创建试卷（剩0次）')
  await page.unroute('**/paper/startAnswer')

  await phone.front.getByRole('button', { name: /查看我的历史组卷/ }).click()
  await phone.front.getByRole('button', { name: /已做0\/20题 继续/ }).click()
  await expect(card(phone)).toContainText('1/20')
  await page.goBack()
  await phone.answer('否')

  // Its proposed name is another one now.
  await phone.open(PAGE)
  // No assembly is left, yet the unchanged form still opens the paper of 20 questions that it
  // already has.
  await createButton(phone).click()
  await phone.expectPage(BEGIN)
  await expect(card(phone)).toContainText('1/20')
  await page.goBack()
  await phone.answer('否')
  // No paper so far has 7 questions, so this one would need a new assembly, and that is refused.
  await phone.front.getByLabel('题目数量（1-30）').fill('7')
  await phone.front.getByLabel('做题时间（1-60分钟）').fill('7')
  await createButton(phone).click()
  await expect(page.getByText('已经没有组卷次数')).toBeVisible()
})

test('each tab has its own points, and a paper of chosen points has some', async ({ page, phone, context }) => {
  await openForm(phone)
  // Going to the points and back without a choice is enough to make the form insist on one, though
  // it needs none when left alone.
  await phone.press('指定知识点')
  await page.goBack()
  await createButton(phone).click()
  await expect(page.getByText('请选择知识点', { exact: true })).toBeVisible()
  await phone.press('指定知识点')
  await node(phone, '第一章 会计概述').getByRole('button').click()
  await phone.front.getByRole('checkbox', { name: '会计基本假设与会计基础' }).check()

  // A page of the same context shares login and local storage with the first one, but not session
  // storage. A choice kept where both tabs reach it would be overwritten by the steps below.
  const other = new Phone(await context.newPage())
  await other.page.goto(`/mobile${PAGE}?curSubjectId=14012`)
  await other.press('指定知识点')
  await other.front.getByRole('button', { name: /^第一章/ }).click()
  await other.front.getByRole('checkbox').first().check()

  await page.bringToFront()
  await phone.returnToApp()
  await page.goBack()
  await expect(phone.front.getByText('已添加1条指定知识点')).toBeVisible()
  // The wait is set up before the click, since a request that has already gone out would be
  // missed.
  const sent = page.waitForRequest('**/paper/customize')
  await createButton(phone).click()
  expect((await sent).postData()).toContain('会计基本假设与会计基础')
  await phone.expectPage(BEGIN)
})

test('each link that was sent earns an assembly', async ({ page, phone }) => {
  await openForm(phone)
  await phone.press('立即分享')
  const answer = async (name: string): Promise<void> => {
    await phone.press('分享给微信好友')
    await page.getByRole('dialog', { name: '发送给微信好友' }).getByRole('button', { name }).press('Enter')
  }
  // A cancelled link comes first, so that the final 21 shows that only the sent one counted; 22
  // would mean both did.
  await answer('取消')
  await answer('发送')
  await expect(page.getByText('分享成功')).toBeVisible()
  await page.goBack()
  await expect(createButton(phone)).toHaveText('创建试卷（剩21次）')
})

test('the number of assemblies is asked for again where its answer is missing; a guest signs in once', async ({ page, phone }) => {
  const { account } = await phone.personLike('reviewer')
  await phone.store({ curMajorId: 1401, curSubjectId: 14011 })
  await phone.open(PAGE)
  await phone.expectPage('/packages/shop/pages/users/login/index')
  // Turning the login down and coming back to the app must not lead there a second time. From here
  // on it takes the button 去登录.
  await page.goBack()
  await phone.returnToApp()
  await phone.expectPage(PAGE)
  await phone.press('去登录')
  // Set before the login, because the count is asked for once somebody is signed in. The button
  // then shows no number, which must not be taken for zero: pressing it still leads to the exam.
  await page.route('**/vip/getBenefitNum?*', (route) => route.abort())
  await phone.logIn(account)
  await expect(createButton(phone)).toHaveText('创建试卷')
  await page.unroute('**/vip/getBenefitNum?*')
  await createButton(phone).click()
  await phone.expectPage(BEGIN)
})
