import { usePage } from '@/runtime'
import { getVip } from '@/services/answering/membership-tiers'
import { useRows } from '@/services/answers'
import { currentMajor } from '@/services/catalogue'
import { registerModuleCustom } from '@/store/page-module'

export const useBuyAttentionModule = registerModuleCustom('buyAttentionModule', () => {
  const resources = useRows(getVip, currentMajor, { covers: true })
  usePage().onShow(resources.load)
  return { resources }
})
