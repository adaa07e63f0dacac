import { computed, shallowRef, watch } from 'vue'
import type { Params } from '@/calls'
import { useAnswer, useRows, type Loaded } from '@/page'
import { registerModuleCustom, usePage } from '@/runtime'
import { currentExam, currentMajor, getTopCourses } from '@/services/course/catalogue'
import { COURSE_TYPE, selectLatelyLivelist } from '@/services/course/courses'
import { getTopTeacher } from '@/services/course/teachers'
import { getEveryDayData, knowledgeRecord } from '@/services/question/last-practice'
import { getTimeAxis } from '@/services/school/exam-timetable'
import { filterFavorMajors, isUnplaced } from '@/services/school/intentions'
import { changeMajor, getExamMenu, getSubject } from '@/services/school/majors'
import { getHotNews } from '@/services/school/news'
import { getBannerList, getHomeTemplate, getHomeTemplateById, type HomeTemplate } from '@/services/school/school-page'
import { useLearner } from '@/store/learner'
import { coverFirstLoad } from '@/store/loading'
import type { FavorMajor } from '@/store/records'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { useInTurn } from './in-turn'
import { otherLayout } from './layouts'
import { navMajors } from './nav-majors'

/** Shown for a school without a template of its own. */
const PLAIN_TEMPLATE: HomeTemplate = { pageUrl: '/views/homes/home1/home1' }

const withMore = (exam: Params | undefined, more?: () => Params): Params | undefined => exam && { ...exam, ...more?.() }

/** Each block comes and fails by itself. */
export const useHomeModule = registerModuleCustom(() => {
  const page = usePage()
  const session = useSession()
  const learner = useLearner()
  const themePageId = shallowRef('')

  const ownTemplate = useAnswer(
    async (params, flags) => {
      const own = await (themePageId.value ? getHomeTemplateById : getHomeTemplate)(params, flags)
      // The page stays covered until it can be drawn. Where this fails, the layout's place offers to try again.
      if (own)
        await otherLayout(own)
          ?.load()
          .catch(() => undefined)
      return own
    },
    () => (themePageId.value ? { themePageId: themePageId.value } : { terminalType: '2' }),
    { covers: true },
  )
  /** undefined until the school has said which: no layout shows before. */
  const template = computed(() => {
    const isSettled = ownTemplate.state === 'done' || (ownTemplate.state === 'failed' && themePageId.value)
    return isSettled ? (ownTemplate.data ?? PLAIN_TEMPLATE) : undefined
  })
  watch(template, (own) => {
    if (own) useScreen().setThemeName(own.themeColor || 'blue')
    // Another school's page is on its way.
    else coverFirstLoad(page.id)
  })

  /** What belongs to the current exam is asked for once there is one. */
  const ofMajor = (more?: () => Params) => (): Params | undefined => withMore(currentMajor(), more)
  const topCourses = (more: () => Params) => useRows(getTopCourses, () => withMore(currentExam(), more))

  /** Where a member stopped practising; guests have nothing to go on with. */
  const ofMember = (): Params | undefined => (session.isLogin && learner.curMajorId ? { majorId: learner.curMajorId } : undefined)

  // The browser sends a few calls at once, so what stands at the top of the page is asked for first.
  const answers = {
    banners: useRows(getBannerList, () => ({ userId: session.uid, dictCode: 1, clientType: '0' })),
    timeAxis: useRows(getTimeAxis, ofMajor()),
    lives: useRows(
      selectLatelyLivelist,
      ofMajor(() => ({ userId: session.uid, topSize: 20 })),
    ),
    lectures: topCourses(() => ({ courseType: COURSE_TYPE.lecture, userId: session.uid })),
    news: useRows(
      getHotNews,
      ofMajor(() => ({ pageSize: 3 })),
    ),
    courses: topCourses(() => ({ homePage: 1 })),
    teachers: useRows(
      getTopTeacher,
      ofMajor(() => ({ pageSize: 3 })),
    ),
    lastChapter: useAnswer(knowledgeRecord, ofMember),
    lastDaily: useAnswer(getEveryDayData, ofMember),
    packages: topCourses(() => ({ courseType: COURSE_TYPE.package, homePage: 1 })),
    basics: topCourses(() => ({ courseType: COURSE_TYPE.basic, homePage: 1 })),
  }

  /** What the layout shows, from top to bottom. */
  const blocks = shallowRef<Loaded[]>([])
  const shownBlocks = useInTurn(() => blocks.value)

  /** Why all of them have failed, where it is one reason, such as the school's maintenance: saying that once is enough. */
  const failure = computed(() => {
    const [first, ...others] = blocks.value.filter(({ state }) => state !== 'idle')
    const isCommon = others.length > 0 && [first!, ...others].every(({ state, reason }) => state === 'failed' && reason === first!.reason)
    return isCommon ? { reason: first!.reason } : undefined
  })

  page.onShow(() => {
    void getSubject()
    void getExamMenu()
  })
  /** The whole page, anew. */
  function load(): void {
    for (const { load } of [ownTemplate, ...Object.values(answers)]) void load()
  }

  function changeMemberMajor(major: FavorMajor): void {
    if (major.specialtyId || isUnplaced(major, learner.majorDicts)) void page.open('/packages/course/views/majors/newMajors', { active: 2 })
    else void changeMajor(major)
  }

  watch(() => [learner.majorDicts, learner.favorMajors], filterFavorMajors, { immediate: true })

  return {
    themePageId,
    template,
    isFailed: computed(() => !template.value && ownTemplate.state === 'failed'),
    reason: computed(() => ownTemplate.reason),
    ...answers,
    blocks,
    /** Where a block stands among those that show; -1 until its turn. */
    placeOf: (answer: Loaded): number => shownBlocks.value.indexOf(answer),
    failure,
    /** More blocks are on their way. */
    isWaiting: computed(() => blocks.value.some((answer) => answer.state === 'loading' && !shownBlocks.value.includes(answer))),
    navMajors: computed(() => navMajors(learner)),
    load,
    changeMemberMajor,
  }
})
