import { expect, Phone } from './phone'
import { inWallet, RESULT, SHOP } from './shopping'

/** What journeys through seckills, bargains and groups share. */

export const ACTIVITY = `${SHOP}/activity`
export const COURSE = '/packages/course/views/courseInfo/courseInfo'

export const choice = (phone: Phone) => phone.front.getByRole('dialog', { name: '选择规格' })

/** The first press opens the choice, the second one buys. */
export async function pressTwice(phone: Phone, name: string): Promise<void> {
  await phone.press(name)
  await choice(phone).getByRole('button', { name, exact: true }).click()
}

/** Presses a button at the newest entry that is about that. */
export const schoolmates = (phone: Phone, about: string, ...buttons: string[]): Promise<void> =>
  phone.atDesk(async (desk) => {
    for (const name of buttons) {
      await desk.getByRole('listitem').filter({ hasText: about }).getByRole('button', { name }).first().click()
      await desk.waitForLoadState()
    }
  })

export const endActivity = (phone: Phone, activity: string): Promise<void> =>
  phone.atDesk(async (desk) => {
    const form = desk.locator('form', { has: desk.getByRole('button', { name: '结束', exact: true }) })
    await form.getByLabel('活动').selectOption(activity)
    await form.getByRole('button').click()
    await expect(form.locator(`option[value="${activity}"]`)).toHaveCount(0)
  })

/** Another learner, with a phone of their own. */
export async function otherPhone({ page }: Phone): Promise<Phone> {
  const context = await page
    .context()
    .browser()!
    .newContext({ hasTouch: true, viewport: { width: 375, height: 812 } })
  return new Phone(await context.newPage())
}

export async function payByWechat(phone: Phone): Promise<void> {
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
}
