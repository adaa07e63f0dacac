import { shallowRef } from 'vue'
import { position, usePage } from '@/runtime'
import { usePager } from '@/services/answers'
import { shopList } from '@/services/shop/answers'
import { keepPlace, keptPlace } from '@/services/shop/pickup'
import { storeListApi } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'

export const useStoreListModule = registerModuleCustom('storeListModule', () => {
  const page = usePage()
  /** Once it is known, the list starts again with the nearest stores. */
  const place = shallowRef(keptPlace())
  const stores = usePager(shopList((params) => storeListApi({ ...params, ...place.value })), () => ({ ...place.value }), { pageSize: 20 })

  async function selfLocation(): Promise<void> {
    const found = await position()
    if (!found) return
    keepPlace(found)
    place.value = keptPlace()
  }

  if (!place.value.latitude) void selfLocation()
  page.onShow(() => void stores.refresh())

  return { stores }
})
