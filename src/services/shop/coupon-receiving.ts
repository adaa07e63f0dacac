import { isUnanswered, toLogin } from '@/calls'
import { useAction, type Action } from '@/page'
import { toast } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { setCouponReceive, type CouponRecord } from './coupons'

/** What a tap on a coupon of that list does, by its id; `renew` asks for the list anew. */
export const useCouponReceiving = (list: { rows: CouponRecord[] }, renew: () => Promise<void>): Action<[Id]> =>
  useAction(
    async (id) => {
      if (!useSession().isLogin) return void toLogin()
      await setCouponReceive(id).catch(async (refusal: unknown) => {
        // It may be the member's all the same, or nobody's any more.
        const renewed = renew()
        if (isUnanswered(refusal)) await renewed
        if (!isUnanswered(refusal) || !list.rows.some((row) => row.id === id && row.isUse)) throw refusal
      })
      list.rows = list.rows.map((row) => (row.id === id ? { ...row, isUse: true } : row))
      void toast('领取成功')
    },
    (id) => id,
  )
