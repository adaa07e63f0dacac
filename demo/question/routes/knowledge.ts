/*
 * Serves the tree of knowledge with a learner's progress, along with the figures drawn from their
 * practice. The list and the chapter record go through the answers held for a type of practice and
 * count them with `tallyIn`, while the figures for a whole subject use the latest answers and
 * outcomes from anywhere. Right answers count only once they may be told, so an exam in progress
 * doesn't give itself away through the counts. Nothing here changes the practice; all of it is
 * worked out anew for each call.
 */
import { isOfPoint, PAPER_TYPE } from '../../../src/services/question/paper-types'
import { RESULT } from '../../../src/services/question/questions'
import { findMember, needMember } from '../../account/access'
import { nextYearly } from '../../dates'
import { number, same, text } from '../../fields'
import { findMajor, majorOfSubject } from '../../school/catalogue'
import { ok, type Call, type Fields, type Routes } from '../../topic'
import { answeredAt, contentOf, isBegun, secretsOf, wasTold, type Secrets, type Tally } from '../attempts'
import { goingOn, heldAnswers, heldOf, type Held } from '../held-answers'
import { practiceOf } from '../own-practice'
import { resultOf, type Attempt, type Practice } from '../practice'
import { bankOf, findPoint, findQuestion, findSubject, type Point, type Question } from '../question-bank'
import { gradeOf } from '../reports'

const { chapter, chapterPast } = PAPER_TYPE
/**
 * Nothing of nothing is 0 rather than NaN; 1 of 3 gives 33.
 */
const percent = (part: number, whole: number): number => (whole ? Math.round((part / whole) * 100) : 0)

/**
 * An answer that must not be told yet still counts as answered, but not as right. Of three
 * answered questions with two right, one of these held back, it gives 3 and 1.
 */
function tallyIn(held: Held, questions: Question[], secrets: Secrets): Pick<Tally, 'answered' | 'right'> {
  // `resultOf` gets a lookup instead of a single result, so that it can ask for other ids than the
  // question's own.
  const results = questions.map((question) => [question, resultOf(question, (id) => held.get(id)?.result)] as const)
  return {
    answered: results.filter(([, result]) => result !== RESULT.open).length,
    right: results.filter(
      ([question, result]) =>
        result === RESULT.right &&
        wasTold(
          secrets,
          question,
          answeredAt(question, (id) => held.get(id)),
        ),
    ).length,
  }
}

/** When its newest answer arrived. */
const lastAnswer = ({ answers }: Attempt): number => Math.max(...[...answers.values()].map(({ at }) => at))

/** The point that was practised last in one of these subjects. */
function lastPoint({ attempts }: Practice, type: number, isAsked: (subjectId: number) => boolean): Point | undefined {
  // For these types the paper's id is the id of its point. Reversing first matters when two
  // attempts have equally new answers: the sort keeps their order, so the one later in the list
  // wins.
  const [last] = attempts
    .filter((attempt) => attempt.paperType === type && isBegun(attempt) && isAsked(findPoint(attempt.paperId)!.subjectId))
    .toReversed()
    .toSorted((one, other) => lastAnswer(other) - lastAnswer(one))
  return last && findPoint(last.paperId)
}

/** From a point up to its chapter. */
const wayUp = (point?: Point): Point[] => (point ? [point, ...wayUp(point.parent)] : [])

/** How many editions of the tree there are beside the latest. */
const EDITIONS = 3

/** Each by its year, which is its id as well, the newest first. */
const formerYears = (subjectId: number): number[] => {
  // Counted back from the year of the next exam: if that is 2030, the former years are 2029, 2028
  // and 2027. A subject without a major has none.
  const major = majorOfSubject(subjectId)
  return major ? Array.from({ length: EDITIONS }, (_, ago) => nextYearly(major.examDay).getFullYear() - ago - 1) : []
}

/** Every year brought a chapter; the first one has always been there. */
function chaptersIn(subjectId: number, year: number): Point[] {
  const { chapters } = bankOf(subjectId)
  // A year that isn't among the former ones gives age 0 and thus the whole latest tree. Of five
  // chapters, age 2 leaves the first three; one is kept however old the year.
  const age = formerYears(subjectId).indexOf(year) + 1
  return chapters.slice(0, Math.max(1, chapters.length - age))
}

/** A section always says that it has points, also when these are still to come. */
const isBranch = ({ children, parent, questions }: Point): boolean => children.length > 0 || (Boolean(parent) && !questions.length)

/** One level of the tree; with `isReal` only the questions of past exams, which are practised by themselves. */
function knowledgeList(call: Call) {
  // A guest may look as well. Their maps stay empty, so the tree comes with counts of 0 and no
  // attempt to go on with.
  const member = findMember(call)
  const { subjectId, knowledgeId, isReal, isOriginal, eId, year } = call.data
  const type = number(isReal) ? chapterPast : chapter
  const practice = member && practiceOf(member)
  const held: Record<'all' | 'round', Held> = practice ? heldAnswers(practice, type) : { all: new Map(), round: new Map() }
  const secrets = practice ? secretsOf(practice) : new Map()
  // Below a point the edition plays no part, and an unknown point gives an empty level. For the
  // chapters `eId` goes before `year`.
  const points = text(knowledgeId) ? (findPoint(number(knowledgeId))?.children ?? []) : chaptersIn(number(subjectId), number(eId) || number(year))
  // Takes in the point practised last and all above it, so the mark shows at each level on the way
  // down. The subject is read from the first point listed. `includes` compares objects, so
  // `findPoint` has to give the very ones that hang in the tree.
  const last = practice && wayUp(lastPoint(practice, type, (id) => id === points[0]?.subjectId))
  return ok(
    points.map((point) => {
      // Either flag leaves just the original questions, but only `isReal` also switches to the
      // answers of past-exam practice.
      const questions = point.questions.filter((question) => question.isOriginal || !(number(isReal) || number(isOriginal)))
      const { answered, right } = tallyIn(held.all, questions, secrets)
      return {
        id: point.id,
        knowledgeName: point.name,
        knowLevel: wayUp(point).length,
        child: isBranch(point) ? 1 : 0,
        questionNum: questions.length,
        answerNum: answered,
        rightNum: right,
        answerId: practice && goingOn(practice, heldOf(held, questions), point.id, type, questions)?.answerId,
        isLastAnswer: last?.includes(point),
      }
    }),
  )
}

/** The last chapter practice of a subject, or of a whole major. */
function chapterRecord(practice: Practice, subjectId: unknown, majorId: unknown) {
  // The subject decides where one is given; the major is looked at only without it.
  const isAsked = (id: number): boolean => (text(subjectId) ? same(id, subjectId) : majorOfSubject(id) === findMajor(majorId))
  const point = lastPoint(practice, chapter, isAsked)
  // Without any practice yet, a subject still gets its total with zeros, but a major gets null, as
  // there is no one subject to name.
  if (!point) return text(subjectId) ? { studyNum: 0, totalNum: bankOf(number(subjectId)).questions.length, studyRate: 0 } : null
  const { questions } = bankOf(point.subjectId)
  const [{ all }, secrets] = [heldAnswers(practice, chapter), secretsOf(practice)]
  const studyNum = tallyIn(all, questions, secrets).answered
  // These two are of the point alone, whereas `studyNum` covers the subject. The pass rate is
  // taken of the answered questions: 4 answered of 10 and 3 of them right give 75.
  const { answered, right } = tallyIn(all, point.questions, secrets)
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
  // Answers are kept by part, so parts are traded for their stem and the set merges them: a stem
  // with three answered parts counts once.
  const questions = new Set([...practice.latest.keys()].map((id) => findQuestion(id)!).map((question) => question.stem ?? question))
  const answered = [...questions].filter(
    (question) => isAsked(question.subjectId) && resultOf(question, (id) => practice.latest.get(id)?.result) !== RESULT.open,
  )
  // Accuracy is taken from the outcomes, not from the answered questions counted above, so its
  // total can differ from `answerNum`.
  const told = [...practice.outcomes.values()].filter(({ questionId }) => isAsked(findQuestion(questionId)!.subjectId))
  const papers = practice.attempts.filter((attempt) => attempt.handIn && !isOfPoint(attempt.paperType) && isAsked(contentOf(practice, attempt).subjectId))
  // A paper may have no grade. It still counts in `paperNum` but stays out of the average: 80,
  // none and 61 make three papers and an average of 71.
  const grades = papers.map((attempt) => gradeOf(practice, attempt)).filter((grade) => grade !== undefined)
  return {
    answerNum: answered.length,
    accuracy: percent(told.filter(({ result }) => result === RESULT.right).length, told.length),
    paperNum: papers.length,
    avgScore: grades.length ? Math.round(grades.reduce((sum, grade) => sum + grade, 0) / grades.length) : 0,
  }
}

/** What has to be known of a subject, and how far the learner has come with it. */
export const routes: Routes = {
  'GET /api-pro/exam/know/getKnowList': knowledgeList,
  'GET /api-pro/exam/know/zk/getKnowList': knowledgeList,

  'GET /api-pro/exam/know/knowYear/:subjectId': (call) => ok(formerYears(number(call.params.subjectId)).map((year) => ({ id: year, year: String(year) }))),

  'GET /api-pro/exam/know/knowCount/:majorId': (call) =>
    ok([...bankOf(number(call.data.subjectId)).points.values()].filter(({ children, questions }) => !children.length && questions.length).length),

  'GET /api-pro/exam/know/KnowledgeRecord/:majorId': (call) => ok(chapterRecord(practiceOf(needMember(call)), call.data.subjectId, call.params.majorId)),

  'GET /api-pro/exam/user/getQuestionData': (call) => ok(questionFigures(practiceOf(needMember(call)), call.data)),
}
