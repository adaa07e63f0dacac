import { effectScope, reactive, shallowReactive, type Component, type EffectScope } from 'vue'
import { log } from '../log'
import type { Address, Query } from './address'
import type { PageDefinition, ToShare, WindowStyle } from './types'

/** What a page can hear of its own life, with what each listener is given. */
export interface PageHooks {
  show: []
  hide: []
  ready: []
  unload: []
  /** The offset in px. */
  scroll: [number]
  bottom: []
  resize: []
  /** The index of the tapped button of the title bar. */
  barButton: [number]
  backPressed: []
}

/** In ms: from then on a page on its way counts as missing, until it comes after all. */
const PATIENCE = 10_000

let lastId = 0

/** One opened page. The same address can be open several times at once, each with an entry of its own. */
export class OpenedPage {
  readonly id = ++lastId
  readonly openedAt = performance.now()
  readonly path: string
  readonly query: Query
  full: string
  /** What holds for this page while it is open; it may change its own title and buttons. */
  readonly window: WindowStyle
  readonly stores = new Map<() => object, unknown>()
  /** Ends with the page: what its stores watch, and its timers and listeners. */
  readonly scope: EffectScope = effectScope(true)
  readonly view = shallowReactive({
    component: undefined as Component | undefined,
    failed: false,
    front: true,
    /** A tab page while another tab stands in its place. */
    aside: false,
    closed: false,
    /** In front, and the app in the foreground. */
    shown: false,
    /** The back key asks this, and leaves the page alone. */
    hold: undefined as (() => void) | undefined,
  })
  /** A page without it can't be shared. */
  share: ToShare | undefined
  /** The element that scrolls, once the page is drawn. */
  scroller: HTMLElement | undefined
  /** Its load has run: from then on it hears of show and hide. */
  loaded = false
  ready = false
  /** The learner had it open before, and has reloaded it or come back to it. */
  wasOpen = false
  private readonly listeners = new Map<keyof PageHooks, Set<(...args: never) => void>>()

  constructor(
    readonly definition: PageDefinition,
    address: Address,
    /** The place of its entry in the browser's history. */
    public position: number,
  ) {
    this.path = address.path
    this.query = address.query
    this.full = address.full
    this.share = definition.share
    const { title, buttons } = definition
    this.window = reactive({ title, buttons: buttons.map((button) => ({ ...button })) })
  }

  /** As pages name each other: without the leading "/" and the query. */
  get route(): string {
    return this.path.slice(1)
  }

  async fetchComponent(): Promise<void> {
    this.view.failed = false
    const late = setTimeout(() => (this.view.failed = true), PATIENCE)
    try {
      const module = await this.definition.component()
      if (!this.view.closed) this.view.component = module.default
      this.view.failed = false
    } catch (error) {
      log.error('page', this.path, error)
      this.view.failed = true
      // After a tunnel it comes by itself.
      addEventListener('online', () => this.fetchComponent(), { once: true })
    } finally {
      clearTimeout(late)
    }
  }

  /** Returns the way to stop listening. */
  listen<Name extends keyof PageHooks>(name: Name, listener: (...args: PageHooks[Name]) => void): () => void {
    const listeners = this.listeners.get(name) ?? new Set()
    this.listeners.set(name, listeners.add(listener))
    return () => listeners.delete(listener)
  }

  tell<Name extends keyof PageHooks>(name: Name, ...args: PageHooks[Name]): void {
    for (const listener of Array.from(this.listeners.get(name) ?? [])) {
      try {
        listener(...(args as never))
      } catch (error) {
        log.error(name, this.path, error)
      }
    }
  }

  show(): void {
    this.view.front = true
    this.view.aside = false
    // One that opens while the app is in the background is shown when the learner returns.
    if (!this.loaded || this.view.shown || this.view.closed || document.hidden) return
    this.view.shown = true
    this.tell('show')
  }

  hide(): void {
    if (!this.view.shown) return
    this.view.shown = false
    this.tell('hide')
  }

  cover(): void {
    this.hide()
    this.view.front = false
  }

  close(): void {
    if (this.view.closed) return
    if (this.loaded) this.tell('unload')
    Object.assign(this.view, { closed: true, front: false, shown: false })
    this.scope.stop()
  }
}
