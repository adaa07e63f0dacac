import { DROPPED, isRefusal, isUnanswered, refuse, unanswered, unclear, type Refusal } from '@/calls'
import { cache, modal, networkType, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { keyOf } from '@/utils/ids'
import { Sub } from '@/utils/money'
import { pause } from '@/utils/time'

/** In ms: nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000
/** In ms: so long a call may still be on its way, or with the service, when its answer got lost or the app has ended. */
const ON_ITS_WAY = 60_000
const KEPT_SECONDS = 24 * 3600

type Mark = number | string

interface Sent {
  send(): Promise<unknown>
  /** In what one such thing can differ from the next, unless its name says it all. */
  content?: unknown
  /** Two alike are two, such as payments. */
  each?: boolean
  /** Another one than the last goes out, though that has arrived. */
  others?: boolean
  /** By how much, where other things change what `look()` answers, too: after any other change only the learner can tell. */
  by?: number
  /** What `look()` answers before, where that is known without asking. */
  before?: Mark
  /** What the learner hears where the last such thing has arrived, so that this one hasn't gone out. */
  former?: string
}

interface Seen {
  /** What grows once it has arrived: a count, a sum, the time of the newest record. */
  look(): Promise<Mark>
  maybe?: string
}

interface Unseen {
  look?: undefined
  /** What the learner is told, and asked before it goes out again, where nobody can tell: "反馈可能已提交". */
  maybe: string
}

type Sending = Sent & (Seen | Unseen)

/** What has been sent, as long as nobody has heard what came of it. */
interface Unheard extends Pick<Sent, 'before' | 'by'> {
  content: number
  /** In ms: until then it may be on its way. */
  until: number
}

/** As the code of a refusal. */
const FORMER = 'former'

/** For a page that leads to what has been sent, also where that is the former one: `sent.then(() => '申请成功', formerText)`. */
export function formerText(reason: unknown): string {
  if (!isRefusal(reason) || reason.code !== FORMER) throw reason
  return reason.text
}

/** Tells things apart, and nothing of what they say: it stays on the phone when its member signs out. */
const printOf = (...things: unknown[]): number =>
  Array.from(keyOf(...things)).reduce((print, letter) => Math.imul(print ^ letter.codePointAt(0)!, 16_777_619), 2_166_136_261)

const entryOf = (name: unknown[]): string => `sent:${printOf(useSession().studentId, ...name)}`

/** It has been sent, and nobody has heard what came of it. */
export const isUnheard = (...name: unknown[]): boolean => Boolean(cache.get(entryOf(name)))

/** Undefined where nobody can tell. */
function hasCome(now?: Mark, { before, by }: Pick<Sent, 'before' | 'by'> = {}): boolean | undefined {
  if (now === undefined || before === undefined) return undefined
  return by === undefined || now === before ? now > before : Sub(now, before) === by || undefined
}

/** Looking is a part of sending, whoever asks for it: nobody takes for sent what wasn't. */
function aloud(reason: unknown): never {
  throw isUnanswered(reason) ? { ...(reason as Refusal), isQuiet: false } : reason
}

async function deliver(key: string, content: number, { send, look, by, before, maybe, each, others, former: text = '上次的已经提交' }: Sending): Promise<void> {
  // Nothing leaves the phone.
  if ((await networkType()) === 'none') throw unanswered()
  const former = cache.get<Unheard>(key) || undefined
  const there = look && (former || before === undefined) ? await look().catch(aloud) : before
  const note = (): void => cache.set(key, { content, before: there, by, until: Date.now() + ON_ITS_WAY } satisfies Unheard, KEPT_SECONDS)

  const isThere = hasCome(there, former)
  if (former && isThere) {
    storage.remove(key)
    const isSame = former.content === content
    if (isSame && !each) return
    // What is typed of another payment is still to be sent.
    if (isSame || !others) throw refuse('refused', text, { code: isSame || !each ? FORMER : undefined })
  }
  const isUnclear = former && (isThere === undefined || Date.now() < former.until)
  if (isUnclear && maybe && !(await modal({ content: `${maybe}，要再提交一次吗？` }))) throw DROPPED

  note()
  // Should the app end before the answer, nobody would know of it any more.
  if (each && !storage.isKept(key) && !(await modal({ content: '手机存储空间不足，没有收到答复时可能重复提交，要继续吗？' }))) {
    storage.remove(key)
    throw DROPPED
  }
  try {
    await send()
  } catch (refusal) {
    if (isUnanswered(refusal)) {
      note()
      const now = (await Promise.race([look?.().catch(() => undefined), pause(PATIENCE)])) ?? undefined
      const isHeard = hasCome(now, { before: there, by })
      // It may be on its way still.
      if (!isHeard) throw maybe ? unclear(maybe) : refusal
      storage.remove(key)
      return
    }
    // Whoever has signed in meanwhile hears nothing of it.
    if ((refusal as Refusal).kind !== 'dropped') storage.remove(key)
    throw refusal
  }
  storage.remove(key)
}

const underWay = new Map<string, Promise<void>>()

/**
 * For what the service does each time that it is asked, such as paying out money. What is sent is noted for the member until an
 * answer has come, also beyond a reload and the app's end. Before the same, by its `name`, goes out again, this looks whether it
 * has arrived; where that was another one it rejects, and the next try goes out. Else it rejects as `send` does.
 */
export function sendOnce(name: unknown[], sending: Sending): Promise<void> {
  const key = entryOf(name)
  const content = printOf(sending.content)
  const own = `${key} ${content}`
  // Its page may have been left and opened anew.
  const asked = underWay.get(own) ?? deliver(key, content, sending).finally(() => underWay.delete(own))
  underWay.set(own, asked)
  return asked
}
