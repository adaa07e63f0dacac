/*
 * Loads the membership tiers of the current major each time the page is shown, so that a return to
 * it asks again.
 */
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { currentMajor } from '@/services/course/catalogue'
import { getVip } from '@/services/question/membership-tiers'
import { registerModuleCustom } from '@/store/page-module'

export const useBuyAttentionModule = registerModuleCustom('buyAttentionModule', () => {
  const resources = useRows(getVip, currentMajor, { covers: true })
  usePage().onShow(resources.load)
  return { resources }
})
