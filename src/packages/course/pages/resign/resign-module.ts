/*
 * Holds the fields of the form and sends them once they pass the checks, which run in order and
 * stop at the first failure with a message.
 */
import { ref, watch } from 'vue'
import { useAction } from '@/page/action'
import { toast } from '@/runtime'
import { PICTURE_LOST, useReStudy } from '@/services/account/re-study'
import { registerModuleCustom } from '@/store/page-module'

/**
 * Both the placeholder in the field and the message when it is still there: a province equal to
 * this text counts as not chosen.
 */
const NO_AREA = '请选择考试地区'

/** A member asks to study a course anew, by the shorter form. */
export const useResignModule = registerModuleCustom('resignModule', () => {
  const { signed, send } = useReStudy()
  const mobile = ref('')
  const province = ref(NO_AREA)
  const imagePath = ref<string[]>([])

  watch(
    () => signed.data?.member?.province,
    (known) => (province.value = known || NO_AREA),
  )

  // The upload is started only when phone number and province are filled in, and it is finished
  // before the list of pictures is looked at.
  const resign = useAction(async (uploaded: () => Promise<boolean>) => {
    if (mobile.value.trim().length !== 11) return void toast('请输入11位手机号码')
    if (province.value === NO_AREA) return void toast(NO_AREA)
    if (!(await uploaded())) return void toast(PICTURE_LOST)
    if (!imagePath.value.length) return void toast('请添加报考证明')
    await send({ phonenumber: mobile.value, examArea: province.value, certificate: imagePath.value.join(',') })
  })

  return { signed, mobile, province, imagePath, resign }
})
