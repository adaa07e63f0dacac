import { rememberOfMember, type Member } from '../account/members'
import type { Course } from '../data/courses'
import type { Call } from '../topic'
import { courseRow, endOf, startOf } from './courses'
import { heldFiles } from './held-files'

/** Lectures in a classroom: who has come, and what they get there. */

export const ABSENT = 0
export const PRESENT = 1
export const GONE = 2

type Presence = typeof ABSENT | typeof PRESENT | typeof GONE

const presences = rememberOfMember('lecture presences', () => new Map<string, Presence>())

/** The lecture that always runs begins anew again and again. */
const occasionOf = (course: Course): string => `${course.courseId} ${startOf(course).getTime()}`

export const presenceAt = (member: Member, course: Course): Presence => presences(member).get(occasionOf(course)) ?? ABSENT

export const notePresence = (member: Member, course: Course, presence: Presence): void => void presences(member).set(occasionOf(course), presence)

export const isRunning = (course: Course): boolean => course.day !== undefined && startOf(course).getTime() < Date.now() && Date.now() < endOf(course).getTime()

/** Too small a file has no size. */
const sizeOf = (kilobytes: number): number => (kilobytes < 10 ? 0 : kilobytes)

/** What the record of a lecture has beside that of a course. */
export const saleOf = (call: Call, course: Course, member: Member | undefined, isOwner: boolean) => ({
  ...courseRow(course).courseFacesale,
  signinType: member ? presenceAt(member, course) : ABSENT,
  productList: heldFiles(call, course, isOwner).map(({ id, name, link, kilobytes, downloads }) => ({
    materialId: id,
    materialName: name,
    liveFileSize: sizeOf(kilobytes),
    downnum: downloads,
    videoUrl: link,
  })),
})
