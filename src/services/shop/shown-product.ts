import { computed, shallowRef, type ComputedRef, type ShallowRef } from 'vue'
import { isLoginDue, isUnanswered, type ShopReply } from '@/calls/request-shop'
import { useAnswer, type Loaded } from '@/page/answers'
import { useLast } from '@/page/last-answer'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { shopAnswer } from './answers'

interface ShownProduct<Detail> {
  product: ShallowRef<Detail | undefined>
  /** For `<NoRows>`, in the product's place until it is there. */
  state: ComputedRef<Loaded['state']>
  load(): Promise<void>
}

/**
 * The product or activity that a page is about, asked for when the page is shown, unless it was opened without an `id`. Where
 * the shop refuses it, it says why, and the learner is back where they came from; a lost answer can be asked for again. It
 * stays while it is asked for anew, as for somebody who has signed in.
 */
export function useShownProduct<Detail extends object>(id: Id, ask: (id: Id) => Promise<ShopReply<Detail>>): ShownProduct<Detail> {
  const page = usePage()
  const session = useSession()
  const refusal = shallowRef<unknown>()
  const isRefused = computed(() => Boolean(refusal.value) && !isUnanswered(refusal.value))

  const answer = useAnswer(
    shopAnswer(async () => {
      refusal.value = undefined
      return ask(id).catch((reason: unknown) => Promise.reject((refusal.value = reason)))
    }),
    () => (id ? { id } : undefined), { covers: true },
  )
  const product = useLast(() => answer.data)

  async function load(): Promise<void> {
    // A guest has turned back from the login.
    if (!isLoginDue(refusal.value) || session.isLogin) await answer.load()
    if (!product.value && isRefused.value) void page.back()
  }

  /** One that failed while another page lay over it is asked for again. */
  page.onShow(() => void (product.value || load()))
  // The page is about to go.
  return { product, load, state: computed(() => (isRefused.value ? 'idle' : answer.state)) }
}
