/*
 * Loads the membership benefits of the current major each time the page is shown, and hands the
 * page their rows and loading state.
 */
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { currentMajor } from '@/services/course/catalogue'
import { getBenefit } from '@/services/question/membership-tiers'
import { registerModuleCustom } from '@/store/page-module'

export const useIntroduceModule = registerModuleCustom('introduceModule', () => {
  const equityList = useRows(getBenefit, currentMajor, { covers: true })
  usePage().onShow(equityList.load)
  return { equityList }
})
