/*
 * Calls the shop service for a member's money: the balance, its records, the amounts on offer for
 * a recharge, and the payments that start one. Those are plain requests, while `transferIn` hands
 * its request to `sendOnce` together with a way to measure the commission. That measure is
 * `spentCommission`, the commission negated.
 */
import { datedRows, requestShop, shopRecord } from '@/calls'
import { sendOnce } from '@/page'
import { Sub } from '@/utils/money'
import { changing } from './changes'
import type { JsConfig, PayChannel } from './order'
import { getSpreadInfo } from './promotion'

/** Amounts in yuan. */
export interface AccountStatistics {
  nowMoney: string
  recharge: string
  orderStatusSum: string
}

export const getuserDalance = shopRecord<AccountStatistics>('user/getuserDalance')

export type BillType = 'all' | 'expenditure' | 'income'

/**
 * Study coins use it too: `getFlowDetails` in `study-coins.ts` answers rows of this shape.
 */
export interface BillRecord {
  title: string
  add_time: string
  /** Money has come in. */
  pm: boolean
  number: string
}

export const getBillList = datedRows<BillRecord>('user/getBillList', { pm: 'number' })

export interface RechargeQuota {
  id: number
  price: string
  /** Comes on top. */
  giveMoney: string
}

export const getRechargeApi = shopRecord<{ rechargeQuota: RechargeQuota[]; rechargeAttention: string[] }>('user/getRechargeApi', {
  rechargeQuota: 'list',
  rechargeAttention: 'list',
})

interface Recharge {
  price: number | string
  /** 0 for an amount of one's own. */
  rechar_id: number
}

export const appWechat = (recharge: Recharge & { from: PayChannel; type: 0 }): Promise<{ jsConfig: JsConfig }> =>
  requestShop.post('user/appWechat', { ...recharge }, { needs: 'jsConfig' })

export const alipayFull = (recharge: Recharge & { from: 'appAliPay'; payType: 'alipay' }): Promise<{ alipayRequest: string }> =>
  requestShop.post('user/alipayFull', { ...recharge }, { needs: 'alipayRequest' })

/** What is left of the commission grows less. */
const spentCommission = async (): Promise<number> => Sub(0, (await getSpreadInfo())?.commissionCount)

/** Moves commission into the balance. */
export async function transferIn(price: number): Promise<void> {
  // A function, so that `sendOnce` decides when the request goes out. With 100 of commission and a
  // price of 30, `spentCommission` goes from -100 to -70: a rise by 30, which is what `by` says.
  const send = () => requestShop.post('user/transferIn', { price })
  const told = { maybe: '佣金可能已转入', former: '上一笔佣金已转入，请先查看余额' }
  await changing(sendOnce(['transfer'], { send, look: spentCommission, by: price, content: price, each: true, ...told }))
}
