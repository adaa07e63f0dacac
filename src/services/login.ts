import { config } from '@/config'
import { storage } from '@/runtime'
import { globalData } from '@/store/global-data'
import { useSchool } from '@/store/school'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { getUserInfo } from './account'
import { api, type LoginAnswer } from './api'
import { loadUserData, storeTokenSet } from './session'

const onIos = (): boolean => useScreen().systemInfo.platform === 'ios'

/** What every login tells about the app, the phone and the school. */
function circumstances() {
  const { deviceId, model, system, appId } = useScreen().systemInfo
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

/** `key` binds an outside account to the member. */
export const loginByPassword = (login: { userName: string; password: string; key: string }): Promise<LoginAnswer> =>
  api.login({
    ...circumstances(),
    ...login,
    grant_type: 'password',
    tokenType: onIos() ? '5' : '6',
    loginType: 2,
    platformType: 1,
  })

export const loginByCode = (login: { phone: string; code: string; key: string }): Promise<LoginAnswer> =>
  api.login({
    ...circumstances(),
    ...login,
    grant_type: 'sms',
    userType: 'app',
    tokenType: onIos() ? '7' : '6',
    loginType: 1,
  })

/** After a login: nothing of a former session stays, and the app learns who has come. Rejects when that can't be read. */
export async function startSession(login: LoginAnswer): Promise<void> {
  const session = useSession()
  // The same member has to arrive anew as well: the pages that asked for the login load when somebody does.
  if (sameId(login.user_id, session.uid)) session.userInfo = {}
  else if (session.isLogin) session.clearUserInfo()
  storeTokenSet(login)
  const { data } = await getUserInfo()
  session.setUserInfo(data)
  loadUserData()
}

/** After a refused login nobody is signed in. */
export function refuseSession({ code }: LoginAnswer): void {
  const session = useSession()
  if (session.isLogin) session.clearUserInfo()
  storage.set('token', null)
  if (code === 10406) session.setDeviceRestrict(true)
}
