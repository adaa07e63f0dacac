/*
 * Checks the plain pages that stand beside the app, opened by their own addresses, and a web view
 * inside the app that sends it a message. Names given in an address must show up literally, the
 * payment page must enforce its limits, and a finished sign-up must leave nothing typed behind.
 */
import { expect, newNumber, test } from './phone'

const PAGES = '/mobile/hybrid/html'

for (const path of ['userserv', 'userserv.html', 'crm/userserv.html']) {
  test(`the user agreement at ${path} names the school of its address, as plain text`, async ({ page }) => {
    // `%3Cb%3E` is `<b>` encoded. Put in as markup it would vanish from the text, so the sentence
    // is looked for with the tag in it.
    await page.goto(`${PAGES}/${path}?deptName=%3Cb%3E远航`)
    await expect(page.getByText('欢迎您使用<b>远航的学习服务')).toBeVisible()
    await page.goto(`${PAGES}/${path}`)
    await expect(page.getByText('欢迎您使用网校的学习服务')).toBeVisible()
  })
}

test('the privacy policy names school and developer', async ({ page }) => {
  // The percent sign tells whether the name is decoded just once: `100%` is no valid encoding, so
  // `decodeURIComponent` would throw on a second pass.
  await page.goto(`${PAGES}/userpro.html?deptName=${encodeURIComponent('远航 100%')}&companyName=${encodeURIComponent('清木软件')}`)
  await expect(page.getByText('欢迎您使用远航 100%的学习服务')).toBeVisible()
  await expect(page.getByText('清木软件')).toBeVisible()
})

test('a payment’s remark has at most 20 characters, and its amount is needed', async ({ page }) => {
  const alerts: string[] = []
  // With a listener present, Playwright leaves a dialog to it, and the page stands still until it
  // is answered. The messages are kept in order: first the missing amount, then the remark of 21
  // characters.
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
  await page.goto(`${PAGES}/pay/pay.html`)
  await page.getByRole('button', { name: '支付' }).click()
  await page.getByRole('button', { name: '添加备注' }).click()
  const remark = page.getByRole('textbox', { name: '备注' })
  await remark.fill('学'.repeat(21))
  await expect(page.getByText('21/20')).toBeVisible()
  await page.getByRole('button', { name: '保存' }).click()
  expect(alerts).toEqual(['请输入支付金额！', '最多输入20个字，请重新输入！'])
  await remark.fill('学'.repeat(20))
  await page.getByRole('button', { name: '保存' }).click()
  await expect(remark).toBeHidden()
  await expect(page.getByText('学'.repeat(20))).toBeVisible()
  await expect(page.getByRole('button', { name: '添加备注' })).toBeHidden()
  await page.getByRole('button', { name: '修改' }).click()
  await expect(remark).toHaveValue('学'.repeat(20))
})

test('a page in a web view tells the app something', async ({ page, phone }) => {
  page.on('dialog', (dialog) => dialog.accept())
  await phone.open('/sample/sample')
  await phone.press('打开网页')
  await phone.front.frameLocator('iframe').getByRole('button', { name: '发送消息' }).click()
  await expect(page.getByText('网页消息：message')).toBeVisible()
})

test('who has just signed up leaves no phone number to the next one', async ({ page, phone }) => {
  const number = newNumber()
  const field = page.getByPlaceholder('请输入您的手机号码')
  await page.goto(`${PAGES}/register.html?orgDeptId=1184`)
  await field.fill(number)
  await page.getByRole('button', { name: '发送验证码' }).click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await page.getByPlaceholder('请输入验证码').fill(await phone.receiveCode(number))
  await page.getByRole('button', { name: '使用手机号快捷登录/注册' }).click()
  await expect(field).toBeHidden()
  await page.reload()
  await expect(field).toHaveValue('')
})
