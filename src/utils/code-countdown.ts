const LAST_SECOND = 59

/**
 * After an SMS code another one takes a minute. Tells at once and then each second how many of them are left, until that is less
 * than none. Returns the way to end it.
 */
export function countDown(tell: (secondsLeft: number) => void): () => void {
  // By the clock: a browser slows the timers of what is in the background, and that is where the SMS is read.
  const zero = Date.now() + LAST_SECOND * 1000
  const stop = (): void => clearInterval(timer)
  const timer = setInterval(() => {
    // A clock that is set back starts no longer countdown.
    const secondsLeft = Math.min(LAST_SECOND, Math.round((zero - Date.now()) / 1000))
    if (secondsLeft < 0) stop()
    tell(secondsLeft)
  }, 1000)
  tell(LAST_SECOND)
  return stop
}
