/*
 * Keeps a member's address book and hands out the tree of regions to choose from. The calls on
 * addresses first ask for the member and then work on that member's own list. Saving checks the
 * fields before it touches the book, so a refused call changes nothing.
 */
import { isMobile } from '../../../src/utils/account-rules'
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { flag, number, text } from '../../fields'
import { ok, page, Refusal, type Call, type Fields, type Routes } from '../../topic'
import { addressBook, findAddress, type Address } from '../addresses'
import { districtByNames, regionTree } from '../regions'

function neededAddress(member: Member, id: unknown): Address {
  const address = findAddress(member, id)
  if (!address) throw new Refusal(500, '收货地址不存在')
  return address
}

function makeDefault(member: Member, chosen: Address): void {
  // Compares the objects themselves, so `chosen` must be the one in the list; otherwise no address
  // would stay the default.
  for (const address of addressBook(member).list) address.isDefault = address === chosen
}

function fieldsOf({ data }: Call): Omit<Address, 'id'> {
  const [realName, phone, detail] = [text(data.realName).trim(), text(data.phone), text(data.detail).trim()]
  if (!realName) throw new Refusal(500, '请填写收货人姓名')
  if (!isMobile(phone)) throw new Refusal(500, '请输入正确的手机号码')
  const { province, city, district, cityId } = (data.address ?? {}) as Fields
  const place = districtByNames(text(province), text(city), text(district))
  // The names decide. A `cityId` may be missing or 0, but one that is given must fit them.
  if (!place || (number(cityId) && number(cityId) !== place.cityId)) throw new Refusal(500, '请选择所在地区')
  if (!detail) throw new Refusal(500, '请填写详细地址')
  return { realName, phone, detail, ...place, isDefault: flag(data.isDefault) }
}

/** Where the shop sends what a member buys. */
export const routes: Routes = {
  'GET /api-shop/front/user/getAddressList': (call) => page(call, addressBook(needMember(call)).list),

  'GET /api-shop/front/user/getAddressDetail': (call) => ok(findAddress(needMember(call), call.data.id) ?? null),

  'POST /api-shop/front/user/editAddress': (call) => {
    const member = needMember(call)
    const fields = fieldsOf(call)
    const book = addressBook(member)
    // Without an id, or with 0, the address is new and gets the next number. An edited one is
    // changed in place and keeps its position.
    const address = number(call.data.id) ? neededAddress(member, call.data.id) : { id: ++book.lastId, ...fields }
    if (!book.list.includes(address)) book.list.unshift(address)
    Object.assign(address, fields)
    if (address.isDefault) makeDefault(member, address)
    return ok({ id: address.id })
  },

  'POST /api-shop/front/user/setAddressDefault': (call) => {
    const member = needMember(call)
    makeDefault(member, neededAddress(member, call.data.id))
    return ok()
  },

  'POST /api-shop/front/user/delAddress': (call) => {
    const member = needMember(call)
    const { list } = addressBook(member)
    // An unknown id is refused before `splice`, where an index of -1 would remove the last
    // address.
    list.splice(list.indexOf(neededAddress(member, call.data.id)), 1)
    return ok()
  },

  'GET /api-shop/front/misc/getCity': () => ok(regionTree),
}
