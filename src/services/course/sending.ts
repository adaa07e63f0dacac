import type { Params } from '@/calls/request'
import { isUnanswered } from '@/calls/request-shop'
import { NO_ANSWER } from '@/calls/server'
import { useSession } from '@/store/session'
import { pause } from '@/utils/time'

interface Remark {
  content: string
}

/** In ms. Nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000

/**
 * Sends what a learner has written beside a course, and rejects with the reason when that fails. An answer can get lost: then the
 * list of what has been written tells whether it has arrived, and nothing is sent a second time before that is known. `known` is
 * that list as the page has it; `look` asks for it anew, and answers undefined where it can't be had.
 */
export function useSending(
  call: (remark: Params) => Promise<unknown>,
  known: () => Remark[],
  look: () => Promise<Remark[] | undefined>,
): (remark: Params & Remark) => Promise<'answered' | 'found'> {
  const session = useSession()
  /** No answer came to it. `before`: how many like it were there. */
  let unheard: { content: string; before: number } | undefined

  const countIn = (remarks: Remark[], text: string): number => remarks.filter(({ content }) => content.trim() === text.trim()).length

  /** Returns whether it is there, and so done with. */
  async function settle(content: string): Promise<boolean> {
    const { content: text, before } = unheard!
    const remarks = await Promise.race([look(), pause(PATIENCE)])
    if (!remarks) throw NO_ANSWER
    unheard = undefined
    return text === content && countIn(remarks, text) > before
  }

  return async (remark) => {
    const { content } = remark
    if (unheard && (await settle(content))) return 'found'
    const before = countIn(known(), content)
    try {
      await call({ userId: session.uid, ...remark })
      return 'answered'
    } catch (refusal) {
      if (!isUnanswered(refusal)) throw refusal
      unheard = { content, before }
      if (await settle(content)) return 'found'
      throw refusal
    }
  }
}
