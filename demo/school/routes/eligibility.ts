/*
 * Serves the conditions for registering for an exam and judges a set of chosen answers against
 * them. Nothing is stored between the two calls: project numbers conditions and answers by
 * position, and judge recomputes those numbers to find what was picked. The two formulas must
 * therefore change together.
 */
import { examConditions, type AnswerPlan, type ExamConditions } from '../../data/eligibility'
import { number, same } from '../../fields'
import { ok, Refusal, type Fields, type Routes } from '../../topic'
import { findMajor } from '../catalogue'

/** A set of conditions goes by its exam's id, and each condition and answer by its place there, from 1 on. */
const project = (projectId: number, { conditions }: ExamConditions) => ({
  projectId,
  conditions: conditions.map(({ name: conditionName, answers }, place) => ({
    conditionId: projectId * 10 + place + 1,
    conditionName,
    type: 1,
    contentList: answers.map(({ name: contentName }, index) => ({ contentId: index + 1, contentName })),
  })),
})

function judge(known: ExamConditions, projectId: number, selects: Fields[]) {
  const picked = known.conditions.map(({ name, answers }, place) => {
    const select = selects.find(({ conditionId }) => same(conditionId, projectId * 10 + place + 1))
    // Answer ids start at 1, so 0 or a number past the end finds nothing and is refused like a
    // missing selection.
    const answer = answers[number(select?.contentId) - 1]
    if (!answer) throw new Refusal(500, `请选择${name}`)
    return { name, answer }
  })
  // One answer can raise the bar for another: the strictest need among all picks applies. If one
  // needs 5, an answer worth 3 years fails, though it would pass where 3 are needed. Answers
  // without years count as Infinity and fail only through their own flag.
  const needed = Math.max(...picked.map(({ answer }) => answer.needs ?? 0))
  const isMet = ({ fails, years = Infinity }: AnswerPlan): boolean => !fails && years >= needed
  const results = picked.map(({ name, answer }) => ({ conditionName: name, contentName: answer.name, pass: isMet(answer) ? 1 : 0 }))
  return { pass: results.every(({ pass }) => pass) ? 1 : 0, results, statement: known.statement, config: known.notes }
}

/** Whether somebody may register for an exam, for anybody who asks. */
export const routes: Routes = {
  // Of some exams the school hasn't written it down.
  'GET /api-pro/exam/project/getProject': (call) => {
    const majorId = findMajor(call.data.specialtyId)?.majorId ?? 0
    const known = examConditions[majorId]
    return ok(known ? project(majorId, known) : null)
  },

  'POST /api-pro/exam/project/applyQuery': (call) => {
    const projectId = number(call.data.projectId)
    const known = examConditions[projectId]
    if (!known) throw new Refusal(500, '请选择考试')
    const { selects } = call.data
    // Null entries must go, since judge destructures each one. Anything but a list counts as no
    // selection, which gets the refusal for the first condition.
    return ok(judge(known, projectId, Array.isArray(selects) ? selects.filter((select) => select && typeof select === 'object') : []))
  },
}
