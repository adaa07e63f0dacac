import { computed, shallowRef, watch, type ComputedRef } from 'vue'
import { forgetLaunchQuery, usePage } from '@/runtime'
import { checkToken } from '@/services/session'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'

/** The exam that a shared link asks for becomes the current one. Answers whether that is settled. */
export function useLinkedExam(): ComputedRef<boolean> {
  const page = usePage<{ majorId: string }>()
  const school = useSchool()
  const wanted = shallowRef(page.query.majorId)

  async function follow(majorId: string): Promise<void> {
    // The exam of a member who arrives later would take its place.
    await checkToken()
    useLearner().followLink(majorId)
    forgetLaunchQuery(['majorId'])
    wanted.value = ''
  }
  watch(() => school.isLoaded && wanted.value, (majorId) => majorId && void follow(majorId), { immediate: true })
  return computed(() => !wanted.value)
}
