import { computed, reactive, shallowRef, watch, watchEffect } from 'vue'
import { usePage } from '@/runtime'
import { getSubject } from '@/services/school/majors'
import { useLearner } from '@/store/learner'
import type { Subject } from '@/store/records'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'

/** The subjects of the current major without those that the learner has hidden; none while they are still the former major's. */
export function useSubjects() {
  const page = usePage()
  const learner = useLearner()
  const answer = shallowRef<Awaited<ReturnType<typeof getSubject>>>()

  async function load(): Promise<void> {
    answer.value = undefined
    if (learner.curMajorId && !learner.hasSubjects) answer.value = await getSubject()
  }
  // As the first page of a run it comes before anybody has loaded them.
  watch(() => learner.curMajor, load)
  page.onShow(load)
  if (page.isShown()) void load()

  return reactive({
    list: computed(() => (learner.hasSubjects ? learner.curSubjectList.filter(({ isShow }) => sameId(isShow, 0)) : [])),
    isFailed: computed(() => answer.value?.isLoaded === false),
    /** Why, in the service's words. */
    reason: computed(() => answer.value?.reason ?? ''),
    load,
  })
}

export interface PracticeSubject {
  value: Id | null
  label: string
  /** All that the learner wants to see. */
  list: Subject[]
  /** A package brings its own. */
  isFixed: boolean
  /** "done" without a value: the exam has no subject that the learner wants to see. */
  state: 'loading' | 'failed' | 'done'
  reason: string
  load(): Promise<void>
  choose(): Promise<boolean>
}

/**
 * The subject that a page of the question bank is about: the learner's current one, else the first of their exam, which
 * becomes the current one. `<OfSubject>` stands in for the page until it is known. `isGiven`: a page without a chooser stays
 * with the one that it is opened with. `orGiven`: that one will do where the exam has none to see.
 */
export function usePracticeSubject({ isGiven = false, orGiven = false } = {}): PracticeSubject {
  const page = usePage<{ curSubjectId: string; curSubjectName: string; isFromCourseInfo: string }>()
  const learner = useLearner()
  const subjects = useSubjects()
  const { curSubjectId, curSubjectName, isFromCourseInfo } = givenIn(page.query)
  const isFixed = Boolean(curSubjectId) && (isGiven || isFromCourseInfo === '1')

  const given = curSubjectId ? { value: curSubjectId, label: curSubjectName ?? '' } : undefined
  const listed = computed(() => subjects.list.find(({ value }) => sameId(value, learner.curSubjectId)) ?? subjects.list[0])
  const current = computed<Pick<Subject, 'value' | 'label'> | undefined>(() => {
    if (isFixed) return given
    return listed.value ?? (orGiven && learner.hasSubjects ? given : undefined)
  })
  // Signing out leaves none.
  watchEffect(() => {
    const value = !isFixed && listed.value?.value
    if (value && !sameId(value, learner.curSubjectId)) learner.setCurSubjectId(value)
  })
  return reactive({
    value: computed(() => current.value?.value ?? null),
    label: computed(() => current.value?.label ?? ''),
    list: computed(() => subjects.list),
    isFixed,
    state: computed(() => (current.value || learner.hasSubjects ? 'done' : subjects.isFailed ? 'failed' : 'loading')),
    reason: computed(() => subjects.reason),
    load: subjects.load,
    choose: () =>
      page.open('/packages/course/views/majors/selectSubject/selectSubject', {
        curSubjectId: current.value?.value ?? null,
        curSubjectName: current.value?.label,
      }),
  })
}
