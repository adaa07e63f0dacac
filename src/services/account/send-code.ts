import { isUnanswered, unanswered } from '@/calls'
import { computed, ref } from 'vue'
import { useAction } from '@/page'
import { notice, toast, usePage } from '@/runtime'
import { MAY_BE_SPENT } from '@/utils/account-rules'
import { countDown } from '@/utils/code-countdown'
import { getCode } from './account'

/** After a new password whose answer was lost. */
export const PASSWORD_MAY_BE_SET = '没有收到答复，新密码可能已生效；要再试一次，请重新获取验证码'

interface Captions {
  idle?: string
  counting?: (secondsLeft: number) => string
  /** After a countdown that has run out. */
  again?: string
}

/**
 * The control that sends an SMS code: for a minute after a code it counts down and is disabled. `requestCode` asks for
 * a code and starts it; a form that asks by itself starts it with `sendCode`. `stop` frees it at once and puts the first
 * caption back. What is done with the code goes through `spend`.
 */
export function useSendCode({ idle = '获取验证码', counting = (secondsLeft) => `${secondsLeft}s`, again = '重新获取' }: Captions = {}) {
  const page = usePage()
  const secondsLeft = ref(-1)
  const caption = ref(idle)
  const disabled = computed(() => secondsLeft.value >= 0)
  const text = computed(() => (disabled.value ? counting(secondsLeft.value) : caption.value))
  let stopTimer = (): void => {}

  function sendCode(): void {
    stopTimer()
    stopTimer = countDown((seconds) => {
      secondsLeft.value = seconds
      if (seconds < 0) caption.value = again
    })
  }

  const requestCode = useAction(async (phone: string) => {
    await notice.during(getCode({ phone }))
    void toast('验证码发送成功')
    sendCode()
  })

  function stop(): void {
    stopTimer()
    secondsLeft.value = -1
    caption.value = idle
  }
  page.onUnload(stop)

  /**
   * For a call that uses up a code. Whatever comes of it, another one can be had at once: a refusal may ask for that, and without
   * an answer nobody knows whether the code still works, which `unsure` says.
   */
  const spend = <Result>(work: Promise<Result>, unsure = MAY_BE_SPENT): Promise<Result> =>
    work.finally(stop).catch((refusal: unknown) => {
      throw isUnanswered(refusal) ? unanswered(unsure) : refusal
    })

  return { text, disabled, sendCode, requestCode, stop, spend }
}

export type SendCode = ReturnType<typeof useSendCode>
