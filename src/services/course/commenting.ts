import { reactive, ref } from 'vue'
import { useAction, type Action } from '@/page/action'
import { toast } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { addComment, getMyComments, type CourseComment } from './evaluations'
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
  const session = useSession()
  const commentContent = ref('')
  const commentGrade = ref(0)

  async function look(): Promise<CourseComment[] | undefined> {
    const { code, data } = await getMyComments({ userId: session.uid, courseId }, { quiet: true })
    return code === 200 ? (data?.myComments ?? []) : undefined
  }
  const send = useSending(addComment, () => [], look)

  const sendComment = useAction(async () => {
    if (!commentContent.value) throw words.noContent
    if (!commentGrade.value) throw words.noGrade
    await send({ courseId, content: commentContent.value, grade: commentGrade.value, ...more }).finally(() => void settled?.())
    commentContent.value = ''
    commentGrade.value = 0
    void toast(words.sent)
  })

  return reactive({ commentContent, commentGrade, sendComment })
}
