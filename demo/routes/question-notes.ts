/*
 * Lists a learner's notes together with the title of the question that each belongs to. The notes
 * are made up from the membership's subjects and then narrowed by major and question.
 */
import { needMember } from '../access'
import { findMajor } from '../catalogue'
import { same, text } from '../fields'
import { rememberOfMember } from '../members'
import { majorOfSubject } from '../papers'
import { bankOf, findQuestion } from '../question-bank'
import { page, type Routes } from '../topic'

interface Note {
  id: number
  questionId: number
  content: string
}

const remarks = ['先看清题目问的是“正确”还是“错误”。', '这个数字总是记混，考前再看一遍。', '老师讲过类似的例题。']

/** Who has a membership has practised already. The newest first. */
const notesOf = rememberOfMember('question notes', ({ membership }): Note[] => {
  const subjects = membership?.subjects.slice(0, 2) ?? []
  // The first subject gives up to two questions and the second up to one. That makes three at
  // most, as many as there are remarks; taking more would leave notes without content.
  const questions = subjects.flatMap((subjectId, place) => bankOf(subjectId).questions.slice(0, 2 - place))
  return questions.map((question, place) => ({ id: place + 1, questionId: question.id, content: remarks[place]! }))
})

/** What a learner has written down beside a question. */
export const routes: Routes = {
  'GET /api-pro/exam/user/getQuestionNoteList': (call) => {
    const { questionId, specialtyId } = call.data
    // The question is joined only for filtering and for its title, and is dropped from the row
    // again. A blank filter keeps all notes.
    const rows = notesOf(needMember(call))
      .map((note) => ({ ...note, question: findQuestion(note.questionId)! }))
      .filter(({ question }) => !text(specialtyId) || majorOfSubject(question.subjectId) === findMajor(specialtyId))
      .filter((note) => !text(questionId) || same(note.questionId, questionId))
      .map(({ question, ...note }) => ({ ...note, questionContent: question.title }))
    return page(call, rows)
  },
}
