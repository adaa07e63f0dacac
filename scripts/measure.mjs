/** What the first open costs, how soon a tap answers, and whether closed pages leave anything behind. */
import { findChromium } from './chromium.mjs'
import { measureFirstPicture } from './first-picture.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
const { chromium } = await import('@playwright/test')
run('npm', 'run', '--silent', 'build')
process.env.PORT ??= '8098'
await import('../dist/demo/server.mjs')
const base = `http://localhost:${process.env.PORT}/mobile`

const browser = await chromium.launch({ executablePath: findChromium() })
const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
await context.addInitScript(() => {
  localStorage.setItem('startFlag', 'true')
  localStorage.setItem('protrolFlag', 'true')
})
const page = await context.newPage()
const devtools = await context.newCDPSession(page)
const front = page.locator('section[data-page]:not([inert])')

await page.goto(`${base}/`)
await front.getByText('免费领课').waitFor()
const loaded = await page.evaluate(() =>
  performance
    .getEntriesByType('resource')
    .filter(({ name }) => /\.(js|css)$/.test(name))
    .map(({ name, transferSize }) => [name.split('/').pop(), transferSize]),
)
const kilobytes = loaded.reduce((sum, [, size]) => sum + size, 0) / 1000
console.log(`First open of the home tab: ${kilobytes.toFixed(1)} KB of script and style, compressed`)
for (const [name, size] of loaded) console.log(`  ${(size / 1000).toFixed(1).padStart(6)}  ${name}`)

/** From the tap to the frame in which the next page stands. */
async function tap(label) {
  const ms = await front.getByRole('button', { name: label, exact: true }).evaluate(async (button) => {
    const pages = document.querySelectorAll('section[data-page]').length
    const start = performance.now()
    button.click()
    while (document.querySelectorAll('section[data-page]').length === pages) await new Promise((resolve) => setTimeout(resolve))
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  })
  await page.waitForTimeout(600)
  return ms
}

await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
const first = await tap('考试时间')
await page.goBack()
await page.waitForTimeout(600)
const again = await tap('考试时间')
await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
console.log(`A tap shows the next page's frame after ${first.toFixed(0)} ms, with its chunk loaded after ${again.toFixed(0)} ms (processor slowed 4 times)`)

async function heap() {
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return usedSize / 1e6
}

await page.goto(`${base}/sample/sample`)
await page.waitForTimeout(500)
async function openAndClose(count) {
  for (let opened = 0; opened < count; opened++) await tap('再打开一页')
  for (let opened = 0; opened < count; opened++) {
    await page.goBack()
    await page.waitForTimeout(300)
  }
}
await openAndClose(2)
const before = await heap()
await openAndClose(20)
console.log(`Memory before and after twenty pages: ${before.toFixed(1)} MB, ${(await heap()).toFixed(1)} MB`)

const picture = await measureFirstPicture(browser, base)
console.log(`From the tap on a course to its first moving picture: ${(picture / 1000).toFixed(1)} s at 1.6 Mbit/s and 150 ms`)

await browser.close()
process.exit()
