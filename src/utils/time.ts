export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/** Of several calls under way only the newest is answered; an overtaken one returns undefined, whatever comes of it. */
export function newest<Args extends unknown[], Answer>(call: (...args: Args) => Promise<Answer>): (...args: Args) => Promise<Answer | undefined> {
  let latest = 0
  return async (...args) => {
    const own = ++latest
    try {
      const answer = await call(...args)
      return own === latest ? answer : undefined
    } catch (reason) {
      if (own === latest) throw reason
      return undefined
    }
  }
}

/**
 * Who asks for the same in one moment, such as a page and its list when both are first shown, shares a call. Who asks
 * later, say after having changed something, gets one of their own; so does who asks for something `other`.
 */
export function shareCall(): (ask: () => Promise<void>, other?: boolean) => Promise<void> {
  let latest: Promise<void> | undefined
  return (ask, other) => {
    if (latest && !other) return latest
    const own = ask()
    latest = own
    setTimeout(() => (latest = latest === own ? undefined : latest))
    return own
  }
}
