export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/** Of several calls under way only the newest is answered; an overtaken one returns undefined. */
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
