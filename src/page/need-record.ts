import type { Reply } from '@/calls/request'
import { isRecord } from '@/utils/records'

/** For what a page can't do without: an answer without its record has failed, and the page offers another try. */
export const needRecord = <Data>(reply: Reply<Data>): Reply<Data> =>
  reply.code === 200 && !isRecord(reply.data) ? { ...reply, code: 'fail' } : reply
