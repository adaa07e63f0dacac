import { rememberOfMember, type Member } from '../account/members'
import { settle } from './attempts'
import type { Practice } from './practice'
import { samplePractice } from './sample-practice'

const remembered = rememberOfMember('practice', samplePractice)

/** What a member has practised. Ended exams are ended here, too. */
export const practiceOf = (member: Member): Practice => settle(remembered(member))
