import { usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { SHOP_CHANGED } from './changes'
import { renewBalance } from './payment'

/** For a page that shows what the member's record tells of them: balance, commission, points, experience, as it is now. */
export function useOwnFigures(): void {
  const page = usePage()
  const renew = (): void => (useSession().isLogin && page.isFront() ? renewBalance() : undefined)
  page.onShow(renew)
  page.on(SHOP_CHANGED, renew)
}
