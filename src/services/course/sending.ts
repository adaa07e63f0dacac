import { onScopeDispose } from 'vue'
import { isUnanswered } from '@/calls'
import { networkType, toast } from '@/runtime'
import { useSession } from '@/store/session'
import { countOwn, keepWriting, sendWriting, type Kind, type Remark, type Written } from './writings'

/**
 * Sends what a learner has written beside a course, and rejects with the reason when that fails. `known`: what has been written so
 * far, where the page has it. Without a network, and for who has left the page meanwhile, it is "kept", and goes out by itself.
 */
export function useSending(kind: Kind, known?: () => Remark[]): (remark: Written) => Promise<'sent' | 'kept'> {
  const session = useSession()
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  return async (given) => {
    const remark = { userId: session.uid, ...given }
    try {
      await sendWriting(kind, remark, {}, known && countOwn(known(), remark.content))
      return 'sent'
    } catch (refusal) {
      if (!isUnanswered(refusal) || !(isLeft || (await networkType()) === 'none')) throw refusal
    }
    keepWriting(kind, remark)
    if (!isLeft) void toast('没有网络，已先存下，联网后自动发布')
    return 'kept'
  }
}
