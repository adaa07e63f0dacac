import { computed, reactive, ref } from 'vue'
import { keptChoice } from '@/page'
import { usePage } from '@/runtime'
import type { MealSort, PackageMember } from '@/services/course/course-info'
import { isInStage, useOwnedPackage } from '@/services/learning/owned-package'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

/** What the list is narrowed to. */
type Filter = { stage: MealSort } | { year: string }

export function useMealInfo() {
  const owned = useOwnedPackage()

  const filter = keptChoice<Filter | undefined>('filter', undefined)
  /** Ids of the subjects that the learner has folded. */
  const folded = ref(new Set<Id | undefined>())
  usePage().onShow(() => folded.value.clear())

  const years = computed(() => uniqueBy(owned.courses.value, ({ relateYear }) => relateYear).flatMap(({ relateYear }) => relateYear ?? []))
  const stage = computed(() => (filter.value && 'stage' in filter.value ? filter.value.stage : undefined))
  const relateYear = computed(() => (filter.value && 'year' in filter.value ? filter.value.year : undefined))

  const isShown = (course: PackageMember): boolean =>
    (!stage.value || isInStage(stage.value, course)) && (!relateYear.value || sameId(course.relateYear, relateYear.value))

  /** The courses that are shown, by subject. */
  const subjectCourses = computed(() =>
    owned.subjects.value.map((subject) => ({ ...subject, courses: subject.courses.filter(isShown) })).filter(({ courses }) => courses.length),
  )

  function changeSubject(id?: Id): void {
    if (!folded.value.delete(id)) folded.value.add(id)
  }

  /** A gift has a place in the list only where it is about what lies on the phone. */
  const lastLog = computed(() => owned.courses.value.find((course) => course === owned.lastLog.value))

  return reactive({ ...owned, lastLog, years, filter, stage, relateYear, subjectCourses, folded, changeSubject })
}
