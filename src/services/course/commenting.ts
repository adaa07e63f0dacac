import { reactive, toRefs } from 'vue'
import { keptForm, useAction, type Action } from '@/page'
import { toast } from '@/runtime'
import type { Id } from '@/utils/ids'
import { useSending } from './sending'

interface Words {
  noContent: string
  noGrade: string
  sent: string
}

interface Options {
  /** Once it has arrived or been refused. */
  settled?: () => unknown
  words?: Words
  /** What else is sent. */
  more?: { type?: number }
}

export interface Commenting {
  commentContent: string
  /** 0 as long as no star is chosen. */
  commentGrade: number
  sendComment: Action
}

/** A learner evaluates a course, with stars and a text. They can do so once. */
export function useCommenting(
  courseId: Id,
  { settled, words = { noContent: '请输入评价内容', noGrade: '请选择评分', sent: '评价成功' }, more }: Options = {},
): Commenting {
  const { form, clear } = keptForm(`comment:${courseId}`, { commentContent: '', commentGrade: 0 })
  const { commentContent, commentGrade } = toRefs(form)
  const send = useSending('comment', () => [])

  const sendComment = useAction(async () => {
    if (!commentContent.value) throw words.noContent
    if (!commentGrade.value) throw words.noGrade
    const comment = { courseId, content: commentContent.value, grade: commentGrade.value, ...more }
    const outcome = await send(comment).finally(() => void settled?.())
    clear()
    if (outcome !== 'kept') void toast(words.sent)
  })

  return reactive({ commentContent, commentGrade, sendComment })
}
