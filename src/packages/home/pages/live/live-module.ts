/*
 * Runs a page with two tabs of live lessons, each with its own source: a list of recent lives,
 * grouped by day, and a paged catalogue of live courses. One subject filter feeds the parameters
 * of both. The tab index decides which source is asked again when the page shows.
 */
import { computed, ref } from 'vue'
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { currentMajor, useCatalogue } from '@/services/course/catalogue'
import { COURSE_TYPE, selectLatelyLivelist } from '@/services/course/courses'
import { useSubjectFilter } from '@/services/school/subject-filter'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { groupBy } from '@/utils/group-by'

/** The page's tabs. */
export const RECENT = 0
export const ALL = 1

export const useLiveModule = registerModuleCustom('liveModule', () => {
  const page = usePage<{ index: string }>()
  const session = useSession()
  const subject = useSubjectFilter()
  const tabIndex = ref(Number(page.query.index ?? RECENT))

  const recentLive = useRows(selectLatelyLivelist, () => {
    // Without a current major there are no parameters. The subject's come last, so they win over a
    // field of the same name in the major.
    const major = currentMajor()
    return major && { userId: session.uid, ...major, ...subject.params }
  }, { covers: true })
  const allLive = useCatalogue(() => ({ courseType: COURSE_TYPE.live, ...subject.params }), { pageSize: 10 })

  /** The recent lives by day, in the order in which they come. */
  const days = computed(() => groupBy(recentLive.rows, ({ liveDateDay }) => liveDateDay))

  function showTab(index: number): void {
    tabIndex.value = index
    page.scrollTo(0)
    // Only the recent list is asked again on a switch; the catalogue keeps its rows until the page
    // next shows.
    if (index === RECENT) void recentLive.load()
  }

  void recentLive.load()
  page.onShow(() => void (tabIndex.value === ALL ? allLive.refresh() : recentLive.load()))

  return { subject, tabIndex, recentLive, allLive, days, showTab }
})
