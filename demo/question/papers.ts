import { mustSign } from '../account/due-signatures'
import type { Member } from '../account/members'
import { coursesOf } from '../course/courses'
import { owns, rightsTo } from '../course/lessons'
import type { Course } from '../data/courses'
import { mix, paperPlans, type PaperPlan } from '../data/papers'
import { daysFromNow, nextYearly } from '../dates'
import { number } from '../fields'
import { findMajor, majorOfSubject } from '../school/catalogue'
import { spread } from '../spread'
import { Refusal } from '../topic'
import { membershipFor, ownsPackageOf } from './memberships'
import { bankOf, findQuestion, findSubject, inOrder, manyOf, mixOf, rightRateOf, type Question } from './question-bank'

export interface Paper {
  id: number
  name: string
  paperType: number
  /** Empty where it belongs to none. */
  year: string
  subjectId: number
  questionIds: number[]
  /** Minutes. */
  suggestTime: number
  opens?: PaperPlan['opens']
  period?: PaperPlan['period']
  /** The course at whose end it is sat. */
  courseId?: number
}

const PAPERS = 100
/** From here on, papers were made for one learner. */
const OWN_PAPERS = 9_000_000_001

const sorted = (questions: Question[]): number[] => inOrder(questions).map(({ id }) => id)

/** Single and multiple choice in all its kinds. */
const TAPPED = [1, 2, 3, 7, 8]
const FEW = 5
const WEEK = 7
/** Of seven places on a ring, so many on from one day to the next: neighbours lie apart, also from one week to another. */
const ON = 3

/** Some that are answered by taps alone, for each day of a week. */
function fewOf(subjectId: number, day: number): Question[] {
  const tapped = bankOf(subjectId).questions.filter(({ type }) => TAPPED.includes(type))
  const first = Math.floor((((day * ON) % WEEK) * tapped.length) / WEEK)
  return Array.from({ length: Math.min(FEW, tapped.length) }, (_, place) => tapped[(first + place) % tapped.length]!)
}

function questionsFor(subjectId: number, { size: usual, sizes, shares, hardest }: PaperPlan, place: number): Question[] {
  const size = sizes?.[subjectId] ?? usual
  const { questions } = bankOf(subjectId)
  if (size === 'all') return questions
  if (size === 'few') return fewOf(subjectId, place)
  if (hardest && Number(size) < questions.length) return questions.toSorted((one, other) => rightRateOf(one) - rightRateOf(other)).slice(0, Number(size))
  return typeof size === 'number' ? manyOf(subjectId, size) : mixOf(subjectId, place, shares ?? mix)
}

function paperOf(plan: PaperPlan, place: number, subjectId: number): Paper {
  const { type, name, ago = 0, opens, minutes, period } = plan
  const year = String(nextYearly(majorOfSubject(subjectId)!.examDay).getFullYear() - ago)
  const questions = questionsFor(subjectId, plan, place)
  return {
    id: subjectId * PAPERS + place + 1,
    name: name.replace('{year}', year).replace('{subject}', findSubject(subjectId)!.subjectName),
    paperType: type,
    year,
    subjectId,
    opens,
    period,
    questionIds: sorted(questions),
    suggestTime: minutes ?? Math.max(10, Math.ceil(questions.length * 1.5)),
  }
}

const isPlanned = ({ large, only, except }: PaperPlan, subjectId: number): boolean =>
  (!only || only === subjectId) && except !== subjectId && (!large || bankOf(subjectId).drills.length > 0)

const made = new Map<number, Paper[]>()

/** The school's papers of a subject; there are none where the bank is empty, nor of a year's training, whose questions belong to its exams. */
export function papersOf(subjectId: number): Paper[] {
  if (!findSubject(subjectId) || !bankOf(subjectId).questions.length) return []
  const papers = made.get(subjectId) ?? paperPlans.flatMap((plan, place) => (isPlanned(plan, subjectId) ? [paperOf(plan, place, subjectId)] : []))
  made.set(subjectId, papers)
  return papers
}

/** Those of one kind, such as one for each contest, in their order. */
export const papersOfType = (subjectId: number, type: number): Paper[] => papersOf(subjectId).filter(({ paperType }) => paperType === type)

/** One of the school's, or of those that were made for a learner alone. */
export const findPaper = (id: number, own: Paper[] = []): Paper | undefined =>
  own.find((paper) => paper.id === id) ?? papersOf(Math.floor(id / PAPERS)).find((paper) => paper.id === id)

export function addOwnPaper(
  own: Paper[],
  { questions, ...about }: Pick<Paper, 'name' | 'paperType' | 'subjectId'> & Partial<Pick<Paper, 'suggestTime' | 'courseId'>> & { questions: Question[] },
): Paper {
  const paper = {
    suggestTime: Math.max(1, questions.length),
    ...about,
    id: OWN_PAPERS + own.length,
    year: '',
    questionIds: sorted(questions),
  }
  own.push(paper)
  return paper
}

export function neededPaper(own: Paper[], id: unknown): Paper {
  const paper = findPaper(number(id), own)
  if (!paper) throw new Refusal(404, '试卷不存在')
  return paper
}

export const questionsIn = ({ questionIds }: Paper): Question[] => questionIds.map((id) => findQuestion(id)!)

export const scoreOf = (questions: Question[]): number => questions.reduce((sum, { score }) => sum + score, 0)

/** When an exam of the school may be sat; every other paper always. */
export const periodOf = ({ period }: Pick<Paper, 'period'>): [start: number, end: number] =>
  period ? [daysFromNow(...period[0]).getTime(), daysFromNow(...period[1]).getTime()] : [0, Infinity]

export function isRunning(about: Pick<Paper, 'period'>): boolean {
  const [start, end] = periodOf(about)
  return start <= Date.now() && Date.now() < end
}

/** The course that a locked paper comes with. */
export const courseFor = ({ subjectId }: Paper): Course | undefined =>
  coursesOf([majorOfSubject(subjectId)!]).find(({ subject, salePrice }) => subject?.subjectId === subjectId && salePrice)

export function canUse(member: Member | undefined, paper: Paper): boolean {
  const course = paper.opens === 'course' && courseFor(paper)
  if (paper.opens === 'membership') return Boolean(membershipFor(member, paper.subjectId))
  return course ? owns(member, course) && !(member && mustSign(member, rightsTo(member, course))) : !paper.opens
}

/** Opened from a package of its exam, which the member has: all papers and chapters come with that. */
export const isOfPackage = (member: Member | undefined, subjectId: number, majorId: unknown): boolean =>
  Boolean(member) && findMajor(majorId) === majorOfSubject(subjectId) && ownsPackageOf(member!, majorId)

/** Others have done it, too. */
export const peopleOf = ({ id }: Paper): number => spread(id, 200, 5200)
