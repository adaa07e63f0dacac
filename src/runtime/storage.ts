import { log } from './log'

const EXPIRY = 'expires:'

function read(key: string): unknown {
  try {
    const text = localStorage.getItem(key)
    return text === null ? '' : JSON.parse(text)
  } catch {
    return ''
  }
}

function write(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, JSON.stringify(value ?? null))
  } catch (error) {
    log.error('storage', key, error)
  }
}

/**
 * What the app keeps on the phone. Values keep their type; a key that was never written, or can't be read,
 * is an empty text. A full store loses the write, never the page.
 */
export const storage = {
  get<Value = unknown>(key: string): Value | '' {
    return read(key) as Value | ''
  },
  set(key: string, value: unknown): void {
    write(key, value)
    localStorage.removeItem(EXPIRY + key)
  },
  remove(key: string): void {
    localStorage.removeItem(key)
    localStorage.removeItem(EXPIRY + key)
  },
}

/** The same store with a lifetime in seconds: what one writes, the other reads. */
export const cache = {
  get<Value = unknown>(key: string): Value | '' {
    const expiry = read(EXPIRY + key)
    if (typeof expiry === 'number' && expiry <= Date.now()) storage.remove(key)
    return storage.get<Value>(key)
  },
  set(key: string, value: unknown, seconds = 0): void {
    storage.set(key, value)
    if (seconds > 0) write(EXPIRY + key, Date.now() + seconds * 1000)
  },
  clear: storage.remove,
}
