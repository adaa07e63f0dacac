/*
 * Plays films in the web player, first framed inside the app and then alone, where the test acts
 * as the host and calls the page's `init`, `seek` and `pause`. Playing starts some time after such
 * a call, so positions are polled from the video element. A position beyond the starting second
 * shows that the film both began there and runs.
 */
import { expect, test } from './phone'

test('a web page plays a film from the second that its address names, tells its host each second, and leads back', async ({ phone }) => {
  await phone.open('/sample/sample')
  await phone.press('打开网页播放器')
  const player = phone.front.frameLocator('iframe')
  const video = player.locator('video')
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime), { timeout: 15_000 }).toBeGreaterThan(75)
  // The film begins at 75 seconds, which is 01:15, and the pattern takes 01:10 to 01:19. This
  // heading lies outside the frame, so it can only move on if the player reports its time.
  await expect(phone.front.getByRole('heading', { name: /^01:1\d \/ 08:00$/ })).toBeVisible()
  const shown = await phone.front.getByRole('heading').textContent()
  await expect(phone.front.getByRole('heading')).not.toHaveText(shown!)

  await player.getByRole('button', { name: '倍速' }).click()
  await player.getByRole('button', { name: '2.0X' }).click()
  expect(await video.evaluate((element: HTMLVideoElement) => element.playbackRate)).toBe(2)
  await player.getByRole('button', { name: '返回' }).click()
  await phone.expectPage('/sample/sample')
})

test('it plays a film of the video cloud for who may watch it, in the definition that they choose', async ({ page }) => {
  const videoId = 'cloud-110155010'
  const headers = { orgId: '1184' }
  const { data: playAuth } = await (await page.request.get('/api-pro/school/course/video/authCode', { params: { videoId }, headers })).json()
  await page.goto(`/mobile/hybrid/html/player.html?videoId=${videoId}&initialTime=30`)
  const begin = (data: object): Promise<void> => page.evaluate((start) => (window as unknown as { init(data: object): void }).init(start), data)

  await begin({ playAuth: 'guessed' })
  await expect(page.getByRole('button', { name: '视频加载失败，点击重试' })).toBeVisible()
  // A second `init` starts over after the refused one. Its `time` of 60 wins over the 30 in the
  // address.
  await begin({ playAuth, time: 60 })
  const video = page.locator('video')
  const second = (): Promise<number> => video.evaluate((element: HTMLVideoElement) => element.currentTime)
  await expect.poll(second).toBeGreaterThan(60)
  await page.getByRole('button', { name: '流畅' }).click()
  await page.getByRole('button', { name: '超清' }).click()
  await expect(video).toHaveAttribute('src', /720/)
  // A new `src` resets a video to its beginning, so the player has to return to the old position
  // after the change of definition.
  await expect.poll(second).toBeGreaterThan(60)
})

test('a film that didn’t come is asked for again where it was to begin', async ({ page, phone }) => {
  // Only the first request fails, so the retry gets the film and must still begin at 75.
  await phone.once('**/methods.mp4', (route) => route.abort())
  await page.goto('/mobile/hybrid/html/player.html?initialTime=75')
  await page.evaluate(() => (window as unknown as { init(data: object): void }).init({ sourceUrl: '/static/previews/methods.mp4' }))
  await page.getByRole('button', { name: '视频加载失败，点击重试' }).click()
  await expect.poll(() => page.locator('video').evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(75)
})

test('what its host wants while the film is on its way holds once it has come', async ({ page }) => {
  await page.goto('/mobile/hybrid/html/player.html?initialTime=75')
  const begin = (then: string): Promise<void> =>
    page.evaluate((name) => {
      const player = window as unknown as Record<string, (value?: unknown) => void>
      // Both calls are made in one go, so the film can't have loaded between them and the player
      // has to remember the second. `pause` is handed the 200 as well, but stays at 75.
      player.init!({ sourceUrl: '/static/previews/methods.mp4' })
      player[name]!(200)
    }, then)
  const video = page.locator('video')
  const second = (): Promise<number> => video.evaluate((element: HTMLVideoElement) => element.currentTime)
  await begin('seek')
  await expect.poll(second).toBeGreaterThan(200)
  await begin('pause')
  // Exactly 75: the film stands at its start, since a running one would have moved on.
  await expect.poll(second).toBe(75)
  // Names match by part unless `exact` is set, so other buttons whose names contain 播放 would match
  // too.
  await page.getByRole('button', { name: '播放', exact: true }).click()
  await expect.poll(second).toBeGreaterThan(75)
})
