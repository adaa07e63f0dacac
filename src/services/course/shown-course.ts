import { computed, ref, shallowRef, watch, type Reactive } from 'vue'
import { orNothing, outcomeOf, tell, type Params } from '@/calls'
import { keptChoice, useRows } from '@/page'
import { usePage } from '@/runtime'
import { useLessonPlayer, type PlayedCourse, type Wanted } from '@/services/learning/lesson-player'
import type { Chapter } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { directoryOf, isEmptyFor, lessonsOf, LIVE_NOW, nearestLive } from './chapters'
import { getCourseInfo, selectCourseRelevance, type CourseInfo, type CourseYearVersion } from './course-info'
import { useLiveCountdown } from './live-countdown'

/** What names a course: one of a package and another year have no more. */
type CourseIds = Pick<CourseInfo, 'courseId' | 'goodsId'>

/** Where the learner is: one of a package or another year, and the lesson that they have watched there last. */
interface Reached extends CourseIds {
  moduleId?: Id
  playTime?: number
}

/**
 * The course that a page begins with. With a package come the chapters of its first recorded course; one of live courses
 * alone has its own.
 */
export const firstShown = (info: CourseInfo): CourseInfo => {
  const { courseId, goodsId } = info.courses[0] ?? info
  return { ...info, courseId, goodsId }
}

/**
 * The course whose lessons a page shows, with its years, its player and its next live lesson. The page enters one; the
 * learner may change to another, and the last that they tap, course, year or lesson, is the one that counts.
 * `asking`: what the service is asked for a course with. `own`: what the player has to know of the page's own course, given
 * the one that shows.
 */
export function useShownCourse(asking: (course: CourseIds) => Params, own: (shown?: CourseInfo) => Omit<PlayedCourse, 'courseId' | 'goodsId' | 'chapters'>) {
  const page = usePage()
  const session = useSession()

  /** Stays while its successor is on its way. */
  const selected = shallowRef<CourseInfo>()
  /** The course that has been entered; `selected` may be another year of it. */
  const chosenId = ref<Id>()
  /** What `selected` is about to give way to. */
  const coming = shallowRef<CourseIds>()
  /** By the learner, or in place of an empty one. */
  let isYearChosen = false

  const years = useRows(selectCourseRelevance, () => (chosenId.value ? { courseId: chosenId.value, isNew: true } : undefined))
  const chapters = computed(() => selected.value?.chapters ?? [])
  const live = computed(() => nearestLive(chapters.value))
  const player = useLessonPlayer(() => {
    const course = own(selected.value)
    return {
      ...course,
      courseId: selected.value?.courseId ?? '',
      goodsId: selected.value?.goodsId,
      chapters: chapters.value,
      chooses(lesson) {
        if (course.chooses?.(lesson) === false) return false
        // Who chooses a lesson stays with its course. One that follows by itself doesn't decide that.
        coming.value = undefined
        return true
      },
    }
  })
  const countDown = useLiveCountdown(() => live.value, loadChapters)

  const isSelected = ({ courseId }: CourseIds): boolean => sameId(courseId, selected.value?.courseId)

  /** Undefined when it fails, and when something else has been chosen meanwhile. */
  async function fetchCourse(wanted: CourseIds): Promise<CourseInfo | undefined> {
    coming.value = wanted
    const { data, refusal } = await outcomeOf(getCourseInfo(asking(wanted)))
    if (coming.value !== wanted) return undefined
    coming.value = undefined
    if (refusal && page.isFront()) tell(refusal)
    return data && { ...data, courseId: wanted.courseId, goodsId: wanted.goodsId }
  }

  /** Only the first course of a page takes the learner to its live room, and not again when they come back from there. */
  function enter(course: CourseInfo, wanted?: Wanted): void {
    const isFirst = !selected.value
    coming.value = undefined
    isYearChosen = false
    selected.value = course
    chosenId.value = course.courseId
    void player.resume(wanted, isFirst && !page.wasOpen)
  }

  const reached = keptChoice<Reached | undefined>('reached', undefined)
  watch(
    () => [selected.value, player.lesson, player.place.playTime] as const,
    ([course, lesson, playTime]) => {
      if (!course) return
      const { courseId, goodsId } = course
      const hasMoved = lesson && (player.isRunning || playTime !== lesson.initialTime)
      const watched = hasMoved ? { moduleId: lesson.videoParams.chapterId, playTime } : sameId(reached.value?.courseId, courseId) && reached.value
      reached.value = { ...watched, courseId, goodsId }
    },
  )

  /**
   * The page's own course has come. After a reload the learner is where they were, past what the page was opened for: that is
   * what `wanted` tells, in the class `first` of a package.
   */
  async function begin(course: CourseInfo, wanted: () => Wanted, first?: CourseIds): Promise<void> {
    const before = reached.value
    const place = before?.moduleId ? { moduleId: before.moduleId, playTime: before.playTime, isSpare: true } : wanted()
    const begun = before ?? first
    if (begun && !sameId(begun.courseId, course.courseId)) await changeCourse(begun, place)
    if (!selected.value && !coming.value) enter(course, place)
  }

  /** Nothing of it is the next member's business. */
  function forget(): void {
    if (!selected.value) return
    selected.value = chosenId.value = coming.value = reached.value = undefined
    void player.resume()
  }

  async function changeCourse(course: CourseIds, wanted?: Wanted): Promise<void> {
    coming.value = undefined
    const next = sameId(course.courseId, chosenId.value) ? undefined : await fetchCourse(course)
    if (next) enter(next, wanted)
    else leaveEmptyYear()
  }

  async function changeCourseYear(year: CourseIds): Promise<void> {
    coming.value = undefined
    const next = isSelected(year) ? undefined : await fetchCourse(year)
    if (!next) return
    isYearChosen = true
    selected.value = next
    await player.resume()
  }

  /** A course whose lessons are still to be recorded gives way to another year of it. */
  function leaveEmptyYear(): void {
    const other = years.rows.find((year) => !isSelected(year))
    if (other && !isYearChosen && !coming.value && isEmptyFor(chapters.value, own().viewer)) void changeCourseYear(other)
  }

  /** The time of a live lesson has come. */
  async function loadChapters(): Promise<void> {
    if (!selected.value) return
    const { courseId } = selected.value
    const course = await getCourseInfo(asking(selected.value), { quiet: true }).catch(orNothing)
    if (course && isSelected({ courseId })) renew(course)
  }

  /** Lessons change: a live one begins or is over, others are added or have been bought. */
  function renew(course: CourseInfo): void {
    const { courseId, goodsId } = selected.value!
    const renewed = course.chapters
    selected.value = { ...course, courseId, goodsId }
    const find = (id: Id): Chapter | undefined => lessonsOf(renewed).find(({ chapterId }) => sameId(chapterId, id))
    const before = player.liveChapterIn
    const now = before && find(before.chapterId)
    const isOver = before?.liveStatus === LIVE_NOW && now?.liveStatus !== LIVE_NOW
    if (isOver || (player.lesson && !find(player.lesson.videoParams.chapterId))) void player.resume()
    else player.liveChapterIn = now
  }

  /** The page has asked for its own course again. Another one that shows has to be asked for too. */
  async function refresh(course: CourseInfo): Promise<void> {
    if (isSelected(course)) renew(course)
    else await loadChapters()
  }

  watch(
    () => session.studentId,
    () => session.isLogin && selected.value && void player.resumeForMember(),
  )
  watch(() => years.rows, leaveEmptyYear)

  return {
    selected,
    chosenId,
    coming,
    chapters,
    directory: computed(() => directoryOf(chapters.value)),
    live,
    countDown,
    years,
    player,
    begin,
    enter,
    forget,
    refresh,
    changeCourse,
    changeCourseYear,
  }
}

/** As a page's store holds it. */
export type ShownCourse = Reactive<ReturnType<typeof useShownCourse>>

/** The years that its `<YearRow>` offers. Until they are known the course's own stands there: what is below must not move. */
export function offeredYears({ selected, years }: Pick<ShownCourse, 'selected' | 'years'>): CourseYearVersion[] {
  const { courseId = '', goodsId, relateYear } = selected ?? {}
  return years.rows.length || years.state === 'done' || !relateYear ? years.rows : [{ courseId, goodsId, relateYear }]
}
