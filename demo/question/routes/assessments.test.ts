/*
 * Plays a learner who fetches the evaluation, starts its paper and sends in the form about
 * themselves. `assessed` prepares one such learner, and its `save` sends a valid form unless
 * fields are overridden.
 */
import { expect, it } from 'vitest'
import { ask, logInLike } from '../../testing'

const SAVE = 'POST /api-pro/exam/eval/his'
const SUBJECT = { majorId: 1101, subjectId: 11011 }

async function assessed() {
  const { access_token: token } = await logInLike('owner')
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const { id: evalId, paperId, paperType, formConfig } = (await send('GET /api-pro/exam/eval/getEval', SUBJECT)).data
  // The field names come from the served form, so a new field is filled in here without a change
  // to the test.
  const formData = Object.fromEntries(JSON.parse(formConfig).map(({ labelVal }: { labelVal: string }) => [labelVal, '1']))
  const answerId = (await send('POST /api-pro/exam/paper/startAnswer', { ...SUBJECT, paperId, paperType })).data
  const save = async (own: object = {}): Promise<number> => (await send(SAVE, { evalId, answerId, formData: JSON.stringify(formData), ...own })).code
  return { answerId, save }
}

it('takes what a learner tells of themselves with their own answer sheet alone, and whole', async () => {
  const [{ save }, other] = [await assessed(), await assessed()]
  // One fault each: another learner's sheet, a foreign evaluation, and a form with its first field
  // only. None may keep the valid save below from working, and a repeat of that one succeeds too.
  expect([await save({ answerId: other.answerId }), await save({ evalId: 7 }), await save({ formData: '{"base":"1"}' })]).not.toContain(200)
  expect([await save(), await save()]).toEqual([200, 200])
})
