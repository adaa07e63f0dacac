import { computed } from 'vue'
import { useAnswer } from '@/page/answers'
import { keptChoice } from '@/page/kept-choice'
import { usePage } from '@/runtime'
import {
  AGREEMENT_TABS, AGREEMENTS_CHANGED, getAgreementInfo, getUnSignAgreementInfo, ROW_TYPES, type AgreementItem, type AgreementLists,
} from '@/services/account/agreements'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { rowsIn } from '@/utils/records'

export interface ListedAgreement extends AgreementItem {
  /** One of `ROW_TYPES`. */
  type: number
}

const listed = ({ agreementList, contractList }: AgreementLists = {}): ListedAgreement[] => [
  ...(rowsIn(agreementList) ?? []).map((item) => ({ ...item, type: ROW_TYPES.agreement })),
  ...(rowsIn(contractList) ?? []).map((item) => ({ ...item, type: ROW_TYPES.contract })),
]

export const useAgreementModule = registerModuleCustom(
  'agreementModule',
  () => {
    const page = usePage<{ active: string }>()
    const session = useSession()
    /** The tab that shows. */
    const active = keptChoice<number>('signed or not', page.query.active === String(AGREEMENT_TABS.signed) ? AGREEMENT_TABS.signed : AGREEMENT_TABS.toSign)

    const asking = () => (session.isLogin ? { userId: session.uid } : undefined)
    const signed = useAnswer(getAgreementInfo, asking)
    const unsigned = useAnswer(getUnSignAgreementInfo, asking)
    const list = computed(() => listed(signed.data))
    const notList = computed(() => listed(unsigned.data))

    /** The service is asked for one after the other. The list that shows waits for nothing. */
    async function getData(): Promise<void> {
      const [shown, other] = active.value === AGREEMENT_TABS.toSign ? [unsigned, signed] : [signed, unsigned]
      await shown.load()
      await other.load()
    }
    page.onShow(getData)
    // The answer to a signature can come after its form was left.
    page.on(AGREEMENTS_CHANGED, getData)

    return { active, signed, unsigned, list, notList, getData }
  },
  // A cover would lie over the tabs too, and the other list may be there long before.
)
