import { watch, type WatchSource } from 'vue'
import { callGate, getServerUrl, orNothing, outcomeOf, readAs, storeTokenSet, tokenReads, unanswered, type LoginAnswer, type Params } from '@/calls'
import { config } from '@/config'
import { httpRequest, isIos, modal, storage, systemFacts, toast } from '@/runtime'
import { enterSchool, findSchool, moveToSchool } from '@/services/school/school'
import { globalData, setSpread } from '@/store/global-data'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { filled } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import { applyMember, getMember } from './session'
import { unsentText } from './unsent'

/** What every login tells about the app, the phone and the school. */
function circumstances() {
  const { deviceId, model, system, appId } = systemFacts()
  return {
    client_id: config.clientId,
    client_secret: config.clientSecret,
    scope: 'server',
    identity: 1,
    lockOrgId: useSchool().lockOrgId,
    deviceId,
    deviceName: `${model}-${system}`,
    spreadPid: globalData.spread,
    /** Where push messages reach this phone, if the app takes part in them. */
    cid: appId === config.pushAppId ? storage.get('cid') : null,
  }
}

/** Returns whatever the token endpoint says, and rejects only when nothing came. */
async function login({ branch, ...params }: Params & { branch?: Id }): Promise<LoginAnswer> {
  const reply = await httpRequest<LoginAnswer>({
    url: `${getServerUrl()}/auth/oauth/token`,
    data: { majorId: storage.get('curMajorId') ?? '', ...filled({ ...circumstances(), ...params }) },
    header: { orgId: branch || useSchool().served },
  }).catch(() => null)
  const body = reply?.body
  // Somebody on the way to the service may have answered in its place, or it has broken down: that refuses nobody.
  if (!isRecord(body) || (reply!.status >= 500 && body.code === undefined)) throw unanswered()
  const session = useSession()
  const answer = readAs(body, tokenReads)
  const isRefused = answer.code === 500
  session.setLoginErrMsg((isRefused && answer.msg) || '')
  if (isRefused) void toast(answer.msg || '登录失败')
  return answer
}

interface Login {
  /** Binds an outside account to the member. */
  key: string
  /** The school chosen for this login, where several know the account. */
  branch?: Id
}

export const loginByPassword = (credentials: Login & { userName: string; password: string }): Promise<LoginAnswer> =>
  login({ ...credentials, grant_type: 'password', tokenType: isIos() ? '5' : '6', loginType: 2, platformType: 1 })

export const loginByCode = (credentials: Login & { phone: string; code: string }): Promise<LoginAnswer> =>
  login({ ...credentials, grant_type: 'sms', userType: 'app', tokenType: isIos() ? '7' : '6', loginType: 1 })

/** Who was the last to try the app on this phone. */
const GUEST = 'guestId'

/** Tries the app without an account: what the guest does belongs to this phone. */
export async function loginAsGuest(): Promise<LoginAnswer> {
  const answer = await login({
    userName: config.guestName,
    password: config.guestPassword,
    key: '',
    grant_type: 'password',
    tokenType: '7',
    loginType: 2,
    platformType: 1,
  })
  if (answer.access_token) storage.set(GUEST, answer.user_id)
  return answer
}

/** Without a number of their own there may be no way back to what a guest has paid for. */
function guestWarning(): string {
  const { uid, userInfo } = useSession()
  const isGuest = sameId(storage.get<Id>(GUEST), uid) && !userInfo.phonenumber
  return isGuest ? '您正以游客身份试用，退出登录后可能无法找回学币、课程和学习记录，建议先绑定手机号。' : ''
}

/** What is asked who signs out; empty where they lose nothing. */
export async function partingQuestion(): Promise<string> {
  const losses = [await unsentText(), guestWarning()].filter(Boolean)
  return losses.length ? [...losses, '确认退出登录?'].join('\n') : ''
}

/** After a refused login nobody is signed in. What a former member has begun waits for them. */
export function refuseSession({ code }: LoginAnswer): void {
  const session = useSession()
  if (session.isLogin) session.clearUserInfo({ hasLapsed: true })
  storage.set('token', null)
  if (code === 10406) session.setDeviceRestrict(true)
}

/** A member of another school takes the app there. Returns how, once its settings have been asked for. */
async function findOtherSchool(id?: Id): Promise<(() => void) | undefined> {
  if (!id || sameId(id, useSchool().served)) return undefined
  const found = await findSchool(id)
  return () => {
    if (typeof found === 'object') enterSchool(found)
    else moveToSchool(id)
  }
}

/**
 * After a login: nothing of a former session stays, and calls wait until the app knows who has come, with the settings
 * of their school. It rejects when the member couldn't be read; the session is kept, so that it can be asked again. Returns false
 * if the former member stays, for whom something still waits.
 */
export async function startSession(login: LoginAnswer): Promise<boolean> {
  const session = useSession()
  const unsent = sameId(login.user_id, session.studentId) ? '' : await unsentText()
  if (unsent && !(await modal({ title: '切换账号', content: unsent }))) return false
  await callGate.during(async () => {
    // The same member has to arrive anew as well: the pages that asked for the login load when somebody does.
    if (sameId(login.user_id, session.studentId)) session.leave()
    else session.clearUserInfo()
    storeTokenSet(login)
    // The shop has heard of the promoter with this login.
    setSpread('0')
    const openId = login.openId || login.data?.openId
    const unionId = login.unionId || login.data?.unionId
    if (openId) storage.set('openId', openId)
    if (unionId) session.setUnionId(unionId)
    const asked = getMember({ quiet: true })
    // The shop's own login doesn't name the school.
    const schoolId = login.org_dept_id || asked.then(({ orgDeptId }) => orgDeptId)
    const [enter, { data: member, refusal }] = await Promise.all([Promise.resolve(schoolId).then(findOtherSchool).catch(orNothing), outcomeOf(asked)])
    enter?.()
    // Who is on the login page hears of it there.
    if (refusal) throw { ...refusal, isQuiet: false }
    applyMember(member)
  })
  return true
}

/**
 * Signs in from a form whose fields hold what is `typed`. A login that has worked, though its member couldn't be read yet, isn't
 * repeated at the next try, for its code is spent. `logIn` resolves to nothing when it was refused or given up.
 */
export function useSignIn(typed: WatchSource[]): (logIn: () => Promise<LoginAnswer | undefined>) => Promise<boolean> {
  let begun: LoginAnswer | undefined
  watch(typed, () => (begun = undefined))
  return async (logIn) => {
    begun ??= await logIn()
    if (!begun || !(await startSession(begun))) return false
    begun = undefined
    return true
  }
}
