import { rememberOfMember, type Member } from '../account/members'
import { dateTimeText, daysFromNow } from '../dates'
import { toCents } from '../money'

export const REFUSED = -1
export const ASKED = 0
export const PAID = 1

/** Commission that a promoter wants to have paid out. */
export interface Withdrawal {
  id: number
  /** In cents. */
  amount: number
  status: typeof REFUSED | typeof ASKED | typeof PAID
  time: string
  answeredAt: string
  /** Where to, as the shop's staff reads it. */
  account: string
}

/** The newest last. */
export const withdrawals = rememberOfMember('withdrawals', ({ withdrawals = [] }): Withdrawal[] =>
  withdrawals.toReversed().map(([ago, amount, status], index) => ({
    id: index + 1,
    amount: toCents(amount),
    status,
    time: dateTimeText(daysFromNow(-ago, '20:15')),
    answeredAt: status ? dateTimeText(daysFromNow(1 - ago, '10:30')) : '',
    account: '微信',
  })),
)

export const askWithdrawal = (member: Member, amount: number, account: string): void =>
  void withdrawals(member).push({
    id: withdrawals(member).length + 1,
    amount,
    account,
    status: ASKED,
    time: dateTimeText(new Date()),
    answeredAt: '',
  })

/** The shop's staff has paid it, or won't. */
export const answerWithdrawal = (withdrawal: Withdrawal, status: typeof REFUSED | typeof PAID): void =>
  void Object.assign(withdrawal, { status, answeredAt: dateTimeText(new Date()) })
