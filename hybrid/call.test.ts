/*
 * Checks how `call`, `callSchool` and `getSignInfo` turn raw answers into codes. `fetch` is
 * stubbed in each case, so no server is needed.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { call, callSchool, UNANSWERED } from './call'
import { getSignInfo, isSigned } from './html/signContract/contract-api'

const info = { contractId: 'c', templateId: 't', recordId: 'r' }

afterEach(() => void vi.unstubAllGlobals())

// The first three are JSON but no record; on the last two `json()` throws.
it.each(['null', '[]', '"ok"', '', '<html>'])('takes %j in the place of an answer for none', async (text) => {
  vi.stubGlobal('fetch', async () => new Response(text))
  expect((await call('/any')).code).toBe(UNANSWERED)
})

it.each([[500, 500], [200, undefined]])('tells by the status %i whether an answer without a code is a failure', async (status, code) => {
  vi.stubGlobal('fetch', async () => Response.json({ error: 'Internal Server Error' }, { status }))
  expect((await call('/any')).code).toBe(code)
})

// '0' is first read as the number 0, which `callSchool` then makes 200.
it.each([0, '0', 200])('takes the code %j of the school service for a success', async (code) => {
  vi.stubGlobal('fetch', async () => Response.json({ code, data: 1 }))
  expect(await callSchool('/any')).toEqual({ code: 200, data: 1 })
})

// `isSigned` compares with 1 by `===`, so '1' passes only because `reads` turns it into a number.
it('reads the code of an answer, which may come as its digits', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ code: '0', data: { signContent: '<p>合同</p>', signStatus: '1' } }))
  const { code, data } = await getSignInfo(info)
  expect([code, isSigned(data!)]).toEqual([0, true])
})

// A code of 0 is not enough: without text in `signContent` the answer becomes `unanswered`.
it.each([null, {}, { signContent: '', signStatus: 0 }])('finds no contract in %j', async (data) => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data }))
  expect((await getSignInfo(info)).code).toBe(UNANSWERED)
})
