/*
 * Lets a member arrange and hide the subjects of an exam. The choice is remembered per member in a
 * map by major, and is laid over the catalogue's subjects when they are read. Saving replaces the
 * whole choice for that major, after foreign subjects are dropped and a choice with nothing
 * visible is refused.
 */
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import type { Major } from '../../data/majors'
import { number } from '../../fields'
import { findMajor } from '../../school/catalogue'
import { ok, Refusal, type Fields, type Routes } from '../../topic'

interface Settings {
  /** Subjects in the order that the learner has brought them into; others follow. */
  order: number[]
  /**
   * Ids of hidden subjects.
   */
  hidden: number[]
}

/** By major. */
const settingsOf = rememberOfMember(
  'subject settings',
  ({ majorId = 0, hiddenSubjects = [] }) => new Map<number, Settings>([[majorId, { order: [], hidden: hiddenSubjects }]]),
)

function subjectsFor(member: Member, { majorId, subjects }: Major) {
  // A major without an entry gets an empty choice, which isn't stored: catalogue order, all
  // visible.
  const { order, hidden } = settingsOf(member).get(majorId) ?? { order: [], hidden: [] }
  // Unlisted subjects share the place behind the last listed one, and the stable sort keeps their
  // catalogue order. With order [3, 1], the subjects 1, 2, 3 get places 1, 2, 0 and come out as 3,
  // 1, 2.
  const placeOf = (id: number): number => (order.includes(id) ? order.indexOf(id) : order.length)
  // `toSorted` and the spread make copies, so the catalogue shared by all members stays unchanged.
  return subjects
    .toSorted((one, other) => placeOf(one.subjectId) - placeOf(other.subjectId))
    .map((subject) => ({ ...subject, isShow: hidden.includes(subject.subjectId) ? 1 : 0 }))
}

/** The subjects of an exam as a learner wants to see them. */
export const routes: Routes = {
  'GET /api-pro/school/member/mySubject/setting': (call) => {
    const member = needMember(call)
    const major = findMajor(call.data.specialtyId)
    return ok(major ? subjectsFor(member, major) : [])
  },

  'POST /api-pro/school/member/mySubject/status/update': (call) => {
    const member = needMember(call)
    const { specialtyId, settings } = call.data
    const major = findMajor(specialtyId)
    if (!major || !Array.isArray(settings)) throw new Refusal(500, '参数校验失败')
    const wanted = (settings as Fields[])
      .map(({ subjectId, isShow }) => ({ id: number(subjectId), isHidden: number(isShow) !== 0 }))
      .filter(({ id }) => major.subjects.some(({ subjectId }) => subjectId === id))
    const order = wanted.map(({ id }) => id)
    const hidden = wanted.filter(({ isHidden }) => isHidden).map(({ id }) => id)
    // Also catches an empty list, where both lengths are 0.
    if (hidden.length === order.length) throw new Refusal(500, '至少保留一个科目')
    // The key is the catalogue's own id, the same that `subjectsFor` looks up, not the raw value
    // from the request.
    settingsOf(member).set(major.majorId, { order, hidden })
    return ok()
  },
}
