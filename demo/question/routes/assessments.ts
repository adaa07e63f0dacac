import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { needMember } from '../../account/access'
import { number } from '../../fields'
import { ok, type Routes } from '../../topic'
import { latestAttempt } from '../attempts'
import { papersOf, questionsIn, scoreOf } from '../papers'
import { practiceOf } from '../practised'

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
  { labelVal: 'date', labelName: '计划参加考试的日期', type: 2 },
]

/** The smart assessment. */
export const routes: Routes = {
  'GET /api-pro/exam/eval/getEval': (call) => {
    const practice = practiceOf(needMember(call))
    const subjectId = number(call.data.subjectId)
    const paper = papersOf(subjectId).find(({ paperType }) => paperType === PAPER_TYPE.assessment)
    if (!paper) return ok(null)
    // A subject can be assessed once, and the second one of each exam not any more.
    const hasTry = subjectId % 10 !== 2 && !latestAttempt(practice, paper.id, paper.paperType)?.handIn
    return ok({
      id: paper.id * 10,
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
}
