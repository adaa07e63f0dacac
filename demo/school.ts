import type { RequestListener } from 'node:http'
import { createListener } from './http'
import { createState } from './state'
import { authRoutes } from './routes/auth'

/** The whole demo school: both services, the outside notice service and the static files, with a state of its own. */
export function createSchool(_sparePort: number, next: RequestListener): RequestListener {
  const state = createState()
  return createListener({ ...authRoutes(state) }, next)
}
