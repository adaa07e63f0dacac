import type { Id } from '@/utils/ids'
import { endpoint } from './request'

/** An agreement or a contract on a course that the member has bought. */
export interface AgreementItem {
  title?: string
  recordId?: Id
}

/** Those that wait for the member's signature. */
export const getUnSignAgreementInfo = endpoint<{ agreementList?: AgreementItem[] | null; contractList?: AgreementItem[] | null }>(
  'GET',
  '/api-pro/school/member/agreement/getUnSignAgreementInfo',
)
