import { usePage } from '@/runtime'
import { useAnswer, usePager, type Asking } from '@/services/answers'
import { shopAnswer, shopList } from '@/services/shop/answers'
import { followShop } from '@/services/shop/changes'
import { getProductHot } from '@/services/shop/store'
import { getuserDalance } from '@/services/shop/wallet'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** Each part comes and fails by itself, and the ways on are there at once. */
const beside = { beside: true }

/** The member's account with the shop, as the shop has booked it. */
export const useUserMoneyModule = registerModuleCustom(
  'userMoneyModule',
  () => {
    const page = usePage()
    const session = useSession()
    const forMembers: Asking = () => (session.isLogin ? {} : undefined)
    const statistics = useAnswer(shopAnswer(getuserDalance), forMembers, beside)
    const hostProduct = usePager(shopList(getProductHot), forMembers, beside)

    followShop(() => void statistics.load())
    page.onShow(() => void hostProduct.refresh())
    page.onBottom(() => void hostProduct.next())

    return { statistics, hostProduct }
  },
  { showLoadding: false },
)
