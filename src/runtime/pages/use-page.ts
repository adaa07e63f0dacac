import { inject, onScopeDispose, type InjectionKey } from 'vue'
import { events } from '../events'
import type { Query, QueryInput } from './address'
import { navigation } from './navigation'
import type { OpenedPage, PageHooks } from './opened-page'
import type { BarButton, PageAddress, TabPath, ToShare } from './types'

export const OPENED_PAGE: InjectionKey<OpenedPage> = Symbol('opened page')

type Hook<Name extends keyof PageHooks> = (listener: (...args: PageHooks[Name]) => void) => void

export interface Page<Expected = Query> {
  /** Of this opening: the same address opened again has another. */
  id: number
  /** In ms, as `performance.now()` counts them. */
  openedAt: number
  /** What the page was opened with; each value may be missing. */
  query: Partial<Expected>
  /** The page's own address with its query. */
  address: string
  /** One of the tab bar's. */
  isTab: boolean
  forMembers: boolean
  /** Of its bar, until the page has something to show. */
  barColor?: string
  /** The learner had it open before, and has reloaded it or come back to it. */
  wasOpen: boolean
  isFront(): boolean
  /** In front, and the app in the foreground. Can be watched. */
  isShown(): boolean
  /** These act only while the page is in front: a late answer never moves a page that isn't its own. */
  open(address: PageAddress, query?: QueryInput): Promise<boolean>
  replace(address: PageAddress, query?: QueryInput): Promise<boolean>
  switchTab(address: TabPath): Promise<boolean>
  back(count?: number): Promise<boolean>
  onShow: Hook<'show'>
  onHide: Hook<'hide'>
  onReady: Hook<'ready'>
  onUnload: Hook<'unload'>
  onScroll: Hook<'scroll'>
  onBottom: Hook<'bottom'>
  onResize: Hook<'resize'>
  onBarButton: Hook<'barButton'>
  onBackPressed: Hook<'backPressed'>
  /** From now on the phone's back key asks this in place of leaving the page; without it, it leaves again. */
  holdBack(ask?: () => void): void
  /** The person shares the page from the phone's own menu: what do they share, in place of what is registered? */
  onShare(card: ToShare): void
  /** Listens to an app-wide event until the page closes. */
  on<Payload = unknown>(event: string, listener: (payload: Payload) => void): void
  /** Timers that end with the page; each returns the way to stop it. */
  after(ms: number, job: () => void): () => void
  every(ms: number, job: () => void): () => void
  /** What its head says: the registered title until the page sets another. */
  readonly title: string
  setTitle(title: string): void
  setBarButton(index: number, button: Partial<BarButton>): void
  /** Scrolls to an offset in px or to an element of this page, found by its id. */
  scrollTo(target: number | string): void
}

/** The page that the calling component belongs to. */
export function usePage<Expected = Query>(): Page<Expected> {
  const page = inject(OPENED_PAGE)
  if (!page) throw new Error('usePage outside a page')
  return toPage<Expected>(page)
}

export function toPage<Expected = Query>(page: OpenedPage): Page<Expected> {
  const hook =
    <Name extends keyof PageHooks>(name: Name): Hook<Name> =>
    (listener) =>
      // What a component of the page listens to ends with it.
      onScopeDispose(page.listen(name, listener), true)

  const untilClosed = (stop: () => void): (() => void) => {
    // An answer that comes late starts nothing on a closed page.
    if (page.view.closed) stop()
    else page.scope.run(() => onScopeDispose(stop))
    onScopeDispose(stop, true)
    return stop
  }

  return {
    id: page.id,
    openedAt: page.openedAt,
    query: page.query as Partial<Expected>,
    address: page.full,
    isTab: page.definition.tab,
    forMembers: Boolean(page.definition.forMembers),
    barColor: page.definition.barColor,
    wasOpen: page.wasOpen,
    isFront: () => navigation.top() === page,
    isShown: () => page.view.shown,
    open: (address, query) => navigation.open(address, query, page),
    replace: (address, query) => navigation.replace(address, query, page),
    switchTab: (address) => navigation.switchTab(address, page),
    back: (count) => navigation.back(count, page),
    onShow: hook('show'),
    onHide: hook('hide'),
    onReady: hook('ready'),
    onUnload: hook('unload'),
    onScroll: hook('scroll'),
    onBottom: hook('bottom'),
    onResize: hook('resize'),
    onBarButton: hook('barButton'),
    onBackPressed: hook('backPressed'),
    holdBack: (ask) => void (page.view.hold = ask),
    onShare: (card) => void (page.share = card),
    on: (event, listener) => void untilClosed(events.on(event, listener)),
    after: (ms, job) => {
      const timer = setTimeout(job, ms)
      return untilClosed(() => clearTimeout(timer))
    },
    every: (ms, job) => {
      const timer = setInterval(job, ms)
      return untilClosed(() => clearInterval(timer))
    },
    get title() {
      return page.window.title
    },
    setTitle: (title) => void (page.window.title = title),
    setBarButton: (index, button) => void Object.assign(page.window.buttons[index] ?? {}, button),
    scrollTo: (target) => {
      if (typeof target === 'number') page.scroller?.scrollTo({ top: target, behavior: 'smooth' })
      else page.scroller?.querySelector(`#${CSS.escape(target)}`)?.scrollIntoView({ behavior: 'smooth' })
    },
  }
}
