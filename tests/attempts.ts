import type { Locator } from '@playwright/test'
import { expect, type Phone } from './phone'

/** Speaks to the school as the signed-in member, past the app. */
export async function call<Data>(phone: Phone, method: 'get' | 'post', path: string, data: Record<string, unknown> = {}): Promise<Data> {
  const token = await phone.stored('token')
  const headers = { Authorization: `Bearer ${token}` }
  const params = Object.fromEntries(Object.entries({ orgDeptId: 1184, ...data }).map(([key, value]) => [key, String(value)]))
  const request = phone.page.request
  const answer =
    method === 'get'
      ? request.get(`/api-pro/exam/${path}`, { headers, params })
      : request.post(`/api-pro/exam/${path}`, { headers, data: { orgDeptId: 1184, ...data } })
  const body = await (await answer).json()
  return body.data ?? body.rows
}

/** Papers of 初级会计实务, as the demo school numbers them. */
export const PAPERS = { mock: 1401101, minute: 1401105, empty: 1401106, large: 1401108 }

/** Begins an attempt and opens it. */
export async function openPaper(phone: Phone, paper: keyof typeof PAPERS, examType: 'test' | 'exam', more: Record<string, string> = {}): Promise<string> {
  const paperId = PAPERS[paper]
  const answerId = await call<string>(phone, 'post', 'paper/startAnswer', { paperId, paperType: 2, examType: examType === 'exam' ? 1 : 0 })
  const query = new URLSearchParams({ examType, paperKnowId: String(paperId), answerId, paperType: '2', ...more })
  await phone.open(`/packages/exam/begin/examBegin?${query}`)
  return answerId
}

/** The question that shows; its neighbours are drawn beside it. */
export const question = (phone: Phone): Locator => phone.front.locator('.pane:not([inert])')
export const card = (phone: Phone): Locator => phone.front.getByRole('button', { name: /^答题卡/ })
export const dialog = (phone: Phone): Locator => phone.page.getByRole('dialog').last()

/** With what it warns of before. */
export async function handIn(phone: Phone, warning = ''): Promise<void> {
  await card(phone).click()
  await dialog(phone).getByRole('button', { name: '交卷' }).click()
  await expect(dialog(phone)).toContainText(warning)
  await phone.answer('确定')
}

/** A place in the tree of what has to be known, by its name. */
export const node = (phone: Phone, name: string): Locator => phone.front.locator('.node').filter({ has: phone.page.getByText(name, { exact: true }) })

/** Answers the questions that follow, and stands at the last of them. */
export async function answerNext(phone: Phone, count: number): Promise<void> {
  for (let given = 0; given < count; given++) {
    if (given) await phone.press('下一题')
    await question(phone).getByRole('radio').first().click()
    await expect(question(phone).getByText('正确答案').first()).toBeVisible()
  }
}
