import { shallowReactive, watch } from 'vue'
import { endpoint, toLogin, type Flags, type Params } from '@/calls'
import { useAnswer } from '@/page'
import type { ExamAuthInfo } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import type { PracticeSubject } from './subjects'

const askMembership = endpoint<ExamAuthInfo | null>('GET', '/api-pro/exam/vip/index', { reads: { benefits: 'list' } })

/** What the member's membership opens in a subject: nothing where they have none. */
export async function getMembership(params: Params & { subjectId?: Id | null }, flags?: Flags): Promise<ExamAuthInfo> {
  const info = await askMembership(params, flags)
  return { benefits: [], finishTime: null, openVip: false, ...info, subjectId: params.subjectId }
}

/** What it can open, as the learner knows it. */
export const BENEFIT_NAMES: Partial<Record<string, string>> = {
  A100: '名师答疑',
  A101: '视频解析',
  A102: '精简试题',
  A103: '随机组题',
  B100: '章节练习',
  B101: '顺序练习',
  B105: '智能组卷',
  B106: '每日一练',
  B108: '组队模考',
  B109: '智能评测',
  B110: '高频错题',
  B111: '定时考试',
}

/** How often one of its benefits can still be used. */
export const getBenefitNum = endpoint<number>('GET', '/api-pro/exam/vip/getBenefitNum')

/** Any membership at all will do. */
export const ANY = ''

export const holds = ({ benefits, vipId }: ExamAuthInfo, code: string): boolean =>
  code === ANY ? Boolean(vipId) : benefits.some((benefit) => benefit.code === code)

/** What is known of a membership may be of another subject. */
export const isAbout = (info: ExamAuthInfo, subjectId: Id | null | undefined): boolean => Boolean(subjectId) && sameId(info.subjectId, subjectId)

/** What the membership of the question bank opens. A `<VipNotice>` shows what it says when something stays closed. */
export function useMembership() {
  const session = useSession()
  const notice = shallowReactive({ isOpen: false, openVip: false, lacked: ANY })

  /** As the service knows it now. */
  async function allowsNow(code: string, subjectId: Id | null | undefined): Promise<boolean> {
    if (session.isLogin) return ask(subjectId, code)
    void toLogin()
    return false
  }

  /** What is known may be older than the last purchase, or of another subject: only the service's own answer refuses. */
  const allows = async (code: string, subjectId: Id | null | undefined): Promise<boolean> =>
    (session.isLogin && isAbout(session.examAuthInfo, subjectId) && holds(session.examAuthInfo, code)) || allowsNow(code, subjectId)

  async function ask(subjectId: Id | null | undefined, lacked: string, isEnough = (info: ExamAuthInfo): boolean => holds(info, lacked)): Promise<boolean> {
    const info = await getMembership({ subjectId: subjectId ?? undefined })
    // What all pages know is never older than what this one has heard.
    if (subjectId) session.setExamAuthInfo(info)
    if (isEnough(info)) return true
    Object.assign(notice, { isOpen: true, openVip: info.openVip, lacked })
    return false
  }

  /** Something is known to stay closed to this learner: says so, and how a membership would open it. */
  const refuse = (subjectId: Id | null | undefined, lacked = ANY): Promise<boolean> => ask(subjectId, lacked, () => false)

  return Object.assign(notice, { allows, allowsNow, refuse })
}

export type Membership = ReturnType<typeof useMembership>

/** What all pages know of the membership follows the subject of this one. */
export function followMembership(subject: PracticeSubject): void {
  const session = useSession()
  const vip = useAnswer(getMembership, () => (session.isLogin && subject.value ? { subjectId: subject.value } : undefined))
  watch(
    () => vip.data,
    (info) => info && session.setExamAuthInfo(info),
  )
}
