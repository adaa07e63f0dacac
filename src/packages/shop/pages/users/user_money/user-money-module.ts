import { useAnswer, usePager, type Asking } from '@/page/answers'
import { usePage } from '@/runtime'
import { shopAnswer, shopList } from '@/services/shop/answers'
import { followShop } from '@/services/shop/changes'
import { getProductHot } from '@/services/shop/store'
import { getuserDalance } from '@/services/shop/wallet'
import { registerModuleCustom } from '@/store/page-module'

/** Each part comes and fails by itself, and the ways on are there at once. */
/** The member's account with the shop, as the shop has booked it. */
export const useUserMoneyModule = registerModuleCustom(
  'userMoneyModule',
  () => {
    const page = usePage()
    const forMembers: Asking = () => ({})
    const statistics = useAnswer(shopAnswer(getuserDalance), forMembers)
    const hostProduct = usePager(shopList(getProductHot), forMembers)

    followShop(() => void statistics.load())
    page.onShow(() => void hostProduct.refresh())
    page.onBottom(() => void hostProduct.next())

    return { statistics, hostProduct }
  },
)
