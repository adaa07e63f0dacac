/*
 * Builds the practice that a sample person starts with, by playing it through the same functions
 * that record real answers. `samplePractice` lets `begin` choose a basis, then adds barriers,
 * contests and exams to that same object. Most of it goes through `go`, which starts an attempt,
 * moves it into the past, answers its questions and may hand it in. Mistakes are made directly
 * with `answerAgain`. Times are counted back from now, and older things are generally played
 * first, so that later answers replace earlier ones.
 */
import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { RESULT } from '../../src/services/question/questions'
import { findCourse } from '../course/courses'
import { contests } from '../data/contests'
import { subjectIdAt } from '../data/majors'
import type { Person } from '../data/members'
import { mix } from '../data/papers'
import { teamContests } from '../data/team-contests'
import { addDays, daysFromNow } from '../dates'
import { answer, examTypeOf, handIn, learn, questionsOf, start } from './attempts'
import { addOwnPaper, papersOf, papersOfType, periodOf } from './papers'
import { emptyPractice, keepLatest, type Practice } from './practice'
import { bankOf, findQuestion, mixOf, type Question } from './question-bank'

/** What the listed people have practised before the school opened today. */

const { chapter, chapterPast, daily, mock, sequential, assembled, timed, contest, barrier } = PAPER_TYPE

const daysAgo = (days: number): number => addDays(new Date(), -days).getTime()

/**
 * Picks the first letter that isn't right: with A and C right it gives B. If all four are right it
 * gives A alone. Questions without options get a text.
 */
const wrongAnswer = ({ right = [], options }: Question): string[] => (options ? [['A', 'B', 'C', 'D'].find((key) => !right.includes(key)) ?? 'A'] : ['不确定'])

/** Right but for every third answer. */
const answerFor = (question: Question, turn: number): string[] => (turn % 3 === 2 ? wrongAnswer(question) : (question.right ?? []))

const solved = ({ right = [] }: Question): string[] => right

/** Answered in one of the learner's own lists. */
function answerAgain(practice: Practice, question: Question, isRight: boolean, time: number): void {
  const result = isRight ? RESULT.right : RESULT.wrong
  for (const part of question.parts ?? [question]) keepLatest(practice, part.id, { answer: isRight ? solved(part) : wrongAnswer(part), result, time, at: time })
  learn(practice, question, result, time)
}

interface Go {
  /**
   * Id of a paper, or of a point of the question bank for the chapter types.
   */
  of: number
  type: number
  /**
   * How long ago it began, unless `go` is given a beginning.
   */
  days: number
  /** How many questions; otherwise all. */
  answers?: number
  isExam?: true
  /**
   * Otherwise the attempt stays open, to be continued.
   */
  isHandedIn?: true
}

/**
 * Passing undefined for `begun` keeps the default from `days`, which callers use to set `solve`
 * alone.
 */
function go(practice: Practice, { of, type, days, answers = Infinity, isExam, isHandedIn }: Go, begun = daysAgo(days), solve = answerFor): void {
  const attempt = start(practice, {
    paperId: of,
    paperType: type,
    examType: examTypeOf(type, isExam ? 1 : 0),
    isOriginal: false,
    fromPackage: false,
  })
  // Set before the answers, whose times are counted from `begun`.
  Object.assign(attempt, { begun, opened: begun })
  // With the default of Infinity the slice keeps all questions.
  const questions = questionsOf(practice, attempt).slice(0, answers)
  for (const [turn, question] of questions.entries()) {
    for (const part of question.parts ?? [question]) {
      // Parts share the turn of their question, so with `answerFor` they are right or wrong
      // together.
      const given = solve(part, turn)
      // 40 seconds a question: turn 0 is answered after 40 s, turn 2 after 120 s.
      answer(practice, attempt, part, { answer: given, time: begun + (turn + 1) * 40_000, page: '', turn })
    }
  }
  // In seconds, while times are in milliseconds: 5 questions make 200 here and 200_000 in the call
  // of `handIn` below.
  attempt.answerTime = questions.length * 40
  if (!isHandedIn) return
  handIn(practice, attempt, begun + attempt.answerTime * 1000)
  // `handIn` has created this record; its time is set to match the 40 seconds a question.
  attempt.handIn!.answerTime = attempt.answerTime
}

/** Each weekday has its own questions. */
const goDaily = (subjectId: number, days: number): Go => ({
  of: papersOfType(subjectId, daily)[addDays(new Date(), -days).getDay()]!.id,
  type: daily,
  days,
  isHandedIn: true,
})

/** The point at the end of its branch with the most questions, and another one. */
function pointsOf(subjectId: number): [number, number] {
  const ends = [...bankOf(subjectId).points.values()].filter(({ children }) => !children.length)
  // The subject needs at least two such points, because both ids are read without a check.
  const [first, second] = ends.toSorted((one, other) => other.questions.length - one.questions.length)
  return [first!.id, second!.id]
}

function practised(subjectId: number): Practice {
  const practice = emptyPractice()
  const [point, otherPoint] = pointsOf(subjectId)
  // Places count from 0, so `paper(mock, 8)` is the ninth mock paper. The subject must have that
  // many.
  const paper = (type: number, place = 0): number => papersOfType(subjectId, type)[place]!.id
  // Added before the list below is played, where `go` starts it by its id.
  const own = addOwnPaper(practice.papers, {
    name: '周末自测',
    paperType: assembled,
    subjectId,
    questions: mixOf(subjectId, 3, mix),
  })

  // Handed in and left open ones are mixed. The daily papers go by weekday, so those of 15 and 1
  // days ago, 14 days apart, are the same paper.
  const goes: Go[] = [
    ...[15, 14, 3, 2, 1].map((days) => goDaily(subjectId, days)),
    { of: otherPoint, type: chapter, days: 12, isHandedIn: true },
    { of: paper(mock, 8), type: mock, days: 9, isExam: true, isHandedIn: true },
    { of: paper(timed, 3), type: timed, days: 1, isHandedIn: true },
    { of: paper(sequential), type: sequential, days: 6, answers: 12 },
    { of: otherPoint, type: chapterPast, days: 5, answers: 1 },
    { of: own.id, type: assembled, days: 3, answers: 6 },
    { of: paper(mock), type: mock, days: 2, answers: 8 },
    { of: point, type: chapter, days: 1, answers: 3 },
  ]
  // Oldest first, whatever the order above. Otherwise an older answer could replace a newer one as
  // the latest.
  for (const each of goes.toSorted((one, other) => other.days - one.days)) go(practice, each)

  const [cleared, ...open] = [...practice.mistakes.keys()]
  // The first two mistakes are answered right a day ago, so the attempts above must have left at
  // least two.
  for (const id of [cleared!, open[0]!]) answerAgain(practice, findQuestion(id)!, true, daysAgo(1))
  const filmed = bankOf(subjectId).questions.filter(({ video }) => video)
  // A question that is both filmed and among the first three is set twice under one id, which
  // leaves one star.
  for (const { id } of [...filmed, ...bankOf(subjectId).questions.slice(0, 3)]) practice.stars.set(id, daysAgo(4))
  return practice
}

const HOUR = 3_600_000
/**
 * How many questions beyond the wanted mistakes are answered wrong first and right in the end.
 */
const CLEARED = 5

/** All types in turn, beginning with what has a video. */
function varied(subjectId: number): Question[] {
  const { questions } = bankOf(subjectId)
  const filmed = questions.filter(({ video }) => video)
  // The place of a question among those of its own type.
  const turnOf = (question: Question): number => questions.filter(({ type }) => type === question.type).indexOf(question)
  // Sorted by that place, then by type: types 1, 1, 2, 3 come out as 1, 2, 3, 1. A short slice
  // thus holds many types.
  const others = questions.filter(({ video }) => !video).toSorted((one, other) => turnOf(one) - turnOf(other) || one.type - other.type)
  return [...filmed, ...others]
}

/**
 * Takes the number of mistakes to leave by subject id.
 */
function withMistakes(mistakes: Record<number, number>): Practice {
  const practice = emptyPractice()
  const newest = daysAgo(1)
  for (const [subjectId, count] of Object.entries(mistakes)) {
    const questions = varied(Number(subjectId)).slice(0, count + CLEARED)
    for (const [place, question] of questions.entries()) {
      // Five hours apart going back: place 4 lies 20 hours before the newest.
      const time = newest - place * 5 * HOUR
      // One to three wrong answers, a day apart and oldest first. Place 2 gets them 48, 24 and 0
      // hours before `time`.
      for (let again = place % 3; again >= 0; again--) answerAgain(practice, question, false, time - again * 24 * HOUR)
      // The last ones, up to `CLEARED` of them, are solved an hour after their last wrong answer.
      if (place >= count) answerAgain(practice, question, true, time + HOUR)
      if (place % 2 === 0) practice.stars.set(question.id, time)
    }
  }
  return practice
}

function practisedDaily(subjectId: number, days: number): Practice {
  const practice = emptyPractice()
  // Counts down to 1, so the days are played in order and end with yesterday; today's paper is
  // untouched.
  for (let ago = days; ago > 0; ago--) go(practice, goDaily(subjectId, ago))
  return practice
}

/** Barriers cleared on the last days, and tries in vain at the next one today. */
function climb(practice: Practice, subjectId: number, [cleared, tries]: [number, number]): void {
  // Barriers of the first contest's period alone, so that a place means the same step of one
  // climb.
  const papers = papersOf(subjectId).filter(({ paperType, period }) => paperType === barrier && period === contests[0]!.period)
  const at = (place: number, days: number): Go => ({ of: papers[place]!.id, type: barrier, days, isHandedIn: true })
  // With 3 cleared, the barriers at places 0, 1 and 2 fall 3, 2 and 1 days ago.
  for (let place = 0; place < cleared; place++) go(practice, at(place, cleared - place), undefined, solved)
  // Goes back an hour for each try, but not past the lower limit, so that shortly after midnight
  // the tries still count as today's.
  const first = Math.max(daysFromNow(0).getTime(), Date.now() - tries * HOUR)
  // The tries begin a millisecond apart, which keeps their beginnings distinct and in order.
  for (let turn = 0; turn < tries; turn++) go(practice, at(cleared, 0), first + turn, wrongAnswer)
}

/** In the first hours of each contest. */
function compete(practice: Practice, teams: NonNullable<Person['teams']>): void {
  for (const { contest: id, subject, state } of teams) {
    // Contest ids serve as places counted from 1: id 2 takes the paper and the contest at index 1.
    const about = { of: papersOfType(subject, contest)[id - 1]!.id, type: contest, days: 0, isHandedIn: true } as const
    const begun = periodOf(teamContests[id - 1]!)[0] + HOUR
    // Winners solve everything, and those who merely sat it miss every third question. Other
    // states leave no attempt.
    if (state === 'sat' || state === 'won') go(practice, about, begun, state === 'won' ? solved : undefined)
  }
}

/** An exam, passed or failed as clearly as can be. */
const sit = (practice: Practice, of: number, isPassed: boolean): void =>
  go(practice, { of, type: mock, days: 4, isExam: true, isHandedIn: true }, undefined, isPassed ? ({ right = [] }) => right : wrongAnswer)

/**
 * The first match decides: `mistakes` goes before `dailyDays`, and that before the full practice
 * of a plain membership. `dailyDays` without a membership has no effect.
 */
function begin({ membership, mistakes, dailyDays }: Partial<Person>): Practice {
  if (mistakes) return withMistakes(mistakes)
  if (membership && dailyDays) return practisedDaily(membership.subjects[0]!, dailyDays)
  return membership ? practised(membership.subjects[0]!) : emptyPractice()
}

/** Of the yearly training, whose courses have no subjects: the year's questions are theirs. */
function addTrainingExam(practice: Practice, { courseId, isPassed }: NonNullable<Person['trainingExams']>[number]): void {
  const { major, courseName } = findCourse(courseId)!
  // The first subject of the course's major lends its questions.
  const subjectId = subjectIdAt(major.majorId, 0)
  const { questions } = bankOf(subjectId)
  const { id } = addOwnPaper(practice.papers, { name: `${courseName}考试`, paperType: mock, subjectId, courseId, questions })
  // Compared with undefined because false means sat and failed. Without a result the exam is there
  // but not yet sat.
  if (isPassed !== undefined) sit(practice, id, isPassed)
}

/**
 * The steps change the one practice that `begin` returns, so it has to come first.
 */
export function samplePractice(person: Partial<Person>): Practice {
  const practice = begin(person)
  // Object keys are strings, so the subject ids are turned back into numbers here and for the
  // exams below.
  for (const [subjectId, course] of Object.entries(person.barriers ?? {})) climb(practice, Number(subjectId), course)
  compete(practice, person.teams ?? [])
  for (const [subjectId, isPassed] of Object.entries(person.exams ?? {})) {
    // The first mock paper of the subject serves as its exam, so there must be one.
    const { id } = papersOf(Number(subjectId)).find(({ paperType }) => paperType === mock)!
    sit(practice, id, isPassed)
  }
  for (const exam of person.trainingExams ?? []) addTrainingExam(practice, exam)
  return practice
}
