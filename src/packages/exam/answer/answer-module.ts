/*
 * Sends a learner's question to the teachers and lists those asked so far. The page's query
 * settles the question and grade once, while the list's getter reads the user and the current
 * subject. The typed text is a draft kept per question, so it outlasts a failed sending. Only a
 * sending that worked forgets the draft, closes the panel and scrolls to the top, but the list is
 * refreshed either way.
 */
import { ref } from 'vue'
import { hasWorked } from '@/calls/request'
import { useAction } from '@/page/action'
import { usePager } from '@/page/answers'
import { keptDraft } from '@/page/kept-draft'
import { usePage } from '@/runtime'
import { addQuestionQa, getQuestionQaList, sendable, WRITING, type QuestionQuery } from '@/services/question/question-notes'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'

/** What the learner has asked the teachers about a question, or about all those of the current subject. */
export const useAnswerModule = registerModuleCustom('answerModule', () => {
  const page = usePage<QuestionQuery>()
  const session = useSession()
  const learner = useLearner()
  const { questionId = '', grade = '', vipId } = givenIn(page.query)

  const list = usePager(getQuestionQaList, () =>
    ({ userId: session.uid, questionId, subjectId: questionId ? undefined : learner.curSubjectId }), { covers: true },
  )
  page.onShow(() => list.refresh())

  const setOpen = ref(false)
  const { text: remark, forget } = keptDraft(`question:${questionId}`)

  const addComment = useAction(async () => {
    const content = sendable(remark.value, '解析内容')
    if (!content) return
    // A vipId from the query goes before that of the session's membership; only null or undefined
    // falls back to the latter.
    if (!hasWorked(await addQuestionQa({ content, questionId, memberId: session.uid, vipId: vipId ?? session.examAuthInfo.vipId }, WRITING))) {
      // It may have arrived all the same.
      return void list.refresh()
    }
    forget()
    setOpen.value = false
    void list.refresh()
    page.scrollTo(0)
  })

  return { questionId, grade, list, setOpen, remark, addComment }
})
