import { usePage } from '@/runtime'
import { useMembership } from '@/services/answering/membership'
import { getQuestionInfoById, type QuestionQuery } from '@/services/answering/question-notes'
import { useVideoAnalysis } from '@/services/answering/video-analysis'
import { useAnswer } from '@/services/answers'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** A single question, and the video that explains it. */
export const useQuestionInfoModule = registerModuleCustom('questionInfoModule', () => {
  const page = usePage<QuestionQuery>()
  const session = useSession()
  const { questionId = '' } = page.query

  const question = useAnswer(
    (params, flags) => getQuestionInfoById(params, { ...flags, noToast: true }),
    () => ({ userId: session.uid, questionId }), { covers: true },
  )
  page.onShow(() => question.load())

  const membership = useMembership()
  return { question, membership, video: useVideoAnalysis(membership) }
})
