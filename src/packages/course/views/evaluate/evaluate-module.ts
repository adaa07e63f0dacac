/*
 * Shows the evaluations of one course, both everybody's, page by page, and the learner's own with
 * the average grade, and sends a new one. Both lists take their parameters from the same function,
 * so they ask for the same user and course. Sending reloads the learner's own evaluations first,
 * since these decide whether a failed call did arrive after all, and starts the public list anew
 * only after a success.
 */
import { computed, ref } from 'vue'
import { endpoint, type Flags, type Params } from '@/calls/request'
import { useAction } from '@/page/action'
import { useAnswer, usePager } from '@/page/answers'
import { toast, usePage } from '@/runtime'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** What a learner says of a course. */
export interface CourseComment {
  name: string
  createTime: string
  /** Whole stars, 1 to 5. */
  grade: number
  content: string
}

interface MyComments {
  averageGrade?: number
  myComments?: CourseComment[] | null
}

const getCourseComment = endpoint<CourseComment[]>('GET', '/api-pro/school/course/courseComment/list')
const getMyComments = endpoint<MyComments | null>('GET', '/api-pro/school/member/courseComment/getMyComments')
const addComment = endpoint('PUT', '/api-pro/school/member/courseComment/add')

export const useEvaluateModule = registerModuleCustom('evaluateModule', () => {
  const { courseId } = usePage<{ courseId: Id }>().query
  const session = useSession()
  const asking = (): Params | undefined => ({ userId: session.uid, courseId })

  const commentGrade = ref(0)
  const commentContent = ref('')
  /** Of all evaluations. */
  const total = ref(0)

  const own = useAnswer(getMyComments, asking, { covers: true })
  // 0 until the answer is there, and also when it holds no number.
  const averageGrade = computed(() => Number(own.data?.averageGrade) || 0)
  /** Undefined until it is known whether there are any. */
  const myComments = computed(() => own.data && (rowsIn(own.data.myComments) ?? []))

  async function askPage(params: Params, flags: Flags) {
    const reply = await getCourseComment(params, flags)
    // A page that fails leaves the last known total standing.
    if (reply.code === 200) total.value = reply.total ?? 0
    return reply
  }
  const courseCommentList = usePager(askPage, asking)

  const sendComment = useAction(async () => {
    if (!commentContent.value) return void toast('请输入评价内容')
    if (!commentGrade.value) return void toast('请选择评分')
    // Taken before the first await, so that typing meanwhile changes neither what is sent nor what
    // is compared below.
    const comment = { userId: session.uid, courseId, content: commentContent.value, grade: commentGrade.value }
    const { code, msg } = await addComment(comment, { noLoading: true, noPanel: true, noToast: true })
    // Has to be awaited before the comparison, which would otherwise look at the list from before
    // the sending.
    await own.load()
    // Where only its answer got lost, the next attempt is refused: the course has been evaluated already. By another one, maybe.
    const hasArrived = myComments.value?.some(({ content, grade }) => content === comment.content && sameId(grade, comment.grade))
    if (code !== 200 && !hasArrived) return void toast(msg || '评价失败，请重试')
    // Cleared only on success; after a refusal the learner can send the same text again.
    commentContent.value = ''
    commentGrade.value = 0
    void toast('评价成功')
    await courseCommentList.reset()
  })

  return { commentGrade, commentContent, total, own, averageGrade, myComments, courseCommentList, sendComment }
})
