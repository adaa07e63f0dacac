import { afterEach, expect, it, vi } from 'vitest'
import { call, UNANSWERED } from './call'
import { getSignInfo } from './html/signContract/contract-api'

const info = { contractId: 'c', templateId: 't', recordId: 'r' }

afterEach(() => void vi.unstubAllGlobals())

it.each(['null', '[]', '"ok"', '', '<html>'])('takes %j in the place of an answer for none', async (text) => {
  vi.stubGlobal('fetch', async () => new Response(text))
  expect((await call('/any')).code).toBe(UNANSWERED)
})

it.each([null, {}, { signContent: '', signStatus: 0 }])('finds no contract in %j', async (data) => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data }))
  expect((await getSignInfo(info)).code).toBe(UNANSWERED)
})
