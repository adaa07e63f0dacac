import { getQueryVariable } from '../../query'

/** What the pages hand on to each other while a contract is signed. */
export type SignInfo = Record<'contractId' | 'templateId' | 'recordId', string> & { mobile?: string }

function read<Value>(key: string): Value | undefined {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? '') as Value
  } catch {
    return undefined
  }
}

/** The contract that the page's address names. */
export function linkedContract(): SignInfo | undefined {
  const [contractId, templateId, recordId] = ['contractId', 'templateId', 'recordId'].map(getQueryVariable) as [string, string, string]
  return contractId || recordId ? { contractId, templateId, recordId } : undefined
}

export const heldContract = (): SignInfo => read('signInfo') ?? { contractId: '', templateId: '', recordId: '' }

export const hold = (info: SignInfo): void => sessionStorage.setItem('signInfo', JSON.stringify(info))

export const isVerified = (): boolean => read<{ code?: unknown }>('isLogin')?.code === true

export const setVerified = (verified: boolean): void => sessionStorage.setItem('isLogin', verified ? JSON.stringify({ code: true }) : '')

/** All contracts that one run of the app opens share this session: another one in the link begins anew. */
export function openedContract(): SignInfo {
  const held = heldContract()
  const linked = linkedContract()
  if (!linked || (linked.contractId === held.contractId && linked.recordId === held.recordId && linked.templateId === held.templateId)) return held
  hold(linked)
  setVerified(false)
  return linked
}
