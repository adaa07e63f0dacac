import type { Major } from '../data/majors'
import { tiersFor, type Tier } from '../data/memberships'
import { number } from '../fields'
import { toCents } from '../money'
import { findMajor } from '../school/catalogue'

/** What the shop sells of the question bank: for each exam its tiers, and of these each subject, or the whole exam, for a period. */

export interface TierItem {
  id: number
  period: string
  months: number
  name: string
  subjects: number[]
  /** In yuan, as is the former price. */
  price: number
  otPrice: number
}

export interface MajorTier extends Tier {
  /** As a product. */
  id: number
  major: Major
  items: TierItem[]
}

const FIRST_ID = 800_000_000

function itemsOf(id: number, major: Major, { covers, periods, price }: Tier): TierItem[] {
  const whole = { name: major.majorName, subjects: major.subjects.map(({ subjectId }) => subjectId) }
  const things = covers === 'major' ? [whole] : major.subjects.map(({ subjectId, subjectName }) => ({ name: subjectName, subjects: [subjectId] }))
  const items = periods.flatMap(([period, months, share]) =>
    things.map((thing) => ({ ...thing, period, months, price: toCents(price * share) / 100, otPrice: Math.ceil(price * share * 1.4) })),
  )
  return items.map((item, index) => ({ ...item, id: id * 100 + index + 1 }))
}

export function tiersOf(major: Major): MajorTier[] {
  return tiersFor(major.majorId).map((tier, index) => {
    const id = FIRST_ID + major.majorId * 10 + index
    return { ...tier, id, major, items: itemsOf(id, major, tier) }
  })
}

/** The one that this product is. */
export function findTier(id: number): MajorTier | undefined {
  const major = id > FIRST_ID && findMajor(Math.floor((id - FIRST_ID) / 10))
  return major ? tiersOf(major).find((tier) => tier.id === id && tier.items.length) : undefined
}

/** Of what is sold, by the number of its SKU. */
export function findTierItem(skuId: unknown): (TierItem & { tier: MajorTier }) | undefined {
  const tier = findTier(Math.floor(number(skuId) / 100))
  const item = tier?.items.find(({ id }) => id === number(skuId))
  return item && { ...item, tier: tier! }
}

export const tierPicture = ({ covers }: Tier): string => `/static/images/vip/${covers}.svg`
