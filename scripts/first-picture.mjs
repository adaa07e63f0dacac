import { open, SLOW_LINE, withPhone } from './slow-phone.mjs'

/** From the tap on a course to the first moving picture of its trial lesson, in ms, by a guest on a slow line. */
export const measureFirstPicture = (browser) =>
  withPhone(browser, {}, async (page, devtools) => {
    await open(page)
    const course = page.getByRole('button', { name: '精讲班' }).first()
    await course.scrollIntoViewIfNeeded()
    // Covers that come into view load before the line gets slow.
    await page.waitForLoadState('networkidle')
    await devtools.send('Network.emulateNetworkConditions', SLOW_LINE)
    return course.evaluate(async (button) => {
      const start = performance.now()
      button.click()
      const isMoving = () => Array.from(document.querySelectorAll('video')).some(({ paused, currentTime }) => !paused && currentTime > 0)
      while (!isMoving()) await new Promise(requestAnimationFrame)
      return performance.now() - start
    })
  })
