import { QUESTION_TYPE, RESULT, type QuestionInfo } from './questions'

/** The rules by which an answer is right: a page shows its result by them before the service has heard of it. */

/** Several words for the same thing: any of them will do. */
export type Wording = string | string[]

/** What has to be known of a question. The words that a text must hold are known to the service alone. */
export interface JudgedQuestion extends Pick<QuestionInfo, 'questionType'>, Partial<Pick<QuestionInfo, 'rightAnswer' | 'synonyms'>> {
  keyWords?: Wording[]
  /** How many of them it asks for, where not for all. */
  enough?: number
}

/** Without case, blanks, punctuation and width of characters; a number keeps its sign and its decimal point. */
const bareText = (text: string): string =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[−–]/g, '-')
    .replace(/([a-z\d])-|([a-z])\.|(-(?=\s*\.?\d)|\.(?=\d))|[\p{P}\s]/gu, '$1$2$3')

const hasText = (text = ''): boolean => text.trim() !== ''

const NUMBER = /^[-+]?(\d+(\.\d+)?|\.\d+)$/

/** Of two numbers the values count: who keeps books writes 2,800.00 for 2800. */
function isSame(one: string, other: string): boolean {
  const [text, otherText] = [bareText(one), bareText(other)]
  return text === otherText || (NUMBER.test(text) && NUMBER.test(otherText) && Number(text) === Number(otherText))
}

/** Of a text that the learner has compared with the model answer, only `result` tells. */
export const isAnswered = (answer: string[] | undefined, result?: number): boolean => Boolean(result) || (answer ?? []).some(hasText)

const sumUp = (right: number, of: number): number => (right === of ? RESULT.right : right ? RESULT.partly : RESULT.wrong)

function judgeChoice(right: string[], chosen: Set<string>): number {
  const hits = right.filter((key) => chosen.has(key)).length
  return hits < chosen.size ? RESULT.wrong : sumUp(hits, right.length)
}

/** Whether this text is right in this blank. */
export const isRightIn = ({ rightAnswer = [], synonyms = [] }: Omit<JudgedQuestion, 'questionType'>, blank: number, text = ''): boolean =>
  hasText(text) && [rightAnswer[blank] ?? '', ...(synonyms[blank] ?? [])].some((right) => isSame(right, text))

/** Those of the key words that a text doesn't hold. */
export function missingIn(keyWords: Wording[], answer: string[]): Wording[] {
  const given = bareText(answer.join(' '))
  return keyWords.filter((wording) => ![wording].flat().some((word) => given.includes(bareText(word))))
}

/**
 * One of `RESULT`. Without a `rightAnswer` it is `answered`: an exam tells its solutions only after the hand-in.
 * `result` is what the learner says of their own text in practice.
 */
export function judge(question: JudgedQuestion, answer: string[] | undefined, result?: number): number {
  const { questionType, rightAnswer } = question
  if (questionType === QUESTION_TYPE.text && result) return result
  if (!answer || !isAnswered(answer)) return RESULT.open
  if (!rightAnswer?.length) return RESULT.answered
  if (questionType === QUESTION_TYPE.text) {
    const { keyWords = rightAnswer, enough = keyWords.length } = question
    return sumUp(Math.min(keyWords.length - missingIn(keyWords, answer).length, enough), enough)
  }
  if (questionType === QUESTION_TYPE.blanks)
    return sumUp(rightAnswer.filter((_, blank) => isRightIn(question, blank, answer[blank])).length, rightAnswer.length)
  return judgeChoice(rightAnswer, new Set(answer))
}

/** Of a stem with several questions, by their results: it is answered when they all are. */
export function judgeGroup(results: number[]): number {
  if (!results.length || results.includes(RESULT.open)) return RESULT.open
  if (results.includes(RESULT.answered)) return RESULT.answered
  const right = results.filter((result) => result === RESULT.right).length
  return results.includes(RESULT.partly) && !right ? RESULT.partly : sumUp(right, results.length)
}
