import type { Routes } from '../http'
import type { State } from '../state'

export const authRoutes = (_state: State): Routes => ({
  'GET /auth/oauth/check_token': () => ({ active: false }),
})
