/*
 * Loads the barriers of one subject and leads from each to an attempt or to its result. The same
 * chain.load is handed to the answer follower and to the barrier start, so both can renew the one
 * chain shown here. Without an arcadeDetailsId there are no parameters to ask with.
 */
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { arcadeApi, resultOf, useBarrierStart, type Barrier, type BarrierChain } from '@/services/question/contests'
import { followAnswers } from '@/services/question/follow'
import { integralSave } from '@/services/shop/user'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'

/** The barriers of one subject, of which the next one can be tried. */
export const useCompetitionDetailsModule = registerModuleCustom(
  'competitionDetailsModule',
  () => {
    const page = usePage<{ arcadeDetailsId: string; taskId: string }>()
    const { arcadeDetailsId = '', taskId } = givenIn(page.query)

    const chain = useAnswer<BarrierChain>(arcadeApi.getBarrierList, () => (arcadeDetailsId ? { arcadeDetailsId } : undefined))
    followAnswers(chain.load)

    const begin = useBarrierStart(arcadeDetailsId, chain.load)
    function start({ id: battierId, paperId }: Barrier): Promise<boolean> {
      // Reported before begin is called and without waiting for it. Reading busy first keeps a
      // second tap during a running start from reporting the task again.
      if (taskId && useSession().isLogin && !begin.busy) integralSave(taskId)
      return begin({ battierId, paperId })
    }

    async function showResult(barrier: Barrier): Promise<void> {
      const result = resultOf(barrier)
      if (result) await page.open(result.to, result.query)
    }

    page.onShare((to) => {
      // Not waited for, so that the content to share is returned at once.
      void arcadeApi.arcadeDetailShare({ arcadeDetailsId }, { quiet: true })
      return useSchool().shareOf(to)
    })

    return { arcadeDetailsId, chain, begin, start, showResult }
  },
)
