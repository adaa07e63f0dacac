/*
 * Shared addresses, locators and calls for tests of a shopper's orders. openOrders has to come
 * before ask, which reads the token from the page's localStorage and sends it with a request of
 * its own, outside the app. numbers builds on ask and covers the first 50 orders of a type.
 */
import type { Locator } from '@playwright/test'
import type { Phone } from './phone'
import { SHOP } from './shopping'

/** What journeys through a member's orders share. */

export const ORDERS = `${SHOP}/users/order_list/index`
export const DETAILS = `${SHOP}/order_details/index`

export const cards = ({ front }: Phone): Locator => front.getByRole('article')
export const counter = ({ front }: Phone, state: string): Locator => front.getByRole('navigation', { name: '订单状态' }).getByRole('button', { name: state })

export async function openOrders(phone: Phone, address: string = ORDERS): Promise<void> {
  await phone.signInAs('shopper')
  await phone.open(address)
}

/** What the shop's own service answers the member. */
export async function ask({ page }: Phone, call: string, params: Record<string, string | number> = {}) {
  // The token is stored as JSON, hence the parsing. Without a sign-in the header would read Bearer
  // null.
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('token')!))
  const answer = await page.request.get(`/api-shop/front/${call}`, { params, headers: { Authorization: `Bearer ${token}` } })
  return (await answer.json()).data
}

/** In the order of the list. */
export const numbers = async (phone: Phone, type: number): Promise<string[]> =>
  (await ask(phone, 'order/getOrderList', { type, page: 1, limit: 50 })).list.map(({ orderId }: { orderId: string }) => orderId)
