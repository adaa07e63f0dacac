import type { Locator } from '@playwright/test'
import { expect, type Phone } from './phone'

/** What journeys look at where a course's lessons play. */

export const film = (phone: Phone): Locator => phone.front.locator('video')

export const lesson = (phone: Phone, name: string): Locator => phone.front.locator('.lesson-row', { hasText: name })

export const second = (phone: Phone): Promise<number> => film(phone).evaluate((video: HTMLVideoElement) => video.currentTime)

export const jump = (phone: Phone, to: number): Promise<void> => film(phone).evaluate((video: HTMLVideoElement, time) => void (video.currentTime = time), to)

/** The learner studies on for so long, in a moment: the film jumps there, and the clock, installed before the app opened, runs ahead. */
export async function studyFor(phone: Phone, seconds: number): Promise<void> {
  const later = (await second(phone)) + seconds
  await jump(phone, later)
  await expect.poll(() => second(phone)).toBeGreaterThan(later)
  await phone.page.clock.runFor(seconds * 1000)
}

/** A guest watches a trial that lies in the video cloud, in full screen. */
export async function watchFromCloud(phone: Phone): Promise<void> {
  const trial = lesson(phone, '怎样刷题更有效')
  await phone.open('/packages/course/views/courseInfo/courseInfo?id=110154')
  await phone.front.getByRole('button', { name: '目录' }).click()
  // A lesson that a finger meets as soon as it shows was meant for something else.
  await phone.page.waitForTimeout(1000)
  await trial.click()
  await expect(trial).toHaveAttribute('aria-current', 'true')
  await phone.press('全屏')
  await expect.poll(async () => (await film(phone).boundingBox())!.height).toBe(phone.page.viewportSize()!.height)
}

interface VideoLog {
  moduleId: number
  playTime: number
  countTimePlay: number
}

/** What the school knows of the member's studying, the last lesson first. */
export async function records(phone: Phone, courseId: number): Promise<VideoLog[]> {
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  const answer = await phone.page.request.get('/api-pro/school/member/videoLog/getLogByCourseId', { params: { courseId }, headers })
  return (await answer.json()).data
}
