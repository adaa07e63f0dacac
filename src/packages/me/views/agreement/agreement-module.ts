import { computed } from 'vue'
import { usePage } from '@/runtime'
import { getAgreementInfo, getUnSignAgreementInfo, type AgreementItem, type AgreementLists } from '@/services/agreements'
import { useAnswer } from '@/services/answers'
import { keptChoice } from '@/services/kept-choice'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { rowsIn } from '@/utils/records'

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
  /** The tab that shows: 1 to sign, 0 signed. */
  const active = keptChoice('signed or not', page.query.active === '0' ? 0 : 1)

  const asking = () => (session.isLogin ? { userId: session.uid } : undefined)
  const signed = useAnswer(getAgreementInfo, asking, { beside: true })
  const unsigned = useAnswer(getUnSignAgreementInfo, asking)
  const list = computed(() => listed(signed.data))
  const notList = computed(() => listed(unsigned.data))

  /** The service is asked for one after the other, never for both at once. */
  async function getData(): Promise<void> {
    await signed.load()
    await unsigned.load()
  }
  page.onShow(getData)

  return { active, signed, unsigned, list, notList, getData }
})
