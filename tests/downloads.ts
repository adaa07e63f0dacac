/*
 * Leads a signed-in owner from the play page through the chooser to the queue, and reads there how
 * far a lesson has come. The addresses serve both to open pages and to check where a step has led.
 */
import { expect } from '@playwright/test'
import { lesson } from './lessons'
import type { Phone } from './phone'

/** What journeys do with lessons that the learner takes along. */

export const PLAY = '/packages/course/views/coursePlay/coursePlay'
export const KEPT = '/packages/course/views/downloadPage/downloadPage'
export const CHOOSER = '/packages/course/views/downloadPage/downloadCourse/downloadCourse'
export const QUEUE = '/packages/course/views/downloadPage/downloading/downloading'

export async function openAsOwner(phone: Phone, address: string): Promise<void> {
  await phone.signInAs('owner')
  await phone.open(address)
}

export const queued = (phone: Phone, name: string) => phone.front.getByRole('article').filter({ hasText: name })

/** From the play page: one lesson after the other joins the queue. */
export async function takeAlong(phone: Phone, ...names: string[]): Promise<void> {
  await phone.press('下载视频')
  for (const name of names) {
    await phone.expectPage(CHOOSER)
    await lesson(phone, name).click()
    await phone.expectPage(QUEUE)
    await expect(queued(phone, name)).toBeVisible()
    // Back to the chooser for the next lesson; after the last one the queue stays open. No earlier
    // name may equal the last, or this step would be skipped too soon.
    if (name !== names.at(-1)) await phone.page.goBack()
  }
}

/**
 * Reads the value once, without waiting for it to change, so callers poll it. A bar without the
 * attribute counts as 0.
 */
export const percentOf = async (phone: Phone, name: string): Promise<number> =>
  Number(await queued(phone, name).getByRole('progressbar').getAttribute('aria-valuenow'))
