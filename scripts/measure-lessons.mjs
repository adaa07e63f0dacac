import { framesDuring } from './measure-list.mjs'
import { open, signIn, withPhone } from './slow-phone.mjs'

const COURSE = '/packages/course/views/coursePlay/coursePlay?id=110151&canplay=1'
const SECTIONS = 8

/** A course with hundreds of lessons: until the last one is there, and the longest stop of the picture while sections fold, in ms. */
export const measureLessons = (browser) =>
  withPhone(browser, { slow: true }, async (page) => {
    await open(page, COURSE)
    await signIn(page, 'owner')
    const start = Date.now()
    await open(page, COURSE)
    await page.waitForFunction(() => document.querySelectorAll('.lesson-row').length > 300)
    const opened = Date.now() - start
    // The film begins.
    await page.waitForTimeout(3000)
    const frames = await framesDuring(page, () =>
      page.evaluate(async (count) => {
        for (const section of [...document.querySelectorAll('.chapter-list .section')].slice(0, count)) {
          section.click()
          await new Promise((resolve) => setTimeout(resolve, 200))
        }
      }, SECTIONS),
    )
    return [opened, Math.max(...frames)]
  })
