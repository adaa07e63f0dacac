import { asMember, endpoint, refuse, type Flags, type Params, type Reads } from '@/calls'
import type { Area, Chapter } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { isRecord } from '@/utils/records'
import type { CourseNote, CoursePaper, CourseQuestion } from './course-study'
import { COURSE_TYPE } from './courses'
import type { CourseComment } from './evaluations'
import type { LectureFile } from './lecture-files'
import type { LectureSale } from './lecture-sale'
import type { Teacher } from './teachers'

/** One course of a package. */
export interface PackageMember {
  courseId: Id
  goodsId?: Id
  courseName: string
  icon?: string
  iconZfx?: string
  subjectId?: Id
  subjectName?: string
  relateYear?: string
  /** 1: new in the package. */
  isNew?: number
  /** 0 goes on, 1 is complete, 2 is being recorded. */
  completeStatus?: number
  /** How long it is, and how much of that its owner has watched, in seconds. */
  totalTimes?: number
  learnTimes?: number
  /** A percentage. */
  learnProcess?: number
  /** Of a course that is given with the package: by this id the stages name it. */
  relCourseId?: Id
}

/** A stage of a package. */
export interface MealSort {
  name: string
  rsId: Id
  /** The least comes first. */
  sort: number
  /** The ids of its courses, joined with commas. */
  courseIds: string
}

/** A course, or a package of courses, as its own page shows it. */
export interface CourseInfo {
  courseId: Id
  /** The shop product through which it is bought. */
  goodsId?: Id
  courseName: string
  /** One of `COURSE_TYPE`. */
  courseType: number
  /** Whether the learner owns it: ask `isOwned()`. */
  useStatus: number
  /** Its owner has to sign an agreement first: ask `isToSign()`. */
  agreementStatus?: number
  /** 1: sold by region; 2: a task course, in which nobody skips ahead. */
  objectType?: number
  /** Where it is sold. */
  regionList: { id: Id; name: string }[]
  isFreeGet?: number
  salePrice?: number | string
  icon?: string
  iconZfx?: string
  className?: string
  hours?: number
  validText?: string
  /** Until when its owner may study it. */
  validEndTime?: string
  /** Its exam. */
  specialtyId?: Id
  majorName?: string
  /** 1: its owner may keep its lessons on the phone. */
  canDownload?: number
  /** A percentage. */
  learnProces?: number
  /** HTML. */
  courseDetail?: string
  relateYear?: string
  chapters: Chapter[]
  courses: PackageMember[]
  lives: PackageMember[]
  /** Courses of any exam that are given with the package. */
  relevanceCourses: PackageMember[]
  services: { title: string; memo?: string }[]
  teachers: Teacher[]
  files: LectureFile[]
  papers: CoursePaper[]
  /** The member's own. */
  courseNotes: CourseNote[]
  /** Everybody's. */
  courseQuestion: CourseQuestion[]
  mealSortList: MealSort[]
  /** Of a lecture in a classroom only, as are its `comments`. */
  courseFacesale?: LectureSale
  comments: CourseComment[]
  /** Of a book only: what it is about, as HTML. */
  courseBook?: { bookDesc?: string }
}

/** As `useStatus`. */
export const OWNED = 2

export const isOwned = ({ useStatus }: Pick<CourseInfo, 'useStatus'>): boolean => useStatus === OWNED

/** Its price depends on the province. */
export const isSoldByRegion = ({ objectType }: CourseInfo): boolean => objectType === 1

/** The area as the course names it, unless it isn't sold there. */
export function regionOf(course: CourseInfo, area?: Area): Area | undefined {
  if (!isSoldByRegion(course)) return area
  const region = course.regionList.find(({ id }) => sameId(id, area?.value))
  return region && { value: region.id, label: region.name }
}

export const isPackage = ({ courseType }: CourseInfo): boolean => courseType === COURSE_TYPE.package

/** The course with which a package is studied first. */
export const firstOfPackage = ({ courses, lives }: CourseInfo): PackageMember | undefined => courses[0] ?? lives[0]

/** A subject of a package with its courses. */
export interface PackageSubject extends Pick<PackageMember, 'subjectId' | 'subjectName'> {
  courses: PackageMember[]
}

/** The courses of a package, by subject in the order in which those come. `key`: what tells one subject from another. */
export const bySubject = (members: PackageMember[], key: 'subjectId' | 'subjectName' = 'subjectId'): PackageSubject[] =>
  uniqueBy(members, (member) => member[key]).map((first) => ({
    subjectId: first.subjectId,
    subjectName: first.subjectName,
    courses: members.filter((member) => String(member[key]) === String(first[key])),
  }))

/** The same course in another year. */
export interface CourseYearVersion {
  courseId: Id
  goodsId?: Id
  relateYear: string
}

export interface PlayUrl {
  /** "FD", "LD", "SD" or "HD". */
  definition: string
  playURL: string
}

const member: Reads<PackageMember> = { isNew: 'number', completeStatus: 'number', totalTimes: 'number', learnTimes: 'number', learnProcess: 'number' }

const chapter: Reads<Chapter> = {
  type: 'number',
  isAudition: 'number',
  isNew: 'number',
  liveStatus: 'number',
  records: [{ recordStatus: 'number' }],
  get childrens() {
    return [chapter] as const
  },
}

const course: Reads<CourseInfo> = {
  courseType: 'number',
  useStatus: 'number',
  agreementStatus: 'number',
  objectType: 'number',
  isFreeGet: 'number',
  canDownload: 'number',
  learnProces: 'number',
  chapters: [chapter],
  courses: [member],
  lives: [member],
  relevanceCourses: [member],
  courseNotes: [{ isHard: 'number' }],
  services: 'list',
  teachers: 'list',
  files: 'list',
  regionList: 'list',
  papers: 'list',
  courseQuestion: 'list',
  mealSortList: [{ sort: 'number' }],
  courseFacesale: { type: 'number', signinType: 'number', productList: 'list' },
  comments: [{ grade: 'number' }],
}

const getInfo = asMember(endpoint<CourseInfo | null>('GET', '/api-pro/school/course/info', { reads: course }), ({ data }) => isRecord(data) && !isOwned(data), {
  beside: true,
})

/** One course with its chapters. Without a record of it there is none, whatever the answer's code says. */
export async function getCourseInfo(params: Params, flags?: Flags): Promise<CourseInfo> {
  const info = await getInfo(params, flags)
  if (isRecord(info)) return info
  throw refuse('gone', '课程不存在或已下架', { isQuiet: flags?.quiet })
}

/** Where a video plays from, in each of its definitions. */
export const getVideoUrls = asMember(endpoint<PlayUrl[] | null>('GET', '/api-pro/school/course/video/playUrls'), ({ refusal }) => refusal !== undefined)

/** All years of a course, itself included. */
export const selectCourseRelevance = endpoint<CourseYearVersion[]>('GET', '/api-pro/school/course/selectCourseRelevance')
