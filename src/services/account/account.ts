import {
  asMember,
  callGate,
  change,
  endpoint,
  getServerUrl,
  isLoginCode,
  request,
  requestShop,
  storedToken,
  tellShop,
  type Flags,
  type Params,
  type ShopReply,
} from '@/calls'
import { httpRequest } from '@/runtime'
import { useSchool } from '@/store/school'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import type { AccountSchool } from './branches'

/** A phone number and the SMS code that proves it. */
export interface ProvenPhone {
  phone: string
  captcha: string
}

export const userEdit = (profile: { nickname: string; avatar?: string; phone?: string }): Promise<unknown> => requestShop.post('user/edit', profile)

/** Gives a member without a phone their first one. */
export const iosBinding = (phone: ProvenPhone): Promise<ShopReply> => tellShop('binding/first', { ...phone })

/** Signs in whoever owns the phone, at that school. */
export const getUserPhone = (login: ProvenPhone & { type: 'iosWx' | 'androidWx'; key: string }, orgId?: Id): Promise<{ token: string; uid: Id }> =>
  requestShop.post('binding/login', { ...login }, { orgId })

/** Proves the present phone, so that `bindingPhone` may change it. */
export const bindingVerify = (phone: ProvenPhone): Promise<unknown> => requestShop.post('binding/verify', { ...phone })

export const bindingPhone = (phone: ProvenPhone): Promise<ShopReply> => tellShop('binding/phone', { ...phone })

const getOrgInfoByMemberAccount = endpoint<AccountSchool[]>('GET', '/api-pro/school/org/getOrgInfoByMemberAccount', {
  noCheckAuth: true,
  reads: {},
})

/** The schools around the app's that know an account. A link may still be bringing the school. */
export async function findAccountSchools(account: string): Promise<AccountSchool[]> {
  await callGate.opened()
  return rowsIn(await getOrgInfoByMemberAccount({ account: account.replace(/\s/g, ''), orgId: useSchool().orgDeptId })) ?? []
}

/** Sends an SMS. */
export const getCode = change('POST', '/api-pro/common/sendCode', { noCheckAuth: true })

/** Sets a new password; its code works once. Other phones are signed out by it; this one names its session, if it has one. */
export const findPsw = change('POST', '/api-pro/school/member/resetPwd')

/** Ends the session at the service. It rejects when that couldn't be asked; any answer will do. */
export const endSession = (): Promise<unknown> =>
  httpRequest({ url: `${getServerUrl()}/auth/token/logout`, method: 'DELETE', header: { Authorization: `Bearer ${storedToken()}` } })

/**
 * Deletes the account of that member for good. The shop answers it, which tells a lapsed login by codes of its own. The login ends
 * with the account, and the phone may notice that before an answer has got through: the call names it all the same.
 */
export const cancelAccount = asMember(
  (_: Params, flags) => request('/api-shop/front/user/cancel', { header: { Authorization: `Bearer ${storedToken()}` } }, flags),
  ({ refusal }) => isLoginCode(refusal?.code),
)

const MOBILE = 1

/** What a member has signed in on. */
export interface LoginDevice {
  loginType: number
  deviceId: string
  deviceName: string
  /** Of the last login there. */
  createTime: string
}

const getLoginDeviceList = endpoint<LoginDevice[]>('GET', '/api-pro/school/member/getLoginDeviceList', { reads: { loginType: 'number' } })

/** Only phones are limited in number. */
export const getLoginPhones = async (params: Params, flags: Flags): Promise<LoginDevice[]> =>
  (rowsIn(await getLoginDeviceList(params, flags)) ?? []).filter(({ loginType }) => loginType === MOBILE)
