/*
 * Walks the tree of knowledge as a client does, level by level through `getKnowList`, and checks
 * its shape, its counts and the practice begun from it. Guests suffice for the shape; the tests on
 * answers and papers log somebody in, because progress and access belong to a member. Later
 * requests use the ids that earlier ones returned.
 */
import { expect, it } from 'vitest'
import { people, type Person } from '../../data/members'
import { findMajor } from '../../school/catalogue'
import { ask, logIn, signUp, type Answer, type Sender } from '../../testing'

type Node = Answer['body']

/**
 * Without a point it gives the chapters, with one the level below it. Without a sender it asks as
 * a guest.
 */
const levelOf = async (subjectId: number, knowledgeId?: number, more: object = {}, sender?: Sender): Promise<Node[]> =>
  (await ask('GET /api-pro/exam/know/getKnowList', { subjectId, ...(knowledgeId && { knowledgeId }), ...more }, sender)).body.data

/**
 * Every subject of the majors that people have or intend to take, once each, although several
 * people share a major. An unknown major adds nothing.
 */
const studied = [
  ...new Set(
    Object.values<Person>(people).flatMap(({ majorId, intentions = [] }) =>
      [majorId, ...intentions].flatMap((id) => findMajor(id)?.subjects.map(({ subjectId }) => subjectId) ?? []),
    ),
  ),
]

it.each(studied)('subject %i has a tree of three levels', async (subjectId) => {
  const chapters = await levelOf(subjectId)
  const sections = (await Promise.all(chapters.map(({ id }) => levelOf(subjectId, id)))).flat()
  const points = (await Promise.all(sections.map(({ id }) => levelOf(subjectId, id)))).flat()
  expect(points.length).toBeGreaterThan(0)
  const sum = (nodes: Node[]): number => nodes.reduce((all, { questionNum }) => all + questionNum, 0)
  // No question may get lost between the levels: a chapter counts what its sections count.
  expect(sum(sections)).toBe(sum(chapters))
})

it('a tree may have empty branches, a point with 301 past questions, and fewer chapters in former years', async () => {
  const chapters = await levelOf(21, undefined, { isReal: 1 })
  expect(chapters.at(-2)).toMatchObject({ child: 0, questionNum: 0 })
  const [section, empty] = await levelOf(21, chapters.at(-1).id, { isReal: 1 })
  expect(await levelOf(21, empty.id)).toEqual([])
  // It says that it has points although its list, asked for above, is empty.
  expect(empty.child).toBe(1)
  expect((await levelOf(21, section.id, { isReal: 1 }))[0].questionNum).toBe(301)

  const years: Node[] = (await ask('GET /api-pro/exam/know/knowYear/21')).body.data
  // The newest former year has age 0 and lacks one chapter, the next lacks two, the third three.
  // This takes at least four chapters, as the first is never dropped.
  for (const [age, { id: eId }] of years.entries()) expect(await levelOf(21, undefined, { eId })).toHaveLength(chapters.length - age - 1)
})

it('answers hold in a point and in its section alike', async () => {
  const { access_token: token } = await signUp('13600000031')
  const exam = async (route: string, data: object): Promise<Node> => (await ask(route.replace(' ', ' /api-pro/exam/'), data, { token })).body.data
  const [chapter] = await levelOf(14011)
  const sectionNow = async (): Promise<Node> => (await levelOf(14011, chapter.id, {}, { token }))[0]
  const { id: sectionId } = await sectionNow()
  const pointsNow = (): Promise<Node[]> => levelOf(14011, sectionId, {}, { token })
  const [point] = await pointsNow()
  /** Begins, and answers so many of the open questions. */
  const practise = async (paperId: number, count: number): Promise<string> => {
    const answerId = await exam('POST paper/startAnswer', { paperId, paperType: 1 })
    const { items } = await exam('GET paper/getAnswerCard', { answerId })
    // Leaves out what is answered already, also in another attempt, so that each call to
    // `practise` adds new questions to the count.
    const open: Node[] = items.flatMap(({ questionItems }: Node) => questionItems).filter(({ result }: Node) => !result)
    for (const { questionId } of open.slice(0, count)) {
      await exam('GET paper/getQuestions', { answerId, ids: questionId })
      await exam('POST paper/saveAnswers', { answerId, answers: [{ questionId, answer: ['A'], time: Date.now() }] })
    }
    return answerId
  }
  await practise(point.id, 1)
  expect(await sectionNow()).toMatchObject({ answerNum: 1, isLastAnswer: true })
  // The section counts the answer given in its point, but the attempt belongs to the point, so the
  // section offers none to go on with.
  expect(await sectionNow()).not.toHaveProperty('answerId')
  const whole = await practise(sectionId, 1)
  // The section's paper already held the first answer, so one more makes two, and now there is an
  // attempt of its own.
  expect(await sectionNow()).toMatchObject({ answerNum: 2, answerId: whole })
  expect((await pointsNow()).reduce((sum, { answerNum }) => sum + answerNum, 0)).toBe(2)
})

it('subjects differ in their papers for practice in order', async () => {
  const sender = { token: (await logIn('owner')).access_token }
  const paperOf = async (subjectId: number): Promise<Node> => (await ask(`GET /api-pro/exam/paper/order/${subjectId}`, {}, sender)).body.data
  const papers = await Promise.all([11011, 14011, 11012, 14012].map(paperOf))
  // The third subject has no such paper, hence neither a count nor an id. The fourth does have
  // one, but no shorter version of it, which gives the null below.
  expect(papers.map(({ questionCount }) => questionCount).slice(0, 3)).toEqual([300, 301, undefined])
  expect(papers[2]).not.toHaveProperty('id')
  const shorter = await Promise.all(
    [papers[1], papers[3]].map(async ({ id }) => (await ask('GET /api-pro/exam/paper/orderSimple', { paperId: id }, sender)).body.data),
  )
  expect(shorter).toEqual([expect.objectContaining({ questionCount: 30 }), null])
})

it.each([
  ['owner', 11011, true],
  ['bookkeeper', 21, false],
  ['learner', 14011, false],
] as const)('%s is given the questions of the papers for practice in order: subject %i, %s', async (who, subjectId, isGiven) => {
  const sender = { token: (await logIn(who)).access_token }
  const exam = async (route: string, data?: object): Promise<Node> => (await ask(route.replace(' ', ' /api-pro/exam/'), data, sender)).body.data
  const { id: whole } = await exam(`GET paper/order/${subjectId}`)
  const condensed = await exam('GET paper/orderSimple', { paperId: whole })
  const random = await exam('GET paper/orderSimple', { paperId: whole, random: 1 })
  // The whole paper, the condensed one and the random one, each with its own paper type. Anybody
  // may begin them; whether the card lists questions depends on the person's access.
  for (const [paperId, paperType] of [[whole, 15], [condensed.id, 103], [random.id, 104]]) {
    const answerId = await exam('POST paper/startAnswer', { paperId, paperType, examType: 0 })
    expect((await exam('GET paper/getAnswerCard', { answerId })).questions.length > 0).toBe(isGiven)
  }
})
