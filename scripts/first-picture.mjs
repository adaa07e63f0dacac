/** A bad network: 1.6 Mbit/s and 150 ms. */
const slow = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 200_000 }

/** From the tap on a course to the first moving picture of its trial lesson, in ms, by a guest on a bad network. */
export async function measureFirstPicture(browser, base) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  await context.addInitScript(() => {
    localStorage.setItem('startFlag', 'true')
    localStorage.setItem('protrolFlag', 'true')
  })
  const page = await context.newPage()
  await page.goto(`${base}/`)
  const course = page.getByRole('button', { name: '精讲班' }).first()
  await course.scrollIntoViewIfNeeded()
  // Covers that come into view load before the line gets slow.
  await page.waitForLoadState('networkidle')
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.emulateNetworkConditions', slow)
  const ms = await course.evaluate(async (button) => {
    const start = performance.now()
    button.click()
    const isMoving = () => Array.from(document.querySelectorAll('video')).some(({ paused, currentTime }) => !paused && currentTime > 0)
    while (!isMoving()) await new Promise(requestAnimationFrame)
    return performance.now() - start
  })
  await context.close()
  return ms
}
