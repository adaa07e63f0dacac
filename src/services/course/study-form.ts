import { reactive, ref, shallowRef, watch } from 'vue'
import { storage, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import type { CourseForm } from './course-study'

export interface StudyForm {
  /** The form that keeps the learner from studying. */
  formId: Id | undefined
  /** `<RequirementDialog>` shows. */
  isAsking: boolean
  /** Takes what the service has answered for a course or package. Returns whether the learner has something to fill in first. */
  ask(courseId: Id, form?: CourseForm | null): boolean
  fillIn(): Promise<void>
}

/** Nobody can fill in what can't be read, so it keeps nobody from studying. */
function isReadable(content = ''): boolean {
  try {
    return isRecord(JSON.parse(content))
  } catch {
    return false
  }
}

/** What the school wants to know of a learner before they study. */
export function useStudyForm(): StudyForm {
  const page = usePage()
  const formId = shallowRef<Id>()
  const isAsking = ref(false)
  let about: Id

  // It was the former member who has something to fill in.
  watch(
    () => useSession().uid,
    () => {
      formId.value = undefined
      isAsking.value = false
    },
  )

  function ask(courseId: Id, form?: CourseForm | null): boolean {
    about = courseId
    formId.value = (isReadable(form?.content) && form?.fId) || undefined
    isAsking.value = formId.value !== undefined
    if (isAsking.value) storage.set('studyRequirementData', form!.content)
    return isAsking.value
  }

  async function fillIn(): Promise<void> {
    isAsking.value = false
    await page.open('/packages/material/requirement/requirement', { formId: formId.value, courseId: about })
  }

  return reactive({ formId, isAsking, ask, fillIn })
}
