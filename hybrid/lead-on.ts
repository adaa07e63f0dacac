import { unanswered } from './call'
import { message, messageNext } from './message'
import { isReachable } from './reachable'

/**
 * Puts another page in the place of this one; `text` shows there. It tells whether that works: where it doesn't, the learner
 * stays here and is told so.
 */
export async function leadOn(address: string, text = ''): Promise<boolean> {
  if (!(await isReachable(address))) {
    message(unanswered.msg)
    return false
  }
  messageNext(text)
  location.replace(address)
  return true
}
