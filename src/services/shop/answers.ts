import { toast } from '@/runtime'
import type { Flags, Params, Reply } from '../request'
import { refusalText, type ShopReply } from '../request-shop'
import type { Listed, PageParams } from './store'

/** The shop's calls reject; what a page shows comes from calls that always resolve and have told why there is nothing. */
async function settle<Data>(asked: Promise<Data>, { quiet }: Flags): Promise<Reply<Data>> {
  try {
    const data = await asked
    return { code: 200, data, rows: data }
  } catch (refusal) {
    if (!quiet) void toast(refusalText(refusal))
    return { code: 'fail' } as Reply<never>
  }
}

/** A call of the shop for `useAnswer()`; for `useRows()` where its answer is nothing but the rows. */
export const shopAnswer =
  <Data>(ask: (params: Params) => Promise<ShopReply<Data>>) =>
  (params: Params, flags: Flags): Promise<Reply<Data>> =>
    settle(ask(params).then(({ data }) => data), flags)

/** A call that answers a page of a list, for `usePager()`. With `useRows()` it brings the first page. */
export const shopList =
  <Row>(ask: (params: PageParams & Params) => Promise<ShopReply<Listed<Row>>>) =>
  ({ pageNum = 1, pageSize = 10, ...params }: Params, flags: Flags): Promise<Reply<Row[]>> =>
    settle(ask({ page: Number(pageNum), limit: Number(pageSize), ...params }).then(({ data }) => data.list), flags)
