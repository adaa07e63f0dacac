import { PASS_SHARE } from '../../src/services/question/paper-rules'
import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import { dateTimeText } from '../dates'
import { majorOfSubject } from '../school/catalogue'
import { contentOf, howMany, inFigures, lastUsed, questionsOf, resultIn, telling } from './attempts'
import { scoreOf } from './papers'
import type { Attempt, Practice } from './practice'
import type { Question } from './question-bank'
import { cardGroups } from './question-records'

/** What has become of an attempt. */

const toPass = (score: number): number => Math.ceil(score * PASS_SHARE)

export const passScore = (questions: Question[]): number => toPass(scoreOf(questions))

const shares: Record<number, number> = { [RESULT.right]: 1, [RESULT.partly]: 0.5 }

/** A barrier is won by the accuracy that its learner sees: each right answer is a point, whatever the question. */
function pointsFor(practice: Practice, attempt: Attempt, resultFor: (question: Question) => number): number {
  const questions = questionsOf(practice, attempt)
  if (attempt.paperType === PAPER_TYPE.barrier) return howMany(questions.map(resultFor), RESULT.right)
  return questions.reduce((sum, question) => sum + question.score * (shares[resultFor(question)] ?? 0), 0)
}

const fullScore = (practice: Practice, attempt: Attempt): number => pointsFor(practice, attempt, () => RESULT.right)

/** As it was handed in, or as it stands. */
const resultFor =
  (attempt: Attempt) =>
  (question: Question): number =>
    attempt.handIn?.results.get(question.id) ?? resultIn(attempt, question)

/** What its learner may be told by now of how it went: nothing is kept back for good. */
function figuresOf(practice: Practice, attempt: Attempt) {
  const figureFor = inFigures(practice, attempt, resultFor(attempt))
  const results = questionsOf(practice, attempt).map(figureFor)
  return {
    figureFor,
    results,
    answerNum: results.length - howMany(results, RESULT.open),
    rightNum: howMany(results, RESULT.right),
    answerScore: pointsFor(practice, attempt, figureFor),
    paperScore: fullScore(practice, attempt),
    // An exam that isn't handed in tells no figures anyway.
    isHeldBack: (attempt.handIn || !attempt.examType) && results.includes(RESULT.answered) ? 1 : 0,
  }
}

/** In per cent; nothing while it is kept back. */
export function gradeOf(practice: Practice, attempt: Attempt): number | undefined {
  const { answerScore, paperScore, isHeldBack } = figuresOf(practice, attempt)
  return isHeldBack ? undefined : Math.round((answerScore / (paperScore || 1)) * 100)
}

export const wholeScore = (practice: Practice, attempt: Attempt): number =>
  pointsFor(practice, attempt, ({ id }) => attempt.handIn?.results.get(id) ?? RESULT.open)

export const hasPassed = (practice: Practice, attempt: Attempt): boolean => wholeScore(practice, attempt) >= toPass(fullScore(practice, attempt))

/** Which of these exams counts: once one is passed it stays so, whatever is tried or practised later. */
export function decisiveExam(practice: Practice, fits: (attempt: Attempt) => boolean): Attempt | undefined {
  const exams = practice.attempts.filter((attempt) => attempt.handIn && attempt.examType === 1 && fits(attempt))
  return exams.findLast((attempt) => hasPassed(practice, attempt)) ?? exams.at(-1)
}

function knowledgesOf(questions: Question[], resultFor: (question: Question) => number) {
  const names = [...new Set(questions.map(({ point }) => point.name))]
  return names.map((knowledgeName) => {
    const own = questions.filter(({ point }) => point.name === knowledgeName)
    return { knowledgeName, totalNum: own.length, rightNum: howMany(own.map(resultFor), RESULT.right) }
  })
}

/** Whoever isn't the owner gets figures and cells, and nothing that leads on. */
export function reportOf(practice: Practice, attempt: Attempt, isOwner: boolean) {
  const questions = questionsOf(practice, attempt)
  const { figureFor, results, ...figures } = figuresOf(practice, attempt)
  return {
    ...figures,
    answerId: attempt.answerId,
    paperId: isOwner ? attempt.paperId : undefined,
    paperName: contentOf(practice, attempt).name,
    paperType: attempt.paperType,
    examType: attempt.examType,
    createTime: dateTimeText(new Date(attempt.handIn!.at)),
    answerTime: attempt.handIn!.answerTime,
    passScore: toPass(figures.paperScore),
    totalNum: results.length,
    partNum: howMany(results, RESULT.partly),
    errorNum: howMany(results, RESULT.wrong),
    notNum: howMany(results, RESULT.open),
    items: cardGroups(questions, telling(practice, attempt, resultFor(attempt)), figureFor, !isOwner),
    knowledges: attempt.paperType === PAPER_TYPE.assessment ? knowledgesOf(questions, figureFor) : undefined,
  }
}

/** The same as a row of the practice records. */
export function recordOf(practice: Practice, attempt: Attempt) {
  const { paper, name, subjectId } = contentOf(practice, attempt)
  const { figureFor: _, results, ...figures } = figuresOf(practice, attempt)
  return {
    ...figures,
    answerId: attempt.answerId,
    paperId: attempt.paperId,
    paperName: name,
    paperType: attempt.paperType,
    examType: attempt.examType,
    subjectId,
    majorId: majorOfSubject(subjectId)?.majorId,
    isOriginal: attempt.isOriginal || paper?.paperType === PAPER_TYPE.past ? '1' : undefined,
    createTime: dateTimeText(new Date(lastUsed(attempt))),
    questionNum: results.length,
    isEnd: attempt.handIn ? 1 : 0,
  }
}
