import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { events, installPages } from './runtime'
import { launch } from './start'
import { useLearner } from './store/learner'

test('a points task is kept though the study tab isn’t there yet', () => {
  setActivePinia(createPinia())
  installPages([])
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  launch({})
  events.emit('getTaskId', 3)
  expect(useLearner().taskId).toBe(3)
})
