/*
 * Checks that the product and the sharer are read alike from a plain query and from a packed
 * scene, where a spread beside the scene wins.
 */
import { expect, test } from 'vitest'
import { readShared } from './share-link'

test.each([
  ['a shared link', { id: '2001', spread: '7' }, { id: '2001', spread: '7' }],
  ['a scanned code', { scene: 'id=2001&spread=10001' }, { id: '2001', spread: '10001' }],
  ['a scanned page that somebody else has shared on', { scene: 'id=2001&spread=10001', spread: '7' }, { id: '2001', spread: '7' }],
])('%s names the product and who has brought the learner', (_, query, shared) => {
  expect(readShared(query)).toMatchObject(shared)
})
