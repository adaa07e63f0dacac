/*
 * Follows the form that a learner has to fill in before a course opens, reached from the study
 * tab, from the player's address and from its own. Two records are checked against each other: the
 * draft on the phone, which has to outlast going back, a reload and a change of account, and the
 * school's desk, where each form sent may be listed only once. Scripts and answers are held, lost
 * or replaced on the way to show what the form does meanwhile.
 */
import type { Route } from '@playwright/test'
import { choose, openAs } from './forms'
import { film, lesson } from './lessons'
import { expect, test, type Phone } from './phone'

const STUDY = '/views/study/study'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const FORM = '/packages/material/requirement/requirement'
const COURSE = '《安全生产管理》精讲班'
const COURSE_ID = 110304

const card = ({ front }: Phone) => front.locator('.my-course-card').filter({ hasText: COURSE })
const reminder = ({ front }: Phone) => front.getByRole('dialog', { name: '系统提示' })

/**
 * Leaves out 工作单位 and 学习基础, which the callers deal with where they need them.
 */
async function fillInRest(phone: Phone): Promise<void> {
  await phone.front.getByLabel('周末').check()
  await choose(phone, /所在行业/, '建筑施工', '市政公用')
  await choose(phone, /老师几点回访/)
  await choose(phone, /计划参加考试/)
}

test('a course opens once its form is filled in, and what was typed waits until then', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', STUDY)
  const company = phone.front.getByLabel('工作单位')
  await card(phone).click()
  await expect(reminder(phone)).toContainText('请先完善信息，以便我们更好的为您提供服务')
  await reminder(phone).getByRole('button').click()
  await phone.expectPage(FORM)
  await company.fill('中建五局')
  await phone.front.getByLabel('学过一部分').check()
  await page.goBack()
  await phone.expectPage(STUDY)
  await card(phone).click()
  await reminder(phone).getByRole('button').click()
  // Reloading drops whatever the page held in memory, so the values found next must have been
  // stored.
  await page.reload()
  await expect(company).toHaveValue('中建五局')
  await expect(phone.front.getByLabel('学过一部分')).toBeChecked()
  await page.goBack()
  await card(phone).click()
  await reminder(phone).getByRole('button').click()
  await expect(company).toHaveValue('中建五局')

  // The gaps are named one at a time: first the emptied company, then, once that is filled, the
  // days for live lessons.
  await company.fill('')
  await phone.press('去学习')
  await expect(page.getByText('请输入工作单位')).toBeVisible()
  await company.fill('中建三局')
  await phone.press('去学习')
  await expect(page.getByText('请选择哪几天有空听直播')).toBeVisible()
  await fillInRest(phone)
  // After this reload a single press has to do, which it can only if the choices from the sheets
  // were kept as well.
  await page.reload()
  await phone.press('去学习')
  await phone.expectPage(PLAY)
  // One step back from the player leads to the tab, so the finished form must not be left in
  // between.
  await page.goBack()
  await phone.expectPage(STUDY)
  // Exactly one entry, with the corrected company: neither the two refused presses nor the earlier
  // draft may have reached the desk.
  await phone.atDesk((desk) =>
    expect(desk.getByRole('listitem').filter({ hasText: account }).filter({ hasText: '工作单位：中建三局，学习基础：学过一部分，哪几天有空听直播：周末，所在行业：市政公用' })).toHaveCount(1),
  )
})

test('a form whose answer got lost counts once, and the lessons play', async ({ phone }) => {
  const { account } = await openAs(phone, 'applicant', `${PLAY}?id=${COURSE_ID}&mealId=null&canplay=1`)
  await reminder(phone).getByRole('button').click()
  await phone.front.getByLabel('工作单位').fill('中建五局')
  await fillInRest(phone)
  await phone.loseAnswer('**/material/save')
  await phone.press('去学习')
  await phone.expectPage(PLAY)
  await expect(reminder(phone)).toBeHidden()
  await lesson(phone, '典型例题带练').click()
  await expect(film(phone)).toBeVisible()
  await phone.atDesk((desk) => expect(desk.getByRole('listitem').filter({ hasText: account }).filter({ hasText: '班级分组登记' })).toHaveCount(1))
})

test('on a weak line a field’s sheet shows that it is on its way, and no time comes out that nobody has chosen', async ({ page, phone }) => {
  // Holds the script that the sheets are drawn with, so that the test can act while a sheet is
  // still loading.
  const held = new Promise<Route>((hold) => void phone.once('**/FieldSheet-*.js', hold))
  await openAs(phone, 'applicant', `${FORM}?formId=303&courseId=110316`)
  const sheets = page.getByRole('dialog')
  const hours = phone.front.getByRole('button', { name: /每天的学习时间/ })
  await phone.front.getByRole('button', { name: /不能上课的日期/ }).click()
  await expect(sheets.getByRole('status', { name: '加载中' })).toBeVisible()
  await page.goBack()
  await expect(sheets).toHaveCount(0)
  // A second field is opened while the script is still held. When it arrives, one sheet may show,
  // not the one that was closed before as well.
  await hours.click()
  await (await held).continue()
  await expect(sheets).toHaveCount(1)
  // Only an 11 is picked. The minutes and seconds come out as 00, and the end, left untouched,
  // equals the start: 11:00:00-11:00:00.
  await sheets.getByText('11', { exact: true }).first().click()
  await sheets.getByRole('button', { name: '下一步' }).click()
  await sheets.getByRole('button', { name: '确认' }).click()
  await expect(hours).toContainText('11:00:00-11:00:00')
})

test('a form that was opened by its address asks the school for its fields; one that isn’t due closes', async ({ phone }) => {
  await openAs(phone, 'applicant', `${FORM}?formId=302&courseId=${COURSE_ID}`)
  await expect(phone.front.getByLabel('工作单位')).toBeVisible()
  // The same form for another course, where it isn't due, gives way to the home page.
  await phone.open(`${FORM}?formId=302&courseId=110303`)
  await phone.expectPage('/views/homes/home/home')
})

test('a form of which the app draws no field opens its course all the same', async ({ page, phone }) => {
  // `content` is JSON within JSON, hence the separate `stringify`. Its one field is required but
  // can't be drawn, so it must not block the button, and goes out as an empty string.
  const content = JSON.stringify({ fields: [{ __vModel__: 'rate', __config__: { tagIcon: 'rate', label: '打分', required: true } }] })
  await page.route('**/courseForm/query**', (route) => route.fulfill({ json: { code: 200, data: { fId: 302, content } } }))
  await openAs(phone, 'applicant', `${FORM}?formId=302&courseId=${COURSE_ID}`)
  const sent = page.waitForRequest('**/material/save')
  await phone.press('去学习')
  expect((await sent).postDataJSON()).toMatchObject({ formJson: '{"rate":""}' })
})

test('who signs in after somebody else finds nothing of what they have typed; they themselves do', async ({ page, phone }) => {
  const [first, other] = [await phone.personLike('applicant'), await phone.personLike('learner')]
  const form = `${FORM}?formId=302&courseId=${COURSE_ID}`
  await phone.open(form)
  await phone.logIn(first.account)
  const company = phone.front.getByLabel('工作单位')
  await company.fill('中建五局')
  await choose(phone, /所在行业/, '其他行业')
  // The order matters: the other person comes between two visits of the first, whose draft has to
  // survive that.
  for (const account of [other.account, first.account]) {
    await phone.endSession()
    await phone.open(form)
    await phone.logIn(account)
    // Waits until the form has left the document, before the next round ends this session.
    if (account === other.account) await expect(page.locator(`[data-page="${FORM}"]`)).toHaveCount(0)
  }
  await expect(company).toHaveValue('中建五局')
  await expect(phone.front.getByRole('button', { name: /所在行业/ })).toContainText('其他行业')
})
