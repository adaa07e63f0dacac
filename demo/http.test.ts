/*
 * Tests the HTTP layer from the route table up to raw sockets. The first tests call
 * createListener(), remember() and page() directly, without a server. Those on what is sent go to
 * the running school at `address`, by fetch or by a bare socket. The last group serves a temporary
 * folder from a server of its own, so that it knows the exact bytes to expect.
 */
import { connect } from 'node:net'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, describe, expect, it } from 'vitest'
import { appFiles, serveFiles } from './files'
import { createListener, listen } from './http'
import { address, ask, signUp } from './testing'
import { page, pageOf, remember, type Call } from './topic'

it.each([
  ['GET /orders', 'GET /orders'],
  ['GET /orders/:id', 'GET /orders/:orderNo'],
])('two topics can’t answer the same: %s, %s', (first, second) => {
  // The table is built as soon as createListener() is called, so it throws without a request. Both
  // names shrink to 'GET /orders/:', and the error names the second, which finds that pattern
  // taken.
  const make = () => createListener([{ [first]: () => 1 }, { [second]: () => 2 }], new Map(), () => undefined)
  expect(make).toThrow(second)
})

it('no two things are remembered under one name', () => {
  const sources = import.meta.glob<string>(['./**/*.ts', '!./**/*.test.ts'], { eager: true, query: '?raw', import: 'default' })
  const code = Object.values(sources).join().replace(/\/\*\*.*?\*\//gs, '')
  // Takes the quoted name from a call, past type arguments and a leading `memory, `. The `\s*`
  // also finds a name on the line after the bracket, as with 'films given'.
  const names = [...code.matchAll(/\b(?:remember|rememberOfMember|recall)(?:<.+>)?\((?:memory, )?\s*'(.+?)'/g)].map(([, name]) => name)
  // A pattern that found nothing would have no duplicates either; this keeps the next line from
  // passing on an empty list.
  expect(names).toContain('members')
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
})

it('each school writes into a memory of its own', () => {
  // `data` may be declared below because it is read only when a memory first asks. Were both
  // memories to share one array, the push would show up in the second.
  const reviews = remember('reviews', () => data)
  const data = ['很好']
  reviews({ memory: new Map() }).push('一般')
  expect(reviews({ memory: new Map() })).toEqual(['很好'])
})

it('lists are answered page by page, in the way of each service', () => {
  const rows = Array.from({ length: 12 }, (_, index) => index + 1)
  const call = (path: string, data: object) => ({ path, data }) as Call
  // Page 2 of 5 rows skips (2 - 1) * 5 = 5 and starts at 6; its numbers are text, as in a query.
  // Page 3 below skips 10, which leaves two rows.
  expect(page(call('/api-pro/x', { pageNum: '2', pageSize: '5' }), rows)).toMatchObject({ code: 200, total: 12, rows: [6, 7, 8, 9, 10] })
  expect(page(call('/api-shop/front/x', { page: 3, limit: 5 }), rows)).toMatchObject({ code: 200, data: { total: 12, list: [11, 12] } })
  expect(pageOf(call('/api-pro/x', {}), rows)).toHaveLength(10)
})

describe('whatever is sent', () => {
  const upload = async (size: number) => {
    const { access_token: token } = await signUp('13500000001')
    const body = new FormData()
    body.append('multipart', new File([new Uint8Array(size)], 'me.png', { type: 'image/png' }))
    const headers = { authorization: `Bearer ${token}` }
    return fetch(`${address}/api-shop/front/upload/image`, { method: 'POST', headers, body })
  }

  it('has a limit, and a picture of 10 MB is below it', async () => {
    const { data } = await (await upload(10 * 1024 * 1024)).json()
    expect((await fetch(data.url.replace('/static/upload/', '/demo/office/pictures/'))).headers.get('content-length')).toBe(String(10 * 1024 * 1024))
    // Past the 11 MB of BODY_LIMIT. The refusal can be read as JSON because the server takes in
    // the whole upload before it answers.
    const refused = await upload(12 * 1024 * 1024)
    expect([refused.status, await refused.json()]).toEqual([413, { code: 413, msg: expect.any(String) }])
  })

  // Heads that can trip a parser: `%ff` is no valid UTF-8, so decodeURIComponent() throws; `a:b`
  // has a port that is no number; bytes 9-5 run backwards; the form names no boundary to split it
  // by.
  it.each([
    'GET // HTTP/1.1',
    'GET //evil:99999/ HTTP/1.1',
    'GET /%ff%00 HTTP/1.1',
    'GET /static/%00 HTTP/1.1',
    'GET /static/%2e%2e/%2e%2e/package.json HTTP/1.1',
    'GET http://a:b/ HTTP/1.1',
    'OPTIONS * HTTP/1.1',
    'GET /static/images/logo.svg HTTP/1.1\r\nRange: bytes=9-5',
    'GET /static/images/logo.svg HTTP/1.1\r\nRange: bytes=0-99999999999999999999',
    'GET /static/tavrel.jpg HTTP/1.0\r\nHost: [',
    'POST /auth/oauth/token HTTP/1.1\r\nContent-Type: multipart/form-data\r\nContent-Length: 2\r\n\r\n{}',
    'nonsense',
  ])('leaves the school open: %j', async (head) => {
    const { port } = new URL(address)
    const answer = await new Promise<string>((resolve, reject) => {
      let received = ''
      // `Connection: close` makes the server hang up after its answer, so that 'close' can hand
      // over the whole text.
      const socket = connect(Number(port), 'localhost', () => socket.write(`${head}\r\nHost: localhost\r\nConnection: close\r\n\r\n`))
      socket.on('data', (chunk) => (received += chunk)).on('close', () => resolve(received)).on('error', reject)
    })
    expect(answer).toMatch(/^HTTP\/1.1 /)
    expect(answer).not.toContain('study-app')
    expect((await ask('GET /api-pro/school/org/getBanner')).status).toBe(200)
  })
})

describe('files', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'files-'))
  mkdirSync(join(folder, 'assets'))
  writeFileSync(join(folder, 'index.html'), 'the app')
  // Differs from the page itself, so that a test notices if the packed file goes to a client that
  // asked for `identity`.
  writeFileSync(join(folder, 'index.html.br'), 'packed')
  writeFileSync(join(folder, 'assets/film-1.mp4'), '0123456789')
  afterAll(() => rmSync(folder, { recursive: true }))
  const server = `http://localhost:${await listen(serveFiles({ '/mobile': appFiles(folder) }), 0)}`
  const get = async (path: string, headers: Record<string, string> = {}) => {
    const response = await fetch(server + path, { headers: { 'accept-encoding': 'identity', ...headers } })
    return { status: response.status, headers: response.headers, body: await response.text() }
  }

  it.each(['/mobile/', '/mobile/views/homes/home/home?id=a.b'])('the start page answers for pages: %s', async (path) => {
    const { status, headers, body } = await get(path)
    expect([status, body, headers.get('cache-control')]).toEqual([200, 'the app', 'no-cache'])
  })

  // A start page sent in place of a missing script or picture would reach the browser as HTML with
  // status 200, so these have to fail openly.
  it.each(['/mobile/assets/gone-1.js', '/mobile/assets/gone', '/mobile/@gone.css', '/static/gone.svg', '/api-pro/gone'])(
    'and for nothing that is missing: %s',
    async (path) => expect((await get(path)).status).toBe(404),
  )

  it('come in parts, so that videos can seek, and are kept for good', async () => {
    const { status, headers, body } = await get('/mobile/assets/film-1.mp4', { range: 'bytes=3-5' })
    expect([status, body, headers.get('content-range')]).toEqual([206, '345', 'bytes 3-5/10'])
    expect(headers.get('content-type')).toBe('video/mp4')
    expect(headers.get('cache-control')).toContain('immutable')
  })
})
