export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * A handler that runs once for a burst of calls: the first runs at once, and the others are ignored until it has
 * ended, and at least for the interval. So an impatient finger orders, signs in or goes back only once.
 */
export function Debounce<Args extends unknown[], Result>(
  handler: (...args: Args) => Result | Promise<Result>,
  interval = 0,
): (...args: Args) => Promise<Result | undefined> {
  let busy = false
  return async (...args) => {
    if (busy) return undefined
    busy = true
    const quiet = interval && pause(interval)
    try {
      return await handler(...args)
    } finally {
      if (quiet) void quiet.then(() => (busy = false))
      else busy = false
    }
  }
}

/** Of several calls under way only the newest is answered; an overtaken one answers undefined. */
export function newest<Args extends unknown[], Answer>(
  call: (...args: Args) => Promise<Answer>,
): (...args: Args) => Promise<Answer | undefined> {
  let latest = 0
  return async (...args) => {
    const own = ++latest
    const answer = await call(...args)
    return own === latest ? answer : undefined
  }
}
