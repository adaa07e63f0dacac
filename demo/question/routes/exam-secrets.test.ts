/*
 * Drives the question routes as freshly made learners, and checks what an exam gives away while it
 * is being sat. Most tests begin the exam, fetch its card or a question so that its clock runs,
 * then answer the same questions in practice and compare what the routes tell. Each learner is a
 * new account modelled on a known person, so two of them start alike and any difference comes from
 * the answers given. The date is faked and moves by `pass` alone, which makes spent time and the
 * order of answers exact.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { addPersonLike, members } from '../../account/members'
import { PASSWORD, type Who } from '../../data/members'
import { ask, askToken, memory, type Answer } from '../../testing'
import { findPaper, questionsIn } from '../papers'
import { findQuestion, type Question } from '../question-bank'

type Data = Answer['body']

const MINUTE = 60_000
const SUBJECT = 11011
const EXAM = 1101124
/**
 * Holds questions of EXAM too. The tests lean on this: the same question is answered here in
 * practice while the exam is open.
 */
const SEQUENTIAL = 1101120

/**
 * Binds a token, so that a test can speak for several learners in turn; without one the calls are
 * a stranger's. Only the first space is replaced: 'GET paper/getReport/5' becomes 'GET
 * /api-pro/exam/paper/getReport/5'. The whole body is returned, because some tests look at `code`
 * and others at `data`.
 */
const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> =>
    (await ask(route.replace(' ', ' /api-pro/exam/'), data, { token })).body
type Asker = ReturnType<typeof asker>

/** Somebody of their own for each test. */
async function personLike(who: Who): Promise<Asker> {
  // The account must be among the members before the login asks for its token.
  const { account: userName } = addPersonLike(members({ memory }), who)
  return asker((await askToken({ grant_type: 'password', userName, password: PASSWORD })).access_token)
}

/**
 * Gives the id of the attempt, which later calls pass as `answerId`. The timing id is derived from
 * the paper, 50_000_000 + 1101124 = 51101124 for EXAM. Beginning alone does not start an exam's
 * clock; its first card or question does.
 */
const begin = async (from: Asker, paperId: number, paperType: number, more: object = {}): Promise<string> =>
  (await from('POST paper/startAnswer', { paperId, paperType, timingId: 50_000_000 + paperId, ...more })).data

/**
 * `of` says where the answer belongs, either `{ answerId }` for an attempt or `{ type }` for a
 * list such as the error book. `more` goes into the answer itself and comes last, so a `time` in
 * it replaces the present one.
 */
const save = async (from: Asker, of: object, { id }: Question, answer: string[], more: object = {}): Promise<Data> =>
  (await from('POST paper/saveAnswers', { ...of, answers: [{ questionId: id, answer, time: Date.now(), ...more }] })).data

const cells = (card: Data): Data[] => card.items.flatMap(({ questionItems }: Data) => questionItems)

const examPaper = findPaper(EXAM)!
const asked = questionsIn(examPaper)
const single = asked.find(({ type, video }) => type === 1 && !video)!
/**
 * The first of A and B that isn't right: 'B' where A is right, 'A' where C is. A question with
 * both among its right answers would give undefined, so the callers pass questions of type 1.
 */
const wrongFor = ({ right }: Question): string[] => [['A', 'B'].find((key) => !right!.includes(key))!]

const pass = (minutes: number): void => void vi.setSystemTime(Date.now() + minutes * MINUTE)
// Only Date is faked. Real timers and promises go on, so requests still finish, while the time of
// day stands still until a test calls `pass`.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
/**
 * Kept because a test overwrites the period on the very paper object that the routes read; without
 * putting it back, the tests after it would find the exam over.
 */
const { period } = examPaper
afterEach(() => {
  examPaper.period = period
  vi.useRealTimers()
})

it('nobody reads the questions of an exam in the list of frequent errors', async () => {
  expect((await (await personLike('owner'))('GET paper/errorQuestion', { paperId: EXAM })).code).toBe(404)
})

describe('the clock of an exam', () => {
  // The rows are the ways to get at a question: by card or by question, through the attempt or
  // through the paper. Their data are functions, since the attempt's id is known only once the
  // test has begun it.
  it.each([
    ['GET paper/getAnswerCard', (answerId: string) => ({ answerId })],
    ['GET paper/getAnswerCard', () => ({ paperKnowId: EXAM })],
    ['GET paper/getQuestions', (answerId: string) => ({ answerId, ids: single.id })],
    ['GET paper/getQuestions', () => ({ paperId: EXAM, ids: single.id })],
  ])('runs from the first question on, also when %s gives it out', async (route, data) => {
    const owner = await personLike('owner')
    const answerId = await begin(owner, EXAM, 9)
    const elsewhere = await begin(owner, SEQUENTIAL, 15)
    // The exam is begun, but none of its questions has been given out, so practice still shows the
    // right answer.
    expect((await owner('GET paper/getQuestions', { answerId: elsewhere, ids: single.id })).data[0]).toHaveProperty('rightAnswer')
    // An answer that comes before the questions were given out isn't kept, and the next line shows
    // that the exam can't be handed in yet either.
    expect(await save(owner, { answerId }, single, ['A'])).toMatchObject({ answers: [{ answer: [], result: 0 }] })
    expect((await owner('POST paper/paperSubmit', { answerId })).code).toBe(403)
    pass(5)
    expect(JSON.stringify(await owner(route, data(answerId)))).toContain(single.title)
    pass(10)
    // Ten minutes are 600 seconds. The five before the first question don't count, or this would
    // be 900.
    expect((await owner('GET paper/getAnswerCard', { answerId })).data).toMatchObject({ answerTime: 600 })
    // Ten minutes were used already, so this goes ten minutes beyond the time allowed and the
    // answer below comes too late.
    pass(examPaper.suggestTime)
    expect(await save(owner, { answerId }, single, ['A'])).toMatchObject({ isClosed: 1, answers: [{ answer: [] }] })
  })

  it('can’t be started before the learner’s exam, nor after its end', async () => {
    const owner = await personLike('owner')
    expect(await owner('GET paper/getAnswerCard', { paperKnowId: EXAM })).toMatchObject({ code: 403 })
    const answerId = await begin(owner, EXAM, 9)
    // The attempt was begun in time but had no question given out. Once the period is over, the
    // card is refused, while the questions come back as an empty list.
    examPaper.period = [[-3, '09:00'], [-1, '21:00']]
    expect(await owner('GET paper/getAnswerCard', { answerId })).toMatchObject({ code: 403 })
    expect((await owner('GET paper/getQuestions', { answerId, ids: single.id })).data).toEqual([])
  })
})

describe('while an exam is being sat', () => {
  /** All that a learner, or a stranger with the link to their report, can ask for. */
  async function everythingToldTo(learner: Asker, { id: ids, point, right }: Question, answerIds: string[]): Promise<string[]> {
    // One set of fields for all the routes. The page size is large so that no difference hides on
    // a second page.
    const about = { subjectId: SUBJECT, specialtyId: 1101, majorId: 1101, pageSize: 1000 }
    const calls: [string, object][] = [
      ...answerIds.flatMap((answerId): [string, object][] => [
        ['GET paper/getAnswerCard', { answerId }],
        ['GET paper/getQuestions', { answerId, ids }],
        [`GET paper/getReport/${answerId}`, {}],
      ]),
      ...['error', 'myAllError', 'star'].flatMap((type): [string, object][] => [
        ['GET user/getMyQuestionPage', { ...about, type }],
        ['GET user/getMyQuestionCard', { ...about, type, lookAnalysis: 'true' }],
        ['GET paper/getQuestions', { type, ids, lookAnalysis: 'true' }],
        ['POST user/getMyQuestionKnowledgeStatistics', { ...about, type }],
        ['POST user/createTemp', { ...about, type }],
        ['POST paper/saveAnswers', { type, answers: [{ questionId: ids, answer: right, time: 1 }] }],
      ]),
      ['POST user/getErrorCount', about],
      ['GET user/getExamHis', about],
      ['GET user/getQuestionData', about],
      ['GET paper/getPaperList', { ...about, paperType: 2 }],
      [`GET paper/getPaperInfo/${SEQUENTIAL}`, {}],
      [`GET paper/order/${SUBJECT}`, {}],
      ['GET know/KnowledgeRecord/1101', about],
      ['GET know/getKnowList', { ...about, knowledgeId: point.parent?.id ?? '' }],
      ['POST everyday/getData', about],
    ]
    const told: string[] = []
    // One after the other, as some of these calls write. Both learners send the same calls in the
    // same order, even the same right answer, so the writes can't make them differ.
    for (const [route, data] of calls) {
      // What the learners answered differs on purpose, so every `answer` field is dropped before
      // comparing. The results stay in, for these are what must not differ.
      const answer = JSON.stringify(await learner(route, data), (key, value) => (key === 'answer' ? undefined : value))
      told.push(`${route} ${answer}`)
    }
    for (const answerId of answerIds) told.push(JSON.stringify(await asker()(`GET paper/getReport/${answerId}`)))
    // Ids of attempts differ between two learners as well; each run of 15 digits becomes the same
    // word.
    return told.map((answer) => answer.replace(/\d{15}/g, 'id'))
  }

  it.each([
    ['that is new to them', false],
    ['of their error book', true],
  ])('no call tells whether a question %s was answered right elsewhere, and afterwards all do', async (_, isKnown) => {
    const [lucky, unlucky] = [await personLike('owner'), await personLike('owner')]
    const listed = async (type: string): Promise<number[]> =>
      (await lucky('GET user/getMyQuestionPage', { type, subjectId: SUBJECT, pageSize: 1000 })).rows.map(({ questionId }: Data) => questionId)
    // For a known question the error book alone is listed. For a new one all three lists are, and
    // the search below takes a question that is in none of them.
    const known = isKnown ? await listed('error') : [...(await listed('error')), ...(await listed('myAllError')), ...(await listed('star'))]
    const question = asked.find(({ id, type }) => type === 1 && known.includes(id) === isKnown)!
    const sit = async (learner: Asker, answer: string[]) => {
      const exam = await begin(learner, EXAM, 9)
      // Starts the exam's clock. Without it practice would tell the right answer at once, and
      // there would be nothing to hold back.
      await learner('GET paper/getAnswerCard', { answerId: exam })
      const practised = [await begin(learner, SEQUENTIAL, 15), await begin(learner, question.point.id, 1)]
      for (const answerId of practised) {
        await learner('GET paper/getQuestions', { answerId, ids: question.id })
        // Result 4 comes for the right and for the wrong answer alike: it is stored, but not
        // judged for the learner.
        expect(await save(learner, { answerId }, question, answer)).toMatchObject({ answers: [{ answer, result: 4 }] })
        await learner('POST paper/paperSubmit', { answerId })
      }
      return { exam, practised }
    }
    const [right, wrong] = [await sit(lucky, question.right!), await sit(unlucky, wrongFor(question))]
    const toLucky = await everythingToldTo(lucky, question, right.practised)
    expect(toLucky).toEqual(await everythingToldTo(unlucky, question, wrong.practised))
    // Two lists of refusals would be equal, too. Of the 35 calls, 33 by the learner and 2 by a
    // stranger, at least 26 must have succeeded.
    expect(toLucky.filter((told) => told.includes('"code":200')).length).toBeGreaterThan(25)

    const errors = async (learner: Asker): Promise<Data[]> =>
      (await learner('GET user/getMyQuestionPage', { type: 'error', subjectId: SUBJECT, pageSize: 1000 })).rows
    // Handing in the exam releases the results of the practice: the wrong answer is now in the
    // error book, the right one is not, and the reports say 1 for right and 3 for wrong.
    await lucky('POST paper/paperSubmit', { answerId: right.exam })
    await unlucky('POST paper/paperSubmit', { answerId: wrong.exam })
    expect((await errors(unlucky)).map(({ questionId }) => questionId)).toContain(question.id)
    expect((await errors(lucky)).map(({ questionId }) => questionId)).not.toContain(question.id)
    const resultOf = async (learner: Asker, answerId: string) =>
      cells((await learner(`GET paper/getReport/${answerId}`)).data).find(({ questionId }) => questionId === question.id).result
    expect([await resultOf(lucky, right.practised[0]!), await resultOf(unlucky, wrong.practised[0]!)]).toEqual([1, 3])
  })
})

describe('figures, while their learner sits an exam with the same questions', () => {
  const ranking = 'GET timing/getRanking/51101127'

  /** Without the result of any single question. */
  async function figuresFor(learner: Asker): Promise<Data[]> {
    const about = { subjectId: SUBJECT, specialtyId: 1101, pageSize: 100 }
    // The history comes first, because its finished attempts supply the reports to ask for. The
    // other calls only read, so they can run together.
    const { rows } = await learner('GET user/getExamHis', about)
    const calls = [ranking, 'GET user/getQuestionData', `GET paper/order/${SUBJECT}`, 'GET know/KnowledgeRecord/1101', 'GET know/getKnowList']
    const reports = rows.filter(({ isEnd }: Data) => isEnd).map(({ answerId }: Data) => `GET paper/getReport/${answerId}`)
    const told = await Promise.all([...calls, ...reports].map(async (route) => (await learner(route, about)).data))
    // Cells carry the results of single questions, which may be withheld during an exam. They are
    // blanked, so that just the totals of each group are compared.
    return [rows, ...told.map((data) => (data.items ? { ...data, items: data.items.map((group: Data) => ({ ...group, questionItems: 0 })) } : data))]
  }

  it('stay as they were, for the learner and for others', async () => {
    const [owner, friend] = [await personLike('owner'), await personLike('owner')]
    const [toOwner, toFriend] = [await figuresFor(owner), await friend(ranking)]
    pass(1)
    await owner('GET paper/getAnswerCard', { answerId: await begin(owner, EXAM, 9) })
    // The history is part of the figures, so its rows must be unchanged as well although an exam
    // has been opened.
    expect(await figuresFor(owner)).toEqual(toOwner)
    expect(await friend(ranking)).toEqual(toFriend)
  })

  it('of what they practise meanwhile wait for its end, and lower no average', async () => {
    const owner = await personLike('owner')
    const bank = async (): Promise<Data> => (await owner('GET user/getQuestionData', { subjectId: SUBJECT })).data
    const before = await bank()
    pass(1)
    const exam = await begin(owner, EXAM, 9)
    await owner('GET paper/getAnswerCard', { answerId: exam })
    const answerId = await begin(owner, SEQUENTIAL, 15)
    await owner('GET paper/getQuestions', { answerId, ids: single.id })
    await save(owner, { answerId }, single, single.right!)
    const [record] = (await owner('GET user/getExamHis', { paperType: 15 })).rows
    expect(record).toMatchObject({ isEnd: 0, isHeldBack: 1 })
    await owner('POST paper/paperSubmit', { answerId })
    const report = async (): Promise<Data> => (await owner(`GET paper/getReport/${answerId}`)).data
    // While held back, the answer counts as given but not as right, though it is right.
    expect(await report()).toMatchObject({ isHeldBack: 1, answerNum: 1, rightNum: 0 })
    // The paper is counted at once, but average and accuracy leave it out. Taking the withheld
    // answer for a wrong one would lower both.
    expect(await bank()).toMatchObject({ paperNum: before.paperNum + 1, avgScore: before.avgScore, accuracy: before.accuracy })
    await owner('POST paper/paperSubmit', { answerId: exam })
    expect(await report()).toMatchObject({ isHeldBack: 0, rightNum: 1 })
  })
})

describe('of several answers to a question', () => {
  const behind = -2 * MINUTE
  // Answers stand in order of arrival, each with its page and number, and its time as an offset
  // from now. Between pages arrival decides, so B from 'two-1' beats A although its clock is two
  // minutes behind. Within a page the number decides, read as a number: 'one-10' beats 'one-9',
  // which as text would sort after it. A repeated or outdated answer changes nothing, so 'one-1'
  // after 'one-2' is ignored. In the exam every row ends with B.
  it.each<[string, [answer: string, sequence: string | undefined, late: number][]]>([
    ['that of a second phone counts, whose clock is behind', [['A', 'one-1', 0], ['B', 'two-1', behind]]],
    ['the same without a sequence', [['A', undefined, 0], ['B', undefined, behind]]],
    ['the later of one page counts, whatever arrives last', [['B', 'one-10', behind], ['A', 'one-9', 0]]],
    ['one that comes again counts for nothing', [['A', 'one-1', 0], ['B', 'two-1', behind], ['A', 'one-1', 0]]],
    ['the same without a sequence again', [['A', undefined, 0], ['B', undefined, behind], ['A', undefined, 0]]],
    ['nor does one that its page has taken back', [['A', 'one-2', 0], ['B', 'two-1', behind], ['C', 'one-1', 1]]],
    ['a page that has been overtaken may answer anew', [['A', 'one-1', 0], ['C', 'two-1', 0], ['B', 'one-2', behind]]],
  ])('%s; in practice the first holds', async (_, sent) => {
    const owner = await personLike('owner')
    const now = Date.now()
    for (const [paperId, paperType, holds] of [
      [EXAM, 9, 'B'],
      [SEQUENTIAL, 15, sent[0]![0]],
    ] as const) {
      const answerId = await begin(owner, paperId, paperType)
      await owner('GET paper/getQuestions', { answerId, ids: single.id })
      let held: Data
      // Just the last reply is kept, as it says which answer holds after all of them.
      for (const [answer, sequence, late] of sent) held = await save(owner, { answerId }, single, [answer], { sequence, time: now + late })
      expect(held.answers[0].answer).toEqual([holds])
    }
  })

  it('each counts once for the error book, also when the phone’s clock runs ahead', async () => {
    const owner = await personLike('owner')
    const filter = { type: 'error', subjectId: SUBJECT, questionType: 1 }
    const first = async () => (await owner('GET user/getMyQuestionPage', filter)).rows[0]
    // The count is read from the first row before and after, so the question has to stay at the
    // top of the list.
    const { questionId, worngNum } = await first()
    const question = findQuestion(questionId)!
    const ahead = { time: Date.now() + MINUTE, sequence: 'one-1' }
    const numberAfter = async (more: object): Promise<number> => {
      // Moves the clock by 600 ms, so a repeated answer arrives later than its first copy and must
      // be recognised by what it carries. Five such steps are 3 seconds, far less than the minute
      // by which the phone is ahead.
      pass(0.01)
      await save(owner, { type: 'error' }, question, wrongFor(question), more)
      return (await first()).worngNum - worngNum
    }
    expect(await numberAfter(ahead)).toBe(1)
    expect(await numberAfter(ahead)).toBe(1)
    // The time is the same, but a new sequence makes it another answer. Without a sequence the
    // time tells them apart: a new one counts, and the same one again doesn't.
    expect(await numberAfter({ ...ahead, sequence: 'one-2' })).toBe(2)
    expect(await numberAfter({ time: ahead.time + 1 })).toBe(3)
    expect(await numberAfter({ time: ahead.time + 1 })).toBe(3)
  })
})

it('a question that is kept back is got neither by an answer, nor as a favourite, nor without an attempt', async () => {
  const member = await personLike('subjectMember')
  // The person needs an unfinished practice of type 1; its last cell must be a question that their
  // access doesn't cover.
  const [open] = (await member('GET user/getExamHis', { paperType: 1, isEnd: 0 })).rows
  const { answerId } = open
  const { questionId: ids } = cells((await member('GET paper/getAnswerCard', { answerId })).data).at(-1)
  const question = findQuestion(ids)!
  expect(await save(member, { answerId }, question, ['A'])).toMatchObject({ answers: [{ answer: [], result: 0 }] })
  expect((await member('POST user/editStar', { questionId: ids, isStar: 1 })).code).toBe(403)
  for (const of of [{ answerId }, { type: 'star' }]) expect((await member('GET paper/getQuestions', { ...of, ids })).data).toEqual([])
  // Practice in order takes a membership of that subject.
  expect((await member('GET paper/getAnswerCard', { paperKnowId: 1401220 })).data.questions).toEqual([])
})
