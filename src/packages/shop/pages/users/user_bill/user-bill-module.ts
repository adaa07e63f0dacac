/*
 * Lists the records of the member's balance, narrowed by the chosen type, and renews them when the
 * shop reports a change. The shop answers by day, and the pager gets single records.
 */
import { usePager } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { usePage } from '@/runtime'
import { shopList } from '@/services/shop/answers'
import { followShop } from '@/services/shop/changes'
import { getBillList, type BillType } from '@/services/shop/wallet'
import { registerModuleCustom } from '@/store/page-module'

export const billTypes: { value: BillType; label: string }[] = [
  { value: 'all', label: '全部' },
  { value: 'expenditure', label: '消费' },
  { value: 'income', label: '充值' },
]

/** What has changed the member's balance. */
export const useUserBillModule = registerModuleCustom('userBillModule', () => {
  const page = usePage<{ type: string }>()
  // The page's address may name a type, but one that isn't in billTypes falls back to 'all'.
  const type = keptChoice('type', billTypes.find(({ value }) => value === page.query.type)?.value ?? 'all')

  /** Record by record: a day may go on over two pages. */
  const userBillList = usePager(
    shopList(async (params) => {
      const answer = await getBillList({ ...params, type: type.value })
      // Each record takes the date of its day along: days of 3 and 2 records become 5 rows. An
      // answer without a list gives none.
      const list = (answer.data.list ?? []).flatMap(({ date, list }) => list.map((record) => ({ ...record, date })))
      return { ...answer, data: { list } }
    }),
    () => ({ type: type.value }),
    { covers: true, pageSize: 20 },
  )

  followShop(() => void userBillList.refresh())

  return { type, userBillList }
})
