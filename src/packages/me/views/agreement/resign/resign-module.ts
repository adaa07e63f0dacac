import { computed, reactive, ref, watch } from 'vue'
import { useAction } from '@/page/action'
import { toast, usePage } from '@/runtime'
import { PICTURE_LOST, useReStudy } from '@/services/account/re-study'
import { registerModuleCustom } from '@/store/page-module'
import { isIdCard } from '@/utils/id-card'

const MOST_PHONE = 11

/** A member asks to study a course anew. */
export const useResignModule = registerModuleCustom('resignModule', () => {
  const page = usePage<{ treatyId: string }>()
  const { treatyId } = page.query
  const { signed, send } = useReStudy()

  const form = reactive({ personName: '', mobile: '', cardNumber: '' })
  /** Province, city and district; none chosen yet. */
  const region = ref<string[]>([])
  const examArea = computed(() => region.value[0] ?? '')
  const imageArray = ref<string[]>([])

  // Only the first answer fills in the form: what the learner has changed stays.
  watch(
    () => signed.data,
    (known) => {
      const { province, city, area, cardNumber } = known?.member ?? {}
      Object.assign(form, { personName: known?.memberAgreement.name ?? '', cardNumber: cardNumber ?? '' })
      region.value = province && city && area ? [province, city, area] : []
    },
    { once: true },
  )

  const isMissing = computed(() => Object.values(form).some((value) => !value.trim()) || !examArea.value)

  /** `uploaded` resolves when no picture is on its way any more: whether all have arrived. */
  const resign = useAction(async (uploaded: () => Promise<boolean>) => {
    if (form.mobile.trim().length > MOST_PHONE) return void toast('请输入正确的联系方式')
    if (!isIdCard(form.cardNumber.trim())) return void toast('请输入正确的身份证号码')
    if (!(await uploaded())) return void toast(PICTURE_LOST)
    if (!imageArray.value.length) return
    await send({ phonenumber: form.mobile, cardNumber: form.cardNumber, examArea: examArea.value, certificate: imageArray.value.join(',') })
  })

  return { treatyId, signed, form, region, examArea, imageArray, isMissing, resign }
})
