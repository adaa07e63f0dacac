import { shallowRef } from 'vue'
import { pause } from '@/utils/time'

export interface Gate {
  closed(): boolean
  /** Closed from now on until the job has ended; with several jobs, until the last one has. */
  during<Result>(job: () => Promise<Result>): Promise<Result>
  opened(): Promise<void>
}

/** Nobody waits longer: a call that hangs would hold up the whole app. */
const PATIENCE = 8000

function createGate(): Gate {
  const jobs = shallowRef(0)
  let waiting: (() => void)[] = []
  return {
    closed: () => jobs.value > 0,
    async during(job) {
      jobs.value++
      try {
        return await job()
      } finally {
        if (--jobs.value === 0) {
          for (const go of waiting) go()
          waiting = []
        }
      }
    },
    opened: () => (jobs.value ? Promise.race([new Promise<void>((resolve) => waiting.push(resolve)), pause(PATIENCE)]) : Promise.resolve()),
  }
}

/** Calls of both services wait here while the token is renewed or the app changes to another school. */
export const callGate = createGate()
