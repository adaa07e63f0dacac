/** What can be recharged at one tap, and what comes on top; in yuan. */
export const quotas = [
  { id: 1, price: 50, bonus: 0 },
  { id: 2, price: 100, bonus: 5 },
  { id: 3, price: 200, bonus: 15 },
  { id: 4, price: 500, bonus: 50 },
]

export const rechargeNotes = [
  '充值后余额不能提现，可用于购买课程、题库会员和商城商品',
  '赠送金额与充值金额同时到账',
  '如长时间未到账，请联系客服并提供支付凭证',
]

/** A change of somebody's balance in earlier days. */
export interface FormerBooking {
  ago: number
  title: string
  /** In yuan. */
  amount: number
}

const bought = ['购买历年真题', '购买活页本', '购买荧光笔', '购买答题卡铅笔', '购买考点速查手册']

/** The newest first; a day of it goes on over the end of a page. */
export const longBill: FormerBooking[] = Array.from({ length: 48 }, (_, index) =>
  index % 8 === 7
    ? { ago: 32 + Math.floor(index / 6), title: '余额充值', amount: 200 }
    : { ago: 32 + Math.floor(index / 6), title: bought[index % bought.length]!, amount: -(9.9 + (index % 7) * 5) },
)
