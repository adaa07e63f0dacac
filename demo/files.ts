import type { IncomingMessage, RequestListener } from 'node:http'
import { join } from 'node:path'
import sirv, { type Options, type RequestHandler } from 'sirv'
import { isOpen } from './course/tickets'
import { sendWhole } from './course/whole-film'
import { send } from './http'
import { Reply } from './topic'

/** Looked up at each call, so that a build beside the running server breaks nothing. Packed ones lie beside the plain. */
const folder = (path: string, options?: Options): RequestHandler => sirv(path, { dev: true, etag: true, brotli: true, gzip: true, ...options })

/** What lies open in the folder `static`, and below `/videos/` the films beside it, each by its ticket. */
export const mediaFiles = (place: string): RequestHandler => {
  const [open, films] = [folder(join(place, 'static')), folder(join(place, 'films'))]
  return (request, response) => {
    const url = request.url ?? ''
    const [, isWhole, film] = /^\/videos\/(whole\/)?([\w-]+\.m(?:p4|4a))(?:\?|$)/.exec(url) ?? []
    if (!film) return open(request, response)
    if (!isOpen(url)) return void response.writeHead(403).end()
    if (isWhole) return void sendWhole(join(place, 'films', film), request, response).catch(() => response.destroy())
    request.url = `/${film}`
    films(request, response)
  }
}

/** The app. A page's address names no file, and so brings the start page. */
export const appFiles = (path: string): RequestHandler =>
  folder(path, {
    single: true,
    ignores: [/\.[^/]*$/, /^\/assets\//],
    // Their names change with their content.
    setHeaders: (response, file) => {
      if (file.startsWith('/assets/')) response.setHeader('cache-control', 'public,max-age=31536000,immutable')
    },
  })

/** One range that makes sense; any other counts as none, which brings the whole file. */
function checkRange({ headers }: IncomingMessage): void {
  const [, start, end] = /^bytes=(\d{1,15})-(\d{0,15})$/.exec(headers.range ?? '') ?? []
  if (!start || (end && Number(end) < Number(start))) delete headers.range
}

/** Serves folders, each below its address; whatever else is asked for was a call that the services don't know. */
export const serveFiles =
  (folders: Record<string, RequestHandler>): RequestListener =>
  (request, response) => {
    const [, place = '', rest = ''] = /^(\/[^/?]*)(\/.*)$/.exec(request.url ?? '') ?? []
    const files = request.method === 'GET' || request.method === 'HEAD' ? folders[place] : undefined
    if (!files) return send(request, response, new Reply(404, { code: 404, msg: '没有找到相关数据' }))
    checkRange(request)
    request.url = rest
    files(request, response)
  }
