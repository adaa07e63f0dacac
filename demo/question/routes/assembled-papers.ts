import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { number, same, text } from '../../fields'
import { ok, Refusal, type Fields, type Routes } from '../../topic'
import { start } from '../attempts'
import { memberships, takeUse, usesLeft } from '../memberships'
import { practiceOf } from '../own-practice'
import { addOwnPaper, questionsIn, scoreOf, type Paper } from '../papers'
import { bankOf, difficultyOf, drawn, findPoint, findSubject, type Question } from '../question-bank'

const BENEFIT = 'B105'
const paperType = PAPER_TYPE.assembled
const MOST_QUESTIONS = 30
const MOST_MINUTES = 60

interface Wish {
  name: string
  subjectId: number
  /** Of knowledge points; none means all of the subject. */
  points: number[]
  /** From 1 to 5; 0 for all. */
  difficult: number
  questionNum: number
  limitTime: number
}

const isWithin = (value: number, most: number): boolean => Number.isInteger(value) && value >= 1 && value <= most

function wishIn({ name, subjectId, knowledgeList, difficult, questionNum, limitTime }: Fields): Wish {
  const wish = {
    name: text(name).trim(),
    subjectId: number(subjectId),
    points: Array.isArray(knowledgeList) ? knowledgeList.map((point: Fields | null) => number(point?.id)) : [],
    difficult: number(difficult),
    questionNum: number(questionNum),
    limitTime: number(limitTime),
  }
  if (!wish.name) throw new Refusal(500, '请输入试卷名称')
  if (!findSubject(wish.subjectId)) throw new Refusal(500, '科目不存在')
  if (wish.points.some((id) => findPoint(id)?.subjectId !== wish.subjectId)) throw new Refusal(500, '所选知识点不属于该科目')
  if (!isWithin(wish.questionNum, MOST_QUESTIONS)) throw new Refusal(500, `题目数量应为1-${MOST_QUESTIONS}`)
  if (!isWithin(wish.limitTime, MOST_MINUTES)) throw new Refusal(500, `做题时间应为1-${MOST_MINUTES}分钟`)
  return wish
}

/** The newest paper for each wish, by its id. */
const answered = rememberOfMember('assembled papers', () => new Map<string, number>())

/** Another name alone makes no other paper: the one that the app proposes holds the time. */
const keyOf = (wish: Wish): string => JSON.stringify({ ...wish, name: '' })

/** A wish whose answer was lost comes again: until one of its questions has been answered, the same paper does. */
function untouched(member: Member, wish: Wish): Paper | undefined {
  const { papers, attempts } = practiceOf(member)
  const id = answered(member).get(keyOf(wish))
  const isTouched = attempts.some(({ paperId, answers }) => paperId === id && answers.size > 0)
  return isTouched ? undefined : papers.find((paper) => paper.id === id)
}

function questionsFor({ subjectId, points, difficult, questionNum }: Wish): Question[] {
  const all = points.length ? [...new Set(points.flatMap((id) => findPoint(id)!.questions))] : bankOf(subjectId).questions
  return drawn(
    all.filter((question) => !difficult || difficultyOf(question) === difficult),
    questionNum,
  )
}

function assemble(member: Member, wish: Wish): Paper {
  const questions = questionsFor(wish)
  if (!questions.length) throw new Refusal(500, '没有符合条件的试题，请换个知识点或难度')
  if (!takeUse(member, wish.subjectId, BENEFIT)) throw new Refusal(500, '已经没有组卷次数')
  const { name, subjectId, limitTime: suggestTime } = wish
  const practice = practiceOf(member)
  const paper = addOwnPaper(practice.papers, { name, paperType, subjectId, suggestTime, questions })
  answered(member).set(keyOf(wish), paper.id)
  // Whatever becomes of this answer, the paper stands among the learner's records.
  start(practice, { paperId: paper.id, paperType, examType: 1, isOriginal: false, fromPackage: false })
  return paper
}

/** Papers that the school assembles as a member wishes. */
export const routes: Routes = {
  'POST /api-pro/exam/paper/customize': (call) => {
    const member = needMember(call)
    const wish = wishIn(call.data)
    const paper = Object.assign(untouched(member, wish) ?? assemble(member, wish), { name: wish.name })
    return ok({ id: paper.id, score: scoreOf(questionsIn(paper)), limitTime: paper.suggestTime })
  },

  // Who has told a friend may have one more paper assembled. Only the app knows whether they have.
  'GET /api-pro/exam/paper/customize/share': (call) => {
    const member = needMember(call)
    const membership = memberships(member).find(({ vipId }) => same(vipId, call.data.vipId))
    if (!membership?.benefits.includes(BENEFIT)) throw new Refusal(500, '您的题库会员不含智能组卷')
    membership.uses[BENEFIT] = usesLeft(membership, BENEFIT) + 1
    return ok()
  },
}
