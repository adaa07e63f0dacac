import { computed, reactive, ref, shallowRef } from 'vue'
import { ifGone } from '@/calls'
import { keptChoice, keptDraft, useAction, usePager } from '@/page'
import { usePage } from '@/runtime'
import { delQuestionNote, editQuestionNote, getQuestionNoteList, sendable, type QuestionNoteRow, type QuestionQuery } from '@/services/question/question-notes'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import type { Id } from '@/utils/ids'
import { pause } from '@/utils/time'

/** In ms: so long a finger may still be on its way to what has moved. */
const MOVING = 800

/** The learner's notes on a question, or on all of them. */
export function useNotes() {
  const page = usePage<QuestionQuery>()
  const session = useSession()
  const { questionId = '', grade = '' } = givenIn(page.query)

  const list = usePager(getQuestionNoteList, () => ({ userId: session.uid, questionId }), { covers: true })

  const isWriting = ref(false)
  /** The note that is being rewritten; none while a new one is written. */
  const selectItem = shallowRef<QuestionNoteRow>()
  /** What has been typed for a new note waits while others are rewritten. */
  const { text: newText, clear } = keptDraft(`note:${questionId}`)
  /** Those that are being rewritten, by their id. */
  const rewritten = keptChoice<Record<string, string | undefined>>('rewritten', {})
  const rewrite = ({ id }: QuestionNoteRow, text?: string): void => void (rewritten.value = { ...rewritten.value, [String(id)]: text })
  const remark = computed({
    get: () => (selectItem.value ? (rewritten.value[String(selectItem.value.id)] ?? selectItem.value.content) : newText.value),
    set(text) {
      if (selectItem.value) rewrite(selectItem.value, text)
      else newText.value = text
    },
  })

  function write(note?: QuestionNoteRow): void {
    selectItem.value = note
    isWriting.value = true
  }

  const submit = useAction(
    async () => {
      const note = selectItem.value
      const content = sendable(remark.value, note ? '内容' : '解析内容')
      const about = note ? { id: note.id, questionId: note.questionId } : { questionId }
      // It may have arrived also when no answer has.
      await editQuestionNote({ ...about, content, memberId: session.uid }).finally(() => void list.refresh())
      if (note) rewrite(note)
      else clear()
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
      await delQuestionNote({ id }).catch(ifGone)
    } finally {
      await list.refresh()
      removing.value = undefined
    }
    await pause(MOVING)
  })

  return reactive({ questionId, grade, list, isWriting, selectItem, remark, write, submit, remove, removing })
}
