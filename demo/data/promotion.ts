/** Somebody whom a member has brought to the school, and what they have paid since. They are only names. */
export interface Friend {
  /** Days since they joined. */
  ago: number
  /** The amounts in yuan. */
  orders?: [ago: number, paid: number][]
  friends?: Friend[]
}

/** What a promoter has asked to be paid: in yuan, with its `status`. */
export type FormerWithdrawal = [ago: number, amount: number, status: -1 | 0 | 1]

const prices = [59, 128, 365, 39.9, 980, 86]

/** The newest first; their orders reach back over months. */
export const manyFriends: Friend[] = Array.from({ length: 24 }, (_, place) => {
  const ago = 2 + place * 5
  const count = place % 4
  return {
    ago,
    orders: Array.from({ length: count }, (_, index) => [Math.floor((ago * (count - index)) / (count + 1)), prices[(place + index) % prices.length]!]),
    friends: place % 5 === 3 ? [{ ago: ago - 4, orders: [[ago - 6, 199]] }, { ago: ago - 9 }] : [],
  }
})

export const banks = ['中国工商银行', '中国农业银行', '中国银行', '中国建设银行', '交通银行', '招商银行', '中国邮政储蓄银行']

/** The smallest amount that is paid out, in yuan. */
export const LEAST_WITHDRAWAL = 50

/** What the posters with a promoter's code say. */
export const posterWords = [['备考路上', '有人同行'], ['每天一小时', '离证书更近'], ['好课程', '一起学'], ['碎片时间', '也能拿证']] as const
