/*
 * Plays through booking, signing in and file access for lectures, over the same routes that the
 * app calls. The attendee comes with bookings and courses, while the learner serves as the
 * stranger who has none of them. Refusals mostly arrive as a code in the body, so the tests read
 * body.code; the links at the end are judged by their HTTP status.
 */
import { describe, expect, it } from 'vitest'
import { people } from '../../data/members'
import { ask, logInLike, openAs } from '../../testing'

const INFO = 'GET /api-pro/school/course/info'
const SIGN = 'PUT /api-pro/school/member/lecture/signIn'
const LIST = 'GET /api-pro/school/course/list'
const CLAIM = 'POST /api-pro/school/member/addFreeOrder'
const FILES = 'GET /api-pro/school/course/material/getMaterialFiles'

/**
 * The order of the bookings in the data matters here: running, still to come, over.
 */
const [RUNNING, LATER, OVER] = people.attendee.bookings
const [GUIDE] = people.attendee.courses.map(({ courseId }) => courseId)

const tokenOf = async (who: Parameters<typeof logInLike>[0]): Promise<string> => (await logInLike(who)).access_token

describe('a lecture', () => {
  it('is signed in to once, and out of, while it runs, by who has booked it', async () => {
    const [token, stranger] = [await tokenOf('attendee'), await tokenOf('learner')]
    const sign = async (courseId: number | undefined, type: number, by = token) => (await ask(SIGN, { courseId, type }, { token: by })).body.code
    const state = async () => (await ask(INFO, { courseId: RUNNING }, { token })).body.data.courseFacesale.signinType
    // Too early, too late, not booked, and signing out before signing in. None of these changes
    // anything, so they may run side by side.
    expect(await Promise.all([sign(LATER, 1), sign(OVER, 1), sign(RUNNING, 1, stranger), sign(RUNNING, 2)])).toEqual([500, 500, 500, 500])
    // The awaits in the array run from left to right: the first sign-in counts, the second is
    // refused, and the state is read after both.
    expect([await sign(RUNNING, 1), await sign(RUNNING, 1), await state()]).toEqual([200, 500, 1])
    // Signing out is final: another sign-in is refused and the state stays 2.
    expect([await sign(RUNNING, 2), await sign(RUNNING, 1), await state()]).toEqual([200, 500, 2])
  })

  it('counts as booked once it is claimed, and isn’t among the courses to study', async () => {
    const token = await tokenOf('learner')
    const booked = async () => {
      const { body } = await ask(LIST, { majorId: 1101, courseType: 6 }, { token })
      return body.rows.find((row: { courseId: number }) => row.courseId === LATER).useNum
    }
    const own = async (courseType: number | '') => (await ask('GET /api-pro/school/member/getMyCourse', { courseType }, { token })).body.rows.length
    const before = await booked()
    expect((await ask(CLAIM, { courseId: LATER }, { token })).body.data.status).toBe(1)
    // The list counts one more booking. The lecture is found under its own type 6, but not when no
    // type is given.
    expect([await booked(), await own(6), await own('')]).toEqual([before + 1, 1, 0])
  })

  it('can’t be booked any more once it has begun', async () => {
    const token = await tokenOf('learner')
    for (const courseId of [RUNNING, OVER]) expect((await ask(CLAIM, { courseId }, { token })).body.code).toBe(500)
    // The lecture is running, so this refusal shows that the failed claim left no booking behind.
    expect((await ask(SIGN, { courseId: RUNNING, type: 1 }, { token })).body.code).toBe(500)
  })
})

it('only owners are told where a file lies, and can open it', async () => {
  const [owner, stranger] = [await tokenOf('attendee'), await tokenOf('learner')]
  const links = async (token?: string) => {
    const { body: lecture } = await ask(INFO, { courseId: RUNNING }, { token })
    const { body: files } = await ask(FILES, { courseId: GUIDE }, { token })
    // An empty helpFile is passed on as it is, since JSON.parse would throw on it.
    return [
      ...lecture.data.courseFacesale.productList.map(({ videoUrl }: { videoUrl: string }) => videoUrl),
      ...files.data.map(({ helpFile }: { helpFile: string }) => helpFile && JSON.parse(helpFile)[0].link),
    ]
  }
  const own = await links(owner)
  expect(own).toHaveLength(6)
  // The link is given to expect as its message, so a failure tells which one it was.
  for (const link of own) expect([(await openAs(owner, link)).status, (await openAs(stranger, link)).status], link).toEqual([200, 403])
  // The entries are still listed for a stranger and a guest, six as before, but with empty links.
  for (const token of [stranger, undefined]) expect(await links(token)).toEqual(['', '', '', '', '', ''])
})
