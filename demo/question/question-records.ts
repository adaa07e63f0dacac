import { judgeGroup, missingIn, type Wording } from '../../src/services/question/judge'
import { QUESTION_TYPE, QUESTION_TYPE_NAMES, RESULT, type CardGroup, type QuestionInfo } from '../../src/services/question/questions'
import { spread } from '../spread'
import type { Given } from './practice'
import { difficultyOf, rightRateOf, type Question } from './question-bank'

/** Questions and answer cards as the service answers them. */

interface Shown {
  /** Its place in the paper. */
  number: number
  given: (id: number) => Given | undefined
  /** With its solution, and what became of it elsewhere. */
  isSolved: boolean
  isStar: boolean
}

const keys = 'ABCDEFGH'

/** What a question doesn't have isn't sent. */
type SentQuestion = Partial<Omit<QuestionInfo, 'questions'>> & { questions?: SentQuestion[] }

/** An amount such as "4 800" stays on its line. */
const inOneLine = (html: string): string => html.replace(/(?<=\d) (?=\d{3})/g, '\u00a0')

/** Each by its first wording. */
const namesOf = (keyWords: Wording[]): string => keyWords.map((wording) => `“${[wording].flat()[0]}”`).join('')

/** How a text was marked in an exam, and what it lacked: who has said it in other words can judge for themselves. */
function markingOf({ type, keyWords = [], enough }: Question, given?: Given): string {
  if (type !== QUESTION_TYPE.text || !given?.result || given.isOwnVerdict) return ''
  const rule = enough ? `答出${namesOf(keyWords)}中的任意${enough}个` : `答出${namesOf(keyWords)}`
  const outcome =
    given.result === RESULT.right ? '您的答案都答到了。' : `您的答案缺少${namesOf(missingIn(keyWords, given.answer))}。如果用了别的说法，请对照参考答案。`
  return `<p>判分说明：本题由系统按关键词判分，${rule}为答对。</p><p>${outcome}</p>`
}

const solutionOf = (question: Question, given?: Given) => ({
  rightAnswer: question.right,
  synonyms: question.synonyms,
  analysis: inOneLine(question.analysis) + markingOf(question, given),
  peopleNum: spread(question.id, 800, 24_000),
  rightRate: rightRateOf(question),
})

export function questionRecord(question: Question, shown: Shown): SentQuestion {
  const { id, type, subjectId, title, options, right, parts, score, point, video } = question
  const given = shown.given(id)
  const questions = parts?.map((part, place) => questionRecord(part, { ...shown, number: place + 1 }))
  const result = questions ? judgeGroup(questions.map((part) => part.result ?? RESULT.open)) : given && (shown.isSolved ? given.result : RESULT.answered)
  const difficult = difficultyOf(question)
  return {
    id,
    subjectId,
    score,
    difficult,
    questions,
    questionType: type,
    number: shown.number,
    titleContent: inOneLine(title),
    options: options?.map((content, place) => ({ key: keys[place]!, content: inOneLine(content) })),
    blankNum: type === QUESTION_TYPE.blanks ? right?.length : undefined,
    answer: given?.answer,
    result: result || undefined,
    isStar: shown.isStar ? 1 : 0,
    importance: spread(id + 1, 2, 5),
    grade: difficult,
    knowledgeName: point.name,
    // Further on in the book, the later it stands in the tree.
    bookPage: `第${(point.id % 100) * 14 + spread(id, 0, 9)}页`,
    materialId: video && id,
    ...(shown.isSolved && solutionOf(question, given)),
  }
}

/** Questions in the order of their types, each with its result, and how many there are of each in `figureFor`; a stranger is told no ids. */
export function cardGroups(questions: Question[], resultFor: (question: Question) => number, figureFor = resultFor, isStranger = false): CardGroup[] {
  const groups = new Map<number, CardGroup>()
  for (const question of questions) {
    const group = groups.get(question.type) ?? {
      name: QUESTION_TYPE_NAMES[question.type]!,
      notNum: 0,
      wrongNum: 0,
      partNum: 0,
      replyNum: 0,
      questionItems: [],
    }
    groups.set(question.type, group)
    group.questionItems.push({ questionId: isStranger ? undefined : question.id, result: resultFor(question) })
    const result = figureFor(question)
    if (result === RESULT.open) group.notNum++
    else if (result === RESULT.wrong) group.wrongNum++
    else if (result === RESULT.partly) group.partNum++
    else if (result === RESULT.right) group.replyNum++
  }
  return [...groups.values()]
}
