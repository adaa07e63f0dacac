import { shallowReactive } from 'vue'
import { log } from '@/runtime'
import { shareCall } from '@/utils/time'

/** What a list asks for, in the services' own words. Pages count from 1. */
export interface PageRequest {
  pageNum: number
  pageSize: number
}

export interface PagerOptions<Row> {
  /** Returns the rows of one page, undefined when it failed, "nothing" while there is nothing to ask for. */
  load: (page: PageRequest) => Promise<Row[] | 'nothing' | undefined>
  pageSize?: number
  /** Whether the list is about something else than when it last started: then no old row stays. */
  isNew?: () => boolean
}

export interface Pager<Row> {
  /** Those loaded so far. */
  rows: Row[]
  /** "idle": more rows may follow, or nothing has been asked for yet; "end": there are none. */
  state: 'idle' | 'loading' | 'failed' | 'end'
  /** Why it has failed, in the service's words. */
  reason?: string
  /** Starts again at page 1. The old rows stay until the new ones are there. */
  reset(): Promise<void>
  /** Asks anew for as many pages as are there and swaps them at once, so that the learner keeps their place. */
  refresh(): Promise<void>
  /** The next page, or once more the one that failed. Does nothing while one is under way, or at the end. */
  next(): Promise<void>
  /** For the list control: it asks for page 1 when it is created, unless the page has just done so. */
  attach(): void
  detach(): void
}

interface Answer<Row> {
  rows: Row[]
  pages: number
  isEnd: boolean
}

/** The rows of a list that the service answers page by page. `<paged-list>` draws it and asks for what it needs. */
export function createPager<Row>({ load, pageSize = 10, isNew }: PagerOptions<Row>): Pager<Row> {
  /** How many pages the rows are. */
  let pages = 0
  let newest = 0
  /** How many the list has been about. */
  let subjects = 0
  /** So many pages couldn't be asked for anew: what is there may be outdated, so nothing is added to it before they are. */
  let owed = 0
  let asked = false
  const shareStart = shareCall()

  /** The rows of the first pages, and whether they are all. A larger page might come with no more rows than a usual one. */
  async function askAnew(count: number): Promise<Answer<Row> | 'nothing' | undefined> {
    const answers = await Promise.all(Array.from({ length: count }, (_, index) => load({ pageNum: index + 1, pageSize })))
    if (answers.includes('nothing')) return 'nothing'
    const last = answers.findIndex((rows) => !rows || rows.length < pageSize)
    const used = (last < 0 ? answers : answers.slice(0, last + 1)) as (Row[] | undefined)[]
    return used.includes(undefined) ? undefined : { rows: used.flatMap((rows) => rows!), pages: used.length, isEnd: last >= 0 }
  }

  async function askNext(): Promise<Answer<Row> | 'nothing' | undefined> {
    const rows = await load({ pageNum: pages + 1, pageSize })
    if (!rows || rows === 'nothing') return rows
    return { rows: [...pager.rows, ...rows], pages: pages + 1, isEnd: rows.length < pageSize }
  }

  async function ask(job: Promise<Answer<Row> | 'nothing' | undefined>, anew = 0): Promise<void> {
    const own = ++newest
    const about = subjects
    pager.state = 'loading'
    const answer = await job.catch((error) => log.error('paged list', error))
    // The list has started again meanwhile. While nothing else is there, this will do.
    if (own !== newest) {
      if (about === subjects && pager.state === 'loading' && !pager.rows.length && answer && answer !== 'nothing') pager.rows = answer.rows
      return
    }
    owed = answer ? 0 : anew
    if (answer === 'nothing') return void (pager.state = 'idle')
    if (!answer) return void (pager.state = 'failed')
    pager.rows = answer.rows
    pages = answer.pages
    pager.state = answer.isEnd ? 'end' : 'idle'
  }

  function start(count: number): Promise<void> {
    asked = true
    const isOther = isNew?.()
    if (isOther) {
      subjects++
      pager.rows = []
      pages = 0
    }
    const needed = pages ? count : 1
    return shareStart(() => ask(askAnew(needed), needed), isOther)
  }

  const pager = shallowReactive({
    rows: [],
    state: 'idle',
    reset: () => start(1),
    refresh: () => start(pages),
    next: async () => {
      if (pager.state === 'idle' || pager.state === 'failed') await (pages && !owed ? ask(askNext()) : start(owed || 1))
    },
    attach: () => void (asked || pager.reset()),
    detach: () => void (asked = false),
  }) as Pager<Row>
  return pager
}
