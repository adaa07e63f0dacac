/*
 * Checks the question banks for content that could not be answered or that repeats. One helper
 * flattens stems into their parts, another turns each defect into a sentence, and the tests expect
 * the resulting lists to be empty, so a failure names the questions at fault. Banks are cached by
 * subject, so the tests share them and what one adds stays for the next.
 */
import { existsSync } from 'node:fs'
import { expect, it } from 'vitest'
import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { QUESTION_TYPE, RESULT } from '../../src/services/question/questions'
import { categories } from '../data/majors'
import { publicYears } from '../data/public-courses'
import { specialties } from '../data/self-study'
import { papersOfType, questionsIn } from './papers'
import { judgeAnswer } from './practice'
import { bankOf, manyOf, type Question } from './question-bank'

const simple = (questions: Question[]): Question[] => questions.flatMap((question) => question.parts ?? [question])
const textsOf = ({ title, options = [], analysis }: Question): string => [title, ...options, analysis].join(' ')

/** What a candidate would stumble over. */
function faultsOf(question: Question): string[] {
  const { type, title, options, right = [], analysis } = question
  // The right answers of a choice are letters that point into its options: "D" with three options
  // looks up index 3, finds nothing and counts as a fault.
  const isChoice = !([QUESTION_TYPE.blanks, QUESTION_TYPE.text] as number[]).includes(type)
  const faults = {
    'is not right when answered rightly': judgeAnswer(question, right) !== RESULT.right,
    'has no analysis': !analysis,
    'has options that look alike': new Set(options).size !== (options?.length ?? 0),
    'names an option that is missing': isChoice && right.some((key) => !options?.['ABCDEFGH'.indexOf(key)]),
    'has several right options, but takes one':
      ([QUESTION_TYPE.single, QUESTION_TYPE.judgement, QUESTION_TYPE.shared] as number[]).includes(type) && right.length !== 1,
    'has other blanks than answers': type === QUESTION_TYPE.blanks && title.split('____').length - 1 !== right.length,
    'shows a picture that is missing': [...textsOf(question).matchAll(/src="([^"]+)"/g)].some(
      ([, file]) => !existsSync(`demo${file}`),
    ),
  }
  return Object.entries(faults)
    .filter(([, isSo]) => isSo)
    .map(([fault]) => `${title} ${fault}`)
}

// All provinces have the same specialties.
const exams = [...categories.flatMap(({ majors }) => majors), ...new Map(specialties.map((major) => [major.majorName, major])).values()]
const subjects = [...exams.flatMap((major) => major.subjects.map(({ subjectId }) => subjectId)), publicYears[0]!.majorId * 10 + 1]

it.each(subjects)('the questions of subject %i can be answered', (subjectId) => {
  const { questions, byId } = bankOf(subjectId)
  // An unknown subject gets an empty bank, which would pass the next check unnoticed.
  expect(questions.length).toBeGreaterThan(3)
  expect(simple(questions).flatMap(faultsOf)).toEqual([])
  // Two questions with one id would overwrite each other and leave the map too small. Looking up a
  // calculation adds it to this map, so this has to run before the tests that draw them.
  expect(byId.size).toBe(simple(questions).length + questions.filter(({ parts }) => parts).length)
})

it.each(exams)('no two subjects of $majorName ask the same', (major) => {
  // Titles are made unique within a subject first, so only repeats between subjects remain.
  const titles = major.subjects.flatMap(({ subjectId }) => [...new Set(bankOf(subjectId).questions.map(({ title }) => title))])
  expect(titles.filter((title, place) => titles.indexOf(title) !== place)).toEqual([])
})

it.each([11011, 14011])('the calculations of subject %i never run out, and never repeat', (subjectId) => {
  const questions = simple(manyOf(subjectId, 2000))
  expect(questions.flatMap(faultsOf)).toEqual([])
  expect(new Set(questions.map(({ title }) => title)).size).toBe(questions.length)
})

it.each([11011, 11012, 14011])('in subject %i no day repeats the day before, and an assessment judges each chapter', (subjectId) => {
  const days = papersOfType(subjectId, PAPER_TYPE.daily).map(questionsIn)
  // For the first day the index is -1, which is the last day, so the round must also close without
  // a repeat.
  expect(days.flatMap((day, place) => day.filter((question) => days.at(place - 1)!.includes(question)))).toEqual([])
  // Pooled over all assessments: a chapter needs only one question in any of them.
  const judged = papersOfType(subjectId, PAPER_TYPE.assessment).flatMap(questionsIn)
  for (const { questions } of bankOf(subjectId).chapters) expect(questions.some((question) => judged.includes(question))).toBe(true)
})
