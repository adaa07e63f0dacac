import { type Flags, type Reply, request } from '@/calls/request'
import { storage } from '@/runtime'

/** `code`: the id of a short link, or that and the id of a promotion with "/" between them. */
export const getByShort = (code: string, flags?: Flags): Promise<Reply> =>
  request(
    `/scrm-api/short/link/getByShort/${code.split('/').map(encodeURIComponent).join('/')}`,
    { data: { unionId: storage.get('unionId') } },
    { ...flags, noCheckAuth: true },
  )
