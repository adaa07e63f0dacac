/*
 * Takes study materials from the list to the file: free ones are claimed, others bought through
 * the checkout, and after that the sheet offers downloads or the row's button changes. The list,
 * the sheet over it and the shop are answered separately, so several tests delay or fail one of
 * them and check that the sheet still belongs to the package tapped. Claiming needs a login, and a
 * guest is brought back to the list after it. Buttons are found through their row, as their labels
 * repeat from package to package.
 */
import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT } from './shopping'

const MATERIALS = '/packages/course/views/pagesCourse/pagesCourse'

const row = (phone: Phone, name: string): Locator => phone.front.getByRole('listitem').filter({ hasText: name })
const button = (phone: Phone, name: string): Locator => row(phone, name).getByRole('button')
const sheet = ({ page }: Phone): Locator => page.getByRole('dialog', { name: /^本套资料/ })

test('a guest claims free materials once they have signed in; some can’t be claimed', async ({ page, phone }) => {
  const { account } = await phone.personLike('owner')
  await phone.open()
  await phone.press('资料下载')
  await phone.expectPage(MATERIALS)
  await phone.press('我的资料')
  await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
  await phone.press('资料下载区')
  await phone.press('历年真题')
  await button(phone, '备考指南').click()
  await phone.logIn(account)
  await phone.expectPage(MATERIALS)
  await expect(button(phone, '《建设工程经济》近五年真题')).toBeVisible()

  await button(phone, '限100份').click()
  await expect(sheet(phone).getByRole('listitem')).toHaveCount(4)
  await expect(sheet(phone).getByRole('button', { name: '下载' })).toHaveCount(0)
  await sheet(phone).getByRole('button', { name: '免费领取' }).click()
  await expect(page.getByText('领取失败！')).toBeVisible()
  await expect(sheet(phone)).toBeHidden()
  // A failed claim leaves the row as it was, open to another try.
  await expect(button(phone, '限100份')).toHaveText('领取')

  await button(phone, '备考指南').click()
  await expect(sheet(phone)).toContainText('备考指南：正文')
  // Where the files lie doesn't come at first.
  await phone.once('**/getMaterialFiles?*', (route) => route.fulfill({ json: { code: 500, msg: '资料正在整理' } }))
  // The claim and the file list are two calls. The list fails here once, and the claim has to
  // count all the same.
  await sheet(phone).getByRole('button', { name: '免费领取' }).click()
  const card = page.getByRole('dialog', { name: '客服' })
  await expect(card).toContainText('领取成功')
  await card.getByRole('button', { name: '关闭' }).click()
  await phone.press('我的资料')
  await button(phone, '备考指南').click()
  await expect(sheet(phone).getByRole('button', { name: '下载' })).toHaveCount(3)
  // Listens before the tap, or the download could start unnoticed.
  const opened = page.waitForEvent('download')
  await sheet(phone).getByRole('listitem').filter({ hasText: '答案与解析' }).getByRole('button', { name: '下载' }).click()
  expect((await opened).suggestedFilename()).toBe('exercises.docx')
})

test('of two packages tapped quickly the one in the sheet is bought, and is there afterwards', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(MATERIALS)
  await phone.press('历年真题')
  const names = ['《建设工程经济》近五年真题', '《建设工程项目管理》近五年真题']
  await expect(button(phone, names[1]!)).toHaveText('购买')
  await page.evaluate((wanted) => {
    // Both clicks run inside the page without a pause. A Playwright click on the second row could
    // be held up by the first one's sheet.
    for (const name of wanted) [...document.querySelectorAll('li')].find((item) => item.innerText.includes(name))!.querySelector('button')!.click()
  }, names)
  // The sheet follows the later tap, and the checkout must name the same package and not the
  // other.
  await expect(sheet(phone)).toContainText(names[1]!)
  await sheet(phone).getByRole('button', { name: '立即购买' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText(names[1]!)).toBeVisible()
  await expect(phone.front.getByText(names[0]!)).toHaveCount(0)
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await page.goBack()
  await phone.expectPage(MATERIALS)
  await expect(button(phone, names[1]!)).toHaveText('查看')
  await expect(button(phone, names[0]!)).toHaveText('购买')
})

test('files that don’t come can be asked for again, and are never those of another package', async ({ phone }) => {
  await phone.signInAs('attendee')
  await phone.open(`${MATERIALS}?type=2`)
  await button(phone, '备考指南').click()
  // These files have to be there first; otherwise nothing of an earlier package could be left over
  // in the next sheet.
  await expect(sheet(phone)).toContainText('备考指南：正文')
  await sheet(phone).getByRole('button', { name: '关闭' }).click()
  await phone.once('**/getMaterialFiles?*', (route) => route.fulfill({ json: { code: 500, msg: '资料正在整理' } }))
  await button(phone, '近五年真题').click()
  await expect(sheet(phone)).toContainText('资料正在整理')
  await expect(sheet(phone)).not.toContainText('备考指南')
  // The failing route served one request, so this one reaches the service.
  await sheet(phone).getByRole('button', { name: '重新加载' }).click()
  await expect(sheet(phone)).toContainText('近五年真题：正文')
})

test('who closes the sheet while the shop is being asked isn’t taken to the checkout', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(MATERIALS)
  await button(phone, '思维导图').click()
  let answer = (): void => undefined
  // The promise runs its callback at once, so answer is the real release from here on and not the
  // empty function above.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/store/getProductDetail?*', (route) => held.then(() => route.continue()))
  await sheet(phone).getByRole('button', { name: '立即购买' }).click()
  await sheet(phone).getByRole('button', { name: '关闭' }).click()
  await expect(sheet(phone)).toBeHidden()
  // The price is asked for after the product detail, so once it has come the purchase has got past
  // the call that was held back.
  const priced = page.waitForResponse('**/preOrderApi')
  answer()
  await priced
  await page.waitForTimeout(500)
  await phone.expectPage(MATERIALS)
})

test('a branch that sells nothing online shows what materials cost, and no button', async ({ phone }) => {
  await phone.signInAs('branches')
  await phone.store({ orgDeptId: 901, lockOrgId: 901, curMajorId: 1502 })
  await phone.open(MATERIALS)
  await button(phone, '思维导图').click()
  await expect(sheet(phone)).toContainText('￥9')
  await expect(sheet(phone).getByRole('button', { name: /购买|领取/ })).toHaveCount(0)
})
