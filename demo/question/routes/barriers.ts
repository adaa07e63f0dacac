/*
 * Serves the contests: their cards, the chain of barriers on a card, revive cards, results,
 * rankings and prizes. Nothing is stored here except a revive card put aside; progress is worked
 * out on request from the member's practice, and rankings from the practices of the schoolmates.
 * Starting and handing in a barrier happens in the attempt routes, and getBarrierInfo reads the
 * outcome afterwards. The overview routes also serve guests, while rankings, results and records
 * need a login.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { findMember, needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { contests, prizeAt } from '../../data/contests'
import { dateTimeText, daysFromNow, monthDayText } from '../../dates'
import { number, same, text } from '../../fields'
import { schoolmates } from '../../learning/schoolmates'
import { ok, Refusal, rows, type Call, type Routes } from '../../topic'
import { neededAttempt } from '../attempts'
import {
  barrierId,
  beatenBy,
  cardsOf,
  cardWith,
  clearedIn,
  closedText,
  findContest,
  hasCleared,
  neededCard,
  revivesLeft,
  setReviveAside,
  standingsIn,
  winAt,
  type Card,
  type Standing,
} from '../barriers'
import { practiceOf } from '../own-practice'
import { findPaper } from '../papers'
import { emptyPractice, type Practice } from '../practice'
import { findSubject } from '../question-bank'

/**
 * A guest is given an empty practice, so the same calculations run without a special case.
 */
const practiceFor = (member: Member | undefined): Practice => (member ? practiceOf(member) : emptyPractice())

const standings = (call: Call, card: Card): Standing[] => standingsIn(card, schoolmates(call), practiceOf)

/**
 * The figures shared by the list of cards and the single card. peopleNum counts standings among
 * the caller's schoolmates, so it differs from school to school.
 */
function about(call: Call, card: Card) {
  const member = findMember(call)
  return {
    subjectName: findSubject(card.subjectId)!.subjectName,
    barrierNum: card.barriers.length,
    peopleNum: standings(call, card).length,
    useNum: revivesLeft(practiceFor(member), card),
  }
}

const askedCard = ({ data }: Call): Card => neededCard(number(data.arcadeDetailsId))

/**
 * Without a subjectId in the request the cards pass through unfiltered.
 */
const ofSubject = ({ data }: Call, cards: Card[]): Card[] => cards.filter(({ subjectId }) => !text(data.subjectId) || same(subjectId, data.subjectId))

/** Contests in which one barrier opens the next. */
export const routes: Routes = {
  'GET /api-pro/exam/arcade/getArcade': () =>
    rows(
      contests.map(({ id, period: [start, end] }) => ({
        id,
        rangeTime: `${monthDayText(daysFromNow(...start))}-${monthDayText(daysFromNow(...end))}`,
        startTime: dateTimeText(daysFromNow(...start)),
        endTime: dateTimeText(daysFromNow(...end)),
      })),
    ),

  'GET /api-pro/exam/arcade/getArcadeInfoList': (call) =>
    rows(cardsOf(findContest(number(call.data.arcadeId)), call.data.specialtyId).map((card) => ({ id: card.id, ...about(call, card) }))),

  'GET /api-pro/exam/arcade/getBarrierList': (call) => {
    const card = askedCard(call)
    const practice = practiceFor(findMember(call))
    // The number of barriers won from the start of the chain, which also serves as the index of
    // the next one to play. With cleared at 2, places 0 and 1 get status 1, place 2 gets 2 and the
    // later ones 0. When the whole chain is won, no place gets 2.
    const cleared = clearedIn(practice, card)
    // The contest is found by comparing period as an object, not by its dates. The barriers must
    // therefore hold the contest's own period array; with a copy, find would give nothing and
    // reading id would throw.
    return ok({
      ...about(call, card),
      arcadeId: contests.find(({ period }) => period === card.barriers[0]!.period)!.id,
      barrierList: card.barriers.map((paper, place) => ({
        id: barrierId(paper),
        paperId: paper.id,
        status: place < cleared ? '1' : place === cleared ? '2' : '0',
        answerId: place < cleared ? winAt(practice, paper)!.answerId : undefined,
        prizeName: prizeAt(card.subjectId, place + 1)?.name ?? '',
        arcadeDetailsId: card.id,
      })),
    })
  },

  // Asked again after a lost answer it is still the same card, and only the questions cost it.
  'GET /api-pro/exam/arcade/useRevive': (call) => {
    const member = needMember(call)
    const practice = practiceOf(member)
    const card = askedCard(call)
    // The first barrier speaks for the card's whole period. This comes before the count, so
    // outside the contest's time the caller hears the reason for that and not that the cards are
    // used up.
    const closed = closedText(card.barriers[0]!)
    if (closed) throw new Refusal(500, closed)
    if (!revivesLeft(practice, card)) throw new Refusal(500, '今日已经没有复活卡了')
    // Putting a card aside doesn't lower revivesLeft, so asking repeatedly costs nothing further.
    // The count falls once the questions of the paid attempt have been received.
    setReviveAside(member, practice, card)
    return ok()
  },

  'GET /api-pro/exam/arcade/getBarrierInfo': (call) => {
    const member = needMember(call)
    const practice = practiceOf(member)
    const attempt = neededAttempt(practice, call.data.answerId)
    // A barrier still being played has no result yet and is answered like an attempt of another
    // kind.
    if (attempt.paperType !== PAPER_TYPE.barrier || !attempt.handIn) throw new Refusal(404, '闯关结果不存在')
    const paper = findPaper(attempt.paperId)!
    const card = cardWith(paper)
    // indexOf compares objects, so findPaper has to return the very paper the card holds. The
    // order counts from 1.
    const order = card.barriers.indexOf(paper) + 1
    // Used three times below. Whoever has won at least as many barriers as this one's order counts
    // towards battierPeople: for the third barrier, those with 3 or more. The member's own
    // standing must be in the list, as beatenBy compares it with the others.
    const all = standings(call, card)
    return ok({
      barrierRecordStatus: hasCleared(practice, attempt) ? 1 : 0,
      barrierOrder: order,
      peopleNum: all.length,
      battierPeople: all.filter(({ barrierNum }) => barrierNum >= order).length,
      beatPeople: beatenBy(
        all.find(({ userId }) => userId === member.userId)!,
        all,
      ),
      useNum: revivesLeft(practice, card),
    })
  },

  'GET /api-pro/exam/arcade/arcadeDetailShare': () => ok(),

  'GET /api-pro/exam/arcade/getTopList': (call) => {
    needMember(call)
    // The order of the standings is the ranking, so the first 50 are the best 50.
    const best = standings(call, askedCard(call)).slice(0, 50)
    return rows(best.map(({ nickName, sumTime, barrierNum }) => ({ nickName, sumTime, barrierNum })))
  },

  // Nothing for who hasn't taken part.
  'GET /api-pro/exam/arcade/getMyTopList': (call) => {
    const member = needMember(call)
    const all = standings(call, askedCard(call))
    // Searched in the full standings and not in the first 50, so a member at index 72 still learns
    // their rank, 73.
    const place = all.findIndex(({ userId }) => userId === member.userId)
    if (place < 0) return ok(null)
    const { sumTime, barrierNum } = all[place]!
    return ok({ matchRank: place + 1, sumTime, barrierNum })
  },

  'GET /api-pro/exam/arcade/getMyBarrierRecord': (call) => {
    const practice = practiceOf(needMember(call))
    const cards = ofSubject(call, cardsOf(findContest(number(call.data.arcadeId)), call.data.specialtyId))
    return rows(
      cards.flatMap(({ subjectId, barriers }) =>
        barriers.flatMap((paper, place) => {
          // Barriers without a win drop out through the empty array. A win has been handed in,
          // which is why handIn is read without a check.
          const win = winAt(practice, paper)
          if (!win) return []
          const { at, answerTime } = win.handIn!
          const prizeName = prizeAt(subjectId, place + 1)?.name ?? ''
          const barrierTime = dateTimeText(new Date(at)).slice(0, -3)
          const { subjectName } = findSubject(subjectId)!
          return [{ subjectName, barrierOrder: place + 1, minAnswerTime: answerTime, prizeName, barrierTime }]
        }),
      ),
    )
  },

  'GET /api-pro/exam/arcade/getArcadePrizeList': (call) => {
    // Places without a prize vanish, because flatMap flattens the empty array away.
    const prizes = ofSubject(call, cardsOf(findContest(number(call.data.arcadeId)), call.data.specialtyId)).flatMap(({ subjectId, barriers }) =>
      barriers.flatMap((_, place) => prizeAt(subjectId, place + 1) ?? []),
    )
    // The set compares objects, so a prize given at several places is listed once as long as
    // prizeAt returns the same object for them.
    return rows([...new Set(prizes)])
  },

  'GET /api-pro/exam/arcade/getArcadeInfo': (call) => {
    const contest = findContest(number(call.data.arcadeId))
    // An unknown contest gives null and no refusal.
    return ok(contest ? { remark: contest.remark } : null)
  },
}
