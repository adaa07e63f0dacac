import { reactive } from 'vue'
import { log } from '@/runtime'

/** What a list asks for, in the services' own words. Pages count from 1. */
export interface PageRequest {
  pageNum: number
  pageSize: number
}

export interface PagerOptions<Row> {
  /** Answers the rows of one page, or nothing when it failed. */
  load: (page: PageRequest) => Promise<Row[] | undefined>
  pageSize?: number
}

export interface Pager<Row> {
  /** Those loaded so far. */
  rows: Row[]
  /** "idle": more rows may follow; "end": there are none. */
  state: 'idle' | 'loading' | 'failed' | 'end'
  /** Starts again at page 1. The old rows stay until the new ones are there. */
  reset(): Promise<void>
  /** The next page, or once more the one that failed. Does nothing while one is under way, or at the end. */
  next(): Promise<void>
  /** For the list control: it asks for page 1 when it is created, unless the page has just done so. */
  attach(): void
  detach(): void
}

/** The rows of a list that the service answers page by page. `<paged-list>` draws it and asks for what it needs. */
export function createPager<Row>({ load, pageSize = 10 }: PagerOptions<Row>): Pager<Row> {
  let pageNum = 1
  let newest = 0
  let asked = false

  async function ask(): Promise<void> {
    const own = ++newest
    pager.state = 'loading'
    const rows = await load({ pageNum, pageSize }).catch((error) => log.error('paged list', error))
    // The list has started again meanwhile.
    if (own !== newest) return
    if (!rows) return void (pager.state = 'failed')
    pager.rows = pageNum === 1 ? rows : [...pager.rows, ...rows]
    pager.state = rows.length < pageSize ? 'end' : 'idle'
    pageNum++
  }

  const pager = reactive({
    rows: [],
    state: 'idle',
    reset: () => {
      asked = true
      pageNum = 1
      return ask()
    },
    next: async () => {
      if (pager.state === 'idle' || pager.state === 'failed') await ask()
    },
    attach: () => void (asked || pager.reset()),
    detach: () => void (asked = false),
  }) as Pager<Row>
  return pager
}

/** The rows of an answer of the school service, as a pager wants them. */
export const rowsOf = <Row>({ code, rows }: { code?: number | 'fail'; rows?: Row[] | null }): Row[] | undefined =>
  code === 200 ? (rows ?? []) : undefined
