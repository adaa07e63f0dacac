import { events, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { AGREEMENTS_CHANGED, reSignAgreement, selectAgreement, type SignedAgreement } from './agreements'
import { useAnswer, type Loaded } from './answers'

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
  const signed = useAnswer(selectAgreement, () => (session.isLogin ? { userId: session.uid, treatyId } : undefined))
  void signed.load()

  /** Once the school has it, the page closes. */
  async function send(wish: ReStudyWish): Promise<void> {
    const { code } = await reSignAgreement({ userId: session.uid, treatyType: 1, treatyId, orderId: signed.data?.order?.orderId, ...wish })
    if (code !== 200) return
    events.emit(AGREEMENTS_CHANGED)
    await page.back()
  }
  return { signed, send }
}

/** What both forms say at their end. */
export const reStudyHint = '如果您符合免费重学条件，我们将在3个工作日内为您解决，如有疑问请联系客服咨询。'
