import { endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'
import { courseReads, type Course } from './courses'

/** What the school has put together for a whole major. */
export interface CourseTopic {
  topicId: Id
  /** Courses to try. */
  productList: Course[]
}

/** A tutoring plan of a topic. */
export interface ClassPackage {
  mtcId: Id
  className: string
  classCourseList: ClassPackageSubject[]
  /** Whom it suits. */
  applicablePopulation?: string | null
  classInfoList: ClassPhase[]
  /** How long it is valid. */
  courseGuarantee?: string | null
  /** What comes with it, one thing a line. */
  classFeature?: string | null
  /** What the school promises, one thing a line. */
  courseFeature?: string | null
}

/** A subject of a plan, with the courses through which it is bought. */
export interface ClassPackageSubject {
  tccId: Id
  name: string
  price: number
  productList: Course[]
}

export interface ClassPhase {
  phaseName: string
  classInfoList: { className: string }[]
}

const topic: Reads<CourseTopic> = { productList: [courseReads] }
const plan: Reads<ClassPackage> = { classCourseList: [{ productList: [courseReads] }], classInfoList: [{ classInfoList: 'list' }] }

export const getTopics = endpoint<CourseTopic[]>('GET', '/api-pro/school/course/topic/list', { noCheckAuth: true, reads: topic })
export const loadClass = endpoint<ClassPackage[]>('GET', '/api-pro/school/course/topic/class/list', { noCheckAuth: true, reads: plan })
