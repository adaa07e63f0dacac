/*
 * Answers the requests about a member's own account: profile, pictures, phone, devices, inviter
 * and closing. Most handlers first get the member from `needMember` and then change that object
 * directly. Changing a phone takes two calls in the same session: `binding/verify` proves the old
 * phone and notes a deadline under the token, and `binding/phone` needs that note and removes it.
 * `bindPhone` does the last step both for this and for a first phone.
 */
import { isMobile } from '../../../src/utils/account-rules'
import { levels } from '../../data/rewards'
import { number, same, text } from '../../fields'
import { toYuan } from '../../money'
import { ownPicture, sendPicture, showPicture, storePicture } from '../../pictures'
import { findMajor, majorRecord, schoolOf } from '../../school/catalogue'
import { pointsLeft } from '../../shop/orders'
import { commissionOf } from '../../shop/promotion'
import { experience, levelOf } from '../../shop/rewards'
import { purseOf, sumOf, wallet } from '../../shop/wallet'
import { ok, Refusal, remember, Reply, rows, type Call, type Routes } from '../../topic'
import { bearerOf, needMember, tokenOf } from '../access'
import { closeAccount } from '../closing'
import { devicesOf } from '../devices'
import { bindPromoter, members, rememberOfMember, type Member } from '../members'
import { unreadMessages } from '../messages'
import { useCode } from '../sms'
import { admit, memberByPhone } from './auth'

/**
 * Ten minutes in milliseconds, 600,000.
 */
const PHONE_CHANGE_TIME = 10 * 60_000

/** Until when a session may bind another phone, after its member proved the old one; by token. */
const phoneChanges = remember('phone changes', () => new Map<string, number>())

/**
 * Spread as it is into the record of the member, so each key in here becomes a field of the
 * answer.
 */
export const standing = rememberOfMember('standing', ({ subscribed = false }) => ({ subscribe: subscribed as boolean }))

/**
 * Gathers the profile from several topics. Some values appear under more than one name, such as
 * `userId` and `uid`, or the nickname under four; a change to one has to reach them all.
 */
function memberRecord(call: Call, member: Member) {
  const { userId, orgDeptId, phone, nickname, avatar, majorId, spreadPid = 0 } = member
  const major = findMajor(majorId)
  // Counts from 1 while the list of levels counts from 0: level 2 takes its name from `levels[1]`.
  const level = levelOf(member)
  /** A school may also have made somebody one. */
  const vip = member.vip || level > 1
  return {
    userId,
    orgDeptId,
    nickname,
    avatar,
    phone,
    majorId,
    vip,
    spreadPid,
    uid: userId,
    phonenumber: phone,
    nickName: nickname,
    name: nickname,
    realName: nickname,
    majorObject: major ? majorRecord(major) : null,
    level,
    vipName: vip ? levels[level - 1]!.name : '',
    vipIcon: vip ? `/static/images/me/level-${level}.svg` : '',
    nowMoney: toYuan(purseOf(call, member).balance),
    brokeragePrice: toYuan(commissionOf(call, member)),
    integral: pointsLeft(member),
    experience: sumOf(experience(member)),
    ...standing(member),
    messageNum: unreadMessages(call, member),
    rechargeSwitch: wallet(member).canRecharge ? 1 : 0,
  }
}

/**
 * Sets the phone only after every check, so a refusal leaves the old one in place.
 */
function bindPhone(call: Call, member: Member): void {
  const phone = text(call.data.phone)
  if (!isMobile(phone)) throw new Refusal(400, '请输入正确的手机号码')
  useCode(call, phone, text(call.data.captcha))
  // Only the same school counts: one phone may belong to accounts at two schools. The member is in
  // this list too, so their present number is refused as well.
  const schoolmates = [...members(call).values()].filter(({ orgDeptId }) => orgDeptId === member.orgDeptId)
  if (schoolmates.some((other) => same(other.phone, phone))) throw new Refusal(500, '该手机号已绑定其他账号')
  member.phone = phone
}

/** A member's profile and the phone that they sign in with. */
export const routes: Routes = {
  'GET /api-shop/front/user': (call) => {
    const member = needMember(call)
    // Being signed in isn't enough here: the header must repeat the token of the call.
    if (call.headers['admin-token'] !== tokenOf(call)) throw new Refusal(403, '没有相关权限')
    return ok(memberRecord(call, member))
  },

  // The form also carries the phone, which only changes by its own way.
  'POST /api-shop/front/user/edit': (call) => {
    const member = needMember(call)
    // Trimmed before it is measured, so blanks alone count as empty and those at the ends don't
    // use up the 20.
    const nickname = text(call.data.nickname).trim()
    if (!nickname || nickname.length > 20) throw new Refusal(400, '用户姓名为1-20个字')
    member.nickname = nickname
    // A picture that `ownPicture` gives nothing for leaves the present avatar, while the nickname
    // still changes.
    member.avatar = ownPicture(text(call.data.avatar)) ?? member.avatar
    showPicture(call, member, member.avatar)
    return ok()
  },

  'POST /api-shop/front/upload/image': async (call) => ok({ url: await storePicture(call) }),

  // Its answer comes as if it were part of an address.
  'POST /api-pro/common/uploadIcon': async (call) => new Reply(200, encodeURIComponent(JSON.stringify(ok(call.origin + (await storePicture(call)))))),

  'GET /static/upload/:name': (call) => sendPicture(call),

  'POST /api-shop/front/binding/first': (call) => {
    const member = needMember(call)
    // Whoever has a phone must prove it first, by way of `binding/verify`.
    if (member.phone) throw new Refusal(500, '已绑定手机号')
    bindPhone(call, member)
    return ok()
  },

  'POST /api-shop/front/binding/login': (call) => {
    const { token, userId } = admit(call, memberByPhone(call, schoolOf(call), call.data.captcha, null))
    return ok({ token, uid: userId })
  },

  'POST /api-shop/front/binding/verify': (call) => {
    const { phone } = needMember(call)
    if (!same(phone, call.data.phone)) throw new Refusal(500, '手机号与当前绑定的不一致')
    useCode(call, phone, text(call.data.captcha))
    // Kept by token, so another session of the same member can't use this proof. Verifying again
    // starts the ten minutes anew.
    phoneChanges(call).set(tokenOf(call), Date.now() + PHONE_CHANGE_TIME)
    return ok()
  },

  'POST /api-shop/front/binding/phone': (call) => {
    const member = needMember(call)
    const until = phoneChanges(call).get(tokenOf(call))
    if (!until || until < Date.now()) throw new Refusal(500, '请先验证原手机号')
    bindPhone(call, member)
    // Comes after `bindPhone`, so a mistyped code or a number in use can be tried again within the
    // time, but one proof serves for one change.
    phoneChanges(call).delete(tokenOf(call))
    return { ...ok(), message: '更换绑定成功' }
  },

  // Its answer may have been lost, and it comes again.
  'GET /api-shop/front/user/cancel': (call) => {
    // Looks at the bearer first, so the repeated call of a closed account gets its ok and closes
    // nothing twice.
    if (!bearerOf(call)?.isGone) closeAccount(call, needMember(call))
    return ok()
  },

  'GET /api-pro/school/member/getLoginDeviceList': (call) => rows(devicesOf(needMember(call))),

  'POST /api-shop/front/binding/spread': (call) => {
    // Answers ok even when `bindPromoter` changes nothing, as for an unknown inviter, oneself or a
    // member who already has one.
    bindPromoter(call, needMember(call), number(call.data.spread))
    return ok()
  },
}
