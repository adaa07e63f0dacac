import { unanswered } from '../../call'
import { message } from '../../message'

const TIMEOUT = 10_000

/**
 * Puts another page in the place of this one; `text` shows there. It tells whether that works: without a network the learner
 * stays here and is told so, since the browser's own page for that leads nowhere.
 */
export async function leadOn(address: string, text = ''): Promise<boolean> {
  try {
    await fetch(address, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(TIMEOUT) })
  } catch {
    message(unanswered.msg)
    return false
  }
  sessionStorage.setItem('message', text)
  location.replace(address)
  return true
}

const handedOver = sessionStorage.getItem('message')
if (handedOver) message(handedOver)
sessionStorage.removeItem('message')
