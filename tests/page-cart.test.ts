/*
 * These journeys use the shop's pages where a list of goods and a cart share the screen. They
 * check that the count on a product's button, the icon, the panel and the total agree with each
 * other and with what is ordered. Routes on single calls delay, drop or replace the shop's
 * answers, to show what the page tells a learner when these come late or not at all. The cart
 * belongs to the account, so a journey signs in first, except for the guest, who does so halfway.
 */
import { choice, payByWechat } from './activities'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, SHOP } from './shopping'

const TEMPLATE = `${SHOP}/goods_cate/components`

const product = (phone: Phone, name: string) => phone.front.getByRole('article').filter({ hasText: name })
const cart = (phone: Phone) => phone.front.getByRole('dialog', { name: '购物车' })
const line = (phone: Phone, name: string) => cart(phone).getByRole('listitem').filter({ hasText: name })
/**
 * The pattern is tied to the start of the name, or the 加入购物车 buttons of the products could match
 * as well.
 */
const icon = (phone: Phone) => phone.front.getByRole('button', { name: /^购物车，/ }).first()
const total = (phone: Phone) => phone.front.locator('.cart-bar .money-text').first()

test('from the banner that stays to a category, down to its last book, and an edition into the cart', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  await phone.front.getByRole('button', { name: '活动3' }).press('Enter')
  await phone.expectPage(`${TEMPLATE}/optimization`)
  await phone.press('职业资格')
  await expect(product(phone, '教师资格证')).toBeVisible()
  await expect(product(phone, '一级建造师')).toHaveCount(0)
  await phone.press('全部')
  await expect(product(phone, '一级建造师')).toBeVisible()
  // Brings the end of the list into view again and again, so that further parts load, until the
  // closing words are visible. The loop has no limit of its own; if the words never came, the
  // test's timeout would end it.
  for (const end = phone.front.getByText('😕人家是有底线的~~'); !(await end.isVisible()); ) await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect(phone.front.getByRole('article')).toHaveCount(24)
  await expect(product(phone, '劳动关系协调员')).toContainText('已售罄')

  await phone.press('精讲教材')
  // The button's name gains the number of pieces, such as 加入购物车1, so only its beginning is fixed.
  const add = product(phone, '一级建造师').getByRole('button', { name: /^加入购物车/ })
  for (const [pieces, isLost] of [[1, false], [2, true]] as const) {
    await add.click()
    await choice(phone).getByRole('radio', { name: '口袋版' }).click()
    await choice(phone).getByRole('radio', { name: '单本' }).click()
    if (isLost) {
      await page.route('**/store/postCartAdd', async (route) => {
        // The shop receives the request and does its work, but the page never sees the answer. The
        // piece is in the cart all the same, so the page has to report success and show 2 pieces
        // and ￥78.00; a blind second request would make it 3.
        await route.fetch()
        await route.abort()
      })
    }
    await choice(phone).getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('添加购物车成功')).toBeVisible()
    await expect(add).toHaveText(`加入购物车${pieces}`)
    await expect(icon(phone)).toHaveText(String(pieces))
    await expect(total(phone)).toHaveText(`￥${39 * pieces}.00`)
    // The message must be gone before the next round, which would otherwise take the old one for
    // its own.
    await expect(page.getByText('添加购物车成功')).toBeHidden()
  }
})

test('what the panel shows is what is ordered, and once paid it is gone', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${TEMPLATE}/optimization`)
  await phone.press('去结算')
  await expect(page.getByText('请选择产品')).toBeVisible()
  await phone.press('随身速记')
  await product(phone, '随身记').getByRole('button', { name: '加入购物车' }).click()
  await choice(phone).getByRole('button', { name: '确定' }).click()
  await expect(icon(phone)).toHaveText('1')
  await icon(phone).click()
  // Only the first change is held back, for half a second, while further taps follow. One piece
  // and three taps make the 4 that checkout has to show, so no tap may be lost on the way.
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.continue(), 500), { times: 1 })
  for (let taps = 0; taps < 3; taps++) await line(phone, '随身记').getByRole('button', { name: '增加' }).click()
  await cart(phone).getByRole('button', { name: '去结算' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('共4件商品')).toBeVisible()
  await payByWechat(phone)
  await page.goBack()
  await phone.expectPage(`${TEMPLATE}/optimization`)
  await expect(icon(phone)).toHaveText('0')
  await phone.press('去结算')
  await expect(page.getByText('请选择产品')).toBeVisible()
})

test('a line without its edition is left out; the last piece takes its line along, and the list keeps its place', async ({ page, phone }) => {
  await phone.signInAs('shopper')
  await phone.open(`${TEMPLATE}/optimization`)
  await product(phone, '法律职业资格').scrollIntoViewIfNeeded()
  await icon(phone).click()
  // One line has lost its edition. It stays in the panel with this hint but is not among the 33
  // pieces ordered below.
  await expect(cart(phone).getByText('请重新选择商品规格')).toHaveCount(1)
  await cart(phone).getByRole('button', { name: '去结算' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText(/共33件商品/)).toBeVisible()
  await page.goBack()
  await phone.expectPage(`${TEMPLATE}/optimization`)

  const products = phone.front.locator('.products')
  // Read after the return from checkout: above 100 means that the list has kept its place there
  // too, and the value is compared once more after the panel closes.
  const place = await products.evaluate(({ scrollTop }) => scrollTop)
  expect(place).toBeGreaterThan(100)
  await icon(phone).click()
  const quantities: unknown[] = []
  // Records each change of quantity that is sent. Taking away the last piece has to remove the
  // line and must not send a new quantity, so this stays empty.
  page.on('request', (request) => request.url().includes('changeCartNum') && quantities.push(request.postDataJSON()))
  await line(phone, '法律职业资格历年真题详解').getByRole('button', { name: '减少' }).click()
  await expect(cart(phone)).toBeHidden()
  // exact matters here, because a name such as 加入购物车1 would match by part although a piece was
  // left.
  await expect(product(phone, '法律职业资格').getByRole('button', { name: '加入购物车', exact: true })).toBeVisible()
  expect(await products.evaluate(({ scrollTop }) => scrollTop)).toBe(place)
  expect(quantities).toEqual([])
})

test('a guest who wants something signs in, and finds their cart on the same page', async ({ phone }) => {
  await phone.follow('商品分类三')
  await product(phone, '一级建造师').getByRole('button', { name: '选规格' }).click()
  await phone.logIn((await phone.personLike('shopper')).account)
  await phone.expectPage(`${TEMPLATE}/fresh`)
  // One more piece is in the cart, of an edition that is gone.
  await expect(icon(phone)).toHaveText('34')
  // The icon counts all 34 pieces, while the button counts the 33 that can be ordered.
  await expect(phone.front.getByRole('button', { name: '结算（33）' })).toBeVisible()
})

test('the list behind the panel follows the last taps, however late the shop hears of them', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${TEMPLATE}/optimization`)
  await phone.press('随身速记')
  const add = product(phone, '随身记').getByRole('button', { name: /^加入购物车/ })
  await add.click()
  await choice(phone).getByRole('button', { name: '确定' }).click()
  await expect(add).toHaveText('加入购物车1')
  // Each change now reaches the shop a second late. The panel is closed before that, and the
  // button in the list still has to arrive at 2.
  await page.route('**/changeCartNum', (route) => setTimeout(() => void route.continue(), 1000))
  await icon(phone).click()
  await line(phone, '随身记').getByRole('button', { name: '增加' }).click()
  // With the panel open, going back closes it and leaves the page where it is.
  await page.goBack()
  await expect(cart(phone)).toBeHidden()
  await expect(add).toHaveText('加入购物车2')
})

test('a cart that has not been heard of is not called empty, and can be ordered once it is there', async ({ page, phone }) => {
  await phone.signInAs('shopper')
  // The answer is a failure and not even JSON, so the page knows nothing about the cart. It must
  // then say 请求失败 instead of 请选择产品, and show dashes for the total instead of a zero.
  await page.route('**/getCartList?*', (route) => route.fulfill({ status: 502, body: '<h1>Bad Gateway</h1>' }))
  await phone.open(`${TEMPLATE}/optimization`)
  await expect(product(phone, '一级建造师')).toBeVisible()
  await phone.press('去结算')
  await expect(page.getByText('请求失败')).toBeVisible()
  await expect(total(phone)).toHaveText('￥--')
  await page.unroute('**/getCartList?*')
  // The page is not reloaded, so this press has to fetch the cart anew before it can lead to
  // checkout.
  await phone.press('去结算')
  await phone.expectPage(CHECKOUT)
})
