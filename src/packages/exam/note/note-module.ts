import { computed, reactive, ref, shallowRef } from 'vue'
import { keptDraft, keptForm, useAction, usePager } from '@/page'
import { usePage } from '@/runtime'
import { delQuestionNote, editQuestionNote, getQuestionNoteList, sendable, type QuestionNoteRow, type QuestionQuery } from '@/services/question/question-notes'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import type { Id } from '@/utils/ids'
import { pause } from '@/utils/time'

/** In ms: so long a finger may still be on its way to what has moved. */
const MOVING = 800

/** The learner's notes on a question, or on all of them. */
export function useNoteModule() {
  const page = usePage<QuestionQuery>()
  const session = useSession()
  const { questionId = '', grade = '' } = givenIn(page.query)

  const list = usePager(getQuestionNoteList, () => ({ userId: session.uid, questionId }), { covers: true })

  const isWriting = ref(false)
  /** The note that is being rewritten; none while a new one is written. */
  const selectItem = shallowRef<QuestionNoteRow>()
  /** What has been typed for a new note waits while others are rewritten. */
  const { text: newText, clear } = keptDraft(`note:${questionId}`)
  const rewriting = shallowRef<ReturnType<typeof rewrite>>()
  const rewrite = ({ id, content }: QuestionNoteRow) => keptForm(`note:${questionId}:${id}`, { content })
  const remark = computed({
    get: () => (rewriting.value ? rewriting.value.form.content : newText.value),
    set(text) {
      if (rewriting.value) rewriting.value.form.content = text
      else newText.value = text
    },
  })

  function write(note?: QuestionNoteRow): void {
    selectItem.value = note
    rewriting.value = note && rewrite(note)
    isWriting.value = true
  }

  const submit = useAction(
    async () => {
      const note = selectItem.value
      const changes = rewriting.value
      const content = sendable(remark.value, note ? '内容' : '解析内容')
      const about = note ? { id: note.id, questionId: note.questionId } : { questionId }
      // It may have arrived also when no answer has.
      await editQuestionNote({ ...about, content, memberId: session.uid }).finally(() => void list.refresh())
      changes?.forget()
      if (!note) clear()
      // Another one may have been opened meanwhile.
      if (selectItem.value === note) isWriting.value = false
      if (!note) page.scrollTo(0)
    },
    () => selectItem.value?.id,
  )

  const removing = ref<Id>()
  /** One at a time: the next note moves under the finger that may still tap. */
  const remove = useAction(async ({ id }: QuestionNoteRow) => {
    removing.value = id
    try {
      await delQuestionNote({ id })
    } finally {
      await list.refresh()
      removing.value = undefined
    }
    await pause(MOVING)
  })

  return reactive({ questionId, grade, list, isWriting, selectItem, remark, write, submit, remove, removing })
}
