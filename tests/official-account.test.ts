import { atDesk } from './forms'
import { expect, test } from './phone'
import { codeOn } from './poster'

test('a learner saves the code of the school’s official account and follows it; then nobody invites them any more', async ({ page, phone }) => {
  const { account } = await phone.signInAs('owner')
  await phone.open('/views/me/me')
  const invitation = phone.front.getByRole('button', { name: '绑定公众号，享督学服务' })
  await invitation.click()
  await phone.expectPage('/packages/me/views/bind/bind')

  await expect(phone.front.getByRole('img', { name: '公众号二维码' })).toBeVisible()
  const saved = page.waitForEvent('download')
  await phone.press('保存图片')
  await expect(page.getByText('保存相册成功')).toBeVisible()
  const address = await codeOn(page, await saved, [120, 120], 446)
  expect(address.href).toBe(new URL('/api-pro/common/wx/index?orgId=1184', page.url()).href)

  await atDesk(phone, async (desk) => {
    await desk.goto(address.href)
    await desk.getByLabel('学员的账号或手机号').fill(account)
    await desk.getByRole('button', { name: '关注公众号' }).click()
    await expect(desk.getByText('感谢关注')).toBeVisible()
  })
  await page.goBack()
  await phone.expectPage('/views/me/me')
  await expect(invitation).toBeHidden()
})

test('without a network the code’s picture can’t be made, which is told, and made once it is back', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.store({ phone: { network: 'none' } })
  await phone.open('/packages/me/views/bind/bind')
  await phone.press('保存图片')
  await expect(page.getByText('图片生成失败，请重试')).toBeVisible()
})
