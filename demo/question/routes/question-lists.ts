/*
 * Serves a learner's lists of questions, such as the error book and favourites, as cards, rows,
 * counts by chapter or a new paper to practise. These routes share one path: `needListType` checks
 * the type, `listed` picks the questions from the learner's practice by the request's filters, and
 * each route shapes the result. The rest deals with single questions, with papers of what learners
 * often get wrong, and with video analyses. Every route here asks for a member first.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember } from '../../account/access'
import { withTickets } from '../../course/tickets'
import { filmUrls } from '../../data/films'
import { dateTimeText, dayText } from '../../dates'
import { flag, number, same, text } from '../../fields'
import { findMajor, majorOfSubject } from '../../school/catalogue'
import { ok, page, Refusal, type Fields, type Routes } from '../../topic'
import { secretsOf } from '../attempts'
import { hasBenefit, ownsPackageOf } from '../memberships'
import { practiceOf } from '../own-practice'
import { addOwnPaper, neededPaper, papersOf, questionsIn, scoreOf } from '../papers'
import type { Practice } from '../practice'
import { bankOf, findQuestion, findSubject, inOrder, rightRateOf, type Point, type Question } from '../question-bank'
import { isUnder, listed, needListType, openList, questionsKnownTo, type Listed } from '../question-lists'
import { cardOf, viewList } from '../question-views'

function neededQuestion({ questionId }: Fields): Question {
  const question = findQuestion(number(questionId))
  if (!question) throw new Refusal(404, '试题不存在')
  // A part of a larger question stands for the whole: callers get the stem, so a star or a video
  // belongs to that and not to the part.
  return question.stem ?? question
}

/**
 * `materialId` is the question's own id, sent only if there is a video. The playUrls route takes
 * it back as a question id.
 */
const questionRow = ({ id, subjectId, type, video }: Question) => ({
  questionId: id,
  subjectId,
  questionType: type,
  materialId: video ? id : '',
})

/**
 * Takes the practice first and returns the function for the rows. `worngRate` comes from the
 * question's general rate, so 70 right gives 30, while `worngNum` counts this learner's own
 * mistakes. Both names go out spelled like this.
 */
const rowOf =
  ({ mistakes }: Practice) =>
  ({ question, time }: Listed) => ({
    ...questionRow(question),
    titleContent: question.title,
    createTime: dateTimeText(new Date(time)),
    worngRate: 100 - rightRateOf(question),
    worngNum: mistakes.get(question.id)?.count ?? 0,
  })

/** A chapter with how many of the questions lie below it, and in which of its parts. */
function chapterRow(point: Point, questions: Question[]): { num: number; [field: string]: unknown } {
  // The number covers everything below the point, and the parts are counted again in their own
  // rows: 2 and 3 in two parts show as 5 here. Parts with 0 stay in `child`.
  return {
    knowledgeId: point.id,
    knowledgeName: point.name,
    subjectName: findSubject(point.subjectId)?.subjectName,
    num: questions.filter((question) => isUnder(question.point, point.id)).length,
    child: point.children.map((child) => chapterRow(child, questions)),
  }
}

function chapterRows({ majorId, specialtyId, subjectId }: Fields, questions: Question[]) {
  const major = findMajor(text(majorId) || text(specialtyId))
  // A given subject wins over the exam. Without one, all subjects of the exam are taken, and an
  // unknown exam gives no rows.
  const subjects = number(subjectId) ? [number(subjectId)] : (major?.subjects.map((subject) => subject.subjectId) ?? [])
  // Only whole chapters without a question are left out.
  return subjects
    .flatMap((id) => bankOf(id).chapters)
    .map((chapter) => chapterRow(chapter, questions))
    .filter(({ num }) => num)
}

/** The error book, favourites, and what learners say of a question. */
export const routes: Routes = {
  'GET /api-pro/exam/user/getMyQuestionCard': (call) => {
    const practice = practiceOf(needMember(call))
    const type = needListType(call.data.type)
    const isReview = flag(call.data.lookAnalysis)
    // Practising a list opens it first, before its questions are picked below; looking at the
    // analyses leaves it unopened.
    if (!isReview) openList(practice, type)
    const questions = inOrder(listed(practice, type, call.data).map(({ question }) => question))
    // A list isn't a timed paper, so name and times are fixed blanks, and the card supplies the
    // rest.
    return ok({
      paperName: '',
      isClosed: 0,
      examTime: 0,
      answerTime: 0,
      ...cardOf(viewList(practice, questions, isReview), practice, number(call.data.questionId)),
    })
  },

  'POST /api-pro/exam/user/editStar': (call) => {
    const practice = practiceOf(needMember(call))
    const { stars, seen } = practice
    const question = neededQuestion(call.data)
    const { id } = question
    // Favourites are given out to be practised.
    if (!seen.has(id) && !questionsKnownTo(practice).includes(question)) throw new Refusal(403, '您还不能收藏这道试题')
    // Anything but 1 takes the star away. The check above holds for that too.
    const isStar = number(call.data.isStar) === 1
    // Writes only on a change, so starring twice keeps the first time. Removing sets 0 and keeps
    // the entry; a question that never had a star isn't touched.
    if (isStar !== Boolean(stars.get(id))) stars.set(id, isStar ? Date.now() : 0)
    return ok()
  },

  'POST /api-pro/exam/user/questionError': (call) => {
    needMember(call)
    neededQuestion(call.data)
    // Blanks alone don't count as content.
    if (!text(call.data.content).trim()) throw new Refusal(500, '请输入纠错内容')
    return ok()
  },

  'GET /api-pro/exam/user/getMyQuestionPage': (call) => {
    const practice = practiceOf(needMember(call))
    return page(call, listed(practice, needListType(call.data.type), call.data).map(rowOf(practice)))
  },

  'POST /api-pro/exam/user/getMyQuestionKnowledgeStatistics': (call) => {
    const practice = practiceOf(needMember(call))
    return ok(
      chapterRows(
        call.data,
        listed(practice, needListType(call.data.type), call.data).map(({ question }) => question),
      ),
    )
  },

  'POST /api-pro/exam/user/getErrorCount': (call) => {
    const practice = practiceOf(needMember(call))
    // Both numbers obey the same filters of the request, so they can be compared.
    return ok({ surplus: listed(practice, 'error', call.data).length, vanish: listed(practice, 'myAllError', call.data).length })
  },

  // A paper of just the questions that the list shows.
  'POST /api-pro/exam/user/createTemp': (call) => {
    const practice = practiceOf(needMember(call))
    const type = needListType(call.data.type)
    const questions = inOrder(listed(practice, type, call.data).map(({ question }) => question))
    // Must come before the paper is made, since its subject is read from the first question.
    if (!questions.length) throw new Refusal(500, type === 'star' ? '当前收藏为空' : '当前错题为空')
    // Every list type other than 'star' becomes a paper of errors.
    const kind = type === 'star' ? { name: '收藏试题', paperType: PAPER_TYPE.favourites } : { name: '错题练习', paperType: PAPER_TYPE.errors }
    const { id, name, paperType } = addOwnPaper(practice.papers, { ...kind, subjectId: questions[0]!.subjectId, questions })
    return ok({ id, name, paperType, num: questions.length, score: scoreOf(questions) })
  },

  // The paper of what learners of a subject get wrong most often.
  'POST /api-pro/exam/paper/getNew': (call) => {
    needMember(call)
    // The `id` in the request is a subject's, whereas the one in the answer is the paper's.
    const paper = papersOf(number(call.data.id)).find(({ paperType }) => same(paperType, call.data.paperType))
    if (!paper) return ok(null)
    const questions = questionsIn(paper)
    return ok({
      id: paper.id,
      paperName: paper.name,
      date: dayText(new Date()),
      questionNum: questions.length,
      remark: '根据全体学员近期的答题情况整理，每天更新',
      paperScore: scoreOf(questions),
    })
  },

  'GET /api-pro/exam/paper/errorQuestion': (call) => {
    needMember(call)
    const { paperId, questionType } = call.data
    // The empty list means that no learner's own papers are searched.
    const paper = neededPaper([], paperId)
    // Those of any other paper are for who answers it.
    if (paper.paperType !== PAPER_TYPE.frequentErrors) throw new Refusal(404, '试卷不存在')
    // A question type of 0, or none, keeps all types.
    const rows = questionsIn(paper)
      .filter(({ type }) => !number(questionType) || same(type, questionType))
      .map((question) => ({ ...questionRow(question), title: question.title, errorRate: 100 - rightRateOf(question) }))
    return page(call, rows)
  },

  // Where a question's video analysis plays from.
  'GET /api-pro/school/course/video/playUrls/:materialId': (call) => {
    const member = needMember(call)
    const question = neededQuestion({ questionId: call.params.materialId })
    const { subjectId, video } = question
    // Either the benefit for this subject or a package of its exam is enough.
    const isTheirs = hasBenefit(member, subjectId, 'A101') || ownsPackageOf(member, majorOfSubject(subjectId)?.majorId)
    if (!isTheirs) throw new Refusal(403, '开通题库会员后才能观看')
    // Having the right isn't sufficient: while the question is among the learner's secrets, its
    // video is held back, as it would give the answer away.
    if (secretsOf(practiceOf(member)).has(question)) throw new Refusal(403, '考试结束后才能观看')
    // A question without a film, or with one marked 'missing', gives an empty list and not a
    // refusal.
    return ok(video && video !== 'missing' ? withTickets(filmUrls[video]) : [])
  },
}
