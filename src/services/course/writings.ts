import { createOutbox } from '@/calls/outbox'
import { isRefused, refusalText } from '@/calls/refusals'
import type { Flags, Params, Reply } from '@/calls/request'
import { events, modal, schoolNow } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { loadData } from './course-info'
import { sendQuestion, writeNotes, WRITINGS_SENT } from './course-study'
import { addComment, getMyComments } from './evaluations'

/** What a learner writes beside a course. */
export type Kind = 'question' | 'note' | 'comment'

export interface Remark {
  content: string
}

export type Written = Params & Remark & { courseId: Id }

export const calls = { question: sendQuestion, note: writeNotes, comment: addComment }

/** What the service has of that kind; undefined where that can't be had. */
export async function listOf(kind: Kind, courseId: Id, flags: Flags): Promise<Remark[] | undefined> {
  const about = { userId: useSession().uid, courseId }
  if (kind === 'comment') {
    const { code, data } = await getMyComments(about, flags)
    return code === 200 ? (data?.myComments ?? []) : undefined
  }
  const { code, data } = await loadData(about, flags)
  return code === 200 ? data?.[kind === 'note' ? 'courseNotes' : 'courseQuestion'] : undefined
}

export const countIn = (remarks: Remark[], text: string): number => remarks.filter(({ content }) => content.trim() === text.trim()).length

interface Writing {
  kind: Kind
  remark: Written
  /** How many like it the service had. */
  before: number
}

let sentAt = 0

/** For a part of a page that comes too late for the event. `moment`: as `performance.now()` counts. */
export const haveSentSince = (moment: number): boolean => sentAt > moment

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
    sentAt = performance.now()
    events.emit(WRITINGS_SENT)
    if (code !== 200) void modal({ title: '没有发布成功', content: `${msg}\n${writing!.remark.content}`, confirmText: '知道了', showCancel: false })
  },
})

export const sendWritings = outbox.sendAll

/** It goes out by itself once there is a network. `before`: how many like it the service had, as far as is known. */
export function keepWriting(kind: Kind, remark: Written, before: number): void {
  const time = schoolNow()
  const waiting = outbox.waiting().flatMap((other) => (sameId(other.remark.courseId, remark.courseId) ? other.remark : []))
  // Of a course there is one comment, so the newer one holds.
  const id = kind === 'comment' ? `${kind}:${remark.courseId}` : `${kind}:${time}`
  const like = kind === 'comment' ? 0 : countIn(waiting, remark.content)
  outbox.keep(id, { kind, remark, before: before + like }, { memberId: useSession().studentId, time })
  void sendWritings()
}
