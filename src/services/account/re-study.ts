import { watch } from 'vue'
import type { Loaded } from '@/page'
import { events, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { AGREEMENTS_CHANGED, hasApplied, reSignAgreement, type AgreementItem, type SignedAgreement } from './agreements'
import { useSignedAgreement } from './signed-agreement'

/** What the school says to an application, as its `status`. */
export const REVIEW = { asked: 1, refused: 2, granted: 3 } as const

export const reviewTexts: Record<number, string> = { [REVIEW.asked]: '审核中', [REVIEW.refused]: '审核失败', [REVIEW.granted]: '审核成功' }

/** What the button for studying a course anew says; there is none without a text. */
export function reStudyText({ agreement, isReSign }: Pick<AgreementItem, 'agreement' | 'isReSign'>): string {
  const status = agreement?.status ?? 0
  const mayApply = isReSign === 1
  if (status === REVIEW.granted && !mayApply) return ''
  return reviewTexts[status] ?? (mayApply ? '申请重学' : '')
}

export interface ReStudyWish {
  phonenumber: string
  cardNumber?: string
  examArea: string
  /** Addresses of the pictures, joined by commas. */
  certificate: string
}

/** A form by which a member asks to study a course anew: the signed agreement that lets them, and the way to send it. */
export function useReStudy(): { signed: Loaded & { data: SignedAgreement | undefined }; send(wish: ReStudyWish): Promise<void> } {
  const page = usePage<{ treatyId: string }>()
  const { treatyId } = page.query
  const session = useSession()
  const signed = useSignedAgreement()

  /** An application is there, maybe from another such form that was left before its answer came. */
  const showApplication = (): void =>
    void (hasApplied(signed.data?.memberAgreement) && page.replace('/packages/me/views/agreement/resignDetails/resignDetails', { treatyId }))
  page.onShow(showApplication)
  watch(() => signed.data, showApplication)

  /** Once the school has it, the page closes. */
  async function send(wish: ReStudyWish): Promise<void> {
    const asked = reSignAgreement({ userId: session.uid, treatyType: 1, treatyId, orderId: signed.data?.order?.orderId, ...wish })
    await asked.catch((refusal: unknown) => {
      void signed.load()
      throw refusal
    })
    events.emit(AGREEMENTS_CHANGED)
    await page.back()
  }
  return { signed, send }
}

/** What both forms say at their end. */
export const reStudyHint = '如果您符合免费重学条件，我们将在3个工作日内为您解决，如有疑问请联系客服咨询。'
