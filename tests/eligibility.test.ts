/*
 * Drives the form that tells whether somebody may register for an exam: answers are picked in
 * dialogs, the query is sent, and a result page lists them under a verdict. The exam id is stored
 * before the form opens, because it decides which conditions are asked. `condition` finds the
 * button of one condition and `dialog` the sheet its click opens, so the two alternate. Later
 * tests put route handlers between page and server to delay, alter or break its answers.
 */
import type { Locator } from '@playwright/test'
import { dialog } from './attempts'
import { expect, test, type Phone } from './phone'

const QUERY = '/packages/exam/examQualifications/examQualifications'
const RESULT = '/packages/exam/queryMatching/queryMatching'

/**
 * The button's name runs condition, full-width colon, current answer. Matching from the start up
 * to the colon finds it whatever has been chosen. The name enters the pattern unescaped, so it
 * must hold no special characters.
 */
const condition = (phone: Phone, name: string): Locator => phone.front.getByRole('button', { name: new RegExp(`^${name}：`) })

test('who has answered every condition learns what stands in the way', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1101 })
  await phone.open(QUERY)
  await condition(phone, '最高学历').click()
  await dialog(phone).getByRole('button', { name: '大专' }).click()
  await condition(phone, '从事建设工程项目施工管理工作年限').click()
  await dialog(phone).getByRole('button', { name: '满2年' }).click()
  await phone.press('点击查询')
  await expect(page.getByText('请选择所学专业')).toBeVisible()

  await condition(phone, '所学专业').click()
  await dialog(phone).getByRole('button', { name: 'T', exact: true }).click()
  // The letter jumps to the majors whose pinyin begins with it, here tu. A check for visibility
  // would also pass for a row further down the list.
  await expect(dialog(phone).getByRole('button', { name: '土木工程' })).toBeInViewport()
  await dialog(phone).getByLabel('快速搜索').fill('安全')
  await expect(dialog(phone).getByRole('button', { name: '土木工程' })).toHaveCount(0)
  await dialog(phone).getByRole('button', { name: '安全工程' }).click()
  await phone.returnToApp()
  for (const [name, answer] of [['最高学历', '大专'], ['所学专业', '安全工程']]) await expect(condition(phone, name!)).toHaveText(answer!)

  await phone.press('点击查询')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('你暂时不符合一级建造师报名条件')).toBeVisible()
  // An array compares the whole list, so the number and order of the items count too.
  await expect(phone.front.getByRole('listitem')).toHaveText(['最高学历：大专', '所学专业：安全工程', '从事建设工程项目施工管理工作年限：满2年'])
  await expect(phone.front.getByRole('img', { name: '不符合' })).toHaveCount(1)

  await phone.front.getByRole('button', { name: '重新查询' }).first().click()
  // Only this condition is answered anew; the other two must come back with their former answers.
  await condition(phone, '从事建设工程项目施工管理工作年限').click()
  await dialog(phone).getByRole('button', { name: '满4年' }).click()
  await phone.press('点击查询')
  await expect(phone.front.getByRole('listitem')).toHaveText(['最高学历：大专', '所学专业：安全工程', '从事建设工程项目施工管理工作年限：满4年'])
  await phone.press('去刷题')
  await phone.expectPage('/packages/exam/everyDay/everyDay')
})

test('a verdict that comes after another exam was chosen is about neither', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1401, favorMajors: [{ value: 1401, label: '初级会计' }] })
  await phone.open(QUERY)
  await condition(phone, '最高学历').click()
  await dialog(phone).getByRole('button', { name: '高中' }).click()
  await condition(phone, '会计从业记录').click()
  await dialog(phone).getByRole('button', { name: '没有违规记录' }).click()
  let answer: (() => void) | undefined
  // Holds the query until the test calls `answer`, which gets its value when the request arrives
  // here.
  await page.route('**/project/applyQuery', async (route) => {
    await new Promise<void>((resolve) => (answer = resolve))
    await route.continue()
  })
  // One list of answers is missing there.
  await page.route('**/project/getProject*', async (route) => {
    const response = await route.fetch()
    const body = await response.json()
    body.data.conditions[0].contentList = null
    await route.fulfill({ response, json: body })
  })
  await phone.press('点击查询')
  // Without this wait the exam could be switched before the query was sent, and `answer` would
  // still be undefined below.
  await expect.poll(() => answer).toBeDefined()
  await phone.press('切换考试')
  await phone.press('建筑工程')
  await phone.press('一级建造师')
  await condition(phone, '最高学历').click()
  // Listening starts before the query is released, or a quick response could be missed.
  const answered = page.waitForResponse('**/project/applyQuery')
  answer!()
  await (await answered).finished()
  // The late verdict arrives while this dialog is open. It must neither lead to the result page
  // nor stop further answers.
  await dialog(phone).getByRole('button', { name: '关闭' }).click()
  await condition(phone, '所学专业').click()
  await dialog(phone).getByRole('button', { name: '土木工程' }).click()
  await phone.expectPage(QUERY)
  expect(await phone.stored('result')).toBe(null)
})

test('another exam has conditions of its own; what can’t be asked for keeps the answers', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1401 })
  await phone.open(QUERY)
  await condition(phone, '最高学历').click()
  await dialog(phone).getByRole('button', { name: '高中' }).click()
  await condition(phone, '会计从业记录').click()
  await dialog(phone).getByRole('button', { name: '没有违规记录' }).click()
  await page.route('**/project/applyQuery', (route) => route.abort())
  await phone.press('点击查询')
  await expect(page.getByRole('status').filter({ hasText: /网络/ })).toBeVisible({ timeout: 10_000 })
  // No condition is answered again after the failure, so the second query can succeed only with
  // the answers that were kept.
  await page.unroute('**/project/applyQuery')
  await phone.press('点击查询')
  await expect(phone.front.getByText('你符合初级会计报名条件，快去报名吧！')).toBeVisible()
})
