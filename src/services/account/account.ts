import type { Reads } from '@/calls/reads'
import { endpoint } from '@/calls/request'
import { requestShop, type ShopReply } from '@/calls/request-shop'
import { getServerUrl } from '@/calls/server'
import { storedToken } from '@/calls/tokens'
import { httpRequest, NoAnswer } from '@/runtime'
import { setSpread } from '@/store/global-data'
import type { UserInfo } from '@/store/records'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

/** A phone number and the SMS code that proves it. */
export interface ProvenPhone {
  phone: string
  captcha: string
}

/** One school that knows an account. */
export interface AccountSchool {
  deptId: Id
  companyName?: string
  schoolName?: string
}

const memberReads: Reads<UserInfo> = { phone: 'text', phonenumber: 'text', level: 'code', messageNum: 'code' }

/** The signed-in member's record; `getUserInfo` of the session makes it the app's. */
export const getMember = (flags: { quiet?: boolean; noWait?: boolean } = {}): Answer<UserInfo> =>
  requestShop.get('user', {}, { noWait: true, reads: memberReads, ...flags })

export const userEdit = (profile: { nickname: string; avatar?: string; phone?: string }): Answer =>
  requestShop.post('user/edit', profile)

/** Gives a member without a phone their first one. */
export const iosBinding = (phone: ProvenPhone): Answer => requestShop.post('binding/first', { ...phone })

/** Signs in whoever owns the phone. */
export const getUserPhone = (
  login: ProvenPhone & { type: 'iosWx' | 'androidWx'; key: string },
): Answer<{ token: string; uid: Id }> => requestShop.post('binding/login', { ...login })

/** Proves the present phone, so that `bindingPhone` may change it. */
export const bindingVerify = (phone: ProvenPhone): Answer => requestShop.post('binding/verify', { ...phone })

export const bindingPhone = (phone: ProvenPhone): Answer => requestShop.post('binding/phone', { ...phone })

/** The promoter that the shop has heard of in this run. */
let toldSpread = ''

/** Somebody's link or code has brought the learner: the shop hears it of a member now, and of a guest with the next login. */
export function followPromoter(spread: string): void {
  setSpread(spread)
  if (!useSession().isLogin || spread === toldSpread) return
  toldSpread = spread
  void requestShop.post('binding/spread', { spread }, { quiet: true }).catch(() => null)
}

export const getOrgInfoByMemberAccount = endpoint<AccountSchool[]>('GET', '/api-pro/school/org/getOrgInfoByMemberAccount', {
  noCheckAuth: true,
  noPanel: true,
  reads: {},
})

/** Sends an SMS each time that it arrives. */
export const getCode = endpoint('POST', '/api-pro/common/sendCode', { noLoading: true, noCheckAuth: true, noPanel: true, once: true })

/** Sets a new password; its code works once. Other phones are signed out by it; this one names its session, if it has one. */
export const findPsw = endpoint('POST', '/api-pro/school/member/resetPwd', { noLoading: true, noPanel: true, once: true })

/** Ends the session at the service. It rejects when that couldn't be asked; any answer of the service itself will do. */
export async function endSession(): Promise<void> {
  const { status } = await httpRequest({
    url: `${getServerUrl()}/auth/token/logout`,
    method: 'DELETE',
    header: { Authorization: `Bearer ${storedToken()}` },
  })
  if (status >= 500) throw new NoAnswer()
}
