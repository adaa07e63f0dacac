/*
 * Shows how one attempt at a barrier went and offers a retry or the next barrier. The attempt's
 * logId serves as answerId for the result, while battierId finds the place in the chain. Retrying
 * takes its paper from the report, whereas going on asks for the chain afresh, since the next
 * barrier's state may have changed.
 */
import { computed } from 'vue'
import { useAction } from '@/page/action'
import { useAnswer } from '@/page/answers'
import { needRecord } from '@/page/need-record'
import { usePage } from '@/runtime'
import { arcadeApi, BARRIER, resultOf, sayTitled, useBarrierStart, type BarrierInfo } from '@/services/question/contests'
import { followAnswers } from '@/services/question/follow'
import { sendWaiting, useReport } from '@/services/question/report'
import { registerModuleCustom } from '@/store/page-module'
import { givenIn } from '@/utils/given'
import { sameId } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** How an attempt at a barrier went, and the way on from there. */
export const useResultModule = registerModuleCustom(
  'resultModule',
  () => {
    const page = usePage<{ logId: string; battierId: string; arcadeDetailsId: string }>()
    const { logId: answerId = '', battierId = '', arcadeDetailsId = '' } = givenIn(page.query)
    const { report } = useReport()

    const info = useAnswer<BarrierInfo>(
      async (params, flags) => {
        // What still waits to be sent for this attempt goes first, so that the service can count
        // it in the result asked for next.
        await sendWaiting(answerId)
        return needRecord(await arcadeApi.getBarrierInfo(params, flags))
      },
      () => (answerId ? { battierId, answerId } : undefined),
    )
    followAnswers(info.load)
    /** Only the service knows: until it has told, it is neither. */
    const isCleared = computed(() => info.data && Number(info.data.barrierRecordStatus) === 1)

    const start = useBarrierStart(arcadeDetailsId, info.load)
    // Can be called only once the report has data, as the paper's id is read from it.
    const tryAgain = (): Promise<boolean> => start({ battierId, paperId: report.data!.paperId })

    const goOn = useAction(async () => {
      const { code, data } = await arcadeApi.getBarrierList({ arcadeDetailsId }, { noLoading: true })
      const barriers = (code === 200 && rowsIn(data?.barrierList)) || []
      const place = barriers.findIndex(({ id }) => sameId(id, battierId))
      // With barriers 7, 8, 9 and battierId 8 the place is 1 and the next is 9. A failed call or
      // an unknown id gives -1, and without this return the first barrier would be taken for the
      // next.
      if (place < 0) return
      const next = barriers[place + 1]
      if (!next) return void (await sayTitled('已经是最后关卡!'))
      const result = resultOf(next)
      // An open barrier is begun; otherwise its result, if there is one, takes the place of this
      // page.
      if (Number(next.status) === BARRIER.open) await start({ battierId: next.id, paperId: next.paperId })
      else if (result) await page.replace(result.to, result.query)
    })

    return { arcadeDetailsId, report, info, isCleared, start, tryAgain, goOn }
  },
)
