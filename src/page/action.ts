import { shallowReactive } from 'vue'
import { tell } from '@/calls'
import { followTap } from '@/runtime'

export interface Action<Args extends unknown[] = []> {
  /** Returns whether the job went through: after a refusal nothing should follow that believes in it. */
  (...args: Args): Promise<boolean>
  /** Under way: its button shows it. */
  readonly busy: boolean
  /** The same for one row of a list. */
  busyWith(...args: Args): boolean
}

/**
 * What a tap does, once for a burst of taps: those that come while it runs, or right after it, are ignored. For the rows of a
 * list `about` tells which row a tap means, so that each can be dealt with while another one is under way. What the job throws
 * is shown to the learner: a service's refusal, or a text such as "请输入姓名".
 */
export function useAction<Args extends unknown[]>(job: (...args: Args) => unknown, about: (...args: Args) => unknown = () => undefined): Action<Args> {
  const running = shallowReactive(new Set())
  const run = async (...args: Args): Promise<boolean> => {
    const subject = about(...args)
    if (running.has(subject)) return false
    running.add(subject)
    const ended = followTap()
    try {
      await job(...args)
      return true
    } catch (reason) {
      tell(reason)
      return false
    } finally {
      running.delete(subject)
      ended()
    }
  }
  const busyWith = (...args: Args): boolean => running.has(about(...args))
  return Object.defineProperty(Object.assign(run, { busyWith }), 'busy', { get: () => running.size > 0 }) as Action<Args>
}
