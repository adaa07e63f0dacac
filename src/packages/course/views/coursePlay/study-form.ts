import { computed, ref, watch } from 'vue'
import { storage, usePage } from '@/runtime'
import { useAnswer } from '@/services/answers'
import { courseForm } from '@/services/course-study'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'

/** Nobody can fill in what can't be read, so it keeps nobody from studying. */
function isReadable(content = ''): boolean {
  try {
    return isRecord(JSON.parse(content))
  } catch {
    return false
  }
}

/** What the school wants to know of a learner before they study a course, or the package that it belongs to. */
export function useStudyForm(courseId: Id) {
  const page = usePage()
  const session = useSession()
  /** The learner has been sent to it, and comes back with an answer. */
  const isAsking = ref(false)

  const form = useAnswer(courseForm, () => (session.isLogin ? { cId: courseId, courseId } : undefined), { beside: true })
  const formId = computed(() => (form.data?.fId && isReadable(form.data.content) ? form.data.fId : undefined))

  const ask = (): void => void (isAsking.value = formId.value !== undefined)

  // Each answer asks anew.
  watch(
    () => form.data,
    () => {
      ask()
      if (isAsking.value) storage.set('studyRequirementData', form.data!.content)
    },
  )
  page.onShow(() => void form.load())

  async function fillIn(): Promise<void> {
    isAsking.value = false
    await page.open('/packages/material/requirement/requirement', { formId: formId.value, courseId })
  }

  return { formId, isAsking, ask, fillIn }
}
