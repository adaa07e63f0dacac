import { isLoginDue, refusalText, type ShopCall } from '@/calls'
import { useAnswer, type Asking, type Loaded } from '@/page'
import { useSession } from '@/store/session'
import { SHOP_CHANGED } from './changes'
import { orLeave } from './or-leave'
import { slidesOf } from './slides'

/**
 * The product or activity that a page is about, with the JSON text of its pictures. Where the shop refuses it, it says why, and
 * the learner is back where they came from; a lost answer can be asked for again. It may run out: it is asked for anew at each
 * show, and once it can't be had any more, and stays meanwhile.
 */
export function useShownProduct<Detail extends object>(
  call: ShopCall<Detail>,
  asking: Asking,
  sliderImage: (detail: Detail) => string | undefined,
): Loaded & { data: Detail | undefined } {
  const session = useSession()
  /** Why only members may see it. */
  let closed: unknown

  const ask: ShopCall<Detail> = async (params, flags) => {
    // A guest has turned back from the login.
    if (closed && !session.isLogin) throw refusalText(closed)
    try {
      const detail = await call(params, flags)
      slidesOf(sliderImage(detail))
      return detail
    } catch (refusal) {
      closed = isLoginDue(refusal) ? refusal : undefined
      throw refusal instanceof Error ? '商品信息有误' : refusal
    }
  }
  return useAnswer(orLeave(ask), asking, { covers: true, stays: true, renewedBy: [SHOP_CHANGED] })
}
