import { usePager } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { shopList } from '@/services/shop/answers'
import { followShop } from '@/services/shop/changes'
import { getUserCoupons } from '@/services/shop/misc'
import { registerModuleCustom } from '@/store/page-module'

/** The member's own coupons: those to use, and those used or out of date. */
export const useUserCouponModule = registerModuleCustom('userCouponModule', () => {
  const navOn = keptChoice<'usable' | 'unusable'>('navOn', 'usable')
  const couponsList = usePager(
    shopList((params) => getUserCoupons({ ...params, type: navOn.value })),
    () => ({ type: navOn.value }),
    { covers: true, pageSize: 20 },
  )

  /** The shown list, tapped once more, is asked for anew. */
  function onNav(tapped: typeof navOn.value): void {
    if (tapped === navOn.value) void couponsList.reset()
    navOn.value = tapped
  }

  followShop(() => void couponsList.refresh())

  return { navOn, couponsList, onNav }
})
