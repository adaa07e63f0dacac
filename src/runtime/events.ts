type Listener = (payload?: never) => void

const listeners = new Map<string, Set<Listener>>()

/**
 * Events between pages that don't know each other. Handled at once, in the order of listening, also by covered
 * pages; who listens later hears nothing of earlier ones.
 */
export const events = {
  /** Returns the way to stop listening. A page listens with `page.on`, which stops by itself. */
  on<Payload = unknown>(name: string, listener: (payload: Payload) => void): () => void {
    const own = listener as Listener
    const named = listeners.get(name) ?? new Set()
    listeners.set(name, named.add(own))
    return () => named.delete(own)
  },

  once<Payload = unknown>(name: string, listener: (payload: Payload) => void): () => void {
    const stop = events.on<Payload>(name, (payload) => {
      stop()
      listener(payload)
    })
    return stop
  },

  emit(name: string, payload?: unknown): void {
    for (const listener of Array.from(listeners.get(name) ?? [])) listener(payload as never)
  },
}
