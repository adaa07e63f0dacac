import { customRef, shallowRef, type Ref } from 'vue'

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

/** A value that all open tabs of the app see as soon as one of them sets it. A browser that can't tell them keeps it to its tab. */
export function acrossTabs<Value>(name: string, initial: Value): Ref<Value> {
  const state = shallowRef(initial)
  const channel = typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel(name)
  channel?.addEventListener('message', ({ data }: MessageEvent<Value>) => (state.value = data))
  const set = (value: Value): void => {
    state.value = value
    channel?.postMessage(value)
  }
  return customRef(() => ({ get: () => state.value, set }))
}
