import { storage } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import type { Flags, Reply } from './request'

/** Who has done something that the service has to hear of, and when, in ms. */
interface Origin {
  memberId: Id
  time: number
}

interface Options<Item> {
  /** Items of the same name travel together; without it each by itself. */
  together?: (item: Item) => unknown
  send(items: Item[]): Promise<Reply>
  /** A service in trouble may refuse what it takes later. Is this refusal final? `starts`: at so many starts of the app it was refused. */
  givesUp(reply: Reply, starts: number): boolean
  /** The service has taken or refused them. */
  settled?(items: Item[], reply: Reply): void
}

/** Nothing may be awaited before the call: only then does it arrive although the app is being closed. */
export const AT_ONCE: Flags = { quiet: true, noWait: true }

/** Neither silence nor a lapsed login is an answer. */
const isAnswer = ({ code }: Reply): boolean => typeof code === 'number' && code !== 401 && code !== 406

/**
 * Keeps what members have done on the phone until the service has heard of it, each thing in an entry of its own, so that
 * several tabs don't overwrite each other's. It is sent in its order, one call at a time, for the member who did it only.
 */
export function createOutbox<Item>(name: string, { together = (item) => item, send, givesUp, settled }: Options<Item>) {
  interface Entry extends Origin {
    key: string
    item: Item
    /** How many starts of the app have seen it refused. */
    refusals: number
  }
  const prefix = `${name}:`
  /** What has been refused since the app was started. */
  const refused = new Set<string>()
  let isSending = false
  let sending = Promise.resolve()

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
  const due = (): Entry[] => entries().filter((entry) => isOwn(entry) && !refused.has(idOf(entry)))

  function settle(entry: Entry, reply: Reply): void {
    const { key, ...kept } = entry
    // It may have given way to a newer one meanwhile.
    if (read(key)[0]?.time !== entry.time) return
    const refusals = entry.refusals + 1
    if (reply.code === 200 || reply.code === 0 || givesUp(reply, refusals)) return storage.remove(key)
    refused.add(idOf(entry))
    storage.set(key, { ...kept, refusals })
  }

  /** What doesn't get through holds up nothing else. */
  async function sendDue(): Promise<void> {
    isSending = true
    const tried = new Set<string>()
    const untried = (): Entry[] => due().filter((entry) => !tried.has(idOf(entry)))
    for (let left = untried(); left[0]; left = untried()) {
      const first = together(left[0].item)
      const sent = left.filter((entry, index) => !index || together(entry.item) === first)
      for (const entry of sent) tried.add(idOf(entry))
      const items = sent.map(({ item }) => item)
      const reply = await send(items)
      // What was said to another member who has signed in since is no answer either.
      if (!isAnswer(reply) || !isOwn(sent[0]!)) continue
      for (const entry of sent) settle(entry, reply)
      settled?.(items, reply)
    }
    isSending = false
  }

  return {
    /** One of the same `id` gives way to it. */
    keep: (id: string, item: Item, { memberId, time }: Origin): void => storage.set(prefix + id, { memberId, time, refusals: 0, item }),
    /** Of the member who studies, also while their login has lapsed. */
    waiting: (): Item[] =>
      entries()
        .filter(({ memberId }) => sameId(memberId, useSession().studentId))
        .map(({ item }) => item),
    hasDue: (): boolean => due().length > 0,
    /** Resolves once all has been tried that was due. */
    sendAll(): Promise<void> {
      if (!isSending) sending = sendDue()
      return sending
    },
  }
}
