/*
 * These journeys concern one page that offers a picture with a code on it. The first saves the
 * picture, lets codeOn read the address out of the code, visits that address at a desk with the
 * same account, and finds the invitation gone on return. The second shows that the picture is made
 * even when its background fails to load, and that without a network a message comes in its place.
 */
import { expect, test } from './phone'
import { codeOn } from './poster'

const BIND = '/packages/me/views/bind/bind'
/** Where it stands on the picture, and how large it is. */
const CODE = [[120, 120], 446] as [number[], number]

test('a learner saves the code of the school’s official account and follows it; then nobody invites them any more', async ({ page, phone }) => {
  const { account } = await phone.signInAs('owner')
  await phone.open('/views/me/me')
  const invitation = phone.front.getByRole('button', { name: '绑定公众号，享督学服务' })
  await invitation.click()
  await phone.expectPage(BIND)

  await expect(phone.front.getByRole('img', { name: '公众号二维码' })).toBeVisible()
  // The listener has to stand before the press; a download that began earlier would be missed.
  const saved = page.waitForEvent('download')
  await phone.press('保存图片')
  await expect(page.getByText('保存相册成功')).toBeVisible()
  const address = await codeOn(page, await saved, ...CODE)
  expect(address.href).toBe(new URL('/api-pro/common/wx/index?orgId=1184', page.url()).href)

  await phone.atDesk(async (desk) => {
    await desk.goto(address.href)
    await desk.getByLabel('学员的账号或手机号').fill(account)
    await desk.getByRole('button', { name: '关注公众号' }).click()
    await expect(desk.getByText('感谢关注')).toBeVisible()
  })
  await page.goBack()
  await phone.expectPage('/views/me/me')
  await expect(invitation).toBeHidden()
})

test('the picture has its code without its background, too; where none can be made it says so', async ({ page, phone }) => {
  await page.route('**/bind/poster.svg', (route) => route.abort())
  await phone.signInAs('owner')
  await phone.open(BIND)
  await expect(page.getByText('海报背景加载失败')).toBeVisible()
  const saved = page.waitForEvent('download')
  await phone.press('保存图片')
  expect((await codeOn(page, await saved, ...CODE)).search).toBe('?orgId=1184')

  await phone.store({ phone: { network: 'none' } })
  await phone.open(BIND)
  // Checked before the press, so that the message below is known to come from the press and not
  // from opening the page.
  await expect(page.getByText('图片生成失败，请重试')).toBeHidden()
  await phone.press('保存图片')
  await expect(page.getByText('图片生成失败，请重试')).toBeVisible()
})
