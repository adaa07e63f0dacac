import { shallowRef } from 'vue'
import { log, toast } from '@/runtime'
import { refusalText } from './request-shop'

export interface Action<Args extends unknown[] = []> {
  /** Returns whether the job went through: after a refusal nothing should follow that believes in it. */
  (...args: Args): Promise<boolean>
  /** Under way: its button shows it. */
  readonly busy: boolean
}

/**
 * What a tap does, once for a burst of taps: those that come while it runs are ignored. The shop's refusals, which are
 * thrown, are shown to the learner.
 */
export function useAction<Args extends unknown[]>(job: (...args: Args) => unknown): Action<Args> {
  const busy = shallowRef(false)
  const run = async (...args: Args): Promise<boolean> => {
    if (busy.value) return false
    busy.value = true
    try {
      await job(...args)
      return true
    } catch (refusal) {
      if (refusal instanceof Error) log.error('action', refusal)
      void toast(refusal instanceof Error ? '出错了，请重试' : refusalText(refusal))
      return false
    } finally {
      busy.value = false
    }
  }
  return Object.defineProperty(run, 'busy', { get: () => busy.value }) as Action<Args>
}
