/*
 * Fills in a survey of three pages with two deliberate mistakes, corrects them one at a time as
 * the messages name them, and hands it in. In between it leaves the survey and reloads, so the
 * answers have to survive both. At the end the invitation must be gone and the answers must stand
 * at the desk under the account that gave them.
 */
import { choose, openAs } from './forms'
import { expect, test } from './phone'

const BANK = '/views/exam/home/newHome'
const SURVEY = '/packages/material/investigation/investigation'

test('a survey names what is wrong with an answer on another page, outlives a reload and invites once', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1104 })
  const { account } = await openAs(phone, 'surveyed', BANK)
  const { front } = phone
  await front.getByRole('button', { name: '用户调研问卷' }).click()
  await phone.expectPage(SURVEY)
  await phone.press('开始填写')
  await front.getByLabel('晚上').check()
  // Four are ticked where three are allowed. Paging on is still possible; the limit is reported on
  // handing in, together with the page it belongs to.
  for (const name of ['章节练习', '历年真题', '模拟考试', '错题本']) await front.getByLabel(name).check()
  await choose(phone, /题目难度/, '偏难')
  await phone.press('下一页')
  // This malformed number is the second mistake. It comes to light once the first one, on an
  // earlier page, is put right.
  await front.getByLabel(/每周做题几小时/).fill('1.5.9-')
  await choose(phone, /在哪里做题/, '上班路上', '地铁')
  await choose(phone, /哪段时间冲刺/)
  await phone.press('下一页')
  await front.getByLabel(/您的手机号/).fill('13800001111')
  await choose(phone, /您所在的地区/, '山西省')
  // It opens where it stands, and says so.
  const region = front.getByRole('button', { name: /您所在的地区/ })
  await region.click()
  await expect(front.getByRole('dialog').getByRole('status')).toHaveText(/^山西省.+市/)
  // Going back closes the open dialog and stays in the survey, as the next steps show.
  await page.goBack()
  await choose(phone, /您所在的地区/)
  await phone.press('提交')
  await expect(page.getByText('第1页,您最常用题库的哪些功能？（最多选三项）,不能大于3项')).toBeVisible()

  await page.goBack()
  await front.getByRole('button', { name: '用户调研问卷' }).click()
  await phone.press('开始填写')
  await page.reload()
  // The phone number is on the third page, so finding it right after the reload shows that the
  // place was kept as well as the answer.
  await expect(front.getByLabel(/您的手机号/)).toHaveValue('13800001111')
  await expect(front.getByRole('button', { name: /您所在的地区/ })).toContainText('山西省')
  await phone.press('上一页')
  await phone.press('上一页')
  await front.getByLabel('历年真题').uncheck()
  await phone.press('下一页')
  await phone.press('下一页')
  await phone.press('提交')
  await expect(page.getByText('第2页,您每周做题几小时？,请输入正确的格式')).toBeVisible()
  await phone.press('上一页')
  await front.getByLabel(/每周做题几小时/).fill('6')
  await phone.press('下一页')
  await phone.press('提交')
  await expect(front.getByText('问卷到此结束，感谢您的参与！')).toBeVisible()
  await page.goBack()
  await phone.expectPage(BANK)
  // An absent button counts as hidden at once. Without waiting for the network to fall quiet the
  // check could pass before the invitation had a chance to appear.
  await page.waitForLoadState('networkidle')
  await expect(front.getByRole('button', { name: '用户调研问卷' })).toBeHidden()
  // The pattern wants 章节练习 followed directly by 模拟考试, so the unticked 历年真题 must not have been
  // handed in.
  await phone.atDesk((desk) =>
    expect(desk.getByRole('listitem').filter({ hasText: account })).toContainText(/（最多选三项） 章节练习、模拟考试、错题本.*在哪里做题？ 地铁.*山西省/),
  )
})
