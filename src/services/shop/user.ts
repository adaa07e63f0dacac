import { requestShop } from '@/calls/request-shop'
import type { Id } from '@/utils/ids'

/** Reports a points task as done. Nobody waits for it. */
export const integralSave = (taskId: Id): void =>
  void requestShop.post('user/integralSave', { id: taskId }, { quiet: true }).catch(() => null)
