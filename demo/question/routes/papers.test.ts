/*
 * Reads papers as guests and as members with different rights, and checks which ones they may use,
 * what would unlock the others, and that a paper made from an error book stays with its learner.
 * All calls go through `asker`, which shortens the routes and binds a token, or none for a guest.
 */
import { expect, it } from 'vitest'
import { members } from '../../account/members'
import { renewCourse } from '../../course/purchases'
import { ask, logIn, logInLike, memory, type Answer } from '../../testing'

type Data = Answer['body']

/**
 * Replaces just the first space, so 'GET paper/x' becomes 'GET /api-pro/exam/paper/x'.
 */
const asker =
  (token?: string) =>
  async (route: string, data: object = {}): Promise<Data> =>
    (await ask(route.replace(' ', ' /api-pro/exam/'), data, { token })).body

it('locked papers open by a membership or by the course that they name, and some not yet', async () => {
  const [owner, learner, guest] = [asker((await logIn('owner')).access_token), asker((await logIn('learner')).access_token), asker()]
  const papersFor = async (reader: typeof owner): Promise<Data[]> =>
    (await reader('GET paper/getPaperList', { subjectId: 11011, paperType: 4, pageSize: 20 })).rows
  const access = (rows: Data[]) => rows.map(({ canUse, isFree }) => [canUse, isFree])
  // Pairs of `canUse` and `isFree` in list order. The second paper needs a membership, marked '2';
  // the third is closed too but has '1', as a course opens it.
  const closed = [[true, '1'], [false, '2'], [false, '1'], [true, '1']]
  expect(access(await papersFor(guest))).toEqual(closed)
  expect(access(await papersFor(learner))).toEqual(closed)
  const papers = await papersFor(owner)
  expect(papers.every(({ canUse }) => canUse)).toBe(true)

  // The third paper, closed above, names its course. The answer goes on unchanged as the query for
  // the course's details.
  const { data: goods } = await guest(`GET paper/getExamGoods/${papers[2].id}`)
  const { body } = await ask('GET /api-pro/school/course/info', goods)
  expect(body.data.courseName).toContain('建设工程经济')
  expect((await guest('GET paper/getExamGoods/1101104')).data).toBeNull()
})

it('who has a package may use all papers that they open from it', async () => {
  const buyer = asker((await logIn('daily')).access_token)
  // Asks for the papers both as a list and one by one, since each route works out `canUse` itself
  // and the two must agree.
  const areOpen = async (paperType: number, about: object): Promise<boolean> => {
    const { rows } = await buyer('GET paper/getPaperList', { subjectId: 11011, paperType, pageSize: 20, ...about })
    const papers = rows.map(({ id }: Data) => buyer(`GET paper/getPaperInfo/${id}`, about))
    return [...rows, ...(await Promise.all(papers)).map(({ data }) => data)].every(({ canUse }) => canUse)
  }
  // The right depends on the exam that the request names: subject 11011 is open when reached from
  // 1101, but not from 1104 or without an exam.
  expect([await areOpen(3, {}), await areOpen(3, { majorId: 1101 }), await areOpen(3, { majorId: 1104 })]).toEqual([false, true, false])
})

it('a package opens no paper any more once it has expired', async () => {
  const { access_token, user_id } = await logInLike('learner')
  const learner = asker(access_token)
  const isOpen = async (): Promise<boolean> => (await learner('GET paper/getPaperInfo/1101118', { majorId: 1101 })).data.canUse
  const member = members({ memory }).get(user_id)!
  expect(await isOpen()).toBe(false)
  renewCourse(member, 110101)
  expect(await isOpen()).toBe(true)
  // Sets the purchase back by 366 days, which is beyond the course's term.
  member.courses[0]!.boughtAt -= 366 * 24 * 3_600_000
  expect(await isOpen()).toBe(false)
})

it('a list of wrong questions becomes a paper of just these, for its learner alone', async () => {
  const [member, learner] = [asker((await logIn('subjectMember')).access_token), asker((await logIn('learner')).access_token)]
  // The list, its total and the new paper all use this one filter, so their counts must match.
  const filter = { type: 'error', subjectId: 14011, questionType: 1 }
  const { total } = await member('GET user/getMyQuestionPage', filter)
  const { data: paper } = await member('POST user/createTemp', filter)
  expect(paper).toMatchObject({ num: total, paperType: 101 })
  expect((await member(`GET paper/getPaperInfo/${paper.id}`)).data.questionCount).toBe(total)
  // Someone else's paper looks as if it didn't exist.
  expect((await learner(`GET paper/getPaperInfo/${paper.id}`)).code).toBe(404)
})
