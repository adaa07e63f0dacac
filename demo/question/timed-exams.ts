import { PAPER_TYPE } from '../../src/services/question/paper-types'
import type { TimingExam, TimingPlace } from '../../src/services/question/papers'
import type { Member } from '../account/members'
import { dateTimeText } from '../dates'
import { same } from '../fields'
import { spread } from '../spread'
import { Refusal } from '../topic'
import { latestAttempt, type Wanted } from './attempts'
import { practiceOf } from './own-practice'
import { findPaper, isRunning, papersOf, periodOf, questionsIn, scoreOf, type Paper } from './papers'
import type { Attempt, Practice } from './practice'
import { wholeScore } from './reports'

/** Exams that the school sets for its learners, once for each, between two points in time. */

// An exam has an id of its own beside its paper's.
const TIMINGS = 50_000_000

/** Who has begun one goes on with it; nothing when the wanted attempt is of another kind, or is yet to begin. */
export function joinTimedExam(practice: Practice, { paperId, paperType }: Wanted, timingId: unknown): Attempt | undefined {
  if (paperType !== PAPER_TYPE.timed) return undefined
  if (!same(timingId, TIMINGS + paperId)) throw new Refusal(500, '没有找到这场考试')
  const paper = findPaper(paperId)!
  const own = latestAttempt(practice, paperId, paperType)
  if (own?.handIn) throw new Refusal(500, '您已参加过本场考试')
  if (!isRunning(paper)) throw new Refusal(500, Date.now() < periodOf(paper)[0] ? '考试还未开始' : '考试已结束')
  return own?.opened ? own : undefined
}

export function timingOf(paper: Paper, practice?: Practice): TimingExam {
  const [start, end] = periodOf(paper)
  const own = practice && latestAttempt(practice, paper.id, paper.paperType)
  return {
    timingId: TIMINGS + paper.id,
    paperId: paper.id,
    name: paper.name,
    startTime: dateTimeText(new Date(start)),
    endTime: dateTimeText(new Date(end)),
    limitTime: paper.suggestTime,
    ...(own?.opened && { answerId: own.answerId, isEnd: own.handIn ? 1 : 0 }),
  }
}

/** The one that ends next first, then those to come, and at last what is over. */
export function timedPapersOf(subjectId: number): Paper[] {
  const turn = (paper: Paper): number => (isRunning(paper) ? 0 : periodOf(paper)[0] > Date.now() ? 1 : 2)
  return papersOf(subjectId)
    .filter(({ paperType }) => paperType === PAPER_TYPE.timed)
    .toSorted((one, other) => turn(one) - turn(other) || periodOf(one)[1] - periodOf(other)[1])
}

export const findTimedPaper = (timingId: number): Paper | undefined => {
  const paper = findPaper(timingId - TIMINGS)
  return paper?.paperType === PAPER_TYPE.timed ? paper : undefined
}

const names = [
  '陈晨',
  '小鱼干',
  '李明阳',
  '奋斗的小王',
  '刘思雨',
  '一次过',
  '赵一诺',
  '向阳花',
  '孙浩然',
  '周末不加班',
  '吴佳怡',
  '早起背书',
  '郑凯',
  '半夏',
  '王雅琴',
  '加油鸭',
  '冯志远',
  '清风',
  '许诺',
  '备考中勿扰',
  '何静',
  '拾光',
  '罗文博',
  '上岸',
]

interface Sat extends Omit<TimingPlace, 'ranking'> {
  /** Missing for who is only a name. */
  userId?: number
}

/** By score, then by time: all places, and that of one learner. Who has begun after the end has none. */
export function rankingOf(paper: Paper, learners: Member[], userId: number, [start, end] = periodOf(paper)): { rows: TimingPlace[]; own: TimingPlace | null } {
  const score = scoreOf(questionsIn(paper))
  const others =
    start > Date.now()
      ? []
      : names.map((nickName, place): Sat => ({
          nickName,
          avatar: `/static/images/avatars/${(place % 6) + 1}.svg`,
          answerScore: Math.round((score * spread(paper.id + place, 38, 97)) / 100),
          answerTime: spread(paper.id * 31 + place, paper.suggestTime * 24, paper.suggestTime * 60),
        }))
  const known = learners.flatMap((member): Sat[] => {
    const practice = practiceOf(member)
    const attempt = latestAttempt(practice, paper.id, paper.paperType)
    if (!attempt?.handIn || attempt.opened! >= end) return []
    return [
      {
        userId: member.userId,
        nickName: member.nickname,
        avatar: member.avatar,
        answerScore: wholeScore(practice, attempt),
        answerTime: attempt.handIn.answerTime,
      },
    ]
  })
  const sat = [...others, ...known].sort((one, other) => other.answerScore - one.answerScore || one.answerTime - other.answerTime)
  const rows = sat.map(({ nickName, avatar, answerScore: points, answerTime }) => ({
    // Who has done as well as somebody else shares their place.
    ranking: 1 + sat.findIndex((each) => each.answerScore === points && each.answerTime === answerTime),
    nickName,
    avatar,
    answerScore: points,
    answerTime,
  }))
  return { rows, own: rows[sat.findIndex((each) => each.userId === userId)] ?? null }
}
