import type { ShallowRef } from 'vue'
import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { useAnswer } from '../answers'
import { useLast } from '../last-answer'
import { isLoginDue, type ShopReply } from '../request-shop'
import { shopAnswer } from './answers'

/**
 * The product or activity that a page is about, asked for when the page is shown, unless it was opened without an `id`. Where
 * it can't be had the shop says why, and the learner is back where they came from. It stays while it is asked for anew, as for
 * somebody who has signed in.
 */
export function useShownProduct<Detail extends object>(
  id: Id,
  ask: (id: Id) => Promise<ShopReply<Detail>>,
): ShallowRef<Detail | undefined> {
  const page = usePage()
  const session = useSession()
  /** It isn't shown to guests. */
  let needsLogin = false

  const answer = useAnswer(
    shopAnswer(() =>
      ask(id).catch((refusal: unknown) => {
        needsLogin = isLoginDue(refusal)
        throw refusal
      }),
    ),
    () => (id ? { id } : undefined),
  )
  const shown = useLast(() => answer.data)

  /** One that failed while another page lay over it is asked for again. */
  page.onShow(async () => {
    if (shown.value) return
    if (!needsLogin || session.isLogin) await answer.load()
    if (answer.state === 'failed') void page.back()
  })
  return shown
}
