import { computed, shallowRef, watch } from 'vue'
import { tabBar, usePage } from '@/runtime'
import type { Course, Teacher } from '@/services/courses'
import { changeMajor, filterFavorMajors, getExamMenu, getSubject } from '@/services/majors'
import type { Params, Reply } from '@/services/request'
import { openMajorChooser, useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import type { FavorMajor } from '@/store/records'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { themeColor } from '@/styles/themes'
import { dayCount } from '@/utils/dates'
import type { Id } from '@/utils/ids'
import { newest } from '@/utils/time'
import { homeApi, type Banner, type HomeTemplate, type NewsItem, type PracticeSubject, type TimeAxis } from './home-api'
import { navMajors } from './nav-majors'

/** Shown for a school without a template of its own. */
const PLAIN_TEMPLATE: HomeTemplate = { pageUrl: '/views/homes/home1/home1' }

const BASIC = 1
const PACKAGE = 5
const LECTURE = 6

/** The upcoming lives that a layout shows at the most. */
const LIVES = 6

export const useHomeModule = registerModuleCustom('homeModule', () => {
  const page = usePage()
  const session = useSession()
  const learner = useLearner()
  const screen = useScreen()

  /** null until a template has loaded: no layout shows before. */
  const template = shallowRef<HomeTemplate | null>(null)
  const themePageId = shallowRef('')
  const bannerList = shallowRef<Banner[]>([])
  /** null until the first answer: only then an empty list means that there are no courses. */
  const courseList = shallowRef<Course[] | null>(null)
  const basicsList = shallowRef<Course[]>([])
  const mealList = shallowRef<Course[]>([])
  const liveList = shallowRef<Course[]>([])
  const facesales = shallowRef<Course[]>([])
  const hotNewsList = shallowRef<NewsItem[]>([])
  const teacherList = shallowRef<Teacher[]>([])
  const timeAxis = shallowRef<Partial<TimeAxis> & { dayCount?: number }>({})
  const everyDayData = shallowRef<PracticeSubject>({})
  const knowledgeData = shallowRef<PracticeSubject>({})

  /** One block of the page: the newest answer fills it, and a refused one leaves what is there. */
  function loader<Data>(call: () => Promise<Reply<Data>> | undefined, fill: (reply: Reply<Data>) => void): () => Promise<void> {
    const ask = newest(async () => call())
    return async () => {
      const reply = await ask()
      if (reply?.code === 200) fill(reply)
    }
  }

  /** A list. The service may answer null for an empty one; its block then doesn't show. */
  function listLoader<Row>(list: { value: Row[] | null }, call: () => Promise<Reply<Row[]>> | undefined): () => Promise<void> {
    return loader(call, ({ data }) => (list.value = data ?? []))
  }

  /** The courses most in demand, of the current major or self-study specialty. */
  function courseLoader(list: { value: Course[] | null }, asked: () => Params): () => Promise<void> {
    return listLoader(list, () => {
      if (!learner.isZk) return homeApi.getCourses({ ...asked(), majorId: learner.curMajorId })
      const regionCategoryId = learner.zkMajorData.majorId
      return regionCategoryId ? homeApi.getZkCourses({ ...asked(), regionCategoryId }) : undefined
    })
  }

  /** Where the member stopped practising; guests have nothing to go on with. */
  function practiceLoader(last: { value: PracticeSubject }, call: () => Promise<Reply<PracticeSubject | null>>): () => Promise<void> {
    return loader(
      async () => (session.isLogin ? call() : ({ code: 200, data: null } as Reply<null>)),
      ({ data }) => (last.value = data ?? {}),
    )
  }

  const majorId = (): { majorId: Id | null } => ({ majorId: learner.curMajorId })

  /**
   * Everything that belongs to the current major. The browser sends a few calls at once, so what stands at the top of
   * the page is asked for first: what comes later then pushes nothing down.
   */
  const blocks = [
    loader(() => homeApi.getTimeAxis(majorId()), ({ data }) => {
      const first = data?.[0]
      timeAxis.value = first ? { ...first, dayCount: dayCount(first.overTime) } : {}
    }),
    loader(
      () => homeApi.selectLatelyLivelist({ ...majorId(), userId: session.uid, topSize: 20 }),
      ({ rows }) => (liveList.value = (rows ?? []).slice(0, LIVES)),
    ),
    courseLoader(facesales, () => ({ courseType: LECTURE, userId: session.uid })),
    listLoader(hotNewsList, () => homeApi.getHotNews({ ...majorId(), pageSize: 3 })),
    courseLoader(courseList, () => ({ homePage: 1 })),
    listLoader(teacherList, () => homeApi.getTopTeacher({ ...majorId(), pageSize: 3 })),
    practiceLoader(knowledgeData, () => homeApi.knowledgeRecord(learner.curMajorId ?? '')),
    practiceLoader(everyDayData, () => homeApi.getEveryDayData({ specialtyId: learner.curMajorId })),
    courseLoader(mealList, () => ({ courseType: PACKAGE, homePage: 1 })),
    courseLoader(basicsList, () => ({ courseType: BASIC, homePage: 1 })),
  ]

  function loadBlocks(): void {
    for (const load of blocks) void load()
  }

  const loadBanners = listLoader(bannerList, () => homeApi.getBannerList({ userId: session.uid, dictCode: 1, clientType: '0' }))

  const askTemplate = newest(() =>
    themePageId.value
      ? homeApi.getHomeTemplateById({ themePageId: themePageId.value })
      : homeApi.getHomeTemplate({ terminalType: '2' }),
  )

  /** Answers whether the page has a template, of now or from before; false also when a newer call has overtaken this one. */
  async function getHomeTemplate(): Promise<boolean> {
    const reply = await askTemplate()
    if (!reply) return false
    const { code, data } = reply
    if (code === 200 || themePageId.value) template.value = (code === 200 && data) || PLAIN_TEMPLATE
    if (!template.value) return false
    if (template.value.themeColor) screen.setThemeName(template.value.themeColor)
    tabBar.selectedColor = themeColor(screen.themeName)
    screen.hideLoadingCustom(page.id)
    return true
  }

  /** The whole page, anew. */
  async function loadData(): Promise<void> {
    if (!(await getHomeTemplate())) return
    void loadBanners()
    loadBlocks()
    void getSubject()
    void getExamMenu()
  }

  const tabs = computed(() => navMajors(learner))

  async function changeMemberMajor(major: FavorMajor): Promise<void> {
    if (major.specialtyId) return openMajorChooser(2)
    const changed = changeMajor(major)
    loadBlocks()
    await changed
  }

  watch(() => [learner.majorDicts, learner.favorMajors], filterFavorMajors, { immediate: true })

  return {
    template,
    themePageId,
    bannerList,
    courseList,
    basicsList,
    mealList,
    liveList,
    facesales,
    hotNewsList,
    teacherList,
    timeAxis,
    everyDayData,
    knowledgeData,
    navMajors: computed(() => tabs.value ?? []),
    /** No tab can be current: the learner has to choose an exam first. */
    needsMajor: computed(() => tabs.value === null),
    loadData,
    changeMemberMajor,
    getSignContract: homeApi.getSignContract,
  }
})
