import { change, endpoint, type EndpointCall, type Params } from '@/calls'
import { sendOnce } from '@/page'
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
export const delQuestionNote = change('POST', '/api-pro/exam/user/delQuestionNote', { repeats: true })
export const getQuestionQaList = endpoint<QuestionQaRow[]>('GET', '/api-pro/exam/user/questionQa/myList')

type Written = Params & { memberId: Id; questionId: Id; content: string }

/** Goes out once: after a lost answer the newest rows tell whether it has arrived. */
const writing =
  (name: string, send: (written: Written) => Promise<unknown>, list: EndpointCall<{ content: string }[]>) =>
  (written: Written): Promise<void> =>
    sendOnce([name, written.questionId, written.content], {
      send: () => send(written),
      async look() {
        const { memberId: userId, questionId } = written
        const rows = await list({ userId, questionId, pageNum: 1, pageSize: 10 }, { noLoading: true })
        return (rows ?? []).filter(({ content }) => content === written.content).length
      },
    })

const saveNote = change('POST', '/api-pro/exam/user/editQuestionNote')
const addNote = writing('questionNote', saveNote, getQuestionNoteList)
/** With the `id` of a note it changes that one. */
export const editQuestionNote = (note: Written & { id?: Id }): Promise<unknown> => (note.id ? saveNote(note, { once: false }) : addNote(note))

const postError = change('POST', '/api-pro/exam/user/questionError')
/** What is wrong with a question. */
export const reportError = (error: { questionId: Id; content: string }): Promise<void> =>
  sendOnce(['questionError', error.questionId], { send: () => postError(error), content: error, maybe: '纠错可能已提交' })

/** Uses up one of the membership's questions. */
export const addQuestionQa = writing('questionQa', change('PUT', '/api-pro/exam/user/questionQa/add'), getQuestionQaList)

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
