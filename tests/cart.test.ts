/*
 * Works through the shopper's cart up to the checkout: ticks that last, quantities, editions,
 * removals, and what happens when the server is slow, refuses or knows more than the page.
 * openCart brings each test to the same start, from which the later counts and sums follow. Routes
 * then delay, lose or change single answers while the test keeps tapping. The common rule is that
 * an order holds what the cart shows, and that a cart which turns out different is shown again
 * before anything is ordered.
 */
import type { Locator, Route } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, GOODS } from './shopping'

const CART = '/pages/order_addcart/order_addcart'

const line = (phone: Phone, name: string): Locator => phone.front.locator('article').filter({ hasText: name })
const quantity = (phone: Phone, name: string): Locator => line(phone, name).getByLabel('数量')
/**
 * The label has to match in full, as the quantity and the buttons of a line are found by other
 * means within its article.
 */
const tick = (phone: Phone, name: string): Locator => phone.front.getByLabel(`选择${name}`, { exact: true })
const total = (phone: Phone): Locator => phone.front.locator('footer .money-text')

/** Somebody with over a page of lines, one of them without an edition and one that is no longer sold. */
async function openCart({ phone, page }: { phone: Phone; page: Phone['page'] }): Promise<void> {
  await page.route('**/notice?*', (route) => route.fulfill({ json: { code: 200, data: 1 } }))
  await phone.signInAs('shopper')
  await phone.open(CART)
  // Waiting for the count makes sure the cart has been read. The 22 are the lines that can be
  // ticked, and the counts 21 and 23 further on start from it.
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
  // The cart is opened a second time from the product, and then the older one is reached by going
  // back. Both must show the one remaining tick.
  await expect(phone.front.getByText('全选(1)')).toBeVisible()
  await page.goBack()
  await phone.expectPage(GOODS)
  await page.goBack()
  await phone.expectPage(CART)
  await expect(phone.front.getByText('全选(1)')).toBeVisible()
  await phone.returnToApp()
  // Another window, as after a restart.
  await page.evaluate(() => sessionStorage.removeItem('cartTicks'))
  // A new window has a session storage of its own, so the tick it shows must come from somewhere
  // that outlives the session.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await expect(other.getByText('全选(1)')).toBeVisible()
  await other.close()
  await page.reload()
  await expect(tick(phone, '执业药师历年真题详解')).not.toBeChecked()
  await expect(tick(phone, '错题活页本')).toBeChecked()

  // The first change takes its time: without waiting, it would be the one that counts.
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.continue(), 500), { times: 1 })
  const more = line(phone, '错题活页本').getByRole('button', { name: '增加' })
  // Three quick taps on a line of 2 make 5, while the first change is still on its way.
  for (let taps = 0; taps < 3; taps++) await more.click()
  await expect(quantity(phone, '错题活页本')).toHaveText('5')
  const sum = (await total(phone).innerText()).trim()
  // Five pieces at 19.90 each. The same text is looked for at the checkout, so cart and order are
  // held to one sum.
  expect(sum).toBe('￥99.50')
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('共5件商品')).toBeVisible()
  await expect(phone.front.getByText('商品总价：').locator('..')).toContainText(sum)
})

test('a refused quantity says why, goes back and orders nothing; an edition chosen anew can be bought', async ({ page, phone }) => {
  await openCart({ phone, page })
  const orders: string[] = []
  // Collects the attempts to order, so that their absence can be proved after the refusal.
  page.on('request', (request) => request.url().includes('preOrderApi') && orders.push(request.url()))
  const refusal = { code: 500, msg: '商品库存不足' }
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.fulfill({ json: refusal }), 500), { times: 1 })
  await line(phone, '错题活页本').getByRole('button', { name: '增加' }).click()
  // The new number shows at once, before the server has answered. The order is tapped within that
  // half second and must wait for the refusal, which brings the 3 back to 2.
  await expect(quantity(phone, '错题活页本')).toHaveText('3')
  await phone.press('立即下单')
  await expect(page.getByText('商品库存不足')).toBeVisible()
  await expect(quantity(phone, '错题活页本')).toHaveText('2')
  expect(orders).toEqual([])

  // The same book has two lines; the second is the one without an edition, which can't be ticked
  // for an order.
  await expect(tick(phone, '一级建造师通关教材').nth(1)).toBeDisabled()
  await phone.press('重选')
  const choice = phone.front.getByRole('dialog', { name: '选择规格' })
  await choice.getByRole('radio', { name: '口袋版' }).click()
  await choice.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('添加购物车成功')).toBeVisible()
  await expect(choice).toBeHidden()
  // With its edition chosen the line can be ticked as well: 22 and 1 make 23.
  await expect(phone.front.getByText('全选(23)')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '重选' })).toHaveCount(0)
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
})

test('a second tap deletes nothing more; without any lines there is what others buy', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.press('管理')
  // Managing starts with nothing ticked, whatever was ticked for ordering, so a deletion takes
  // only what is chosen here.
  await expect(phone.front.getByText('全选(0)')).toBeVisible()
  await tick(phone, '错题活页本').check()
  await phone.press('删除')
  await expect(line(phone, '错题活页本')).toHaveCount(0)
  // With the ticked line gone nothing is chosen, and the second tap must ask for a choice instead
  // of removing another line.
  await phone.press('删除')
  await expect(page.getByText('请选择产品')).toBeVisible()
  await phone.press('取消')
  await expect(phone.front.getByText('全选(21)')).toBeVisible()
  await phone.press('管理')
  // Here also the line without an edition can be ticked.
  await phone.front.getByLabel('全选').check()
  await expect(phone.front.getByText('全选(22)')).toBeVisible()
  await phone.press('删除')
  // 全选 does not reach the line that is no longer sold, so it is left over and needs 清空.
  await expect(phone.front.getByText('该商品已失效')).toBeVisible()
  await phone.press('清空')
  await expect(phone.front.getByText('购物车还是空的')).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: '热门推荐' })).toBeVisible()
  await expect(phone.front.getByText('购物数量 0')).toBeVisible()
})

test('an edition chosen anew, and a removal, whose answers got lost end as if they had come', async ({ page, phone }) => {
  await openCart({ phone, page })
  for (const call of ['getResetCart', 'cartDel']) {
    await page.route(`**/order/${call}`, async (route) => {
      // The server carries out the call, but the page sees it fail. The page therefore has to find
      // out for itself that the change was made, and must not report 请求失败.
      await route.fetch()
      await route.abort()
    })
  }
  await phone.press('重选')
  const choice = phone.front.getByRole('dialog', { name: '选择规格' })
  await choice.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('添加购物车成功')).toBeVisible()
  await expect(choice).toBeHidden()
  await expect(phone.front.getByRole('button', { name: '重选' })).toHaveCount(0)
  await phone.press('管理')
  await phone.front.getByLabel('全选').check()
  await phone.press('删除')
  await expect(phone.front.getByText('该商品已失效')).toBeVisible()
  await expect(page.getByText('请求失败')).toHaveCount(0)
})

/** A call that takes its time. */
const late = (ms: number) => (route: Route): void => void setTimeout(() => void route.continue(), ms)

test('what has changed since the cart was read is shown before it is ordered, also on a slow line', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.front.getByLabel('全选').uncheck()
  await tick(phone, '错题活页本').check()
  await phone.front.getByRole('button', { name: '错题活页本' }).click()
  await phone.expectPage(GOODS)
  await phone.press('加入购物车')
  const choice = phone.front.getByRole('dialog', { name: '选择规格' })
  await choice.getByRole('radio', { name: '草绿' }).click()
  await choice.getByRole('button', { name: '增加' }).click()
  await choice.getByRole('button', { name: '加入购物车' }).click()
  await expect(page.getByText('添加购物车成功')).toBeVisible()

  const list = '**/order/getCartList*isValid=true*'
  // The list takes a second, so the order is tapped while the cart still shows the state from
  // before the purchase.
  await page.route(list, late(1000))
  await page.goBack()
  await phone.expectPage(CART)
  await phone.press('立即下单')
  await expect(page.getByText('购物车有变化，请核对后再下单')).toBeVisible()
  // 2 were in the cart, and 2 of the same edition were added on the product's page.
  await expect(quantity(phone, '错题活页本')).toHaveText('4')
  await phone.expectPage(CART)

  // Where the cart can't be read nothing is ordered; the next tap asks again.
  await page.unroute(list)
  await page.route(list, (route) => route.fulfill({ status: 502 }))
  // Set up before returning to the app, which is what makes the page read the cart again and meet
  // the 502.
  const lost = page.waitForResponse(list)
  await phone.returnToApp()
  await lost
  await phone.press('立即下单')
  await expect(page.getByText('系统错误').or(page.getByText('请求失败'))).toBeVisible()
  await page.unroute(list)
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('共4件商品')).toBeVisible()
})

test('a cart that is opened again while a number is on its way shows what will be ordered', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.front.getByLabel('全选').uncheck()
  await tick(phone, '错题活页本').check()
  await phone.front.getByRole('button', { name: '错题活页本' }).click()
  await phone.expectPage(GOODS)
  // The name must begin with 购物车, which leaves out the button 加入购物车.
  const toCart = phone.front.getByRole('button', { name: /^购物车/ })
  await toCart.click()
  await phone.expectPage(CART)
  await page.route('**/changeCartNum', late(800))
  const more = line(phone, '错题活页本').getByRole('button', { name: '增加' })
  for (let taps = 0; taps < 3; taps++) await more.click()
  // Leaves with changes still on their way. The cart opened next must count them in and show 5,
  // not the 2 it began with or a number in between.
  await page.goBack()
  await toCart.click()
  await phone.expectPage(CART)
  await expect(quantity(phone, '错题活页本')).toHaveText('5')
  await phone.press('立即下单')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('共5件商品')).toBeVisible()
})

test('a line that another phone has removed, or of which too few are left, can be seen after the refusal', async ({ page, phone }) => {
  await openCart({ phone, page })
  await phone.front.getByLabel('全选').uncheck()
  await tick(phone, '错题活页本').check()
  await tick(phone, '执业药师历年真题详解').check()
  // With the phone's own token the direct requests act for the same account, while the page learns
  // nothing of them.
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  const { data } = await (await page.request.get('/api-shop/front/order/getCartList?page=1&limit=50&isValid=true', { headers })).json()
  const gone = data.list.find(({ storeName }: { storeName: string }) => storeName === '错题活页本')
  await page.request.post('/api-shop/front/order/cartDel', { headers, data: { ids: [gone.id] } })
  await phone.press('立即下单')
  await expect(page.getByText('购物车商品不存在')).toBeVisible()
  await expect(line(phone, '错题活页本')).toHaveCount(0)

  // One order is refused for lack of stock. The list is altered as well, so that reading it after
  // the refusal shows the reason.
  await page.route('**/order/preOrderApi', (route) => route.fulfill({ json: { code: 500, msg: '商品库存不足' } }), { times: 1 })
  await page.route('**/order/getCartList*isValid=true*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // Only this row is changed, to 3 wanted with 2 in stock, which has to appear as 仅剩2件.
    for (const row of answer.data.list) if (row.storeName === '执业药师历年真题详解') Object.assign(row, { cartNum: 3, stock: 2 })
    await route.fulfill({ response, json: answer })
  })
  await phone.press('立即下单')
  await expect(line(phone, '执业药师历年真题详解').getByText('仅剩2件')).toBeVisible()
})
