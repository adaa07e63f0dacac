import { computed, ref, watch } from 'vue'
import { useAction } from '@/page/action'
import { usePager, useRows } from '@/page/answers'
import { toast, usePage } from '@/runtime'
import { shopList } from '@/services/shop/answers'
import { removeFavourites } from '@/services/shop/favourites'
import { getCollectList, getProductHot } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'
import type { Id } from '@/utils/ids'

export const useCollectionModule = registerModuleCustom('collectionModule', () => {
  const page = usePage()
  const products = usePager(shopList(getCollectList), undefined, { covers: true })
  /** Shown where there are no favourites. */
  const hot = useRows(shopList(getProductHot))

  /** The ticked favourites, by their own ids. */
  const checked = ref<Id[]>([])
  // One that is gone, also by its own page, is ticked no longer.
  watch(() => products.rows, (rows) => (checked.value = checked.value.filter((id) => rows.some((row) => row.id === id))))
  const isAllChecked = computed(() => products.rows.every(({ id }) => checked.value.includes(id)))

  function check(ids: Id[], isChecked: boolean): void {
    const others = checked.value.filter((id) => !ids.includes(id))
    checked.value = isChecked ? [...others, ...ids] : others
  }

  async function remove(ids: Id[]): Promise<void> {
    // After a lost answer the list alone tells whether they are gone.
    await removeFavourites(products.rows.filter(({ id }) => ids.includes(id))).finally(() => void products.refresh())
    // At once, also when the list can't be asked for again.
    products.rows = products.rows.filter(({ id }) => !ids.includes(id))
  }

  const removeRow = useAction((id: Id) => remove([id]), (id) => id)
  const removeChecked = useAction(() => (checked.value.length ? remove(checked.value) : void toast('请选择商品')))

  page.onShow(() => {
    void products.refresh()
    void hot.load()
  })

  return { products, hot, checked, isAllChecked, check, removeRow, removeChecked }
})
