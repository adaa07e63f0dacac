import { computed, reactive, shallowRef, watch } from 'vue'
import { toLogin, totalOf, type Params } from '@/calls'
import { forMember, handOver, useAction, useAnswer, useCount, useRows, type Loaded } from '@/page'
import { registerModuleCustom, storage, usePage } from '@/runtime'
import { examMenu, getExamKnowCount, getQuestionData, SURVEY, surveyCatalogue, type ExamMenuEntry, type SurveyCatalogue } from '@/services/question/bank-tab'
import { ANSWERS_SAVED } from '@/services/question/kept-answers'
import { getEveryDayData, knowledgeRecord, type ChapterRecord } from '@/services/question/last-practice'
import { ANY, followMembership, useMembership } from '@/services/question/membership'
import { getErrorCount, getMyQuestionPage } from '@/services/question/my-questions'
import { getQuestionNoteList } from '@/services/question/question-notes'
import { usePracticeSubject } from '@/services/question/subjects'
import { dayCount, getTimeAxis, isPast } from '@/services/school/exam-timetable'
import { getSubject } from '@/services/school/majors'
import { getBannerList } from '@/services/school/school-page'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import type { Destination } from './tiles'

/** In the menu: the chapter practice, which has a block of its own. */
const CHAPTERS = '1'

/** Of a list only how many rows it has. */
const ALL_ROWS = { pageNum: 1, pageSize: 100 }

/** What stands in place of a figure while it is unknown. Who has none yet has 0. */
const figure = ({ state }: Loaded, value: unknown): number | '–' => (state === 'loading' || state === 'failed' ? '–' : Number(value) || 0)

/** What the tab shows of the current exam and its subject. Each block comes and fails by itself. */
function useExamHome() {
  const page = usePage()
  const session = useSession()
  const learner = useLearner()
  const subject = usePracticeSubject()
  const membership = useMembership()

  const ofMajor = (): Params | undefined => (learner.curMajorId ? { majorId: learner.curMajorId } : undefined)
  const ofSubject = (): Params | undefined => (subject.value ? { majorId: learner.curMajorId, subjectId: subject.value } : undefined)
  const ofMember = (more?: Params) => (): Params | undefined =>
    session.isLogin && subject.value ? { majorId: learner.curMajorId, subjectId: subject.value, ...more } : undefined

  const banners = useRows(getBannerList, () => ({ userId: session.uid || undefined, dictCode: 2, clientType: '2' }))
  const timeAxis = useRows(getTimeAxis, ofMajor)
  const menu = useAnswer<Record<string, unknown>>(examMenu, ofMajor)
  const points = useCount(getExamKnowCount, ofSubject)
  const notes = useCount(totalOf(getQuestionNoteList), () =>
    session.isLogin && learner.curMajorId ? { ...ALL_ROWS, userId: session.uid, majorId: learner.curMajorId } : undefined,
  )

  const growing = { renewedBy: [ANSWERS_SAVED] }
  const practised = useAnswer(getQuestionData, ofMember(), growing)
  const chapter = useAnswer(knowledgeRecord, ofMember(), growing)
  const errors = useAnswer(getErrorCount, ofMember(), growing)
  const stars = useCount(totalOf(getMyQuestionPage), ofMember({ ...ALL_ROWS, type: 'star' }), growing)
  const daily = useAnswer(getEveryDayData, ofMember(), growing)

  watch(
    () => menu.data,
    (data) => data && learner.setExamMenuData(data),
  )
  followMembership(subject)

  /** The codes of what the school offers in the subject, in its order; undefined until that is known. */
  const entries = computed(() => {
    const offered = menu.data ?? learner.examMenuData
    const own = offered[String(subject.value)] as ExamMenuEntry[] | undefined
    return own || menu.state === 'done' ? (rowsIn(own) ?? []).map(({ dictValue }) => String(dictValue)) : undefined
  })

  const surveys = useAnswer(surveyCatalogue, () => (ofMember()() ? { majorId: learner.curMajorId, status: 0 } : undefined))
  /** Offered anew with each answer. */
  const survey = shallowRef<SurveyCatalogue>()
  watch(
    () => surveys.data,
    (data) => {
      if (data) handOver(SURVEY, forMember(data.id), data.styles)
      else storage.set(SURVEY, null)
      survey.value = data
    },
  )

  function load(): void {
    for (const { load: ask } of [banners, timeAxis, menu, points, notes, surveys, practised, chapter, errors, stars, daily]) void ask()
  }
  // The first ones are asked for with the subject.
  page.onShow(() => learner.hasSubjects && void getSubject())

  /** A page over this one, or one before it was ever opened, may have found that the membership lacks something. */
  watch(
    () => page.isShown() && session.isShowVip,
    (isAsked) => isAsked && Object.assign(membership, { isOpen: true, openVip: session.examAuthInfo.openVip, lacked: ANY }),
    { immediate: true },
  )
  watch(
    () => membership.isOpen,
    (isOpen) => isOpen || session.setIsShowVip(false),
  )
  page.onHide(() => session.setIsShowVip(false))

  /** What the tab leads to is for members of the school. */
  const open = useAction(async ({ to, query, benefit }: Destination) => {
    if (!session.isLogin) return toLogin()
    if (!benefit || (await membership.allows(ANY, subject.value))) await page.open(to, query?.(subject))
    else membership.lacked = benefit
  })

  return {
    open,
    load,
    subject,
    membership,
    banners,
    menu,
    survey,
    isExamOver: computed(() => isPast(timeAxis.rows[0]?.overTime)),
    daysLeft: computed(() => figure(timeAxis, dayCount(timeAxis.rows[0]?.overTime))),
    figures: computed(() => {
      const { accuracy, answerNum, avgScore, paperNum } = practised.data ?? {}
      return [
        { label: '平均正确率', value: figure(practised, accuracy), unit: '%' },
        { label: '做题个数', value: figure(practised, answerNum), unit: '个' },
        { label: '平均成绩', value: figure(practised, avgScore), unit: '分' },
        { label: '试卷套数', value: figure(practised, paperNum), unit: '套' },
      ]
    }),
    counts: reactive({
      errors: computed(() => figure(errors, errors.data?.surplus)),
      notes: computed(() => figure(notes, notes.data?.count)),
      stars: computed(() => figure(stars, stars.data?.count)),
      days: computed(() => figure(daily, daily.data?.clockDay)),
    }),
    /** The last chapter practice; its block shows unless the subject is known to have no knowledge point. */
    chapter,
    chapterFigure: (name: keyof ChapterRecord) => figure(chapter, chapter.data?.[name]),
    hasChapters: computed(() => Boolean(entries.value?.includes(CHAPTERS)) && points.data?.count !== 0),
    tiles: computed(() => entries.value?.filter((code) => code !== CHAPTERS)),
    /** A tap on the current one loads it anew. */
    chooseSubject(value: Id | null): void {
      learner.setCurSubjectId(value)
      load()
    },
  }
}

export const useExamHomeModule = registerModuleCustom(useExamHome)
