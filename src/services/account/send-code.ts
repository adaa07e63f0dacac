import { computed, ref } from 'vue'
import { useAction } from '@/page/action'
import { notice, toast, usePage } from '@/runtime'
import { getCode } from './account'

const LAST_SECOND = 59

interface Captions {
  idle?: string
  counting?: (secondsLeft: number) => string
  /** After a countdown that has run out. */
  again?: string
}

/**
 * The control that sends an SMS code: for a minute after a code it counts down and is disabled. `requestCode` asks for
 * a code and starts it; a form that asks by itself starts it with `sendCode`. `stop` frees it at once and puts the first
 * caption back.
 */
export function useSendCode({
  idle = '获取验证码',
  counting = (secondsLeft) => `${secondsLeft}s`,
  again = '重新获取',
}: Captions = {}) {
  const page = usePage()
  const secondsLeft = ref(-1)
  const caption = ref(idle)
  const disabled = computed(() => secondsLeft.value >= 0)
  const text = computed(() => (disabled.value ? counting(secondsLeft.value) : caption.value))
  let stopTimer = (): void => {}

  function end(nextCaption: string): void {
    stopTimer()
    secondsLeft.value = -1
    caption.value = nextCaption
  }

  function sendCode(): void {
    stopTimer()
    // By the clock: a browser slows the timers of an app in the background, and that is where the SMS is read.
    const zero = Date.now() + LAST_SECOND * 1000
    secondsLeft.value = LAST_SECOND
    stopTimer = page.every(1000, () => {
      // A clock that is set back starts no longer countdown.
      secondsLeft.value = Math.min(LAST_SECOND, Math.round((zero - Date.now()) / 1000))
      if (secondsLeft.value < 0) end(again)
    })
  }

  const requestCode = useAction(async (phone: string) => {
    await notice.during(getCode({ phone }))
    void toast('验证码发送成功')
    sendCode()
  })

  return { text, disabled, sendCode, requestCode, stop: () => end(idle) }
}
