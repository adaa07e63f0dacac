/*
 * Loads the novice and daily tasks that bring points, judges which are done, and leads to where
 * one can be done. A task counts as done by the shop's word or by what the app knows itself. Where
 * the two differ, `unheard` lists the task and a watcher reports it through `integralSave`.
 * `start` takes the learner on by the task's `pageUrl`.
 */
import { computed, reactive, watch } from 'vue'
import { shopRecord } from '@/calls'
import { config } from '@/config'
import { useAnswer, useToday } from '@/page'
import { events, toast, usePage, type PageAddress } from '@/runtime'
import { haveSettings } from '@/services/school/settings'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { SHOP_CHANGED } from './changes'
import { useOwnFigures } from './own-figures'
import { integralSave } from './user'

export interface IntegralTask {
  id: Id
  name: string
  icon: string
  /** What it brings. */
  integral: number
  remark: string
  /** Where it is done. */
  pageUrl: string
  isFinish: boolean | number
}

interface TaskLists {
  novice: IntegralTask[]
  daily: IntegralTask[]
}

/**
 * A number is asked for because `isDone` puts it through Boolean, to which the text "0" would be
 * true.
 */
const tasksRead = [{ isFinish: 'number' }] as const
const integralTask = shopRecord<TaskLists>('user/integralTask', { novice: tasksRead, daily: tasksRead })

export const POINTS_CENTRE = '/packages/shop/pages/users/new_integral/index'
const BINDING = '/packages/me/views/bind/bind'
const EXAM_NEWS = '/packages/home/pages/examination/examination?tab=0'
const STUDY = '/views/study/study'

/** The tasks that bring points. Who has signed in today, or follows the school's account, has done those two already. */
export function usePointsTasks({ hasSigned = () => false }: { hasSigned?: () => boolean } = {}) {
  const page = usePage()
  const session = useSession()
  const school = useSchool()
  const tasks = useAnswer(integralTask, undefined, { renewedBy: [SHOP_CHANGED] })
  useOwnFigures()

  const isDone = ({ isFinish, pageUrl }: IntegralTask): boolean =>
    Boolean(isFinish) || (pageUrl === BINDING && Boolean(session.userInfo.subscribe)) || (pageUrl === POINTS_CENTRE && hasSigned())

  /** The shop hasn't heard that they are done. Once a show and a day is enough: it may refuse them. */
  const unheard = computed(() => [...(tasks.data?.novice ?? []), ...(tasks.data?.daily ?? [])].filter((task) => !task.isFinish && isDone(task)))
  // Ids already sent. Without them a task that the shop still lists as unfinished after a reload
  // would be sent again whenever `unheard` is computed anew.
  const reported = new Set<Id>()
  page.onShow(() => reported.clear())
  // A page left open past midnight gets no show, so the new day clears the ids here too, and loads
  // lists in which daily tasks may be open again.
  watch(useToday(), () => {
    reported.clear()
    void tasks.load()
  })
  watch(unheard, (found) => {
    for (const { id } of found.filter((task) => !reported.has(task.id))) {
      // Noted before sending and without waiting for the answer, so a run of the watcher in
      // between skips it.
      reported.add(id)
      integralSave(id)
    }
  })

  async function start({ id, pageUrl }: IntegralTask): Promise<unknown> {
    if (pageUrl === POINTS_CENTRE) return page.address.startsWith(POINTS_CENTRE) ? page.scrollTo(0) : page.open(POINTS_CENTRE)
    if (pageUrl === BINDING) {
      // `orgInfo` is read after this wait; without settings the tap ends here, with neither page
      // nor toast.
      if (!(await haveSettings())) return
      return config.siteType === 0 && school.orgInfo.wechat_appid ? page.open(BINDING) : toast('机构没有关联公众号')
    }
    if (pageUrl === EXAM_NEWS) {
      // Opening this page is reported at once, as `isDone` has no rule of its own for it.
      integralSave(id)
      return page.open(EXAM_NEWS)
    }
    if (pageUrl === STUDY) {
      // The id goes by event because this call of `switchTab` carries no query, unlike the
      // `taskId` given to `open` below.
      events.emit('getTaskId', id)
      return page.switchTab(STUDY)
    }
    return page.open(pageUrl as PageAddress, { taskId: id })
  }

  return reactive({ tasks, isDone, start })
}

export type PointsTasks = ReturnType<typeof usePointsTasks>
