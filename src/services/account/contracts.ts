import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

export interface Contract {
  recordId: Id
  contractId: Id
  templateId: Id
}

/** The contracts that wait for the member's signature. */
export const getSignContract = endpoint<Contract[]>('GET', '/api-pro/school/member/getSignContract')
