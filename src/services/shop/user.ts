import { requestShop, type ShopReply } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'
import type { Listed, PageParams } from './store'

type Answer<Data = unknown> = Promise<ShopReply<Data>>

export interface DeliveryAddress {
  id: number
  realName: string
  phone: string
  province: string
  city: string
  district: string
  /** The district in the region tree; 0 when none. */
  cityId: number
  detail: string
  isDefault: boolean
}

/** `id` 0 makes a new one. */
export interface SavedAddress extends Pick<DeliveryAddress, 'id' | 'realName' | 'phone' | 'detail' | 'isDefault'> {
  address: Pick<DeliveryAddress, 'province' | 'city' | 'district' | 'cityId'>
}

export const getAddressList = (params: PageParams): Answer<Listed<DeliveryAddress>> => requestShop.get('user/getAddressList', { ...params })

/** null when it is gone. */
export const getAddressDetail = (id: Id): Answer<DeliveryAddress | null> => requestShop.get('user/getAddressDetail', { id })

export const editAddress = (address: SavedAddress): Answer<{ id: number }> => requestShop.post('user/editAddress', { ...address })

export const setAddressDefault = (id: Id): Answer => requestShop.post('user/setAddressDefault', { id })

export const delAddress = (id: Id): Answer => requestShop.post('user/delAddress', { id })

/** Reports a points task as done. Nobody waits for it. */
export const integralSave = (taskId: Id): void =>
  void requestShop.post('user/integralSave', { id: taskId }, { quiet: true }).catch(() => null)
