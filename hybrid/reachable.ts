const TIMEOUT = 10_000

/** Whether a page can be opened. Where it can't, the browser or a server on the way would show a page of its own that leads nowhere. */
export const isReachable = (address: string): Promise<boolean> =>
  fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(TIMEOUT) }).then(
    ({ ok }) => ok,
    () => false,
  )
