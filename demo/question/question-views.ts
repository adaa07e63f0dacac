import { benefitFor, PAPER_TYPE } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import type { Member } from '../account/members'
import { majorOfSubject } from '../school/catalogue'
import { contentOf, isExamOnly, latestAttempt, questionsOf, resultIn, secretsOf, tellable } from './attempts'
import { refusalAt } from './barriers'
import { hasBenefit, ownsPackageOf } from './memberships'
import { canUse, isRunning, questionsIn, type Paper } from './papers'
import { resultOf, type Attempt, type Given, type Practice } from './practice'
import type { Question } from './question-bank'
import { cardGroups, questionRecord } from './question-records'

/** Questions that a member looks at, and what they may be told of each. */
export interface View {
  attempt?: Attempt
  questions: Question[]
  given: (id: number) => Given | undefined
  /** Its solution and results may be told. */
  isSolved: (question: Question) => boolean
  /** Not answered yet, a question is for those who may have it. */
  isOpenTo: (question: Question, place: number) => boolean
}

const FREE_SHARE = 0.3

function mayHave(member: Member, paperType: number, subjectId: number, paper?: Paper): boolean {
  const benefit = benefitFor(paperType)
  return (!benefit || hasBenefit(member, subjectId, benefit)) && (!paper || canUse(member, paper))
}

export function viewAttempt(member: Member, practice: Practice, attempt: Attempt): View {
  const questions = questionsOf(practice, attempt)
  const { paper, subjectId } = contentOf(practice, attempt)
  const isTooLate = paper && !attempt.opened && (!isRunning(paper) || refusalAt(member, practice, paper))
  const isOpen = !isTooLate && (attempt.fromPackage || mayHave(member, attempt.paperType, subjectId, paper))
  const free = attempt.paperType === PAPER_TYPE.chapter ? Math.ceil(questions.length * FREE_SHARE) : 0
  return {
    attempt,
    questions,
    given: (id) => attempt.answers.get(id),
    isSolved: tellable(practice, attempt),
    isOpenTo: (question, place) => isOpen || place < free || resultIn(attempt, question) !== RESULT.open,
  }
}

/** A paper by itself, with the answers of the latest attempt at it. */
export function viewPaper(member: Member, practice: Practice, paper: Paper): View {
  const attempt = latestAttempt(practice, paper.id, paper.paperType)
  if (attempt) return viewAttempt(member, practice, attempt)
  const { paperType, subjectId } = paper
  const secrets = secretsOf(practice)
  const isOpen = !isExamOnly(paper) && (mayHave(member, paperType, subjectId, paper) || ownsPackageOf(member, majorOfSubject(subjectId)?.majorId))
  return {
    questions: questionsIn(paper),
    given: () => undefined,
    isSolved: (question) => !secrets.has(question),
    isOpenTo: () => isOpen,
  }
}

/** Questions of the learner's own lists, either blank or with their newest answers. */
export function viewList(practice: Practice, questions: Question[], isReview: boolean): View {
  const secrets = secretsOf(practice)
  return {
    questions,
    given: (id) => (isReview ? practice.latest.get(id) : undefined),
    isSolved: (question) => !secrets.has(question),
    isOpenTo: () => true,
  }
}

/** The one way by which a question leaves the school: the clock of its attempt runs from here on. */
function recordAt({ attempt, questions, given, isSolved, isOpenTo }: View, { stars, seen }: Practice, place: number) {
  const question = questions[place]!
  if (!isOpenTo(question, place)) return []
  if (attempt) attempt.opened ??= Date.now()
  seen.add(question.id)
  return [questionRecord(question, { number: place + 1, given, isSolved: isSolved(question), isStar: Boolean(stars.get(question.id)) })]
}

/** Those of them that the member may have. */
export function recordsIn(view: View, practice: Practice, ids: number[]) {
  const places = new Map(view.questions.map(({ id }, place) => [id, place]))
  return ids.flatMap((id) => (places.has(id) ? recordAt(view, practice, places.get(id)!) : []))
}

/** How many questions come with the card. */
const FIRST = 10

/** All questions as cells, and the first ones from `opening` on. */
export function cardOf(view: View, practice: Practice, opening?: number) {
  const { questions, given, isSolved } = view
  const start = Math.max(
    0,
    questions.findIndex(({ id }) => id === opening),
  )
  const resultFor = (question: Question): number => {
    const result = resultOf(question, (id) => given(id)?.result)
    return result === RESULT.open || isSolved(question) ? result : RESULT.answered
  }
  return {
    questionId: questions[start]?.id,
    questions: questions.slice(start, start + FIRST).flatMap((_, next) => recordAt(view, practice, start + next)),
    items: cardGroups(questions, resultFor),
  }
}
