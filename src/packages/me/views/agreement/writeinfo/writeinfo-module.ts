import { computed, reactive } from 'vue'
import { events, toast, usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { AGREEMENTS_CHANGED, signAgreement, type AgreementOrder } from '@/services/agreements'
import { onOtherMember } from '@/services/other-member'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { isIdCard } from '@/utils/id-card'

const MOST_PHONE = 11

function orderIn(text = ''): Partial<AgreementOrder> {
  try {
    return (JSON.parse(text) as AgreementOrder | null) ?? {}
  } catch {
    return {}
  }
}

/** Who signs an agreement. */
export const useWriteinfoModule = registerModuleCustom(
  'writeinfoModule',
  () => {
    const page = usePage<{ title: string; orderInfo: string }>()
    const { title = '' } = page.query
    const session = useSession()
    const orderInfo = orderIn(page.query.orderInfo)
    const empty = { strName: '', strIDNum: '', strMobile: '' }
    const info = reactive({ ...empty })
    onOtherMember(() => Object.assign(info, empty))
    const given = computed(() => ({ name: info.strName.trim(), cardNumber: info.strIDNum.trim(), phonenumber: info.strMobile.trim() }))
    const isMissing = computed(() => Object.values(given.value).includes(''))

    const sign = useAction(async () => {
      const { cardNumber, phonenumber } = given.value
      if (isMissing.value) return
      if (phonenumber.length > MOST_PHONE) return void toast('请输入正确的联系方式')
      if (!isIdCard(cardNumber)) return void toast('请输入正确的身份证号码')
      const { code, data } = await signAgreement({ userId: session.uid, orderId: orderInfo.orderId, treatyType: 1, ...given.value })
      if (code !== 200) return
      events.emit(AGREEMENTS_CHANGED)
      await page.replace('/packages/me/views/agreement/signSuc/signSuc', { treatyId: data.treatyId })
    })

    return { title, orderInfo, info, isMissing, sign }
  },
  { showLoadding: false },
)
