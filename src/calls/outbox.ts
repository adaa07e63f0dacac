import { storage, toast } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { isRefused, outcomeOf, type Outcome, type Refusal } from './refusals'
import type { Flags } from './request'

/** Who has done something that the service has to hear of, and when, in ms. */
interface Origin {
  memberId: Id
  time: number
}

interface Options<Item, Result> {
  /** Items of the same name travel together; without it each by itself. */
  together?: (item: Item) => unknown
  send(items: Item[], flags: Flags): Promise<Result>
  /** What a refusal means. A service in trouble may take later what it refuses now: "again". */
  refusal(refusal: Refusal): 'final' | 'again'
  /** Nobody would miss it. */
  isMinor?(item: Item): boolean
  /** The service has taken them, or refused them for good. */
  settled?(items: Item[], outcome: Outcome<Result>): void
}

/** Between two tries to send what still waits, in ms. */
const PAUSE = 15_000

/** So long the service may take to hear of what the phone has no room for, in ms. Then the learner hears of it. */
const HEARING = 1500
const NO_ROOM = '手机存储空间不足，刚才的记录还没有保存，请联网后再关闭应用'

/** Nothing may be awaited before the call: only then does it arrive although the app is being closed. */
const atOnceFor = (memberId: Id): Flags => ({ quiet: true, noWait: true, memberId })

/** The learner knows that the phone has no room, and nothing has got through since. */
let isTold = false

/** What holds until the app ends may end too soon. */
export async function tellOfNoRoom(isSafe: () => boolean): Promise<void> {
  await pause(HEARING)
  if (isTold || isSafe()) return
  isTold = true
  void toast(NO_ROOM, 'none', 4000)
}

/**
 * Keeps what members have done on the phone until the service has heard of it, each thing in an entry of its own, so that
 * several tabs don't overwrite each other's. It is sent in its order, one call at a time, for the member who did it only.
 */
export function createOutbox<Item, Result>(name: string, { together = (item) => item, send, refusal, isMinor, settled }: Options<Item, Result>) {
  interface Entry extends Origin {
    key: string
    item: Item
  }
  const prefix = `${name}:`
  let isSending = false
  let sending = Promise.resolve()
  let next: ReturnType<typeof setTimeout> | undefined

  const idOf = ({ key, time }: Entry): string => `${key} ${time}`

  function read(key: string): Entry[] {
    const entry = storage.get<Omit<Entry, 'key'>>(key)
    return entry ? [{ ...entry, key }] : []
  }

  const entries = (): Entry[] =>
    storage
      .keys(prefix)
      .flatMap(read)
      .sort((one, other) => one.time - other.time)

  const isOwn = ({ memberId }: Entry): boolean => sameId(memberId, useSession().uid)

  /** While a login has lapsed that is nothing. */
  const due = (): Entry[] => entries().filter(isOwn)

  /** Returns whether it waits no more. */
  function settle(entry: Entry, said?: Refusal): boolean {
    if (said && refusal(said) === 'again') return false
    isTold = false
    // It may have given way to a newer one meanwhile.
    if (read(entry.key)[0]?.time === entry.time) storage.remove(entry.key)
    return true
  }

  async function sendTogether(sent: Entry[]): Promise<void> {
    const items = sent.map(({ item }) => item)
    const outcome = await outcomeOf(send(items, atOnceFor(sent[0]!.memberId)))
    // Neither silence nor a lapsed login is an answer, nor what was said to another member who has signed in since.
    if ((outcome.refusal && !isRefused(outcome.refusal)) || !isOwn(sent[0]!)) return
    const isSettled = sent.map((entry) => settle(entry, outcome.refusal))
    if (isSettled.every(Boolean)) settled?.(items, outcome)
  }

  /** What doesn't get through holds up nothing but what belongs together with it, and is tried again by itself. */
  async function sendDue(): Promise<void> {
    const tried = new Set<string>()
    const firstUntried = (): Entry | undefined => due().find((entry) => !tried.has(idOf(entry)))
    isSending = true
    clearTimeout(next)
    try {
      for (let first = firstUntried(); first; first = firstUntried()) {
        const name = together(first.item)
        const sent = due().filter((entry) => entry.key === first!.key || together(entry.item) === name)
        for (const entry of sent) tried.add(idOf(entry))
        await sendTogether(sent)
      }
    } finally {
      isSending = false
      if (due().length) next = setTimeout(() => void sendAll(), PAUSE)
    }
  }

  /** Resolves once all has been tried that was due. */
  function sendAll(): Promise<void> {
    if (!isSending) sending = sendDue()
    return sending
  }

  return {
    /** One of the same `id` of that member gives way to it. */
    keep(id: string, item: Item, { memberId, time }: Origin): void {
      const key = `${prefix}${memberId}:${id}`
      storage.set(key, { memberId, time, item })
      if (!storage.isKept(key) && !isMinor?.(item)) void tellOfNoRoom(() => storage.isKept(key))
    },
    /** Of the member who studies, also while their login has lapsed. */
    waiting: (): Item[] =>
      entries()
        .filter(({ memberId }) => sameId(memberId, useSession().studentId))
        .map(({ item }) => item),
    hasDue: (): boolean => due().length > 0,
    /** Nothing is lost when the app ends. */
    isSafe: (): boolean => storage.keys(prefix).every(storage.isKept),
    sendAll,
  }
}
