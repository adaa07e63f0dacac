import { computed, reactive, watch } from 'vue'
import type { Params } from '@/calls'
import { keptChoice, onGivenBack } from '@/page'
import { usePage } from '@/runtime'
import { useLearner } from '@/store/learner'
import type { Subject } from '@/store/records'
import { sameId } from '@/utils/ids'

export interface SubjectFilter {
  /** "全部" when all are shown. */
  label: string
  /** What a list adds to its query. */
  params: Params
  choose(): Promise<boolean>
  /** All subjects again. */
  clear(): void
}

type Choice = Pick<Subject, 'label' | 'value'>

const ALL: Choice = { label: '全部', value: null }

/**
 * The subject by which a page filters its lists; `<SubjectRow>` shows it. It comes back from the subject chooser, and
 * returns to all subjects when the current exam changes. `start`: the one that the page is opened with.
 */
export function useSubjectFilter(start = ALL): SubjectFilter {
  const page = usePage()
  const learner = useLearner()
  const subject = keptChoice('subject', start)

  const clear = (): void => void (subject.value = ALL)

  /** The exam may change on the page of the chooser, over a reload there. */
  const majorId = keptChoice('ofExam', learner.curMajorId)
  watch(
    () => learner.curMajorId,
    (current) => {
      // On a new phone the first exam is no change.
      if (majorId.value && !sameId(majorId.value, current)) clear()
      majorId.value = current
    },
    { immediate: true },
  )
  onGivenBack<Choice>('selectCurSub', ({ label, value }) => (subject.value = { label, value }))

  /** Some pages name a subject by its id alone. */
  const nameOf = ({ label, value }: Choice): string =>
    label || ([learner.curMajor, ...learner.majorList].flatMap(({ children }) => children ?? []).find((known) => sameId(known.value, value))?.label ?? '')

  return reactive({
    label: computed(() => nameOf(subject.value)),
    params: computed(() => (Number(subject.value.value) > 0 ? { subjectId: subject.value.value } : {})),
    choose: () =>
      page.open('/packages/course/views/majors/selectSubject/selectSubject', {
        curSubjectId: subject.value.value,
        curSubjectName: nameOf(subject.value),
        isShow: 1,
        commonly: 0,
      }),
    clear,
  })
}
