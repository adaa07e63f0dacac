export interface Gate {
  closed(): boolean
  /** Closed from now on until the job has ended; with several jobs, until the last one has. */
  during<Result>(job: () => Promise<Result>): Promise<Result>
  opened(): Promise<void>
}

function createGate(): Gate {
  let jobs = 0
  let waiting: (() => void)[] = []
  return {
    closed: () => jobs > 0,
    async during(job) {
      jobs++
      try {
        return await job()
      } finally {
        if (--jobs === 0) {
          for (const go of waiting) go()
          waiting = []
        }
      }
    },
    opened: () => (jobs ? new Promise((resolve) => waiting.push(resolve)) : Promise.resolve()),
  }
}

/** Calls of both services wait here while the token is renewed or the app changes to another school. */
export const callGate = createGate()
