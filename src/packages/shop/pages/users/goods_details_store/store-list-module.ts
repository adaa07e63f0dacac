import { position, usePage } from '@/runtime'
import { usePager } from '@/services/answers'
import { shopList } from '@/services/shop/answers'
import { keepPlace, keptPlace } from '@/services/shop/pickup'
import { storeListApi } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'

export const useStoreListModule = registerModuleCustom('storeListModule', () => {
  const page = usePage()
  const stores = usePager(shopList((params) => storeListApi({ ...params, ...keptPlace() })), undefined, { pageSize: 20 })

  /** The stores are there before the phone knows where it is; then the nearest come first. */
  async function selfLocation(): Promise<void> {
    const place = await position()
    if (!place) return
    keepPlace(place)
    await stores.reset()
  }

  if (!keptPlace().latitude) void selfLocation()
  page.onShow(() => void stores.refresh())

  return { stores }
})
