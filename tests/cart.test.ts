import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, GOODS } from './shopping'

const CART = '/pages/order_addcart/order_addcart'

const line = (phone: Phone, name: string): Locator => phone.front.locator('article').filter({ hasText: name })
const quantity = (phone: Phone, name: string): Locator => line(phone, name).getByLabel('数量')
const tick = (phone: Phone, name: string): Locator => phone.front.getByLabel(`选择${name}`, { exact: true })
const total = (phone: Phone): Locator => phone.front.locator('footer .money-text')

/** Somebody with over a page of lines, one of them without an edition and one that is no longer sold. */
async function openCart({ phone, page }: { phone: Phone; page: Phone['page'] }): Promise<void> {
  await page.route('**/notice?*', (route) => route.fulfill({ json: { code: 200, data: 1 } }))
  await phone.signInAs('shopper')
  await phone.open(CART)
  await expect(phone.front.getByText('全选(22)')).toBeVisible()
}

test('what is unticked stays so, and what is ordered is what the cart shows, however quickly it was tapped', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.front.getByLabel('全选').uncheck()
  await tick(phone, '错题活页本').check()
  await tick(phone, '执业药师历年真题详解').check()
  await tick(phone, '执业药师历年真题详解').uncheck()
  await phone.front.getByRole('button', { name: '执业药师历年真题详解' }).click()
  await phone.expectPage(GOODS)
  await phone.front.getByRole('button', { name: /^购物车/ }).click()
  await phone.expectPage(CART)
  await expect(phone.front.getByText('全选(1)')).toBeVisible()
  await page.goBack()
  await phone.expectPage(GOODS)
  await page.goBack()
  await phone.expectPage(CART)
  await expect(phone.front.getByText('全选(1)')).toBeVisible()
  await phone.returnToApp()
  await page.reload()
  await expect(tick(phone, '执业药师历年真题详解')).not.toBeChecked()
  await expect(tick(phone, '错题活页本')).toBeChecked()

  // The first change takes its time: without waiting, it would be the one that counts.
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.continue(), 500), { times: 1 })
  const more = line(phone, '错题活页本').getByRole('button', { name: '增加' })
  for (let taps = 0; taps < 3; taps++) await more.click()
  await expect(quantity(phone, '错题活页本')).toHaveText('5')
  const sum = (await total(phone).innerText()).trim()
  expect(sum).toBe('￥99.50')
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('共5件商品')).toBeVisible()
  await expect(phone.front.getByText('商品总价：').locator('..')).toContainText(sum)
})

test('a refused quantity says why, goes back and orders nothing; an edition chosen anew can be bought', async ({ page, phone }) => {
  await openCart({ phone, page })
  const orders: string[] = []
  page.on('request', (request) => request.url().includes('preOrderApi') && orders.push(request.url()))
  const refusal = { code: 500, msg: '商品库存不足' }
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.fulfill({ json: refusal }), 500), { times: 1 })
  await line(phone, '错题活页本').getByRole('button', { name: '增加' }).click()
  await expect(quantity(phone, '错题活页本')).toHaveText('3')
  await phone.press('立即下单')
  await expect(page.getByText('商品库存不足')).toBeVisible()
  await expect(quantity(phone, '错题活页本')).toHaveText('2')
  expect(orders).toEqual([])

  await expect(tick(phone, '一级建造师通关教材').nth(1)).toBeDisabled()
  await phone.press('重选')
  const choice = phone.front.getByRole('dialog', { name: '选择规格' })
  await choice.getByRole('radio', { name: '口袋版' }).click()
  await choice.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('添加购物车成功')).toBeVisible()
  await expect(choice).toBeHidden()
  await expect(phone.front.getByText('全选(23)')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '重选' })).toHaveCount(0)
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
})

test('a second tap deletes nothing more; without any lines there is what others buy', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.front.getByLabel('全选').uncheck()
  await phone.press('管理')
  await tick(phone, '错题活页本').check()
  await phone.press('删除')
  await expect(line(phone, '错题活页本')).toHaveCount(0)
  await phone.press('删除')
  await expect(page.getByText('请选择产品')).toBeVisible()
  // Here also the line without an edition can be ticked.
  await phone.front.getByLabel('全选').check()
  await expect(phone.front.getByText('全选(22)')).toBeVisible()
  await phone.press('删除')
  await expect(phone.front.getByText('该商品已失效')).toBeVisible()
  await phone.press('清空')
  await expect(phone.front.getByText('购物车还是空的')).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: '热门推荐' })).toBeVisible()
  await expect(phone.front.getByText('购物数量 0')).toBeVisible()
})
