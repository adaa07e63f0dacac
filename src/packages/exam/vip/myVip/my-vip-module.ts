/*
 * Lists the learner's own memberships, reloaded on every show, and splits them by status into
 * effective and lost ones.
 */
import { computed } from 'vue'
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { myVip, namesIn } from '@/services/question/membership-tiers'
import { registerModuleCustom } from '@/store/page-module'

export const useMyVipModule = registerModuleCustom('myVipModule', () => {
  const answer = useRows(myVip, undefined, { covers: true })
  usePage().onShow(answer.load)

  const resources = computed(() => answer.rows.map((own) => ({ ...own, subjectArr: namesIn(own.subjectNames) })))
  // Number() lets a status of '1' match 1; a row with any other status stays in resources but in
  // neither list.
  const withStatus = (wanted: number) => computed(() => resources.value.filter(({ status }) => Number(status) === wanted))
  return { answer, resources, effectiveList: withStatus(0), loseList: withStatus(1) }
})
