import { usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { getFrequentErrors, useFrequentErrors, type FrequentError } from '@/services/answering/frequent-errors'
import { givenIn } from '@/utils/given'
import { useVideoAnalysis } from '@/services/answering/video-analysis'
import { usePager } from '@/services/answers'
import { keptChoice } from '@/services/kept-choice'
import { registerModuleCustom } from '@/store/page-module'

/** The questions of one paper of frequent errors. */
export const useHfErrorModule = registerModuleCustom(
  'hfErrorModule',
  () => {
    const page = usePage<{ paperId: string }>()
    const { paperId } = givenIn(page.query)
    const errors = useFrequentErrors()
    const video = useVideoAnalysis(errors.membership)

    const questionType = keptChoice('type', 0)
    const list = usePager(getFrequentErrors, () =>
      paperId ? { paperId, questionType: questionType.value || undefined } : undefined,
    )
    void errors.paper.load()

    return {
      ...errors,
      paperId,
      questionType,
      list,
      video,
      play: useAction(
        (row: FrequentError) => video.play({ ...row, titleContent: row.title }),
        ({ questionId }) => questionId,
      ),
    }
  },
)
