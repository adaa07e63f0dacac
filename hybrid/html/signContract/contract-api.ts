import { call, unanswered, type Answer } from '../../call'
import type { SignInfo } from './signing-session'

const CONTRACTS = '/prod-api/crm/crmContract'
const SYSTEM = '/prod-api/system'

export interface Contract {
  /** The whole text, as HTML. */
  signContent: string
  signStatus: number
}

export const isSigned = ({ signStatus }: Contract): boolean => signStatus === 1

/** Asked once, the service knows whose contract this browser is about to sign. An answer without its text is none. */
export async function getSignInfo(info: SignInfo): Promise<Answer<Contract>> {
  const answer = await call<Contract>(`${CONTRACTS}/getSignInfo`, { form: { ...info }, reads: { signStatus: 'number' } })
  return answer.code === 0 && !answer.data?.signContent ? unanswered : answer
}

/** Only the phone of somebody who is to sign gets a code. */
export const sendCode = (phone: string) => call(`${SYSTEM}/sms/sendCode/${encodeURIComponent(phone)}`)

export const checkCode = (mobile: string, code: string) => call(`${SYSTEM}/sms/checkCode`, { form: { mobile, code } })

/** The signer's phone has to be checked before each signature. */
export const NOT_CHECKED = 401

export const sign = ({ contractId, recordId }: SignInfo, signProof: string) => call(`${CONTRACTS}/sign`, { form: { contractId, recordId, signProof } })
