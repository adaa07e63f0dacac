/** Slows down what the phone draws and computes, by so many times. */
export const SLOWED = 4
/** 1.6 Mbit/s down and 0.75 up, and 150 ms until an answer begins. */
export const SLOW_LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 94_000 }

/** A phone that has never opened the app; the guide counts as seen. It ends with the job. */
export async function withPhone(browser, { slow = false }, job) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true, reducedMotion: 'reduce' })
  await context.addInitScript(() => {
    for (const flag of ['startFlag', 'protrolFlag']) localStorage.setItem(flag, 'true')
    const drawn = () => requestAnimationFrame(() => setTimeout(() => (window.bannerAt ??= performance.now())))
    const isBanner = ({ target }) => target.matches?.('[data-page]:not([inert]) [aria-label="活动1"] img')
    document.addEventListener('load', (event) => isBanner(event) && drawn(), true)
  })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.enable')
  if (slow) {
    await devtools.send('Network.emulateNetworkConditions', SLOW_LINE)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  }
  const result = await job(page, devtools)
  await context.close()
  return result
}

/** Signs in somebody like that person of the demo school, who then finds the page again that has led them to the login. */
export async function signIn(page, like) {
  const { account } = await (await page.request.post(`http://localhost:${process.env.PORT}/demo/people`, { data: { like } })).json()
  await page.getByLabel('请输入账号/手机号').fill(account)
  await page.getByLabel('请输入密码').fill('Xuexi123')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '立即登录' }).click()
  await page.locator('[data-page$="/users/login/index"]').waitFor({ state: 'detached' })
}

/** Opens the app. Returns how long it took until the banner of the home tab stood, in ms. */
export async function open(page, address = '/') {
  await page.goto(`http://localhost:${process.env.PORT}/mobile${address}`)
  return address === '/' ? (await page.waitForFunction('window.bannerAt')).jsonValue() : undefined
}
