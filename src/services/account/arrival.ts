import { getServerUrl, isAccountGone, isLoginCode, readAs, readReply, storeTokenSet, type ShopReply } from '@/calls'
import { httpRequest, modal, navigation, takeClipboard, toast } from '@/runtime'
import { enterSchool, loadSchool, type Found } from '@/services/school/school'
import type { OrgInfo, UserInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { applyMember, isWelcome, memberReads } from './session'
import { unsentText } from './unsent'

/** What the address of a link tells the app, beside the page that it leads to. */
export interface Link {
  /** It brings that school, unless it is the app's own, and whoever has the token. */
  orgDeptId?: string
  token?: string
  curMajorId?: string
  /** The promoter whose link it is. */
  spread?: string
}

/** Calls wait as long. */
const TIMEOUT = 10_000
/** Longer than other messages: the first screen comes at the same time. */
const GREETING = 4000

const HOME = '/views/homes/home/home'

/** The page that offers the app for download leaves its school on the clipboard. */
export async function takeSchoolFromClipboard(): Promise<void> {
  const school = useSchool()
  try {
    const { orgDeptId = '' } = JSON.parse((await takeClipboard()) ?? '{}') as { orgDeptId?: string }
    if (orgDeptId) school.setLockOrgId(orgDeptId)
    school.setOrgDeptId(orgDeptId)
  } catch {
    // Something else was on the clipboard.
  }
}

/** Whose token it is; null: nobody's, or no longer; undefined: nobody could tell. */
async function memberOf(token: string): Promise<UserInfo | null | undefined> {
  const url = `${getServerUrl()}/api-shop/front/user`
  const header = { Authorization: `Bearer ${token}`, 'Admin-Token': token, orgId: useSchool().orgDeptId }
  const answer = await httpRequest<ShopReply<UserInfo | null>>({ url, header, timeout: TIMEOUT }).catch(() => null)
  const reply = readReply<ShopReply<UserInfo | null>>(answer?.body)
  if (reply.code === 200) return readAs(reply.data, memberReads) ?? undefined
  return isLoginCode(reply.code) || isAccountGone(reply) ? null : undefined
}

const schoolName = ({ school_name, deptName }: OrgInfo): string => school_name || deptName || '当前网校'
const memberName = ({ nickname, realName, userId }: UserInfo): string => nickname || realName || `用户${userId}`

/** Only a guest is replaced without a question: a login that has lapsed is still its member's. What was open belonged to the former one, so the link's page opens anew. */
async function replaceIfAgreed(title: string, content: () => string, replace: () => void): Promise<boolean> {
  if (!useSession().studentId) {
    replace()
    return true
  }
  const opened = navigation.top()?.full ?? HOME
  const question = [content(), await unsentText()].filter(Boolean).join('\n')
  if (!(await modal({ title, content: question, confirmText: '切换', cancelText: '不切换' }))) return false
  replace()
  void navigation.relaunch(opened)
  return true
}

async function visitSchool(found: Exclude<Found, string | undefined>): Promise<boolean> {
  const school = useSchool()
  const session = useSession()
  // A phone from before schools were kept for good is there already. A branch may go by its head's id beside its own.
  if (sameId(found.childOrgId || found.orgDeptId, school.served)) {
    enterSchool(found)
    return true
  }
  if (session.studentId && !school.isLoaded) await loadSchool()
  const own = schoolName(school.orgInfo)
  const isAgreed = await replaceIfAgreed(
    '切换网校',
    () => `该链接来自“${schoolName(found.orgConfig)}”，切换后将退出“${own}”，您的课程留在那里，可从登录页返回`,
    () => {
      if (session.studentId) school.setFormerSchool({ id: school.served, name: own })
      session.clearUserInfo()
      enterSchool(found)
    },
  )
  if (!isAgreed) void navigation.switchTab(HOME)
  return isAgreed
}

/**
 * A link brings another school, with its settings as `found`, or a member. Returns what is left of it: a member of whom nobody
 * could tell yet waits, and of a link that was declined, or whose school the learner hasn't waited for, nothing is left.
 */
export async function arrive({ orgDeptId, token, ...rest }: Link, found: Found): Promise<Link> {
  if (orgDeptId && !found) {
    void navigation.switchTab(HOME)
    return {}
  }
  if (typeof found === 'object' && !(await visitSchool(found))) return {}
  const member = token ? await memberOf(token) : null
  if (member === undefined) return { token, ...rest }
  const session = useSession()
  const isGuest = !session.studentId
  if (!member || sameId(member.userId, session.uid) || !isWelcome(member)) return rest
  const signIn = (): void => {
    storeTokenSet({ access_token: token })
    applyMember(member)
  }
  if (sameId(member.userId, session.studentId)) {
    signIn()
    return rest
  }
  const own = session.isLogin ? `您当前登录的是“${memberName(session.userInfo)}”` : '您自己的登录已过期，需重新登录'
  const isAgreed = await replaceIfAgreed(
    '切换账号',
    () => `该链接将登录“${memberName(member)}”的账号，${own}`,
    () => {
      session.clearUserInfo()
      signIn()
    },
  )
  // They may type in what somebody else reads then.
  if (isGuest) void toast(`已登录“${memberName(member)}”的账号`, 'none', GREETING)
  return isAgreed ? rest : {}
}
