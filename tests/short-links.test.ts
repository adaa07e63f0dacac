/*
 * Opens short links and checks what the learner is told at their landing page: a dialog for a
 * mini-program, a QR code with a hint, or the reason why nothing opens. The first test follows
 * named links, the second passes queries of its own to `LINK`.
 */
import { expect, test } from './phone'

const LINK = '/views/homes/index/index'

test('a short link leads on into WeChat: a mini-program, or a code to scan', async ({ page, phone }) => {
  await phone.follow('短链：企业小程序')
  await phone.press('点击打开小程序')
  await expect(page.getByRole('dialog', { name: '打开小程序 wx-routine-1184' })).toBeVisible()

  await phone.follow('短链：门店导购活码')
  await expect(phone.front.getByRole('heading', { name: '门店导购活码' })).toBeVisible()
  await expect(phone.front.getByAltText('二维码')).toBeVisible()
  await expect(phone.front.getByText('长按二维码保存后，使用微信扫一扫打开')).toBeVisible()

  await phone.follow('短链：公众号文章')
  await expect(phone.front.getByAltText('二维码')).toBeVisible()
  await expect(phone.front.getByText('长按二维码打开文章')).toBeVisible()
})

test('a short link without its id, unknown, or opened without WeChat says so', async ({ page, phone }) => {
  await phone.open(LINK)
  await expect(page.getByText('无效的短链')).toBeVisible()
  for (const query of ['id=none&promotionId=7', 'id=..']) {
    await phone.open(`${LINK}?${query}`)
    await expect(page.getByText('短链不存在或已失效').first()).toBeVisible()
  }
  await phone.store({ phone: { hasWechat: false }, unionId: '' })
  await phone.open(`${LINK}?id=dg26`)
  await expect(phone.front.getByText('请在微信中打开')).toBeVisible()
  // A `unionId` left from an earlier login doesn't stand in for WeChat itself: the hint stays.
  await phone.store({ unionId: 'wx-of-an-earlier-login' })
  await phone.open(`${LINK}?id=qx29`)
  await expect(phone.front.getByRole('heading', { name: 'Kestrom教育' })).toBeVisible()
  await expect(phone.front.getByText('请在微信中打开')).toBeVisible()
  // An absence would pass at once on a page still empty, so heading and hint are awaited before.
  await expect(phone.front.getByRole('button', { name: /点击打开/ })).toHaveCount(0)
})
