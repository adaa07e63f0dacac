/*
 * Signs members in and out, and resets passwords. A login passes the client check, then the grant
 * type picks how the member is found, by password or by SMS code; the device check follows, and
 * only then is a session opened. Members are searched across a school's whole family, and
 * chooseMember settles which membership counts. A refresh takes a shorter way and goes straight to
 * renewing its session.
 */
import { liveSession, openSession, renewSession, tokenOf } from '../access'
import { findMajor, findSchool, majorsOf, relatedSchools, schoolOf } from '../catalogue'
import { same, text } from '../fields'
import { ok, Refusal, type Call, type Routes } from '../http'
import { sendCode, useCode } from '../sms'
import { addMember, type Member, type Session, type State } from '../state'
import type { School } from '../data/schools'
import { keys } from '../../src/keys'

/**
 * All four tests must hold: Abcdefg1 passes with its 8 characters, abcdefg1 fails for want of a
 * capital. Other characters are allowed.
 */
const isPassword = (password: string): boolean =>
  /^.{8,20}$/.test(password) && /[a-z]/.test(password) && /[A-Z]/.test(password) && /\d/.test(password)

const membersAround = (state: State, school: School): Member[] => {
  const ids = relatedSchools(school).map(({ id }) => id)
  return [...state.members.values()].filter((member) => ids.includes(member.orgDeptId))
}

/** Members of the school, its head or its branches who sign in with this account name or phone. */
export const membersKnownAs = (state: State, school: School, account: string): Member[] =>
  membersAround(state, school).filter((member) => same(member.account, account) || same(member.phone, account))

/** The same for somebody who has proved to own the phone: an account name proves nothing. */
const membersWithPhone = (state: State, school: School, phone: string): Member[] =>
  membersAround(state, school).filter((member) => same(member.phone, phone))

/** The school in which somebody signs in. */
function loginSchool(call: Call): School {
  // The header wins over the form field, which counts only when the header gives no text.
  const school = findSchool(text(call.headers.orgid) || text(call.data.lockOrgId))
  if (!school) throw new Refusal(500, '机构不存在')
  return school
}

/** Of several memberships the one at the chosen school; a single one elsewhere in the family will do. */
function chooseMember(members: Member[], school: School): Member | undefined {
  // With memberships at schools 3 and 5, choosing 3 gives the one at 3, and choosing 7 is refused
  // with a request to pick a branch. With only the one at 5, choosing 7 still gives it. An empty
  // list gives undefined, which callers must handle.
  const member = members.find(({ orgDeptId }) => orgDeptId === school.id)
  if (!member && members.length > 1) throw new Refusal(500, '请选择分校')
  return member ?? members[0]
}

function byPassword(state: State, call: Call): Member {
  const school = loginSchool(call)
  const member = chooseMember(membersKnownAs(state, school, text(call.data.userName)), school)
  // An unknown account, a member who has no password and a wrong password all get the same
  // message, so the answer doesn't tell which it was.
  if (!member?.password || member.password !== text(call.data.password)) throw new Refusal(500, '账号或密码错误')
  return member
}

/** An unknown phone becomes a new member of the school. */
export function memberByPhone(state: State, school: School, phone: string, majorId: unknown): Member {
  const known = chooseMember(membersWithPhone(state, school, phone), school)
  // A known member is returned unchanged; the given major matters only for a new one.
  if (known) return known
  const major = findMajor(majorId)
  // A major that the school doesn't offer is dropped to null instead of failing the sign-in. A
  // phone ending in 5678 gives the nickname 学员5678.
  return addMember(state, {
    orgDeptId: school.id,
    phone,
    nickname: `学员${phone.slice(-4)}`,
    majorId: major && majorsOf(school).includes(major) ? major.majorId : null,
  })
}

function bySms(state: State, call: Call): Member {
  const school = loginSchool(call)
  const phone = text(call.data.phone)
  // The code goes first because the next step may create a member for this phone.
  useCode(state, phone, text(call.data.code))
  return memberByPhone(state, school, phone, call.data.majorId)
}

function checkDevice(member: Member, deviceId: string): void {
  // Without a device list every device may sign in; with one, only the ids in it, so an empty list
  // admits none.
  if (member.devices && !member.devices.includes(deviceId)) throw new Refusal(10406, '登录设备数量已达上限')
}

/**
 * Keyed by the grant_type that the client sends. Another way to sign in needs an entry here and a
 * function that returns the member or throws.
 */
const grants: Record<string, (state: State, call: Call) => Member> = { password: byPassword, sms: bySms }

function logIn(state: State, call: Call): Session {
  const { client_id, client_secret, grant_type, refresh_token, deviceId } = call.data
  if (client_id !== keys.clientId || text(client_secret) !== keys.clientSecret) throw new Refusal(401, '客户端认证失败')
  // Handled ahead of the table, since it carries on an existing session and has no member to look
  // up.
  if (grant_type === 'refresh_token') return renewSession(state, text(refresh_token))
  const grant = grants[text(grant_type)]
  if (!grant) throw new Refusal(400, '不支持的登录方式')
  const member = grant(state, call)
  checkDevice(member, text(deviceId))
  return openSession(state, member.userId)
}

export const authRoutes = (state: State): Routes => ({
  'GET /auth/oauth/token': (call) => {
    const { token, refreshToken, userId, ends } = logIn(state, call)
    // The session's end is in milliseconds, while expires_in is the time left in seconds: an end
    // 7,200,000 ms away gives 7200.
    return {
      access_token: token,
      token_type: 'bearer',
      refresh_token: refreshToken,
      expires_in: Math.round((ends - Date.now()) / 1000),
      scope: 'server',
      user_id: userId,
      org_dept_id: state.members.get(userId)!.orgDeptId,
    }
  },

  'GET /auth/oauth/check_token': ({ data }) => {
    const session = liveSession(state, text(data.token))
    // Unlike expires_in, exp is a point in time, in seconds since the epoch. A token without a
    // live session gets a plain inactive answer, not an error.
    return session ? { active: true, user_id: session.userId, exp: Math.floor(session.ends / 1000) } : { active: false }
  },

  'DELETE /auth/token/logout': (call) => {
    state.sessions.delete(tokenOf(call))
    return ok()
  },

  'POST /api-pro/common/sendCode': (call) => {
    sendCode(state, text(call.data.phone), schoolOf(call).name)
    return ok()
  },

  'POST /api-pro/school/member/resetPwd': ({ data }) => {
    const phone = text(data.phone)
    const password = text(data.pwd)
    const school = findSchool(data.orgId)
    if (!school) throw new Refusal(500, '机构不存在')
    // Checked before the code is used, so a password that breaks the rules is turned down without
    // touching the code.
    if (!isPassword(password)) throw new Refusal(500, '密码为8-20位，必须包含大小写字母和数字')
    useCode(state, phone, text(data.code))
    const member = chooseMember(membersWithPhone(state, school, phone), school)
    // Unlike signing in by SMS, a reset never creates a member for an unknown phone.
    if (!member) throw new Refusal(500, '该手机号尚未注册')
    member.password = password
    return ok()
  },
})
