import { isUnanswered } from '@/calls/refusals'
import { onScopeDispose } from 'vue'
import { NO_ANSWER } from '@/calls/server'
import { networkType, toast } from '@/runtime'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'
import { calls, countIn, keepWriting, listOf, type Kind, type Remark, type Written } from './writings'

/** In ms. Nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000

const isOffline = async (): Promise<boolean> => (await networkType()) === 'none'

interface Lists {
  /** What has been written so far, as the page has it. */
  known?: () => Remark[]
  /** Asks for it anew, and answers undefined where it can't be had. */
  look?: () => Promise<Remark[] | undefined>
}

/**
 * Sends what a learner has written beside a course, and rejects with the reason when that fails. An answer can get lost: then the
 * list of what has been written tells whether it has arrived, and nothing is sent a second time before that is known. Without a
 * network, and for who has left the page meanwhile, it is "kept", and goes out by itself.
 */
export function useSending(kind: Kind, { known = () => [], look }: Lists = {}): (remark: Written) => Promise<'answered' | 'found' | 'kept'> {
  const session = useSession()
  /** No answer came to it. `before`: how many like it were there. */
  let unheard: { content: string; before: number } | undefined
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  /** Returns whether it is there, and so done with. */
  async function settle({ content, courseId }: Written): Promise<boolean> {
    const { content: text, before } = unheard!
    const remarks = await Promise.race([look ? look() : listOf(kind, courseId, { quiet: true }), pause(PATIENCE)])
    if (!remarks) throw NO_ANSWER
    unheard = undefined
    return text === content && countIn(remarks, text) > before
  }

  async function send(remark: Written, before: number): Promise<'answered' | 'found'> {
    if (unheard && (await settle(remark))) return 'found'
    try {
      await calls[kind](remark)
      return 'answered'
    } catch (refusal) {
      if (!isUnanswered(refusal)) throw refusal
      unheard = { content: remark.content, before }
      if (await settle(remark)) return 'found'
      throw refusal
    }
  }

  return async (given) => {
    const remark = { userId: session.uid, ...given }
    const before = unheard?.content === remark.content ? unheard.before : countIn(known(), remark.content)
    if (!(await isOffline())) {
      try {
        return await send(remark, before)
      } catch (refusal) {
        if (!isUnanswered(refusal) || !(isLeft || (await isOffline()))) throw refusal
      }
    }
    unheard = undefined
    keepWriting(kind, remark, before)
    if (!isLeft) void toast('没有网络，已先存下，联网后自动发布')
    return 'kept'
  }
}
