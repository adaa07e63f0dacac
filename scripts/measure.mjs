/** What the app costs a learner on a bus. Times are the middle one of several runs, with a cheap phone on a slow line. */
import { needChromium } from './chromium.mjs'
import { measureFirstPicture } from './first-picture.mjs'
import { measureAnswering } from './measure-answering.mjs'
import { measureLessons } from './measure-lessons.mjs'
import { measureLists } from './measure-list.mjs'
import { measureTree } from './measure-tree.mjs'
import { installPackages, run } from './setup.mjs'
import { open, signIn, SLOWED, withPhone } from './slow-phone.mjs'

const RUNS = 5

installPackages()
const executablePath = needChromium()
/**
 * A static import would be resolved before installPackages() has run.
 */
const { chromium } = await import('@playwright/test')
run('npm', 'run', '--silent', 'build')
// Has to be in the environment before the server's module runs; measureAnswering() reads the port
// from there too.
process.env.PORT ??= '8098'
await import('../dist/demo/server.mjs')

const browser = await chromium.launch({ executablePath })
const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms))

/** The middle one of what several runs return; of lists, place by place. */
async function several(job) {
  const runs = []
  // One run after another, so that they don't compete for the processor. A job that returns 812 is
  // kept as [812], one that returns a list stays as it is.
  for (let count = 0; count < RUNS; count++) runs.push([await job()].flat())
  // Times of 410, 380, 900, 400 and 395 sort to 380, 395, 400, 410, 900, and index 2 gives "400",
  // so a single slow run doesn't count. The results are texts, ready to print.
  return runs[0].map((_, place) =>
    runs
      .map((values) => values[place])
      .sort((a, b) => a - b)
      [Math.floor(RUNS / 2)].toFixed(),
  )
}

/** The scripts and styles that have come over the line so far, the start page with its own script among them. */
const filesOf = (page) =>
  page.evaluate(() =>
    [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')]
      .filter(({ name, transferSize }) => transferSize && /\/mobile\/($|assets\/.*\.(js|css)$)/.test(name))
      .map(({ name, transferSize }) => ({ name: name.split('/').pop() || 'start page', size: transferSize / 1000 })),
  )

const kilobytes = (files) => `${files.reduce((sum, { size }) => sum + size, 0).toFixed(1)} KB`
/**
 * Drops the eight characters that the build puts into a name: index-Ab3dE_9x.js is listed as
 * index.js.
 */
const list = (files) => files.map(({ name, size }) => `${name.replace(/-[\w-]{8}(\.\w+)$/, '$1')} ${size.toFixed(1)}`).join(', ')

/** From the tap on a button until the wanted element is there with nothing over it, in ms. */
const tap = (page, label, wanted) =>
  page.evaluate(
    async ([text, selector]) => {
      // Falsy while the element is missing or has no width. After that, the point halfway across
      // and 5 px below its top edge must hit the element or something inside it, so one that is
      // still covered by another page doesn't count.
      const isThere = () => {
        const { x, y, width } = document.querySelector(selector)?.getBoundingClientRect() ?? {}
        return width && document.elementFromPoint(x + width / 2, y + 5)?.closest(selector)
      }
      // Buttons of inert pages are left out, as one with the same text may stand there. They are
      // collected before the clock starts.
      const buttons = [...document.querySelectorAll('section[data-page]:not([inert]) button')]
      const start = performance.now()
      buttons.find(({ textContent }) => textContent.trim() === text).click()
      // The timeout inside the frame callback gives the browser a chance to paint before the next
      // look.
      while (!isThere()) await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    },
    [label, wanted],
  )

/** The login page, tapped for so long after the banner stands. */
async function openLogin(after) {
  let fetched = []
  // Each run overwrites the files, so those reported are the last run's, while the time is the
  // middle one of all runs.
  const [ms] = await several(() =>
    withPhone(browser, { slow: true }, async (page) => {
      await open(page)
      await pause(after)
      const before = (await filesOf(page)).length
      const usable = await tap(page, '每日一练', '[data-page$="/users/login/index"]:not([inert]) input')
      fetched = (await filesOf(page)).slice(before)
      return usable
    }),
  )
  return `usable ${ms} ms after the tap (${fetched.length} files, ${kilobytes(fetched)})`
}

/**
 * A single run without the slow line: only sizes are read here, no times.
 */
const [first, more] = await withPhone(browser, {}, async (page) => {
  await open(page)
  await page.getByText('近期直播').first().waitFor()
  const begun = await filesOf(page)
  await pause(3000)
  return [begun, (await filesOf(page)).slice(begun.length)]
})
console.log(`First open: ${kilobytes(first)} of script and style, limit 92 (${list(first)})`)
console.log(`Fetched after that, for the pages to come: ${kilobytes(more)} (${list(more)})`)

console.log(`The times below are the middle of ${RUNS} runs at 1.6 Mbit/s and 150 ms, with the processor slowed ${SLOWED} times; a busy machine adds to them.`)
/**
 * Both opens use the same page, so the later one can draw on what the first has left in the
 * browser.
 */
const [atFirst, later] = await several(() =>
  withPhone(browser, { slow: true }, async (page) => {
    const ms = await open(page)
    await pause(2000)
    return [ms, await open(page)]
  }),
)
console.log(`Home tab: the banner stands ${atFirst} ms after a first open, ${later} ms after a later one`)
console.log(`Login page: ${await openLogin(4000)}`)
// Without the four seconds' rest, what the start page fetches ahead may not have come yet.
console.log(`Login page, tapped as soon as the banner stands: ${await openLogin(0)}`)

const [answered] = await withPhone(browser, { slow: true }, async (page) => {
  await open(page)
  await pause(4000)
  // Here the runs share one open page: going back and the short rest bring the home tab to the
  // front again, where the next run finds its button.
  return several(async () => {
    const ms = await tap(page, '考试时间', '[data-page$="/examination/examination"]')
    await page.goBack()
    await pause(600)
    return ms
  })
})
console.log(`A tap: the next page's frame is there after ${answered} ms`)
// The list that several() returns has one member here, and in a text it reads as just that.
console.log(`Course: its trial lesson moves ${await several(() => measureFirstPicture(browser))} ms after the tap, on that line with a quick processor`)
const [opened, stopped] = await several(() => measureLessons(browser))
console.log(`A course with 300 lessons: they are there ${opened} ms after it is opened, and folding them stops the picture for at most ${stopped} ms`)
for (const questions of [27, 2000]) {
  const [first, next, card] = await several(() => measureAnswering(browser, questions))
  console.log(
    `A paper with ${questions} questions: the first is there ${first} ms after 练习模式, the next ${next} ms and the answer card ${card} ms after a tap`,
  )
}
const [tree, chapter, scrolled] = await several(() => measureTree(browser))
console.log(
  `A subject with 1500 knowledge points stops the picture for at most ${tree} ms while it opens, ${chapter} ms while a chapter opens, and ${scrolled} ms while all of it scrolls`,
)

const COURSES = 100
const [returned] = await withPhone(browser, {}, async (page, devtools) => {
  await page.route('**/member/getMyCourse?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // Repeats the server's own rows up to 100 and gives each a courseId from 0 to 99, so that no
    // two share one.
    const rows = Array.from({ length: COURSES }, (_, courseId) => ({ ...answer.rows[courseId % answer.rows.length], courseId }))
    await route.fulfill({ json: { ...answer, rows } })
  })
  await open(page, '/packages/shop/pages/users/login/index')
  await signIn(page, 'daily')
  // This first visit isn't timed. It fills the list and waits for its last card, so that the runs
  // below measure a return to it.
  await tap(page, '学习', '.my-course-card')
  await page
    .locator('.my-course-card')
    .nth(COURSES - 1)
    .waitFor()
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  return several(async () => {
    await tap(page, '首页', '.shortcuts')
    await pause(1000)
    return tap(page, '学习', '.my-course-card')
  })
})
console.log(`Study tab: at a return its rows, of ${COURSES} courses, are there after ${returned} ms, with the processor slowed ${SLOWED} times`)

const [before, after] = await withPhone(browser, {}, async (page, devtools) => {
  const heap = async () => {
    // With the garbage gone, the figure holds only what something still refers to.
    await devtools.send('HeapProfiler.collectGarbage')
    return ((await devtools.send('Runtime.getHeapUsage')).usedSize / 1e6).toFixed(1)
  }
  async function openAndClose(count) {
    for (let opened = 0; opened < count; opened++) {
      // The selector also fits the page that is already there, so it is the pause that gives the
      // new one time to open.
      await tap(page, '再打开一页', 'section[data-page]')
      await pause(600)
    }
    // Closing starts when all are open, so with 20 they stand on top of each other at once.
    for (let opened = 0; opened < count; opened++) {
      await page.goBack()
      await pause(300)
    }
  }
  await open(page, '/sample/sample')
  await pause(1000)
  // Two pages go first, so that what is loaded once and then kept counts in both figures.
  await openAndClose(2)
  const before = await heap()
  await openAndClose(20)
  return [before, await heap()]
})
console.log(`Memory: ${after} MB after twenty pages, limit 4.5 (${before} MB before)`)

await measureLists(browser)

await browser.close()
// The demo server runs in this process and would keep it alive.
process.exit()
