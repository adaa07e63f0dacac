import { usePage } from '@/runtime'
import { getBenefit } from '@/services/answering/membership-tiers'
import { useRows } from '@/services/answers'
import { currentMajor } from '@/services/catalogue'
import { registerModuleCustom } from '@/store/page-module'

export const useIntroduceModule = registerModuleCustom('introduceModule', () => {
  const equityList = useRows(getBenefit, currentMajor, { covers: true })
  usePage().onShow(equityList.load)
  return { equityList }
})
