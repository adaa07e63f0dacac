import { endpoint, innerRows, type Flags, type Params } from '@/calls'
import { events } from '@/runtime'
import type { Id } from '@/utils/ids'

/** The member has read one of the school's messages. */
export const NOTICE_UPDATE = 'noticeUpdate'

/** A message of the school to one member. */
export interface SystemNotice {
  id: Id
  noticeTitle: string
  sendTime: string
  /** The text, as HTML. */
  noticeContent?: string | null
  /** A list of its files as JSON. */
  noticeFiles?: string | null
}

export const getSystemNotice = innerRows<SystemNotice>('/api-pro/school/member/getSystemNotice')

const askNotice = endpoint<SystemNotice | null>('GET', '/api-pro/school/member/readNotice')

/** Answers the message `id`, which counts as read from then on. */
export const readNotice = (params: Params, flags: Flags): Promise<SystemNotice | null> => askNotice(params, flags).finally(() => events.emit(NOTICE_UPDATE))
