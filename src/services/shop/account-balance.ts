import { computed, reactive, shallowRef, watch } from 'vue'
import { useAnswer } from '@/page'
import { cache, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { SHOP_CHANGED } from './changes'
import { renewBalance } from './payment'
import { getuserDalance } from './wallet'

const KEPT_SECONDS = 24 * 3600
const AGAIN_MS = 3000
/** In ms: so often the shop is asked before the learner is told that it hasn't heard of a recharge yet. */
const WAITS = [0, 1000, 1000]

/** The member's account with the shop, which may hear late of a recharge that a wallet has taken. */
export function useAccountBalance() {
  const page = usePage()
  const session = useSession()
  const statistics = useAnswer(getuserDalance, undefined, { renewedBy: [SHOP_CHANGED] })
  const total = computed(() => Number(statistics.data?.recharge ?? 0))

  /** What had been recharged in all before the last time; it outlives a reload. */
  const former = shallowRef<number | ''>('')
  const key = (): string => `recharged:${session.uid}`
  page.onShow(() => (former.value = cache.get<number>(key())))

  const isAwaited = computed(() => former.value !== '' && statistics.data !== undefined && total.value <= former.value)
  watch(isAwaited, (is) => is || renewBalance())
  page.every(AGAIN_MS, () => void (isAwaited.value && page.isShown() && statistics.load()))

  /** What has been recharged in all. To be asked before a wallet opens: without it nobody can tell later whether more has come. */
  const soFar = async (): Promise<number> => Number((await getuserDalance())?.recharge ?? 0)

  /** A wallet may have taken a recharge, and the shop hasn't heard of it yet. `before`: what there was until then. */
  function awaitMore(before: number | ''): void {
    former.value = before
    cache.set(key(), before, KEPT_SECONDS)
  }

  /** A wallet has taken one. Returns whether the shop has heard of it. */
  async function hasArrived(before: number): Promise<boolean> {
    awaitMore(before)
    for (const ms of WAITS) {
      await pause(ms)
      await statistics.load()
      if (!isAwaited.value) return true
    }
    return false
  }

  return reactive({ former, statistics, isAwaited, soFar, awaitMore, hasArrived })
}
