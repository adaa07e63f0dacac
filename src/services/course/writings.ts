import { createOutbox, outcomeOf, unanswered, type Flags, type Params } from '@/calls'
import { sendOnce } from '@/page'
import { events, modal, schoolNow } from '@/runtime'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { getCourseInfo } from './course-info'
import { sendQuestion, writeNotes, WRITINGS_SENT } from './course-study'
import { addComment, getMyComments } from './evaluations'

/** What a learner writes beside a course. */
export type Kind = 'question' | 'note' | 'comment'

export interface Remark {
  content: string
  /** Who has written it, where that isn't always the learner: everybody reads a question. */
  memberId?: Id
}

export type Written = Params & Remark & { courseId: Id }

const calls = { question: sendQuestion, note: writeNotes, comment: addComment }
/** What a course, or the learner's own comments, call them. */
const lists = { question: 'courseQuestion', note: 'courseNotes', comment: 'myComments' }

/** What the service has of that kind. A refusal to tell says nothing of what has been written. */
async function listOf(kind: Kind, courseId: Id, flags: Flags): Promise<Remark[]> {
  const about = { userId: useSession().uid, courseId }
  const { data, refusal } = await outcomeOf<object | null>((kind === 'comment' ? getMyComments : getCourseInfo)(about, flags))
  if (refusal) throw refusal.kind === 'refused' ? unanswered() : refusal
  return (data as Record<string, Remark[]> | null | undefined)?.[lists[kind]] ?? []
}

/** How many such of the learner's own are among them. */
export function countOwn(remarks: Remark[], text: string): number {
  const { uid } = useSession()
  return remarks.filter(({ content, memberId = uid }) => content.trim() === text.trim() && sameId(memberId, uid)).length
}

/** `before`: how many like it the service has had, where that is known. */
export const sendWriting = (kind: Kind, remark: Written, flags: Flags = {}, before?: number): Promise<void> =>
  sendOnce([kind, remark.courseId, remark.content], {
    send: () => calls[kind](remark, flags),
    look: async () => countOwn(await listOf(kind, remark.courseId, { noLoading: true, ...flags }), remark.content),
    before,
  })

interface Writing {
  kind: Kind
  remark: Written
}

let sentAt = 0

/** For a part of a page that comes too late for the event. `moment`: as `performance.now()` counts. */
export const haveSentSince = (moment: number): boolean => sentAt > moment

const outbox = createOutbox<Writing, void>('writings', {
  send: ([writing], flags) => sendWriting(writing!.kind, writing!.remark, flags),
  refusal: () => 'final',
  settled([writing], { refusal }) {
    sentAt = performance.now()
    events.emit(WRITINGS_SENT)
    if (refusal) void modal({ title: '没有发布成功', content: `${refusal.text}\n${writing!.remark.content}`, confirmText: '知道了', showCancel: false })
  },
})

export const sendWritings = outbox.sendAll

/** It goes out by itself once there is a network. */
export function keepWriting(kind: Kind, remark: Written): void {
  const time = schoolNow()
  // Of a course there is one comment, so the newer one holds.
  const id = kind === 'comment' ? `${kind}:${remark.courseId}` : `${kind}:${time}`
  outbox.keep(id, { kind, remark }, { memberId: useSession().studentId, time })
  void sendWritings()
}
