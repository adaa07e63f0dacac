import { dateTimeText, daysFromNow } from '../dates'
import { same, text } from '../fields'
import { Refusal, type Call } from '../topic'
import { rememberOfMember, type Member } from './members'

const MOBILE = 1
const COMPUTER = 2

/** What a member has signed in on, and when they last did. */
export interface Device {
  deviceId: string
  deviceName: string
  loginType: typeof MOBILE | typeof COMPUTER
  createTime: string
}

/** So many phones may use an account. */
const MOST_PHONES = 3

const formerly = (deviceId: string, deviceName: string, ago: number, loginType: Device['loginType'] = MOBILE): Device => ({
  deviceId,
  deviceName,
  loginType,
  createTime: dateTimeText(daysFromNow(-ago, '20:16')),
})

/** The last used first. */
const known = rememberOfMember('devices', ({ phonesUsedUp, hasComputer }) => ({
  /** Any further phone is refused. Who has no such limit is listed with the phones that they have used last. */
  isLimited: Boolean(phonesUsedUp),
  phones: phonesUsedUp ? [formerly('office-phone', 'Android-Android', 3), formerly('tablet', 'iPad-iOS', 16), formerly('old-phone', 'iPhone-iOS', 200)] : [],
  computers: hasComputer ? [formerly('computer', 'Windows-Chrome', 1, COMPUTER)] : [],
}))

export const phonesOf = (member: Member): Device[] => known(member).phones

export const devicesOf = (member: Member): Device[] => [...known(member).computers, ...phonesOf(member)]

/** The phone that a login comes from is bound by it, if it has said which one it is. */
export function bindDevice({ data }: Call, member: Member): void {
  const own = known(member)
  const deviceId = text(data.deviceId)
  const others = own.phones.filter((phone) => !same(phone.deviceId, deviceId))
  if (own.isLimited && others.length >= MOST_PHONES) throw new Refusal(10406, '登录设备数量已达上限')
  if (!deviceId) return
  const phone: Device = { deviceId, deviceName: text(data.deviceName), loginType: MOBILE, createTime: dateTimeText(new Date()) }
  own.phones = [phone, ...others].slice(0, MOST_PHONES)
}

export function releasePhone(member: Member, deviceId: unknown): void {
  const own = known(member)
  own.phones = own.phones.filter((phone) => !same(phone.deviceId, deviceId))
}
