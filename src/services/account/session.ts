import { isAccountGone, isActive, isRenewalDue, orNothing, outcomeOf, renewSession, requestShop, storedToken, type Reads } from '@/calls'
import { storage, toast, untilFetched } from '@/runtime'
import { getFavorMajors, keepPicked, tellUntoldMajor } from '@/services/school/majors'
import { setSpread } from '@/store/global-data'
import { useLearner } from '@/store/learner'
import type { UserInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

export const memberReads: Reads<UserInfo> = {
  phone: 'text',
  phonenumber: 'text',
  level: 'number',
  messageNum: 'number',
  integral: 'number',
  experience: 'number',
  subscribe: 'number',
  vip: 'number',
  rechargeSwitch: 'number',
}

/** The signed-in member's record; `getUserInfo` makes it the app's. */
export const getMember = (flags: { quiet?: boolean; noWait?: boolean } = {}): Promise<UserInfo> =>
  requestShop.get('user', {}, { adminToken: true, noWait: true, reads: memberReads, needs: 'userId', ...flags })

/** The member and the promoter that the shop hears of in this run. */
let told = ''

/** Somebody's link or code has brought the learner: the shop hears it once, of a member now, and of a guest with the next login. */
export function followPromoter(spread: string): void {
  const { isLogin, uid } = useSession()
  if (!isLogin) return setSpread(spread)
  if (told === `${uid} ${spread}`) return
  told = `${uid} ${spread}`
  void untilFetched(() => import('./promoter')).then(({ tellPromoter }) => tellPromoter(spread, uid))
}

/** The member's exam intentions, which are part of their record, and what they prepare for, if it isn't yet one of them. Without any, those picked as a guest stay. */
async function loadFavorMajors(): Promise<void> {
  const session = useSession()
  session.setIsRecordDue(true)
  const majors = await getFavorMajors({ userId: session.uid }, { quiet: true })
  session.setIsRecordDue(false)
  if (!majors?.length) return
  const { favorMajors, isCurrent } = useLearner()
  const own = majors.map((major) => ({ ...major, value: major.majorId, label: major.majorName }))
  keepPicked(uniqueBy([...own, ...favorMajors.filter(isCurrent)], ({ value }) => value))
}

/** Members of another school than the app's aren't; they are told. */
export function isWelcome({ orgDeptId }: UserInfo): boolean {
  const { lockOrgId, childOrgId } = useSchool()
  const isOther = lockOrgId && !childOrgId && !sameId(orgDeptId, lockOrgId)
  if (isOther) void toast('机构不匹配')
  return !isOther
}

/** The member's record becomes the app's, with what they prepare for. */
export function applyMember(member: UserInfo): void {
  if (!isWelcome(member)) return
  useSession().setUserInfo(member)
  tellUntoldMajor()
  void loadFavorMajors().catch(orNothing)
}

/** Loads the signed-in member anew. Nobody is told why it couldn't. */
export async function getUserInfo(): Promise<void> {
  const token = storedToken()
  useSession().setIsRecordDue(true)
  const { data: member, refusal } = await outcomeOf(getMember({ quiet: true }))
  if (token !== storedToken()) return
  if (isAccountGone(refusal)) useSession().clearUserInfo({ hasLapsed: true })
  if (!member) return
  useSession().setIsRecordDue(false)
  applyMember(member)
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
  if (verdict === 'good' && (isDoubtful || !isLogin || isRecordDue)) await getUserInfo()
}

let running: Promise<void> | undefined

/** At every show: is the member still signed in? Done when that is settled. */
export const checkToken = (): Promise<void> => (running ??= checkSession().finally(() => (running = undefined)))
