/*
 * Gathers the steps that tests share for forms: opening one as a signed-in person, choosing from a
 * sheet and adding pictures. `openAs` stores the granted permission and signs in before the page
 * loads, while the other two work on the page then in front.
 */
import type { Person, Who } from '../demo/data/members'
import type { Phone } from './phone'

/** How journeys fill in forms. */

const POINT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='

export async function openAs(phone: Phone, who: Who, address: string): Promise<Person> {
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  const person = await phone.signInAs(who)
  await phone.open(address)
  return person
}

/** Opens a field's sheet, taps what is named there and confirms; a tree needs no confirming. */
export async function choose({ front }: Phone, field: string | RegExp, ...names: string[]): Promise<void> {
  await front.getByRole('button', { name: field }).click()
  // Of several open dialogs the last one is taken, which is the one on top.
  const sheet = front.getByRole('dialog').last()
  for (const name of names) await sheet.getByText(name, { exact: true }).click()
  const next = sheet.getByRole('button', { name: '下一步' })
  // `isVisible` answers at once without waiting, so a sheet that lacks this button skips the step.
  if (await next.isVisible()) await next.click()
  const sure = sheet.getByRole('button', { name: /^(确定|确认)$/ })
  if (await sure.isVisible()) await sure.click()
}

export async function addPictures(phone: Phone, field: string | RegExp, count = 1): Promise<void> {
  // Listening begins before the tap, because the chooser may open as soon as the question is
  // answered with 是.
  const chooser = phone.page.waitForEvent('filechooser')
  await phone.front.getByRole('button', { name: field }).click()
  await phone.answer('是')
  const buffer = Buffer.from(POINT, 'base64')
  await (await chooser).setFiles(Array.from({ length: count }, (_, place) => ({ name: `${place}.png`, mimeType: 'image/png', buffer })))
}
