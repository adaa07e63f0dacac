/*
 * Keeps two lists per member, notes and questions to teachers, and serves them with the question
 * that they are about. Both lists hold the same kind of row, so filling, searching, adding and the
 * check for repeats are shared helpers that work on the remembered arrays in place. Writing runs
 * through `metQuestion`, which finds the question for this member, and `contentIn`, which checks
 * the text. A question to the teachers must also pass the check for an owned package or a
 * remaining use before it is stored.
 */
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import type { Person } from '../../data/members'
import { same, text } from '../../fields'
import { majorOfSubject } from '../../school/catalogue'
import { ok, oneOf, page, Refusal, type Fields, type Routes } from '../../topic'
import { secretsOf } from '../attempts'
import { ownsPackageOf, takeUse } from '../memberships'
import { metQuestion } from '../met-questions'
import { practiceOf } from '../own-practice'
import { bankOf, findQuestion } from '../question-bank'
import { questionRecord } from '../question-records'

interface Remark {
  id: number
  questionId: number
  content: string
}

interface Asked extends Remark {
  /** HTML. */
  reply?: string
}

/** Two on questions of their first subject and one of the next. Who has a membership has practised already. */
function earlier<Written extends object>({ membership }: Partial<Person>, written: Written[]): (Written & Pick<Remark, 'id' | 'questionId'>)[] {
  // Without a membership there are no subjects, so the lists begin empty.
  const subjects = membership?.subjects.slice(0, 2) ?? []
  // Place 0 takes 2 questions and place 1 takes 1, which makes at most three. A single subject
  // gives two.
  const questions = subjects.flatMap((subjectId, place) => bankOf(subjectId).questions.slice(0, 2 - place))
  // Ids count from 1 in list order. `written` needs an entry for each question chosen, so three
  // texts are enough.
  return questions.map((question, place) => ({ id: place + 1, questionId: question.id, ...written[place]! }))
}

/** The newest first; so are the questions. */
const notesOf = rememberOfMember('question notes', (person): Remark[] =>
  earlier(person, [{ content: '先看清题目问的是“正确”还是“错误”。' }, { content: '这个数字总是记混，考前再看一遍。' }, { content: '老师讲过类似的例题。' }]),
)

/**
 * Remembered apart from the notes, so ids of the two lists may coincide. The second sample is the
 * one with a reply.
 */
const askedBy = rememberOfMember('questions to teachers', (person): Asked[] =>
  earlier(person, [
    { content: '其他几个选项错在哪里？' },
    {
      content: '这个知识点每年都会考吗？',
      reply: '<p>几乎每年都考，多以选择题出现。</p><p>先记住教材里的<b>定义</b>，再把近三年的真题各做一遍。</p>',
    },
    { content: '考试时遇到这类题，有没有更快的判断方法？' },
  ]),
)

const SHORTEST = 6
const LONGEST = 300

function contentIn({ content }: Fields): string {
  // Trimmed before it is counted and stored, so blanks around a text neither help it reach the
  // minimum nor make a repeat look new.
  const written = text(content).trim()
  // Both limits are allowed: 6 and 300 pass, 5 and 301 are refused.
  if (written.length < SHORTEST || written.length > LONGEST) throw new Refusal(500, `请输入${SHORTEST}到${LONGEST}个字`)
  return written
}

/** What was sent again because its answer got lost on the way is there already. */
const isKnown = (remarks: Remark[], { questionId, content }: Omit<Remark, 'id'>): boolean =>
  remarks.some((remark) => remark.questionId === questionId && remark.content === content)

function add(remarks: Remark[], remark: Omit<Remark, 'id'>): void {
  // The 0 makes the first id of an empty list 1. With samples 1, 2 and 3 the new row gets 4 and
  // goes to the front, so ids don't follow the order of the list.
  remarks.unshift({ id: Math.max(0, ...remarks.map(({ id }) => id)) + 1, ...remark })
}

/**
 * An empty or absent `questionId` keeps all rows.
 */
const about = <Row extends Remark>(remarks: Row[], questionId: unknown): Row[] =>
  remarks.filter((remark) => !text(questionId) || same(remark.questionId, questionId))

/**
 * Relies on stored ids belonging to known questions; an unknown one would throw here.
 */
const titleOf = ({ questionId }: Remark): string => findQuestion(questionId)!.title

/** What learners write about single questions: notes for themselves, and questions to the teachers. */
export const routes: Routes = {
  'GET /api-pro/exam/user/getQuestionNoteList': (call) => {
    const notes = about(notesOf(needMember(call)), call.data.questionId)
    return page(
      call,
      notes.map((note) => ({ ...note, questionContent: titleOf(note) })),
    )
  },

  // With the id of a note its text changes.
  'POST /api-pro/exam/user/editQuestionNote': (call) => {
    const member = needMember(call)
    const notes = notesOf(member)
    // Checked before the id is looked at, so a text of wrong length is refused both for a new note
    // and for a rewritten one.
    const content = contentIn(call.data)
    if (text(call.data.id)) {
      const note = oneOf(notes, call.data.id, '笔记不存在')
      // `note` is the object inside the remembered list, so the assignment is enough to store the
      // change. Its place and its question stay as they were.
      note.content = content
      return ok()
    }
    // Takes the id from the question found, not from the request, so that the strict comparison in
    // `isKnown` meets numbers on both sides.
    const note = { questionId: metQuestion(member, call.data.questionId).id, content }
    if (!isKnown(notes, note)) add(notes, note)
    return ok()
  },

  'POST /api-pro/exam/user/delQuestionNote': (call) => {
    const notes = notesOf(needMember(call))
    const place = notes.findIndex(({ id }) => same(id, call.data.id))
    // An unknown id gives -1, and `splice(-1, 1)` would remove the last note. With the check,
    // deleting twice does no harm.
    if (place >= 0) notes.splice(place, 1)
    return ok()
  },

  'GET /api-pro/exam/user/questionQa/myList': (call) => {
    const member = needMember(call)
    const { questionId, subjectId } = call.data
    const rows = about(askedBy(member), questionId)
      .filter((asked) => !text(subjectId) || same(findQuestion(asked.questionId)!.subjectId, subjectId))
      .map(({ reply = '', ...asked }) => ({ ...asked, realName: member.nickname, questionTitle: titleOf(asked), replyContent: reply }))
    return page(call, rows)
  },

  'PUT /api-pro/exam/user/questionQa/add': (call) => {
    const member = needMember(call)
    const { id: questionId, subjectId } = metQuestion(member, call.data.questionId)
    const question = { questionId, content: contentIn(call.data) }
    const asked = askedBy(member)
    // Must come before the use is taken, or a repeated request would cost a second one.
    if (isKnown(asked, question)) return ok()
    // For owners of a package `&&` stops before `takeUse`, so nothing is deducted. The question
    // and its text were checked above, so a refusal there costs no use either.
    if (!ownsPackageOf(member, majorOfSubject(subjectId)?.majorId) && !takeUse(member, subjectId, 'A100')) {
      throw new Refusal(500, '答疑次数已用完')
    }
    add(asked, question)
    return ok()
  },

  'GET /api-pro/exam/paper/getQuestionInfoById': (call) => {
    const member = needMember(call)
    const practice = practiceOf(member)
    // Refuses a question that this member hasn't met, before anything of it goes into the answer.
    const question = metQuestion(member, call.data.questionId)
    return ok(
      questionRecord(question, {
        number: 1,
        // Looks up the learner's latest answers by id.
        given: (id) => practice.latest.get(id),
        isSolved: !secretsOf(practice).has(question),
        isStar: Boolean(practice.stars.get(question.id)),
      }),
    )
  },
}
