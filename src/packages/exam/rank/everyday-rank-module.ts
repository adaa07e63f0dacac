/*
 * Gives the daily ranking of a subject: the one named in the page's query, or else the learner's
 * current practice subject.
 */
import { computed } from 'vue'
import { usePage } from '@/runtime'
import { useDailyRanking } from '@/services/question/daily-practice'
import { usePracticeSubject } from '@/services/question/subjects'
import { registerModuleCustom } from '@/store/page-module'
import { givenIn } from '@/utils/given'

export const useEverydayRankModule = registerModuleCustom(
  'everydayRankModule',
  () => {
    const { subjectId } = givenIn(usePage<{ subjectId: string }>().query)
    const current = usePracticeSubject()
    // With a subject in the query, value is overridden and isFixed set; the ranking reads its
    // subject through this.
    const subject = computed(() => (subjectId ? { ...current, value: subjectId, isFixed: true } : current))
    const ranking = useDailyRanking(() => subject.value.value)
    void ranking.load()
    return { subject, ranking }
  },
)
