import { computed } from 'vue'
import { usePage } from '@/runtime'
import { getAgreementById, selectAgreement } from '@/services/agreements'
import { useAnswer } from '@/services/answers'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** An agreement to read: that of an order, to be signed, or one that the member has signed. */
export const useAgreementSignModule = registerModuleCustom('agreementSignModule', () => {
  const page = usePage<{ orderId: string; type: string; treatyId: string }>()
  const { orderId, type = '0', treatyId } = page.query
  const session = useSession()
  const isSigned = type !== '0'

  const toSign = useAnswer(getAgreementById, () => (session.isLogin && !isSigned ? { userId: session.uid, orderId } : undefined))
  const signed = useAnswer(selectAgreement, () => (session.isLogin && isSigned ? { userId: session.uid, treatyId } : undefined))
  const answer = isSigned ? signed : toSign
  void answer.load()

  function toWriteInfo(): void {
    if (!toSign.data) return
    const { agreement, order } = toSign.data
    void page.replace('/packages/me/views/agreement/writeinfo/writeinfo', { title: agreement.title, orderInfo: JSON.stringify(order) })
  }

  return { isSigned, answer, text: computed(() => answer.data?.agreement), signed: computed(() => signed.data), toWriteInfo }
})
