import { reactive, ref, shallowRef, watch } from 'vue'
import { forMember, handedOver, handOver } from '@/page'
import { usePage } from '@/runtime'
import { fieldsIn } from '@/services/school/forms'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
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

/** An event: the form of the course with that id has been handed in, and its page leads back. */
export const FORM_HANDED_IN = 'studyFormHandedIn'

/** Where the page that shows the form finds it. */
const HANDED = 'studyRequirementData'

/** The form that this tab's member has been led to, as the service has answered it. */
export function handedForm(formId: Id | undefined): CourseForm | undefined {
  const content = handedOver(HANDED, forMember(formId))
  return content ? { fId: formId, content } : undefined
}

/** The school has it: whoever comes back to its page asks whether it is still due. */
export const forgetForm = (formId: Id | undefined): void => handOver(HANDED, forMember(formId), '')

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
    // Nobody can fill in what can't be read, so it keeps nobody from studying.
    formId.value = (fieldsIn(form?.content) && form?.fId) || undefined
    isAsking.value = formId.value !== undefined
    if (isAsking.value) handOver(HANDED, forMember(formId.value), form!.content!)
    return isAsking.value
  }

  async function fillIn(): Promise<void> {
    isAsking.value = false
    await page.open('/packages/material/requirement/requirement', { formId: formId.value, courseId: about })
  }

  return reactive({ formId, isAsking, ask, fillIn })
}
