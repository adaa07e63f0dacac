import type { Locator } from '@playwright/test'
import { expect, type Phone } from './phone'

/** What journeys through the shop's checkout share. */

export const SHOP = '/packages/shop/pages'
export const GOODS = `${SHOP}/goods_details/index`
export const CHECKOUT = `${SHOP}/users/order_confirm/index`
export const ADDRESSES = `${SHOP}/users/user_address_list/index`
export const RESULT = `${SHOP}/order_pay_status/index`
export const ALIPAY_RESULT = `${SHOP}/users/alipay_return/alipay_return`

/** From a book's page to its checkout. */
export async function buy(phone: Phone, pieces = 1): Promise<void> {
  await phone.open(`${GOODS}?id=2001`)
  await phone.press('立即购买')
  const choice = phone.front.getByRole('dialog', { name: '选择规格' })
  for (let more = 1; more < pieces; more++) await choice.getByRole('button', { name: '增加' }).click()
  await choice.getByRole('button', { name: '立即购买' }).click()
  await phone.expectPage(CHECKOUT)
}

/** In the form of an address; the district may be left as it comes. */
export async function chooseRegion(phone: Phone, ...names: string[]): Promise<void> {
  await phone.front.getByRole('button', { name: '所在地区' }).click()
  const picker = phone.page.getByRole('dialog', { name: '选择地址' })
  for (const name of names) await picker.getByRole('button', { name, exact: true }).click()
  await picker.getByRole('button', { name: '确定' }).click()
  await expect(picker).toBeHidden()
}

/** The shop answers that call, and with that the phone enters a tunnel. */
export async function loseNetworkAfter({ page }: Phone, call: string): Promise<void> {
  await page.route(call, async (route) => {
    await route.fulfill({ response: await route.fetch() })
    await page.context().setOffline(true)
  })
}

/** It asks the learner to pay. */
export const wallet = ({ page }: Phone): Locator => page.getByRole('dialog', { name: /^(微信支付|支付宝) ¥/ })
export const inWallet = (phone: Phone, name: string): Promise<void> => wallet(phone).getByRole('button', { name, exact: true }).click()
