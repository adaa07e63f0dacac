import { computed, reactive, shallowRef, watch } from 'vue'
import { isUnanswered, orNothing, requestShop, shopRecord, shopRows, type Flags, type Params } from '@/calls'
import { useAction, useAnswer, useToday } from '@/page'
import { changing, SHOP_CHANGED } from './changes'

interface SignState {
  /** All days so far. */
  sumSignDay: number
  isDaySign: boolean | number
  /** The last signed day of the cycle, from 1. */
  signNum: number
}

export interface SignDay {
  title: string
  integral: number
  is_sgin: boolean | number
}

export interface SignRecord {
  title: string
  createDay: string
  /** Of points. */
  number: number
}

export interface SignMonth {
  month: string
  list: SignRecord[]
}

const postSignUser = shopRecord<SignState>('user/postSignUser', { sumSignDay: 'number', isDaySign: 'number', signNum: 'number' })
const getSignConfig = shopRows<SignDay>('user/getSignConfig', { is_sgin: 'number' })
export const getSignList = shopRows<SignRecord>('user/getSignList')
export const getSignMonthList = shopRows<SignMonth>('user/getSignMonthList', { list: 'list' })

/** Both at once, so that nothing moves. The days alone are no reason to keep anybody from signing in. */
async function getSignIn(params: Params, flags: Flags): Promise<(SignState & { days: SignDay[] }) | null> {
  const [state, days = []] = await Promise.all([postSignUser(params, flags), getSignConfig({}, flags).catch(orNothing)])
  return state && { ...state, days }
}

/** Once a day: asked again, the shop tells the same gain. */
const setSignIntegral = (): Promise<{ integral: number }> => changing(requestShop.post('user/setSignIntegral', {}, { needs: 'integral' }))

/** The day's sign-in, and the days in a row that bring more and more. */
export function useDailySignIn() {
  const today = useToday()
  const signInfo = useAnswer(getSignIn, () => ({ all: 0, integral: 0, sign: 1 }), { covers: true, renewedBy: [SHOP_CHANGED] })
  watch(today, signInfo.load)

  /** The day that the answer is from: on the next one nobody has signed in yet. */
  const answered = shallowRef(today.value)
  watch(
    () => signInfo.data,
    () => (answered.value = today.value),
    { flush: 'sync' },
  )
  const isDaySign = computed(() => Boolean(signInfo.data?.isDaySign) && answered.value === today.value)
  const sign_index = computed(() => signInfo.data?.signNum ?? 0)
  /** What today brings, or has brought. */
  const gain = computed(() => {
    const { days = [] } = signInfo.data ?? {}
    return days[isDaySign.value ? sign_index.value - 1 : sign_index.value % days.length]?.integral ?? 0
  })

  /** Of the last sign-in. */
  const integral = shallowRef(0)
  const signIn = useAction(async () => {
    if (isDaySign.value) throw '您今日已签到!'
    const signed = await setSignIntegral().catch((refusal: unknown) => {
      if (!isUnanswered(refusal)) throw refusal
      return setSignIntegral()
    })
    integral.value = signed.integral
    await signInfo.load()
  })

  return reactive({ signInfo, isDaySign, sign_index, gain, integral, signIn })
}

export type SignIn = ReturnType<typeof useDailySignIn>
