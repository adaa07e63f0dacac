import type { Flags, Params, Reply } from '@/calls/request'
import { isLoginDue, isUnanswered, refusalText, type ShopReply } from '@/calls/request-shop'
import type { Loaded } from '@/page/answers'
import { toast } from '@/runtime'
import type { Listed, PageParams } from './store'

/** The shop says no, and will say so again. Else nobody can tell, or the learner is on the way to the login. */
export const isRefused = (refusal: unknown): boolean => !isUnanswered(refusal) && !isLoginDue(refusal)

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

/** Asks for those parts of a page that a lost answer has left out: when the learner returns, or tries again with another part. */
export function loadMissing(...parts: Pick<Loaded, 'state' | 'load'>[]): void {
  for (const { state, load } of parts) if (state === 'idle' || state === 'failed') void load()
}
