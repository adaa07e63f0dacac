import { isOfPoint, PAPER_TYPE } from '../../src/services/answering/paper-types'
import { RESULT } from '../../src/services/answering/questions'
import { findMember, needMember } from '../access'
import { contentOf, counts, countsOf, isClosed, type Attempt, type Counts } from '../attempts'
import { findMajor } from '../catalogue'
import { nextYearly } from '../dates'
import { number, same, text } from '../fields'
import { majorOfSubject, questionsIn, scoreOf } from '../papers'
import { practiceOf } from '../practised'
import { resultOf, type Practice } from '../practice'
import { bankOf, findPoint, findQuestion, findSubject, type Point } from '../question-bank'
import { answerScore } from '../reports'
import { ok, type Call, type Fields, type Routes } from '../topic'

const { chapter, chapterPast } = PAPER_TYPE
const NOTHING: Counts = { answered: 0, right: 0, wrong: 0 }

const percent = (part: number, whole: number): number => (whole ? Math.round((part / whole) * 100) : 0)

/** The latest with an answer: a new start changes nothing before it has one. */
const attemptAt = ({ attempts }: Practice, point: Point, type: number): Attempt | undefined =>
  attempts.findLast((attempt) => attempt.paperId === point.id && attempt.paperType === type && counts(attempt))

/** Of the point itself, or of all that lie below it. */
function countsAt(practice: Practice, point: Point, type: number): Counts {
  if (point.children.length) {
    return point.children
      .map((child) => countsAt(practice, child, type))
      .reduce(
        (sum, { answered, right, wrong }) => ({
          answered: sum.answered + answered,
          right: sum.right + right,
          wrong: sum.wrong + wrong,
        }),
        NOTHING,
      )
  }
  const attempt = attemptAt(practice, point, type)
  return attempt ? countsOf(practice, attempt) : NOTHING
}

const lastPractised = ({ attempts }: Practice, type: number): Attempt | undefined =>
  attempts.findLast((attempt) => attempt.paperType === type && counts(attempt))

/** How many editions of the tree there are beside the latest. */
const EDITIONS = 3

/** Each by its year, which is its id as well, the newest first. */
const formerYears = (subjectId: number): number[] => {
  const major = majorOfSubject(subjectId)
  return major ? Array.from({ length: EDITIONS }, (_, ago) => nextYearly(major.examDay).getFullYear() - ago - 1) : []
}

/** Every year brought a chapter; the first one has always been there. */
function chaptersIn(subjectId: number, year: number): Point[] {
  const { chapters } = bankOf(subjectId)
  const age = formerYears(subjectId).indexOf(year) + 1
  return chapters.slice(0, Math.max(1, chapters.length - age))
}

/** A section always says that it has points, also when these are still to come. */
const isBranch = ({ children, parent, questions }: Point): boolean => children.length > 0 || (Boolean(parent) && !questions.length)

/** One level of the tree; with `isReal` only the questions of past exams, which are practised by themselves. */
function knowledgeList(call: Call) {
  const member = findMember(call)
  const { subjectId, knowledgeId, isReal, isOriginal, eId, year } = call.data
  const type = number(isReal) ? chapterPast : chapter
  const practice = member && practiceOf(member)
  const points = text(knowledgeId) ? (findPoint(number(knowledgeId))?.children ?? []) : chaptersIn(number(subjectId), number(eId) || number(year))
  return ok(
    points.map((point) => {
      const attempt = practice && attemptAt(practice, point, type)
      const { answered, right } = practice ? countsAt(practice, point, type) : NOTHING
      return {
        id: point.id,
        knowledgeName: point.name,
        child: isBranch(point) ? 1 : 0,
        questionNum: point.questions.filter((question) => question.isOriginal || !(number(isReal) || number(isOriginal))).length,
        answerNum: answered,
        rightNum: right,
        answerId: attempt && !isClosed(attempt) ? attempt.answerId : undefined,
        isLastAnswer: practice && lastPractised(practice, type)?.paperId === point.id,
      }
    }),
  )
}

/** The last chapter practice of a subject, or of a whole major. */
function chapterRecord(practice: Practice, subjectId: unknown, majorId: unknown) {
  const isAsked = (id: number): boolean => (text(subjectId) ? same(id, subjectId) : majorOfSubject(id) === findMajor(majorId))
  const attempt = practice.attempts.findLast(
    (own) => own.paperType === chapter && counts(own) && isAsked(findPoint(own.paperId)!.subjectId),
  )
  if (!attempt) return null
  const point = findPoint(attempt.paperId)!
  const { chapters, questions } = bankOf(point.subjectId)
  const studyNum = chapters.reduce((sum, each) => sum + countsAt(practice, each, chapter).answered, 0)
  const { answered, right } = countsOf(practice, attempt)
  return {
    ...findSubject(point.subjectId),
    studyNum,
    totalNum: questions.length,
    studyRate: percent(studyNum, questions.length),
    knowledgeName: point.name,
    knowledgeStudyNum: answered,
    knowledgeTotalNum: point.questions.length,
    knowledgePassRate: percent(right, answered),
  }
}

/** What the learner has answered in a subject, or in all of a major, wherever that was. */
function questionFigures(practice: Practice, { subjectId, specialtyId }: Fields) {
  const isAsked = (id: number): boolean => (text(subjectId) ? same(id, subjectId) : majorOfSubject(id) === findMajor(specialtyId))
  const questions = new Set(
    [...practice.latest.keys()].map((id) => findQuestion(id)!).map((question) => question.stem ?? question),
  )
  const results = [...questions]
    .filter((question) => isAsked(question.subjectId))
    .map((question) => resultOf(question, (id) => practice.latest.get(id)?.result))
    .filter((result) => result !== RESULT.open)
  const papers = practice.attempts.filter(
    (attempt) => attempt.handIn && !isOfPoint(attempt.paperType) && isAsked(contentOf(practice, attempt).subjectId),
  )
  const scores = papers.map((attempt) =>
    percent(answerScore(practice, attempt), scoreOf(questionsIn(contentOf(practice, attempt).paper!))),
  )
  return {
    answerNum: results.length,
    accuracy: percent(results.filter((result) => result === RESULT.right).length, results.length),
    paperNum: papers.length,
    avgScore: scores.length ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length) : 0,
  }
}

/** What has to be known of a subject, and how far the learner has come with it. */
export const routes: Routes = {
  'GET /api-pro/exam/know/getKnowList': knowledgeList,
  'GET /api-pro/exam/know/zk/getKnowList': knowledgeList,

  'GET /api-pro/exam/know/knowYear/:subjectId': (call) =>
    ok(formerYears(number(call.params.subjectId)).map((year) => ({ id: year, year: String(year) }))),

  'GET /api-pro/exam/know/knowCount/:majorId': (call) =>
    ok([...bankOf(number(call.data.subjectId)).points.values()].filter(({ children, questions }) => !children.length && questions.length).length),

  'GET /api-pro/exam/know/KnowledgeRecord/:majorId': (call) =>
    ok(chapterRecord(practiceOf(needMember(call)), call.data.subjectId, call.params.majorId)),

  'GET /api-pro/exam/user/getQuestionData': (call) => ok(questionFigures(practiceOf(needMember(call)), call.data)),
}
