import { call } from './attempts'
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
