import { computed } from 'vue'
import { usePage } from '@/runtime'
import { AGREEMENTS_CHANGED, getAgreementInfo, getUnSignAgreementInfo, type AgreementItem, type AgreementLists } from '@/services/agreements'
import { useAnswer } from '@/services/answers'
import { keptChoice } from '@/services/kept-choice'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { rowsIn } from '@/utils/records'

/** The tabs. */
export const TO_SIGN = 1
export const SIGNED = 0

export const AGREEMENT = 1
export const CONTRACT = 2

export interface ListedAgreement extends AgreementItem {
  /** `AGREEMENT` or `CONTRACT`. */
  type: number
}

const listed = ({ agreementList, contractList }: AgreementLists = {}): ListedAgreement[] => [
  ...(rowsIn(agreementList) ?? []).map((item) => ({ ...item, type: AGREEMENT })),
  ...(rowsIn(contractList) ?? []).map((item) => ({ ...item, type: CONTRACT })),
]

export const useAgreementModule = registerModuleCustom('agreementModule', () => {
  const page = usePage<{ active: string }>()
  const session = useSession()
  /** The tab that shows. */
  const active = keptChoice('signed or not', page.query.active === String(SIGNED) ? SIGNED : TO_SIGN)

  const asking = () => (session.isLogin ? { userId: session.uid } : undefined)
  const signed = useAnswer(getAgreementInfo, asking)
  const unsigned = useAnswer(getUnSignAgreementInfo, asking)
  const list = computed(() => listed(signed.data))
  const notList = computed(() => listed(unsigned.data))

  /** The service is asked for one after the other. The list that shows waits for nothing. */
  async function getData(): Promise<void> {
    const [shown, other] = active.value === TO_SIGN ? [unsigned, signed] : [signed, unsigned]
    await shown.load()
    await other.load()
  }
  page.onShow(getData)
  // The answer to a signature can come after its form was left.
  page.on(AGREEMENTS_CHANGED, getData)

  return { active, signed, unsigned, list, notList, getData }
})
