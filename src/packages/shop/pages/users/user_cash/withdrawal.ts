import type { WithdrawalRequest } from '@/services/shop/promotion'
import type { Amount } from '@/utils/money'

export const channels = [
  { value: 'bank', label: '银行卡', account: '持卡人', missing: '请填写持卡人姓名' },
  { value: 'weixin', label: '微信', account: '微信号', missing: '请填写微信号' },
  { value: 'alipay', label: '支付宝', account: '支付宝账号', missing: '请填写账号' },
] as const

/** What was typed, as far as it is an amount with at most two decimals. */
export const amountIn = (typed: string): string => /^\d*(\.\d{0,2})?/.exec(typed.trim())![0]

/** Why commission can't be withdrawn so; empty when it can. */
export function faultOf({ extractType, name, cardum, bankName, money }: WithdrawalRequest, minPrice: Amount = 0): string {
  if (!name) return channels.find(({ value }) => value === extractType)!.missing
  if (extractType === 'bank' && !cardum) return '请填写卡号'
  if (extractType === 'bank' && !bankName) return '请选择银行'
  if (amountIn(money) !== money) return '提现金额保留2位小数'
  if (!Number(money)) return '请填写提现金额'
  return Number(money) < Number(minPrice) ? `提现金额不能低于${minPrice}` : ''
}
