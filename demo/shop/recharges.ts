import { members, type Member } from '../account/members'
import { quotas } from '../data/wallet'
import { number, text } from '../fields'
import { toCents } from '../money'
import { newNumber } from '../numbers'
import { Refusal, remember, type Call } from '../topic'
import type { PurseName } from './order-record'
import { book, purseOn, RECHARGED } from './wallet'

/** Money that members want to have in their balance. */
export interface Recharge {
  number: string
  userId: number
  purse: PurseName
  /** In cents. */
  price: number
  bonus: number
  /** The payment provider's word has come. */
  isPaid: boolean
}

/** In yuan. */
const HIGHEST = 50_000

export const recharges = remember('recharges', () => new Map<string, Recharge>())

/** One's own amount is whole; that of a quota comes from the shop's records, whatever the call says. */
function amountOf({ data }: Call): Pick<Recharge, 'price' | 'bonus'> {
  const id = number(data.rechar_id)
  const quota = quotas.find((quota) => quota.id === id)
  if (id && !quota) throw new Refusal(500, '充值套餐不存在')
  if (quota) return { price: toCents(quota.price), bonus: toCents(quota.bonus) }
  if (!/^\d+$/.test(text(data.price))) throw new Refusal(500, '充值金额必须为整数')
  const price = number(data.price)
  if (!price) throw new Refusal(500, '充值金额不能为0')
  if (price > HIGHEST) throw new Refusal(500, `充值金额最大值为${HIGHEST}`)
  return { price: toCents(price), bonus: 0 }
}

export function newRecharge(call: Call, { userId }: Member): Recharge {
  const recharge = { ...amountOf(call), number: newNumber(call), userId, purse: purseOn(call), isPaid: false }
  recharges(call).set(recharge.number, recharge)
  return recharge
}

/** The payment provider says so until it is heard, so only the first time counts. */
export function credit(call: Call, recharge: Recharge): void {
  if (recharge.isPaid) return
  recharge.isPaid = true
  const member = members(call).get(recharge.userId)!
  book(member, recharge.purse, RECHARGED, recharge.price)
  if (recharge.bonus) book(member, recharge.purse, '充值赠送', recharge.bonus)
}
