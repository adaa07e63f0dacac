import { log } from './log'

const EXPIRY = 'expires:'

/** What the browser didn't take, since its store is full or blocked: it holds until the app ends. */
const untaken = new Map<string, string>()

function read(key: string): unknown {
  try {
    const text = untaken.get(key) ?? localStorage.getItem(key)
    return text === null ? '' : JSON.parse(text)
  } catch {
    return ''
  }
}

function remove(key: string): void {
  untaken.delete(key)
  try {
    localStorage.removeItem(key)
  } catch {
    // Blocked: there is nothing in it.
  }
}

function write(key: string, value: unknown, formerStays?: boolean): void {
  const text = JSON.stringify(value ?? null)
  try {
    localStorage.setItem(key, text)
    untaken.delete(key)
  } catch (error) {
    log.error('storage', key, error)
    // A former value would come back at the next start.
    if (!formerStays) remove(key)
    untaken.set(key, text)
  }
}

/**
 * What the app keeps on the phone. Values keep their type; a key that was never written, has expired or can't be read is
 * an empty text.
 */
export const storage = {
  get<Value = unknown>(key: string): Value | '' {
    const expiry = read(EXPIRY + key)
    if (typeof expiry === 'number' && expiry <= Date.now()) storage.remove(key)
    return read(key) as Value | ''
  },
  /** `formerStays`: when the browser's store is full, the next start finds the former value rather than none. */
  set(key: string, value: unknown, formerStays?: boolean): void {
    write(key, value, formerStays)
    remove(EXPIRY + key)
  },
  /** Whether it is still there when the app starts again: the browser's store may be full. */
  isKept: (key: string): boolean => !untaken.has(key),
  remove(key: string): void {
    remove(key)
    remove(EXPIRY + key)
  },
  /** Those that begin so, in no order. */
  keys(start: string): string[] {
    let written: string[] = []
    try {
      written = Object.keys(localStorage)
    } catch {
      // Blocked: there is nothing in it.
    }
    return Array.from(new Set([...written, ...untaken.keys()])).filter((key) => key.startsWith(start))
  },
}

/** Tries again what the browser hasn't taken: there may be room by now. */
export const storeAgain = (): void => untaken.forEach((text, key) => write(key, JSON.parse(text), true))

/** The same store with a lifetime in seconds: what one writes, the other reads. */
export const cache = {
  get: storage.get,
  set(key: string, value: unknown, seconds: number): void {
    storage.set(key, value)
    write(EXPIRY + key, Date.now() + seconds * 1000)
  },
}

/** What the tab hasn't taken holds until its next start. */
const untakenByTab = new Map<string, string>()

/** Texts that hold for as long as the browser's tab: also when it was put away and the app starts in it again. */
export const tabStorage = {
  get(key: string): string {
    try {
      return untakenByTab.get(key) ?? sessionStorage.getItem(key) ?? ''
    } catch {
      return ''
    }
  },
  set(key: string, text: string): void {
    untakenByTab.delete(key)
    try {
      sessionStorage.setItem(key, text)
    } catch (error) {
      log.error('tab storage', key, error)
      untakenByTab.set(key, text)
    }
  },
  /** Forgets all but the keys that stay. */
  clear(stays: (key: string) => boolean): void {
    for (const key of untakenByTab.keys()) if (!stays(key)) untakenByTab.delete(key)
    try {
      for (const key of Object.keys(sessionStorage)) if (!stays(key)) sessionStorage.removeItem(key)
    } catch {
      // Blocked: there is nothing in it.
    }
  },
}
