import { expect, test } from 'vitest'
import { ask } from '../../testing'

const [TRIAL, LOCKED] = ['cloud-110154010', 'cloud-110154060']
const comment = { id: '1', content: '加油', fc: '0xffffff', pt: 3000 }

test('a comment that is sent twice counts once, one that is too long not at all, and none over a film that its writer may not watch', async () => {
  const { sdkSid: sid } = (await ask('GET /api-pro/school/org/getCCSdkSid', { userid: 'demo-school-1184' })).body.data
  const comments = async (): Promise<unknown[]> => (await ask(`GET /demo/video-cloud/${TRIAL}/barrage`, { sid })).body.data
  const write = async (film: string, data: object): Promise<number> => (await ask(`POST /demo/video-cloud/${film}/barrage`, data)).status
  const before = (await comments()).length
  const own = { ...comment, sid }
  expect([await write(TRIAL, own), await write(TRIAL, own), await write(TRIAL, { ...own, id: '2', content: '学'.repeat(31) })]).toEqual([200, 200, 400])
  expect(await comments()).toHaveLength(before + 1)
  expect([await write(LOCKED, own), await write(TRIAL, comment)]).toEqual([403, 403])
})
