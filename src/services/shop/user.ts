import { begunBy, isUnanswered, requestShop } from '@/calls'
import type { Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { changing } from './changes'

const TRIES = 5
const AGAIN_MS = 2000

/** The shop counts a task once, however often it hears of it. */
async function report(id: Id, isTheirs: () => boolean): Promise<void> {
  for (let tries = 1; isTheirs(); tries++) {
    try {
      return void (await requestShop.post('user/integralSave', { id }, { quiet: true }))
    } catch (refusal) {
      if (tries === TRIES || !isUnanswered(refusal)) return
      await pause(tries * AGAIN_MS)
    }
  }
}

/** Reports a points task as done. Nobody waits for it; a page that shows points is told. */
export const integralSave = (taskId: Id): void => void changing(report(taskId, begunBy()))
