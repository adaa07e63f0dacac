import { toast } from '@/runtime'
import { isRecord } from '@/utils/records'
import { readAs, type Reads } from './reads'
import type { Flags, Params, Reply } from './request'
import { requestShop, refusalText } from './request-shop'

/**
 * What a page shows of the shop comes from calls like those of the school service: they always resolve, for `useAnswer()` and
 * its like. What changes something calls `requestShop` itself, which rejects.
 */
type ShopCall<Data> = (params?: Params, flags?: Flags) => Promise<Reply<Data>>

async function ask<Data>(path: string, params: Params, { quiet, noToast }: Flags): Promise<Reply<Data>> {
  try {
    const { data } = await requestShop.get<Data>(path, params, { quiet })
    return { code: 200, data, rows: data }
  } catch (refusal) {
    if (!quiet && !noToast) void toast(refusalText(refusal))
    return { code: 'fail' } as Reply<never>
  }
}

/** Each answers one record. */
export const shopRecord =
  <Data extends object>(path: string, reads?: Reads<Data>): ShopCall<Data | null> =>
  async (params = {}, flags = {}) => {
    const reply = await ask<Data | null>(path, params, flags)
    return { ...reply, data: readAs(reply.data, reads) }
  }

/** Each answers a list, page by page where the shop does so. */
export const shopRows =
  <Row>(path: string, reads?: Reads<Row>): ShopCall<Row[]> =>
  async ({ pageNum, pageSize, ...params } = {}, flags = {}) => {
    const reply = await ask<Row[] | { list: Row[] }>(path, pageSize ? { page: pageNum, limit: pageSize, ...params } : params, flags)
    const rows = readAs(isRecord(reply.data) ? (reply.data as { list: Row[] }).list : reply.data, reads)
    return { ...reply, data: rows, rows }
  }
