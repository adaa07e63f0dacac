import type { Params } from '@/calls/request'
import { getServerUrl } from '@/calls/server'
import type { LoginAnswer } from '@/calls/tokens'
import { config } from '@/config'
import { httpRequest, isIos, NoAnswer, storage, systemFacts, toast } from '@/runtime'
import { globalData } from '@/store/global-data'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { filled } from '@/utils/given'
import type { Id } from '@/utils/ids'
import { isRecord } from '@/utils/records'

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
  session.setLoginErrMsg((body.code === 500 && body.msg) || '')
  if (body.code === 500) {
    void toast(body.msg || '登录失败')
    return body
  }
  const openId = body.openId || body.data?.openId
  const unionId = body.unionId || body.data?.unionId
  if (openId) storage.set('openId', openId)
  if (unionId) session.setUnionId(unionId)
  return body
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

/** After a refused login nobody is signed in. */
export function refuseSession({ code }: LoginAnswer): void {
  const session = useSession()
  if (session.isLogin) session.clearUserInfo()
  storage.set('token', null)
  if (code === 10406) session.setDeviceRestrict(true)
}
