/*
 * Drives the question routes the way the app does: start an attempt, read its card, fetch
 * questions, save answers, hand in, read the report. `member` and `learner` are callers bound to a
 * token, logged in once and shared by the tests. The answerId that a start returns links the later
 * calls, and the checks read the body's `code` and `data`. The error book is tried with an account
 * of its own, because its lists have to start empty.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { ask, logIn, signUp, type Answer } from '../../testing'
import { findQuestion } from '../question-bank'

/** What an answer holds, without the way that it came. */
type Data = Answer['body']

const EXAM = '/api-pro/exam/'
const FREE = 1401101
const BY_MEMBERSHIP = 1401102
const MINUTE_PAPER = 1401105
const LARGE = 1401108

/**
 * The token is bound first, so one caller serves many requests. A route is written as method, one
 * blank and path; anything after a second blank would be dropped by the split.
 */
const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> => {
    const [method, path] = route.split(' ')
    return (await ask(`${method} ${EXAM}${path}`, data, { token })).body
  }

/**
 * Both are filled in `beforeAll`, so they can be used inside tests but not while a `describe` body
 * is being collected.
 */
let member: ReturnType<typeof asker>
let learner: ReturnType<typeof asker>
beforeAll(async () => {
  member = asker((await logIn('subjectMember')).access_token)
  learner = asker((await logIn('learner')).access_token)
})

/**
 * `more` is spread last and so overrides the defaults, as with `{ examType: 1 }`. String() also
 * turns missing data into the text 'undefined', so a refused start shows up only in the checks
 * that follow.
 */
const begin = async (from: typeof member, paperId: number, more: object = {}): Promise<string> =>
  String((await from('POST paper/startAnswer', { paperId, paperType: 2, examType: 0, ...more })).data)

/**
 * Flattens the card's groups into one list in card order, which the slices by position below rely
 * on.
 */
const cells = (card: Data): Data[] => card.items.flatMap(({ questionItems }: Data) => questionItems)

describe('an attempt', () => {
  it('has all eight types of questions, whose solutions are right by the rules', async () => {
    const answerId = await begin(learner, FREE)
    expect(answerId).toMatch(/^\d{15}$/)
    const { data: card } = await learner('GET paper/getAnswerCard', { answerId, examType: 'test' })
    const ids = cells(card).map(({ questionId }) => questionId)
    const { data: questions } = await learner('GET paper/getQuestions', { answerId, ids: ids.join() })
    expect(new Set(questions.map(({ questionType }: Data) => questionType))).toEqual(new Set([1, 2, 3, 4, 5, 6, 7, 8]))

    // A question with parts is replaced by its parts, since the route takes no answer for a
    // question that has parts itself.
    const answers = questions
      .flatMap((question: Data) => question.questions ?? [question])
      .map(({ id, rightAnswer }: Data) => ({ questionId: id, answer: rightAnswer, time: Date.now() }))
    const { data: saved } = await learner('POST paper/saveAnswers', { answerId, answerTime: 90, answers })
    // Comparing sets asks that each result be 1, and fails as well if no answer came back at all.
    expect(new Set(saved.answers.map(({ result }: Data) => result))).toEqual(new Set([1]))
    // The app's own score of 0 is sent on purpose: the report must still show the full paper
    // score, while the 90 seconds from the save do count.
    await learner('POST paper/paperSubmit', { answerId, isEnd: 1, answerScore: 0 })
    const { data: report } = await learner(`GET paper/getReport/${answerId}`)
    expect(report).toMatchObject({ rightNum: ids.length, notNum: 0, answerScore: report.paperScore, answerTime: 90 })
  })

  it('keeps the first answer in practice, and the newest in an exam, which tells no results', async () => {
    // Each row holds the examType, the result that a first answer gets, and which answer survives.
    // In practice a wrong answer is told as 3; in an exam it comes back as 4, which says only that
    // there is an answer.
    for (const [examType, result, kept] of [
      [0, 3, 'first'],
      [1, 4, 'newest'],
    ] as const) {
      const answerId = await begin(member, FREE, { examType })
      const { data: card } = await member('GET paper/getAnswerCard', { answerId })
      const [{ id, rightAnswer }] = card.questions
      expect(Boolean(rightAnswer)).toBe(!examType)
      // An exam card has no rightAnswer, so this yields 'A' there and `newest` is 'B'. In practice
      // with 'A' as the right answer it is 'B' and `newest` is 'A', so even a right second answer
      // must not replace the first.
      const wrong = ['A', 'B', 'C', 'D'].find((key) => key !== rightAnswer?.[0])!
      const newest = wrong === 'A' ? 'B' : 'A'
      const time = Date.now() - 1000
      const save = async (answer: string, at: number) =>
        (await member('POST paper/saveAnswers', { answerId, answers: [{ questionId: id, answer: [answer], time: at }] })).data
          .answers[0]
      expect(await save(wrong, time)).toEqual({ questionId: id, answer: [wrong], result })
      expect((await save(newest, time + 500)).answer).toEqual([kept === 'first' ? wrong : newest])
      // The first answer arrives again with its old time. An exam has to go by the time of
      // answering, not by arrival, or this repeat would undo the newer one.
      expect((await save(wrong, time)).answer).toEqual([kept === 'first' ? wrong : newest])
    }
  })

  it('says how a text was marked in an exam, and what it lacked; in practice the learner knows', async () => {
    // Returns what follows the heading 判分说明 in the analysis, or undefined if the heading is
    // absent, because the split then has one piece only.
    const analysisAfter = async (examType: number, result?: number): Promise<string> => {
      const answerId = await begin(learner, FREE, { examType })
      const ids = cells((await learner('GET paper/getAnswerCard', { answerId })).data).map(({ questionId }) => questionId)
      const textId = ids.find((id) => findQuestion(id)!.type === 5)!
      const { keyWords } = findQuestion(textId)!
      // Answers count only for questions that the learner has been shown, so the text question is
      // fetched before it is answered.
      await learner('GET paper/getQuestions', { answerId, ids: textId })
      // An entry of keyWords may be one word or a list of alternatives; wrapping and flattening
      // gives a list either way. Only this one word goes into the answer, so the others can be
      // reported as lacking.
      const [found] = [keyWords![0]!].flat()
      await learner('POST paper/saveAnswers', { answerId, answers: [{ questionId: textId, answer: [`先写${found}`], result, time: Date.now() }] })
      await learner('POST paper/paperSubmit', { answerId })
      return (await learner('GET paper/getQuestions', { answerId, ids: textId })).data[0].analysis.split('判分说明')[1]
    }
    expect(await analysisAfter(1)).toMatch(/您的答案缺少“.+”/)
    expect(await analysisAfter(0, 2)).toBeUndefined()
  })

  it('begins once, however often its start arrives, and takes nothing after its end', async () => {
    const answerId = await begin(member, MINUTE_PAPER, { examType: 0 })
    // The second start asks for another examType and still gets the open, unanswered attempt, so a
    // start repeated after a lost reply does no harm.
    expect(await begin(member, MINUTE_PAPER, { examType: 1 })).toBe(answerId)
    const { data: card } = await member('GET paper/getAnswerCard', { answerId })
    expect(card).toMatchObject({ examTime: 1, isClosed: 0 })
    await member('POST paper/paperSubmit', { answerId })
    const answers = [{ questionId: card.questionId, answer: ['A'], time: Date.now() }]
    // The late answer is not stored. The reply shows what is held instead, an empty answer with
    // result 0, and tells the app that the attempt is closed.
    expect((await member('POST paper/saveAnswers', { answerId, answers })).data).toEqual({
      isClosed: 1,
      answers: [{ questionId: card.questionId, answer: [], result: 0 }],
    })
    expect(await begin(member, MINUTE_PAPER)).not.toBe(answerId)
  })

  it('with 2,000 questions has as many different ones', async () => {
    const answerId = await begin(learner, LARGE)
    const { data: card } = await learner('GET paper/getAnswerCard', { answerId })
    const ids = cells(card).map(({ questionId }) => questionId)
    expect(new Set(ids).size).toBe(2000)
    // The card brings just a few questions along; the app fetches the others by id.
    expect(card.questions.length).toBeLessThan(20)
    const { data: questions } = await learner('GET paper/getQuestions', { answerId, ids: ids.slice(1700, 1760).join() })
    // Sixty ids are sent and fifty questions come back, as one call is cut to fifty. Numbers count
    // from 1, so position 1700 is question 1701 and the last one is 1750.
    expect(questions.map(({ number }: Data) => number)).toEqual(Array.from({ length: 50 }, (_, place) => 1701 + place))
  })
})

describe('questions', () => {
  it('are kept back from those who may not have them', async () => {
    const { rows } = { rows: (await member('GET user/getExamHis', { paperType: 1 })).rows as Data[] }
    const { answerId } = rows.find(({ isEnd }) => !isEnd)
    const { data: card } = await member('GET paper/getAnswerCard', { answerId, examType: 'chapter' })
    const ids = cells(card).map(({ questionId }) => questionId)
    expect(ids).toHaveLength(10)
    // All ten ids are asked for, but the reply holds the first three. The others are left out
    // without an error, so the app must not expect one question for each id.
    expect((await member('GET paper/getQuestions', { answerId, ids: ids.join() })).data.map(({ id }: Data) => id)).toEqual(
      ids.slice(0, 3),
    )

    expect((await learner('POST paper/startAnswer', { paperId: BY_MEMBERSHIP })).code).toBe(403)
    // An attempt is looked up in the caller's own practice, so somebody else's id gives 404, just
    // like one that does not exist.
    expect((await learner('GET paper/getQuestions', { answerId, ids: ids.join() })).code).toBe(404)
    expect((await learner('POST paper/saveAnswers', { answerId, answers: [] })).code).toBe(404)
  })

  it.each(['owner', 'reviewer', 'bookkeeper'] as const)('of %s that are cleared were answered rightly at last, and open errors were not', async (who) => {
    const reader = asker((await logIn(who)).access_token)
    const resultsOf = async (type: string): Promise<number[]> =>
      cells((await reader('GET user/getMyQuestionCard', { type, lookAnalysis: 'true' })).data).map(({ result }) => result)
    // Equality with the set of 1 also demands that the cleared list is not empty, whereas the next
    // check would pass with no open errors.
    expect(new Set(await resultsOf('myAllError'))).toEqual(new Set([1]))
    expect(await resultsOf('error')).not.toContain(1)
  })

  it('leave the error book when they are right, and come back', async () => {
    const someone = asker((await signUp('13600000016')).access_token)
    const answerId = await begin(someone, FREE)
    const { data: card } = await someone('GET paper/getAnswerCard', { answerId })
    const [{ id, rightAnswer }] = card.questions
    const wrong = [rightAnswer[0] === 'A' ? 'B' : 'A']
    const idsOf = async (type: string) =>
      cells((await someone('GET user/getMyQuestionCard', { type, subjectId: 14011 })).data).map(({ questionId }) => questionId)
    // `of` decides where the answer goes: an answerId means the attempt, a type means one of the
    // learner's lists.
    const give = (of: object, answer: string[], time: number) =>
      someone('POST paper/saveAnswers', { ...of, answers: [{ questionId: id, answer, time }] })
    // All times are counted back from here, so none lies in the future and their order does not
    // depend on how fast the requests run.
    const now = Date.now()
    await give({ answerId }, wrong, now - 5000)
    expect([await idsOf('error'), await idsOf('myAllError')]).toEqual([[id], []])
    await give({ type: 'error' }, rightAnswer, now - 4000)
    expect([await idsOf('error'), await idsOf('myAllError')]).toEqual([[], [id]])
    await give({ type: 'myAllError' }, wrong, now - 3000)
    // It has been given before the wrong one, on a phone without a network.
    await give({ type: 'error' }, rightAnswer, now - 3500)
    // The right answer arrived last but was given at -3500, before the wrong one at -3000, so the
    // question stays in the error book.
    expect([await idsOf('error'), await idsOf('myAllError')]).toEqual([[id], []])
    const { data: review } = await someone('GET user/getMyQuestionCard', { type: 'error', subjectId: 14011, lookAnalysis: 'true' })
    expect(cells(review)[0]).toMatchObject({ questionId: id, result: 3 })
  })
})
