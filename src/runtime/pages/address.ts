export type Query = Record<string, string>
/** What a caller may pass: what is missing isn't sent, everything else travels as its text. */
export type QueryInput = Record<string, unknown>

export interface Address {
  /** With a leading "/", without the query. */
  path: string
  query: Query
  /** Path and encoded query: opening this text again opens the same page. */
  full: string
}

export function encodeQuery(query: QueryInput): string {
  return Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

/** A "+" is one: only forms write it for a blank. */
export const decodeQuery = (text: string): Query => Object.fromEntries(new URLSearchParams(text.replaceAll('+', '%2B')))

/** A text is taken as already encoded; a record is encoded here, once. */
export function toAddress(address: string, query?: QueryInput): Address {
  const [start = '', ...rest] = address.split('?')
  const parts = [rest.join('?').replaceAll('#', '%23'), query ? encodeQuery(query) : ''].filter(Boolean)
  const path = start.startsWith('/') ? start : '/' + start
  const text = parts.join('&')
  return { path, query: decodeQuery(text), full: text ? `${path}?${text}` : path }
}
