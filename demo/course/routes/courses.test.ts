/*
 * Asks the course routes over the demo's test helpers and checks what lists hold, how they are
 * ordered and who may claim a free course. Most expectations compare one answer with another, such
 * as a filtered list with the full one, so they depend little on particular courses. The claiming
 * tests each sign up a new phone number, because a claim changes what that member owns and how
 * later lists look to them.
 */
import { describe, expect, it } from 'vitest'
import { publicYears } from '../../data/public-courses'
import { schools } from '../../data/schools'
import { ask, logIn, signUp } from '../../testing'

interface Row {
  courseId: number
  courseType: number
  majorId: number
  salePrice: number
  primaryPrice: number
  freeGetStatus: number
  liveStatus?: number
  liveStartTime?: string
  icon: string
}

const LIST = 'GET /api-pro/school/course/list'
const CLAIM = 'POST /api-pro/school/member/addFreeOrder'

/**
 * Asks for 5000 rows unless the data names another pageSize, so that a list normally comes as one
 * page and can be compared whole.
 */
const rowsOf = async (route: string, data: object, sender?: Parameters<typeof ask>[2]): Promise<Row[]> =>
  (await ask(route, { pageSize: 5000, ...data }, sender)).body.rows
const idsOf = (rows: Row[]): number[] => rows.map(({ courseId }) => courseId)

describe('lists of courses', () => {
  it('come page by page, each course once', async () => {
    const all = idsOf(await rowsOf(LIST, { majorId: 1101 }))
    const pages = await Promise.all([1, 2, 3].map((pageNum) => rowsOf(LIST, { majorId: 1101, pageNum, pageSize: 20 })))
    // Three pages of 20, laid end to end, must be the first 60 of the full list: no gap, no
    // overlap, same order.
    expect(pages.flatMap(idsOf)).toEqual(all.slice(0, 60))
    expect(new Set(all).size).toBe(all.length)
  })

  it.each<[string, object, (row: Row) => boolean]>([
    ['major', { majorId: 1101 }, ({ majorId }) => majorId === 1101],
    ['industry', { industryId: 11 }, ({ majorId }) => majorId > 1100 && majorId < 1200],
    ['type', { courseType: 2 }, ({ courseType }) => courseType === 2],
    ['price: free', { isFreeGet: 1 }, ({ salePrice, primaryPrice }) => salePrice === 0 && primaryPrice > 0],
    ['price: sold', { isFreeGet: 0 }, ({ salePrice }) => salePrice > 0],
  ])('are filtered by %s', async (_name, filter, fits) => {
    // The unfiltered list, sifted here by the predicate, says what the route's own filter should
    // leave. It must not be empty, or a filter that drops everything would pass.
    const fitting = idsOf((await rowsOf(LIST, {})).filter(fits))
    expect(fitting.length).toBeGreaterThan(0)
    expect(new Set(idsOf(await rowsOf(LIST, filter)))).toEqual(new Set(fitting))
  })

  it('leave out what is not about the subject, also among the recent lives', async () => {
    for (const route of [LIST, 'GET /api-pro/school/course/selectLatelyLiveList']) {
      const [first, second, all] = await Promise.all(
        [{ subjectId: 11011 }, { subjectId: 11012 }, {}].map((filter) => rowsOf(route, { majorId: 1101, courseType: 2, ...filter })),
      )
      // The product of && is 0 when either list is empty, so both subjects need rows for the next
      // check to mean something.
      expect(first!.length && second!.length).toBeGreaterThan(0)
      expect(idsOf(first!).filter((id) => idsOf(second!).includes(id))).toEqual([])
      // Some courses belong to neither subject, which shows that they are left out of both lists.
      expect(first!.length + second!.length).toBeLessThan(all!.length)
    }
  })

  it('hold one year of the public course, at a school that teaches it', async () => {
    const [year, before] = publicYears.map(({ majorId }) => majorId)
    const of = (filter: object, orgId: number) => rowsOf(LIST, { industryId: 20, ...filter }, { orgId })
    expect(new Set((await of({ year }, 900)).map(({ majorId }) => majorId))).toEqual(new Set([year]))
    expect(idsOf(await of({ year: before }, 900))).not.toEqual(idsOf(await of({ year }, 900)))
    // The same question to a school without the public course gives an empty list, not a refusal.
    expect(await of({ year }, 1184)).toEqual([])
  })

  it('follow the specialty of a self-study learner', async () => {
    const found = await rowsOf('GET /api-pro/school/course/zk/list', { regionCategoryId: 431101, courseType: 1 })
    // An empty list would satisfy every on its own; found.length then yields 0, which is not true,
    // and the test fails.
    expect(found.length && found.every(({ majorId }) => majorId === 431101)).toBe(true)
  })

  it('know nothing of majors that the school doesn’t teach', async () => {
    expect(await rowsOf(LIST, { majorId: 1501 })).toEqual([])
    // The second school shows that the major does have courses, so the empty list above comes from
    // the school asked and not from the major.
    expect(await rowsOf(LIST, { majorId: 1501 }, { orgId: 900 })).not.toEqual([])
  })

  it('answer for everything that any school teaches, with pictures', async () => {
    const pictures = new Set<string>()
    for (const { id, categories } of schools) {
      for (const industryId of categories) {
        for (const { icon } of await rowsOf(LIST, { industryId, pageSize: 60 }, { orgId: id })) pictures.add(icon)
      }
    }
    expect(pictures.size).toBeGreaterThan(0)
    // The address is passed as the message, so a failure names the picture that could not be
    // fetched.
    for (const picture of pictures) expect((await fetch(picture)).status, picture).toBe(200)
  })
})

it('recent lives begin with the lesson on the air and end with the replays', async () => {
  const { access_token: token } = await logIn('owner')
  const rows = await rowsOf(LIST, { majorId: 1101, courseType: 2 }, { token })
  const order = rows.map(({ liveStatus }) => liveStatus!)
  expect(order[0]).toBe(1)
  // Sets compare without order, so this only says that all four statuses occur and no other. The
  // order is tested by the first row, the replays and the start times.
  expect(new Set(order)).toEqual(new Set([1, 4, 3, 2]))
  // From the first replay on, nothing but replays may follow.
  const replays = rows.slice(order.indexOf(2))
  expect(replays.every(({ liveStatus }) => liveStatus === 2)).toBe(true)
  const times = rows.slice(0, order.indexOf(2)).map(({ liveStartTime }) => liveStartTime!)
  // toSorted returns a copy, so the times are compared with a sorted version and not with
  // themselves. It sorts as text, which suits times written from year down to second.
  expect(times).toEqual(times.toSorted())
})

describe('a free course', () => {
  const free = { majorId: 1101, courseType: 1, isFreeGet: 1 }
  const claimable = async () => idsOf(await rowsOf(LIST, free))
  const own = async (token: string) => idsOf(await rowsOf('GET /api-pro/school/member/getMyCourse', {}, { token }))

  it('is claimed once, and is the member’s from then on', async () => {
    const { access_token: token, user_id: userId } = await signUp('13600000011')
    const [courseId, other] = await claimable()
    // The second claim meets a course that is already owned: it answers status 1 again, and the
    // list of own courses must not grow.
    for (let times = 0; times < 2; times++) {
      expect((await ask(CLAIM, { userId, courseId }, { token })).body).toMatchObject({ code: 200, data: { status: 1 } })
      expect(await own(token)).toEqual([courseId])
    }
    const marks = new Map((await rowsOf(LIST, free, { token })).map((row) => [row.courseId, row.freeGetStatus]))
    // Only the claimed course is marked; a second free course keeps 0, so the mark belongs to the
    // course and not to the member.
    expect([marks.get(courseId!), marks.get(other!)]).toEqual([1, 0])
  })

  it('is booked with its claim, where it is a live lesson', async () => {
    const { access_token: token } = await signUp('13600000014')
    const lives = { majorId: 1101, courseType: 2, isFreeGet: 1 }
    // Starts from a live in status 4; after the claim the same course must show status 3 to this
    // member.
    const { courseId } = (await rowsOf(LIST, lives)).find(({ liveStatus }) => liveStatus === 4)!
    await ask(CLAIM, { courseId }, { token })
    const rows = await rowsOf('GET /api-pro/school/course/selectLatelyLiveList', lives, { token })
    expect(rows.find((row) => row.courseId === courseId)!.liveStatus).toBe(3)
  })

  it('without places left stays unclaimed', async () => {
    const { access_token: token } = await signUp('13600000012')
    const answers = await Promise.all((await claimable()).map((courseId) => ask(CLAIM, { courseId }, { token })))
    const refused = answers.filter(({ body }) => body.data.status === 0)
    // Among the free courses exactly one is full. It answers status 0 without an error, so the
    // member ends up with all the others, one fewer than were asked for.
    expect(refused).toHaveLength(1)
    expect(await own(token)).toHaveLength(answers.length - 1)
  })

  it('is for nobody else, for no guest, and nothing that costs or that another school gives', async () => {
    const { access_token: token, user_id: userId } = await signUp('13600000013')
    const [courseId] = await claimable()
    const [foreign] = idsOf(await rowsOf(LIST, { industryId: 15, isFreeGet: 1 }, { orgId: 900 }))
    const [paid] = idsOf(await rowsOf(LIST, { ...free, isFreeGet: 0 }))
    expect((await ask(CLAIM, { courseId })).status).toBe(401)
    // A guest is turned away by the HTTP status, a member who names another userId by the code in
    // the body.
    expect((await ask(CLAIM, { courseId, userId: userId - 1 }, { token })).body.code).toBe(403)
    // What the call says of school and price counts for nothing.
    for (const wrong of [{ courseId: foreign, orgDeptId: 900 }, { courseId: paid, salePrice: 0, isFreeGet: 1 }, { courseId: 1 }, {}]) {
      // Refused in turn for the member's school, the price, an unknown id and a missing id.
      // Sending orgId 900 doesn't help either, since the claim goes by the school kept with the
      // member.
      expect((await ask(CLAIM, wrong, { token, orgId: 900 })).body.code).toBe(500)
    }
    expect(await own(token)).toEqual([])
  })
})
