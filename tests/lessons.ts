import type { Locator } from '@playwright/test'
import { expect, type Phone } from './phone'

/** What journeys look at where a course's lessons play. */

export const film = (phone: Phone): Locator => phone.front.locator('video')

export const lesson = (phone: Phone, name: string): Locator => phone.front.locator('.lesson-row', { hasText: name })

export const second = (phone: Phone): Promise<number> => film(phone).evaluate((video: HTMLVideoElement) => video.currentTime)

export const jump = (phone: Phone, to: number): Promise<void> =>
  film(phone).evaluate((video: HTMLVideoElement, time) => void (video.currentTime = time), to)

/** The learner studies on for so long, in a moment: the film jumps there, and the clock, installed before the app opened, runs ahead. */
export async function studyFor(phone: Phone, seconds: number): Promise<void> {
  const later = (await second(phone)) + seconds
  await jump(phone, later)
  await expect.poll(() => second(phone)).toBeGreaterThan(later)
  await phone.page.clock.runFor(seconds * 1000)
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
