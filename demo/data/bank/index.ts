import { accountingDrills } from './accounting-drills'
import { accountingPractice } from './accounting-practice'
import { bookkeeping } from './bookkeeping'
import { buildingPractice } from './building-practice'
import { constructionDrills } from './construction-drills'
import { constructionEconomics } from './construction-economics'
import { constructionLaw } from './construction-law'
import { economicLaw } from './economic-law'
import { health } from './health'
import { classicalChinese, earlyLiterature, foreignLiterature, lateLiterature, linguistics } from './literature'
import { management } from './management'
import { medicine } from './medicine'
import { projectManagement } from './project-management'
import { publicCourse } from './public-course'
import { publishing } from './publishing'
import { teaching } from './teaching'
import type { Drill, PointPlan } from './write'

export interface Bank {
  tree: PointPlan[]
  drills?: Drill[]
}

/** No subject of its own: each year's public course has the same questions. */
const PUBLIC_COURSE = 20

/** By subject. */
export const banks: Record<number, Bank> = {
  21: { tree: bookkeeping, drills: accountingDrills },
  11011: { tree: constructionEconomics, drills: constructionDrills },
  11012: { tree: projectManagement },
  11013: { tree: constructionLaw },
  11014: { tree: buildingPractice },
  12011: { tree: teaching },
  12012: { tree: teaching },
  12013: { tree: teaching },
  // What people officers, social workers and lawyers have in common: the law of contracts of employment.
  12021: { tree: [economicLaw[0]!, economicLaw.at(-1)!] },
  12051: { tree: publishing },
  12052: { tree: publishing },
  13011: { tree: medicine },
  14011: { tree: accountingPractice, drills: accountingDrills },
  14012: { tree: economicLaw },
  16011: { tree: health },
  [PUBLIC_COURSE]: { tree: publicCourse },
  4311011: { tree: classicalChinese },
  4311012: { tree: foreignLiterature },
  4311013: { tree: earlyLiterature },
  4311014: { tree: lateLiterature },
  4311015: { tree: linguistics },
  4312021: { tree: management },
  4312022: { tree: management },
  4312023: { tree: management },
  4312024: { tree: management },
}

/** Whose questions the other majors of a category share, subject by subject. */
export const sharedBanks: Record<number, number[]> = {
  11: [11011, 11012, 11013, 11014],
  12: [12021],
  13: [13011],
  14: [14011, 14012],
  15: [11014, 11013],
  16: [16011],
  20: [PUBLIC_COURSE],
}
