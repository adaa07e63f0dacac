import { keys } from '../src/keys'
import { createSchool } from './create-school'
import { PASSWORD, people, type Who } from './data/members'
import { mediaFiles, serveFiles } from './files'
import { listen } from './http'
import type { Memory } from './topic'

/** A demo school of its own for a test file, spoken to over HTTP as the app does. */

/** What this school remembers, for tests of what no call can do. */
export const memory: Memory = new Map()
const school = createSchool(memory, serveFiles({ '/static': mediaFiles('demo') }))
export const address = `http://localhost:${await listen(school, 0)}`

export interface Answer {
  status: number
  // Each test knows the shape of what it asked for.
  // oxlint-disable-next-line typescript/no-explicit-any
  body: any
}

export interface Sender {
  token?: string
  orgId?: number | string
}

export async function ask(route: string, data: object = {}, { token, orgId = 1184 }: Sender = {}): Promise<Answer> {
  const [method = 'GET', path = ''] = route.split(' ')
  const headers: Record<string, string> = { orgId: String(orgId), 'content-type': 'application/json' }
  if (token) Object.assign(headers, { authorization: `Bearer ${token}`, 'admin-token': token })
  const query = method === 'GET' ? `?${new URLSearchParams(data as Record<string, string>)}` : ''
  const response = await fetch(address + path + query, { method, headers, body: method === 'GET' ? null : JSON.stringify(data) })
  const text = await response.text()
  return { status: response.status, body: text.startsWith('{') || text.startsWith('[') ? JSON.parse(text) : text }
}

/** Opens an address on the phone of who has this token: it sends nothing but the cookie. */
export const openAs = (token: string | undefined, link: string): Promise<Response> =>
  fetch(new URL(link, address), token ? { headers: { cookie: `viewer=${token}` } } : {})

const client = { client_id: keys.clientId, client_secret: keys.clientSecret }

export const askToken = async (data: object, sender?: Sender): Promise<Answer['body']> =>
  (await ask('GET /auth/oauth/token', { ...client, ...data }, sender)).body

export const logIn = (who: Who, sender?: Sender): Promise<Answer['body']> =>
  askToken({ grant_type: 'password', userName: people[who].account, password: PASSWORD }, sender)

/** Signs in somebody like that person: what they do is seen by no other test. */
export async function logInLike(who: Who): Promise<Answer['body']> {
  const { body: person } = await ask('POST /demo/people', { like: who })
  return askToken({ grant_type: 'password', userName: person.account, password: PASSWORD })
}

/** Has a code sent and reads it from the newest SMS to that phone. */
export async function receiveCode(phone: string): Promise<string> {
  await ask('POST /api-pro/common/sendCode', { phone, orgDeptId: 1184 })
  const { body } = await ask('GET /demo/outbox', { phone })
  return /\d{6}/.exec(body[0].text)![0]
}

export const signUp = async (phone: string, sender?: Sender): Promise<Answer['body']> =>
  askToken({ grant_type: 'sms', phone, code: await receiveCode(phone) }, sender)
