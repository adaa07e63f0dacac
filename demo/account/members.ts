import type { Purchase } from '../course/purchases'
import { PASSWORD, people, type Person, type Who } from '../data/members'
import { addDays, dateTimeText } from '../dates'
import { recall, remember, type Call, type Memory } from '../topic'

/** One learner at one school, as far as several topics need to know them. */
export interface Member {
  userId: number
  orgDeptId: number
  /** Empty for who signed up by phone. */
  account: string
  password: string
  phone: string
  nickname: string
  avatar: string
  /** The current exam: a major, or a self-study specialty. */
  majorId: number | null
  /** Majors and specialties that they prepare for, in their order. */
  intentions: number[]
  courses: Purchase[]
  /** Live lessons and lectures that they have booked. */
  bookings: number[]
  vip: boolean
  /** Has read the school's warning of fraud. */
  warned: boolean
  /** Member who invited them. */
  spreadPid?: number
  /** Since when. */
  spreadTime?: string
  /** The phone that they try the app on without an account of their own. */
  guestPhone?: string
  /** Has deleted their account. They stay in the list, by whose length the next one is numbered. */
  isGone?: true
  /** What single topics remember of them. */
  memory: Memory
  /** Whom of the listed people they are, or are a copy of. */
  who?: Who
}

export const avatarOf = (userId: number): string => `/static/images/avatars/${(userId % 6) + 1}.svg`

/** Days since somebody bought a course, when nothing else is said of it. */
const USUAL_AGE = 60

const purchaseOf = ({ courseId, age = USUAL_AGE }: { courseId: number; age?: number }): Purchase => ({
  courseId,
  boughtAt: addDays(new Date(), -age).getTime(),
})

type Members = Map<number, Member>

export function addMember(members: Members, given: Partial<Member> & Pick<Member, 'orgDeptId'>): Member {
  const userId = 10001 + members.size
  const member: Member = {
    userId,
    account: '',
    password: '',
    phone: '',
    nickname: '',
    avatar: avatarOf(userId),
    majorId: null,
    intentions: [],
    courses: [],
    bookings: [],
    vip: false,
    warned: false,
    memory: new Map(),
    ...given,
  }
  members.set(userId, member)
  return member
}

function addPerson(members: Members, who: Who, person: Person = people[who]): Person {
  const { account, phone, nickname, majorId = null, intentions = [], courses = [], bookings = [], vip = false, warned = false } = person
  for (const orgDeptId of person.schools) {
    const intended = majorId ? [majorId, ...intentions] : intentions
    const given = { who, orgDeptId, account, phone, nickname, majorId, vip, warned, bookings, intentions: intended, password: PASSWORD }
    addMember(members, { ...structuredClone(given), courses: courses.map(purchaseOf) })
  }
  return person
}

/** By `userId`. */
export const members = remember('members', () => {
  const all: Members = new Map()
  for (const who of Object.keys(people) as Who[]) addPerson(all, who)
  return all
})

/** Who has invited a member stays the same, and isn't invited by them. */
export function bindPromoter(call: Pick<Call, 'memory'>, member: Member, userId: number): void {
  const promoter = members(call).get(userId)
  if (!promoter || promoter === member || promoter.spreadPid === member.userId || member.spreadPid) return
  Object.assign(member, { spreadPid: userId, spreadTime: dateTimeText(new Date()) })
}

/** Somebody like one of the listed people, with an account and a phone of their own. */
export function addPersonLike(members: Members, who: Who, warned = true): Person {
  const model: Person = people[who]
  const number = members.size
  const phone = model.phone && `198${String(number).padStart(8, '0')}`
  return addPerson(members, who, { ...model, warned, phone, account: `${model.account}${number}` })
}

/**
 * Declares what a topic remembers of each member: `const carts = rememberOfMember('cart', () => [])` gives `carts(member)`.
 * One of the listed people, and each copy of them, begins with what `fresh` makes of their entry; a new member of an empty one.
 */
export const rememberOfMember =
  <T>(name: string, fresh: (person: Partial<Person>, userId: number) => T) =>
  ({ memory, who, userId }: Member): T =>
    recall(memory, name, () => structuredClone(fresh(who ? people[who] : {}, userId)))
