/*
 * Checks the rules that reach over several calls: the time limit of an exam, chapter practice that
 * goes on after a hand-in, which attempt stands in the lists, what a report shows to others, and
 * what a membership opens. Each test logs in or signs up by itself and follows the answerId from a
 * start to the card, the saves and the report. Time is moved by setting the clock, so no test
 * really waits.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { members } from '../../account/members'
import { findMajor } from '../../school/catalogue'
import { ask, logIn, memory, signUp, type Answer } from '../../testing'
import { tiersOf } from '../membership-tiers'
import { giveMembership } from '../memberships'

type Data = Answer['body']

const MINUTE = 60_000

const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> => {
    const [method, path] = route.split(' ')
    return (await ask(`${method} /api-pro/exam/${path}`, data, { token })).body
  }
const as = async (who: 'owner' | 'subjectMember' | 'learner') => asker((await logIn(who)).access_token)
const cells = (card: Data): Data[] => card.items.flatMap(({ questionItems }: Data) => questionItems)

/** The school's clock goes on while its people wait. */
const pass = (minutes: number): void => void vi.setSystemTime(Date.now() + minutes * MINUTE)
// The exam test replaces the clock; without this, later tests would go on in its shifted time.
afterEach(() => void vi.useRealTimers())

describe('a timed exam', () => {
  it('runs on the school’s clock, tells no solution by any way, and is sat once', async () => {
    // Only Date is replaced. Timers stay real, so the requests can still finish while the clock
    // stands still between two calls of `pass`.
    vi.useFakeTimers({ toFake: ['Date'] })
    const owner = await as('owner')
    const exams: Data[] = (await owner('GET timing/getTimingList', { subjectId: 11011 })).data
    // An exam without an answerId is one that this learner has not begun.
    const running = exams.find(({ answerId }) => !answerId)
    const begin = () => owner('POST paper/startAnswer', { paperId: running.paperId, paperType: 9, timingId: running.timingId })
    const { data: answerId } = await begin()
    const { data: card } = await owner('GET paper/getAnswerCard', { answerId })
    expect(card).toMatchObject({ examTime: running.limitTime, answerTime: 0 })
    expect((await begin()).data).toBe(answerId)

    const [{ id }] = card.questions
    const chapter = await owner('POST paper/startAnswer', { paperId: 1101120, paperType: 15 })
    const elsewhere = (await owner('GET paper/getQuestions', { answerId: chapter.data, ids: id })).data
    // The same question is also fetched through an attempt at another paper, which must not give
    // the solution away while the exam runs.
    for (const question of [card.questions[0], ...elsewhere]) expect(question).not.toHaveProperty('rightAnswer')

    const save = async (answer: string[]) =>
      (await owner('POST paper/saveAnswers', { answerId, answers: [{ questionId: id, answer, time: Date.now() }] })).data
    pass(running.limitTime + 1)
    // One minute past the limit an answer still counts, which leaves room for a late delivery.
    // Result 4 tells that it was taken, not whether it is right.
    expect(await save(['A'])).toEqual({ isClosed: 0, answers: [{ questionId: id, answer: ['A'], result: 4 }] })
    pass(2)
    // Now three minutes past the limit, the exam is closed: 'B' is dropped and the earlier 'A'
    // stays.
    expect(await save(['B'])).toMatchObject({ isClosed: 1, answers: [{ answer: ['A'] }] })
    // The time is given in seconds and ends at the limit, however late the last save came: 90
    // minutes would give 5400.
    expect((await owner(`GET paper/getReport/${answerId}`)).data).toMatchObject({
      answerNum: 1,
      answerTime: running.limitTime * 60,
    })
    expect((await begin()).msg).toBe('您已参加过本场考试')
    const { data: ranking } = await owner(`GET timing/getRanking/${running.timingId}`)
    // Rankings count from 1, so the learner's own row is one place earlier in the array.
    expect(ranking.rows[ranking.own.ranking - 1]).toEqual(ranking.own)
  })

  it('begins and ends when the school says', async () => {
    const learner = await as('learner')
    const exams: Data[] = (await learner('GET timing/getTimingList', { subjectId: 14011 })).data
    const answers = await Promise.all(exams.map(({ paperId, timingId }) => learner('POST paper/startAnswer', { paperId, timingId, paperType: 9 })))
    // Promise.all keeps the order of the exams whichever reply comes first. Two can be started,
    // the third is still to come and the fourth is over.
    expect(answers.map(({ msg }) => msg)).toEqual(['操作成功', '操作成功', '考试还未开始', '考试已结束'])
  })
})

describe('chapter practice', () => {
  it('goes on after a hand-in as long as a question is open, and everything follows it', async () => {
    const someone = asker((await signUp('13600000017')).access_token)
    // A Map keeps the order of insertion, so the last member is the one just signed up.
    const [member] = [...members({ memory }).values()].slice(-1)
    giveMembership(member!, tiersOf(findMajor(1401)!)[1]!.items[0]!.id)
    const { data: chapters } = await someone('GET know/getKnowList', { subjectId: 14011 })
    // With a knowledgeId the route lists what lies directly beneath it, which leads from chapter
    // to section to point.
    const levelOf = async (id: number): Promise<Data[]> =>
      (await someone('GET know/getKnowList', { subjectId: 14011, knowledgeId: id })).data
    const [section] = await levelOf(chapters[0].id)
    const [point] = await levelOf(section.id)
    const { data: answerId } = await someone('POST paper/startAnswer', { paperId: point.id, paperType: 1, examType: 1 })
    const { data: card } = await someone('GET paper/getAnswerCard', { answerId, examType: 'chapter' })
    const [first, ...others] = cells(card)
    // 'B' is sent whatever the question is, as the checks look at how many were answered and not
    // at how well.
    const answerTo = (questionId: number) =>
      someone('POST paper/saveAnswers', { answerId, answers: [{ questionId, answer: ['B'], time: Date.now() }] })
    const handIn = async () => {
      await someone('POST paper/paperSubmit', { answerId })
      return (await someone(`GET paper/getReport/${answerId}`)).data
    }
    await answerTo(first.questionId)
    // The start asked for examType 1, yet the report says 0: chapter work stays practice.
    expect(await handIn()).toMatchObject({ examType: 0, answerNum: 1, notNum: others.length })
    // The point still carries its answerId after the hand-in, which is how the learner gets back
    // to the open questions. The count is also passed up to the section.
    expect((await levelOf(section.id))[0]).toMatchObject({ answerId, answerNum: 1, isLastAnswer: true })
    expect((await levelOf(chapters[0].id))[0]).toMatchObject({ answerNum: 1 })

    for (const { questionId } of others) expect((await answerTo(questionId)).data.isClosed).toBe(0)
    expect(await handIn()).toMatchObject({ notNum: 0 })
    // With no question open the hand-in is final, so the point offers no attempt to continue.
    expect((await levelOf(section.id))[0]).not.toHaveProperty('answerId')
    const record = { answerNum: point.questionNum }
    expect((await someone('GET user/getQuestionData', { subjectId: 14011 })).data).toMatchObject(record)
    expect((await someone('GET know/KnowledgeRecord/1401', { subjectId: 14011 })).data).toMatchObject({
      knowledgeName: point.knowledgeName,
      studyNum: point.questionNum,
    })

    // What has been done stays done while it is done again, also after an interruption.
    const begin = async (): Promise<string> => (await someone('POST paper/startAnswer', { paperId: point.id, paperType: 1, examType: 1 })).data
    const again = await begin()
    // Result 3 marks a wrong answer; a new round must not show those of the round before.
    expect(cells((await someone('GET paper/getAnswerCard', { answerId: again })).data).map(({ result }) => result)).not.toContain(3)
    await someone('POST paper/saveAnswers', { answerId: again, answers: [{ questionId: first.questionId, answer: ['A'], time: Date.now() }] })
    // One answer in the new round must not bring the count down to 1: it stays at the point's full
    // number of questions.
    expect((await levelOf(section.id))[0]).toMatchObject(record)
    expect(await begin()).toBe(again)
  })
})

it('a new start of a paper hides the unfinished one', async () => {
  const member = await as('subjectMember')
  const [paper] = (await member('GET paper/getPaperList', { subjectId: 14011, paperType: 2 })).rows
  expect(paper).toMatchObject({ isEnd: 0, isLast: 1 })
  const recordsOf = async (): Promise<Data[]> =>
    (await member('GET user/getExamHis', { paperType: 2 })).rows.filter(({ paperId }: Data) => paperId === paper.id)
  expect(await recordsOf()).toHaveLength(1)
  await member('POST paper/startAnswer', { paperId: paper.id, paperType: 2 })
  expect((await member(`GET paper/getLastExamHis/${paper.id}/2`)).data).toMatchObject({ isEnd: 0, answerNum: 0 })
  expect((await member('GET paper/getPaperList', { subjectId: 14011, paperType: 2 })).rows[0]).not.toHaveProperty('answerId')
  // The old attempt is hidden by the newer one, and the newer one has no answer yet, so the paper
  // has no record at all. An assembled paper differs and is listed even then.
  expect(await recordsOf()).toEqual([])
})

it('a report tells a stranger figures and cells, and nothing that leads on', async () => {
  const [owner, learner, guest] = [await as('owner'), await as('learner'), asker()]
  const [{ answerId }, ...others] = (await owner('GET user/getExamHis', { isEnd: 1, paperType: 2 })).rows
  expect(others).toEqual([])
  const { data: own } = await owner(`GET paper/getReport/${answerId}`)
  for (const reader of [learner, guest]) {
    const { data: shared } = await reader(`GET paper/getReport/${answerId}`)
    expect(shared).toMatchObject({ rightNum: own.rightNum, answerScore: own.answerScore })
    // For a stranger a cell has its result and no questionId, so nothing can be fetched from it.
    expect(cells(shared)).toEqual(cells(own).map(({ result }) => ({ result })))
    expect(shared).not.toHaveProperty('paperId')
  }
  const [open] = (await owner('GET user/getExamHis', { isEnd: 0 })).rows
  // An unfinished attempt and an unknown id get the same message, even for the owner.
  for (const id of [open.answerId, answerId + 1]) expect((await owner(`GET paper/getReport/${id}`)).msg).toBe('报告不存在')
})

it('a membership opens its own subjects, and a package all of its major’s', async () => {
  const [owner, member] = [await as('owner'), await as('subjectMember')]
  const benefitsOf = async (reader: typeof owner, subjectId: number) =>
    (await reader('GET vip/index', { subjectId })).data.benefits.map(({ code }: Data) => code)
  expect(await benefitsOf(member, 14011)).not.toContain('B100')
  expect(await benefitsOf(member, 14011)).toContain('A100')
  expect(await benefitsOf(member, 14012)).toEqual([])
  expect(await benefitsOf(owner, 11013)).toContain('B100')

  const sequential = 1401120
  // `data` comes last and can replace the paper. The number of questions on the card shows what is
  // open to the member.
  const given = async (data: object) => {
    const { data: answerId } = await member('POST paper/startAnswer', { paperId: sequential, paperType: 15, ...data })
    return (await member('GET paper/getAnswerCard', { answerId })).data.questions.length
  }
  expect(await given({})).toBeGreaterThan(0)
  // This paper belongs to the major's other subject. The start is not refused, but the card comes
  // without questions.
  expect(await given({ paperId: 1401220 })).toBe(0)
  // They own no package, whatever they say.
  expect(await given({ paperId: 1401220, majorId: 1401 })).toBe(0)
})
