/*
 * Turns the topics' routes into one listener for Node's HTTP server. createListener() builds a
 * sorted table once; for a request it splits and decodes the path, takes the first route that fits
 * and has answer() read the body and run the handler. What the handler returns or throws becomes a
 * Reply, which send() writes out as JSON, text or bytes, gzipped when worthwhile. The calls of one
 * listener share its `memory`. A request that no route fits goes to `next` with its body still
 * unread.
 */
import { createServer, type IncomingMessage, type RequestListener, type ServerResponse } from 'node:http'
import { gzipSync } from 'node:zlib'
import { viewerCookie } from './account/access'
import { Refusal, Reply, type Call, type Fields, type Handler, type Memory, type Routes } from './topic'

/** A picture of 10 MB and the form around it. */
const BODY_LIMIT = 11 * 1024 * 1024

interface Route {
  method: string
  parts: string[]
  handler: Handler
}

/** All routes of all topics; an address that is named in full goes before one with a part left open. */
function tableOf(topics: Routes[]): Route[] {
  const known = new Set<string>()
  const table = topics
    .flatMap((routes) => Object.entries(routes))
    .map(([name, handler]): Route => {
      // Parameter names don't count: 'GET /orders/:id' and 'GET /orders/:orderNo' both become 'GET
      // /orders/:', and the second would never be reached.
      const pattern = name.replace(/:\w+/g, ':')
      if (known.has(pattern)) throw new Error(`Two routes answer ${name}`)
      known.add(pattern)
      const [method = '', path = ''] = name.split(' ')
      return { method, parts: path.split('/'), handler }
    })
  const isOpen = ({ parts }: Route): number => Number(parts.some((part) => part.startsWith(':')))
  // The sort is stable, so routes of the same kind keep the topics' order; the first that fits
  // wins.
  return table.sort((a, b) => isOpen(a) - isOpen(b))
}

/**
 * Null means no fit; a fit without parameters gives {}, which still counts as true for the caller.
 * The parts must be equal in number, so '/orders/7' fits '/orders/:id' with { id: '7' } and
 * '/orders' doesn't.
 */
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

async function readBody(request: IncomingMessage): Promise<Fields | Fields[]> {
  const chunks: Buffer[] = []
  let size = 0
  // Whoever sends too much only hears of it when they are done.
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length
    // Chunks past the limit are counted and dropped, so that no more than 11 MB is kept while the
    // sender finishes.
    if (size <= BODY_LIMIT) chunks.push(chunk)
  }
  if (size > BODY_LIMIT) throw new Refusal(413, '上传内容过大', 413)
  const body = Buffer.concat(chunks)
  if (!body.length) return {}
  const type = request.headers['content-type'] ?? ''
  try {
    // Fits multipart and URL-encoded forms alike; of a field sent twice, fromEntries() keeps the
    // last.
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
    // A broken escape such as '%ff' stays as written instead of failing the request.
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

async function answer(call: Call, request: IncomingMessage, handler: Handler): Promise<Reply> {
  try {
    const body = await readBody(request)
    // Body fields win over query fields of the same name. The handler gets a copy, so the `call`
    // that `afterwards` and viewerCookie() see later holds the query's data without the body.
    const result = await handler(Array.isArray(body) ? { ...call, rows: body } : { ...call, data: { ...call.data, ...body } })
    return result instanceof Reply ? result : new Reply(200, result)
  } catch (error) {
    if (error instanceof Refusal) return new Reply(error.status, { code: error.code, msg: error.message })
    // The address without its query: that can hold passwords and tokens.
    if ((error as { code?: string }).code !== 'ECONNRESET') console.error(request.method, call.path, error)
    return new Reply(500, { code: 500, msg: '系统异常' })
  }
}

/** Answers what the topics' routes know and hands the rest to `next`. `afterwards` sees to what follows from a call. */
export function createListener(topics: Routes[], memory: Memory, next: RequestListener, afterwards?: (call: Call) => void): RequestListener {
  const table = tableOf(topics)

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // By this address the app reaches the services when they are dead at the usual one, and web pages beside it at "localhost".
    request.url = (request.url ?? '').replace(/^\/apis(?=\/)/, '')
    // The group keeps what follows the first '?': '/a?b=1?c' gives '/a' and 'b=1?c'.
    const [path = '', query = ''] = request.url.split(/\?(.*)/)
    // Split before decoding, so that a '%2F' inside a parameter doesn't make two parts.
    const parts = path.split('/').map(decode)
    for (const route of table) {
      const params = matchRoute(route, request.method ?? 'GET', parts)
      if (!params) continue
      const call: Call = {
        origin: originOf(request),
        caller: request.socket.remoteAddress ?? '',
        path,
        params,
        data: Object.fromEntries(new URLSearchParams(query)),
        rows: [],
        headers: request.headers as Call['headers'],
        memory,
      }
      const { status, body, headers } = await answer(call, request, route.handler)
      afterwards?.(call)
      return send(request, response, new Reply(status, body, { ...viewerCookie(call), ...headers }))
    }
    next(request, response)
  }

  return (request, response) =>
    void respond(request, response).catch((error: unknown) => {
      console.error(request.method, error)
      // The answer may be half sent by now, so the connection is closed instead of writing
      // another.
      response.destroy()
    })
}

export function listen(listener: RequestListener, port: number): Promise<number> {
  const server = createServer(listener)
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    // The port is read back because a `port` of 0 lets the system choose one.
    server.listen(port, () => resolve((server.address() as { port: number }).port))
  })
}
