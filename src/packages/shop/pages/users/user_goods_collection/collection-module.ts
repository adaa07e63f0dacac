import { computed, ref } from 'vue'
import { toast, usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { usePager, useRows } from '@/services/answers'
import { shopList } from '@/services/shop/answers'
import { collectDelAll, getCollectList, getProductHot } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

export const useCollectionModule = registerModuleCustom('collectionModule', () => {
  const page = usePage()
  const session = useSession()
  const products = usePager(shopList(getCollectList), () => (session.isLogin ? {} : undefined))
  /** Shown where there are no favourites. */
  const hot = useRows(shopList(getProductHot), undefined, { beside: true })

  /** The ticked favourites, by their own ids. */
  const checked = ref<Id[]>([])
  const isAllChecked = computed(() => products.rows.every(({ id }) => checked.value.includes(id)))

  function check(ids: Id[], isChecked: boolean): void {
    const others = checked.value.filter((id) => !ids.includes(id))
    checked.value = isChecked ? [...others, ...ids] : others
  }

  const remove = useAction(async (ids: Id[]) => {
    if (!ids.length) return void toast('请选择商品')
    await collectDelAll(ids)
    check(ids, false)
    await products.refresh()
  })

  page.onShow(() => {
    void products.refresh()
    void hot.load()
  })

  return { products, hot, checked, isAllChecked, check, remove }
})
