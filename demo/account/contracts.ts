import { randomUUID } from 'node:crypto'
import { courseRow, findCourse } from '../course/courses'
import { dateTimeText } from '../dates'
import { same } from '../fields'
import type { Call } from '../topic'
import { members, rememberOfMember, type Member } from './members'

/** The contract on a course that a member has bought. Whoever has its ids can read it, so they can't be guessed. */
export interface Contract {
  contractId: string
  templateId: string
  recordId: string
  courseId: number
  /** In ms. */
  boughtAt: number
  signedAt?: number
  /** The signer's name in their own hand, as a picture. */
  signProof?: string
  /** What was signed. It stays as it was, whatever becomes of its parties. */
  text?: string
}

const newId = (): string => randomUUID().replaceAll('-', '')

const known = rememberOfMember('contracts', (): Contract[] => [])
/** Courses whose contract was signed on the day of the purchase. */
const signedBefore = rememberOfMember('contracts signed before', ({ signedContracts = [] }) => signedContracts)

/** Some courses come with a contract, also when they are bought again. */
export function contractsOf(member: Member): Contract[] {
  const contracts = known(member)
  for (const { courseId, boughtAt } of member.courses) {
    if (!findCourse(courseId)!.contracted || contracts.some((own) => own.courseId === courseId && own.boughtAt === boughtAt)) continue
    const signedAt = signedBefore(member).includes(courseId) ? boughtAt : undefined
    contracts.push({ contractId: newId(), templateId: newId(), recordId: newId(), courseId, boughtAt, signedAt })
  }
  return contracts
}

export const unsignedContracts = (member: Member): Contract[] => contractsOf(member).filter(({ signedAt }) => !signedAt)

export const signedContracts = (member: Member): Contract[] => contractsOf(member).filter(({ signedAt }) => signedAt)

/** A contract as the lists of what is signed, and of what waits for it, answer it. */
export function contractRow({ contractId, templateId, recordId, courseId, signedAt }: Contract) {
  const signTime = signedAt && dateTimeText(new Date(signedAt))
  return { contractId, templateId, recordId, title: '培训服务合同', productName: courseRow(findCourse(courseId)!).courseName, signTime }
}

/** The one that a link names, with whom it binds. */
export function findContract(call: Call): { member: Member; contract: Contract } | undefined {
  const { contractId, recordId } = call.data
  for (const member of members(call).values()) {
    const contract = known(member).find((own) => same(own.contractId, contractId) && same(own.recordId, recordId))
    if (contract) return { member, contract }
  }
  return undefined
}
