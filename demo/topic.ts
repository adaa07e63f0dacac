/** What each topic in `routes` is written with. */
import { number, same } from './fields'

export type Fields = Record<string, unknown>

/** One request as a route sees it: query and body are one record, as both services read them. */
export interface Call {
  /** Where the caller reached us, such as "http://localhost:8080". */
  origin: string
  /** The caller's network address. */
  caller: string
  path: string
  /** Parts of the address that the route names with ":". */
  params: Record<string, string>
  data: Fields
  /** Of a body that is a list. */
  rows: Fields[]
  headers: Record<string, string | undefined>
  memory: Memory
}

export type Handler = (call: Call) => unknown

/** By method and address, such as "GET /api-pro/exam/paper/:paperId". */
export type Routes = Record<string, Handler>

/** Everything that one demo school remembers, by name. */
export type Memory = Map<string, unknown>

export function recall<T>(memory: Memory, name: string, fresh: () => T): T {
  if (!memory.has(name)) memory.set(name, fresh())
  return memory.get(name) as T
}

/**
 * Declares what a topic remembers: `const read = remember('notice read', () => new Set<string>())` gives `read(call)`.
 * Names count for the whole school, so they begin with the topic's.
 * It begins with a copy, so that nothing is written into the data files. It outlives an edit of the code: keep plain data
 * in it, and start anew after a change of what it begins with.
 */
export const remember =
  <T>(name: string, fresh: () => T) =>
  ({ memory }: Pick<Call, 'memory'>): T =>
    recall(memory, name, () => structuredClone(fresh()))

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

/** The one of that `id`. Without it the call is refused with what is `missing`, and a page about it closes. */
export function oneOf<T extends { id: unknown }>(rows: readonly T[], wanted: unknown, missing: string): T {
  const found = rows.find(({ id }) => same(id, wanted))
  if (!found) throw new Refusal(404, missing)
  return found
}

/** The answer of a call that worked. */
export const ok = (data?: unknown) => ({ code: 200, msg: '操作成功', data })

/** A list that is answered whole. */
export const rows = (list: unknown[]) => ({ ...ok(), rows: list, total: list.length })

/** The part of `rows` that the call asks for. */
export function pageOf<T>({ data }: Call, rows: T[]): T[] {
  const size = number(data.pageSize ?? data.limit) || 10
  const start = ((number(data.pageNum ?? data.page) || 1) - 1) * size
  return rows.slice(start, start + size)
}

/** One page of a list, in the way of the service that was called; `total` counts all rows. */
export function page(call: Call, rows: unknown[]) {
  const total = rows.length
  const list = pageOf(call, rows)
  return call.path.startsWith('/api-shop/') ? ok({ list, total }) : { ...ok(), total, rows: list }
}
