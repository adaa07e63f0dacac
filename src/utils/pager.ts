import { shallowReactive } from 'vue'
import { log } from '@/runtime'

/** What a list asks for, in the services' own words. Pages count from 1. */
export interface PageRequest {
  pageNum: number
  pageSize: number
}

export interface PagerOptions<Row> {
  /** Returns the rows of one page, or nothing when it failed. */
  load: (page: PageRequest) => Promise<Row[] | undefined>
  pageSize?: number
  /** Whether the list is about something else than when it last started: then no old row stays. */
  isNew?: () => boolean
}

export interface Pager<Row> {
  /** Those loaded so far. */
  rows: Row[]
  /** "idle": more rows may follow; "end": there are none. */
  state: 'idle' | 'loading' | 'failed' | 'end'
  /** Starts again at page 1. The old rows stay until the new ones are there. */
  reset(): Promise<void>
  /** Asks anew for as many rows as are there and swaps them at once, so that the learner keeps their place. */
  refresh(): Promise<void>
  /** The next page, or once more the one that failed. Does nothing while one is under way, or at the end. */
  next(): Promise<void>
  /** For the list control: it asks for page 1 when it is created, unless the page has just done so. */
  attach(): void
  detach(): void
}

/** The rows of a list that the service answers page by page. `<paged-list>` draws it and asks for what it needs. */
export function createPager<Row>({ load, pageSize = 10, isNew }: PagerOptions<Row>): Pager<Row> {
  /** How many pages the rows are. */
  let pages = 0
  let newest = 0
  let asked = false
  let starting: Promise<void> | undefined

  /** `anew`: so many pages from the first on, as one, in place of what is there. */
  async function ask(anew = 0): Promise<void> {
    const own = ++newest
    const size = pageSize * (anew || 1)
    pager.state = 'loading'
    const rows = await load({ pageNum: anew ? 1 : pages + 1, pageSize: size }).catch((error) => log.error('paged list', error))
    // The list has started again meanwhile.
    if (own !== newest) return
    starting = undefined
    if (!rows) return void (pager.state = 'failed')
    pager.rows = anew ? rows : [...pager.rows, ...rows]
    pages = anew || pages + 1
    pager.state = rows.length < size ? 'end' : 'idle'
  }

  function start(count: number): Promise<void> {
    asked = true
    if (isNew?.()) {
      pager.rows = []
      pages = 0
    } else if (starting) return starting
    return (starting = ask(pages ? count : 1))
  }

  const pager = shallowReactive({
    rows: [],
    state: 'idle',
    reset: () => start(1),
    refresh: () => start(pages),
    next: async () => {
      if (pager.state === 'idle' || pager.state === 'failed') await (pages ? ask() : start(1))
    },
    attach: () => void (asked || pager.reset()),
    detach: () => void (asked = false),
  }) as Pager<Row>
  return pager
}
