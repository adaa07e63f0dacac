/*
 * Serves a school's help: grouped questions, the hot ones, and one question with its full answer.
 * The groups are built once at load and shared by all calls; each request filters them for its
 * school through typesFor, which every route goes through.
 */
import { helpTypes, WITHOUT_HELP } from '../../data/help'
import { same } from '../../fields'
import { ok, type Call, type Routes } from '../../topic'
import { schoolOf } from '../catalogue'

/**
 * Ids come from places in the full list, before any filtering, so a question has the same id at
 * every school: the second of the third group is 302.
 */
const types = helpTypes.map(({ name: typeName, picture, questions }, place) => ({
  helpTypeId: place + 1,
  typeName,
  typePic: picture ? `/static/images/${picture}.svg` : '',
  questions: questions.map(({ title, answer, picture, hot, officialAccount }, index) => ({
    hot,
    officialAccount,
    title,
    helpTypeId: place + 1,
    helpId: (place + 1) * 100 + index + 1,
    remark: answer.map((words) => `<p>${words}</p>`).join('') + (picture ? `<p><img src="/static/images/${picture}.svg" alt=""></p>` : ''),
  })),
}))

type Question = (typeof types)[number]['questions'][number]

function typesFor(call: Call): typeof types {
  const { id, hasOfficialAccount } = schoolOf(call)
  if (id === WITHOUT_HELP) return []
  // Copies each group instead of changing the shared one. A group stays listed even when no
  // question is left in it.
  return types.map((type) => ({ ...type, questions: type.questions.filter(({ officialAccount }) => !officialAccount || hasOfficialAccount) }))
}

const questionsFor = (call: Call): Question[] => typesFor(call).flatMap(({ questions }) => questions)
const listed = ({ helpId, helpTypeId, title }: Question) => ({ helpId, helpTypeId, title })

export const routes: Routes = {
  'GET /api-pro/school/org/help/list': (call) => ok(typesFor(call).map(({ questions, ...type }) => ({ ...type, orgHelpList: questions.map(listed) }))),

  'GET /api-pro/school/org/help/hotList': (call) =>
    ok(
      questionsFor(call)
        .filter(({ hot }) => hot)
        .map(listed),
    ),

  'GET /api-pro/school/org/help/selectByHelpId': (call) => {
    // Searching the filtered questions means that one hidden from this school answers null, even
    // by its id.
    const question = questionsFor(call).find(({ helpId }) => same(helpId, call.data.helpId))
    return ok(question ? { ...listed(question), remark: question.remark } : null)
  },
}
