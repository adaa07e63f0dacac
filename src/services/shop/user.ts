import { requestShop } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'
import { changing } from './changes'

/** Reports a points task as done. Nobody waits for it; a page that shows points is told. */
export const integralSave = (taskId: Id): void =>
  void changing(requestShop.post('user/integralSave', { id: taskId }, { quiet: true })).catch(() => null)
