import { isRecord, rowsIn } from '@/utils/records'

/**
 * How the fields of an answer are read where it arrives, so that no page has to. The services send codes and counts as
 * numbers or as their digits, and null for an empty list:
 * - "number": a number from then on; "text": a text, such as a phone number; ids and amounts stay as they come
 * - "list": a list, whatever is missing; "texts": one of texts; `[…]` with the fields of its rows
 * - `{…}`: the fields of a record within the record
 */
export type Reads<Data = object> = { readonly [Name in keyof Data]?: Field }
type Field = 'number' | 'text' | 'list' | 'texts' | readonly [Reads] | Reads

/** Of digits; what else stands there stays. */
export const numberIn = <Value>(value: Value): Value | number => (typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value)

/**
 * What a service has answered, with its code as a number: success, which the school service tells by 200 or 0, is 200 from then
 * on. What isn't a record has no code.
 */
export function readReply<Reply extends { code?: unknown }>(body: unknown): Reply {
  const code = isRecord(body) ? numberIn((body as Reply).code) : undefined
  return { ...(isRecord(body) && body), code: code === 0 ? 200 : code } as Reply
}

function readField(value: unknown, field: Field): unknown {
  if (field === 'number') return numberIn(value)
  if (field === 'text') return typeof value === 'number' ? String(value) : value
  if (field === 'list') return rowsIn(value as unknown[]) ?? []
  if (field === 'texts') return (rowsIn(value as unknown[]) ?? []).map(String)
  return Array.isArray(field) ? (rowsIn(value as unknown[]) ?? []).map((row) => readAs(row, field[0])) : readAs(value, field as Reads)
}

/** Whether that stands for an empty list. */
export const isEmptyList = (value: unknown, field?: Field): boolean => value === null && (field === 'list' || field === 'texts' || Array.isArray(field))

/** A record, or each row of a list. */
export function readAs<Data>(data: Data, reads?: Reads): Data {
  if (!reads || !isRecord(data)) return Array.isArray(data) && reads ? (rowsIn(data)!.map((row) => readAs(row, reads)) as Data) : data
  const fields = Object.entries(reads).map(([name, field]) => [name, readField((data as Record<string, unknown>)[name], field!)])
  return { ...data, ...Object.fromEntries(fields) } as Data
}
