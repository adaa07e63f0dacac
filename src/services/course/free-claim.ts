import { reactive, ref } from 'vue'
import { change, toLogin } from '@/calls'
import { useAction, type Action } from '@/page'
import { events, notice, toast, usePage } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

/** An event: the service has dealt with a claim. */
export const CLAIMED = 'courseClaimed'

/** `status` 0: the request arrived, but the course couldn't be given. */
const addFreeOrder = change<{ status?: number } | null>('POST', '/api-pro/school/member/addFreeOrder', { repeats: true, reads: { status: 'number' } })

/**
 * Gives the learner a free course with one tap; guests sign in first. `claimed` runs once it is theirs. Then the card of
 * the customer service shows: `<ServicePopup v-model:show="claim.isDone" …>`. Who has left meanwhile reads `done`. `area`: where
 * it is studied.
 */
export function useFreeClaim(
  claimed: (courseId: Id) => void,
  { area = () => useLearner().studyArea, done = '领课成功' } = {},
): { claim: Action<[courseId: Id]>; isDone: boolean } {
  const page = usePage()
  const session = useSession()
  const isDone = ref(false)

  const claim = useAction(async (courseId: Id) => {
    if (!session.isLogin) return void toLogin()
    const claimedNow = await notice.during(addFreeOrder({ userId: session.uid, courseId, regionId: area()?.value }))
    events.emit(CLAIMED)
    if (claimedNow?.status === 0) throw '领取失败！'
    claimed(courseId)
    isDone.value = true
    if (!page.isFront()) void toast(done)
  })
  return reactive({ claim, isDone })
}
