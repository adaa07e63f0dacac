import { isRecord, rowsIn } from '@/utils/records'
import { readAs, type Reads } from './reads'
import { isRefused, refusalText, UNANSWERED } from './refusals'
import type { Flags, Params, Reply } from './request'
import { requestShop } from './request-shop'
import { NO_ANSWER } from './server'

interface ShopAnswer<Data> extends Reply<Data> {
  /** Why there is none, as `requestShop` rejects with it. */
  refusal?: unknown
}

/**
 * What a page shows of the shop comes from calls like those of the school service: they always resolve, for `useAnswer()` and
 * its like. What changes something calls `requestShop` itself, which rejects.
 */
export type ShopCall<Data> = (params?: Params, flags?: Flags) => Promise<ShopAnswer<Data>>

const answered = <Data>(data: Data): ShopAnswer<Data> => ({ code: 200, data, rows: data })

/** To a page a lost answer has no reason. */
const refused = (refusal: unknown): ShopAnswer<never> => ({ code: isRefused(refusal) ? 500 : 'fail', msg: refusalText(refusal), refusal }) as ShopAnswer<never>

/** Such a call, made of what rejects. */
export const shopCall =
  <Data>(ask: (params: Params, flags: Flags) => Promise<Data>): ShopCall<Data> =>
  (params = {}, flags = {}) =>
    ask(params, flags).then(answered, refused)

type Needed<Data> = keyof Data & string

/** Each answers one record. `needs`: without that field, or one of these, it is no answer. */
export function shopRecord<Data extends object>(path: string, reads: Reads<Data> | undefined, needs: Needed<Data> | Needed<Data>[]): ShopCall<Data>
export function shopRecord<Data extends object>(path: string, reads?: Reads<Data>): ShopCall<Data | null>
export function shopRecord<Data extends object>(path: string, reads?: Reads<Data>, needs?: string | string[]): ShopCall<Data | null> {
  return shopCall(async (params, { quiet }) => (await requestShop.get<Data | null>(path, params, { quiet, reads, needs })).data)
}

/** Each answers a list, page by page where the shop does so. For an empty one it may send an empty text. */
export const shopRows = <Row>(path: string, reads?: Reads<Row>): ShopCall<Row[]> =>
  shopCall(async ({ pageNum, pageSize, ...params }, { quiet }) => {
    const wanted = pageSize ? { page: pageNum, limit: pageSize, ...params } : params
    const { data } = await requestShop.get<Row[] | { list: Row[] } | '' | null>(path, wanted, { quiet })
    const rows = rowsIn(isRecord(data) ? (data as { list: Row[] }).list : data || null)
    if (!rows) throw UNANSWERED
    return readAs(rows, reads)
  })

/** For what acts on an answer of either service in place of showing it: its data; rejects with the shop's refusal, or for want of an answer. */
export async function dataOf<Data>(asked: Promise<ShopAnswer<Data>>): Promise<Data> {
  const { code, data, rows, refusal } = await asked
  if (code !== 200) throw refusal ?? NO_ANSWER
  return data ?? rows
}
