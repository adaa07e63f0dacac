import { randomInt } from 'node:crypto'
import { GRACE } from '../../src/services/question/paper-rules'
import { isOfPoint, PAPER_TYPE } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import { same } from '../fields'
import { Refusal } from '../topic'
import type { Turn } from './given-answers'
import { findPaper, periodOf, questionsIn, type Paper } from './papers'
import { judgeAnswer, keepLatest, learnFrom, resultOf, type Attempt, type Given, type Practice } from './practice'
import { findPoint, findQuestion, inOrder, type Question } from './question-bank'

/** What the service decides about an attempt. */

export type Wanted = Pick<Attempt, 'paperId' | 'paperType' | 'examType' | 'isOriginal' | 'fromPackage'>

const { mock, past, prediction, chapterPast, timed, contest, barrier, sequential, assembled } = PAPER_TYPE

/** These go on, even after a hand-in, as long as a question is open. */
const isLasting = (paperType: number): boolean => isOfPoint(paperType) || paperType === sequential
/** The clock of these runs on the service, whatever the app does. */
export const isClocked = (paperType: number): boolean => [timed, contest, barrier].some((type) => type === paperType)

/** Of these nobody learns the questions before the exam, nor a solution during it. */
export const isExamOnly = ({ paperType, courseId }: Pick<Paper, 'paperType' | 'courseId'>): boolean => isClocked(paperType) || Boolean(courseId)

/** Some kinds are always an exam, and others never; the rest is as the learner chooses. */
export function examTypeOf(paperType: number, chosen: number): number {
  if (isClocked(paperType) || paperType === assembled) return 1
  return [mock, past, prediction].some((type) => type === paperType) && chosen === 1 ? 1 : 0
}

const MINUTE = 60_000

export const contentOf = ({ papers }: Practice, { paperId, paperType }: Wanted): { paper?: Paper; name: string; subjectId: number } => {
  const about = isOfPoint(paperType) ? findPoint(paperId)! : findPaper(paperId, papers)!
  return { paper: 'questionIds' in about ? about : undefined, name: about.name, subjectId: about.subjectId }
}

export function questionsOf(practice: Practice, attempt: Wanted): Question[] {
  const { paper } = contentOf(practice, attempt)
  if (paper) return questionsIn(paper)
  const onlyOriginal = attempt.isOriginal || attempt.paperType === chapterPast
  return inOrder(findPoint(attempt.paperId)!.questions.filter(({ isOriginal }) => isOriginal || !onlyOriginal))
}

/** When the service ends it; nothing for those that wait for the learner. */
export function endOf(practice: Practice, attempt: Attempt): number | undefined {
  const { paper } = contentOf(practice, attempt)
  if (!isClocked(attempt.paperType) || !attempt.opened || !paper) return undefined
  return Math.min(attempt.opened + paper.suggestTime * MINUTE, periodOf(paper)[1])
}

/**
 * A try at a contest whose questions were lost on their way, or came to nobody, goes on when its learner begins again, on the
 * same clock.
 */
export const isLost = (practice: Practice, attempt: Attempt): boolean =>
  (attempt.paperType === contest || attempt.paperType === barrier) &&
  !(attempt.handIn || attempt.isReceived || attempt.answers.size) &&
  Date.now() < (endOf(practice, attempt) ?? 0)

/** In minutes; 0 where there is no limit. One that ends with its exam may have less than its paper allows. */
export function timeLimit(practice: Practice, attempt: Attempt): number {
  const end = endOf(practice, attempt)
  if (end) return (end - attempt.opened!) / MINUTE
  return attempt.examType ? contentOf(practice, attempt).paper!.suggestTime : 0
}

/** In seconds. */
export function timeUsed(practice: Practice, attempt: Attempt): number {
  const isCounted = isClocked(attempt.paperType) && attempt.opened
  const seconds = isCounted ? Math.round((Date.now() - attempt.opened!) / 1000) : attempt.answerTime
  return Math.min(seconds, timeLimit(practice, attempt) * 60 || Infinity)
}

export const resultIn = ({ answers }: Attempt, question: Question): number => resultOf(question, (id) => answers.get(id)?.result)

export interface Tally {
  answered: number
  /** Of these, how many results may be told. */
  judged: number
  right: number
  wrong: number
}

/** Questions of an exam that the learner is sitting, and since when: nothing may tell them the solutions. */
export type Secrets = Map<Question, number>

export function secretsOf(practice: Practice): Secrets {
  const secrets: Secrets = new Map()
  for (const attempt of practice.attempts) {
    const { opened, handIn } = attempt
    const { paper } = contentOf(practice, attempt)
    if (!paper || !isExamOnly(paper) || !opened || handIn) continue
    for (const question of questionsOf(practice, attempt)) secrets.set(question, Math.min(opened, secrets.get(question) ?? Infinity))
  }
  return secrets
}

/** An exam takes nothing back: what its learner had been told by then stays in their figures. */
export const wasTold = (secrets: Secrets, question: Question, at: number): boolean => at < (secrets.get(question) ?? Infinity)

/** When the newest answer to a question, or to one of its parts, arrived. */
export const answeredAt = ({ id, parts = [] }: Question, given: (id: number) => Given | undefined): number =>
  Math.max(...[id, ...parts.map((part) => part.id)].map((one) => given(one)?.at ?? 0))

/** Whether the solution of a question, and how it was answered, may be told by now. */
export function tellable(practice: Practice, attempt: Attempt): (question: Question) => boolean {
  const secrets = secretsOf(practice)
  const isBeingSat = attempt.examType === 1 && !attempt.handIn
  return (question) => !isBeingSat && !secrets.has(question)
}

/** Results as they may be told: of a secret one only that there is an answer. */
export function telling(
  practice: Practice,
  attempt: Attempt,
  resultFor = (question: Question): number => resultIn(attempt, question),
): (question: Question) => number {
  const isTellable = tellable(practice, attempt)
  return (question) => {
    const result = resultFor(question)
    return result === RESULT.open || isTellable(question) ? result : RESULT.answered
  }
}

/** Results as figures are made of them, which tell no single one. What came since a running exam asks for it waits for its end. */
export function inFigures(
  practice: Practice,
  attempt: Attempt,
  resultFor = (question: Question): number => resultIn(attempt, question),
): (question: Question) => number {
  const { paperType, examType, handIn: end, answers } = attempt
  const secrets = secretsOf(practice)
  const isTold = (question: Question): boolean => {
    // All places and prizes go by these anyway, and nobody repeats one question by question.
    if (isClocked(paperType)) return Boolean(end)
    if (examType === 1) return Boolean(end) && wasTold(secrets, question, end!.at)
    return wasTold(
      secrets,
      question,
      answeredAt(question, (id) => answers.get(id)),
    )
  }
  return (question) => {
    const result = resultFor(question)
    return result === RESULT.open || isTold(question) ? result : RESULT.answered
  }
}

export const howMany = (results: number[], wanted: number): number => results.filter((result) => result === wanted).length

export function tallyOf(practice: Practice, attempt: Attempt): Tally {
  const results = questionsOf(practice, attempt).map(inFigures(practice, attempt))
  const answered = results.length - howMany(results, RESULT.open)
  return {
    answered,
    judged: answered - howMany(results, RESULT.answered),
    right: howMany(results, RESULT.right),
    wrong: howMany(results, RESULT.wrong),
  }
}

export const isClosed = ({ paperType, handIn }: Attempt): boolean =>
  Boolean(handIn) && !(isLasting(paperType) && [...handIn!.results.values()].includes(RESULT.open))

/** Who has answered nothing yet has begun nothing, unless the clock runs. What an attempt has begun with is older than itself. */
export const isBegun = ({ paperType, begun, opened, answers }: Attempt): boolean =>
  isClocked(paperType) ? Boolean(opened) : [...answers.values()].some(({ result, at }) => result !== RESULT.open && at >= begun)

const newId = (): number => Number(`${randomInt(1, 10)}${String(randomInt(10 ** 14)).padStart(14, '0')}`)

/** A start whose answer got lost comes again: until a question has been given out, it is still the same attempt. */
export function start({ attempts }: Practice, wanted: Wanted): Attempt {
  const latest = attempts.findLast(({ paperId, paperType }) => paperId === wanted.paperId && paperType === wanted.paperType)
  if (latest && !latest.opened) return Object.assign(latest, wanted, { begun: Date.now() })
  const attempt: Attempt = { ...wanted, answerId: newId(), begun: Date.now(), answerTime: 0, answers: new Map(), turns: new Map() }
  attempts.push(attempt)
  return attempt
}

/** The error book takes in what it may show by now. */
function catchUp(practice: Practice): void {
  if (!practice.unlearnt.length) return
  const secrets = secretsOf(practice)
  const isSecret = ({ questionId }: { questionId: number }): boolean => secrets.has(findQuestion(questionId)!)
  const due = practice.unlearnt.filter((outcome) => !isSecret(outcome))
  practice.unlearnt = practice.unlearnt.filter(isSecret)
  for (const outcome of due) learnFrom(practice, outcome)
}

export function learn(practice: Practice, { id: questionId }: Question, result: number, time: number): void {
  practice.unlearnt.push({ questionId, result, time })
  catchUp(practice)
}

/** Of an answer in practice the error book learns at once, of a stem when all its questions are answered. */
function learnIn(practice: Practice, attempt: Attempt, question: Question, time: number): void {
  const whole = question.stem ?? question
  const result = resultIn(attempt, whole)
  if (result !== RESULT.open) learn(practice, whole, result, time)
}

/**
 * Phones' clocks differ, so between two pages the later arrival is the newer answer. What a page has given before its last
 * one is old, however late it arrives, and so is what comes again.
 */
function isNews({ turns }: Attempt, { id }: Question, { page, turn }: Turn): boolean {
  const key = `${id} ${page}`
  if (turn <= (turns.get(key) ?? -1)) return false
  turns.set(key, turn)
  return true
}

/** In practice the first answer holds, since its solution is on the screen; in an exam the newest. */
export function answer(practice: Practice, attempt: Attempt, question: Question, given: Omit<Given, 'result' | 'at'> & Turn & { result?: number }): void {
  const { answers, examType } = attempt
  if (examType ? !isNews(attempt, question, given) : answers.has(question.id)) return
  const result = judgeAnswer(question, given.answer, examType ? undefined : given.result)
  if (!examType && result === RESULT.open) return
  const kept = { answer: given.answer, time: given.time, result, at: Date.now(), isOwnVerdict: !examType && Boolean(given.result) }
  answers.set(question.id, kept)
  if (examType) return
  keepLatest(practice, question.id, kept)
  learnIn(practice, attempt, question, given.time)
}

/** Of a stem with some answers the others are wrong from now on. */
function fillGap(attempt: Attempt, { parts = [] }: Question, at: number): boolean {
  const open = parts.filter(({ id }) => (attempt.answers.get(id)?.result ?? RESULT.open) === RESULT.open)
  if (!open.length || open.length === parts.length) return false
  for (const { id } of open) attempt.answers.set(id, { answer: [], result: RESULT.wrong, time: at, at })
  return true
}

export function handIn(practice: Practice, attempt: Attempt, at = Date.now()): void {
  if (isClosed(attempt)) return
  const questions = questionsOf(practice, attempt)
  for (const question of questions) {
    const isFilled = fillGap(attempt, question, at)
    if (!attempt.examType && !isFilled) continue
    for (const { id } of question.parts ?? [question]) {
      const given = attempt.answers.get(id)
      // Only now its learner is told.
      if (given?.result) keepLatest(practice, id, { ...given, time: at, at })
    }
    learnIn(practice, attempt, question, at)
  }
  const results = new Map(questions.map((question) => [question.id, resultIn(attempt, question)]))
  const news = [...results].some(([id, result]) => attempt.handIn?.results.get(id) !== result)
  if (news || !attempt.handIn) attempt.handIn = { at, answerTime: timeUsed(practice, attempt), results }
  catchUp(practice)
}

/** Ends what has run out of time; to be called before anything is read. */
export function settle(practice: Practice): Practice {
  for (const attempt of practice.attempts) {
    if (attempt.handIn) continue
    const end = endOf(practice, attempt)
    if (end && Date.now() > end + GRACE) handIn(practice, attempt, end)
  }
  catchUp(practice)
  return practice
}

/** When it was last worked at. */
export const lastUsed = ({ handIn: end, answers, begun }: Attempt): number => end?.at ?? Math.max(begun, ...[...answers.values()].map(({ time }) => time))

export function neededAttempt({ attempts }: Practice, id: unknown): Attempt {
  const attempt = attempts.find(({ answerId }) => same(answerId, id))
  if (!attempt) throw new Refusal(404, '答题记录不存在')
  return attempt
}

/** Of an exam that waits for the learner, the app alone knows how long they were at it. */
export function keepAnswerTime(attempt: Attempt, seconds: number): void {
  if (attempt.opened && !isClosed(attempt)) attempt.answerTime = Math.max(attempt.answerTime, Math.floor(seconds))
}

export const latestAttempt = ({ attempts }: Practice, id: number, type: number): Attempt | undefined =>
  attempts.findLast(({ paperId, paperType }) => paperId === id && paperType === type)
