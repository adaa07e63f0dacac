import { findMajor } from './catalogue'
import { findCourse } from './courses'
import { dayText, daysFromNow } from './dates'
import { rememberOfMember, type Member } from './members'

/** What question-bank memberships open: each counts for some subjects, and may lack a benefit. */

export interface Membership {
  vipId: number
  subjects: number[]
  benefits: string[]
  /** How often each of them can still be used, where that is counted. */
  uses: Record<string, number>
  /** Last day. */
  finishTime: string
}

/** Of a new membership. */
const USES = 20

const PACKAGE = 5

const allBenefits = ['A100', 'A101', 'A102', 'A103', 'B100', 'B101', 'B105', 'B106', 'B108', 'B109', 'B110', 'B111']

export const memberships = rememberOfMember('question-bank memberships', ({ membership, questionsLeft = USES }, userId): Membership[] =>
  membership
    ? [
        {
          vipId: userId,
          subjects: membership.subjects,
          benefits: allBenefits.filter((code) => !membership.without?.includes(code)),
          uses: { A100: questionsLeft },
          finishTime: dayText(daysFromNow(200)),
        },
      ]
    : [],
)

export const membershipFor = (member: Member | undefined, subjectId: number): Membership | undefined =>
  member && memberships(member).find(({ subjects }) => subjects.includes(subjectId))

export const hasBenefit = (member: Member | undefined, subjectId: number, code: string): boolean =>
  membershipFor(member, subjectId)?.benefits.includes(code) ?? false

export const usesLeft = ({ benefits, uses }: Membership, code: string): number => (benefits.includes(code) ? (uses[code] ?? USES) : 0)

/** Uses a counted benefit once; returns whether it could be. */
export function takeUse(member: Member, subjectId: number, code: string): boolean {
  const membership = membershipFor(member, subjectId)
  const left = membership ? usesLeft(membership, code) : 0
  if (left) membership!.uses[code] = left - 1
  return left > 0
}

/** Whether they have bought a package of this major: its question bank comes with it. */
export const ownsPackageOf = (member: Member, majorId: unknown): boolean =>
  member.courses.some(({ courseId }) => {
    const { courseType, major } = findCourse(courseId)!
    return courseType === PACKAGE && major === findMajor(majorId)
  })
