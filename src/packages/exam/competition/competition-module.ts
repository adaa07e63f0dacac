/*
 * Loads the contests, takes one as the active one and shows its subjects and the days left. The
 * cards depend on the active contest and on the current major, so contests have to be loaded
 * before cards. Each show of the page runs this anew and starts again from the first contest.
 */
import { computed, ref } from 'vue'
import { useRows } from '@/page/answers'
import { schoolNow, usePage } from '@/runtime'
import { currentMajor } from '@/services/course/catalogue'
import { arcadeApi, sayTitled, type Arcade, type ArcadeDetails } from '@/services/question/contests'
import { useNeededExam } from '@/services/school/needed-exam'
import { registerModuleCustom } from '@/store/page-module'
import { localTime } from '@/utils/dates'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'

const DAY = 86_400_000

/** The contests of the school, of which one shows its subjects. */
export const useCompetitionModule = registerModuleCustom(
  'competitionModule',
  () => {
    const page = usePage<{ taskId: string }>()
    const { taskId } = givenIn(page.query)

    const periods = useRows<Arcade>(arcadeApi.getArcade)
    const chosen = ref<Id>()
    const active = computed(() => periods.rows.find(({ id }) => sameId(id, chosen.value)) ?? periods.rows[0])
    const cards = useRows<ArcadeDetails>(
      arcadeApi.getArcadeInfoList,
      () => (active.value && currentMajor() ? { arcadeId: active.value.id, ...currentMajor() } : undefined),
    )
    const daysLeft = ref(0)
    const exam = useNeededExam()

    function choose(id?: Id): void {
      chosen.value = id
      // An end 36 hours ahead gives floor(1.5) = 1 day, and one that has passed gives 0. An end
      // that yields NaN leaves the former number standing.
      const end = localTime(active.value?.endTime).getTime()
      if (end) daysLeft.value = Math.max(0, Math.floor((end - schoolNow()) / DAY))
    }

    async function load(): Promise<void> {
      choose()
      await periods.load()
      // Counts the days again from the rows that have just come, and keeps a contest chosen while
      // they were loading.
      choose(chosen.value)
      await cards.load()
    }
    page.onShow(load)

    async function open({ id: arcadeDetailsId }: ArcadeDetails): Promise<void> {
      if (schoolNow() < localTime(active.value?.startTime).getTime()) await sayTitled('活动暂未开始!')
      else await page.open('/packages/exam/competition/competitionDetails/competitionDetails', { arcadeDetailsId, taskId })
    }

    return { exam, periods, active, cards, daysLeft, choose, load, open }
  },
)
