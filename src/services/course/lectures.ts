import { change, endpoint } from '@/calls'
import { isOwned, type CourseInfo } from './course-info'
import { courseReads, type Course } from './courses'
import { addressIn, type HandedFile } from './handed-files'
import { endOf, startOf } from './lecture-sale'

/** Those that the member has booked, as the school's list has them. */
export const getMyLectures = endpoint<Course[]>('GET', '/api-pro/school/member/getMyCourse', { reads: courseReads })

export const SIGN_IN = 1
export const SIGN_OUT = 2

export const signIn = change('PUT', '/api-pro/school/member/lecture/signIn')

/** What the foot of a lecture's page offers. */
export const BUTTON = { book: 1, early: 2, signIn: 3, leave: 4, left: 5, over: 6, running: 7 } as const

export function buttonOf(lecture: Pick<CourseInfo, 'useStatus' | 'courseFacesale'>, now: number): number {
  const { classdate, signinType } = lecture.courseFacesale ?? {}
  const owned = isOwned(lecture)
  const start = startOf(classdate)
  if (now < start) return owned ? BUTTON.early : BUTTON.book
  if (!(now < endOf(lecture.courseFacesale!))) return BUTTON.over
  return (owned && start < now && [BUTTON.signIn, BUTTON.leave, BUTTON.left][signinType ?? -1]) || BUTTON.running
}

/** The handouts. How large one is and how often it was fetched is told together, or not at all. */
export const handoutsOf = ({ courseFacesale }: Pick<CourseInfo, 'courseFacesale'>): HandedFile[] =>
  (courseFacesale?.productList ?? []).map(({ materialId, materialName: name, liveFileSize, downnum = 0, videoUrl }) => ({
    materialId,
    name,
    link: addressIn(videoUrl),
    ...(Number(liveFileSize) && { size: `${(Number(liveFileSize) / 1024).toFixed(2)}MB`, downnum }),
  }))
