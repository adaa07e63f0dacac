import { PASSWORD, people, type Person, type Who } from './data/members'

/** One learner at one school. */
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
  courses: { courseId: number; learnProcess: number }[]
  /** Live lessons and lectures that they have booked. */
  bookings: number[]
  contracts: { recordId: number; contractId: number; templateId: number; courseId: number }[]
  /** Phones that have signed in, where the account allows only so many. */
  devices?: string[]
  vip: boolean
  /** Member who invited them. */
  spreadPid?: number
}

export interface Session {
  token: string
  refreshToken: string
  userId: number
  ends: number
  refreshEnds: number
  /** Until when this session may bind another phone, after its old one was verified. */
  mayChangePhone: number
}

export interface SmsCode {
  code: string
  ends: number
  wrongTries: number
}

/** Everything the demo school remembers; a restart starts afresh. */
export interface State {
  members: Map<number, Member>
  /** By access token. */
  sessions: Map<string, Session>
  /** By phone. */
  smsCodes: Map<string, SmsCode>
  /** SMS that a phone would have received, the newest first. */
  outbox: { phone: string; text: string; time: string }[]
  /** Members who have read the notice on fraud. */
  noticeRead: Set<string>
  /** Pictures that members have uploaded, by name. */
  uploads: Map<string, { type: string; body: Buffer }>
}

const avatar = (userId: number): string => `/static/images/avatars/${(userId % 6) + 1}.svg`

export function addMember(state: State, given: Partial<Member> & Pick<Member, 'orgDeptId'>): Member {
  const userId = 10001 + state.members.size
  const member: Member = {
    userId, account: '', password: '', phone: '', nickname: '', avatar: avatar(userId), majorId: null,
    intentions: [], courses: [], bookings: [], contracts: [], vip: false, ...given,
  }
  state.members.set(userId, member)
  return member
}

function addPerson(state: State, person: Person): void {
  const { account, phone, nickname, majorId = null, intentions = [], courses = [], bookings = [], vip = false } = person
  for (const orgDeptId of person.schools) {
    addMember(state, {
      orgDeptId, account, phone, nickname, majorId, vip,
      password: PASSWORD,
      intentions: majorId ? [majorId, ...intentions] : intentions,
      courses: courses.map((course) => ({ ...course })),
      bookings: [...bookings],
      contracts: person.unsignedCourse ? [{ recordId: 5001, contractId: 61, templateId: 7, courseId: person.unsignedCourse }] : [],
      devices: person.phonesUsedUp && ['old-phone', 'tablet', 'office-phone'],
    })
  }
}

/** Somebody like one of the listed people, with an account and a phone of their own. */
export function addPersonLike(state: State, who: Who): Person {
  const model: Person = people[who]
  const number = state.members.size
  const person = { ...model, account: `${model.account}${number}`, phone: model.phone && `198${String(number).padStart(8, '0')}` }
  addPerson(state, person)
  return person
}

export function createState(): State {
  const state: State = {
    members: new Map(), sessions: new Map(), smsCodes: new Map(), outbox: [], noticeRead: new Set(), uploads: new Map(),
  }
  for (const person of Object.values<Person>(people)) addPerson(state, person)
  return state
}
