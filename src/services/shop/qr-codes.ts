import { requestShop, type ShopReply } from '@/calls/request-shop'
import { shopRecord } from '@/calls/shop-answers'
import type { Id } from '@/utils/ids'

interface Picture {
  code: string
}

type CodeRequest = {
  appId?: string
  /** The promoter. */
  pid: Id
  /** Of the page to open, without the leading "/". */
  path: string
  orgDeptId: Id
} & ({ routineCode: 'wx_routine'; id: Id } | { liveNo: Id })

/** A code that opens a page of the school's mini-program. */
export const getQrcode = (request: CodeRequest): Promise<ShopReply<Picture>> => requestShop.get('misc/getQrcode', { ...request })

/** A `text` as a code, `width` and `height` px large. */
export const qrcodeApi = shopRecord<Picture>('order/qrcodeApi')
