import { computed, reactive } from 'vue'
import type { Params } from '@/calls'
import { keptChoice, keptDraft, useAction, useAnswer } from '@/page'
import { registerModuleCustom, schoolNow, toast, usePage } from '@/runtime'
import { useCommenting } from '@/services/course/commenting'
import { isOwned } from '@/services/course/course-info'
import { courseOrLeave } from '@/services/course/course-or-leave'
import { WRITINGS_SENT } from '@/services/course/course-study'
import { CLAIMED } from '@/services/course/free-claim'
import { useHandedFiles, type HandedFile } from '@/services/course/handed-files'
import { buttonOf, handoutsOf, SIGN_IN, signIn } from '@/services/course/lectures'
import { useSending } from '@/services/course/sending'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import type { Id } from '@/utils/ids'

/** One lecture in a classroom: what it is, who is there, and what its guests write. */
export const useFaceCourseModule = registerModuleCustom(() => {
  const { id: courseId = '', goodsId = '' } = givenIn(usePage<{ id: Id; goodsId: Id }>().query)
  const session = useSession()

  const lecture = useAnswer(courseOrLeave, () => ({ userId: session.uid, courseId, goodsId }), {
    covers: true,
    lasts: true,
    stays: true,
    renewedBy: [CLAIMED, WRITINGS_SENT],
  })
  const courseInfo = computed(() => lecture.data)
  const isOwner = computed(() => courseInfo.value !== undefined && isOwned(courseInfo.value))
  /** As of the moment at which the lecture came. */
  const btnStatus = computed(() => courseInfo.value && buttonOf(courseInfo.value, schoolNow()))

  /** At the door of the classroom: `type` is `SIGN_IN` or `SIGN_OUT`. */
  const sign = useAction(async (type: number) => {
    let renewed: Promise<void> | undefined
    try {
      await signIn({ userId: session.uid, courseId, type }).finally(() => void (renewed = lecture.load()))
    } catch (refusal) {
      // Where only its answer got lost, the next attempt is refused.
      await renewed
      if (courseInfo.value?.courseFacesale?.signinType !== type) throw refusal
    }
    void toast(type === SIGN_IN ? '签到成功' : '签退成功')
    // Until then the button offers the same again.
    await renewed
  })

  const openFile = useHandedFiles(lecture.load)
  const lookFile = useAction(
    async (file: HandedFile) => {
      if (!isOwner.value) throw '您当前未购买该课程，请购买课程再查看讲义哦'
      if (file.link) await openFile(file)
    },
    ({ materialId }) => materialId,
  )

  /** What is written into that list of the lecture; `empty` is said where there is nothing yet. */
  function useWriting(kind: 'question' | 'note', list: 'courseQuestion' | 'courseNotes', empty: string, more: () => Params) {
    const { text: content, clear } = keptDraft(`${list}:${courseId}`)
    const deliver = useSending(kind, () => courseInfo.value?.[list] ?? [])
    const send = useAction(async () => {
      if (!content.value) throw empty
      const outcome = await deliver({ courseId, content: content.value, ...more() })
      if (outcome !== 'kept') void lecture.load()
      clear()
      if (outcome !== 'kept') void toast('发布成功')
    })
    return reactive({ content, send })
  }

  const isHard = keptChoice('isHard', false)

  return {
    goodsId,
    lecture,
    courseInfo,
    isOwner,
    btnStatus,
    sign,
    lookFile,
    isHard,
    handouts: computed(() => (courseInfo.value ? handoutsOf(courseInfo.value) : [])),
    serviceText: computed(() => courseInfo.value?.services.map(({ title }) => title).join(' · ')),
    question: useWriting('question', 'courseQuestion', '请输入你的问题', () => ({ type: 1 })),
    notes: useWriting('note', 'courseNotes', '请输入你的笔记内容', () => ({ isHard: isHard.value ? '1' : '0' })),
    comment: useCommenting(courseId, {
      settled: lecture.load,
      words: { noContent: '请输入你的评论内容', noGrade: '请选择评星', sent: '发布成功' },
      more: { type: 1 },
    }),
  }
})
