/*
 * Offers the assessment paper of a subject with a form about the learner, and takes the filled
 * form in. The app fetches the evaluation, starts its paper as an attempt, then sends the form
 * with that attempt's answerId. The labelVal of each field is the key under which its value comes
 * back. A completed form goes to the office as lines of text, once per answer sheet, which
 * `profiles` remembers for each member.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { textOf } from '../../../src/utils/form-field'
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { number, same } from '../../fields'
import { recordIn, sendToOffice } from '../../school/forms'
import { ok, Refusal, type Routes } from '../../topic'
import { neededAttempt } from '../attempts'
import { practiceOf } from '../own-practice'
import { papersOf, questionsIn, scoreOf } from '../papers'

/** What a learner tells of themselves before an evaluation. */
const form = [
  {
    labelVal: 'base',
    labelName: '您的基础',
    type: 3,
    typeSub: 1,
    otherContent: [
      { labelVal: '1', labelName: '零基础', tags: [{ id: 11 }] },
      { labelVal: '2', labelName: '学过一部分', tags: [{ id: 12 }] },
      { labelVal: '3', labelName: '考过一次', tags: [{ id: 13 }] },
    ],
  },
  {
    labelVal: 'weak',
    labelName: '希望加强的方面',
    type: 3,
    typeSub: 2,
    otherContent: [
      { labelVal: '1', labelName: '概念记忆', tags: [{ id: 21 }] },
      { labelVal: '2', labelName: '计算题', tags: [{ id: 22 }] },
      { labelVal: '3', labelName: '案例分析', tags: [{ id: 23 }] },
    ],
  },
  {
    labelVal: 'hours',
    labelName: '每天能学多久',
    type: 4,
    typeSub: 1,
    otherContent: [
      { labelVal: '1', labelName: '半小时以内', tags: [] },
      { labelVal: '2', labelName: '一到两小时', tags: [] },
      { labelVal: '3', labelName: '两小时以上', tags: [] },
    ],
  },
  {
    labelVal: 'times',
    labelName: '什么时候有空学习',
    type: 4,
    typeSub: 2,
    otherContent: [
      { labelVal: '1', labelName: '通勤路上', tags: [{ id: 41 }] },
      { labelVal: '2', labelName: '午休', tags: [{ id: 42 }] },
      { labelVal: '3', labelName: '晚上', tags: [{ id: 43 }] },
      { labelVal: '4', labelName: '周末', tags: [{ id: 44 }] },
    ],
  },
  { labelVal: 'date', labelName: '计划参加考试的日期', type: 2 },
  { labelVal: 'work', labelName: '现在的岗位', type: 1 },
]

/** By answer sheet. */
const profiles = rememberOfMember('assessment profiles', () => new Set<number>())

/**
 * The evaluation has no record of its own: its id follows from the paper's, so paper 12 has
 * evaluation 120. Both routes use this function, and the second can check an id without looking
 * anything up.
 */
const evalId = (paperId: number): number => paperId * 10

/** The smart assessment. */
export const routes: Routes = {
  'GET /api-pro/exam/eval/getEval': (call) => {
    const practice = practiceOf(needMember(call))
    const subjectId = number(call.data.subjectId)
    // A subject without an assessment paper is no error; the reply is then null.
    const paper = papersOf(subjectId).find(({ paperType }) => paperType === PAPER_TYPE.assessment)
    if (!paper) return ok(null)
    // A subject can be assessed once, and the second one of each exam not any more.
    const hasTry = subjectId % 10 !== 2 && !practice.attempts.some(({ paperId, handIn }) => paperId === paper.id && handIn)
    // isWrite is 1 only while there is a try left. Subject 11011 has one until an attempt at the
    // paper is handed in; 11012 ends in 2 and has none from the start. The form travels as JSON
    // text, which the app must parse.
    return ok({
      id: evalId(paper.id),
      name: paper.name,
      paperId: paper.id,
      paperType: paper.paperType,
      paperName: paper.name,
      questionCount: paper.questionIds.length,
      score: scoreOf(questionsIn(paper)),
      formConfig: JSON.stringify(form),
      isWrite: hasTry ? 1 : 0,
    })
  },

  'POST /api-pro/exam/eval/his': (call) => {
    const member = needMember(call)
    // Searching the caller's own practice keeps a form from being filed under somebody else's
    // answer sheet.
    const { answerId, paperId, paperType } = neededAttempt(practiceOf(member), call.data.answerId)
    // The sheet must belong to an assessment, and to the one named: an attempt at paper 12 goes
    // with evaluation 120 only.
    if (paperType !== PAPER_TYPE.assessment || !same(call.data.evalId, evalId(paperId))) throw new Refusal(500, '评测不存在')
    const values = recordIn(call.data.formData)
    // All lines are made before anything is stored or sent, so one missing field refuses the whole
    // form and leaves no trace. The date and the post have no choices and get an empty list of
    // options.
    const lines = form.map(({ labelVal, labelName, otherContent = [] }) => {
      const options = otherContent.map((choice) => ({ label: choice.labelName, value: choice.labelVal }))
      const answer = textOf({ control: 'selects', label: labelName, options }, values[labelVal])
      if (!answer) throw new Refusal(500, `请填写${labelName}`)
      return `${labelName}：${answer}`
    })
    // Its answer was lost, and it comes again.
    if (profiles(member).has(answerId)) return ok()
    // The mark is what lets a repeat return early above, so the office gets one form for each
    // sheet. The checks before it still apply to a repeat.
    profiles(member).add(answerId)
    sendToOffice(call, member, '智能评测', lines)
    return ok()
  },
}
