/*
 * Runs `launch` and `show` against fresh stores and looks at the learner store right after each,
 * without waiting.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { events, installPages, storage } from './runtime'
import { launch, show } from './start'
import { useLearner } from './store/learner'

beforeEach(() => {
  setActivePinia(createPinia())
  installPages([])
  // Requests never settle, so no answer can change a store during a test.
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
})

test('a points task is kept though the study tab isn’t there yet', () => {
  launch({})
  events.emit('getTaskId', 3)
  expect(useLearner().taskId).toBe(3)
})

test('an intention that was deleted in another tab isn’t there any more', () => {
  const learner = useLearner()
  const [kept, deleted] = [{ value: 12, label: '专业12' }, { value: 13, label: '专业13' }]
  learner.setFavorMajors([kept, deleted])
  // Written past the store, as another tab would: the learner holds both until `show` calls
  // `reread`.
  storage.set('favorMajors', [kept])
  show({})
  expect(learner.favorMajors).toEqual([kept])
})
