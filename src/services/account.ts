import type { UserInfo } from '@/store/records'
import type { Id } from '@/utils/ids'
import { requestShop, type ShopReply } from './request-shop'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

/** A phone number and the SMS code that proves it. */
export interface ProvenPhone {
  phone: string
  captcha: string
}

export interface AppVersion {
  appVersion: string
  androidAddress: string
  iosAddress: string
  /** "true": the app can't be used without this version. */
  openUpgrade: string
}

/** The shop service's account calls. Each rejects when it is refused; `refusalText` reads why. */
export const getUserInfo = (): Answer<UserInfo> => requestShop.get('user')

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

export const getAppVersion = (): Answer<AppVersion> => requestShop.get('version')
