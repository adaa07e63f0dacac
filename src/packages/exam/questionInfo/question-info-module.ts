/*
 * Loads one question for the learner each time its page is shown, along with the membership and
 * the video explanation that depends on it.
 */
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { useMembership } from '@/services/question/membership'
import { getQuestionInfoById, type QuestionQuery } from '@/services/question/question-notes'
import { useVideoAnalysis } from '@/services/question/video-analysis'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** A single question, and the video that explains it. */
export const useQuestionInfoModule = registerModuleCustom('questionInfoModule', () => {
  const page = usePage<QuestionQuery>()
  const session = useSession()
  const { questionId = '' } = page.query

  // The wrapper passes the caller's flags on and adds noToast, so a failure has to be shown from
  // the state of this answer.
  const question = useAnswer(
    (params, flags) => getQuestionInfoById(params, { ...flags, noToast: true }),
    () => ({ userId: session.uid, questionId }), { covers: true },
  )
  page.onShow(() => question.load())

  const membership = useMembership()
  // The video gets the same membership object as the page, so both go by one state.
  return { question, membership, video: useVideoAnalysis(membership) }
})
