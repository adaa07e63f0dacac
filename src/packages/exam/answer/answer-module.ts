import { ref } from 'vue'
import { usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { givenIn } from '@/utils/given'
import { addQuestionQa, getQuestionQaList, sendable, WRITING, type QuestionQuery } from '@/services/answering/question-notes'
import { usePager } from '@/services/answers'
import { keptDraft } from '@/services/kept-draft'
import { onOtherMember } from '@/services/other-member'
import { hasWorked } from '@/services/request'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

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
  onOtherMember(() => (setOpen.value = false))

  const addComment = useAction(async () => {
    const content = sendable(remark.value, '解析内容')
    if (!content) return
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
