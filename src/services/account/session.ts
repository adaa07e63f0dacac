import { callGate } from '@/calls/gate'
import { isAccountGone } from '@/calls/request-shop'
import { isActive, isRenewalDue, renewSession, storedToken, storeTokenSet, type LoginAnswer } from '@/calls/tokens'
import { storage, toast } from '@/runtime'
import { zKGetMajorTree } from '@/services/school/area'
import { getFavorMajors, loadSpecialtySubjects, tellUntoldMajor } from '@/services/school/majors'
import { enterSchool, findSchool, moveToSchool } from '@/services/school/school'
import { useLearner } from '@/store/learner'
import type { FavorMajor, UserInfo, ZkSpecialty } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { getMember } from './account'

/** The member's exam intentions; without any, those picked as a guest stay. */
async function loadFavorMajors(): Promise<void> {
  const session = useSession()
  const userId = session.uid
  const { code, data } = await getFavorMajors({ userId }, { quiet: true })
  if (code !== 200 || !data?.length || !sameId(userId, session.uid)) return
  const majors: FavorMajor[] = data.map((major) => ({ ...major, value: major.majorId, label: major.majorName }))
  useLearner().setFavorMajors(majors)
}

/** The member's self-study specialty, with its province and its subjects. */
async function loadSpecialty(): Promise<void> {
  const learner = useLearner()
  const own = useSession().userInfo.majorObject
  if (!own?.majorId) return learner.setZkMajorData({})
  const specialty = { ...own, value: own.majorId, label: own.majorName } as ZkSpecialty
  learner.setZkMajorData(specialty)
  void zKGetMajorTree({ quiet: true }).then((provinces) => {
    const province = provinces?.find(({ value }) => sameId(value, own.ancestors?.split(',')[2]))
    if (province) learner.setAdress({ label: province.label, value: province.value })
  })
  await loadSpecialtySubjects(specialty)
}

/** The member's record becomes the app's, with what they prepare for. */
function applyMember(member: UserInfo): void {
  const { lockOrgId, childOrgId } = useSchool()
  if (lockOrgId && !childOrgId && !sameId(member.orgDeptId, lockOrgId)) return void toast('机构不匹配')
  const session = useSession()
  const learner = useLearner()
  session.setUserInfo(member)
  // Chosen on another phone.
  if (learner.isZk && !sameId(learner.zkMajorData.specialtyId, session.userInfo.majorId)) void loadSpecialty()
  void loadFavorMajors()
}

/** Loads the signed-in member anew. It rejects with the service's reason, as all calls of the shop do. */
export async function getUserInfo(): Promise<void> {
  const token = storedToken()
  useSession().setIsRecordDue(true)
  const { data } = await getMember({ quiet: true }).catch((refusal: unknown) => {
    if (isAccountGone(refusal) && token === storedToken()) useSession().clearUserInfo()
    throw refusal
  })
  if (token !== storedToken()) return
  useSession().setIsRecordDue(false)
  applyMember(data)
}

/** Looks whether the stored session still holds, and renews it in time. */
async function checkSession(): Promise<void> {
  const token = storedToken()
  if (!token) return
  const isDoubtful = (storage.get('refresh_token') && isRenewalDue()) || (await isActive(token)) === false
  const verdict = isDoubtful ? await renewSession(token) : 'good'
  if (verdict === 'good') tellUntoldMajor()
  const { isLogin, isRecordDue } = useSession()
  // Also after a login whose member couldn't be read.
  if (verdict === 'good' && (isDoubtful || !isLogin || isRecordDue)) await getUserInfo().catch(() => undefined)
}

/** A link has brought a token: when the service knows it, it replaces the whole session. */
async function adoptToken(token: string): Promise<void> {
  await callGate.during(async () => {
    if (!(await isActive(token))) return
    useSession().clearUserInfo()
    storeTokenSet({ access_token: token })
  })
}

let running: Promise<void> | undefined

/** At every show: is the member still signed in? Done when that is settled. `linkToken` comes from the app's address. */
export function checkToken(linkToken = ''): Promise<void> {
  running ??= (async () => {
    if (linkToken) await adoptToken(linkToken)
    await checkSession()
  })().finally(() => (running = undefined))
  return running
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
    const [found, member] = await Promise.allSettled([findOtherSchool(login.org_dept_id), getMember({ quiet: true })])
    if (found.status === 'fulfilled') found.value?.()
    if (member.status === 'rejected') throw member.reason
    applyMember(member.value.data)
  })
}
