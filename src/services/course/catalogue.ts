import { endpoint, type Flags, type Params } from '@/calls'
import { usePager, type Options, type Pager } from '@/page'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { courseReads as reads, type Course } from './courses'

// Each of a major, and of a self-study specialty.
const getCourseList = endpoint<Course[]>('GET', '/api-pro/school/course/list', { reads })
const getZkCourseList = endpoint<Course[]>('GET', '/api-pro/school/course/zk/list', { reads })
export const getCourses = endpoint<Course[]>('GET', '/api-pro/school/course/tops', { noCheckAuth: true, reads })
const getZkCourses = endpoint<Course[]>('GET', '/api-pro/school/course/zk/tops', { reads })

export const getCatalogue = (params: Params, flags?: Flags): Promise<Course[]> => (params.regionCategoryId ? getZkCourseList : getCourseList)(params, flags)

/** The courses most in demand. */
export const getTopCourses = (params: Params, flags?: Flags): Promise<Course[]> => (params.regionCategoryId ? getZkCourses : getCourses)(params, flags)

/** The current major or specialty as those calls want it named; undefined while there is none. */
export function currentExam(): Params | undefined {
  const { needsMajor, isZk, zkMajorData, curMajorId } = useLearner()
  const id = isZk ? zkMajorData.majorId : curMajorId
  return id && !needsMajor ? { [isZk ? 'regionCategoryId' : 'majorId']: id } : undefined
}

/** The same for calls that take any exam as `majorId`, with what else they are told. */
export function currentMajor(more?: Params): Params | undefined {
  const { needsMajor, curMajorId } = useLearner()
  return curMajorId && !needsMajor ? { majorId: curMajorId, ...more } : undefined
}

export interface CatalogueFilter extends Params {
  /** A category of the school's majors in place of one major, and a year of it. */
  industryId?: Id
  year?: Id
  /** Unless given it is the current major. */
  majorId?: Id
}

/** What every list of courses asks: by specialty, industry or major. Nothing while the learner has no exam. */
export function catalogueQuery({ industryId, year, majorId, ...own }: CatalogueFilter): Params | undefined {
  const about = industryId ? { industryId, year } : majorId ? { majorId } : currentExam()
  return about && { userId: useSession().uid, ...own, ...about }
}

/** A list of courses, page by page. */
export const useCatalogue = (filter: () => CatalogueFilter, options: Options & { pageSize: number }): Pager<Course> =>
  usePager(getCatalogue, () => catalogueQuery(filter()), options)
