import { computed, ref } from 'vue'
import { usePage } from '@/runtime'
import { useRows } from '@/services/answers'
import { useCatalogue } from '@/services/catalogue'
import { selectLatelyLivelist, type Course } from '@/services/courses'
import { useSubjectFilter } from '@/services/subject-filter'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** The page's tabs. */
export const RECENT = 0
export const ALL = 1

const LIVE = 2

export const useLiveModule = registerModuleCustom('liveModule', () => {
  const page = usePage<{ index: string }>()
  const learner = useLearner()
  const session = useSession()
  const subject = useSubjectFilter()
  const tabIndex = ref(Number(page.query.index ?? RECENT))

  const recentLive = useRows(selectLatelyLivelist, () =>
    learner.curMajorId ? { userId: session.uid, majorId: learner.curMajorId, ...subject.params } : undefined,
  )
  const allLive = useCatalogue(() => ({ courseType: LIVE, ...subject.params }), { pageSize: 10 })

  /** The recent lives by day, in the order in which they come. */
  const days = computed(() => {
    const days = new Map<string, Course[]>()
    for (const live of recentLive.rows) {
      const day = live.liveDateDay ?? ''
      days.set(day, [...(days.get(day) ?? []), live])
    }
    return Array.from(days, ([name, childList]) => ({ name, childList }))
  })

  function showTab(index: number): void {
    tabIndex.value = index
    page.scrollTo(0)
    if (index === RECENT) void recentLive.load()
  }

  void recentLive.load()
  page.onShow(() => void (tabIndex.value === ALL ? allLive.refresh() : recentLive.load()))

  return { subject, tabIndex, recentLive, allLive, days, showTab }
})
