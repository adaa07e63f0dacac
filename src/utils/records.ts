/** Whether something from a service is a record, and not null, a text or a list in its place. */
export const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The rows of a list as a service answers it: null is an empty one; what isn't a row is left out, and what isn't a list is none. */
export function rowsIn<Row>(list: Row[] | null | undefined): Row[] | undefined {
  if (list === null || list === undefined) return []
  return Array.isArray(list) ? list.filter((row) => row !== null && row !== undefined) : undefined
}
