/*
 * Pairs address queries with the kind that `kindIn` should read from them, or with `undefined`.
 */
import { expect, it } from 'vitest'
import { promotedKinds, RANKING } from '@/services/shop/promoted-products'
import { kindIn } from './kind'

// A given name keeps `type` as unread text. Broken JSON or a null name falls through to the lookup
// by `type`, which finds nothing.
it.each([
  [{ type: '{"type":"7"}', name: '周年庆' }, { type: '{"type":"7"}', name: '周年庆' }],
  [{ type: JSON.stringify(RANKING) }, RANKING],
  [{ type: '2' }, promotedKinds[1]],
  [{ type: '9' }, undefined],
  [{ type: '{"type":' }, undefined],
  [{ type: '{"type":"1","name":null}' }, undefined],
  [{}, undefined],
])('%o names %o', (query, kind) => expect(kindIn(query)).toEqual(kind))
