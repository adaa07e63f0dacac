/*
 * Takes the signer's name, id card and phone number, checks them and sends the signature for the
 * order in the page query. A signature that turns up for this order, from here or elsewhere,
 * replaces the form with the success page. If another member signs in, the form is left.
 */
import { computed, reactive, watch } from 'vue'
import { useAction } from '@/page/action'
import { useAnswer } from '@/page/answers'
import { events, toast, usePage } from '@/runtime'
import { AGREEMENTS_CHANGED, getAgreementById, signAgreement, type AgreementOrder } from '@/services/account/agreements'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { isIdCard } from '@/utils/id-card'
import { sameId } from '@/utils/ids'

const MOST_PHONE = 11

/**
 * A missing text counts as '', which `JSON.parse` refuses, so it ends in `{}` like broken JSON.
 * The text 'null' parses to null and becomes `{}` as well.
 */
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
    const page = usePage<{ title: string; orderInfo: string; userId: string }>()
    const { title = '' } = page.query
    const session = useSession()
    const orderInfo = orderIn(page.query.orderInfo)
    const info = reactive({ strName: '', strIDNum: '', strMobile: '' })

    /** Whose order it is. */
    const owner = page.query.userId || session.studentId
    /** Somebody else has signed in: neither the order nor what is written here is any business of theirs. */
    const isOthers = computed(() => session.isLogin && Boolean(owner) && !sameId(owner, session.uid))
    // Called both on show and when `isOthers` changes, as the account can change while the page is
    // hidden or while it is open.
    const leave = (): void => void (isOthers.value && page.back())
    page.onShow(leave)
    watch(isOthers, leave)

    /** Asked for once there may be a signature: this order's may come from another form, which was left before its answer came. */
    const agreement = useAnswer(getAgreementById, () => ({ userId: session.uid, orderId: orderInfo.orderId }))
    // Without an argument it goes by the loaded agreement, and does nothing if that has no
    // signature yet.
    async function showSigned(treatyId = agreement.data?.memberAgreement?.treatyId): Promise<void> {
      if (treatyId) await page.replace('/packages/me/views/agreement/signSuc/signSuc', { treatyId })
    }
    page.on(AGREEMENTS_CHANGED, agreement.load)
    page.onShow(() => showSigned())
    // The wrapping function matters: passed directly, `showSigned` would get the new answer as its
    // `treatyId`.
    watch(() => agreement.data, () => showSigned())

    // Both the checks and the request use these trimmed values, so a field of blanks counts as
    // missing.
    const given = computed(() => ({ name: info.strName.trim(), cardNumber: info.strIDNum.trim(), phonenumber: info.strMobile.trim() }))
    const isMissing = computed(() => Object.values(given.value).includes(''))

    const sign = useAction(async () => {
      const { cardNumber, phonenumber } = given.value
      if (isMissing.value) return
      if (phonenumber.length > MOST_PHONE) return void toast('请输入正确的联系方式')
      if (!isIdCard(cardNumber)) return void toast('请输入正确的身份证号码')
      const { code, data } = await signAgreement({ userId: session.uid, orderId: orderInfo.orderId, treatyType: 1, ...given.value })
      // The order may have been signed already. If the agreement loaded here has a signature, the
      // watcher above moves on to the success page.
      if (code !== 200) return void agreement.load()
      events.emit(AGREEMENTS_CHANGED)
      await showSigned(data.treatyId)
    })

    return { title, orderInfo, info, isOthers, isMissing, sign }
  },
)
