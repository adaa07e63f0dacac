import { change, dataOf, endpoint, type Params } from '@/calls'
import { sendOnce, type Outcome } from '@/page'
import type { Id } from '@/utils/ids'
import { questionReads, type QuestionInfo } from './questions'

/** What learners write about single questions: notes for themselves, and questions to the teachers. */

export interface QuestionNoteRow {
  id: Id
  questionId: Id
  content: string
  /** The question's text, as HTML. */
  questionContent?: string
}

export interface QuestionQaRow {
  questionId: Id
  content: string
  /** Who has asked. */
  realName?: string
  /** Both HTML; no reply until a teacher has given one. */
  questionTitle?: string
  replyContent?: string
}

/** What the pages about them are opened with. Without a question they are about all of the learner's. */
export interface QuestionQuery {
  questionId: string
  /** How difficult it is, from 1 to 5. */
  grade: string
  /** The membership that a question to the teachers is taken from. */
  vipId: string
}

/** The newest first; `total` counts them all. */
export const getQuestionNoteList = endpoint<QuestionNoteRow[]>('GET', '/api-pro/exam/user/getQuestionNoteList')
/** With the `id` of a note it changes that one. The same note on the same question is taken once. */
export const editQuestionNote = change('POST', '/api-pro/exam/user/editQuestionNote', { repeats: true })
export const delQuestionNote = change('POST', '/api-pro/exam/user/delQuestionNote', { repeats: true })
export const getQuestionQaList = endpoint<QuestionQaRow[]>('GET', '/api-pro/exam/user/questionQa/myList')

const askTeachers = change('PUT', '/api-pro/exam/user/questionQa/add')

/** Uses up one of the membership's questions. */
export const addQuestionQa = (asked: Params & { memberId: Id; questionId: Id; content: string }): Promise<Outcome> =>
  sendOnce(['questionQa', asked.questionId, asked.content], {
    send: () => askTeachers(asked),
    async look() {
      const { memberId: userId, questionId } = asked
      const rows = await dataOf(getQuestionQaList({ userId, questionId, pageNum: 1, pageSize: 10 }, { quiet: true }))
      return (rows ?? []).filter(({ content }) => content === asked.content).length
    },
  })

/** A single question with its solution. */
export const getQuestionInfoById = endpoint<QuestionInfo>('GET', '/api-pro/exam/paper/getQuestionInfoById', { reads: questionReads, needed: true })

const SHORTEST = 6
export const MOST_CHARACTERS = 300

/** The text as it can be sent; throws what is wrong with it. */
export function sendable(text: string, name = '内容'): string {
  const content = text.trim()
  if (content.length >= SHORTEST) return content
  throw content ? `${name}必须大于${SHORTEST - 1}个字` : `请输入${name}`
}
