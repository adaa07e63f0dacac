/*
 * Runs the learning records against a school held in memory, on several phones that share one fake
 * clock, and checks where a lesson goes on and how many seconds the school has counted. The mocked
 * `endpoint` leads each call to `school.ask`, which stores the report or spoils the call as the
 * next queued fate says. A phone is a copy of `localStorage` plus a freshly imported module; `on`
 * swaps the storage in, lets time pass, does one step and saves what is left. `school`, `session`
 * and `pause` are shared by the tests and set back before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { heard } from './testing'

/** A school that stores what it is told, and nothing else. */
const { school, session } = vi.hoisted(() => {
  interface Row { id: number; moduleId: number; playTime: number }
  // The order in `ask` tells these apart: "never arrives", "refused" and "lapsed" return before
  // anything is stored, "answer lost" only after it. So the first leaves seconds still to be told,
  // and the last leaves seconds that mustn't be told twice.
  type Fate = 'never arrives' | 'answer lost' | 'refused' | 'lapsed' | Promise<void> | (() => Promise<void>)
  // The same answer whether the report was stored or not, so that the phone can't tell the two
  // cases apart.
  const none = { code: 'fail' as number | string }
  const school = {
    rows: new Map<string, Row[]>(),
    seconds: 0,
    asked: [] as string[],
    reports: [] as Record<string, unknown>[],
    /** What becomes of the next reports, and questions; without a word they are answered. A promise holds the answer back, a function the call. */
    fates: [] as Fate[],
    questions: [] as Fate[],
    // A question names the member as `userId`, a report as `memberId`; the default makes one key
    // of both. What is taken out here is missing from `told`, and so from `reports`.
    async ask(path: string, { courseId, memberId, userId = memberId, ...told }: Record<string, unknown>) {
      school.asked.push(path.split('/').at(-1)!)
      // Each call uses up one fate of its own kind, even without a network. Reports and questions
      // have separate queues, since a report is usually preceded by a question.
      const fate = (path.endsWith('addVideoLog') ? school.fates : school.questions).shift()
      if (fate === 'never arrives' || !navigator.onLine) return none
      if (fate === 'refused') return { code: 500 }
      if (fate === 'lapsed') return { code: 401 }
      // Before the rows are read: until this resolves, the school knows nothing of the report.
      if (typeof fate === 'function') await fate()
      const key = `${userId} ${courseId}`
      const rows = school.rows.get(key) ?? []
      // Copied before the answer may be held back, so a late answer tells the rows as they were
      // when the question came, not as they are by then.
      let data: Row | Row[] | null = rows.length ? rows.map((row) => ({ ...row })) : null
      if (path.endsWith('addVideoLog')) {
        const { moduleId, playTime, countTimePlay } = told as Record<string, number>
        // The null and the surplus name are there on purpose: neither may end up in the phone's
        // record, where a null would wipe out a percentage already reached.
        const row = { id: moduleId! * 10, moduleId: moduleId!, playTime: playTime!, totalTime: 600, playProcess: null, memberName: '唐莉' }
        // The lesson told last comes first, and its new place replaces the old one even if it is
        // lower. A phone that reports a stale place therefore really loses the better one.
        school.rows.set(key, [row, ...rows.filter((other) => other.moduleId !== moduleId)])
        // One sum for all members, courses and phones: a report that is told twice shows as too
        // many seconds, a lost one as too few.
        school.seconds += countTimePlay!
        school.reports.push(told)
        data = { ...row }
      }
      if (fate === 'answer lost') return none
      await fate
      return { code: 200, data }
    },
  }
  // Two ids, because places are kept under `studentId` while reports go out only with a `uid`. A
  // lapsed login is a `uid` of 0 beside an unchanged `studentId`.
  return { school, session: { uid: 7, studentId: 7, isLogin: true } }
})

// `vi.mock` is moved above the imports, hence `vi.hoisted` for what it uses. Modules imported anew
// after `resetModules` still get this same school.
vi.mock('@/calls/request', () => ({ endpoint: (_: string, path: string) => (params: Record<string, unknown>) => school.ask(path, params).then(heard) }))
vi.mock('@/store/session', () => ({ useSession: () => session }))

/**
 * Runs the timers that are due now and lets the promises go on, without moving the clock.
 */
const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0)

/** In ms, before each step. Usually whatever was on its way has come by then, or never will. */
const LONG = 15_000
let pause = LONG

/** An app with a storage of its own; each start forgets what isn't stored. */
async function createPhone() {
  let stored: [string, string][] = []
  let app: typeof import('./learning-records')

  // The phone's storage is back before the clock moves, so an answer that comes during the pause
  // is written to it. It is saved only after `settle`, or what the job's own calls write would be
  // lost.
  async function on<Result>(job: () => Result | Promise<Result>, later = pause): Promise<Result> {
    localStorage.clear()
    for (const [key, value] of stored) localStorage.setItem(key, value)
    await vi.advanceTimersByTimeAsync(later)
    const result = await job()
    await settle()
    stored = Object.entries(localStorage)
    return result
  }

  const phone = {
    start: (later?: number) =>
      on(async () => {
        // Without the reset the import would return the module already loaded, with its `asked`,
        // `refused` and `calls`, and a start would forget nothing.
        vi.resetModules()
        app = await import('./learning-records')
        app.sendReports()
      }, later),
    /** Opens the course, or comes back to it; returns the lesson that goes on, and its second. */
    open: (courseId = 5) => on(() => void app.useLearningRecords(() => courseId).load()).then(() => phone.place(courseId)),
    place: (courseId = 5) =>
      on(() => {
        const [last] = app.learningRecords(courseId)
        // An empty list means that the phone knows no lesson of this course.
        return last ? [last.moduleId, last.playTime] : []
      }),
    find: () => on(() => app.learningRecords(5)[0]),
    /** The film has got there, after so many seconds. */
    watch: (playTime: number | undefined, seconds: number, { lesson = 1, courseId = 5, isSilent = false, isLeaving = false } = {}) =>
      on(() => {
        const studied = { courseId, definition: 'SD', initialTime: 0, isAudition: 0 }
        // Each film lasts 600 seconds, as in the school's rows, so 600 is the end of it.
        app.keepPlace(courseId, { moduleId: lesson, playTime, totalTime: 600 }, studied, seconds)
        if (!isSilent) app.sendReports(isLeaving)
      }),
  }
  // `app` is unset until the first start, so nothing else may be called before it.
  await phone.start()
  return phone
}

type Phone = Awaited<ReturnType<typeof createPhone>>

beforeEach(() => {
  vi.useFakeTimers()
  pause = LONG
  // Assigned into the same object, since the mocks and `ask` hold on to it.
  Object.assign(school, { rows: new Map(), seconds: 0, asked: [], reports: [], fates: [], questions: [] })
  Object.assign(session, { uid: 7, studentId: 7 })
})

/**
 * What is done on two phones. "310 +60": the film has got to 310, after 60 seconds; "still": it hasn't moved; "left": the app may
 * be closed by then.
 */
async function follow(story: string): Promise<void> {
  const phones: Record<string, Phone> = { phone: await createPhone(), tablet: await createPhone() }
  let answer = (): void => undefined
  for (const step of story.split(', ')) {
    // "phone 330 +14 left (minutes later)" gives `phone`, `330`, `14`, ` left` with its leading
    // space, and `minutes later`. A step that doesn't fit throws here instead of being skipped.
    const [, who, does, seconds, way, fate] = step.match(/^(\w+) (\w+)(?: \+(\d+))?( offline| left| in lesson 2)?(?: \((.+)\))?$/)!
    // 200 seconds are enough for what the school said before to count as old; one second leaves a
    // failed report no time to be cleared up.
    pause = { soon: 1000, 'minutes later': 200_000 }[fate!] ?? LONG
    // Set at each step, so the network is back at the next one. A story mustn't end without it, or
    // the last phone couldn't ask.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(fate !== 'no network')
    if (fate === 'late') school.questions = [new Promise((resolve) => (answer = resolve))]
    else if (fate === 'overtaken') school.fates = [() => new Promise((resolve) => (answer = resolve))]
    else if (fate && !['no network', 'soon', 'minutes later'].includes(fate)) school[does === 'opens' ? 'questions' : 'fates'] = fate.split('; ') as 'refused'[]
    const phone = phones[who!]!
    const isSilent = way === ' offline'
    if (does === 'starts') await phone.start()
    else if (does === 'opens') await phone.open()
    else if (does === 'hears') await phone.place((answer(), 5))
    else await phone.watch(does === 'still' ? undefined : Number(does), Number(seconds), { isSilent, isLeaving: way === ' left', lesson: way === ' in lesson 2' ? 2 : 1 })
  }
}

test.each<[string, string, [lesson: number, second: number], number]>([
  ['the last answer got lost with the app, and the tablet went on', 'phone opens, phone 310 +50 (answer lost), tablet opens, tablet 422 +112, phone starts', [1, 422], 162],
  ['the last report never arrived', 'phone opens, phone 300 +60, phone 310 +10 (never arrives), phone starts', [1, 310], 70],
  ['a new phone wasn’t told of it', 'phone opens, phone 307 +60, tablet opens (never arrives), tablet 3 +3', [1, 307], 63],
  [
    'the phone was unlocked on a slow line, and left before it had heard of the tablet',
    'phone opens, phone 310 +60, tablet opens, tablet 422 +112, phone opens (late), phone 313 +3, phone hears', [1, 422], 175,
  ],
  ['the film stood still here while the tablet went on', 'phone opens, phone 310 +60, tablet opens, tablet 422 +112, phone still +60', [1, 422], 232],
  ['the film went on here for a moment, long after the tablet', 'phone opens, phone 316 +60, tablet opens, tablet 443 +127, phone 330 +14 left (minutes later)', [1, 443], 201],
  ['the phone was only looked at, while another lesson went on elsewhere', 'phone opens, phone 310 +60, tablet opens, tablet 65 +65 in lesson 2, phone opens, phone still +5', [2, 65], 125],
  ['the tablet went back', 'phone opens, phone 310 +60, tablet opens, tablet 100 +60, phone opens, phone still +5', [1, 100], 125],
  ['it was studied without a network, and only looked at since', 'phone opens, phone 307 +60, phone 500 +193 offline, phone opens, phone starts', [1, 500], 253],
  ['the tablet went on while the phone was in a tunnel', 'phone opens, phone 307 +60, phone 330 +23 offline, tablet opens, tablet 422 +115, phone starts', [1, 422], 198],
  ['the tablet went on while the phone had no network', 'phone opens, phone 307 +60, phone 362 +55 (no network), tablet opens, tablet 372 +10, phone starts', [1, 372], 125],
  ['a report that failed was followed by another at once', 'phone opens, phone 60 +60, phone 110 +50 (never arrives), phone 116 +6 (soon), phone starts', [1, 116], 116],
  ['the last report never arrived, and the tablet went on from before it', 'phone opens, phone 307 +60, phone 362 +55 (never arrives), tablet opens, tablet 322 +15, phone starts', [1, 362], 130],
  ['the film stood still, so that nobody can tell whether its report has arrived', 'phone opens, phone 260 +60, phone still +50 (never arrives), phone starts', [1, 260], 60],
  ['the login had lapsed meanwhile', 'phone opens, phone 307 +60, phone 362 +55 (lapsed), tablet opens, tablet 372 +10, phone starts', [1, 372], 125],
  ['the tablet was left playing while the phone went on', 'phone opens, phone 100 +60, tablet opens, phone 350 +60, tablet 160 +60', [1, 350], 180],
  ['it was begun again on the tablet, after the answer to the last report got lost', 'phone opens, phone 310 +60, phone 352 +42 (answer lost), tablet opens, tablet 80 +60, phone starts', [1, 80], 162],
  ['a report was overtaken by the next', 'phone opens, phone 135 +60 (overtaken), phone 400 +5, phone hears', [1, 400], 65],
  ['another one was studied before it', 'phone opens, phone 40 +40 in lesson 2, phone 30 +30 offline, phone starts', [1, 30], 70],
  [
    'the line broke again and again',
    'phone opens (never arrives; never arrives), phone 60 +60, phone 120 +60, phone 180 +60 (answer lost; never arrives), phone 240 +60, phone starts, tablet opens, tablet 300 +60, phone opens, phone 360 +60',
    [1, 360], 360,
  ],
])('a lesson goes on where it was left, and each second counts once: %s', async (_, story, place, seconds) => {
  await follow(story)
  // A third phone with an empty storage knows only what the school tells it, so the place must
  // have got there. In the first story the restarted phone hears 422, past its unanswered 310,
  // takes that place and doesn't tell its 50 seconds again: 50 + 112 = 162.
  expect([await (await createPhone()).open(), school.seconds]).toEqual([place, seconds])
  expect(school.reports.every(({ playTime }) => typeof playTime === 'number')).toBe(true)
})

test('what was studied without a network goes on, though the school has yet to hear of it', async () => {
  const phone = await createPhone()
  await phone.open()
  await phone.watch(307, 60)
  await phone.watch(40, 40, { isSilent: true, lesson: 2 })
  // Opening asks but doesn't report, hence still one report. Lesson 2 stays in front because the
  // school hasn't heard of it.
  expect([await phone.open(), school.reports.length]).toEqual([[2, 40], 1])
})

test('what was watched to its end in a tunnel is finished, though it was begun once more there', async () => {
  const phone = await createPhone()
  await phone.open()
  await phone.watch(600, 600, { isSilent: true })
  await phone.watch(20, 20, { isSilent: true })
  expect(await phone.find()).toMatchObject({ playTime: 20, playProcess: 100, playEnd: 1 })
  await phone.start()
  // The first report tells the furthest place with all the seconds, 600 + 20. The learner stands
  // at 20, which differs from the 600 now heard, so a second one follows with no seconds left to
  // count.
  expect(school.reports.map(({ playTime, countTimePlay }) => [playTime, countTimePlay])).toEqual([[600, 620], [20, 0]])
  await phone.start()
  expect([await phone.open(), school.reports.length]).toEqual([[1, 20], 2])
  expect(await phone.find()).toMatchObject({ playProcess: 100, playEnd: 1 })
  expect(await phone.find()).not.toHaveProperty('memberName')
})

test('a lesson that the school lists under another course stays where it was, and is told once', async () => {
  const phone = await createPhone()
  await phone.open()
  await phone.watch(310, 60)
  school.rows.clear()
  expect(await phone.open()).toEqual([1, 310])
  await phone.watch(40, 40, { lesson: 2 })
  expect(school.reports.map(({ moduleId }) => moduleId)).toEqual([1, 2])
})

test('another member on the phone, and another year with the same film, have places of their own', async () => {
  const phone = await createPhone()
  await phone.watch(310, 60)
  await phone.watch(20, 20, { courseId: 6, lesson: 2 })
  Object.assign(session, { uid: 8, studentId: 8 })
  expect(await phone.open()).toEqual([])
  await phone.watch(50, 50)
  Object.assign(session, { uid: 7, studentId: 7 })
  expect([await phone.open(), await phone.open(6)]).toEqual([[1, 310], [2, 20]])
})

test('who studies on after their login has lapsed finds it all when they are back', async () => {
  const phone = await createPhone()
  await phone.open()
  // The place is still written under `studentId`, but `sendReports` finds no `uid` and sends
  // nothing.
  session.uid = 0
  await phone.watch(310, 60)
  expect([await phone.place(), school.seconds]).toEqual([[1, 310], 0])
  session.uid = 7
  await phone.start()
  expect(school.seconds).toBe(60)
})

test.each([
  ['within a minute', LONG, ['addVideoLog']],
  ['later, since another phone may have gone on', 90_000, ['getLogByCourseId', 'addVideoLog']],
])('an app that may be closed tells at once what it was to tell, but asks first when it has asked last %s', async (_, later, calls) => {
  const phone = await createPhone()
  await phone.open()
  await phone.watch(10, 10)
  school.asked = []
  pause = later
  await phone.watch(50, 40, { isLeaving: true })
  expect(school.asked).toEqual(calls)
})

test('the first two reports of a lesson make one record at the school', async () => {
  const phone = await createPhone()
  await phone.open()
  let answer = (): void => undefined
  school.fates = [new Promise<void>((resolve) => (answer = resolve))]
  await phone.watch(20, 20)
  await phone.watch(50, 30)
  answer()
  await phone.place()
  // The second report waits for the first one's answer and takes the `id` from it, 1 * 10. Sent at
  // once it would have had none either.
  expect(school.reports.map(({ id, playTime }) => [id, playTime])).toEqual([[undefined, 20], [10, 50]])
})

test('a phone that was stopped while it asked doesn’t take an old answer for today’s', async () => {
  const [phone, tablet] = [await createPhone(), await createPhone()]
  await phone.open()
  await phone.watch(102, 50)
  let answer = (): void => undefined
  school.questions = [new Promise<void>((resolve) => (answer = resolve))]
  await phone.watch(undefined, 34)
  await tablet.open()
  await tablet.watch(420, 50)
  // Moves the clock without running timers, as when a device sleeps. The held answer still says
  // 102; `hear` sees that too much time has passed, drops it and asks again.
  vi.setSystemTime(Date.now() + 600_000)
  answer()
  // 50 and 34 seconds from the phone, 50 from the tablet.
  expect([await phone.place(), school.rows.get('7 5')![0]!.playTime, school.seconds]).toEqual([[1, 420], 420, 134])
})

test('what the school refuses it is told again at each start, and with what is studied since', async () => {
  const phone = await createPhone()
  await phone.open()
  school.fates = ['refused']
  await phone.watch(10, 10)
  const calls: number[] = []
  for (let start = 0; start < 2; start++) {
    Object.assign(school, { asked: [], fates: ['refused'] })
    await phone.start()
    calls.push(school.asked.length)
  }
  // One question and one report at each start: a refusal is remembered only until the app ends,
  // and isn't repeated within the same run.
  expect(calls).toEqual([2, 2])
  school.fates = []
  await phone.watch(20, 10)
  expect(school.seconds).toBe(20)
})

test('a report that is still on its way when the app has been reloaded, or in another window, doesn’t go out again', async () => {
  const phone = await createPhone()
  await phone.open()
  let arrive = (): void => undefined
  school.fates = [() => new Promise((resolve) => (arrive = resolve))]
  await phone.watch(50, 50)
  // Only a second later the stored report still counts as on its way, so the new app leaves it
  // alone although the school knows nothing of it yet.
  await phone.start(1000)
  arrive()
  await phone.start()
  expect([school.seconds, await phone.open()]).toEqual([50, [1, 50]])
})

test('a lesson that the school has refused for a while doesn’t count as watched last when it is told late', async () => {
  const phone = await createPhone()
  await phone.open()
  school.fates = ['refused']
  await phone.watch(60, 50)
  await phone.watch(95, 40, { lesson: 2 })
  expect([await phone.open(), school.seconds]).toEqual([[2, 95], 40])
  await phone.start()
  // Telling lesson 1 late puts it first at the school, so lesson 2 is reported once more, with no
  // seconds. That keeps the sum at 50 + 40.
  expect([await phone.open(), await (await createPhone()).open(), school.seconds]).toEqual([[2, 95], [2, 95], 90])
})

test('what a full phone can’t note as told isn’t told again at each start', async () => {
  const phone = await createPhone()
  await phone.open()
  await phone.watch(310, 60, { isSilent: true })
  const write = Storage.prototype.setItem
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    // A record may shrink but not grow. A key that isn't there yet is let through, or the phone's
    // storage couldn't be put back at each step.
    if (text.length > (this.getItem(key) ?? text).length) throw new Error('full')
    write.call(this, key, text)
  })
  for (let start = 0; start < 3; start++) await phone.start()
  vi.restoreAllMocks()
  expect([school.seconds, await phone.open()]).toEqual([60, [1, 310]])
})
