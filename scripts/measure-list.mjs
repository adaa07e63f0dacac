import { open, signIn, withPhone } from './slow-phone.mjs'

const lists = [
  { what: 'courses', address: '/packages/home/pages/courses/courses?type=5', call: '**/course/list?*', row: '.course-row' },
  { what: 'lecture records', address: '/packages/me/views/lectureRecord/lectureRecord', call: '**/queryVideoLog?*', row: '.record-card', who: 'daily' },
  { what: 'wrong questions', address: '/packages/exam/error/error', call: '**/getMyQuestionPage?*', row: '.listed-question', who: 'owner', wanted: 2000 },
  {
    what: 'wrong questions while lessons download',
    address: '/packages/exam/error/error',
    call: '**/getMyQuestionPage?*',
    row: '.listed-question',
    who: 'owner',
    lessons: 20,
  },
]
/** The owner's, and its lessons. */
const COURSE = 110103
const ROWS = 1000
/** At the least so many come at once. */
const PAGE = 5
/** Of lecture records on one day. */
const PER_DAY = 30
/** In ms, for all of them to come. */
const PATIENCE = 120_000
/** A frame that stands longer than two of the screen's own is seen as a jerk. */
const LATE_MS = 34

const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms))

const dayBefore = (days) => new Date(Date.now() - days * 86_400_000).toISOString().slice(0, 10)

/** The school's first rows again and again, without an end. */
async function playEndlessList(page, call) {
  let first
  await page.route(call, async (route) => {
    const query = new URL(route.request().url()).searchParams
    const size = Number(query.get('pageSize'))
    const start = (Number(query.get('pageNum')) - 1) * size
    first ??= (await (await route.fetch()).json()).rows
    const rows = Array.from({ length: size }, (_, index) => {
      const courseId = start + index
      return { ...first[index % first.length], courseId, createTime: `${dayBefore(Math.floor(courseId / PER_DAY))} 20:00:00` }
    })
    await route.fulfill({ json: { code: 200, rows } })
  })
}

/** Has the app take along the first lessons of a course, as if another tab had queued them. */
async function download(page, lessons) {
  const queue = Array.from({ length: lessons }, (_, index) => {
    const chapterId = COURSE * 100 + index + 1
    return { chapterId, videoId: chapterId * 10, selectCourseId: COURSE, courseId: COURSE, downloadStatus: index ? 0 : 1, progress: 0 }
  })
  // The app wakes its queue once nothing else comes.
  await pause(3000)
  const begun = page.waitForRequest('**/videos/whole/**')
  await page.evaluate((items) => {
    localStorage.setItem('downloadingArr', JSON.stringify(items))
    dispatchEvent(new StorageEvent('storage', { key: 'downloadingArr' }))
  }, queue)
  await begun
}

/** How long each frame stood while the job ran, in ms. */
export async function framesDuring(page, job) {
  await page.evaluate(() => {
    const frames = (window.frameTimes = [])
    requestAnimationFrame(function next(now) {
      frames.push(now)
      if (window.frameTimes === frames) requestAnimationFrame(next)
    })
  })
  await job()
  const times = await page.evaluate(() => {
    const frames = window.frameTimes
    window.frameTimes = undefined
    return frames
  })
  return times.slice(1).map((time, index) => time - times[index])
}

export async function measureLists(browser) {
  for (const list of lists) await withPhone(browser, {}, (page, devtools) => measureList(page, devtools, list))
}

/** How smoothly a list of a thousand rows moves under a finger, and while further ones come. */
async function measureList(page, devtools, { what, address, call, row, who, lessons, wanted = ROWS }) {
  await playEndlessList(page, call)
  await open(page, address)
  if (who) await signIn(page, who)
  const rows = page.locator(row)
  const toBottom = () => page.locator('[data-page]:not([inert]) .page-scroller').evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await rows.first().waitFor()
  // What is drawn late may move the bottom on.
  for (const start = Date.now(); (await rows.count()) < wanted; await pause(20)) {
    if (Date.now() - start > PATIENCE) throw new Error(`The ${wanted} ${what} didn’t come`)
    await toBottom()
  }

  if (lessons) await download(page, lessons)

  const touch = (type, ...touchPoints) => devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  async function swipe(from, to) {
    for (let times = 0; times < 8; times++) {
      await touch('touchStart', { x: 180, y: from })
      for (let step = 1; step <= 10; step++) {
        await touch('touchMove', { x: 180, y: from + ((to - from) * step) / 10 })
        await pause(12)
      }
      await touch('touchEnd')
      await pause(500)
    }
  }
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  for (const [way, from, to] of [
    ['back up', 200, 650],
    ['on to further ones', 700, 250],
  ]) {
    await toBottom()
    const frames = await framesDuring(page, () => swipe(from, to))
    const late = frames.filter((ms) => ms > LATE_MS).length
    const longest = Math.max(...frames).toFixed(0)
    console.log(`${wanted} ${what}, ${way}: ${late} of ${frames.length} frames late, the longest ${longest} ms (processor slowed 4 times)`)
  }
  if ((await rows.count()) < wanted + 2 * PAGE) throw new Error(`No further ${what} came`)
}
