import { rememberOfMember, type Member } from '../account/members'
import { same } from '../fields'
import { districtById, type District } from './regions'

export interface Address extends District {
  id: number
  realName: string
  phone: string
  detail: string
  isDefault: boolean
}

/** The newest first. Ids are never used again, so that a checkout with a deleted one doesn't send to another. */
export const addressBook = rememberOfMember('addresses', ({ addresses = [], nickname = '', phone = '' }, userId) => ({
  lastId: userId * 1000 + addresses.length,
  list: addresses.map(({ district, detail }, index): Address => ({
    id: userId * 1000 + addresses.length - index,
    realName: nickname,
    phone,
    detail,
    isDefault: !index,
    ...districtById(district)!,
  })),
}))

export const findAddress = (member: Member, id: unknown): Address | undefined => addressBook(member).list.find((own) => same(own.id, id))

export const defaultAddress = (member: Member): Address | undefined => addressBook(member).list.find(({ isDefault }) => isDefault)
