import { reactive, ref, shallowRef } from 'vue'
import { usePager } from '@/page/answers'
import { position, usePage } from '@/runtime'
import { shopList } from '@/services/shop/answers'
import { keepPlace, keptPlace } from '@/services/shop/pickup'
import { storeListApi } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'

/** So long, in ms, the first rows wait for the phone to tell where it is. */
const PATIENCE = 2000

export const useStoreListModule = registerModuleCustom('storeListModule', () => {
  const page = usePage()
  /** What the distances are counted from. */
  const place = shallowRef(keptPlace())
  const stores = usePager(shopList((params) => storeListApi({ ...params, ...place.value })), () => ({ ...place.value }), { covers: true, pageSize: 20 })
  const isReady = ref(Boolean(place.value.latitude))
  /** The phone has told too late: rows that are there don't change places under a finger. */
  const isOffered = ref(false)

  function nearestFirst(): void {
    isOffered.value = false
    place.value = keptPlace()
  }

  async function selfLocation(): Promise<void> {
    const found = await position()
    if (found) {
      keepPlace(found)
      if (isReady.value) isOffered.value = true
      else place.value = keptPlace()
    }
    isReady.value = true
  }

  if (!isReady.value) {
    void selfLocation()
    page.after(PATIENCE, () => (isReady.value = true))
  }
  page.onShow(() => isReady.value && void stores.refresh())

  return reactive({ stores, isReady, isOffered, nearestFirst })
})
