/*
 * Checks how the app offers, installs and refuses a new version. `openOldApp` stores version 1.0.9
 * and starts the app until the offer shows, and the stored `phone` later tells which version the
 * app takes itself for. Routes that change the school's answer must be set before it, because the
 * start itself asks `checkUpdate`.
 */
import { expect, test, type Phone } from './phone'

/** Only a start that knows its school in time looks for a new version, so a busy machine may need another one. */
const expectOffer = (phone: Phone) =>
  expect(async () => {
    await phone.open()
    await expect(offer(phone)).toContainText('1.1.0')
  }).toPass()

/** The demo school has a patch for this one version. */
async function openOldApp(phone: Phone): Promise<void> {
  await phone.store({ phone: { version: '1.0.9', versionCode: 109 } })
  await expectOffer(phone)
}

const offer = (phone: Phone) => phone.page.getByRole('dialog', { name: '发现新版本' })
const press = (phone: Phone, name: string) => phone.page.getByRole('button', { name }).click()

test('a patch is installed, and the app starts again as the new version', async ({ page, phone }) => {
  await openOldApp(phone)
  // Awaited from before the click, or a quick restart could be over before anyone listens for it.
  const restarted = page.waitForEvent('load')
  await press(phone, '立即更新')
  await restarted
  expect(await phone.stored('phone')).toMatchObject({ version: '1.1.0', versionCode: 110 })
  const answer = await page.waitForResponse('**/checkUpdate?*')
  expect((await answer.json()).data.update).toBe(false)
  expect(new URL(answer.url()).searchParams.get('name')).toBe('Kestrom教育')
})

for (const [name, from] of [
  ['isn’t the announced one', { wgtUrl: '/static/update/1.1.0.wgt', wgtSha256: 'f0'.repeat(32) }],
  ['comes from anywhere', { wgtUrl: 'http://127.0.0.1:9/1.1.0.wgt' }],
] as const)
  test(`a patch that ${name} isn’t installed, nor offered again by itself`, async ({ page, phone }) => {
    // Both cases get the same file. The header lets any origin read it, so the failure isn't
    // merely the browser blocking a foreign address.
    await page.route('**/1.1.0.wgt', (route) => route.fulfill({ body: 'study-app 1.1.0\n', headers: { 'access-control-allow-origin': '*' } }))
    await page.route('**/checkUpdate?*', (route) => route.fulfill({ json: { code: 200, data: { update: true, versionCode: '110', ...from } } }))
    await openOldApp(phone)
    await press(phone, '立即更新')
    await expect(page.getByText('更新失败')).toBeVisible()
    expect(await phone.stored('phone')).toMatchObject({ versionCode: 109 })
    const asked = page.waitForResponse('**/checkUpdate?*')
    await phone.open()
    await asked
    // A count of 0 is true at once, so the app first gets its answer and 300 ms in which a dialog
    // could appear.
    await page.waitForTimeout(300)
    await expect(offer(phone)).toHaveCount(0)
    await phone.open('/packages/me/pages/setting/setting')
    await phone.front.getByRole('button', { name: '版本更新' }).click()
    await expect(offer(phone)).toBeVisible()
  })

test('a closed offer comes back with the next start only', async ({ phone }) => {
  await openOldApp(phone)
  await press(phone, '关闭')
  await expect(offer(phone)).toBeHidden()
  // The stored version is still the old one, so a plain start is enough to bring the offer back.
  await expectOffer(phone)
})

test('a whole package goes to the phone’s installer, whose refusal is shown', async ({ page, phone }) => {
  // With `pkgUrl` present the installer is asked, although a `wgtUrl` is given too. No version
  // name is sent: the 1.1.0 that `openOldApp` waits for has to come from `versionCode` 110.
  await page.route('**/checkUpdate?*', (route) =>
    route.fulfill({ json: { code: 200, data: { update: true, pkgUrl: '/static/images/poster.png', wgtUrl: '/none', versionCode: '110' } } }),
  )
  await openOldApp(phone)
  await press(phone, '立即更新')
  await press(phone, '拒绝安装包')
  await expect(page.getByRole('dialog', { name: '提示' })).toBeVisible()
  await phone.answer('确定')
  await expect(offer(phone)).toBeVisible()
})
