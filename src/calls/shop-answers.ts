import { isRecord, rowsIn } from '@/utils/records'
import { readAs, type Reads } from './reads'
import { UNANSWERED } from './refusals'
import type { Flags, Params } from './request'
import { requestShop } from './request-shop'

/** For what a page shows, as an endpoint of the school service is. */
export type ShopCall<Data> = (params?: Params, flags?: Flags) => Promise<Data>

type Needed<Data> = keyof Data & string

/** Each answers one record. `needs`: without that field, or one of these, it is no answer. */
export function shopRecord<Data extends object>(path: string, reads: Reads<Data> | undefined, needs: Needed<Data> | Needed<Data>[]): ShopCall<Data>
export function shopRecord<Data extends object>(path: string, reads?: Reads<Data>): ShopCall<Data | null>
export function shopRecord<Data extends object>(path: string, reads?: Reads<Data>, needs?: string | string[]): ShopCall<Data | null> {
  return (params, { quiet } = {}) => requestShop.get<Data | null>(path, params, { quiet, reads, needs })
}

/** Each answers a list, page by page where the shop does so. For an empty one it may send an empty text. */
export function shopRows<Row>(path: string, reads?: Reads<Row>): ShopCall<Row[]> {
  return async ({ pageNum, pageSize, ...params } = {}, { quiet } = {}) => {
    const wanted = pageSize ? { page: pageNum, limit: pageSize, ...params } : params
    const data = await requestShop.get<Row[] | { list: Row[] } | '' | null>(path, wanted, { quiet })
    const rows = rowsIn(isRecord(data) ? (data as { list: Row[] }).list : data || null)
    if (!rows) throw UNANSWERED
    return readAs(rows, reads)
  }
}
