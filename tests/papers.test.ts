import { call, PAPERS } from './attempts'
import { expect, Phone, test } from './phone'

const REPORT = '/packages/exam/report/report'

interface Attempt {
  answerId: string
  paperName: string
  isEnd: number
  examType: number
}

/** What the learner has done already, as the school tells it. */
const attemptsOf = (phone: Phone): Promise<Attempt[]> => call(phone, 'get', 'user/getExamHis', { pageNum: 1, pageSize: 50 })

test('a shared report tells others how it went, and leads them nowhere', async ({ browser, phone }) => {
  const { userId } = await phone.signInAs('subjectMember')
  await phone.open()
  const { answerId, paperName } = (await attemptsOf(phone)).find(({ isEnd, examType }) => isEnd && examType)!
  const address = (logId: string): string => `${REPORT}?${new URLSearchParams({ orgDeptId: '1184', userId: String(userId), logId, examType: 'test' })}`
  await phone.open(address(answerId))
  await expect(phone.front.getByRole('button', { name: '查看解析' })).toBeVisible()
  await phone.front.getByRole('button', { name: /错误$/ }).first().click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  await expect(phone.front.locator('.pane:not([inert])').getByText('您的答案')).toBeVisible()

  for (const who of ['guest', 'learner'] as const) {
    const other = new Phone(await (await browser.newContext({ viewport: { width: 375, height: 812 } })).newPage())
    if (who !== 'guest') await other.signInAs(who)
    await other.open(address(answerId))
    await expect(other.front.getByRole('heading', { name: paperName })).toBeVisible()
    await expect(other.front.getByLabel(/错误$/).first()).toBeVisible()
    await expect(other.front.getByRole('button', { name: /错误$|查看解析/ })).toHaveCount(0)
    await other.open(address('100000000000001'))
    await expect(other.front.getByText('报告不存在')).toBeVisible()
  }
})

test('a paper that was left goes on where it stood, until its record is cleared', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(`/packages/exam/examInfo/examInfo?type=0&id=${PAPERS.minute}`)
  await phone.press('考试模式')
  await phone.front.locator('.pane:not([inert])').getByRole('radio').nth(1).click()
  await page.goBack()
  await page.getByRole('button', { name: '否', exact: true }).click()
  await phone.press('继续做题')
  await expect(phone.front.getByRole('timer')).toBeVisible()
  await expect(phone.front.locator('.pane:not([inert])').getByRole('radio').nth(1)).toBeChecked()
  await page.goBack()
  await page.getByRole('button', { name: '否', exact: true }).click()
  await phone.press('清除做题记录')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.front.getByRole('button', { name: '练习模式' })).toBeVisible()
  expect((await attemptsOf(phone)).some(({ paperName }) => paperName.includes('热身'))).toBe(false)
})
