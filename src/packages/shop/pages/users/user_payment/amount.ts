const MOST = 50000

/** What was typed, up to the first character that is no digit: the shop takes whole yuan. */
export const wholeYuan = (typed: string): string => (/^\d*/.exec(typed.trim())?.[0] ?? '').replace(/^0+(?=\d)/, '')

/** Why such an amount can't be paid in; empty when it can. */
export function amountFault(money: string): string {
  if (!money) return '充值金额必须为数字'
  if (!Number(money)) return '充值金额不能为0'
  return Number(money) > MOST ? `充值金额最大值为${MOST}` : ''
}
