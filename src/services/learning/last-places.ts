import { storage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'

/** Where a member has stopped in a course, as this phone knows it. Times are in seconds. */
interface LastPlace {
  memberId: Id
  courseId: Id
  /** The lesson's `chapterId`. */
  moduleId: Id
  playTime: number
  totalTime: number
}

const KEY = 'lastPlaces'

/** Of so many courses, those that were watched last. */
const KEPT = 20

const all = (): LastPlace[] => storage.get<LastPlace[]>(KEY) || []

/** `onlyForward`: the lesson began before anybody knew where the member had stopped, so it takes no other one's place. */
export function keepLastPlace({ memberId, courseId, moduleId, playTime, totalTime, onlyForward }: LastPlace & { onlyForward?: boolean }): void {
  const places = all()
  const former = places.find((place) => sameId(place.memberId, memberId) && sameId(place.courseId, courseId))
  if (onlyForward && former && !(sameId(former.moduleId, moduleId) && former.playTime < playTime)) return
  const others = places.filter((place) => place !== former)
  storage.set(KEY, [{ memberId, courseId, moduleId, playTime, totalTime }, ...others].slice(0, KEPT))
}

/** The last one first: for as long as the service hasn't told what it knows. */
export const lastPlaces = (memberId: Id): Pick<LastPlace, 'moduleId' | 'playTime' | 'totalTime'>[] =>
  all()
    .filter((place) => sameId(place.memberId, memberId))
    .map(({ moduleId, playTime, totalTime }) => ({ moduleId, playTime, totalTime }))
