/*
 * Builds a table that compares membership tiers: a row for each benefit, a column for the free
 * tier and one for each paid tier. Tiers and benefits are loaded side by side on every show, and
 * the table is computed from both.
 */
import { computed } from 'vue'
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { currentMajor } from '@/services/course/catalogue'
import { getBenefit, getVip, type VipBenefit, type VipProduct } from '@/services/question/membership-tiers'
import { registerModuleCustom } from '@/store/page-module'
import { sameId } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** What a tier says of a benefit. */
interface Cell {
  ishis: boolean
  value?: VipBenefit
}

/**
 * Without a tier, or with a tier that lacks the benefit, this yields ishis false and no value, so
 * the row keeps its cell.
 */
function cellOf(tier: VipProduct | undefined, { id }: VipBenefit): Cell {
  const value = rowsIn(tier?.benefitList)?.find((benefit) => sameId(benefit.id, id))
  return { ishis: Boolean(value), value }
}

export const useContrastModule = registerModuleCustom('contrastModule', () => {
  const resources = useRows(getVip, currentMajor, { covers: true })
  const benefits = useRows(getBenefit, currentMajor, { covers: true })
  const load = (): void => void Promise.all([resources.load(), benefits.load()])
  usePage().onShow(load)

  const free = computed(() => resources.rows.findLast(({ isFree }) => isFree === 'Y'))
  const paid = computed(() => resources.rows.filter(({ isFree }) => isFree === 'N'))
  // Titles and row cells both map the same paid list, so column 2 of a row belongs to title 2.
  return {
    load,
    /** One half of the table says nothing. */
    state: computed(() => ([resources.state, benefits.state].find((state) => state !== 'done') ?? 'done')),
    titleList: computed(() => paid.value.map(({ name, level }) => ({ name, level }))),
    equityList: computed(() =>
      benefits.rows.map((benefit) => ({
        ...benefit,
        freeInfo: cellOf(free.value, benefit),
        list: paid.value.map((tier) => ({ level: tier.level, ...cellOf(tier, benefit) })),
      })),
    ),
  }
})
