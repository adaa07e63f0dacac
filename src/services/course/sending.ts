import { createOutbox } from '@/calls/outbox'
import type { Flags, Params, Reply } from '@/calls/request'
import { isRefused, isUnanswered, refusalText } from '@/calls/request-shop'
import { NO_ANSWER } from '@/calls/server'
import { events, modal, networkType, schoolNow, toast } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { loadData } from './course-info'
import { sendQuestion, writeNotes, WRITINGS_SENT } from './course-study'
import { addComment, getMyComments } from './evaluations'

interface Remark {
  content: string
}

type Written = Params & Remark & { courseId: Id }

/** What a learner writes beside a course. */
type Kind = 'question' | 'note' | 'comment'

const calls = { question: sendQuestion, note: writeNotes, comment: addComment }

/** In ms. Nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000

/** What the service has of that kind; undefined where that can't be had. */
async function listOf(kind: Kind, courseId: Id, flags: Flags): Promise<Remark[] | undefined> {
  const about = { userId: useSession().uid, courseId }
  if (kind === 'comment') {
    const { code, data } = await getMyComments(about, flags)
    return code === 200 ? (data?.myComments ?? []) : undefined
  }
  const { code, data } = await loadData(about, flags)
  return code === 200 ? data?.[kind === 'note' ? 'courseNotes' : 'courseQuestion'] : undefined
}

const countIn = (remarks: Remark[], text: string): number => remarks.filter(({ content }) => content.trim() === text.trim()).length

interface Writing {
  kind: Kind
  remark: Written
  /** How many like it the service had. */
  before: number
}

const reply = (code: Reply['code'], msg = ''): Reply => ({ code, msg, data: null, rows: null })

const outbox = createOutbox<Writing>('writings', {
  // An answer may have got lost: then it is there, and isn't sent once more.
  async send([writing], flags) {
    const { kind, remark, before } = writing!
    const there = await listOf(kind, remark.courseId, flags)
    if (!there) return reply('fail')
    if (countIn(there, remark.content) > before) return reply(200)
    return calls[kind](remark, flags).then(
      () => reply(200),
      (refusal: unknown) => (isRefused(refusal) ? reply(500, refusalText(refusal)) : reply('fail')),
    )
  },
  refusal: () => 'final',
  settled([writing], { code, msg }) {
    events.emit(WRITINGS_SENT)
    if (code !== 200) void modal({ title: '没有发布成功', content: `${msg}\n${writing!.remark.content}`, confirmText: '知道了', showCancel: false })
  },
})

export const sendWritings = outbox.sendAll

/** Of a course there is one comment, so the newer one holds. */
function keep(writing: Writing): void {
  const { kind, remark } = writing
  const time = schoolNow()
  outbox.keep(kind === 'comment' ? `${kind}:${remark.courseId}` : `${kind}:${time}`, writing, { memberId: useSession().studentId, time })
  void sendWritings()
}

const waitingLike = ({ content, courseId }: Written): number =>
  countIn(outbox.waiting().flatMap(({ remark }) => (sameId(remark.courseId, courseId) ? remark : [])), content)

const isOffline = async (): Promise<boolean> => (await networkType()) === 'none'

interface Lists {
  /** What has been written so far, as the page has it. */
  known?: () => Remark[]
  /** Asks for it anew, and answers undefined where it can't be had. */
  look?: () => Promise<Remark[] | undefined>
}

/**
 * Sends what a learner has written beside a course, and rejects with the reason when that fails. An answer can get lost: then the
 * list of what has been written tells whether it has arrived, and nothing is sent a second time before that is known. Without a
 * network it is "kept", and goes out by itself once there is one.
 */
export function useSending(kind: Kind, { known = () => [], look }: Lists = {}): (remark: Params & Remark & { courseId: Id }) => Promise<'answered' | 'found' | 'kept'> {
  const session = useSession()
  /** No answer came to it. `before`: how many like it were there. */
  let unheard: { content: string; before: number } | undefined

  /** Returns whether it is there, and so done with. */
  async function settle({ content, courseId }: Written): Promise<boolean> {
    const { content: text, before } = unheard!
    const remarks = await Promise.race([look ? look() : listOf(kind, courseId, { quiet: true }), pause(PATIENCE)])
    if (!remarks) throw NO_ANSWER
    unheard = undefined
    return text === content && countIn(remarks, text) > before
  }

  async function send(remark: Written, before: number): Promise<'answered' | 'found'> {
    if (unheard && (await settle(remark))) return 'found'
    try {
      await calls[kind](remark)
      return 'answered'
    } catch (refusal) {
      if (!isUnanswered(refusal)) throw refusal
      unheard = { content: remark.content, before }
      if (await settle(remark)) return 'found'
      throw refusal
    }
  }

  return async (given) => {
    const remark = { userId: session.uid, ...given }
    const before = unheard?.content === remark.content ? unheard.before : countIn(known(), remark.content)
    if (!(await isOffline())) {
      try {
        return await send(remark, before)
      } catch (refusal) {
        if (!isUnanswered(refusal) || !(await isOffline())) throw refusal
      }
    }
    unheard = undefined
    keep({ kind, remark, before: before + waitingLike(remark) })
    void toast('没有网络，已先存下，联网后自动发布')
    return 'kept'
  }
}
