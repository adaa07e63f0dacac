import type { Member } from '../account/members'
import { toYuan } from '../money'
import type { Call } from '../topic'
import { ASKED, ordersOf } from './orders'
import { unheard } from './payments'
import { commissionOf } from './promotion'
import { recharges } from './recharges'
import { wallet } from './wallet'
import { ASKED as TO_PAY, withdrawals } from './withdrawals'

/** What a member would lose with their account: money on its way, and what is theirs to spend. Undefined when there is none. */
export function openMoney(call: Call, member: Member): string | undefined {
  const orders = [...ordersOf(member).values()]
  const isOwn = ({ orderNo }: { orderNo: string }): boolean => ordersOf(member).has(orderNo) || recharges(call).get(orderNo)?.userId === member.userId
  const { money, coins } = wallet(member)
  const commission = commissionOf(call, member)
  const open: [boolean, string][] = [
    [withdrawals(member).some(({ status }) => status === TO_PAY), '您的佣金提现正在处理'],
    [orders.some(({ refund }) => refund.status === ASKED), '您的退款正在处理'],
    [unheard(call).some(isOwn), '您有一笔付款正在确认'],
    [orders.some(({ isHeld }) => isHeld), '您参加的拼团还没有结束'],
    [money.balance > 0, `您还有余额￥${toYuan(money.balance)}`],
    [coins.balance > 0, `您还有学币${toYuan(coins.balance)}`],
    [commission > 0, `您还有佣金￥${toYuan(commission)}`],
  ]
  return open.find(([isOpen]) => isOpen)?.[1]
}
