import type { IncomingMessage, ServerResponse } from 'node:http'
import { createSchool } from './create-school'
import { mediaFiles, serveFiles } from './files'
import type { Memory } from './topic'

/** An edit brings this file anew; the memory stays with the process, so that nobody has to sign in again. */
const kept = globalThis as { demoSchoolMemory?: Memory }
const school = createSchool((kept.demoSchoolMemory ??= new Map()), serveFiles({ '/static': mediaFiles('demo') }))

/** Beside Vite's own server, which keeps the addresses of the app. */
export function answerInDevelopment(request: IncomingMessage, response: ServerResponse, next: () => void): void {
  if (request.url?.startsWith('/mobile/')) next()
  else school(request, response)
}
