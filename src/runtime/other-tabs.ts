/** Tells whenever another tab of the app has stored something under one of these keys. */
export function onStoredElsewhere(keys: string[], listener: () => void): void {
  addEventListener('storage', ({ key }) => {
    if (key === null || keys.includes(key)) listener()
  })
}

/** Runs the job unless another tab of the app runs one of that name. A browser that can't tell runs it. */
export async function unlessElsewhere(name: string, job: () => Promise<void>): Promise<void> {
  if (!navigator.locks) return job()
  await navigator.locks.request(name, { ifAvailable: true }, (lock) => lock && job())
}
