import { computed, onScopeDispose, reactive, shallowRef, watch, type ShallowRef } from 'vue'
import { CHANGED_LATE, isUnanswered, outcomeOf, type Flags, type Params, type Refusal } from '@/calls'
import { onNetworkChange, toast, usePage, type Page } from '@/runtime'
import { coverFirstLoad, hideLoadingCustom } from '@/store/loading'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { keyOf } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { shareCall } from '@/utils/time'
import { createPager, type Pager } from './pager'

export type Call<Data> = (params: Params, flags: Flags) => Promise<Data>

/** What is asked for, read anew each time; undefined while there is nothing to ask. On a new phone that shows once the school is known. */
export type Asking = () => Params | undefined

export interface Options {
  /** The answer that makes the page: its cover lifts with it. */
  covers?: boolean
  /** The page is about this, as about all that `covers`: where it is gone no other try would help, so the page says so and closes. */
  closes?: boolean
  /** What shows stays, also once the service has it no more: somebody may be studying it. */
  lasts?: boolean
  /** When the page shows again, only what is missing is asked for. */
  whenMissing?: boolean
  /** The same for everybody, or nearly so: what is there stays until the answer for somebody who has signed in has come. */
  stays?: boolean
  /** Nothing is asked before the first call of `load()` or `refresh()`. */
  onDemand?: boolean
  /** Events after which it is asked for anew. */
  renewedBy?: string[]
}

export interface Loaded {
  /** "idle": nothing to ask; "done": an answer is there, whatever comes of asking again; only an empty list has "failed" then. */
  state: 'idle' | 'loading' | 'failed' | 'done'
  /** Why it has failed, in the service's words. */
  reason: string
  /** Asks for it also between two shows; what is there stays until the new answer has come. */
  load(): Promise<void>
}

interface Subject {
  /** What is to be asked now: nothing for guests on a page for members. */
  asking: Asking
  /** Whether it has changed since this was last called. */
  isNew(): boolean
}

/**
 * What an answer is about: its parameters, the member and the school. It is asked for whenever its page shows, and at once by
 * a part of the page that comes later. While the page is in front it follows its subject.
 */
function useSubject(page: Page, asked: Asking, { covers, whenMissing, onDemand, renewedBy = [] }: Options, load: () => void, isThere: () => boolean): Subject {
  const session = useSession()
  const school = useSchool()
  const asking: Asking = () => (page.forMembers && !session.isLogin ? undefined : asked())
  const now = (): string => keyOf(session.uid, school.orgDeptId, asking() ?? school.isKnown)
  let last = ''
  const isOther = (): boolean => last !== now()
  const isDue = (): boolean => (last ? !whenMissing || !isThere() || isOther() : !onDemand)
  const show = (): void => void (isDue() && load())
  const renew = (): void => void (last && page.isFront() && load())
  // A part of the page that comes later covers nothing that is there already.
  if (covers && !page.isShown()) coverFirstLoad(page.id)
  watch(now, () => isOther() && renew())
  page.onShow(show)
  for (const event of renewedBy) page.on(event, renew)
  page.on(CHANGED_LATE, () => page.isFront() && show())
  // Its setup may still have something to say about what is asked.
  if (page.isShown()) queueMicrotask(show)
  return {
    asking,
    isNew() {
      const isOtherNow = isOther()
      last = now()
      return isOtherNow
    },
  }
}

/** An event: the learner has asked for something anew that had failed. */
export const RETRIED = 'retried'

/** What has failed on the page in front is asked for again with whatever else has, and when the network returns. */
function retryFailed(page: Page, hasFailed: () => boolean, retry: (isTapped: boolean) => void): void {
  const again = (isTapped: boolean): void => void (hasFailed() && page.isFront() && retry(isTapped))
  page.on(RETRIED, () => again(true))
  onScopeDispose(onNetworkChange((type) => type !== 'none' && again(false)))
}

/** For who reads it in place of what has failed. What came in place of an answer says nothing to a learner. */
export const reasonOf = (refusal?: Refusal): string => (refusal && !isUnanswered(refusal) ? refusal.text : '')

/**
 * The page itself shows that something has failed; only in place of one that is still covered the app says it. Who has tapped to try
 * again is led to the login, if that is what it takes.
 */
const flagsFor = (isShown: boolean, isTapped: boolean, { covers }: Options): Flags =>
  covers && !isShown ? { noLoading: true, covers } : isTapped ? { noLoading: true } : { quiet: true }

function useLoaded<Data, Shown>(
  call: Call<Data>,
  asking: Asking,
  options: Options,
  nothing: Shown,
  read: (answer: Data) => Shown | undefined,
): { shown: ShallowRef<Shown>; state: ShallowRef<Loaded['state']>; reason: ShallowRef<string>; load: Loaded['load'] } {
  const page = usePage()
  const school = useSchool()
  const shown = shallowRef(nothing) as ShallowRef<Shown>
  const state = shallowRef<Loaded['state']>('idle')
  const reason = shallowRef('')
  let isShown = false
  let wasShown = false
  /** What is there may be outdated: it couldn't be asked for anew. */
  let isOwed = false
  let isTapped = false
  const { covers, closes = covers, lasts } = options
  const subject = useSubject(
    page,
    asking,
    options,
    () => void load(),
    () => isShown,
  )
  let latest = 0
  /** How many there have been. */
  let subjects = 0
  /** Who waits for one that is overtaken waits for what has overtaken it. */
  let newest = Promise.resolve()
  const shareLoad = shareCall()

  function settle(next: Loaded['state']): void {
    state.value = next
    if (options.covers) hideLoadingCustom(page.id)
  }

  async function ask(params: Params, own: number): Promise<void> {
    const about = subjects
    const { data, refusal } = await outcomeOf(call(params, flagsFor(isShown, isTapped, options)))
    const answer = refusal ? undefined : read(data)
    // While nothing else is there, one that is overtaken will do.
    if (own !== latest && (answer === undefined || isShown || about !== subjects)) return newest
    if (closes && refusal?.kind === 'gone' && !(lasts && wasShown) && page.isFront()) {
      void toast(refusal.text)
      if (await page.back()) return
    }
    reason.value = reasonOf(refusal)
    isOwed = answer === undefined
    if (answer !== undefined) {
      shown.value = answer
      isShown = wasShown = true
    }
    // There may be rows by now where there were none.
    const isEmpty = Array.isArray(shown.value) && !shown.value.length
    settle(isShown && !(isOwed && isEmpty) ? 'done' : 'failed')
    if (own !== latest) await newest
  }

  async function start(): Promise<void> {
    const params = subject.asking()
    const own = ++latest
    isOwed = false
    if (!params && school.isKnown) return settle('idle')
    if (!isShown || state.value === 'failed') state.value = 'loading'
    if (params) await ask(params, own)
  }

  function load(): Promise<void> {
    const isOther = subject.isNew()
    if (isOther) subjects++
    if (isOther && !options.stays) {
      shown.value = nothing
      isShown = false
    }
    return (newest = shareLoad(start, isOther))
  }
  retryFailed(
    page,
    () => isOwed,
    (isAsked) => {
      isTapped = isAsked
      void load().finally(() => (isTapped = false))
    },
  )

  return { shown, state, reason, load }
}

/** The record that a call answers: `data`, which is undefined until it is there and where the service has none. */
export function useAnswer<Data extends object>(
  call: Call<Data | null>,
  asking: Asking = () => ({}),
  options: Options = {},
): Loaded & { data: Data | undefined } {
  const read = (data: Data | null): { data?: Data } => (isRecord(data) ? { data } : {})
  const { shown, ...loaded } = useLoaded(call, asking, options, {}, read)
  const data = computed(() => shown.value.data)
  return reactive({ ...loaded, data }) as Loaded & { data: Data | undefined }
}

/** The list that a call answers. */
export function useRows<Row>(call: Call<Row[]>, asking: Asking = () => ({}), options: Options = {}): Loaded & { rows: Row[] } {
  const { shown, ...loaded } = useLoaded<Row[], Row[]>(call, asking, options, [], rowsIn)
  return reactive({ ...loaded, rows: shown }) as Loaded & { rows: Row[] }
}

/** The list that a call answers page by page, for `<paged-list>`. `isFixed`: the service goes by that page size without being told. */
export function usePager<Row>(
  call: Call<Row[]>,
  asking: Asking = () => ({}),
  { pageSize, isFixed, ...options }: Options & { pageSize?: number; isFixed?: boolean } = {},
): Pager<Row> {
  const page = usePage()
  const school = useSchool()
  const subject = useSubject(
    page,
    asking,
    options,
    () => void pager.refresh(),
    () => pager.state !== 'failed',
  )
  let isTapped = false
  const pager: Pager<Row> = createPager<Row>({
    pageSize,
    isNew: subject.isNew,
    load: async (wanted) => {
      const params = subject.asking()
      // The list starts anew then.
      if (!params && !school.isKnown) return new Promise(() => undefined)
      const asked = params && call({ ...params, ...wanted, ...(isFixed && { pageSize: undefined }) }, flagsFor(pager.rows.length > 0, isTapped, options))
      const { data, refusal } = asked ? await outcomeOf(asked) : {}
      if (options.covers) hideLoadingCustom(page.id)
      if (!asked) return 'nothing'
      pager.reason = reasonOf(refusal)
      return refusal ? undefined : rowsIn(data)
    },
  })
  retryFailed(
    page,
    () => pager.state === 'failed',
    (isAsked) => {
      isTapped = isAsked
      void pager.next().finally(() => (isTapped = false))
    },
  )
  return pager
}
