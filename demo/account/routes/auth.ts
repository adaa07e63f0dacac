import { settings } from '../../../hybrid/settings'
import { keys } from '../../../src/keys'
import type { School } from '../../data/schools'
import { number, same, text } from '../../fields'
import { findMajor, findSchool, majorsOf, relatedSchools, schoolOf } from '../../school/catalogue'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { closeSession, endSessions, liveSession, openSession, renewSession, tokenOf, type Session } from '../access'
import { bindDevice } from '../devices'
import { addMember, bindPromoter, members, type Member } from '../members'
import { endChecks } from '../signings'
import { sendCode, useCode } from '../sms'
import { bindWechat, checkBinding } from '../wechat'

const isPassword = (password: string): boolean => /^.{8,20}$/.test(password) && /[a-z]/.test(password) && /[A-Z]/.test(password) && /\d/.test(password)

const membersAround = (call: Call, school: School): Member[] => {
  const ids = relatedSchools(school).map(({ id }) => id)
  return [...members(call).values()].filter((member) => ids.includes(member.orgDeptId))
}

/** Members of the school, its head or its branches who sign in with this account name or phone. */
export const membersKnownAs = (call: Call, school: School, account: string): Member[] =>
  membersAround(call, school).filter((member) => same(member.account, account) || same(member.phone, account))

/** The same for somebody who has proved to own the phone: an account name proves nothing. */
const membersWithPhone = (call: Call, school: School, phone: string): Member[] => membersAround(call, school).filter((member) => same(member.phone, phone))

/** The school in which somebody signs in. */
function loginSchool(call: Call): School {
  const school = findSchool(text(call.headers.orgid) || text(call.data.lockOrgId))
  if (!school) throw new Refusal(500, '机构不存在')
  return school
}

/** Of several memberships the one at the chosen school; a single one elsewhere in the family will do. */
function chooseMember(members: Member[], school: School): Member | undefined {
  const member = members.find(({ orgDeptId }) => orgDeptId === school.id)
  if (!member && members.length > 1) throw new Refusal(500, '请选择分校')
  return member ?? members[0]
}

/** Everybody may use the guest account: each phone is a member of its own with it. */
function guestOn(call: Call, school: School): Member {
  const phone = text(call.data.deviceId)
  const known = [...members(call).values()].find(({ guestPhone, orgDeptId }) => same(guestPhone, phone) && orgDeptId === school.id)
  return known ?? addMember(members(call), { orgDeptId: school.id, nickname: '游客', guestPhone: phone })
}

function byPassword(call: Call): Member {
  const school = loginSchool(call)
  if (same(call.data.userName, keys.guestName) && same(call.data.password, keys.guestPassword)) return guestOn(call, school)
  const member = chooseMember(membersKnownAs(call, school, text(call.data.userName)), school)
  if (!member?.password || member.password !== text(call.data.password)) throw new Refusal(500, '账号或密码错误')
  return member
}

/** Whoever has proved to own the phone; an unknown one becomes a new member of the school. They choose their branch before the code is spent. */
export function memberByPhone(call: Call, school: School, code: unknown, majorId: unknown): Member {
  const phone = text(call.data.phone)
  const known = chooseMember(membersWithPhone(call, school, phone), school)
  useCode(call, phone, text(code))
  if (known) return known
  // Whose login is refused doesn't become a member by it.
  checkBinding(call)
  const major = findMajor(majorId)
  return addMember(members(call), {
    orgDeptId: school.id,
    phone,
    nickname: `学员${phone.slice(-4)}`,
    majorId: major && majorsOf(school).includes(major) ? major.majorId : null,
  })
}

const bySms = (call: Call): Member => memberByPhone(call, loginSchool(call), call.data.code, call.data.majorId)

/** As the app tells it of an iPhone, by either way to sign in. */
const isIphone = ({ data }: Call): boolean => ['5', '7'].includes(text(data.tokenType)) || same(data.type, 'iosWx')

/** Signs in who has proved to be this member. */
export function admit(call: Call, member: Member): Session {
  checkBinding(call, member)
  bindDevice(call, member)
  bindWechat(call, member)
  bindPromoter(call, member, number(call.data.spreadPid) || number(call.data.ownerUserId))
  endChecks(call)
  return openSession(call, { userId: member.userId, deviceId: text(call.data.deviceId), isIos: isIphone(call) })
}

/** The app, and the web pages beside it. */
const clients = new Map([
  [keys.clientId, keys.clientSecret],
  [settings.clientId, settings.clientSecret],
])

const grants = new Map([
  ['password', byPassword],
  ['sms', bySms],
])

function logIn(call: Call): Session {
  const { client_id, client_secret, grant_type, refresh_token } = call.data
  if (!same(client_secret, clients.get(text(client_id)))) throw new Refusal(401, '客户端认证失败')
  if (grant_type === 'refresh_token') return renewSession(call, text(refresh_token))
  const grant = grants.get(text(grant_type))
  if (!grant) throw new Refusal(400, '不支持的登录方式')
  return admit(call, grant(call))
}

/** Tokens, SMS codes and passwords. */
export const routes: Routes = {
  'GET /auth/oauth/token': (call) => {
    const { token, refreshToken, userId, ends } = logIn(call)
    return {
      access_token: token,
      token_type: 'bearer',
      refresh_token: refreshToken,
      expires_in: Math.round((ends - Date.now()) / 1000),
      scope: 'server',
      user_id: userId,
      org_dept_id: members(call).get(userId)!.orgDeptId,
    }
  },

  'GET /auth/oauth/check_token': (call) => {
    const session = liveSession(call, text(call.data.token))
    return session ? { active: true, user_id: session.userId, exp: Math.floor(session.ends / 1000) } : { active: false }
  },

  'DELETE /auth/token/logout': (call) => {
    closeSession(call)
    endChecks(call)
    return ok()
  },

  'POST /api-pro/common/sendCode': (call) => {
    sendCode(call, text(call.data.phone), schoolOf(call).name)
    return ok()
  },

  'POST /api-pro/school/member/resetPwd': (call) => {
    const { data } = call
    const phone = text(data.phone)
    const password = text(data.pwd)
    const school = findSchool(data.orgId)
    if (!school) throw new Refusal(500, '机构不存在')
    if (!isPassword(password)) throw new Refusal(500, '密码为8-20位，必须包含大小写字母和数字')
    const member = chooseMember(membersWithPhone(call, school, phone), school)
    useCode(call, phone, text(data.code))
    if (!member) throw new Refusal(500, '该手机号尚未注册')
    member.password = password
    endSessions(call, ({ userId, token }) => userId === member.userId && token !== tokenOf(call))
    return ok()
  },
}
