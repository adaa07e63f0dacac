import { shallowRef } from 'vue'
import { pause } from '@/utils/time'

export interface Gate {
  closed(): boolean
  /** Closed from now on until the job has ended; with several jobs, until the last one has. */
  during<Result>(job: () => Promise<Result>): Promise<Result>
  /** The same for what decides where calls go: they wait for it however long it takes. */
  deciding<Result>(job: () => Promise<Result>): Promise<Result>
  opened(): Promise<void>
}

/** Nobody waits longer: a call that hangs would hold up the whole app. */
const PATIENCE = 8000

function createGate(): Gate {
  const jobs = shallowRef(0)
  let waiting: (() => void)[] = []
  let decided: Promise<unknown> = Promise.resolve()
  const gate: Gate = {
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
    deciding(job) {
      const done = gate.during(job)
      decided = done.catch(() => undefined)
      return done
    },
    async opened() {
      await decided
      if (jobs.value) await Promise.race([new Promise<void>((resolve) => waiting.push(resolve)), pause(PATIENCE)])
    },
  }
  return gate
}

/** Calls of both services wait here while the token is renewed or the app changes to another school. */
export const callGate = createGate()
