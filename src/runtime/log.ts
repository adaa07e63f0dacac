/** The app's log: what happened, never what a secret is. */
export const log = {
  info: (...facts: unknown[]): void => console.info(...facts),
  log: (...facts: unknown[]): void => console.log(...facts),
  error: (...facts: unknown[]): void => console.error(...facts),
}
