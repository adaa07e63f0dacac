import { requestShop } from '@/calls'
import type { Id } from '@/utils/ids'

type CodeRequest = {
  appId?: string
  /** The promoter. */
  pid: Id
  /** Of the page to open, without the leading "/". */
  path: string
  orgDeptId: Id
} & ({ routineCode: 'wx_routine'; id: Id } | { liveNo: Id })

/** The picture of a code that opens a page of the school's mini-program. */
export const getQrcode = (request: CodeRequest): Promise<{ code: string }> => requestShop.get('misc/getQrcode', { ...request })
