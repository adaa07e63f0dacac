import { getQueryVariable } from '../../query'

/** What the pages hand on to each other while a contract is signed. */
export type SignInfo = Record<'contractId' | 'templateId' | 'recordId', string> & { mobile?: string }

function read<Value>(key: string, store = sessionStorage): Value | undefined {
  try {
    return JSON.parse(store.getItem(key) ?? '') as Value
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

/** What was written for a contract while its signer's phone has to be checked once more. */
export const keepCharacters = ({ recordId }: SignInfo, characters: string[]): void =>
  sessionStorage.setItem('characters', JSON.stringify({ recordId, characters }))

export function keptCharacters({ recordId }: SignInfo): string[] {
  const kept = read<{ recordId: string; characters: string[] }>('characters')
  sessionStorage.removeItem('characters')
  return kept?.recordId === recordId ? kept.characters : []
}

/** All contracts that one run of the app opens share this session: another one in the link begins anew. */
export function openedContract(): SignInfo {
  const held = heldContract()
  const linked = linkedContract()
  if (!linked || (linked.contractId === held.contractId && linked.recordId === held.recordId && linked.templateId === held.templateId)) return held
  hold(linked)
  setVerified(false)
  return linked
}

/** Who is signed in to the app, also when that login has lapsed. Nothing of theirs is left to the next member on the phone. */
const member = String(read<{ userId?: unknown }>('userInfo', localStorage)?.userId || read('lapsedId', localStorage) || '')
if (![null, member].includes(sessionStorage.getItem('signingMember'))) {
  for (const key of ['signInfo', 'isLogin', 'characters']) sessionStorage.setItem(key, '')
}
sessionStorage.setItem('signingMember', member)
