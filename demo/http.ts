import { createServer, type IncomingMessage, type RequestListener, type ServerResponse } from 'node:http'
import { gzipSync } from 'node:zlib'

export type Fields = Record<string, unknown>

/** One request as a route sees it: query and body are one record, as both services read them. */
export interface Call {
  /** Where the caller reached us, such as "http://localhost:8080". */
  origin: string
  path: string
  /** Parts of the address that the route names with ":". */
  params: Record<string, string>
  data: Fields
  headers: Record<string, string | undefined>
}

export type Handler = (call: Call) => unknown
export type Routes = Record<string, Handler>

/** An answer that is not plain JSON with status 200. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: unknown,
    readonly headers: Record<string, string> = {},
  ) {}
}

/** Thrown anywhere in a route, it ends the call with this code and message. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly status = 200,
  ) {
    super(message)
  }
}

/** The answer of a call that worked. */
export const ok = (data?: unknown) => ({ code: 200, msg: '操作成功', data })

interface Route {
  method: string
  parts: string[]
  handler: Handler
}

function parseRoute([name, handler]: [string, Handler]): Route {
  const [method = '', path = ''] = name.split(' ')
  return { method, parts: path.split('/'), handler }
}

function matchRoute(route: Route, method: string, parts: string[]): Record<string, string> | null {
  if (route.method !== method || route.parts.length !== parts.length) return null
  const params: Record<string, string> = {}
  for (const [index, part] of route.parts.entries()) {
    const given = parts[index]!
    if (part.startsWith(':')) params[part.slice(1)] = given
    else if (part !== given) return null
  }
  return params
}

async function readBody(request: IncomingMessage): Promise<Fields> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const body = Buffer.concat(chunks)
  if (!body.length) return {}
  const type = request.headers['content-type'] ?? ''
  try {
    if (/form/.test(type)) {
      const form = await new Response(body, { headers: { 'content-type': type } }).formData()
      return Object.fromEntries(form)
    }
    const parsed: unknown = JSON.parse(body.toString('utf8'))
    return parsed && typeof parsed === 'object' ? (parsed as Fields) : {}
  } catch {
    throw new Refusal(400, '参数校验失败', 400)
  }
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The data names our own files and pages by their path; answers carry the full address, as the services' do. */
function withAddresses(origin: string, answer: unknown): string {
  return JSON.stringify(answer ?? null, (_key, value: unknown) =>
    typeof value === 'string' ? value.replace(/(^|["',])(?=\/(static|demo)\/)/g, `$1${origin}`) : value,
  )
}

export function send(request: IncomingMessage, response: ServerResponse, reply: Reply): void {
  const headers: Record<string, string> = { 'cache-control': 'no-store', ...reply.headers }
  let body: Buffer
  if (Buffer.isBuffer(reply.body)) body = reply.body
  else if (typeof reply.body === 'string') body = Buffer.from(reply.body)
  else {
    headers['content-type'] ??= 'application/json;charset=UTF-8'
    body = Buffer.from(withAddresses(originOf(request), reply.body))
  }
  const worthIt = body.length > 1000 && !headers['content-encoding'] && /text|json|svg/.test(headers['content-type'] ?? '')
  if (worthIt && /gzip/.test(String(request.headers['accept-encoding']))) {
    headers['content-encoding'] = 'gzip'
    body = gzipSync(body)
  }
  response.writeHead(reply.status, { ...headers, 'content-length': body.length }).end(body)
}

const originOf = (request: IncomingMessage): string => `http://${request.headers.host}`

/** The app's page may call the fail-over server, which is another origin to a browser. */
function allowOtherOrigins(request: IncomingMessage, response: ServerResponse): void {
  response.setHeader('access-control-allow-origin', '*')
  response.setHeader('access-control-allow-methods', 'GET,POST,PUT,DELETE,OPTIONS')
  response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '*')
  response.setHeader('access-control-max-age', '600')
}

async function answer(request: IncomingMessage, url: URL, params: Record<string, string>, handler: Handler): Promise<Reply> {
  try {
    const call: Call = {
      origin: originOf(request),
      path: url.pathname,
      params,
      data: { ...Object.fromEntries(url.searchParams), ...(await readBody(request)) },
      headers: request.headers as Call['headers'],
    }
    const result = await handler(call)
    return result instanceof Reply ? result : new Reply(200, result)
  } catch (error) {
    if (error instanceof Refusal) return new Reply(error.status, { code: error.code, msg: error.message })
    // The address without its query: that can hold passwords and tokens.
    if ((error as { code?: string }).code !== 'ECONNRESET') console.error(request.method, url.pathname, error)
    return new Reply(500, { code: 500, msg: '系统异常' })
  }
}

/** Answers what the routes know and hands the rest to `next`. */
export function createListener(routes: Routes, next: RequestListener): RequestListener {
  const table = Object.entries(routes).map(parseRoute)
  return async (request, response) => {
    const url = new URL(request.url ?? '/', 'http://localhost')
    const parts = url.pathname.split('/').map(decode)
    allowOtherOrigins(request, response)
    if (request.method === 'OPTIONS') return void response.writeHead(204).end()
    for (const route of table) {
      const params = matchRoute(route, request.method ?? 'GET', parts)
      if (params) return send(request, response, await answer(request, url, params, route.handler))
    }
    next(request, response)
  }
}

export function listen(listener: RequestListener, port: number): Promise<number> {
  const server = createServer(listener)
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, () => resolve((server.address() as { port: number }).port))
  })
}
