/*
 * Follows one survey from invitation to answer, and tries it with a member who wasn't invited.
 */
import { expect, it } from 'vitest'
import { questions } from '../../data/survey'
import { ask, logInLike } from '../../testing'

const INVITATION = 'GET /api-pro/school/member/surveyCatalogue'
const ANSWER = 'POST /scrm-api/form/answer/add'

it('takes one answer from whom it has invited, however often that arrives', async () => {
  const { access_token: token } = await logInLike('surveyed')
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const { id: belongId } = (await send(INVITATION)).data
  // Answers only what is required, so the optional questions are shown to be optional.
  const answers = questions.filter(({ required }) => required).map(({ label }) => ({ label, defaultValue: '1' }))
  const answer = async (given: object[]) => (await send(ANSWER, { belongId, answer: JSON.stringify(given) })).code
  // Leaving out the first required answer is refused and must not use up the invitation. The full
  // answer then succeeds, and so does its repetition.
  expect([await answer(answers.slice(1)), await answer(answers), await answer(answers)]).toEqual([500, 200, 200])
  expect((await send(INVITATION)).data).toBeNull()
  const { access_token: uninvited } = await logInLike('learner')
  expect((await ask(ANSWER, { belongId, answer: JSON.stringify(answers) }, { token: uninvited })).body.code).toBe(500)
})
