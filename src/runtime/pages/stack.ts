import { nextTick, shallowReactive, watch } from 'vue'
import { closeTopLayer, layers } from '../layers'
import { log } from '../log'
import { toAddress, type Address, type QueryInput } from './address'
import type { BrowserHistory } from './browser-history'
import { OpenedPage } from './opened-page'
import type { PageDefinition } from './types'

export type Move = 'open' | 'replace' | 'switchTab' | 'back'

export interface StackOptions {
  pages: PageDefinition[]
  browser: BrowserHistory
}

/**
 * The page stack. Every operation returns at once and is carried out in turn; its promise tells whether it did
 * anything. The browser's history is the truth about where the learner is: before each operation, and whenever
 * the learner used the browser's own keys, the stack settles on it.
 */
export function createStack({ pages, browser }: StackOptions) {
  const definitions = new Map(pages.map((page) => [page.path, page]))
  const firstTab = pages.find((page) => page.tab)!
  /** The opened pages, bottom to top. Only the bottom one can be a tab page. */
  const stack: OpenedPage[] = shallowReactive([])
  /** Tab pages live on while another page stands in their place. */
  const tabs = new Map<string, OpenedPage>()
  /** Everything that is to be drawn: the stack, the other tabs, and closed pages until they have slid away. */
  const drawn: OpenedPage[] = shallowReactive([])
  const opening = new Set<string>()
  const listeners = new Set<(move: Move, page: OpenedPage) => void>()
  let queue: Promise<unknown> = Promise.resolve()
  let wasGuarded = false

  const top = (): OpenedPage | undefined => stack.at(-1)

  function enqueue<Result>(job: () => Promise<Result>): Promise<Result> {
    const done = queue.then(job).finally(() => (wasGuarded = browser.isGuarded()))
    queue = done.catch((error) => log.error('navigation', error))
    return done
  }

  function find(address: Address): PageDefinition | undefined {
    return definitions.get(address.path)
  }

  function place(definition: PageDefinition, address: Address, position: number, wasOpen = false): OpenedPage {
    const live = definition.tab ? tabs.get(definition.path) : undefined
    const page = live ?? new OpenedPage(definition, address, position)
    page.position = position
    page.wasOpen = wasOpen
    if (definition.tab) tabs.set(definition.path, page)
    stack.push(page)
    if (!live) {
      drawn.push(page)
      void page.fetchComponent()
    }
    page.show()
    return page
  }

  /** A tab page is only set aside, unless it ends too; any other page ends. */
  function drop(page: OpenedPage, ends = !page.definition.tab): void {
    stack.splice(stack.indexOf(page), 1)
    opening.delete(page.full)
    if (ends) return page.close()
    page.cover()
    page.view.aside = true
  }

  /** Brings the stack to where the browser stands. */
  async function settle(): Promise<void> {
    const position = browser.position()
    const before = top()
    while (top() && top()!.position > position) drop(top()!)
    if (top()?.position !== position) {
      const address = toAddress(browser.address())
      const definition = find(address) ?? firstTab
      if (definition.tab) for (const page of [...stack].reverse()) drop(page)
      top()?.cover()
      await nextTick()
      place(definition, find(address) ? address : toAddress(firstTab.path), position, true)
    } else if (before !== top()) {
      // What the closed pages sent has been handled by now.
      await nextTick()
      if (!top()?.view.component) void top()?.fetchComponent()
      top()?.show()
    }
  }

  /** Where the browser has dropped that entry, the current one takes its place. */
  async function travelTo(position: number): Promise<void> {
    await browser.travel(position - browser.position())
    if (browser.position() === position) return
    browser.replace(position, stack.find((page) => page.position === position)?.full ?? firstTab.path)
  }

  /**
   * The pages beneath the one in front end here, and begin anew when the learner gets back to them: what was half done there is
   * no business of the next one's. Tab pages live on.
   */
  function renewBeneath(): void {
    for (const page of stack.slice(0, -1).filter(({ definition }) => !definition.tab)) {
      const next = new OpenedPage(page.definition, toAddress(page.full), page.position)
      next.cover()
      opening.delete(page.full)
      page.close()
      stack[stack.indexOf(page)] = drawn[drawn.indexOf(page)] = next
    }
  }

  /** Puts one page in the place of all in the stack. With `anew` the tab pages end as well. */
  async function standAlone(definition: PageDefinition, address: Address, anew = false): Promise<void> {
    await travelTo(0)
    for (const page of [...stack].reverse()) drop(page, anew || !page.definition.tab)
    if (anew) {
      for (const page of tabs.values()) page.close()
      tabs.clear()
    }
    await nextTick()
    browser.replace(0, address.full)
    place(definition, address, 0)
  }

  function refuse(operation: Move, address: Address, reason: string): Promise<boolean> {
    log.info('navigation refused', operation, address.path, reason)
    return Promise.resolve(false)
  }

  function succeed(move: Move): true {
    for (const listener of listeners) listener(move, top()!)
    return true
  }

  /** A page that has waited for an answer moves on only if it is still in front. */
  const overtaken = (from?: OpenedPage): boolean => from !== undefined && from !== top()

  function put(move: 'open' | 'replace', to: string, query?: QueryInput, from?: OpenedPage): Promise<boolean> {
    const address = toAddress(to, query)
    const definition = find(address)
    if (!definition) return refuse(move, address, 'no such page')
    if (definition.tab) return refuse(move, address, 'a tab page is only switched to')
    // The second tap of an impatient finger.
    if (opening.has(address.full)) return Promise.resolve(false)
    opening.add(address.full)
    return enqueue(async () => {
      await settle()
      if (overtaken(from)) {
        opening.delete(address.full)
        return false
      }
      const under = top()!
      if (move === 'open') {
        under.cover()
        browser.push(under.position + 1, address.full, under.path)
      } else {
        drop(under)
        await nextTick()
        browser.replace(under.position, address.full)
      }
      opening.add(address.full)
      const page = place(definition, address, browser.position())
      page.listen('ready', () => opening.delete(address.full))
      return succeed(move)
    })
  }

  function switchTab(to: string, from?: OpenedPage): Promise<boolean> {
    const address = toAddress(to)
    const definition = find(address)
    if (!definition?.tab) return refuse('switchTab', address, 'no tab page')
    if (address.full !== address.path) return refuse('switchTab', address, 'a tab page takes no query')
    return enqueue(async () => {
      await settle()
      if (overtaken(from)) return false
      if (stack.length === 1 && top()?.definition === definition) return true
      await standAlone(definition, address)
      return succeed('switchTab')
    })
  }

  /** A link from anywhere: a tab page is switched to, any other is opened. */
  function follow(to: string, query?: QueryInput): Promise<boolean> {
    const address = toAddress(to, query)
    return find(address)?.tab ? switchTab(address.full) : put('open', address.full)
  }

  /** As the browser's own key does: after a reload the page before opens anew. */
  function back(count: unknown = 1, from?: OpenedPage): Promise<boolean> {
    const steps = typeof count === 'number' && count >= 1 ? Math.floor(count) : 1
    return enqueue(async () => {
      await settle()
      if (overtaken(from) || top()?.definition.tab) return false
      if (browser.position()) {
        await travelTo(Math.max(0, browser.position() - steps))
        await settle()
      } else await standAlone(firstTab, toAddress(firstTab.path))
      return succeed('back')
    })
  }

  /** The app begins anew at that page, as after a login that has replaced the session. */
  function relaunch(to: string, query?: QueryInput): Promise<boolean> {
    const address = toAddress(to, query)
    const definition = find(address)
    if (!definition) return refuse('replace', address, 'no such page')
    return enqueue(async () => {
      await settle()
      await standAlone(definition, address, true)
      return true
    })
  }

  /** Opens the address that the browser was started with. */
  function start(): void {
    const address = toAddress(browser.address())
    const definition = find(address)
    const first = definition ? address : toAddress(firstTab.path)
    if (!definition && browser.address() !== '/') log.info('navigation refused', 'start', address.path, 'no such page')
    const wasOpen = browser.isKnown()
    browser.replace(browser.position(), first.full)
    place(definition ?? firstTab, first, browser.position(), wasOpen)
  }

  const isHeld = (): boolean => layers.size > 0 || top()?.view.hold !== undefined

  /** Beneath the first page there is nothing of ours that the back key could go to in place of leaving. */
  async function guard(): Promise<void> {
    if (isHeld() && !browser.position() && !browser.isGuarded()) browser.guard()
  }
  watch(isHeld, () => void enqueue(guard))

  /** What the back key does before it leaves a page. Returns whether there was anything. */
  function heldBack(page: OpenedPage): boolean {
    if (closeTopLayer()) return true
    page.view.hold?.()
    return page.view.hold !== undefined
  }

  browser.onMove(() => {
    void enqueue(async () => {
      const page = top()
      if (wasGuarded && !browser.isGuarded() && browser.position() === page?.position) {
        // Another tab page may have taken the place of the one that this entry was made for.
        browser.replace(page.position, page.full)
        return heldBack(page) ? guard() : browser.leave()
      }
      if (page && browser.position() < page.position) {
        if (heldBack(page)) return travelTo(page.position)
        page.tell('backPressed')
      }
      await settle()
    })
  })

  return {
    drawn,
    start,
    open: (to: string, query?: QueryInput, from?: OpenedPage) => put('open', to, query, from),
    replace: (to: string, query?: QueryInput, from?: OpenedPage) => put('replace', to, query, from),
    switchTab,
    follow,
    back,
    relaunch,
    renewBeneath,
    /** Rewinds the browser to our first entry, for an app that is about to start again. */
    rewind: () => enqueue(() => travelTo(0)),
    pages: (): readonly OpenedPage[] => stack,
    top,
    /** The path of the page that the way back leads to, also after a reload; none from the first one. */
    beneath: browser.beneath,
    /** Gets a page's own code ahead of the page, for where the network may be gone by then. */
    fetch: async (to: string): Promise<void> => void (await find(toAddress(to))?.component()),
    /** Told after each navigation that did something. */
    onMove: (listener: (move: Move, page: OpenedPage) => void) => listeners.add(listener),
    /** A closed page has slid away. */
    forget: (page: OpenedPage): void => {
      if (drawn.includes(page)) drawn.splice(drawn.indexOf(page), 1)
    },
  }
}

export type Stack = ReturnType<typeof createStack>
