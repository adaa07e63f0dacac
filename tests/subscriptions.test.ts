/*
 * Follows subscriptions to exam reminders, where a province decides which kinds are offered. The
 * outcome set for `place` has to be stored before the page opens, because it settles whether the
 * phone's location can supply the province. The tests then differ in where the province comes
 * from: the learner's choice, the location, or the learner's own record.
 */
import { expect, test } from './phone'

const SUBSCRIPTION = '/packages/home/pages/subscription/subscription'

test('a member chooses a province and subscribes; what the school or the phone refuses is no success', async ({ page, phone }) => {
  await phone.store({ phone: { outcomes: { place: 'refused' } } })
  await phone.signInAs('learner')
  await phone.open(SUBSCRIPTION)
  await expect(phone.front.getByRole('button', { name: '请选择' })).toBeVisible()
  await phone.press('选择地区')
  await phone.front.getByRole('button', { name: '湖南' }).last().click()
  await phone.expectPage(SUBSCRIPTION)
  const kind = (name: string) => phone.front.getByRole('article').filter({ hasText: name })
  const subscribe = (name: string) => kind(name).getByRole('button', { name: '立即订阅' }).click()

  await subscribe('报名开始提醒')
  // `exact` is needed because 允许 is also part of 不允许, the button that declines.
  await page.getByRole('button', { name: '允许', exact: true }).click()
  await expect(page.getByText('订阅成功')).toBeVisible()
  // The notice must be gone before the next attempts, or the later check that no success is
  // announced would meet this one.
  await expect(page.getByText('订阅成功')).toBeHidden()

  await subscribe('准考证打印提醒')
  await page.getByRole('button', { name: '不允许' }).click()
  // Declining the phone's prompt still takes the kind off this list, and it turns up under 已订阅消息
  // at the end.
  await expect(kind('准考证打印提醒')).toHaveCount(0)

  await subscribe('补考安排提醒')
  await expect(page.getByText('该提醒暂未开放订阅')).toBeVisible()
  // For a kind the school does not offer yet, the phone's prompt must not be left open.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('订阅成功')).toHaveCount(0)

  await phone.press('已订阅消息')
  await expect(phone.front.getByRole('article')).toHaveText([/报名开始提醒\s*已订阅/, /准考证打印提醒\s*已订阅/])
})

test('where the phone is serves members while no province is chosen, and for that page alone', async ({ page, phone }) => {
  const located: string[] = []
  page.on('request', (request) => request.url().includes('getAddressInfo') && located.push(request.url()))
  await phone.store({ phone: { outcomes: { place: '30.6,114.3' } } })
  await phone.open(SUBSCRIPTION)
  await phone.expectPage('/packages/shop/pages/users/login/index')
  // Before the login the page must not have asked where the phone is; the listener was set up
  // ahead of `open` to catch even an early request.
  expect(located).toEqual([])
  await phone.logIn((await phone.personLike('learner')).account)
  await phone.expectPage(SUBSCRIPTION)
  await expect(phone.front.getByRole('button', { name: '湖北省' })).toBeVisible()
  await expect(phone.front.getByRole('article')).toHaveCount(6)
  // The province found by location serves this page but is not stored as `adress`, which would
  // carry it to other pages.
  expect(await phone.stored('adress')).toBeFalsy()
})

test('a self-study learner is reminded of the exams of their own province, wherever they have looked, until they choose another', async ({ phone }) => {
  await phone.signInAs('selfStudy')
  // 广东 is stored as the province last looked at, yet the page has to open with 湖南.
  await phone.store({ adress: { label: '广东', value: 44 } })
  await phone.open(SUBSCRIPTION)
  await phone.press('湖南')
  await phone.front.getByRole('button', { name: '湖北' }).click()
  await expect(phone.front.getByRole('button', { name: '湖北' })).toBeVisible()
  await expect(phone.front.getByRole('article')).toHaveCount(6)
})
