import { computed, reactive, shallowRef, watch, type ShallowRef } from 'vue'
import { usePage, type Page } from '@/runtime'
import { hideLoadingCustom, isCovered } from '@/store/loading'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { createPager, type Pager } from '@/utils/pager'
import { isRecord, rowsIn } from '@/utils/records'
import { shareCall } from '@/utils/time'
import type { Flags, Params, Reply } from './request'

export type Call<Data> = (params: Params, flags: Flags) => Promise<Reply<Data>>

/** What is asked for, read anew each time; undefined while there is nothing to ask. On a new phone that shows once the school is known. */
export type Asking = () => Params | undefined

export interface Options {
  /** Another answer makes the page. This one comes beside it: it lifts no cover, and its block alone says that it failed. */
  beside?: boolean
}

export interface Loaded {
  /** "idle": nothing to ask; "done": an answer is there, which may be empty, whatever comes of asking again. */
  state: 'idle' | 'loading' | 'failed' | 'done'
  /** Why it has failed, in the service's words. */
  reason: string
  /** Asks for it, also again; what is there stays until the new answer has come. Nothing is asked before the first call of this. */
  load(): Promise<void>
}

/**
 * What an answer is about: its parameters, the member and the school. Once asked for, it follows them, at once while its
 * page is in front, else when the page is next shown. Returns whether the subject has changed since it was last taken.
 */
function useSubject(page: Page, asking: Asking, load: () => void): () => boolean {
  const session = useSession()
  const school = useSchool()
  const now = (): string => JSON.stringify([session.uid, school.orgDeptId, asking() ?? school.isKnown])
  let asked = ''
  const follow = (): void => {
    if (asked && asked !== now() && page.isFront()) load()
  }
  watch(now, follow)
  page.onShow(follow)
  return () => {
    const before = asked
    asked = now()
    return asked !== before
  }
}

/** Who looks at an older answer isn't disturbed; who has nothing to look at yet is told what goes wrong. */
const flagsFor = (page: Page, isShown: boolean, { beside }: Options): Flags =>
  isShown || beside ? { quiet: true } : { noLoading: true, noPanel: !isCovered(page.id) }

function useLoaded<Data, Shown>(
  call: Call<Data>,
  asking: Asking,
  options: Options,
  nothing: Shown,
  read: (reply: Reply<Data>) => Shown | undefined,
): { shown: ShallowRef<Shown>; state: ShallowRef<Loaded['state']>; reason: ShallowRef<string>; load: Loaded['load'] } {
  const page = usePage()
  const school = useSchool()
  const shown = shallowRef(nothing) as ShallowRef<Shown>
  const state = shallowRef<Loaded['state']>('idle')
  const reason = shallowRef('')
  const isNewSubject = useSubject(page, asking, () => void load())
  let isShown = false
  let latest = 0
  const shareLoad = shareCall()

  function settle(next: Loaded['state']): void {
    state.value = next
    if (!options.beside) hideLoadingCustom(page.id)
  }

  async function ask(params: Params, own: number): Promise<void> {
    const reply = await call(params, flagsFor(page, isShown, options))
    if (own !== latest) return
    const answer = reply.code === 200 ? read(reply) : undefined
    // What came in place of the service's answer says nothing to a learner.
    reason.value = (reply.code !== 200 && reply.code !== 'fail' && reply.msg) || ''
    if (answer !== undefined) {
      shown.value = answer
      isShown = true
    }
    settle(isShown ? 'done' : 'failed')
  }

  async function start(): Promise<void> {
    const params = asking()
    const own = ++latest
    if (!params && school.isKnown) return settle('idle')
    if (!isShown) state.value = 'loading'
    if (params) await ask(params, own)
  }

  function load(): Promise<void> {
    const isOther = isNewSubject()
    if (isOther) {
      shown.value = nothing
      isShown = false
    }
    return shareLoad(start, isOther)
  }

  return { shown, state, reason, load }
}

/** The record that a call answers: `data`, which is undefined until it is there and where the service has none. */
export function useAnswer<Data extends object>(
  call: Call<Data | null>,
  asking: Asking = () => ({}),
  options: Options = {},
): Loaded & { data: Data | undefined } {
  const read = ({ data }: Reply<Data | null>): { data?: Data } => (isRecord(data) ? { data } : {})
  const { shown, ...loaded } = useLoaded(call, asking, options, {}, read)
  const data = computed(() => shown.value.data)
  return reactive({ ...loaded, data }) as Loaded & { data: Data | undefined }
}

/** The list that a call answers, as `rows`. */
export function useRows<Row>(call: Call<Row[]>, asking: Asking = () => ({}), options: Options = {}): Loaded & { rows: Row[] } {
  const { shown, ...loaded } = useLoaded<Row[], Row[]>(call, asking, options, [], ({ rows, data }) => rowsIn(rows ?? data))
  return reactive({ ...loaded, rows: shown }) as Loaded & { rows: Row[] }
}

/** The list that a call answers page by page, for `<paged-list>`. Its page refreshes it at each show. */
export function usePager<Row>(
  call: Call<Row[]>,
  asking: Asking = () => ({}),
  { pageSize, isFixed, ...options }: Options & { pageSize?: number; isFixed?: boolean } = {},
): Pager<Row> {
  const page = usePage()
  const school = useSchool()
  const pager: Pager<Row> = createPager<Row>({
    pageSize,
    isFixed,
    isNew: useSubject(page, asking, () => void pager.refresh()),
    load: async (wanted) => {
      const params = asking()
      // The list starts anew then.
      if (!params && !school.isKnown) return new Promise(() => undefined)
      const reply = params && (await call({ ...params, ...wanted }, flagsFor(page, pager.rows.length > 0, options)))
      if (!options.beside) hideLoadingCustom(page.id)
      if (!reply) return []
      return reply.code === 200 ? rowsIn(reply.rows ?? reply.data) : undefined
    },
  })
  return pager
}
