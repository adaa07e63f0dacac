/*
 * Runs calls of the order services against a shop that answers with code 200 but no usable data,
 * and expects each to reject with `UNANSWERED`.
 */
import { UNANSWERED } from '@/calls'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import { getOrderDetail } from './my-orders'
import { loadPreOrderApi, orderCreate, orderPay, postOrderComputed, preOrderApi, type NewOrder, type PayRequest } from './order'

const calls = {
  preOrderApi: () => preOrderApi({ preOrderType: 'buyNow', orderDetails: [] }),
  loadPreOrderApi,
  postOrderComputed: () => postOrderComputed({} as NewOrder),
  orderCreate: () => orderCreate({} as NewOrder),
  orderPay: () => orderPay({} as PayRequest),
  getOrderDetail,
}

test.each(Object.entries(calls))('%s counts an answer that says nothing as none', async (_, call) => {
  setActivePinia(createPinia())
  installPages([])
  // A missing record and one without its needed field, such as `payFee`, must both reject;
  // otherwise callers would carry on with undefined.
  for (const data of [null, {}]) {
    vi.stubGlobal('fetch', () => Promise.resolve(Response.json({ code: 200, data })))
    await expect(call()).rejects.toBe(UNANSWERED)
  }
})
