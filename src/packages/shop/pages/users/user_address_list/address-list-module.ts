/*
 * Lists the member's delivery addresses, and lets them set the default one or delete one. Both
 * actions go through change, which asks the list anew and, once the shop has agreed, also mends
 * the rows in place. The page's query is kept as a purchase, so that an address can be chosen for
 * it.
 */
import { useAction } from '@/page/action'
import { usePager } from '@/page/answers'
import { modal, toast, usePage } from '@/runtime'
import { shopList } from '@/services/shop/answers'
import { purchaseQuery, type PurchaseQuery } from '@/services/shop/checkout'
import { delAddress, getAddressList, setAddressDefault, type DeliveryAddress } from '@/services/shop/user'
import { registerModuleCustom } from '@/store/page-module'
import type { Id } from '@/utils/ids'

export const useAddressListModule = registerModuleCustom('addressListModule', () => {
  const page = usePage<PurchaseQuery>()
  const addresses = usePager(shopList(getAddressList), undefined, { covers: true, pageSize: 20 })
  /** What is to be sent to one of them. */
  const purchase = purchaseQuery({ ...page.query, preOrderNo: page.query.preOrderNo ?? '0' })

  /** What has changed shows at once, also when the list can't be asked for again. After a lost answer the list alone tells. */
  async function change(asked: Promise<unknown>, changed: (rows: DeliveryAddress[]) => DeliveryAddress[]): Promise<void> {
    // finally passes a refusal on: the list is still refreshed, but neither the rows below nor the
    // caller's success toast follow.
    await asked.finally(() => void addresses.refresh())
    addresses.rows = changed(addresses.rows)
  }

  const ofRow = ({ id }: DeliveryAddress): Id => id

  const radioChange = useAction(async ({ id }: DeliveryAddress) => {
    // There is one default at most: the tapped row gets true and each other row false, whatever it
    // had before.
    await change(setAddressDefault(id), (rows) => rows.map((row) => ({ ...row, isDefault: row.id === id })))
    void toast('设置成功', 'success')
  }, ofRow)

  const remove = useAction(async ({ id }: DeliveryAddress) => {
    if (!(await modal({ content: '确定删除该地址' }))) return
    await change(delAddress(id), (rows) => rows.filter((row) => row.id !== id))
    void toast('删除成功', 'success')
  }, ofRow)

  page.onShow(() => void addresses.refresh())

  return { addresses, purchase, isChoice: purchase.preOrderNo !== '0', radioChange, remove }
})
