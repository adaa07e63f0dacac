/*
 * Checks that a page for choosing still hands over what is tapped on it after a reload, which
 * stands for the phone having put the app away. Each entry of the table names a member, a way to
 * the page, the choice and the button that shows it afterwards. One loop makes a test of each:
 * sign in, go there, wait until the choice is visible, reload, tap, look for the result.
 */
import type { Who } from '../demo/data/members'
import { expect, test, type Phone } from './phone'
import { buy, SHOP } from './shopping'

const COURSE = '/packages/course/views/courseInfo/courseInfo'

/** `lead` goes to a page that is there to choose; what was tapped there shows in `shown`. */
const choosers: { name: string; who: Who; lead(phone: Phone): Promise<void>; tap: RegExp; shown: RegExp }[] = [
  {
    name: 'the region where a course is bought',
    who: 'selfStudy',
    async lead(phone) {
      await phone.open(`${COURSE}?id=43110102`)
      await phone.front.getByRole('button', { name: /^地区/ }).click()
    },
    tap: /^广东$/,
    shown: /^地区.*广东/,
  },
  {
    name: 'the subject of a list',
    who: 'owner',
    async lead(phone) {
      await phone.open('/packages/exam/record/record')
      await phone.press('科目：全部')
    },
    tap: /^工程经济$/,
    shown: /^科目：工程经济/,
  },
  {
    name: 'the store where something is picked up',
    who: 'buyer',
    async lead(phone) {
      await buy(phone)
      await phone.press('到店自提')
      await phone.front.getByRole('button', { name: /岳麓自提点/ }).click()
      await phone.expectPage(`${SHOP}/users/goods_details_store/index`)
    },
    tap: /^五一广场自提点/,
    shown: /五一广场自提点/,
  },
  {
    name: 'the amount of coins',
    who: 'buyer',
    async lead(phone) {
      await phone.store({ phone: { model: 'iPhone' } })
      await phone.open('/packages/me/views/studyCoin/recharge/recharge')
      await phone.press('更多充值金额')
    },
    tap: /^98学币/,
    shown: /^立即付款：98元/,
  },
]

for (const { name, who, lead, tap, shown } of choosers) {
  test(`${name} counts also when the phone has put the app away meanwhile`, async ({ page, phone }) => {
    await phone.signInAs(who)
    await lead(phone)
    const chosen = phone.front.getByRole('button', { name: tap }).first()
    await expect(chosen).toBeVisible()
    // The reload drops everything held in memory, such as a callback of the page that asked.
    // `chosen` is a locator and is looked up anew at the click, so it finds the button of the
    // reloaded page.
    await page.reload()
    await chosen.click()
    await expect(phone.front.getByRole('button', { name: shown })).toBeVisible()
  })
}
