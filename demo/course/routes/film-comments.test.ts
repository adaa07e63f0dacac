import { expect, test } from 'vitest'
import { ask } from '../../testing'

const FILM = 'cloud-110155010'
const comments = async (): Promise<{ id: string; content: string }[]> => (await ask(`GET /demo/video-cloud/${FILM}/barrage`)).body.data

test('a comment that is sent twice counts once, and one that is too long not at all', async () => {
  const before = (await comments()).length
  const comment = { id: '1', content: '加油', fc: '0xffffff', pt: 3000 }
  for (const data of [comment, comment, { ...comment, id: '2', content: '学'.repeat(31) }]) await ask(`POST /demo/video-cloud/${FILM}/barrage`, data)
  expect(await comments()).toHaveLength(before + 1)
})
