import { log } from './log'

/** Returns whether the text is on the clipboard now. */
export async function writeClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch (error) {
    log.info('clipboard', error)
    return false
  }
}

/** Reads the clipboard and empties it; undefined when the browser doesn't let us. */
export async function takeClipboard(): Promise<string | undefined> {
  try {
    const text = await navigator.clipboard.readText()
    await writeClipboard('')
    return text
  } catch {
    return undefined
  }
}
