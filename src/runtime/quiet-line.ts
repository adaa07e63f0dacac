/** So long nothing has arrived, in ms. */
const QUIET = 500

/** Done once nothing has come over the line for a while: what nobody waits for yet holds up nothing then. */
export function quietLine(): Promise<void> {
  return new Promise((resolve) => {
    const arrivals = new PerformanceObserver(() => {
      clearTimeout(timer)
      timer = setTimeout(end, QUIET)
    })
    const end = (): void => {
      arrivals.disconnect()
      resolve()
    }
    let timer = setTimeout(end, QUIET)
    arrivals.observe({ type: 'resource' })
  })
}
