import { accountingDrills, type Drill } from './accounting-drills'
import { accountingPractice } from './accounting-practice'
import { constructionEconomics } from './construction-economics'
import type { PointPlan } from './write'

export interface Bank {
  tree: PointPlan[]
  drills?: Drill[]
}

/** By subject. */
export const banks: Record<number, Bank> = {
  14011: { tree: accountingPractice, drills: accountingDrills },
  11011: { tree: constructionEconomics },
}

/** Whose questions the other majors of a category share, subject by subject. */
export const sharedBanks: Record<number, number[]> = {
  11: [11011],
  14: [14011],
}
