/*
 * Gathers the daily practice of a subject: the days, a summary, the ranking and the start of a
 * paper. The three blocks are asked for separately and share the subject and the renewal by saved
 * answers. Days and summary also hang on the date and on the attempt last handed in. Starting
 * passes the membership check first, then finds the paper's id, then its details, and only then
 * begins.
 */
import { computed, reactive, ref } from 'vue'
import type { Flags, Params } from '@/calls'
import { useAction, useAnswer, useRows, useToday, type Call } from '@/page'
import { usePage } from '@/runtime'
import { getClockList, getEveryDayQuestionList, useDailyRanking } from '@/services/question/daily-practice'
import { ANSWERS_SAVED, type AnswersSaved } from '@/services/question/kept-answers'
import { getEveryDayData } from '@/services/question/last-practice'
import { followMembership, useMembership } from '@/services/question/membership'
import { benefitFor, PAPER_TYPE } from '@/services/question/paper-types'
import { paperApi } from '@/services/question/papers'
import { beginPaper } from '@/services/question/start'
import { usePracticeSubject } from '@/services/question/subjects'
import { integralSave } from '@/services/shop/user'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'

/** Each block comes and fails by itself. */
export function useEveryDay() {
  const page = usePage<{ taskId: string }>()
  const { taskId } = givenIn(page.query)
  const today = useToday()
  const subject = usePracticeSubject({ orGiven: true })
  const membership = useMembership()
  followMembership(subject)

  /** The attempt that was last handed in. */
  const latest = ref<Id>()
  page.on<AnswersSaved>(ANSWERS_SAVED, ({ source, isHandedIn }) => void (isHandedIn && (latest.value = source.answerId)))

  /** What is known of a day holds until midnight, or until a paper is handed in. */
  const ofToday = (): Params | undefined => (subject.value ? { subjectId: subject.value, today: today.value, latest: latest.value } : undefined)
  // Drops today and latest before calling: they only make the parameters differ once the day or
  // the attempt changes, and the service gets the subject alone. Flags in own win over those of
  // the caller.
  const ofSubject =
    <Data>(call: Call<Data>, own?: Flags): Call<Data> =>
    ({ subjectId }, flags) =>
      call({ subjectId }, { ...flags, ...own })
  const renewal = { renewedBy: [ANSWERS_SAVED] }
  const days = useRows(ofSubject(getClockList), ofToday, renewal)
  const summary = useAnswer(ofSubject(getEveryDayData, { needed: true }), ofToday, renewal)
  const ranking = useDailyRanking(() => subject.value, renewal)

  function load(): void {
    // None is waited for, so a slow or failing block doesn't hold up the others.
    for (const { load: ask } of [days, summary, ranking]) void ask()
  }

  const start = useAction(async () => {
    // Held for the whole run, because the learner can switch subjects during the waits below.
    const subjectId = subject.value
    if (!(await membership.allows(benefitFor(PAPER_TYPE.daily), subjectId))) return
    if (taskId) integralSave(taskId)
    // The rows come newest first, as the reversed strip shows, so this is the latest day listed.
    // Until rows are there, today stands in.
    const date = days.rows[0]?.day ?? today.value
    const id = await getEveryDayQuestionList({ subjectId, date }, { noLoading: true })
    const paper = await paperApi.getPaperInfo({ id }, { noLoading: true })
    // Who has chosen another subject meanwhile stays with that.
    const open: typeof page.open = async (to, query) => sameId(subject.value, subjectId) && page.open(to, query)
    // The type is set after the spread so that it wins over whatever type the paper brings.
    await beginPaper(open, { ...paper, paperType: PAPER_TYPE.daily }, { examType: 0 })
  })

  return reactive({
    subject,
    membership,
    today,
    days,
    /** The oldest first. */
    strip: computed(() => days.rows.toReversed()),
    summary,
    ranking,
    load,
    start,
  })
}
