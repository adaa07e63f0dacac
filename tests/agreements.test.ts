import type { Locator } from '@playwright/test'
import type { Who } from '../demo/data/members'
import { expect, test, type Phone } from './phone'

const STUDY = '/views/study/study'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const AGREEMENTS = '/packages/me/views/agreement'
const LIST = `${AGREEMENTS}/agreement`
const FORM = `${AGREEMENTS}/writeinfo/writeinfo`
const SIGNED = `${AGREEMENTS}/signSuc/signSuc`

const COURSE = '《建设工程造价案例分析》历年真题解析班'

/** One red point. */
const POINT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='

const entry = ({ front }: Phone, course: string): Locator => front.getByRole('article').filter({ hasText: course })
const courseCard = ({ front }: Phone, course: string): Locator => front.locator('.my-course-card').filter({ hasText: course })

async function openAs(phone: Phone, who: Who, address: string): Promise<void> {
  await phone.signInAs(who)
  await phone.open(address)
  const warning = phone.page.getByRole('button', { name: '我已了解' })
  await phone.page.addLocatorHandler(warning, () => warning.click())
}

/** From the course that waits for it to the form for the signer. */
async function acceptAgreement(phone: Phone): Promise<void> {
  await openAs(phone, 'daily', STUDY)
  await courseCard(phone, COURSE).click()
  await phone.expectPage(LIST)
  await entry(phone, COURSE).getByRole('button', { name: '去签署' }).click()
  await expect(phone.front.getByRole('heading', { name: '第三条' })).toBeVisible()
  await phone.press('我已阅读并同意')
  await phone.expectPage(FORM)
  await phone.front.getByLabel('真实姓名').fill('江禾')
  await phone.front.getByLabel('联系方式').fill('13800001111')
}

test('a course opens as soon as its agreement is signed, which needs a number that can be one', async ({ page, phone }) => {
  await acceptAgreement(phone)
  await phone.front.getByLabel('身份证号').fill('430104199213041234')
  await phone.press('提交')
  await expect(page.getByText('请输入正确的身份证号码')).toBeVisible()
  await phone.front.getByLabel('身份证号').fill(' 43010419921204123x ')
  await phone.press('提交')

  await phone.expectPage(SIGNED)
  await expect(phone.front.getByText('签署成功！')).toBeVisible()
  await expect(phone.front.getByText('43010419921204123x')).toBeVisible()
  expect(page.url()).not.toMatch(/4301|1380|%E6%B1%9F/)
  await phone.press('开始学习')
  await phone.expectPage(PLAY)
  for (const path of [SIGNED, LIST, STUDY]) {
    await page.goBack()
    await phone.expectPage(path)
  }
  await courseCard(phone, COURSE).click()
  await phone.expectPage(PLAY)
})

test('a signature whose answer got lost counts, once', async ({ page, phone }) => {
  await acceptAgreement(phone)
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  let sent = 0
  await page.route('**/agreement/signAgreement?*', async (route) => {
    if (sent++) return route.continue()
    await route.fetch()
    return route.abort()
  })
  await phone.press('提交')
  await phone.expectPage(SIGNED)
  expect(sent).toBe(2)

  await page.goBack()
  await phone.press('已签署')
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  await phone.press('待签署')
  await expect(phone.front.getByText('您还没有签署任何电子协议')).toBeVisible()
})

/** What the school's office says to the application, in a window of its own. */
async function decide({ page }: Phone, course: string, answer: string): Promise<void> {
  const desk = await page.context().newPage()
  await desk.goto('/demo')
  await desk.getByRole('listitem').filter({ hasText: course }).filter({ hasText: '13800002222' }).getByRole('button', { name: answer }).click()
  await desk.close()
}

/** From the list of what is signed, and back to it. */
async function apply(phone: Phone, course: string, files: number): Promise<void> {
  const { page, front } = phone
  await entry(phone, course).getByRole('button', { name: '申请重学' }).click()
  await front.getByLabel('手机号码').fill('13800002222')
  const chooser = page.waitForEvent('filechooser')
  await phone.press('上传图片')
  await page.getByRole('button', { name: '是', exact: true }).click()
  const picture = (name: number) => ({ name: `${name}.png`, mimeType: 'image/png', buffer: Buffer.from(POINT, 'base64') })
  await (await chooser).setFiles(Array.from({ length: files }, (_, index) => picture(index)))
  // They may still be on their way.
  await phone.press('提交申请')
  await phone.expectPage(LIST)
}

test('who applies to study a course anew hears what the school says; granted, the expired course plays', async ({ page, phone }) => {
  const [refused, granted] = ['《建筑工程管理与实务》历年真题解析班', '《建设工程造价案例分析》历年真题解析班']
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await openAs(phone, 'signer', `${LIST}?active=0`)
  await page.route('**/common/uploadIcon', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 700))
    await route.continue()
  })
  await apply(phone, refused, 4)
  await entry(phone, refused).getByRole('button', { name: '审核中' }).click()
  await expect(phone.front.getByRole('button', { name: /^查看图片/ })).toHaveCount(3)
  await page.goBack()
  await decide(phone, refused, '不同意')
  await phone.press('已签署')
  await expect(entry(phone, refused).getByRole('button', { name: '审核失败' })).toBeVisible()

  await apply(phone, granted, 1)
  await decide(phone, granted, '同意重学')
  await phone.press('已签署')
  await expect(entry(phone, granted)).toContainText('已申请重学')
  await phone.open(STUDY)
  await courseCard(phone, granted).click()
  await phone.expectPage(PLAY)
})
