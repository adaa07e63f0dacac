import type { RequestListener } from 'node:http'
import { bearerOf } from './account/access'
import { createListener } from './http'
import { finishSeenTasks } from './shop/points-tasks'
import type { Memory, Routes } from './topic'

/** Each topic has its own in a folder `routes`. */
const topics = import.meta.glob<Routes>(['./*/routes/*.ts', '!./*/routes/*.test.ts'], { eager: true, import: 'routes' })

/** The whole demo school: both services and the outside notice service. What no topic answers goes to `next`. */
export const createSchool = (memory: Memory, next: RequestListener): RequestListener =>
  createListener(Object.values(topics), memory, next, (call) => {
    // At once: by tomorrow a daily task would be lost.
    const member = bearerOf(call)
    if (member) finishSeenTasks(member)
  })
