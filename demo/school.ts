import type { RequestListener } from 'node:http'
import { createListener, Reply, send, type Routes } from './http'
import { createState, type State } from './state'
import { accountRoutes } from './routes/account'
import { authRoutes } from './routes/auth'
import { demoRoutes } from './routes/demo'
import { examRoutes } from './routes/exams'
import { fileRoutes } from './routes/files'
import { homeRoutes } from './routes/home'
import { memberRoutes } from './routes/members'
import { noticeRoutes } from './routes/notice'
import { schoolRoutes } from './routes/schools'
import { selfStudyRoutes } from './routes/self-study'

const areas: ((state: State) => Routes)[] = [
  authRoutes, schoolRoutes, homeRoutes, selfStudyRoutes, memberRoutes, examRoutes, accountRoutes, noticeRoutes, demoRoutes,
]

/** What the app calls and we don't know is an error of the service, never one of the app's pages. */
const isCall = /^\/(api-pro|api-shop|api2|auth|scrm-api|consume2|notice|demo)\b/

/** The whole demo school: both services, the outside notice service and its own files, with a state of its own. */
export function createSchool(sparePort: number, next: RequestListener): RequestListener {
  const state = createState()
  const routes: Routes = Object.assign(fileRoutes(state, sparePort), ...areas.map((area) => area(state)))
  return createListener(routes, (request, response) => {
    if (isCall.test(request.url ?? '')) send(request, response, new Reply(404, { code: 404, msg: '没有找到相关数据' }))
    else next(request, response)
  })
}
