/*
 * Lets signed-in members see and edit their own account: profile, picture, phone number and who
 * invited them. The routes find the member through the session and change that record in the
 * shared state directly. Changing a bound phone takes two calls in the same session: verify
 * confirms the old number and opens a time window, then phone binds the new one and closes it. A
 * first phone needs no window, and the login route works without a session, opening one for
 * whoever proves a phone.
 */
import { randomUUID } from 'node:crypto'
import { liveSession, needMember, openSession, tokenOf } from '../access'
import { findMajor, majorRecord, schoolOf } from '../catalogue'
import { isMobile, number, same, text } from '../fields'
import { ok, Refusal, type Call, type Routes } from '../http'
import { useCode } from '../sms'
import type { Member, State } from '../state'
import { memberByPhone } from './auth'

/**
 * In milliseconds: after the old number is verified, 600,000 ms remain to bind the new one.
 */
const PHONE_CHANGE_TIME = 10 * 60_000
/**
 * Doubles as the list of accepted types: one that has no ending here is refused by storePicture.
 */
const PICTURE_TYPES: Record<string, string> = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/gif': 'gif', 'image/webp': 'webp' }
const PICTURE_SIZE = 10 * 1024 * 1024

/**
 * Fields are picked by hand, so the member's password, devices and inviter stay out of the answer.
 * The nickname goes out under four names and the phone under two; a new field has to be added here
 * to be sent.
 */
function memberRecord(member: Member) {
  const { userId, orgDeptId, phone, nickname, avatar, majorId, vip } = member
  const major = findMajor(majorId)
  return {
    userId, orgDeptId, nickname, avatar, phone, majorId, vip,
    uid: userId,
    phonenumber: phone,
    nickName: nickname,
    name: nickname,
    realName: nickname,
    majorObject: major ? majorRecord(major) : null,
    vipName: vip ? '题库会员' : '',
    vipIcon: '',
    nowMoney: '0.00',
    brokeragePrice: '0.00',
    integral: 0,
    experience: 0,
    level: 0,
    subscribe: false,
    rechargeSwitch: 1,
    messageNum: 0,
  }
}

/** Members only show pictures that lie with us; the path alone holds at every address of the service. */
const ownPicture = (address: string): string | undefined => /\/static\/[\w./-]+$/.exec(address)?.[0]

async function storePicture(state: State, { data }: Call): Promise<string> {
  // Takes the first file in the form, whatever its field is called; further files are ignored.
  const picture = Object.values(data).find((value) => value instanceof File)
  const ending = PICTURE_TYPES[picture?.type ?? '']
  if (!picture || !ending) throw new Refusal(400, '请上传图片文件')
  // Exactly 10,485,760 bytes still pass; one more is refused. The check comes before the bytes are
  // read into a buffer.
  if (picture.size > PICTURE_SIZE) throw new Refusal(400, '图片不能超过10MB')
  const name = `${randomUUID()}.${ending}`
  state.uploads.set(name, { type: picture.type, body: Buffer.from(await picture.arrayBuffer()) })
  // The path has the form that ownPicture accepts, so it can be sent back as the avatar when the
  // profile is edited.
  return `/static/upload/${name}`
}

function bindPhone(state: State, member: Member, { data }: Call): void {
  const phone = text(data.phone)
  if (!isMobile(phone)) throw new Refusal(400, '请输入正确的手机号码')
  useCode(state, phone, text(data.captcha))
  // A number has to be unique within one school only; the same phone may belong to members of
  // different schools. The member is in this list too, so binding the number they already have is
  // refused as well.
  const schoolmates = [...state.members.values()].filter(({ orgDeptId }) => orgDeptId === member.orgDeptId)
  if (schoolmates.some((other) => same(other.phone, phone))) throw new Refusal(500, '该手机号已绑定其他账号')
  member.phone = phone
}

export const accountRoutes = (state: State): Routes => ({
  'GET /api-shop/front/user': (call) => ok(memberRecord(needMember(state, call))),

  // The form also carries the phone, which only changes by its own way.
  'POST /api-shop/front/user/edit': (call) => {
    const member = needMember(state, call)
    const nickname = text(call.data.nickname).trim()
    // Counted after trimming: 20 characters pass, 21 don't, and a name of spaces alone is refused.
    if (!nickname || nickname.length > 20) throw new Refusal(400, '用户姓名为1-20个字')
    member.nickname = nickname
    // An address that ends in /static/images/avatars/3.svg is stored as just that path. Without
    // such an ending, for example with a query behind it, the old picture stays and the call still
    // succeeds.
    member.avatar = ownPicture(text(call.data.avatar)) ?? member.avatar
    return ok()
  },

  'POST /api-shop/front/upload/image': async (call) => {
    needMember(state, call)
    return ok({ url: await storePicture(state, call) })
  },

  'POST /api-shop/front/binding/first': (call) => {
    const member = needMember(state, call)
    if (member.phone) throw new Refusal(500, '已绑定手机号')
    bindPhone(state, member, call)
    return ok()
  },

  'POST /api-shop/front/binding/login': (call) => {
    const phone = text(call.data.phone)
    // Has to come before the lookup, which creates a member for an unknown phone.
    useCode(state, phone, text(call.data.captcha))
    const { userId } = memberByPhone(state, schoolOf(call), phone, null)
    return ok({ token: openSession(state, userId).token, uid: userId })
  },

  'POST /api-shop/front/binding/verify': (call) => {
    const { phone } = needMember(state, call)
    if (!same(phone, call.data.phone)) throw new Refusal(500, '手机号与当前绑定的不一致')
    useCode(state, phone, text(call.data.captcha))
    // The permission is kept on the session, not on the member, so another session of the same
    // member can't use it.
    liveSession(state, tokenOf(call))!.mayChangePhone = Date.now() + PHONE_CHANGE_TIME
    return ok()
  },

  'POST /api-shop/front/binding/phone': (call) => {
    const member = needMember(state, call)
    const session = liveSession(state, tokenOf(call))!
    if (session.mayChangePhone < Date.now()) throw new Refusal(500, '请先验证原手机号')
    bindPhone(state, member, call)
    // Reached only when binding succeeded. A refused number leaves the window open for another
    // try, while one success uses it up.
    session.mayChangePhone = 0
    return { ...ok(), message: '更换绑定成功' }
  },

  // Who has invited a member stays the same.
  'POST /api-shop/front/binding/spread': (call) => {
    const member = needMember(state, call)
    const spread = number(call.data.spread)
    // Unknown ids and the member's own are passed over without an error, and ??= keeps an inviter
    // who is already set.
    if (state.members.has(spread) && spread !== member.userId) member.spreadPid ??= spread
    return ok()
  },

  'GET /api-shop/front/version': () =>
    ok({ appVersion: '1.0.0', androidAddress: '/demo/download', iosAddress: '/demo/download', openUpgrade: 'false' }),

  'GET /api-shop/front/share': (call) => {
    const { name, logo } = schoolOf(call)
    return ok({ title: `${name}：好课免费试听`, img: `/static/images/logo-${logo}.svg` })
  },
})
