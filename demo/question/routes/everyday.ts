import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember, tokenOf } from '../../account/access'
import type { Member } from '../../account/members'
import { addDays, dayText } from '../../dates'
import { number, same } from '../../fields'
import { schoolmates } from '../../learning/schoolmates'
import { findMajor } from '../../school/catalogue'
import { spread } from '../../spread'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { contentOf, questionsOf, tallyOf } from '../attempts'
import { dailyRanking, OTHERS } from '../daily-ranking'
import { practiceOf } from '../own-practice'
import { papersOf, type Paper } from '../papers'
import type { Attempt, Practice } from '../practice'

/** How many days the strip shows. */
const DAYS = 15

/** A guest gets an answer, too. A lapsed login is no guest's: it would read that it has never practised. */
const readerOf = (call: Call): Member | undefined => (tokenOf(call) ? needMember(call) : undefined)

/** One for each day of the week. */
function paperOfToday(subjectId: number): Paper | undefined {
  return papersOf(subjectId).filter(({ paperType }) => paperType === PAPER_TYPE.daily)[new Date().getDay()]
}

const dailyAttempts = (practice: Practice, subjectId: number): Attempt[] =>
  practice.attempts.filter((attempt) => attempt.paperType === PAPER_TYPE.daily && contentOf(practice, attempt).subjectId === subjectId)

/** In ms. Answers may have waited on a phone without a network, but a start kept for longer saves no day. */
const LONGEST = 24 * 3_600_000

/** It is handed in or answered to its end. Who has answered anything at all has practised. */
function isPractised(practice: Practice, attempt: Attempt): boolean {
  const { answers, handIn, begun } = attempt
  const isDone = handIn || tallyOf(practice, attempt).answered === questionsOf(practice, attempt).length
  const firstSign = Math.min(handIn?.at ?? Infinity, ...[...answers.values()].map(({ at }) => at))
  return Boolean(isDone) && answers.size > 0 && firstSign - begun <= LONGEST
}

/** The days on which a paper was begun that has been practised: midnight takes no day from anybody. */
function clockedDays(member: Member | undefined, subjectId: number): Set<string> {
  if (!member) return new Set()
  const practice = practiceOf(member)
  const done = dailyAttempts(practice, subjectId).filter((attempt) => isPractised(practice, attempt))
  return new Set(done.map(({ begun }) => dayText(new Date(begun))))
}

/** Of today's paper, unless an exam asks for its results at the moment. */
function accuracyOf(member: Member | undefined, subjectId: number): { accuracy: number; isHeldBack?: 1 } {
  const practice = member && practiceOf(member)
  const isOfToday = ({ begun }: Attempt): boolean => dayText(new Date(begun)) === dayText(new Date())
  const today = practice && dailyAttempts(practice, subjectId).findLast((attempt) => isOfToday(attempt) && isPractised(practice, attempt))
  if (!today) return { accuracy: 0 }
  const { answered, judged, right } = tallyOf(practice, today)
  return judged < answered ? { accuracy: 0, isHeldBack: 1 } : { accuracy: Math.round((right / questionsOf(practice, today).length) * 100) }
}

/** A short paper for each day. */
export const routes: Routes = {
  'POST /api-pro/exam/everyday/getData': (call) => {
    const reader = readerOf(call)
    const subjects = findMajor(call.data.specialtyId)?.subjects ?? []
    const subject = subjects.find(({ subjectId }) => same(subjectId, call.data.subjectId)) ?? subjects[0]
    if (!subject) return ok(null)
    const { subjectId } = subject
    const today = dayText(new Date())
    const days = clockedDays(reader, subjectId)
    const clocked = schoolmates(call).filter((member) => clockedDays(member, subjectId).has(today))
    return ok({
      ...subject,
      isClock: days.has(today) ? 1 : -1,
      clockDay: days.size,
      ...accuracyOf(reader, subjectId),
      memberNum: spread(subjectId + new Date().getDate(), 40, OTHERS) + clocked.length,
    })
  },

  'GET /api-pro/exam/everyday/getClockList/:subjectId': (call) => {
    const days = clockedDays(readerOf(call), number(call.params.subjectId))
    return ok(
      Array.from({ length: DAYS }, (_, ago) => dayText(addDays(new Date(), -ago))).map((day) => ({
        day,
        isClock: days.has(day) ? 1 : 0,
      })),
    )
  },

  'GET /api-pro/exam/everyday/getTopList/:subjectId': (call) => {
    const subjectId = number(call.params.subjectId)
    const reader = readerOf(call)
    const days = schoolmates(call).map((member): [Member, number] => [member, clockedDays(member, subjectId).size])
    return ok(dailyRanking(subjectId, new Map(days), reader))
  },

  // What the phone takes for today doesn't matter.
  'POST /api-pro/exam/everyday/getEveryDayQuestionList': (call) => {
    needMember(call)
    const paper = paperOfToday(number(call.data.subjectId))
    if (!paper) throw new Refusal(500, '该科目暂无每日一练')
    return ok(paper.id)
  },
}
