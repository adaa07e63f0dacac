import { usePage } from '@/runtime'
import { useDailyRanking } from '@/services/answering/daily-practice'
import { registerModuleCustom } from '@/store/page-module'
import { givenIn } from '@/utils/given'

export const useEverydayRankModule = registerModuleCustom(
  'everydayRankModule',
  () => {
    const { subjectId } = givenIn(usePage<{ subjectId: string }>().query)
    const ranking = useDailyRanking(() => subjectId)
    void ranking.load()
    return { ranking }
  },
  { showLoadding: false },
)
