import { rememberOfMember, type Member } from '../account/members'
import { findCourse } from '../course/courses'
import { isValid, validUntil, type Purchase } from '../course/purchases'
import { benefits } from '../data/memberships'
import { addMonths, daysFromNow, endOfDay } from '../dates'
import { findMajor, majorOfSubject } from '../school/catalogue'
import { findTier, findTierItem, tiersOf, type MajorTier, type TierItem } from './membership-tiers'

/** What question-bank memberships open: each counts for some subjects, and may lack a benefit. */

export interface Membership {
  vipId: number
  /** As which product the shop sells it. */
  tierId: number
  subjects: number[]
  benefits: string[]
  /** How often each of them can still be used, where that is counted. */
  uses: Record<string, number>
  /** In ms. */
  ends: number
}

/** Of a new membership. */
const USES = 20

const PACKAGE = 5
const FILES = 7

const allBenefits = benefits.map(({ code }) => code)

const numberOf = (userId: number, place: number): number => userId * 1000 + place + 1

const bought = rememberOfMember('question-bank memberships', ({ membership, questionsLeft = USES }, userId): Membership[] => {
  const { subjects = [], without = [], expired = [] } = membership ?? {}
  const of = (covered: number[], days: number, lack: string[] = []): Omit<Membership, 'vipId'>[] => {
    const major = majorOfSubject(covered[0] ?? 0)
    if (!major) return []
    return [
      {
        tierId: tiersOf(major).find(({ covers }) => covers === 'subject')!.id,
        subjects: covered,
        benefits: allBenefits.filter((code) => !lack.includes(code)),
        uses: { A100: questionsLeft },
        ends: endOfDay(daysFromNow(days)).getTime(),
      },
    ]
  }
  return [...of(subjects, 200, without), ...of(expired, -12)].map((own, place) => ({ ...own, vipId: numberOf(userId, place) }))
})

/** What is left of the counted benefits that have come with a purchase, by its course and time. */
const usesWith = rememberOfMember('uses with courses', () => new Map<string, Membership['uses']>())

function usesOf(member: Member, { courseId, boughtAt }: Purchase): Membership['uses'] {
  const key = `${courseId} ${boughtAt}`
  const uses = usesWith(member).get(key) ?? {}
  usesWith(member).set(key, uses)
  return uses
}

const WITH_COURSES = 10_000_000_000

/** A membership comes with each course that is paid for, for its subject or the whole exam, and lasts as long as the course. */
function givenWith(member: Member, purchase: Purchase): Membership[] {
  const { courseId, major, subject, salePrice, courseType } = findCourse(purchase.courseId)!
  const tier = tiersOf(major).find(({ covers }) => covers === (subject ? 'subject' : 'major'))
  if (!salePrice || courseType === FILES || !tier) return []
  return [
    {
      vipId: member.userId * WITH_COURSES + courseId,
      tierId: tier.id,
      subjects: (subject ? [subject] : major.subjects).map(({ subjectId }) => subjectId),
      benefits: Object.keys(tier.benefits),
      uses: usesOf(member, purchase),
      ends: validUntil(purchase).getTime(),
    },
  ]
}

/** All that a member has or had: bought by themselves, or with their courses. */
export const memberships = (member: Member): Membership[] => [...bought(member), ...member.courses.flatMap((own) => givenWith(member, own))]

const isInForce = ({ ends }: Membership): boolean => Date.now() < ends

/** Those that are in force, of which a subject can have several; the one that opens most comes first. */
export const membershipsFor = (member: Member | undefined, subjectId: number): Membership[] =>
  (member ? memberships(member) : [])
    .filter((own) => isInForce(own) && own.subjects.includes(subjectId))
    .sort((one, other) => other.benefits.length - one.benefits.length)

export const usesLeft = ({ benefits, uses }: Membership, code: string): number => (benefits.includes(code) ? (uses[code] ?? USES) : 0)

export const membershipFor = (member: Member | undefined, subjectId: number): Membership | undefined => membershipsFor(member, subjectId)[0]

export const hasBenefit = (member: Member | undefined, subjectId: number, code: string): boolean =>
  membershipsFor(member, subjectId).some(({ benefits }) => benefits.includes(code))

/** Uses a counted benefit once; returns whether it could be. */
export function takeUse(member: Member, subjectId: number, code: string): boolean {
  const membership = membershipsFor(member, subjectId).find((own) => usesLeft(own, code))
  if (membership) membership.uses[code] = usesLeft(membership, code) - 1
  return Boolean(membership)
}

/** Until when the member has had, or will have, this tier in a subject; 0 for never. */
export function endOf(member: Member, tierId: number, subjectId: number): number {
  const alike = memberships(member).filter((own) => own.tierId === tierId && own.subjects.includes(subjectId))
  return Math.max(0, ...alike.map(({ ends }) => ends))
}

/** Whether a higher tier that they have opens all of these subjects, and nothing that this one brings is used up. */
export const isCovered = (member: Member, { tier, subjects }: Pick<TierItem, 'subjects'> & { tier: MajorTier }): boolean =>
  memberships(member).some(
    (own) =>
      isInForce(own) &&
      findTier(own.tierId)!.level > tier.level &&
      subjects.every((id) => own.subjects.includes(id)) &&
      Object.keys(tier.benefits).every((code) => usesLeft(own, code)),
  )

/**
 * What was bought counts at once, as the former one may lack something or be used up, and lasts so much longer than that. Whatever
 * else an order holds isn't meant.
 */
export function giveMembership(member: Member, skuId: number): void {
  const item = findTierItem(skuId)
  if (!item) return
  const { tier, subjects, months } = item
  const former = Math.max(Date.now(), ...subjects.map((subjectId) => endOf(member, tier.id, subjectId)))
  const ends = endOfDay(addMonths(new Date(former), months)).getTime()
  const own = bought(member)
  const vipId = numberOf(member.userId, own.length)
  own.push({ vipId, tierId: tier.id, subjects, benefits: Object.keys(tier.benefits), uses: {}, ends })
}

/** Whether they have a package of this major: its question bank comes with it, and ends with it. */
export const ownsPackageOf = (member: Member, majorId: unknown): boolean =>
  member.courses.filter(isValid).some(({ courseId }) => {
    const { courseType, major } = findCourse(courseId)!
    return courseType === PACKAGE && major === findMajor(majorId)
  })
