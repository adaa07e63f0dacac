import type { Reads } from './reads'
import { endpoint, type Flags, type Params } from './request'

/** An endpoint of the school service that lays its list into a record, as `data`: answers the list. */
export function innerRows<Row>(path: string, reads: Reads<Row> = {}): (params: Params, flags: Flags) => Promise<Row[]> {
  const ask = endpoint<{ data: Row[] } | null>('GET', path, { reads: { data: [reads as Reads] } })
  return async (params, flags) => (await ask(params, flags))?.data ?? []
}
