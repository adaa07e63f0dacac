/*
 * Offers a survey to invited members and passes their answers on to the school's office as lines
 * of text. One record per member holds whether the survey is open and whether it was answered; the
 * first route reads it, the second closes it.
 */
import { textOf } from '../../../src/utils/form-field'
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { questions, survey } from '../../data/survey'
import { same, text } from '../../fields'
import { ok, Refusal, type Fields, type Routes } from '../../topic'
import { sendToOffice } from '../forms'

const invitation = rememberOfMember('survey', ({ surveyed }) => ({ isOpen: Boolean(surveyed), isAnswered: false }))

function entriesIn(answer: unknown): Fields[] {
  try {
    // Valid JSON that isn't a list, such as null or 5, has no `filter` and throws too, so it ends
    // in the same refusal as broken JSON.
    return (JSON.parse(text(answer)) as Fields[]).filter((entry) => entry && typeof entry === 'object')
  } catch {
    throw new Refusal(400, '参数校验失败')
  }
}

/** What the school would like to hear from its learners. */
export const routes: Routes = {
  'GET /api-pro/school/member/surveyCatalogue': (call) => ok(invitation(needMember(call)).isOpen ? survey : null),

  'POST /scrm-api/form/answer/add': (call) => {
    const member = needMember(call)
    const invited = invitation(member)
    // Its answer was lost, and it comes again.
    if (invited.isAnswered) return ok()
    if (!invited.isOpen || !same(call.data.belongId, survey.id)) throw new Refusal(500, '问卷不存在或已结束')
    const entries = entriesIn(call.data.answer)
    // Goes by the questions, not by the entries: lines keep the survey's order, and entries with
    // unknown labels are dropped. An optional question without an answer adds no line.
    const lines = questions.flatMap(({ label = '', required, options }) => {
      const answers = entries
        .filter((entry) => same(entry.label, label))
        .map(({ cascadeText, defaultValue }) => text(cascadeText) || textOf({ control: 'select', label, options: options ?? [] }, defaultValue))
        .filter(Boolean)
      if (required && !answers.length) throw new Refusal(500, `请回答${label}`)
      return answers.length ? `${label} ${answers.join('、')}` : []
    })
    // Comes after every check, so a refused answer leaves the survey open for another try.
    Object.assign(invited, { isOpen: false, isAnswered: true })
    sendToOffice(call, member, survey.surveyName, lines)
    return ok()
  },
}
