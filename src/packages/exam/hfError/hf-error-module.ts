/*
 * Lists the frequent errors of one paper, filtered by question type, and plays their video
 * analysis. The video part shares the membership of the errors, and the paper itself is loaded at
 * setup without waiting.
 */
import { useAction } from '@/page/action'
import { usePager } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { usePage } from '@/runtime'
import { getFrequentErrors, useFrequentErrors, type FrequentError } from '@/services/question/frequent-errors'
import { useVideoAnalysis } from '@/services/question/video-analysis'
import { registerModuleCustom } from '@/store/page-module'
import { givenIn } from '@/utils/given'

/** The questions of one paper of frequent errors. */
export const useHfErrorModule = registerModuleCustom(
  'hfErrorModule',
  () => {
    const page = usePage<{ paperId: string }>()
    const { paperId } = givenIn(page.query)
    const errors = useFrequentErrors()
    const video = useVideoAnalysis(errors.membership)

    const questionType = keptChoice('type', 0)
    // Type 0 is sent as undefined, so it filters nothing; without a paperId there is nothing to
    // ask with.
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
