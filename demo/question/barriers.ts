import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { rememberOfMember, type Member } from '../account/members'
import { contests, type Contest } from '../data/contests'
import { nameAt } from '../data/nicknames'
import { dayText } from '../dates'
import { findMajor } from '../school/catalogue'
import { spread } from '../spread'
import { Refusal } from '../topic'
import { handIn, isLost, type Wanted } from './attempts'
import { findPaper, papersOf, periodOf, type Paper } from './papers'
import type { Attempt, Practice } from './practice'
import { hasPassed } from './reports'

/** How far learners have come in a contest. All of it follows from their attempts. */

/** The chain of barriers that a contest has for one subject. */
export interface Card {
  id: number
  subjectId: number
  /** A paper for each, in their order. */
  barriers: Paper[]
}

// Ids of their own: a card's begins with its contest's, a barrier's stands beside its paper's.
const CARDS = 10_000_000
const BARRIERS = 70_000_000

export const barrierId = (paper: Paper): number => BARRIERS + paper.id

export const findContest = (id: number): Contest | undefined => contests.find((contest) => contest.id === id)

const cardOf = (contest: Contest, subjectId: number): Card => ({
  id: contest.id * CARDS + subjectId,
  subjectId,
  barriers: papersOf(subjectId).filter(({ paperType, period }) => paperType === PAPER_TYPE.barrier && period === contest.period),
})

export const cardsOf = (contest: Contest | undefined, majorId: unknown): Card[] =>
  (contest ? (findMajor(majorId)?.subjects ?? []) : []).map(({ subjectId }) => cardOf(contest!, subjectId)).filter(({ barriers }) => barriers.length)

export function neededCard(id: number): Card {
  const contest = findContest(Math.floor(id / CARDS))
  const card = contest && cardOf(contest, id % CARDS)
  if (!card?.barriers.length) throw new Refusal(404, '该科目没有闯关')
  return card
}

export const cardWith = (paper: Paper): Card =>
  cardOf(
    contests.find(({ period }) => period === paper.period)!,
    paper.subjectId,
  )

/** Those whose questions have been given out. A lost one is no try yet. */
const triesAt = (practice: Practice, { id, paperType }: Paper): Attempt[] =>
  practice.attempts.filter((attempt) => attempt.paperId === id && attempt.paperType === paperType && attempt.opened && !isLost(practice, attempt))

export const hasCleared = (practice: Practice, attempt: Attempt): boolean => Boolean(attempt.handIn) && hasPassed(practice, attempt)

/** The one that has cleared a barrier: nobody tries it again. */
export const winAt = (practice: Practice, paper: Paper): Attempt | undefined => triesAt(practice, paper).find((attempt) => hasCleared(practice, attempt))

/** How many barriers lie behind a learner: the next one is open, and all others are locked. */
export function clearedIn(practice: Practice, { barriers }: Card): number {
  const open = barriers.findIndex((paper) => !winAt(practice, paper))
  return open < 0 ? barriers.length : open
}

/** Revive cards for a subject on each day. */
const DAILY = 3

/** The first try at each barrier is free. */
const paidTries = (practice: Practice, { barriers }: Card): Attempt[] => barriers.flatMap((paper) => triesAt(practice, paper).slice(1))

export function revivesLeft(practice: Practice, card: Card): number {
  const today = dayText(new Date())
  return Math.max(0, DAILY - paidTries(practice, card).filter(({ opened }) => dayText(new Date(opened!)) === today).length)
}

/** For each subject card how many tries had been paid when a revive card was set aside: it waits until there is one more. */
const setAside = rememberOfMember('revive cards', () => new Map<number, number>())

export const setReviveAside = (member: Member, practice: Practice, card: Card): void => void setAside(member).set(card.id, paidTries(practice, card).length)

/** When barriers can't be tried. */
export function closedText(paper: Paper): string | undefined {
  const [start, end] = periodOf(paper)
  if (Date.now() < start) return '活动暂未开始'
  return Date.now() < end ? undefined : '活动已结束'
}

/** Why a learner can't begin here; nothing for whoever can, and for all papers that are no barriers. */
export function refusalAt(member: Member, practice: Practice, paper: Paper): string | undefined {
  if (paper.paperType !== PAPER_TYPE.barrier) return undefined
  const card = cardWith(paper)
  if (closedText(paper)) return closedText(paper)
  const ahead = card.barriers.indexOf(paper) - clearedIn(practice, card)
  if (ahead) return ahead > 0 ? '请先通过上一关' : '本关已通过'
  const isPaid = setAside(member).get(card.id) === paidTries(practice, card).length
  return triesAt(practice, paper).length && !isPaid ? '再次闯关需要使用复活卡' : undefined
}

/** The lost attempt that goes on; nothing when one is yet to begin. Who begins anew gives up the one before, and may have won with it. */
export function joinBarrier(member: Member, practice: Practice, { paperId, paperType }: Wanted): Attempt | undefined {
  if (paperType !== PAPER_TYPE.barrier) return undefined
  const paper = findPaper(paperId)!
  const lost = practice.attempts.find((attempt) => attempt.paperId === paperId && isLost(practice, attempt))
  if (lost) return lost
  const check = (): void => {
    const refusal = refusalAt(member, practice, paper)
    if (refusal) throw new Refusal(500, refusal)
  }
  check()
  const before = triesAt(practice, paper).at(-1)
  if (before && !before.handIn) {
    handIn(practice, before)
    check()
  }
  return undefined
}

export interface Standing {
  /** Missing for who is only a name. */
  userId?: number
  nickName: string
  barrierNum: number
  /** Of the attempts that have cleared them, in seconds. */
  sumTime: number
}

const isAhead = (one: Standing, other: Standing): boolean =>
  one.barrierNum > other.barrierNum || (one.barrierNum === other.barrierNum && one.sumTime < other.sumTime)

function standingOf(member: Member, practice: Practice, card: Card): Standing {
  const cleared = card.barriers.slice(0, clearedIn(practice, card)).map((paper) => winAt(practice, paper)!)
  const sumTime = cleared.reduce((sum, { handIn }) => sum + handIn!.answerTime, 0)
  return { userId: member.userId, nickName: member.nickname, barrierNum: cleared.length, sumTime }
}

function othersIn({ id, barriers }: Card): Standing[] {
  if (periodOf(barriers[0]!)[0] > Date.now()) return []
  return Array.from({ length: spread(id, 90, 240) }, (_, place) => {
    const luck = (turn: number): number => spread(id * 13 + place * 2 + turn, 0, barriers.length)
    const barrierNum = Math.min(luck(0), luck(1))
    return { nickName: nameAt(place), barrierNum, sumTime: barrierNum * spread(id * 31 + place, 70, 320) + (place % 60) * Math.sign(barrierNum) }
  })
}

/** All who have taken part, the best first. `practiceFor` is told of each learner of the school. */
export function standingsIn(card: Card, learners: Member[], practiceFor: (member: Member) => Practice): Standing[] {
  const known = learners.flatMap((member) => {
    const practice = practiceFor(member)
    return card.barriers.some((paper) => triesAt(practice, paper).length) ? [standingOf(member, practice, card)] : []
  })
  return [...othersIn(card), ...known].sort((one, other) => (isAhead(one, other) ? -1 : isAhead(other, one) ? 1 : 0))
}

export const beatenBy = (own: Standing, all: Standing[]): number => all.filter((other) => isAhead(own, other)).length
