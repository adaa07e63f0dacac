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

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    // A stray "%" stays as it is; what is well encoded around it still reads.
    return text.replace(/(%[0-9a-f]{2})+/gi, (run) => {
      try {
        return decodeURIComponent(run)
      } catch {
        return run
      }
    })
  }
}

export function encodeQuery(query: QueryInput): string {
  return Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

export function decodeQuery(text: string): Query {
  const query: Query = {}
  for (const pair of text.replace(/^\?/, '').split('&')) {
    if (!pair) continue
    const [key = '', ...rest] = pair.split('=')
    query[decode(key)] = decode(rest.join('='))
  }
  return query
}

/** A text is taken as already encoded; a record is encoded here, once. */
export function toAddress(address: string, query?: QueryInput): Address {
  const [start = '', ...rest] = address.split('?')
  const parts = [rest.join('?').replaceAll('#', '%23'), query ? encodeQuery(query) : ''].filter(Boolean)
  const path = start.startsWith('/') ? start : '/' + start
  const text = parts.join('&')
  return { path, query: decodeQuery(text), full: text ? `${path}?${text}` : path }
}
