import { computed } from 'vue'
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { AGREEMENT_VIEWS, AGREEMENTS_CHANGED, getAgreementById, selectAgreement } from '@/services/account/agreements'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** An agreement to read: that of an order, or one that the member has signed. */
export const useAgreementSignModule = registerModuleCustom('agreementSignModule', () => {
  const page = usePage<{ orderId: string; type: string; treatyId: string }>()
  const { orderId, type, treatyId } = page.query
  const session = useSession()

  const ofMember = (what: { orderId?: string; treatyId?: string }) => () => ({ userId: session.uid, ...what })
  const answer =
    type === String(AGREEMENT_VIEWS.signed)
      ? useAnswer(selectAgreement, ofMember({ treatyId }), { covers: true })
      : useAnswer(getAgreementById, ofMember({ orderId }), { covers: true })
  void answer.load()
  // An order's agreement can have been signed long before, or by an answer that comes only now.
  page.on(AGREEMENTS_CHANGED, answer.load)
  const signed = computed(() => (answer.data?.memberAgreement ? answer.data : undefined))

  function toWriteInfo(): void {
    if (!answer.data) return
    const { agreement, order } = answer.data
    const { uid: userId } = session
    void page.replace('/packages/me/views/agreement/writeinfo/writeinfo', { title: agreement.title, orderInfo: JSON.stringify(order), userId })
  }

  return { answer, text: computed(() => answer.data?.agreement), signed, toWriteInfo }
})
