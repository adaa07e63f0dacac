import { callGate } from '@/calls/gate'
import { readAs } from '@/calls/reads'
import type { Params } from '@/calls/request'
import { getServerUrl } from '@/calls/server'
import { storeTokenSet, tokenReads, type LoginAnswer } from '@/calls/tokens'
import { config } from '@/config'
import { httpRequest, isIos, NoAnswer, storage, systemFacts, toast } from '@/runtime'
import { enterSchool, findSchool, moveToSchool } from '@/services/school/school'
import { globalData, setSpread } from '@/store/global-data'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { filled } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import { applyMember, getMember } from './session'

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

/** Returns whatever the token endpoint says, and fails only when nothing came. */
async function login({ branch, ...params }: Params & { branch?: Id }): Promise<LoginAnswer> {
  const { body } = await httpRequest<LoginAnswer>({
    url: `${getServerUrl()}/auth/oauth/token`,
    data: { majorId: storage.get('curMajorId') ?? '', ...filled({ ...circumstances(), ...params }) },
    header: { orgId: branch || useSchool().served },
  })
  // Somebody on the way to the service has answered in its place.
  if (!isRecord(body)) throw new NoAnswer()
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

/** Tries the app without an account: what the guest does belongs to this phone. */
export const loginAsGuest = (): Promise<LoginAnswer> =>
  login({
    userName: config.guestName, password: config.guestPassword, key: '', grant_type: 'password', tokenType: '7', loginType: 2, platformType: 1,
  })

/** After a refused login nobody is signed in. */
export function refuseSession({ code }: LoginAnswer): void {
  const session = useSession()
  if (session.isLogin) session.clearUserInfo()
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
 * of their school. It rejects when the member couldn't be read; the session is kept, so that it can be asked again.
 */
export async function startSession(login: LoginAnswer): Promise<void> {
  await callGate.during(async () => {
    const session = useSession()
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
    const [found, member] = await Promise.allSettled([findOtherSchool(login.org_dept_id), getMember({ quiet: true })])
    if (found.status === 'fulfilled') found.value?.()
    if (member.status === 'rejected') throw member.reason
    applyMember(member.value.data)
  })
}
