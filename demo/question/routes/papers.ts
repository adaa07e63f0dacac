/*
 * Serves the papers of a subject together with what the reader may do with them and how far they
 * have come. Most routes find papers by subject and type, then add the learner's state from
 * `practiceOf`, which holds both the attempts and the papers made for that learner alone.
 * `paperInfo` builds the full description and is exported for use elsewhere, while lists send
 * shorter rows. Guests can read lists and descriptions; progress and shorter papers need a member.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { QUESTION_TYPE_NAMES } from '../../../src/services/question/questions'
import { findMember, needMember } from '../../account/access'
import { members, type Member } from '../../account/members'
import { number, same, text } from '../../fields'
import { ok, page, type Call, type Fields, type Routes } from '../../topic'
import { isBegun, isClosed, isLost, latestAttempt, tallyOf } from '../attempts'
import { practiceOf } from '../own-practice'
import { addOwnPaper, canUse, courseFor, findPaper, isOfPackage, neededPaper, papersOf, peopleOf, questionsIn, scoreOf, type Paper } from '../papers'
import type { Attempt } from '../practice'
import { bankOf, drawn } from '../question-bank'
import { passScore } from '../reports'
import { timingOf } from '../timed-exams'

const { past, timed, sequential, condensed, random } = PAPER_TYPE

/** How many questions a paper of random ones has. */
const RANDOM = 30

/** The learner's latest attempt at it; while that is empty there is none. */
function attemptAt(member: Member | undefined, { id, paperType }: Paper): Attempt | undefined {
  // Guests have no attempt. One that was started but isn't begun counts as none, so no answer id
  // is shown for it.
  const latest = member && latestAttempt(practiceOf(member), id, paperType)
  return latest && isBegun(latest) ? latest : undefined
}

function peopleAt(call: Call, paper: Paper): number {
  // The paper's own figure plus one for each member whose latest attempt is begun, however often
  // they have tried.
  return peopleOf(paper) + [...members(call).values()].filter((member) => attemptAt(member, paper)).length
}

/**
 * Two ways lead in: the reader's own right to the paper, or a package of the exam that the request
 * names in `majorId`. `isFree` tells just whether a membership is the key, so a paper that a
 * course opens has '1' even while it is closed.
 */
const accessOf = (member: Member | undefined, paper: Paper, { majorId }: Fields) => ({
  canUse: canUse(member, paper) || isOfPackage(member, paper.subjectId, majorId),
  isFree: paper.opens === 'membership' ? '2' : '1',
})

/** What the paper begins with: how many questions of each type, and what they are worth. */
function sectionsOf(paper: Paper) {
  const questions = questionsIn(paper)
  // The sections follow the order in which types first appear in the paper, and `place` picks the
  // numeral. Types 1, 1, 2 give section 一 with two questions and section 二 with one. There are
  // numerals for eight sections.
  return [...new Set(questions.map(({ type }) => type))].map((type, place) => {
    const own = questions.filter((question) => question.type === type)
    return {
      name: `${'一二三四五六七八'[place]}、${QUESTION_TYPE_NAMES[type]}`,
      remark: `共${own.length}题，合计${scoreOf(own)}分`,
    }
  })
}

export function paperInfo(call: Call, paper: Paper) {
  const member = findMember(call)
  // For a guest this stays undefined, which makes `history` an empty list below.
  const practice = member && practiceOf(member)
  const questions = questionsIn(paper)
  const { id, name, paperType, year, subjectId, suggestTime } = paper
  return {
    id,
    name,
    paperType,
    year,
    subjectId,
    suggestTime,
    questionCount: questions.length,
    score: scoreOf(questions),
    passScore: passScore(questions),
    isOriginal: paperType === past ? '1' : '0',
    peopleNum: peopleAt(call, paper),
    titleItems: sectionsOf(paper),
    ...accessOf(member, paper, call.data),
    history:
      practice?.attempts.filter((attempt) => attempt.paperId === id && isBegun(attempt) && !isLost(practice, attempt)).map(({ answerId }) => ({ answerId })) ??
      [],
    timing: paperType === timed ? timingOf(paper, practice) : undefined,
  }
}

/** A self-study subject is named by its version. */
const subjectAsked = ({ subjectId, subjectVersionId }: Fields): number => number(subjectVersionId) || number(subjectId)

const papersAsked = ({ data }: Call): Paper[] => papersOf(subjectAsked(data)).filter(({ paperType }) => same(paperType, data.paperType))

function paperList(call: Call) {
  const member = findMember(call)
  const { year, isOriginal } = call.data
  const papers = papersAsked(call)
  // Looked up among all the papers asked for, before the filters by year and origin. If the last
  // one practised is filtered out, no row has `isLast` 1. Id and type must both match.
  const last =
    member &&
    practiceOf(member).attempts.findLast(
      (attempt) => isBegun(attempt) && papers.some(({ id, paperType }) => id === attempt.paperId && paperType === attempt.paperType),
    )
  // An empty year or an `isOriginal` of 0 leaves its filter out. The newest year comes first, and
  // papers of one year keep their order because the sort is stable.
  const rows = papers
    .filter((paper) => !text(year) || same(paper.year, year))
    .filter(({ paperType }) => !number(isOriginal) || paperType === past)
    .toSorted((one, other) => Number(other.year) - Number(one.year))
  return page(
    call,
    rows.map((paper) => {
      // `isEnd` has three states: absent without a begun attempt, 0 while it is unfinished and 1
      // once it is handed in.
      const attempt = attemptAt(member, paper)
      return {
        id: paper.id,
        name: paper.name,
        questionCount: paper.questionIds.length,
        peopleNum: peopleAt(call, paper),
        ...accessOf(member, paper, call.data),
        isLast: last?.paperId === paper.id ? 1 : 0,
        answerId: attempt?.answerId,
        isEnd: attempt && (attempt.handIn ? 1 : 0),
      }
    }),
  )
}

/** The one paper with all questions of a subject, and how far the learner has come. */
function sequentialPaper(call: Call) {
  const member = needMember(call)
  const paper = papersOf(number(call.params.subjectId)).find(({ paperType }) => paperType === sequential)
  // The subject is known, but has no such paper.
  if (!paper) return { subjectId: number(call.params.subjectId) }
  const attempt = attemptAt(member, paper)
  // Without a begun attempt all figures are 0, so the answer keeps its shape.
  const { answered, judged, right, wrong } = attempt ? tallyOf(practiceOf(member), attempt) : { answered: 0, judged: 0, right: 0, wrong: 0 }
  // Takes the history and the sections out of the answer and passes on the rest.
  const { history: _, titleItems: __, ...info } = paperInfo(call, paper)
  // Accuracy is measured against judged answers, not all given ones: 40 answered, 30 judged and 20
  // right give 67. With none judged it is 0, which avoids dividing by zero.
  return {
    ...info,
    questionNum: info.questionCount,
    answerNum: answered,
    errorNum: wrong,
    accuracy: judged ? Math.round((right / judged) * 100) : 0,
  }
}

/**
 * Only the subject is taken from the given paper. The new one goes to the learner's own papers,
 * where getPaperInfo finds it by its id, so this GET route changes state.
 */
const randomPaper = (member: Member, { subjectId }: Paper): Paper =>
  addOwnPaper(practiceOf(member).papers, {
    name: '随机组题',
    paperType: random,
    subjectId,
    questions: drawn(bankOf(subjectId).questions, RANDOM),
  })

/** Papers, and what the learner has made of them. */
export const routes: Routes = {
  'GET /api-pro/exam/paper/getPaperList': paperList,
  'GET /api-pro/exam/paper/zk/getPaperList': paperList,

  'GET /api-pro/exam/paper/getPaperYearList': (call) => ok([...new Set(papersAsked(call).map(({ year }) => year))].sort().toReversed()),

  'GET /api-pro/exam/paper/getPaperInfo/:id': (call) => {
    const member = findMember(call)
    // The learner's own papers are searched too, which is why a paper made for one learner is a
    // 404 for another; a guest has none.
    return ok(paperInfo(call, neededPaper(member ? practiceOf(member).papers : [], call.params.id)))
  },

  'GET /api-pro/exam/paper/getLastExamHis/:paperId/:paperType': (call) => {
    const practice = practiceOf(needMember(call))
    // Unlike `attemptAt`, this doesn't ask whether the attempt is begun, so one without answers is
    // reported as well.
    const attempt = latestAttempt(practice, number(call.params.paperId), number(call.params.paperType))
    if (!attempt) return ok(null)
    return ok({
      id: attempt.answerId,
      isEnd: attempt.handIn ? 1 : 0,
      examType: attempt.examType,
      answerNum: tallyOf(practice, attempt).answered,
    })
  },

  'GET /api-pro/exam/paper/getPaperCount': (call) => {
    const member = needMember(call)
    const papers = papersAsked(call)
    // Counts papers, not attempts: a paper closed three times adds 1, and one with no closed
    // attempt adds nothing.
    return ok({
      totalNum: papers.length,
      answerNum: papers.filter((paper) => practiceOf(member).attempts.some((attempt) => attempt.paperId === paper.id && isClosed(attempt))).length,
    })
  },

  // What unlocks a paper; some are sold nowhere.
  'GET /api-pro/exam/paper/getExamGoods/:id': (call) => {
    const paper = findPaper(number(call.params.id))
    // Null for an unknown paper, for one that a course doesn't open, and where no course is found
    // for it.
    const course = paper?.opens === 'course' ? courseFor(paper) : undefined
    return ok(course ? { courseId: course.courseId, goodsId: course.goodsId } : null)
  },

  'GET /api-pro/exam/paper/order/:subjectId': (call) => ok(sequentialPaper(call)),

  // A shorter paper in its place: the school's own, or one of questions drawn by lot.
  'GET /api-pro/exam/paper/orderSimple': (call) => {
    const member = needMember(call)
    const whole = findPaper(number(call.data.paperId))
    // With `random` 1 the questions are drawn; otherwise it is the subject's condensed paper. Both
    // an unknown paper and a subject without a condensed one give null.
    const paper = whole && (same(call.data.random, 1) ? randomPaper(member, whole) : papersOf(whole.subjectId).find(({ paperType }) => paperType === condensed))
    return ok(paper ? { id: paper.id, name: paper.name, questionCount: paper.questionIds.length, score: scoreOf(questionsIn(paper)) } : null)
  },
}
