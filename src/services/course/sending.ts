import { computed, onScopeDispose, type WritableComputedRef } from 'vue'
import { isUnanswered } from '@/calls/refusals'
import { NO_ANSWER } from '@/calls/server'
import { keptDraft } from '@/page/kept-draft'
import { networkType, toast } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { readJson } from '@/utils/json'
import { pause } from '@/utils/time'
import { calls, countIn, keepWriting, listOf, type Kind, type Remark, type Written } from './writings'

/** In ms. Nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000

const isOffline = async (): Promise<boolean> => (await networkType()) === 'none'

/** What has been sent, as long as there is no answer to it. `before`: how many like it were there. */
interface Unheard {
  content: string
  before: number
}

type KeptUnheard = WritableComputedRef<Unheard | undefined>

/** It outlives a reload, as its text does: who sends that again writes it once. */
function keptUnheard(kind: Kind, courseId: Id): KeptUnheard {
  const { text } = keptDraft(`unheard:${kind}:${courseId}`)
  return computed({
    get: () => readJson<Unheard>(text.value),
    set: (next) => void (text.value = next ? JSON.stringify(next) : ''),
  })
}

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
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  /** Returns whether it is there, and so done with. */
  async function settle(unheard: KeptUnheard, { content, courseId }: Written): Promise<boolean> {
    const { content: text, before } = unheard.value!
    const remarks = await Promise.race([look ? look() : listOf(kind, courseId, { quiet: true }), pause(PATIENCE)])
    if (!remarks) throw NO_ANSWER
    unheard.value = undefined
    return text === content && countIn(remarks, text) > before
  }

  async function send(unheard: KeptUnheard, remark: Written, before: number): Promise<'answered' | 'found'> {
    if (unheard.value && (await settle(unheard, remark))) return 'found'
    unheard.value = { content: remark.content, before }
    try {
      await calls[kind](remark)
    } catch (refusal) {
      if (!isUnanswered(refusal)) unheard.value = undefined
      else if (await settle(unheard, remark)) return 'found'
      throw refusal
    }
    unheard.value = undefined
    return 'answered'
  }

  return async (given) => {
    const remark = { userId: session.uid, ...given }
    const unheard = keptUnheard(kind, remark.courseId)
    const before = unheard.value?.content === remark.content ? unheard.value.before : countIn(known(), remark.content)
    if (!(await isOffline())) {
      try {
        return await send(unheard, remark, before)
      } catch (refusal) {
        if (!isUnanswered(refusal) || !(isLeft || (await isOffline()))) throw refusal
      }
    }
    unheard.value = undefined
    keepWriting(kind, remark, before)
    if (!isLeft) void toast('没有网络，已先存下，联网后自动发布')
    return 'kept'
  }
}
