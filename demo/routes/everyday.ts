/*
 * Picks a subject's paper for a day and reports on which days a member has clocked in. No mark is
 * stored: `clockedDays` works the days out from the member's attempts on each call, and both
 * getData and getClockList rest on it. Days are compared as the text that `dayText` gives, so the
 * code has to use that one format throughout.
 */
import { PAPER_TYPE } from '../../src/services/answering/paper-types'
import { needMember } from '../access'
import { contentOf, countsOf, lastUsed, questionsOf, type Attempt } from '../attempts'
import { findMajor } from '../catalogue'
import { addDays, dayText } from '../dates'
import { number, same, text } from '../fields'
import { members } from '../members'
import { papersOf, type Paper } from '../papers'
import { practiceOf } from '../practised'
import type { Practice } from '../practice'
import { spread } from '../spread'
import { ok, type Routes } from '../topic'

/** How many days the strip shows. */
const DAYS = 15

/** One for each day of the week. */
function paperOfDay(subjectId: number, day: Date): Paper | undefined {
  // The place among the daily papers is the weekday, Sunday being 0, so Wednesday takes the
  // fourth. Reordering them in `papersOf` would change which day gets which paper.
  return papersOf(subjectId).filter(({ paperType }) => paperType === PAPER_TYPE.daily)[day.getDay()]
}

const dailyAttempts = (practice: Practice, subjectId: number): Attempt[] =>
  practice.attempts.filter(
    (attempt) => attempt.paperType === PAPER_TYPE.daily && contentOf(practice, attempt).subjectId === subjectId,
  )

/** The days on which a paper was handed in, or answered to its end. */
function clockedDays(practice: Practice, subjectId: number): Set<string> {
  // Handing in is enough even with gaps; without it, each question needs an answer, such as 5 of
  // 5.
  const isDone = (attempt: Attempt): boolean =>
    Boolean(attempt.handIn) || countsOf(practice, attempt).answered === questionsOf(practice, attempt).length
  const done = dailyAttempts(practice, subjectId).filter((attempt) => attempt.opened && isDone(attempt))
  // Being a set, it counts two finished attempts on one day once in `clockDay`.
  return new Set(done.map((attempt) => dayText(new Date(lastUsed(attempt)))))
}

/** A short paper for each day. */
export const routes: Routes = {
  'POST /api-pro/exam/everyday/getData': (call) => {
    const practice = practiceOf(needMember(call))
    const subjects = findMajor(call.data.specialtyId)?.subjects ?? []
    // A subject that isn't in the major falls back to the major's first one; with no subjects at
    // all the answer is null.
    const subject = subjects.find(({ subjectId }) => same(subjectId, call.data.subjectId)) ?? subjects[0]
    if (!subject) return ok(null)
    const { subjectId } = subject
    const today = dayText(new Date())
    const days = clockedDays(practice, subjectId)
    // Takes in unfinished attempts too: 7 right out of 10 answered gives 70, and questions left
    // open don't lower it.
    const counts = dailyAttempts(practice, subjectId).map((attempt) => countsOf(practice, attempt))
    const answered = counts.reduce((sum, each) => sum + each.answered, 0)
    const right = counts.reduce((sum, each) => sum + each.right, 0)
    // Goes through the attempts of every member on each call, the asker included.
    const clocked = [...members(call).values()].filter((member) => clockedDays(practiceOf(member), subjectId).has(today))
    return ok({
      ...subject,
      isClock: days.has(today) ? 1 : -1,
      clockDay: days.size,
      accuracy: answered ? Math.round((right / answered) * 100) : 0,
      memberNum: spread(subjectId + new Date().getDate(), 60, 900) + clocked.length,
    })
  },

  'GET /api-pro/exam/everyday/getClockList/:subjectId': (call) => {
    const days = clockedDays(practiceOf(needMember(call)), number(call.params.subjectId))
    // `ago` runs from 0 to 14, so today comes first.
    return ok(
      Array.from({ length: DAYS }, (_, ago) => dayText(addDays(new Date(), -ago))).map((day) => ({
        day,
        isClock: days.has(day) ? 1 : 0,
      })),
    )
  },

  'POST /api-pro/exam/everyday/getEveryDayQuestionList': (call) => {
    // Called only to turn guests away; the paper doesn't depend on the member.
    needMember(call)
    // With a time and no zone the text is read as local time, as `getDay` needs. A bare date would
    // be read as UTC and could land on the weekday before.
    const day = text(call.data.date) ? new Date(`${text(call.data.date)}T12:00:00`) : new Date()
    return ok(paperOfDay(number(call.data.subjectId), day)?.id ?? null)
  },
}
