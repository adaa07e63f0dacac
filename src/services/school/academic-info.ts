import { change, endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

interface MajorName {
  majorId: Id
  majorName: string
}

/** The exam that a member has signed up for, and those that have come since. */
export interface MemberMajors {
  nowMajor: MajorName | null
  otherList: MajorName[]
}

export const getMajor = endpoint<MemberMajors>('GET', '/api-pro/school/member/getMajor', { reads: { otherList: 'list' } })
export const setOtherMajor = change('POST', '/api-pro/school/member/choseSingleIntentionMajor', { repeats: true })
