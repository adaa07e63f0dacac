import type { AgreementItem } from '@/services/agreements'

const reviewed: Record<number, string> = { 1: '审核中', 2: '审核失败', 3: '审核成功' }

/** What the button for studying a course anew says; there is none without a text. */
export function reStudyText({ agreement, isReSign }: Pick<AgreementItem, 'agreement' | 'isReSign'>): string {
  const status = Number(agreement?.status)
  const mayApply = Number(isReSign) === 1
  if (reviewed[status]) return status !== 3 || mayApply ? reviewed[status] : ''
  return mayApply ? '申请重学' : ''
}
