/*
 * Checks what the comment routes of the video cloud store, by counting a film's comments before
 * and after sending some. The count before is needed because a film has comments from the start.
 */
import { expect, test } from 'vitest'
import { ask } from '../../testing'

const [TRIAL, LOCKED] = ['cloud-110154010', 'cloud-110154060']
const comments = async (film: string): Promise<unknown[]> => (await ask(`GET /demo/video-cloud/${film}/barrage`)).body.data
const comment = { id: '1', content: '加油', fc: '0xffffff', pt: 3000 }

test('a comment that is sent twice counts once, and one that is too long not at all', async () => {
  const before = (await comments(TRIAL)).length
  // Sent one after another, so that the repeat meets a stored id. The 31 characters are one over
  // the limit, and come with an id of their own so that nothing but their length can refuse them.
  for (const data of [comment, comment, { ...comment, id: '2', content: '学'.repeat(31) }]) await ask(`POST /demo/video-cloud/${TRIAL}/barrage`, data)
  expect(await comments(TRIAL)).toHaveLength(before + 1)
})

test('nobody writes over a film that they may not watch', async () => {
  const before = (await comments(LOCKED)).length
  expect((await ask(`POST /demo/video-cloud/${LOCKED}/barrage`, comment)).status).toBe(403)
  expect(await comments(LOCKED)).toHaveLength(before)
})
