/*
 * Runs tables of answers through the judging rules and compares the codes that come back. Single
 * questions are judged first, by type and then by synonyms, key words and the learner's own
 * verdict; the last table sums such codes up for a group. The cases share nothing but the
 * constants, so their order is free.
 */
import { expect, test } from 'vitest'
import { judge, judgeGroup } from './judge'
import { QUESTION_TYPE, RESULT } from './questions'

const { single, multiple, judgement, blanks, text, shared, indefinite } = QUESTION_TYPE
const { open, right, partly, wrong, answered } = RESULT

// In the row that ends with A1.0, two of three blanks hold: 110.250 and 5.0% match by value once
// the percent sign is dropped, but a1.0 is no number and differs from a1 as text.
test.each<[number, string[], string[] | undefined, number]>([
  [single, ['B'], ['B'], right],
  [single, ['B'], ['A'], wrong],
  [judgement, ['A'], [], open],
  [multiple, ['A', 'C', 'D'], ['D', 'A', 'C'], right],
  [multiple, ['A', 'C', 'D'], ['C'], partly],
  [multiple, ['A', 'C', 'D'], ['A', 'C', 'D', 'E'], wrong],
  [multiple, ['A', 'C', 'D'], undefined, open],
  [shared, ['C'], ['C'], right],
  [indefinite, ['A', 'B'], ['B', 'C'], wrong],
  [blanks, ['收付实现制', '15'], ['  收付 实现制。', '１５'], right],
  [blanks, ['1,200', '-3.5'], ['1200', '−3.5'], right],
  [blanks, ['-3.5', '12'], ['3.5', '1.2'], wrong],
  [blanks, ['600', '0.5', '2800', '-3.5'], ['600.00', '.5', '2,800.00', '－3.50'], right],
  [blanks, ['110.25', '5%', 'A1'], ['110.250', '5.0%', 'A1.0'], partly],
  [blanks, ['600', '0.5'], ['6000', '5'], wrong],
  [blanks, ['资产', '负债'], ['', '负债'], partly],
  [blanks, ['资产', '负债'], ['', ' '], open],
  [blanks, ['PDCA'], ['pdca'], right],
  [text, ['谨慎性，可比性'], ['谨慎性、可比性'], right],
])('a question of type %i with the answer %j, answered %j: %i', (questionType, rightAnswer, answer, result) => {
  expect(judge({ questionType, rightAnswer }, answer)).toBe(result)
  // Blank strings have a length and still count as open, so the length alone wouldn't keep that
  // row out.
  if (answer?.length && result !== open) expect(judge({ questionType }, answer)).toBe(answered)
})

test('a blank takes each word for the same thing', () => {
  // Synonyms belong to their own blank: FIRR counts in the first and not in the second, which
  // makes the second answer one of two.
  const question = { questionType: blanks, rightAnswer: ['财务内部收益率', '3'], synonyms: [['FIRR'], ['三']] }
  const answers = [['firr', '三'], ['财务内部收益率', 'FIRR'], ['三', 'FIRR']]
  expect(answers.map((answer) => judge(question, answer))).toEqual([right, partly, wrong])
})

test('a text that is asked for some points takes any of them, in any of their words', () => {
  // The second answer holds three wordings, capped at the two asked for; the third holds two words
  // of a single wording, so one of two.
  const question = { questionType: text, rightAnswer: ['…'], keyWords: ['情境', ['表扬', '奖励'], '反馈', '归因'], enough: 2 }
  const answers = ['多给奖励，及时反馈', '创设情境，适当表扬，及时反馈', '多表扬、多奖励', '布置作业']
  expect(answers.map((answer) => judge(question, [answer]))).toEqual([right, right, partly, wrong])
})

test('a text holds the key words of the model answer; in practice the learner has the say', () => {
  const question = { questionType: text, rightAnswer: ['先停工，再撤离人员。'], keyWords: ['停工', '撤离'] }
  expect(['应当停工，并撤离工人', '应当停工', '继续施工', ''].map((answer) => judge(question, [answer]))).toEqual([
    right,
    partly,
    wrong,
    open,
  ])
  // The learner's verdict is looked at before anything else, even before an empty text counts as
  // open.
  expect(judge(question, [''], right)).toBe(right)
  expect(judge(question, ['停工，撤离'], wrong)).toBe(wrong)
})

// Partly and wrong stay partly although no result is right: sumUp alone would see 0 of 2 and say
// wrong.
test.each<[number[], number]>([
  [[right, right], right],
  [[right, wrong], partly],
  [[partly, wrong], partly],
  [[wrong, wrong], wrong],
  [[right, open], open],
  [[answered, answered], answered],
])('questions with the results %j make a group %i', (results, result) => {
  expect(judgeGroup(results)).toBe(result)
})
