/*
 * Runs the routes for notes, questions to teachers and single questions as logged-in sample
 * members. `askerFor` logs someone in and returns a function bound to their token, which the tests
 * use for their calls. `member` and `learner` are created once before the tests, while others log
 * in where they are needed. Within a test the order of calls matters, because lists and counts are
 * read back after the writes that should have changed them.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { ask, logIn, type Answer } from '../../testing'

const USER = '/api-pro/exam/user/'
const NOTE = `POST ${USER}editQuestionNote`
const ASK = `PUT ${USER}questionQa/add`
/** A question of 初级会计实务 on a free paper, and one of 基础会计. */
const QUESTION = 140110003
const LAST_QUESTION = 210003

type Asker = (route: string, data?: object) => Promise<Answer['body']>
const askerFor = async (who: 'subjectMember' | 'bookkeeper' | 'learner' | 'owner'): Promise<Asker> => {
  // The token is taken once, so later calls of the returned function act as the same login.
  const { access_token: token } = await logIn(who)
  return async (route, data = {}) => (await ask(route, data, { token })).body
}

let member: Asker
let learner: Asker
beforeAll(async () => {
  member = await askerFor('subjectMember')
  learner = await askerFor('learner')
})

const contents = async (from: Asker, list: string, data: object = {}): Promise<string[]> =>
  (await from(`GET ${USER}${list}`, data)).rows.map(({ content }: { content: string }) => content)

describe('notes on questions', () => {
  it('takes the same note once, rewrites it by its id, and keeps it from others', async () => {
    const about = { questionId: QUESTION }
    // Three equal sends must all succeed, though the list below may hold the text a single time.
    for (let sent = 0; sent < 3; sent++) expect((await member(NOTE, { ...about, content: '借贷必相等！' })).code).toBe(200)
    expect(await contents(member, 'getQuestionNoteList', about)).toEqual(['借贷必相等！'])
    const [{ id }] = (await member(`GET ${USER}getQuestionNoteList`, about)).rows
    // The route looks the id up in the sender's own notes, so another learner gets 404 and not the
    // member's note.
    expect((await learner(NOTE, { id, content: '别人的笔记不能改' })).code).toBe(404)
    // Deleting answers ok even when nothing matches, so no code is checked here; the member's list
    // further down shows that the note survived.
    await learner(`POST ${USER}delQuestionNote`, { id })
    await member(NOTE, { id, content: '有借必有贷，借贷必相等' })
    expect(await contents(member, 'getQuestionNoteList', about)).toEqual(['有借必有贷，借贷必相等'])
  })

  it.each([
    [5, 500],
    [6, 200],
    [300, 200],
    [301, 500],
  ])('answers a text of %i characters with %i', async (length, code) => {
    // The character is one unit of string length, so `repeat` gives exactly the wanted length. The
    // rows test both sides of both limits: 5 and 6, 300 and 301.
    expect((await learner(NOTE, { questionId: QUESTION, content: '字'.repeat(length) })).code).toBe(code)
  })
})

describe('questions to the teachers', () => {
  it('each uses up one of the membership, but none when it arrives again', async () => {
    const bookkeeper = await askerFor('bookkeeper')
    const { vipId } = (await bookkeeper('GET /api-pro/exam/vip/index', { subjectId: 21 })).data
    const left = async (): Promise<number> => (await bookkeeper('GET /api-pro/exam/vip/getBenefitNum', { code: 'A100', vipId })).data
    expect(await left()).toBe(1)
    const question = { questionId: LAST_QUESTION, content: '这一步为什么这样做？' }
    // The first question spends the one use. The same text again is recognised before a use is
    // asked for, so it passes with 0 left. The third has a new text, is refused, and must not
    // appear in the list.
    expect((await bookkeeper(ASK, question)).code).toBe(200)
    expect(await left()).toBe(0)
    expect((await bookkeeper(ASK, question)).code).toBe(200)
    expect((await bookkeeper(ASK, { ...question, content: '那么下一步又是为什么？' })).msg).toBe('答疑次数已用完')
    expect(await contents(bookkeeper, 'questionQa/myList', { questionId: LAST_QUESTION })).toEqual([question.content])
    expect((await learner(ASK, { questionId: QUESTION, content: '没有会员也能提问吗？' })).code).toBe(500)
  })

  it('have no end for who owns a package with the question', async () => {
    const owner = await askerFor('owner')
    const codes = []
    // The turn number makes the 22 texts differ, otherwise the later ones would pass as repeats
    // and prove nothing about the limit.
    for (let turn = 0; turn < 22; turn++) codes.push((await owner(ASK, { questionId: 110110003, content: `第${turn}个问题想问老师` })).code)
    expect(new Set(codes)).toEqual(new Set([200]))
  })
})

describe('a single question', () => {
  const load = async (from: Asker, questionId: number): Promise<Answer['body']> => from('GET /api-pro/exam/paper/getQuestionInfoById', { questionId })

  it.each(['subjectMember', 'bookkeeper', 'owner'] as const)('opens from every note and question of %s', async (who) => {
    const from = await askerFor(who)
    // `Promise.all` keeps the order of the names: `lists[0]` holds notes and `lists[1]` questions,
    // which the last check relies on.
    const lists = await Promise.all(['getQuestionNoteList', 'questionQa/myList'].map((list) => from(`GET ${USER}${list}`, { pageSize: 50 })))
    for (const { questionId } of lists.flatMap(({ rows }) => rows)) expect((await load(from, questionId)).data.analysis).toBeTruthy()
    // Questions without a reply carry an empty `replyContent`, which the filter drops; one
    // answered sample remains.
    expect(lists[1]!.rows.filter(({ replyContent }: { replyContent: string }) => replyContent)).toHaveLength(1)
  })

  it('stays closed to who has never come across it', async () => {
    // Far behind the last one that any paper asks.
    expect((await load(learner, 140116000)).code).toBe(404)
  })
})
