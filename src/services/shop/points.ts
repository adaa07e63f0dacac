import { shopRecord, shopRows } from '@/calls'
import { useAnswer } from '@/page'
import { SHOP_CHANGED } from './changes'

interface IntegralTotals {
  /** What can be spent. */
  integral: number
  sumIntegral: number
  deductionIntegral: number
  /** In orders that wait to be paid. */
  frozenIntegral: number
}

const postIntegralUser = shopRecord<IntegralTotals>('user/postIntegralUser')

/** The member's points. While one isn't known, no number stands there that could be taken for it. */
export function usePoints(): (name: keyof IntegralTotals) => number | string {
  const totals = useAnswer(postIntegralUser, undefined, { renewedBy: [SHOP_CHANGED] })
  return (name) => (totals.data ? (totals.data[name] ?? 0) : '--')
}

export interface IntegralRecord {
  title: string
  updateTime: string
  /** The number 1 for what was gained; whatever else was spent. */
  type: unknown
  integral: number
}

/** Of one `type`, 1 for what was gained and 2 for what was spent, or of both. */
export const getIntegralList = shopRows<IntegralRecord>('user/getIntegralList')
