import type { ShopReply } from '@/calls'
import { useSession } from '@/store/session'
import type { ProvenPhone } from './account'
import { getUserInfo } from './session'

/** Nothing would tell then whether it has been bound anew. */
export const ownPhoneFault = (phone: string): string => (phone === useSession().userInfo.phone ? '您的账号已绑定该手机号' : '')

/**
 * Binds a phone to the member and returns what the learner is told. The answer may have been lost, this one's or that of an earlier
 * try, after which the shop refuses: then the member's record tells whether the phone is theirs.
 */
export async function bindPhone(call: (proven: ProvenPhone) => Promise<ShopReply>, proven: ProvenPhone): Promise<string> {
  const fault = ownPhoneFault(proven.phone)
  if (fault) throw fault
  const reply = await call(proven).catch(async (refusal: unknown) => {
    await getUserInfo()
    if (useSession().userInfo.phone !== proven.phone) throw refusal
    return undefined
  })
  if (reply) void getUserInfo()
  return reply?.message || '绑定手机号成功'
}
