import { change, endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** What a learner has done for one subject. */
export interface ProofSubject {
  majorName?: string | null
  classHours?: number | null
  /** "合格", "不合格", or nothing. */
  pass?: string | null
}

/** Who applies for a proof of their hours. */
export interface Applicant {
  name: string
  phoneNumber: string
  cardNumber: string
}

export interface ProofApplication extends Applicant {
  userId: Id
  majorId: Id
  majorName: string
  subjectList: ProofSubject[]
}

/** An application on its way to the report: see `handOver()`. */
export const APPLICATION = 'applyCertificateData'

export const PASSED = '合格'
export const FAILED = '不合格'

/** As they have last applied. */
export const selectProofLearningMemberInfo = endpoint<Applicant | null>('GET', '/api-pro/school/member/selectProofLearningMemberInfo', {
  reads: { phoneNumber: 'text', cardNumber: 'text' },
})
export const selectProofLearning = endpoint<ProofSubject[]>('POST', '/api-pro/school/member/selectProofLearning')
export const updateProofLearningMemberInfo = change('POST', '/api-pro/school/member/updateProofLearningMemberInfo', { repeats: true, isPrivate: true })
