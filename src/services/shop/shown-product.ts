import { isLoginDue } from '@/calls/request-shop'
import type { ShopCall } from '@/calls/shop-answers'
import { useAnswer, type Asking, type Loaded } from '@/page/answers'
import { useSession } from '@/store/session'
import { orLeave } from './or-leave'
import { slidesOf } from './slides'

/** Whether its pictures can be read. */
function hasSlides(sliderImage: string | undefined): boolean {
  try {
    slidesOf(sliderImage)
    return true
  } catch {
    return false
  }
}

/**
 * The product or activity that a page is about, with the JSON text of its pictures. Where the shop refuses it, it says why, and
 * the learner is back where they came from; a lost answer can be asked for again. It stays while it is asked for anew, as for
 * somebody who has signed in.
 */
export function useShownProduct<Detail extends object>(
  call: ShopCall<Detail>,
  asking: Asking,
  sliderImage: (detail: Detail) => string | undefined,
): Loaded & { data: Detail | undefined } {
  const session = useSession()
  /** Why only members may see it. */
  let closed: Awaited<ReturnType<typeof call>> | undefined

  const ask: ShopCall<Detail> = async (params, flags) => {
    // A guest has turned back from the login.
    if (closed && !session.isLogin) return { ...closed, refusal: closed.msg }
    const reply = await call(params, flags)
    closed = isLoginDue(reply.refusal) ? reply : undefined
    return reply.data && !hasSlides(sliderImage(reply.data)) ? { ...reply, refusal: '商品信息有误' } : reply
  }
  return useAnswer(orLeave(ask), asking, { covers: true, once: true, stays: true })
}
