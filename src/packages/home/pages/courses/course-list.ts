import { computed, reactive } from 'vue'
import { keptChoice } from '@/page'
import { systemFacts, usePage } from '@/runtime'
import { useCatalogue, type CatalogueFilter } from '@/services/course/catalogue'
import { COURSE_TYPE } from '@/services/course/courses'
import { useSubjectFilter } from '@/services/school/subject-filter'

export const typeList = [
  { label: '热门套餐', value: COURSE_TYPE.package },
  { label: '精选课堂', value: COURSE_TYPE.basic },
  { label: '直播课堂', value: COURSE_TYPE.live },
]

interface Options {
  pageSize: number
  /** What a page opened without a type lists; else it lists all. */
  type?: number
}

const isIpad = (): boolean => systemFacts().model.includes('iPad')

/** A list of courses by type: of the current exam, or of the industry or major that its page was opened with or has chosen. */
function useCourseList({ pageSize, type: usualType }: Options) {
  const page = usePage<{ type: string; industryId: string; industryName: string; year: string }>()
  const subject = useSubjectFilter()
  const type = keptChoice('type', Number(page.query.type) || usualType)
  const about = keptChoice<CatalogueFilter>('about', { industryId: Number(page.query.industryId) || undefined, year: page.query.year })
  const industryName = keptChoice('industryName', page.query.industryName)

  /** The subjects to choose from are those of the current exam. */
  const hasSubjects = computed(() => !about.value.industryId && !about.value.majorId)

  const list = useCatalogue(() => ({ courseType: type.value, ...about.value, ...(hasSubjects.value && subject.params) }), { covers: true, pageSize })

  /** Industry, year, major and subject are chosen together; without any of them the list is about the current exam. */
  function showAbout(label: string | undefined, next: CatalogueFilter): void {
    industryName.value = label
    about.value = next
    subject.clear()
  }

  return reactive({ list, pageSize, type, about, industryName, subject, hasSubjects, showAbout })
}

export const useCourses = () => useCourseList({ pageSize: isIpad() ? 8 : 5 })
export const useNewCourses = () => useCourseList({ pageSize: 5, type: COURSE_TYPE.package })
