import { defineStore } from 'pinia'
import { log, navigation, notice, storage, systemFacts, type SystemFacts } from '@/runtime'
import { field, useFields } from './fields'
import { useSession } from './session'

const LOGIN_PAGE = '/packages/shop/pages/users/login/index'
/** Where the page that sent the learner to the login is kept. */
export const BACK_URL = 'login_back_url'

/** Pages that a tap opens by switching tabs. The question-bank tab isn't among them: pages switch to it directly. */
const tabbars = [
  'views/homes/home/home',
  'views_zj/homes/home/home',
  'views/majors/course/majorCourse',
  'views/study/study',
  'views/exam/home/home',
  'views/me/me',
  'views/exam/find/find',
  'views/exam/me/me',
  'pages/index/index',
  'pages/goods_cate/goods_cate',
  'pages/order_addcart/order_addcart',
  'pages/user/index',
]

export interface SystemInfo extends SystemFacts {
  navigationBarHeight: number
  iosApp: boolean
  isIosAppNone: boolean
}

interface Loadding {
  isLoadding: boolean
  isLoaddingBg: boolean
  /** The opened page that raised it; 0 while nothing loads. */
  page: number
}

function readSystemInfo(): SystemInfo {
  const facts = systemFacts()
  const ios = facts.platform === 'ios'
  return { ...facts, iosApp: ios, isIosAppNone: ios, navigationBarHeight: facts.statusBarHeight + 44 }
}

/** Flags of what lies over the pages, facts of the device, and the gates that a tap goes through. */
export const useScreen = defineStore('screen', () => {
  const fields = useFields({
    systemInfo: field<SystemInfo>(readSystemInfo()),
    themeName: field('blue'),
    loadding: field<Loadding>({ isLoadding: true, isLoaddingBg: true, page: 0 }),
    /** The network-failure panel covers the pages until the app starts again. */
    timeoutShow: field(false),
    notifyShow: field(false),
    /** A new version of the app is there; its reminder shows while `updateClose` is 0. */
    update: field(false),
    updateClose: field(1),
    isNetWork: field(false),
    scene: field(1001),
    examPreview: field(0),
  })
  const { loadding } = fields

  const raise = (flags: Partial<Loadding>, on: boolean): void =>
    fields.setLoadding({ ...loadding.value, ...flags, page: on ? (navigation.top()?.id ?? 0) : 0 })

  const setIsLoadding = (on: boolean): void => raise({ isLoadding: on }, on)
  const setIsLoaddingBg = (on: boolean): void => raise({ isLoaddingBg: on }, on)

  let raised = 0

  function showLoadingCustom(): void {
    raised++
    setIsLoadding(true)
  }

  /**
   * Lowered a little late, so that a chain of calls doesn't flicker: the next one keeps it up, but no longer the cover
   * of a first load. `page`: for which page it was raised; another page that has raised it meanwhile keeps all.
   */
  function hideLoadingCustom(page = loadding.value.page): void {
    notice.hide()
    const before = raised
    setTimeout(() => {
      if (loadding.value.page && loadding.value.page !== page) return
      const isLoadding = loadding.value.isLoadding && raised > before
      fields.setLoadding({ isLoadding, isLoaddingBg: false, page: isLoadding ? loadding.value.page : 0 })
    }, 100)
  }

  /** Answers whether the login page opened. */
  function openLogin(): Promise<boolean> {
    return navigation.open(LOGIN_PAGE)
  }

  /** Sends the learner to the login page and remembers where to come back to. */
  function setLoginModal(): Promise<boolean> {
    const address = navigation.top()?.full ?? ''
    log.info('当前打开的页面', address.split('?')[0])
    storage.set(BACK_URL, address)
    return address.includes('login/index') ? Promise.resolve(false) : openLogin()
  }

  /**
   * The tap of a link. The tapped element names its page in `data-page`; `data-allow` lets guests in,
   * `data-auth` asks for a membership benefit, `data-nobind` switches it off.
   */
  function toPage(event: Event): void {
    const { page, allow, auth, nobind } = (event.currentTarget as HTMLElement).dataset
    if (nobind || !page) return
    const session = useSession()
    if (!session.isLogin && !allow) return void openLogin()
    if (auth && !session.examAuthInfo.benefits.some((benefit) => benefit.code === auth)) return session.setIsShowVip(true)
    if (tabbars.includes(page.slice(1))) void navigation.switchTab(page)
    else void navigation.open(page)
  }

  function toBack(options?: unknown): void {
    void navigation.back((options as { delta?: unknown } | undefined)?.delta)
  }

  return {
    ...fields,
    setIsLoadding,
    setIsLoaddingBg,
    showLoadingCustom,
    hideLoadingCustom,
    openLogin,
    setLoginModal,
    toPage,
    toBack,
    getSystemInfo: () => fields.setSystemInfo(readSystemInfo()),
    setSystemInfo: (facts: Partial<SystemInfo>) => fields.setSystemInfo({ ...fields.systemInfo.value, ...facts }),
    setNotifyModal: fields.setNotifyShow,
  }
})
