/*
 * Checks the paper of frequently missed questions in three situations: with the benefit, without
 * it, and in a subject that has no such paper. The tests differ in account and subject, both set
 * before the start page opens. From there they try its two ways on, practising and looking at the
 * questions.
 */
import { call, card, dialog, question } from './attempts'
import { expect, test, textOf } from './phone'

const START = '/packages/exam/hfError/start/start'

test('frequent errors are practised with the benefit, and each can be looked at', async ({ page, phone }) => {
  await phone.signInAs('reviewer')
  await phone.store({ curMajorId: 1401, curSubjectId: 14011 })
  await phone.open(START)
  await expect(phone.front.getByText('301', { exact: true })).toBeVisible()
  await expect(phone.front.getByText(/^\d{4}-\d\d-\d\d$/)).toBeVisible()
  await phone.press('开始刷题')
  await phone.expectPage('/packages/exam/begin/examBeginMax')
  // The paper must hold as many questions as the start page promised.
  await expect(card(phone)).toContainText('1/301')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
  await page.goBack()

  await phone.press('查看题目')
  await phone.press('判断题')
  // Takes the second question of this type, so a page that simply opened the first would not show
  // the title read here.
  const row = phone.front.locator('.listed-question').filter({ hasText: '判断题' }).nth(1)
  const title = await textOf(row.locator('.rich-text'))
  await row.click()
  await expect(question(phone)).toContainText(title)
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
})

test('without the benefit the questions can be seen, but not opened', async ({ phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401, curSubjectId: 14012 })
  await phone.open(START)
  await phone.press('开始刷题')
  await expect(dialog(phone)).toContainText('高频错题您还没有开通题库会员 暂无此服务')
  await dialog(phone).getByRole('button', { name: '关闭' }).click()
  await phone.press('查看题目')
  await phone.front.locator('.listed-question').first().click()
  await expect(dialog(phone)).toContainText('您还没有开通题库会员 暂无此服务')
  // Nor does the school give them out by any other way.
  const paperKnowId = new URL(phone.page.url()).searchParams.get('paperId')
  // The address of the list carries the paper's id, which this call sends straight to the server.
  // An empty `questions` shows that the refusal does not rest on the dialog alone.
  expect(await call(phone, 'get', 'paper/getAnswerCard', { examType: 'paperLookAnalysis', paperKnowId })).toMatchObject({ questions: [] })
})

test('a subject without such a paper says so, and has nothing to begin', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.store({ curMajorId: 1101, curSubjectId: 11012 })
  await phone.open(START)
  await expect(page.getByText('当前科目没有高频错题')).toBeVisible()
  await expect(phone.front.getByText('无', { exact: true })).toHaveCount(2)
  const expectNothing = async (): Promise<void> => {
    for (const name of ['开始刷题', '查看题目']) await expect(phone.front.getByRole('button', { name })).toBeDisabled()
  }
  await expectNothing()
  // Replaces the answer with a paper that has no name and 0 questions. That must count as no paper
  // too and leave both buttons disabled.
  await phone.once('**/paper/getNew', (route) => route.fulfill({ json: { code: 200, data: { paperName: null, questionNum: 0 } } }))
  await phone.open(START)
  await expectNothing()

  // An older link may still lead to one.
  const link = '/packages/exam/hfError/hfError'
  await phone.open(`${link}?paperId=1`)
  await expect(page.getByText('当前科目没有高频错题')).toBeVisible()
  // The first notice has to disappear, or the check after the next press could be met by the old
  // one.
  await expect(page.getByText('当前科目没有高频错题')).toBeHidden()
  await phone.press('查看全部解析')
  await expect(page.getByText('当前科目没有高频错题')).toBeVisible()
  // The press must lead nowhere, as there is no paper to show.
  await phone.expectPage(link)
})
