import { isAccountGone, isActive, isRenewalDue, outcomeOf, renewSession, requestShop, storedToken, type Reads } from '@/calls'
import { storage, toast, untilFetched } from '@/runtime'
import { tellUntoldMajor } from '@/services/school/majors'
import { setSpread } from '@/store/global-data'
import { useLearner } from '@/store/learner'
import type { UserInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'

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

/** The signed-in member's record; `getUserInfo` makes it the app's. What was asked for before the service heard of their latest choice says nothing of their exam. */
export async function getMember(flags: { quiet?: boolean; noWait?: boolean } = {}): Promise<UserInfo> {
  const { memberExam } = useLearner()
  const member = await requestShop.get<UserInfo>('user', {}, { adminToken: true, noWait: true, reads: memberReads, needs: 'userId', ...flags })
  return memberExam === useLearner().memberExam ? member : { ...member, majorId: undefined, majorObject: undefined }
}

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
  void untilFetched(() => import('@/services/school/picked-intentions')).then(({ renewIntentions }) => renewIntentions())
}

/** Loads the signed-in member anew. Nobody is told why it couldn't. */
export async function getUserInfo(): Promise<void> {
  const token = storedToken()
  const { data: member, refusal } = await outcomeOf(getMember({ quiet: true }))
  if (token !== storedToken()) return
  if (isAccountGone(refusal)) useSession().clearUserInfo({ hasLapsed: true })
  if (member) applyMember(member)
}

/** Looks whether the stored session still holds, and renews it in time. */
async function checkSession(): Promise<void> {
  const token = storedToken()
  if (!token) return
  const isDoubtful = (storage.get('refresh_token') && isRenewalDue()) || (await isActive(token)) === false
  const verdict = isDoubtful ? await renewSession(token) : 'good'
  if (verdict !== 'good') return
  // Another phone may have changed it.
  const renewed = getUserInfo()
  // Also after a login whose member couldn't be read.
  if (isDoubtful || !useSession().isLogin) await renewed
}

let running: Promise<void> | undefined

/** At every show: is the member still signed in? Done when that is settled. */
export const checkToken = (): Promise<void> => (running ??= checkSession().finally(() => (running = undefined)))
