/*
 * Creates a person through the demo's own route, signs them in with a password and returns
 * functions that shop with their token and school. Buying has a fixed order: the pre-order's
 * number is needed to create the order, and the order's number to pay for it. The lines to buy are
 * passed in by the test.
 */
import { PASSWORD, type Who } from '../data/members'
import { ask, askToken } from '../testing'

/** For tests: what is bought, and by whom. */

export const BOOK = { productId: 2001, attrValueId: 200101, productNum: 2 }
export const SCARCE = { productId: 2101, attrValueId: 210103, productNum: 2 }
export const PENCILS = { productId: 2102, attrValueId: 2102, productNum: 1 }
export const COURSE = { productId: 7_000_110_102, attrValueId: 700_011_010_201, productNum: 1 }

/** Somebody like that person, who buys from the shop. */
export async function customer(who: Who) {
  const { body: person } = await ask('POST /demo/people', { like: who })
  const orgId = person.schools[0]
  const { access_token: token, user_id: userId } = await askToken({ grant_type: 'password', userName: person.account, password: PASSWORD }, { orgId })
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token, orgId })).body
  // So `get('user')` asks for `GET /api-shop/front/user`.
  const [get, post] = ['GET', 'POST'].map((method) => (path: string, data?: object) => send(`${method} /api-shop/front/${path}`, data)) as [
    typeof send,
    typeof send,
  ]
  // Looked up once, at sign-in: an address added later has to be passed in `chosen`. Without one
  // it is 0.
  const addressId: number = (await get('user/getAddressList')).data.list[0]?.id ?? 0
  const preOrder = async (...orderDetails: object[]): Promise<string> =>
    (await post('order/preOrderApi', { preOrderType: 'buyNow', orderDetails })).data?.preOrderNo
  const choices = { addressId, couponId: 0, useIntegral: false, shippingType: 1, payType: 'weixin', mark: '', storeId: 0 }
  // `chosen` is spread last, so it can replace any default, even the pre-order's number.
  const order = (preOrderNo: string, chosen: object = {}) => post('order/orderCreate', { ...choices, preOrderNo, ...chosen })
  // Takes one line or several. An answer without data gives undefined instead of throwing.
  const buy = async (lines: object | object[], chosen?: object): Promise<string> => (await order(await preOrder(...[lines].flat()), chosen)).data?.orderNo
  const payBy = (payType: string, orderNo: string, payPrice?: string) => post('order/orderPay', { orderNo, payType, payChannel: '', payPrice })
  return {
    userId: userId as number,
    send,
    get,
    post,
    preOrder,
    order,
    buy,
    payBy,
    price: async (preOrderNo: string, chosen: object = {}) => (await post('order/postOrderComputed', { ...choices, preOrderNo, ...chosen })).data,
    /** Bought and paid by a wallet; `notify`: the shop hears of it. */
    purchase: async (lines: object | object[], { notify = true, ...chosen }: { notify?: boolean; [choice: string]: unknown } = {}): Promise<string> => {
      const orderNo = await buy(lines, chosen)
      // This token stands for the payment; `send` still uses the login's.
      const { packages: token } = (await payBy('weixin', orderNo)).data.jsConfig
      await ask('POST /demo/pay', { provider: 'wxpay', token, notify })
      return orderNo
    },
    detail: async (orderNo: string) => (await get('order/getOrderDetail', { orderNo })).data,
    // Asked anew each time, so it can be compared before and after a purchase.
    balance: async () => (await get('user')).data.nowMoney,
  }
}
