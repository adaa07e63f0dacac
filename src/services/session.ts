import { config } from '@/config'
import { httpRequest, storage, toast } from '@/runtime'
import { useLearner } from '@/store/learner'
import type { FavorMajor, ZkSpecialty } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { api, type LoginAnswer } from './api'
import { zKGetMajorTree } from './area'
import { callGate, sessionGate, storedToken } from './gate'
import { loadSpecialtySubjects } from './majors'
import { getServerUrl } from './server'

/** The token is renewed this long before it expires, in seconds. */
const AHEAD = 3600

/** Keeps the tokens of a login or of a refresh: the whole session, nothing of a former one stays. */
export function storeTokenSet({ access_token, refresh_token, expires_in = 0 }: LoginAnswer): void {
  storage.set('token', access_token)
  storage.set('refresh_token', refresh_token)
  storage.set('expires_in', expires_in)
  storage.set('refresh_token_expires_in', (Math.floor(Date.now() / 1000) + expires_in - AHEAD) * 1000)
}

async function isActive(token: string): Promise<boolean | undefined> {
  const answer = await api.checkToken({ token }, { noLoading: true, noCheckAuth: true, noToast: true, noWait: true })
  return answer.code === 'fail' ? undefined : Boolean(answer.active)
}

/**
 * Exchanges the refresh token for a new pair. Only the token service's own refusal ends the session, and no late answer
 * touches the session of somebody who has signed out or in meanwhile.
 */
async function refreshToken(): Promise<void> {
  const token = storedToken()
  const renewed = await callGate.during(async () => {
    const answer = await httpRequest<LoginAnswer | string>({
      url: `${getServerUrl()}/auth/oauth/token`,
      data: {
        client_id: config.clientId,
        client_secret: config.clientSecret,
        grant_type: 'refresh_token',
        token,
        refresh_token: storage.get('refresh_token'),
      },
    }).catch(() => null)
    if (token !== storedToken()) return false
    const body = answer?.body && typeof answer.body === 'object' ? answer.body : {}
    if (body.access_token) storeTokenSet(body)
    else if (body.code !== undefined) useSession().clearUserInfo()
    return Boolean(body.access_token)
  })
  if (renewed) void getUserInfo()
}

async function checkSession(): Promise<void> {
  const token = storedToken()
  if (!token) return
  const renewable = Boolean(storage.get('refresh_token'))
  if (renewable && Number(storage.get('refresh_token_expires_in') || 0) < Date.now()) return refreshToken()
  const active = await isActive(token)
  if (active || token !== storedToken()) return
  if (renewable) return refreshToken()
  if (active === false) useSession().clearUserInfo()
}

/** A link has brought a token: when the service knows it, it replaces the whole session. Answers whether it did. */
async function adoptToken(token: string): Promise<boolean> {
  const adopted = await callGate.during(async () => {
    if (!(await isActive(token))) return false
    useSession().clearUserInfo()
    storeTokenSet({ access_token: token })
    return true
  })
  if (adopted) void getUserInfo()
  return adopted
}

let running: Promise<void> | undefined

/**
 * At every show: is the member still signed in? Done when that is settled. `linkToken` comes from the app's address; a
 * preview of a paper checks nothing but that.
 */
export function checkToken({ linkToken = '', preview = false } = {}): Promise<void> {
  running ??= sessionGate
    .during(async () => {
      const adopted = linkToken && (await adoptToken(linkToken))
      if (!adopted && !preview) await checkSession()
    })
    .finally(() => (running = undefined))
  return running
}

/** Loads the signed-in member into the session's store. The call of that name in `account.ts` only answers the record. */
export async function getUserInfo(): Promise<void> {
  const session = useSession()
  const { childOrgId } = useSchool()
  const token = storedToken()
  const { code, data } = await api.getUserInfo({}, { noLoading: true })
  if (token !== storedToken()) return
  if (code === 200) {
    const lock = storage.get<number>('lockOrgId')
    if (lock && !childOrgId && !sameId(data.orgDeptId, lock)) return void toast('机构不匹配')
    session.setUserInfo(data)
    const majorId = session.userInfo.majorId
    const learner = useLearner()
    if (majorId) learner.setCurMajorId(majorId)
    // Chosen on another phone.
    if (learner.isZk && !sameId(learner.zkMajorData.specialtyId, majorId)) void loadSpecialty()
    await loadFavorMajors(true)
  } else if (Number(code) === 10105 || Number(code) === 10102) {
    session.clearUserInfo()
    const { lockOrgId, setOrgDeptId } = useSchool()
    if (lockOrgId) setOrgDeptId(lockOrgId)
  }
}

async function loadFavorMajors(noLoading: boolean): Promise<void> {
  const { code, data } = await api.getFavorMajors({ userId: useSession().uid }, { noLoading })
  if (code !== 200 || !data?.length) return
  const majors: FavorMajor[] = data.map((major) => ({ ...major, value: major.majorId, label: major.majorName }))
  useLearner().setFavorMajors(majors)
}

/** After a login: what the member prepares for. The answers come in any order. */
export function loadUserData(): void {
  void loadFavorMajors(false)
  if (useLearner().isZk) void loadSpecialty()
}

/** The member's self-study specialty, with its province and its subjects. */
async function loadSpecialty(): Promise<void> {
  const learner = useLearner()
  const own = useSession().userInfo.majorObject
  if (!own?.majorId) return learner.setZkMajorData({})
  const specialty = { ...own, value: own.majorId, label: own.majorName } as ZkSpecialty
  learner.setZkMajorData(specialty)
  void zKGetMajorTree().then((provinces) => {
    const province = provinces?.find(({ value }) => sameId(value, own.ancestors?.split(',')[2]))
    if (province) learner.setAdress({ label: province.label, value: province.value })
  })
  await loadSpecialtySubjects(specialty)
}
