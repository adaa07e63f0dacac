import { PASSWORD } from '../demo/data/members'
import { expect, newNumber, Phone, test } from './phone'

const GOODS = '/packages/shop/pages/goods_details/index'
const CHECKOUT = '/packages/shop/pages/users/order_confirm/index'
const LOGIN = '/packages/shop/pages/users/login/index'

/** A book in several editions: one combination is sold out, another one isn't sold. */
const textbook = `${GOODS}?id=2001`

/** The choice of edition and quantity, which has the page's own buttons. */
const choice = (phone: Phone) => phone.front.getByRole('dialog', { name: '选择规格' })
const pressInChoice = (phone: Phone, name: string): Promise<void> => choice(phone).getByRole('button', { name, exact: true }).click()
const choose = (phone: Phone, value: string): Promise<void> => choice(phone).getByRole('radio', { name: value }).click()

test('from a banner to a book, and into the cart: a line for each edition', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  await phone.front.getByRole('button', { name: '活动1' }).press('Enter')
  await phone.expectPage(GOODS)
  const cart = phone.front.getByRole('button', { name: /^购物车/ })
  for (const [edition, pieces, lines] of [['大字版', 3, 1], ['大字版', 1, 1], ['口袋版', 1, 2]] as const) {
    await phone.press('加入购物车')
    await choose(phone, edition)
    for (let more = 1; more < pieces; more++) await pressInChoice(phone, '增加')
    await expect(choice(phone).getByRole('textbox', { name: '数量' })).toHaveValue(String(pieces))
    const added = page.waitForRequest('**/store/postCartAdd')
    await pressInChoice(phone, '加入购物车')
    expect((await added).postDataJSON()).toMatchObject({ productId: 2001, cartNum: pieces, isNew: false })
    await expect(page.getByText('添加购物车成功')).toBeVisible()
    await expect(choice(phone)).toBeHidden()
    await expect(cart).toHaveText(`购物车 ${lines}`)
  }
})

test('an edition that is sold out, or not sold, can’t be bought', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(textbook)
  await phone.press('加入购物车')
  await choose(phone, '大字版')
  await choose(phone, '配题集')
  await expect(choice(phone).getByText('已售罄')).toBeVisible()
  await expect(choice(phone).getByRole('button', { name: '立即购买' })).toBeHidden()
  await pressInChoice(phone, '加入购物车')
  await expect(page.getByText('产品库存不足，请选择其它')).toBeVisible()
  await phone.front.getByRole('button', { name: /^已选择：\s*大字版,配题集/ }).click()
  await choose(phone, '口袋版')
  await pressInChoice(phone, '关闭')
  await expect(phone.front.getByRole('button', { name: /^请选择/ })).toBeVisible()
})

test('a guest signs in to buy and returns to the product; however often they tap, it is one order', async ({ page, phone }) => {
  const { account } = await phone.personLike('learner')
  await phone.open(textbook)
  await phone.press('立即购买')
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  await phone.expectPage(GOODS)

  const orders: unknown[] = []
  await page.route('**/order/preOrderApi', async (route) => {
    orders.push(route.request().postDataJSON())
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await phone.press('立即购买')
  await pressInChoice(phone, '立即购买')
  await expect(choice(phone)).toBeHidden()
  await phone.press('立即购买')
  await phone.expectPage(CHECKOUT)
  await expect(page).toHaveURL(/preOrderNo=\d+$/)
  expect(orders).toEqual([{ preOrderType: 'buyNow', orderDetails: [{ attrValueId: expect.any(Number), productId: 2001, productNum: 1 }] }])
})

test('a shared link names the member, and who signs up with it belongs to them', async ({ browser, phone }) => {
  const { userId } = await phone.signInAs('learner')
  await phone.open(textbook)
  await phone.press('分享')
  await phone.press('微信好友')
  const link = await phone.page.getByRole('link', { name: '在新窗口打开链接' }).getAttribute('href')
  expect(new URL(link!).searchParams.get('spread')).toBe(String(userId))
  await phone.page.getByRole('button', { name: '发送' }).click()

  const friend = new Phone(await (await browser.newContext()).newPage())
  await friend.store({ startFlag: true, protrolFlag: true })
  await friend.page.goto(link!)
  await expect(friend.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
  await friend.press('收藏')
  await friend.press('使用手机号快捷登录/注册')
  const number = newNumber()
  await friend.front.getByPlaceholder('输入手机号码').fill(number)
  await friend.press('发送验证码')
  await expect(friend.page.getByText('验证码发送成功')).toBeVisible()
  await friend.front.getByPlaceholder('请输入验证码').fill(await friend.receiveCode(number))
  await friend.front.getByRole('checkbox').check()
  await friend.press('登录或注册')
  await friend.expectPage(GOODS)
  expect(await friend.stored('userInfo')).toMatchObject({ spreadPid: userId })
  await friend.page.context().close()
})

test('a scanned code tells the shop at once whose it was, unless a guest scans it', async ({ page, phone }) => {
  const told: unknown[] = []
  page.on('request', (request) => request.url().endsWith('/binding/spread') && told.push(request.postDataJSON()))
  const scan = async (promoter: number): Promise<void> => {
    await phone.open(`${GOODS}?scene=${encodeURIComponent(`id=2001&spread=${promoter}`)}`)
    await expect(phone.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
  }
  await scan(10001)
  await phone.signInAs('learner')
  await scan(10002)
  expect(told).toEqual([{ spread: '10002' }])
})

test('a tab leads to its section, however late the one above it has come', async ({ page, phone }) => {
  let answer = (): void => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/store/getProductGood', (route) => held.then(() => route.continue()))
  await phone.open(textbook)
  const description = phone.front.getByRole('heading', { name: '产品详情' })
  await description.scrollIntoViewIfNeeded()
  const tabs = phone.front.getByRole('navigation')
  await expect(tabs.getByRole('button')).toHaveText(['商品', '评价', '详情'])
  answer()
  await tabs.getByRole('button', { name: '推荐' }).click()
  await expect(phone.front.getByRole('heading', { name: '优品推荐' })).toBeInViewport()
  await expect(tabs.getByRole('button', { name: '推荐' })).toHaveAttribute('aria-current', 'true')
  await phone.front.getByRole('button', { name: '初级会计实务随身记' }).click()
  await expect(phone.front.getByRole('heading', { name: '初级会计实务随身记' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '返回' })).toBeHidden()
})

test('the customer-service chat closes at once, whatever was opened in it', async ({ phone }) => {
  await phone.open(textbook)
  await phone.press('客服')
  const chat = phone.front.frameLocator('iframe')
  await chat.getByRole('link').first().click()
  await expect(chat.getByRole('heading', { name: '考前冲刺月' })).toBeVisible()
  await phone.press('返回')
  await expect(phone.front).toHaveAttribute('data-page', GOODS, { timeout: 900 })
})
