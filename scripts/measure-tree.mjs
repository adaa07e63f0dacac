/*
 * Answers the app's requests for knowledge points with a made-up tree and times how long the
 * picture stands still in three phases, run in order on one page. framesDuring() gives the frame
 * lengths of a phase, of which only the longest is kept. The processor is slowed for these phases
 * and let go in between, while the whole tree unfolds.
 */
import { framesDuring } from './measure-list.mjs'
import { open, signIn, SLOWED, withPhone } from './slow-phone.mjs'

const CHAPTERS = 60
/** Of each chapter, and the points of each of these: 1,500 in all. */
const SECTIONS = 5

/** An id says where its node stands, such as "7-3-2". */
function levelBelow(id) {
  // No id gives depth 0 and the 60 chapters; "7" gives depth 1 and the sections "7-0" to "7-4";
  // "7-3" gives depth 2 and points, whose child is 0.
  const depth = id ? id.split('-').length : 0
  return Array.from({ length: depth ? SECTIONS : CHAPTERS }, (_, index) => ({
    id: id ? `${id}-${index}` : String(index),
    knowledgeName: `${['第', '第', '考点'][depth]}${index + 1}${['章', '节', ''][depth]} 资金时间价值的计算及应用`,
    child: depth < 2 ? 1 : 0,
    questionNum: 10,
    answerNum: index % 3,
    rightNum: index % 2,
  }))
}

const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms))

/** A subject with 1,500 knowledge points: the longest stop of the picture while it opens, while a chapter opens, and while all of it scrolls, in ms. */
export const measureTree = (browser) =>
  withPhone(browser, {}, async (page, devtools) => {
    const touch = (type, ...touchPoints) => devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
    const slow = (rate) => devtools.send('Emulation.setCPUThrottlingRate', { rate })
    const longest = async (job) => Math.max(...(await framesDuring(page, job)))

    await page.route('**/know/getKnowList*', (route) =>
      route.fulfill({ json: { code: 200, data: levelBelow(new URL(route.request().url()).searchParams.get('knowledgeId')) } }),
    )
    await open(page, '/packages/shop/pages/users/login/index')
    await signIn(page, 'owner')
    await pause(3000)
    await slow(SLOWED)
    const opened = await longest(async () => {
      await page.getByRole('button', { name: '章节练习' }).click()
      await page
        .locator('.depth-0')
        .nth(CHAPTERS - 1)
        .waitFor({ state: 'attached' })
      await pause(500)
    })
    const unfolded = await longest(async () => {
      await page.locator('.depth-0 .about').first().click()
      await pause(500)
    })

    // Unfolding everything isn't measured, so it runs at full speed.
    await slow(1)
    for (const depth of [0, 1]) {
      await page.evaluate((at) => document.querySelectorAll(`.depth-${at} > .node > [aria-expanded=false]`).forEach((button) => button.click()), depth)
      // The next level must be in the document before its own buttons can be clicked: 60 × 5 = 300
      // sections, then 60 × 25 = 1,500 points.
      await page.waitForFunction(([at, count]) => document.querySelectorAll(`.depth-${at}`).length === count, [depth + 1, CHAPTERS * SECTIONS ** (depth + 1)])
    }
    await slow(SLOWED)
    await pause(1000)
    const scrolled = await longest(async () => {
      for (let times = 0; times < 8; times++) {
        await touch('touchStart', { x: 180, y: 700 })
        for (let step = 1; step <= 10; step++) {
          // Ten steps take the finger from 700 up to 250.
          await touch('touchMove', { x: 180, y: 700 - 45 * step })
          await pause(12)
        }
        await touch('touchEnd')
        await pause(500)
      }
    })
    return [opened, unfolded, scrolled]
  })
