import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { serveFiles } from './files'
import { listen } from './http'
import { createSchool } from './school'

const pictures = serveFiles('/static/', join(process.cwd(), 'demo/static'))
const spare = await listen((request, response) => school(request, response), 0)
const school = createSchool(spare, pictures)

/** Beside Vite's own server, which keeps the addresses of the app. */
export function answerInDevelopment(request: IncomingMessage, response: ServerResponse, next: () => void): void {
  if (request.url === '/mobile' || request.url?.startsWith('/mobile/')) next()
  else school(request, response)
}
