import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Params } from '@/calls'
import { useAnswer, useRows, type Asking, type Loaded } from '@/page'
import { toast, usePage } from '@/runtime'
import { getBargainIndexApi } from '@/services/shop/bargains'
import { SHOP_CHANGED } from '@/services/shop/changes'
import { getCoupons } from '@/services/shop/coupons'
import { getCombinationIndexApi } from '@/services/shop/group-purchases'
import { getSeckillIndexApi } from '@/services/shop/seckills'

/** Once the plans are there, they wait so long for the blocks above them. */
const PATIENCE_MS = 1000

const hasOffers = ({ data }: { data?: { productList: unknown[] } }): boolean => Boolean(data?.productList.length)

/** Coupons and activities of the shop, above the `plans`. `ofTopic` asks nothing for an exam without a topic. */
export function useShopBlocks(ofTopic: (params: () => Params) => Asking, plans: Loaded) {
  const page = usePage()
  const options = { stays: true }
  const coupons = useRows(
    getCoupons,
    ofTopic(() => ({ pageNum: 1, pageSize: 6 })),
    options,
  )
  // What they sell ends, and the network may be away just then.
  const ending = { ...options, renewedBy: [SHOP_CHANGED] }
  const seckill = useAnswer(
    getSeckillIndexApi,
    ofTopic(() => ({})),
    ending,
  )
  const combination = useAnswer(
    getCombinationIndexApi,
    ofTopic(() => ({})),
    options,
  )
  const bargain = useAnswer(
    getBargainIndexApi,
    ofTopic(() => ({})),
    ending,
  )
  const blocks = { coupons, seckill, combination, bargain }

  for (const answer of [coupons, combination])
    watch(
      () => answer.reason,
      (reason) => void (reason && page.isFront() && toast(reason)),
    )

  /** Those with something to show. */
  const filled = computed(() => ({
    coupons: coupons.rows.length > 0,
    seckill: hasOffers(seckill),
    combination: hasOffers(combination),
    bargain: hasOffers(bargain),
  }))
  /** Those that have a place. One that comes later would push the plans from under the finger: it gets its place at the next show. */
  const placed = shallowRef(filled.value)
  const isPlaced = ref(false)
  const place = (): void => void (placed.value = filled.value)

  function placeFirst(): void {
    if (!isPlaced.value) place()
    isPlaced.value = true
  }

  const isThere = ({ state }: Loaded): boolean => state === 'done' || state === 'failed'
  watch(
    () => Object.values(blocks).every(isThere),
    (are) => are && placeFirst(),
  )
  watch(
    () => isThere(plans),
    (are) => void (are && page.after(PATIENCE_MS, placeFirst)),
  )
  page.onShow(place)

  return reactive({
    ...blocks,
    isPlaced,
    shows: (name: keyof typeof blocks): boolean => placed.value[name] && filled.value[name],
  })
}
