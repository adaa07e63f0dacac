/*
 * These tests follow an assessment from its entry page through a form to the exam. The form needs
 * an answer sheet from paper/startAnswer before it lets anybody on, and sends what was filled in
 * to eval/his. The first test makes the sheet fail and then arrive; the second changes the person
 * while the form is open.
 */
import { choose, openAs } from './forms'
import { expect, test } from './phone'

const ENTRY = '/packages/exam/evaluating/evaluating'
const FORM = '/packages/material/evaluationForm/evaluationForm'

test('an assessment begins once its form is filled in and its answer sheet is there', async ({ page, phone }) => {
  await openAs(phone, 'owner', `${ENTRY}?curSubjectId=11011`)
  // It is asked for as the form opens.
  await page.route('**/paper/startAnswer', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.press('开始评测')
  await phone.expectPage(FORM)
  // The empty form is complained about first; the missing answer sheet only shows once the fields
  // are filled in.
  await phone.press('开始评测')
  await expect(page.getByText('请选择您的基础')).toBeVisible()
  await phone.front.getByLabel('零基础').check()
  await phone.front.getByLabel('计算题').check()
  await choose(phone, /每天能学多久/, '一到两小时')
  await choose(phone, /什么时候有空/, '午休', '周末')
  await choose(phone, /计划参加考试/)
  await phone.front.getByLabel('现在的岗位').fill('施工员')
  await phone.press('开始评测')
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await phone.expectPage(FORM)

  await page.goBack()
  await phone.press('开始评测')
  await expect(phone.front.getByLabel('现在的岗位')).toHaveValue('施工员')
  // Lifted only when the form is open again, so a sheet asked for at its opening is refused too
  // and the press has to get another.
  await page.unroute('**/paper/startAnswer')
  const saved = page.waitForRequest('**/eval/his')
  await phone.press('开始评测')
  // formData is text within the JSON, so the match depends on weak, hours and times following each
  // other in this order. 午休 and 周末 become "2,4" there, and 42 and 44 among the tags.
  expect((await saved).postDataJSON()).toMatchObject({
    formData: expect.stringContaining('"weak":["2"],"hours":"2","times":"2,4"'),
    tagsId: ['11', '22', '42', '44'],
  })
  await phone.expectPage('/packages/exam/evaluating/exam/examBegin')
  await expect(phone.front.getByText('1/15').first()).toBeVisible()
  // The way back from the exam skips the form and ends at the entry page.
  await page.goBack()
  await phone.expectPage(ENTRY)
})

test('who signs in after somebody else begins no assessment by their form', async ({ page, phone }) => {
  await openAs(phone, 'owner', `${ENTRY}?curSubjectId=11011`)
  const other = await phone.personLike('learner')
  await phone.press('开始评测')
  await phone.expectPage(FORM)
  await phone.endSession()
  await phone.open(`${FORM}?subjectId=11011`)
  await phone.expectPage('/packages/shop/pages/users/login/index')
  const begun: unknown[] = []
  // Listening starts before the login, so that a sheet requested right after it would be caught.
  // The list is read once the entry page shows.
  page.on('request', (call) => call.url().endsWith('/paper/startAnswer') && begun.push(call.postDataJSON()))
  await phone.logIn(other.account)
  await phone.expectPage(ENTRY)
  expect(begun).toEqual([])
})
