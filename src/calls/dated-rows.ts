import type { Reads } from './reads'
import { shopRows, type ShopCall } from './shop-answers'

interface Dated<Row> {
  /** Of a month or a day, as it is shown. */
  date: string
  list: Row[]
}

/** Like `shopRows()`, for rows that come under their dates. Pages count rows, and a date may go on over two pages. */
export function datedRows<Row>(path: string, reads: Reads<Row> = {}): ShopCall<(Row & { date: string })[]> {
  const getDates = shopRows<Dated<Row>>(path, { list: [reads] } as Reads<Dated<Row>>)
  return async (params, flags) => (await getDates(params, flags)).flatMap(({ date, list }) => list.map((row) => ({ ...row, date })))
}
