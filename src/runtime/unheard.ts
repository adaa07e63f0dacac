/** Hands over what was thrown while nobody waited for it. */
export const onUnheard = (hear: (reason: unknown) => void): void =>
  addEventListener('unhandledrejection', (event) => {
    if (!(event.reason instanceof Error)) event.preventDefault()
    hear(event.reason)
  })
