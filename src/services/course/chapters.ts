import type { VideoLog } from '@/services/learning/learning-records'
import type { Chapter, LiveRecord } from '@/store/records'
import { schoolTime } from '@/utils/dates'
import { sameId, type Id } from '@/utils/ids'
import { hasTrials } from './trials'

/** The rules about a course's chapters that its pages share. */

const LIVE = 3
export const ARTICLE = 4

export const LIVE_NOW = 1
const LIVE_SOON = 2
export const LIVE_OVER = 3

/** Of a member's record of a lesson: how much of it they have studied. */
export interface LessonProgress extends Pick<VideoLog, 'moduleId' | 'playTime'> {
  /** A percentage. */
  playProcess?: number | null
}

/** Of the school: trials are for members only. */
const FOR_MEMBERS = 1

/** Who looks at a course, as far as its lessons ask. */
export interface Viewer {
  isLogin: boolean
  isOwner: boolean
  /** The school's rule about trials. */
  auditionType?: number
}

/** In their order, without the sections. */
export const lessonsOf = (chapters: Chapter[]): Chapter[] => chapters.flatMap((chapter) => (chapter.childrens.length ? chapter.childrens : [chapter]))

const isLive = ({ type }: Chapter): boolean => type === LIVE

/** It is watched in a live room: nothing has been recorded of it yet. */
export const isLiveRoom = (lesson: Chapter): boolean => isLive(lesson) && !lesson.ccVideoId

/** It is watched in the player, and may start there by itself. */
const isFilm = (lesson: Chapter): boolean => lesson.type === 1 || (isLive(lesson) && !isLiveRoom(lesson))

/** It is watched in the player. */
export const isVideo = (lesson: Chapter): boolean => lesson.type === 2 || isFilm(lesson)

/** A replay that can be watched already. */
export const isReady = ({ recordStatus }: LiveRecord): boolean => recordStatus === 1

/** A trial at a school that has trials. */
const isTrial = ({ isAudition }: Chapter, viewer: Viewer): boolean => isAudition === 1 && hasTrials(viewer)

/** It belongs to the course that they own, or is a trial. */
export const isOpenTo = (lesson: Chapter, viewer: Viewer): boolean => viewer.isOwner || isTrial(lesson, viewer)

/** The school lets them watch nothing before they have signed in. */
export const needsLogin = ({ isLogin, auditionType }: Viewer): boolean => auditionType === FOR_MEMBERS && !isLogin

/** Why somebody can't watch a lesson; empty when they can. */
export function refusal(lesson: Chapter, viewer: Viewer): string {
  if (needsLogin(viewer)) return '登录后才能试听哦'
  return isOpenTo(lesson, viewer) ? '' : '购买课程后，才能学习哦'
}

export interface Mark {
  kind: 'new' | 'trial' | 'now' | 'soon' | 'over'
  text: string
}

function liveMark({ liveStatus, liveTimeText = '', records }: Chapter): Mark[] {
  if (liveStatus === LIVE_NOW) return [{ kind: 'now', text: '直播中' }]
  if (liveStatus === LIVE_SOON) return [{ kind: 'soon', text: `${liveTimeText}开播` }]
  return liveStatus === LIVE_OVER ? [{ kind: 'over', text: records?.some(isReady) ? '回放' : '已结束' }] : []
}

/** For those who follow the course; others look at all of it for the first time. */
export const isNewTo = ({ isNew }: Chapter, { isOwner }: Viewer): boolean => isOwner && isNew === 1

/** What stands beside a lesson's name. To others than owners a school without trials says no more than the names. */
export function marksOf(lesson: Chapter, viewer: Viewer): Mark[] {
  if (viewer.isOwner) return [...(isNewTo(lesson, viewer) ? [{ kind: 'new', text: '新' } as const] : []), ...liveMark(lesson)]
  if (!hasTrials(viewer)) return []
  return [...(isTrial(lesson, viewer) ? [{ kind: 'trial', text: '试听' } as const] : []), ...liveMark(lesson)]
}

/** Empty without a record that tells it. */
export function progressText({ playTime, playProcess }: Partial<LessonProgress> = {}): string {
  if (playProcess === undefined || playProcess === null) return ''
  return playTime || playProcess ? `已学${playProcess}%` : '未学'
}

/** The lesson that is live now and that they can watch. */
export const liveNow = (chapters: Chapter[], viewer: Viewer): Chapter | undefined =>
  lessonsOf(chapters).find((lesson) => isLiveRoom(lesson) && lesson.liveStatus === LIVE_NOW && !refusal(lesson, viewer))

/**
 * The lesson that starts by itself: the wanted one, else the first trial. None, when that is no film; and none while
 * another lesson is live.
 */
export function firstLesson(chapters: Chapter[], viewer: Viewer, wanted?: Id): Chapter | undefined {
  if (liveNow(chapters, viewer)) return undefined
  const open = lessonsOf(chapters).filter((lesson) => !refusal(lesson, viewer))
  const lesson = open.find(({ chapterId }) => wanted && sameId(chapterId, wanted)) ?? open.find(({ isAudition }) => isAudition === 1)
  return lesson && isFilm(lesson) ? lesson : undefined
}

/** The lessons with a video that come with the course or are trials. */
export const playableLessons = (chapters: Chapter[], isOwner: boolean): Chapter[] =>
  lessonsOf(chapters).filter((lesson) => (lesson.videoId || lesson.ccVideoId) && (isOwner || lesson.isAudition === 1))

/** What follows a lesson among the playable ones. One that is no longer there counts as their first. */
export function nextLesson(playable: Chapter[], current: Id): Chapter | undefined {
  const index = playable.findIndex(({ chapterId }) => sameId(chapterId, current))
  return playable[Math.max(index, 0) + 1]
}

/** The live lesson that is announced: the one on the air, also when it has a video already, else the next to begin. */
export function nearestLive(chapters: Chapter[]): Chapter | undefined {
  const begins = ({ liveStartTime }: Chapter): number => schoolTime(liveStartTime).getTime() || Infinity
  const lives = lessonsOf(chapters).filter((lesson) => isLive(lesson) && lesson.liveStatus !== LIVE_OVER)
  return lives.find(({ liveStatus }) => liveStatus === LIVE_NOW) ?? lives.sort((one, other) => begins(one) - begins(other))[0]
}

/** What the directory lists: the announced lesson, once it is on the air, shows there only as part of a section. */
export function directoryOf(chapters: Chapter[]): Chapter[] {
  const announced = nearestLive(chapters)
  return announced?.liveStatus === LIVE_NOW ? chapters.filter((chapter) => chapter !== announced) : chapters
}

/** Nothing is there for them yet. */
export function isEmptyFor(chapters: Chapter[], viewer: Viewer): boolean {
  const live = nearestLive(chapters)
  return !directoryOf(chapters).length && (!live || refusal(live, viewer) !== '')
}
