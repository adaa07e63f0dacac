/*
 * Lists the coupons of the chosen kind and lets the member receive one. A received coupon is
 * marked in its row at once, and changes in the shop refresh the list.
 */
import { isUnanswered } from '@/calls/request-shop'
import { useAction } from '@/page/action'
import { usePager } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { toast } from '@/runtime'
import { shopList } from '@/services/shop/answers'
import { followShop } from '@/services/shop/changes'
import { getCoupons, setCouponReceive } from '@/services/shop/misc'
import { registerModuleCustom } from '@/store/page-module'
import type { Id } from '@/utils/ids'

/** The coupons that can be received, by kind. */
export const useGetCouponModule = registerModuleCustom('getCouponModule', () => {
  const type = keptChoice('type', 1)
  const couponsList = usePager(
    shopList(async (params) => {
      // The coupons stand directly in data here, so they are wrapped as the list that shopList is
      // given elsewhere.
      const answer = await getCoupons({ ...params, type: type.value })
      return { ...answer, data: { list: answer.data } }
    }),
    () => ({ type: type.value }),
    { covers: true, pageSize: 20 },
  )

  const getCoupon = useAction(
    async (id: Id) => {
      await setCouponReceive(id).catch(async (refusal: unknown) => {
        // It may be the member's all the same.
        if (isUnanswered(refusal)) await couponsList.refresh()
        // The refresh has to end first, as its rows decide: a lost answer counts as success if the
        // coupon now reads isUse. Anything else is thrown, and the row stays unmarked.
        if (!isUnanswered(refusal) || !couponsList.rows.some((row) => row.id === id && row.isUse)) throw refusal
      })
      couponsList.rows = couponsList.rows.map((row) => (row.id === id ? { ...row, isUse: true } : row))
      void toast('领取成功')
    },
    (id) => id,
  )

  followShop(() => void couponsList.refresh())

  return { type, couponsList, getCoupon }
})
