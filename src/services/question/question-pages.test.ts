/*
 * Follows the results on the card while answers are held one after another: a bare "answered"
 * keeps an earlier verdict only as long as the answer stays the same. The steps depend on their
 * order, since each `hold` is compared with what the one before has left.
 */
import { expect, test, vi } from 'vitest'
import { openPage } from '@/testing'
import { useQuestionPages } from './question-pages'
import { QUESTION_TYPE, RESULT, type QuestionInfo } from './questions'

const { answered, partly, right, wrong } = RESULT

const question = (id: number, questionType: number, rightAnswer: string[]): QuestionInfo => ({
  id, questionType, rightAnswer, number: id, subjectId: 11, titleContent: '', score: 2, options: [], questions: [], answer: [],
})

test('what the service keeps back for an exam takes no verdict away that is on the screen', () => {
  const { result: pages } = openPage(() => useQuestionPages(() => ({}), vi.fn()))
  // The third has no right answer yet, so its result can't get beyond answered.
  const questions = [question(1, QUESTION_TYPE.single, ['A']), question(2, QUESTION_TYPE.text, ['先停工']), question(3, QUESTION_TYPE.single, [])]
  const items = [{ name: '', notNum: 0, wrongNum: 0, partNum: 0, replyNum: 0, questionItems: questions.map(({ id }) => ({ questionId: id, result: 0 })) }]
  pages.begin({ paperName: '', isClosed: 0, examTime: 0, answerTime: 0, questions, items })
  const results = () => pages.cells.value.map(({ result }) => result)

  pages.hold({ questionId: 1, answer: ['A'] })
  pages.hold({ questionId: 2, answer: ['停工'], result: partly })
  pages.hold({ questionId: 3, answer: ['B'] })
  expect(results()).toEqual([right, partly, answered])
  // Places count from 0 and ids from 1, hence the `+ 1`.
  for (const [place, answer] of ['A', '停工', 'B'].entries()) pages.hold({ questionId: place + 1, answer: [answer], result: answered })
  expect(results()).toEqual([right, partly, answered])

  // Another phone was faster: its answer holds.
  pages.hold({ questionId: 1, answer: ['B'], result: answered })
  // The new text loses its "partly", as the page can't judge texts itself; the single choice is
  // judged afresh, B against A.
  pages.hold({ questionId: 2, answer: ['撤离'], result: answered })
  expect(results()).toEqual([wrong, answered, answered])
})
