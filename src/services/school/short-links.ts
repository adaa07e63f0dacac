import { readAs, request, type Flags } from '@/calls'
import { storage } from '@/runtime'

/** Where a link leads in WeChat. */
export interface ShortLink {
  /** As in `touchTypeDict`, or 11 and 12 for a live stream. */
  type: number
  name?: string
  avatar?: string
  describe?: string
  /** Picture of the code to scan. */
  qrCode?: string
  /** Of a mini-program, or the account that shows a live stream. */
  appId?: string
  /** The page to open in a mini-program. */
  longLink?: string
}

/** `code`: the id of a short link, or that and the id of a promotion with "/" between them. */
export async function getByShort(code: string, flags?: Flags): Promise<ShortLink> {
  // Dots alone would lead to another path of the service.
  const path = code.split('/').map((part) => encodeURIComponent(part.replace(/^\.\.?$/, '-')))
  const { data } = await request<ShortLink>(
    `/scrm-api/short/link/getByShort/${path.join('/')}`,
    { data: { unionId: storage.get('unionId') } },
    { ...flags, noCheckAuth: true },
  )
  return readAs(data, { type: 'number' })
}
