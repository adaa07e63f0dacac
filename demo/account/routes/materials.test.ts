/*
 * Checks the forms that go with a contract: the states they start in, what is refused on saving,
 * and that they are kept from other members. The applicant helper signs in as a likeness of the
 * listed one, takes the first contract in that member's list and reads or saves forms under its
 * id. Values are sent as a JSON string, and a save is judged by the code in its answer or by
 * reading the form again.
 */
import { expect, it } from 'vitest'
import { ask, logInLike } from '../../testing'

const FORMS = 'POST /api-pro/school/member/material/getForm'
const SAVE = 'POST /api-pro/school/member/material/save'
const CONTRACTS = 'GET /api-pro/school/member/agreement/getAgreementInfo'

async function applicant() {
  const { access_token: token } = await logInLike('applicant')
  const send = async (route: string, data: object = {}) => (await ask(route, data, { token })).body
  const { contractId } = (await send(CONTRACTS)).data.contractList[0]
  const materials = async () => (await send(FORMS, { contractId })).data
  const save = async (formId: number, values: object, status = 0): Promise<number> =>
    (await send(SAVE, { dataId: contractId, formId, formJson: JSON.stringify(values), dataType: 1, status })).code
  // Fetches the forms anew, so a test sees what was kept and not what it sent.
  const stateOf = async (formId: number) => (await materials()).find(({ fid }: { fid: number }) => fid === formId)
  return { send, contractId, materials, save, stateOf }
}

it('keeps a material of each state, one refused without a reason and one with a file from a computer', async () => {
  const rows: { status: number | null; reject: string | null; formData: object | null }[] = await (await applicant()).materials()
  // Two rows share status 2, the refused one, so the next line can tell one with a reason from one
  // without.
  expect(rows.map(({ status }) => status)).toEqual([null, 0, 1, 2, 2, 3])
  expect(rows.filter(({ status }) => status === 2).map(({ reject }) => Boolean(reject))).toEqual([true, false])
  expect(JSON.stringify(rows[2]!.formData)).toContain('.pdf')
})

it('checks by itself what is filled in, and changes nothing that the office has', async () => {
  const { save, stateOf } = await applicant()
  const [degree, history] = [402, 404]
  const good = { company: '中建五局', history: '2015年至今任安全员' }
  // Blanks alone are no company, and 51 characters are too many. Both are tried before the good
  // save, after which any differing values would be refused anyway.
  expect([await save(history, { ...good, company: ' ' }), await save(history, { ...good, company: '中'.repeat(51) })]).toEqual([500, 500])
  // The same values sent twice pass both times, as a repeat. Changed ones are refused once the
  // first are in.
  expect([await save(history, good), await save(history, good), await save(history, { ...good, history: '改了' })]).toEqual([200, 200, 500])
  // The refused change has left the first values in place.
  expect(await stateOf(history)).toMatchObject({ status: 0, formData: good, reject: null })
  expect(await save(degree, { degree: 3, diploma: ['/static/images/sign.svg'] })).toBe(500)
})

it.each([
  ['a choice that isn’t offered', { degree: 9, diploma: ['/static/images/sign.svg'] }],
  ['a picture that lies elsewhere', { degree: 1, diploma: ['http://elsewhere.example/a.png?b'] }],
  ['no picture', { degree: 1, diploma: [] }],
])('refuses %s', async (_, values) => {
  const { contractId, send } = await applicant()
  const { code } = await send(SAVE, { dataId: contractId, formId: 402, formJson: JSON.stringify(values), dataType: 1 })
  expect(code).toBe(500)
})

it('shows a contract’s materials to nobody else', async () => {
  const [owner, other] = [await applicant(), await applicant()]
  // The id is a real one and the token is valid; only the two don't belong together, and that is
  // answered like an unknown contract.
  expect((await other.send(FORMS, { contractId: owner.contractId })).code).toBe(404)
  expect((await other.send(SAVE, { dataId: owner.contractId, formId: 406, formJson: '{"address":"长沙"}', dataType: 1 })).code).toBe(404)
  // Without a token the refusal is the HTTP status itself, whereas the two above read the code in
  // the body.
  expect((await ask(FORMS, { contractId: owner.contractId })).status).toBe(401)
})
