/*
 * Checks when assembling a paper costs a use of the benefit and when it does not. Papers are
 * ordered, started and answered through the routes, and the uses left are compared before and
 * after. Since an unanswered paper is given again for the same wish, a test that needs a new paper
 * changes a field other than the name.
 */
import { describe, expect, it } from 'vitest'
import { ask, logIn, type Answer } from '../../testing'

const SUBJECT = 14011
/**
 * The empty knowledgeList stands for the whole subject. The wish is valid as it is, so a changed
 * copy fails only through its change.
 */
const wish = { name: '第一份', subjectId: SUBJECT, knowledgeList: [], questionNum: 5, limitTime: 20 }

type Asker = (route: string, data?: object) => Promise<Answer['body']>
async function askerFor(who: 'reviewer' | 'subjectMember' | 'learner'): Promise<Asker> {
  const { access_token: token } = await logIn(who)
  return async (route, data = {}) => (await ask(`${route.split(' ')[0]} /api-pro/exam/${route.split(' ')[1]}`, data, { token })).body
}

/**
 * The uses belong to a membership, so its vipId is asked for first. The figure is read anew on
 * each call.
 */
async function usesOf(from: Asker): Promise<number> {
  const { vipId } = (await from('GET vip/index', { subjectId: SUBJECT })).data
  return (await from('GET vip/getBenefitNum', { code: 'B105', vipId, subjectId: SUBJECT })).data
}

describe('assembled papers', () => {
  it('count once, however often the same wish arrives, until a question has been answered', async () => {
    const member = await askerFor('reviewer')
    const before = await usesOf(member)
    let turn = 0
    // The app proposes a name with the time.
    const order = async (): Promise<number> => (await member('POST paper/customize', { ...wish, name: `第${++turn}次` })).data.id
    const paperId = await order()
    // The three orders differ in name only, and the name is left out when wishes are compared. One
    // use is gone after all three.
    expect([await order(), await order()]).toEqual([paperId, paperId])
    expect(await usesOf(member)).toBe(before - 1)

    const { data: answerId } = await member('POST paper/startAnswer', { paperId, paperType: 100, examType: 1 })
    const { questions, examTime } = (await member('GET paper/getAnswerCard', { answerId, examType: 'exam', paperKnowId: paperId })).data
    expect([questions.length, examTime]).toEqual([5, 20])
    // Starting the paper and reading its card leave it untouched. Only a stored answer, as saved
    // next, makes the same wish cost another use.
    expect(await order()).toBe(paperId)
    await member('POST paper/saveAnswers', { answerId, answers: [{ questionId: questions[0].id, answer: ['A'], time: 1, sequence: 'a-1' }] })
    expect(await order()).not.toBe(paperId)
    expect(await usesOf(member)).toBe(before - 2)
  })

  it('stand among the records until they are answered, begun or not, and once each', async () => {
    const member = await askerFor('reviewer')
    const records = async (): Promise<object[]> => (await member('GET user/getExamHis', { paperType: 100, subjectId: SUBJECT })).rows
    const before = (await records()).length
    // A limit of 31 minutes makes this a wish of its own; a repeated one would return an earlier
    // paper and add no record.
    const { data: paper } = await member('POST paper/customize', { ...wish, name: '没开始', limitTime: 31 })
    expect(await records()).toHaveLength(before + 1)
    expect((await records())[0]).toMatchObject({ paperName: '没开始', isEnd: 0, answerNum: 0 })
    for (let turn = 0; turn < 2; turn++) {
      const { data: answerId } = await member('POST paper/startAnswer', { paperId: paper.id, paperType: 100, examType: 1 })
      await member('GET paper/getAnswerCard', { answerId, examType: 'exam', paperKnowId: paper.id })
      expect(await records()).toHaveLength(before + 1)
      // Each start must leave a single row for the paper, and the row has to lead to the newest
      // attempt.
      expect((await records())[0]).toMatchObject({ answerId, isEnd: 0 })
    }
  })

  it.each([
    ['a point of another subject', { knowledgeList: [{ id: 14012001 }] }],
    ['no question', { questionNum: 0 }],
    ['too many questions', { questionNum: 31 }],
    ['part of a minute', { limitTime: 2.5 }],
    ['an unknown subject', { subjectId: 1 }],
  ])('refuse %s, and count nothing', async (_, change) => {
    const member = await askerFor('subjectMember')
    const before = await usesOf(member)
    expect((await member('POST paper/customize', { ...wish, ...change })).code).toBe(500)
    // The wish is checked before a use is taken, so a refusal costs nothing.
    expect(await usesOf(member)).toBe(before)
  })

  it('are for members with uses left; each share brings one more', async () => {
    const member = await askerFor('subjectMember')
    const { vipId } = (await member('GET vip/index', { subjectId: SUBJECT })).data
    const left = await usesOf(member)
    // Each turn asks for a different limit, as an equal wish would get its untouched paper back
    // for free. With three uses left the limits are 1, 2 and 3, which must stay clear of the 59
    // and 60 used below.
    for (let turn = 0; turn < left; turn++) expect((await member('POST paper/customize', { ...wish, limitTime: turn + 1 })).code).toBe(200)
    const another = { ...wish, limitTime: 60 }
    expect((await member('POST paper/customize', another)).msg).toBe('已经没有组卷次数')
    expect((await member('GET paper/customize/share', { vipId })).code).toBe(200)
    expect((await member('POST paper/customize', another)).code).toBe(200)
    expect((await member('POST paper/customize', { ...another, limitTime: 59 })).msg).toBe('已经没有组卷次数')
    for (const _ of [1, 2]) await member('GET paper/customize/share', { vipId })
    // The uses were at zero, so two shares in a row give exactly two.
    expect(await usesOf(member)).toBe(2)

    const learner = await askerFor('learner')
    expect((await learner('POST paper/customize', wish)).code).toBe(500)
    // The vipId is a real one but belongs to another member; it is looked up among the caller's
    // own memberships only.
    expect((await learner('GET paper/customize/share', { vipId })).code).toBe(500)
  })
})
