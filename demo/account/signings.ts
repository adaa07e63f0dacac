import { randomUUID } from 'node:crypto'
import { remember, type Call } from '../topic'

/** For so long after its check, in ms, a signer's phone counts as theirs: a contract has to be read and signed meanwhile. */
const CHECK_LIFE = 15 * 60_000

/** What a browser has done to sign contracts. */
export interface Signing {
  /** Whose contracts it has opened, the last one at the end. */
  signers: number[]
  /** By phone the code that it has entered, for one signature. */
  checks: Map<string, { code: string; ends: number }>
  /** The records that it has signed. */
  signed: string[]
}

/** By the cookie that ties a browser's calls together. */
const signings = remember('signings', () => new Map<string, Signing>())

const cookieOf = ({ headers }: Call): string => /(?:^|; )signing=([\w-]+)/.exec(headers.cookie ?? '')?.[1] ?? ''

export const findSigning = (call: Call): Signing | undefined => signings(call).get(cookieOf(call))

/** That of the browser, which may be new, and the cookie that it is to keep. */
export function openSigning(call: Call): { signing: Signing; cookie: string } {
  const known = findSigning(call)
  const id = known ? cookieOf(call) : randomUUID()
  const signing = known ?? { signers: [], checks: new Map(), signed: [] }
  signings(call).set(id, signing)
  return { signing, cookie: `signing=${id}; Path=/; HttpOnly; SameSite=Lax` }
}

export function addCheck({ checks }: Signing, phone: string, code: string): void {
  checks.set(phone, { code, ends: Date.now() + CHECK_LIFE })
}

/** The code with which this browser has checked the phone, as long as that counts. */
export function checkedCode(signing: Signing | undefined, phone: string): string | undefined {
  const check = signing?.checks.get(phone)
  return check && check.ends > Date.now() ? check.code : undefined
}

/** Whoever signs in or out at this browser: the next one at it signs for nobody else. */
export const endChecks = (call: Call): void => findSigning(call)?.checks.clear()
