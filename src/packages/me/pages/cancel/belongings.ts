/*
 * Asks four services at once for what a member still has, and joins whatever is more than nothing
 * into one line of text.
 */
import { ifRefused } from '@/calls'
import { isIos } from '@/runtime'
import { getMember } from '@/services/account/session'
import { getLotteryTypeData, isParcel } from '@/services/shop/lottery'
import { orderData } from '@/services/shop/my-orders'
import { getMemberAccount } from '@/services/shop/study-coins'
import type { Id } from '@/utils/ids'

/** All that a member loses with the account, in their words. */
export async function belongingsOf(userId: Id): Promise<string> {
  // The member's own data has no `catch`: if it fails, the whole promise rejects. The other three
  // hand their failure to `ifRefused`, and what is read from them below allows for a missing
  // answer.
  const [{ nowMoney, brokeragePrice, integral }, coins, orders, lottery] = await Promise.all([
    getMember(),
    getMemberAccount({ userId }).catch(ifRefused),
    orderData().catch(ifRefused),
    getLotteryTypeData().catch(ifRefused),
  ])
  const amounts: [amount: unknown, words: string][] = [
    // An iPhone is told its coins in place of the balance.
    isIos() ? [1, '其他设备上的余额'] : [nowMoney, `余额¥${nowMoney}`],
    [brokeragePrice, `佣金¥${brokeragePrice}`],
    [coins?.studyCoin, `学币${coins?.studyCoin}`],
    [integral, `积分${integral}`],
    [Number(orders?.unShippedCount) || orders?.receivedCount, '未收到的商品'],
    [lottery?.userRecord.filter(isParcel).length, '未收到的奖品'],
    [1, '课程和学习记录'],
  ]
  // Undefined becomes NaN, which is not above 0, so an unknown amount drops out like a zero. A
  // balance of 12.5 with nothing else gives 余额¥12.5、课程和学习记录, as the last entry has a fixed 1.
  return amounts.flatMap(([amount, words]) => (Number(amount) > 0 ? words : [])).join('、')
}
