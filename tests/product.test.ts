/*
 * Tests a product's page from the learner's side: choosing an edition, cart and checkout, signing
 * in on the way, sharing, and what happens when answers come late or not at all. Much of it turns
 * on the order of events, so calls are held, delayed, aborted or rewritten by routes that are set
 * before the step that sends them. `hold` keeps one call waiting until the test lets it go;
 * `choice`, `pressInChoice` and `choose` work in the dialog for edition and quantity, whose
 * buttons share names with those of the page beneath. Fixed short waits come where something must
 * not happen, since there is no event to wait for then.
 */
import type { Route } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { ACTIVITY, endActivity } from './activities'
import { filmIn } from './films'
import { expect, late, Phone, test } from './phone'

const GOODS = '/packages/shop/pages/goods_details/index'
const CHECKOUT = '/packages/shop/pages/users/order_confirm/index'
const SEARCH = '/packages/shop/pages/goods_search/index'
const LOGIN = '/packages/shop/pages/users/login/index'

/** A book in several editions: one combination is sold out, another one isn't sold. */
const textbook = `${GOODS}?id=2001`

/** Keeps the next call to that address waiting. Returns what lets it go on, done once it is answered. */
async function hold(phone: Phone, address: string): Promise<() => Promise<unknown>> {
  // The promise runs its callback at once, so `go` is already the real resolver when `hold`
  // returns; the empty function only satisfies the compiler until then.
  let go = (): void => undefined
  const held = new Promise<void>((resolve) => (go = resolve))
  await phone.once(address, (route) => held.then(() => route.continue()))
  return () => {
    // The wait for the response is set up before the call is let go; the other way round a quick
    // answer could slip past it.
    const answered = phone.page.waitForResponse(address)
    go()
    return answered
  }
}

/** The choice of edition and quantity, which has the page's own buttons. */
const choice = (phone: Phone) => phone.front.getByRole('dialog', { name: '选择规格' })
/**
 * Names match by substring unless `exact` is set, so a short name could otherwise also find a
 * button with a longer one.
 */
const pressInChoice = (phone: Phone, name: string): Promise<void> => choice(phone).getByRole('button', { name, exact: true }).click()
const choose = (phone: Phone, value: string): Promise<void> => choice(phone).getByRole('radio', { name: value }).click()

/**
 * The same name is pressed twice: on the page it opens the choice, in the choice it confirms.
 * Waiting until the choice is hidden lets the caller go on with the page itself.
 */
async function addToCart(phone: Phone): Promise<void> {
  await phone.press('加入购物车')
  await pressInChoice(phone, '加入购物车')
  await expect(choice(phone)).toBeHidden()
}

/** At the login that a product's page has led to. */
async function signIn(phone: Phone, account: string): Promise<void> {
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  await phone.expectPage(GOODS)
}

test('from a banner to a book, and into the cart: a line for each edition', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  await phone.front.getByRole('button', { name: '活动1' }).press('Enter')
  await phone.expectPage(GOODS)
  const cart = phone.front.getByRole('button', { name: /^购物车/ })
  // Edition, pieces to add, and lines in the cart afterwards. One more 大字版 joins the line that is
  // there, so the count stays at 1; 口袋版 makes the second line.
  for (const [edition, pieces, lines] of [['大字版', 3, 1], ['大字版', 1, 1], ['口袋版', 1, 2]] as const) {
    await phone.press('加入购物车')
    await choose(phone, edition)
    // The quantity starts at 1, so three pieces take two presses and one piece takes none. The
    // check that follows would also notice a quantity left over from the round before.
    for (let more = 1; more < pieces; more++) await pressInChoice(phone, '增加')
    await expect(choice(phone).getByRole('textbox', { name: '数量' })).toHaveValue(String(pieces))
    const added = page.waitForRequest('**/store/postCartAdd')
    await pressInChoice(phone, '加入购物车')
    // `cartNum` is what this press adds, not what the cart then holds: the second round sends 1,
    // not 4.
    expect((await added).postDataJSON()).toMatchObject({ productId: 2001, cartNum: pieces, isNew: false })
    await expect(page.getByText('添加购物车成功')).toBeVisible()
    await expect(choice(phone)).toBeHidden()
    await expect(cart).toHaveText(`购物车 ${lines}`)
  }
})

for (const width of [320, 375])
  test(`on a screen of ${width} px a second press in the same place meets the same button`, async ({ page, phone }) => {
    await page.setViewportSize({ width, height: 700 })
    await phone.signInAs('learner')
    await phone.open(textbook)
    // The cart comes first because it leaves the learner on this page; buying leads on to the
    // checkout and has to be last.
    for (const [name, call] of [['加入购物车', '**/store/postCartAdd'], ['立即购买', '**/order/preOrderApi']] as const) {
      const pressed = (await phone.front.getByRole('button', { name, exact: true }).boundingBox())!
      // Taps the measured point rather than a locator. A locator would look for the button
      // wherever it has gone, and the test is about what lies under the same finger.
      const press = () => page.touchscreen.tap(pressed.x + pressed.width / 2, pressed.y + pressed.height / 2)
      await press()
      await expect(choice(phone)).toBeVisible()
      // It has come up, and another press isn't taken for a slip.
      await page.waitForTimeout(600)
      const now = (await choice(phone).getByRole('button', { name, exact: true }).boundingBox())!
      // The button in the choice has to cover the full width of the one pressed, give or take a
      // pixel: for one from 200 to 280 it must begin at 201 or before and end at 279 or after.
      expect(now.x).toBeLessThanOrEqual(pressed.x + 1)
      expect(now.x + now.width).toBeGreaterThanOrEqual(pressed.x + pressed.width - 1)
      // With 0 digits the two heights on the screen may differ by less than half a pixel.
      expect(now.y).toBeCloseTo(pressed.y, 0)
      const asked = page.waitForRequest(call)
      await press()
      await asked
      await expect(choice(phone)).toBeHidden()
    }
  })

test('an edition that is sold out, or not sold, can’t be bought', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(textbook)
  await phone.press('加入购物车')
  await choose(phone, '大字版')
  // 大字版 with 配题集 is the combination that is sold out. Buying is then not offered at all, while the
  // cart button stays and answers with a message.
  await choose(phone, '配题集')
  await expect(choice(phone).getByText('已售罄')).toBeVisible()
  await expect(choice(phone).getByRole('button', { name: '立即购买' })).toBeHidden()
  await pressInChoice(phone, '加入购物车')
  await expect(page.getByText('产品库存不足，请选择其它')).toBeVisible()
  await expect(choice(phone)).toBeHidden()
  await phone.press('加入购物车')
  await choose(phone, '口袋版')
  await pressInChoice(phone, '关闭')
  // 口袋版 gives no edition that is sold here, so the row still asks for a choice; with a valid one
  // it would begin with 已选择, as other tests rely on.
  await expect(phone.front.getByRole('button', { name: /^请选择/ })).toBeVisible()
})

test('a guest signs in to buy and returns to the product; however often they tap, it is one order', async ({ page, phone }) => {
  const { account } = await phone.personLike('learner')
  await phone.open(textbook)
  await phone.press('立即购买')
  await signIn(phone, account)

  const orders: unknown[] = []
  await page.route('**/order/preOrderApi', async (route) => {
    orders.push(route.request().postDataJSON())
    // The second's delay keeps the first order under way while the learner taps again. Without it
    // the checkout might be there before the second press.
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await phone.press('立即购买')
  await pressInChoice(phone, '立即购买')
  await expect(choice(phone)).toBeHidden()
  await phone.press('立即购买')
  // The second press shows that the order is being made and doesn't open the choice again.
  await expect(phone.front.getByRole('button', { name: '立即购买' }).locator('.spinner')).toBeVisible()
  await phone.expectPage(CHECKOUT)
  await expect(page).toHaveURL(/preOrderNo=\d+$/)
  // Comparing the whole list also proves the number of calls: a second order would be a second
  // entry.
  expect(orders).toEqual([{ preOrderType: 'buyNow', orderDetails: [{ attrValueId: expect.any(Number), productId: 2001, productNum: 1 }] }])
})

test('who signs in to buy finds what they had chosen, and what they had marked before', async ({ phone }) => {
  const { account } = await phone.personLike('owner')
  // The pencils are among their favourites.
  await phone.open(`${GOODS}?id=2102`)
  // A guest has no favourites, so the button starts unpressed. After the login the same button
  // must be pressed, which shows that the page has asked again for this member.
  await expect(phone.front.getByRole('button', { name: '收藏', pressed: false })).toBeAttached()
  await phone.front.getByRole('button', { name: /^数量/ }).click()
  await pressInChoice(phone, '增加')
  const recommended = phone.front.getByRole('heading', { name: '优品推荐' })
  await expect(recommended).toBeAttached()
  // Set only after the recommendations have come for the guest, so that it catches the call made
  // after signing in. Until `answer()` the old section must stay in place.
  const answer = await hold(phone, '**/store/getProductGood')
  await pressInChoice(phone, '立即购买')
  await signIn(phone, account)
  // Without it the page would be shorter, and the learner elsewhere on it.
  await expect(recommended).toBeAttached()
  await answer()
  // The choice is open again without a press, with the 2 that was set before the login.
  await expect(choice(phone).getByRole('textbox', { name: '数量' })).toHaveValue('2')
  await pressInChoice(phone, '关闭')
  await expect(choice(phone)).toBeHidden()
  await expect(phone.front.getByRole('button', { name: '收藏', pressed: true })).toBeVisible()
})

test('the coupons don’t push the rows below them down when they come after the product', async ({ page, phone }) => {
  const answer = await hold(phone, '**/misc/getCoupons?*')
  await phone.open(textbook)
  const row = phone.front.getByRole('button', { name: /^已选择/ })
  await expect(row).toBeVisible()
  // Measured while the coupons are still held back, so this is where the row stands without them.
  const before = await row.boundingBox()
  await answer()
  // The answer has arrived but may not be drawn yet; comparing at once could pass before anything
  // had a chance to move.
  await page.waitForTimeout(300)
  expect(await row.boundingBox()).toEqual(before)
})

test('on a slow line the coupons that came before the product show with it', async ({ page, phone }) => {
  await page.route('**/misc/getCoupons?*', late(1500))
  // The coupons are due a second before the product, at 1500 against 2500 ms, so they have to be
  // kept until there is a page to show them on.
  await page.route('**/store/getProductDetail?*', late(2500))
  await phone.open(textbook)
  await expect(phone.front.getByRole('button', { name: /^优惠券/ })).toBeVisible()
})

test('a refused quantity is shown again; the checkout doesn’t come over what the learner has gone to meanwhile', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(textbook)
  const pieces = choice(phone).getByRole('textbox', { name: '数量' })
  await phone.press('立即购买')
  await pieces.fill('999')
  await pressInChoice(phone, '立即购买')
  await expect(page.getByText('商品库存不足')).toBeVisible()
  await expect(choice(phone)).toBeHidden()
  await phone.press('立即购买')
  // The refused number is kept for correcting and not set back to 1. It has to be lowered by hand
  // before the next order can go through.
  await expect(pieces).toHaveValue('999')
  await pieces.fill('1')

  const answer = await hold(phone, '**/order/preOrderApi')
  await pressInChoice(phone, '立即购买')
  // Leaves while the order is still unanswered. Once it is answered, the checkout gets 300 ms to
  // appear wrongly, and the search must still be in front.
  await phone.press('搜索商品')
  await phone.expectPage(SEARCH)
  await answer()
  await page.waitForTimeout(300)
  await phone.expectPage(SEARCH)
})

test('a choice that was opened again stays open when the cart answers late', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(textbook)
  const answer = await hold(phone, '**/store/postCartAdd')
  await phone.press('加入购物车')
  await pressInChoice(phone, '加入购物车')
  // Pressing in the choice has closed it while the cart's call still waits. It is opened again
  // here, before the answer, so the late success must not close it a second time.
  await phone.front.getByRole('button', { name: /^已选择/ }).click()
  await answer()
  await expect(page.getByText('添加购物车成功')).toBeVisible()
  await expect(choice(phone)).toBeVisible()
})

// Which answers get lost, whether the cart can still be asked, and what each press is told. If it
// can, one press ends in success; if not, the first press reports a failure and the second finds
// the book already there.
for (const [answers, isCounted, told] of [
  ['the cart’s answer', true, ['添加购物车成功']],
  ['every answer for a while', false, ['请求失败', '未重复添加']],
] as const)
  test(`what is put into the cart is there once, though ${answers} gets lost`, async ({ page, phone }) => {
    await phone.signInAs('learner')
    await phone.open(textbook)
    let sent = 0
    let isLost = false
    await page.route('**/store/postCartAdd', async (route) => {
      sent++
      // `fetch` passes the call on to the server, so the book really is in the cart; only the
      // answer is thrown away by the `abort` below.
      await route.fetch()
      // Set before the abort, so that a question about the cart prompted by the failure is already
      // lost too.
      isLost = !isCounted
      await route.abort()
    })
    await page.route('**/order/getCart*', (route) => (isLost ? route.abort() : route.continue()))
    for (const text of told) {
      await addToCart(phone)
      await expect(page.getByText(text)).toBeVisible()
      // The line is back after the first message, so the second press can learn what the cart
      // holds. It must not send the book again: `sent` stays at 1.
      isLost = false
    }
    expect(sent).toBe(1)
    await expect(phone.front.getByRole('button', { name: /^购物车/ })).toHaveText('购物车 1')
  })

test('what hasn’t reached the cart can be put there again, also once something else is there', async ({ page, phone }) => {
  await phone.signInAs('learner')
  // Aborted without being fetched, so this first call has no effect on the server, unlike in the
  // test above.
  await phone.once('**/store/postCartAdd', (route) => route.abort())
  // The third round is the point: 2001 failed and 2002 has changed the cart since, yet 2001 must
  // really be added and not be taken for a repeat.
  for (const [id, text] of [[2001, '请求失败'], [2002, '添加购物车成功'], [2001, '添加购物车成功']] as const) {
    await phone.open(`${GOODS}?id=${id}`)
    await addToCart(phone)
    await expect(page.getByText(text)).toBeVisible()
  }
})

test('a product that failed under another page is there when the learner returns', async ({ page, phone }) => {
  let fail = (): void => undefined
  const held = new Promise<void>((resolve) => (fail = resolve))
  // Works like `hold`, but the call ends in a failure instead of going on.
  await phone.once('**/store/getProductDetail?*', (route) => held.then(() => route.abort()))
  await phone.open(textbook)
  await phone.press('搜索商品')
  await phone.expectPage(SEARCH)
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('getProductDetail'))
  fail()
  // The failure has to happen while the search is in front; going back earlier would test a
  // failure on the visible page instead. The product then appears without 重新加载 being pressed.
  await failed
  await phone.press('返回')
  await expect(phone.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
})

// Two kinds of failure: no answer at all, and an answer with status 502 whose body isn't JSON.
for (const [lost, answer] of [
  ['cut off', (route: Route) => route.abort()],
  ['answered by a gateway', (route: Route) => route.fulfill({ status: 502, body: 'Bad Gateway' })],
] as const)
  test(`a call that is ${lost} leaves the learner on the product’s page, which can be asked for again`, async ({ page, phone }) => {
    // The star at the end lets one pattern match a call with or without a query.
    const parts = ['getProductDetail', 'getReplyProduct', 'getReplyConfig', 'getProductGood'].map((name) => `**/store/${name}*`)
    for (const part of parts) await page.route(part, answer)
    await phone.open(textbook)
    await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
    // Time in which the page could wrongly send the learner away, before checking that it is still
    // the product's.
    await page.waitForTimeout(500)
    await phone.expectPage(GOODS)
    for (const part of parts) await page.unroute(part)
    await phone.press('重新加载')
    await expect(phone.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
    await expect(phone.front.getByRole('heading', { name: '用户评价(25)' })).toBeVisible()
    await expect(phone.front.getByRole('heading', { name: '优品推荐' })).toBeAttached()
    await expect(page).toHaveURL(/id=2001$/)
  })

test('what lost answers have left out of a product’s page is there when the learner returns', async ({ page, phone }) => {
  const calls = ['**/misc/getCoupons?*', '**/store/getReplyConfig?*']
  for (const call of calls) await page.route(call, (route) => route.abort())
  await phone.open(textbook)
  // Matches by substring, so this only says that the heading is there. The number in it needs the
  // lost answer, and is checked as 用户评价(25) after the return.
  await expect(phone.front.getByRole('heading', { name: '用户评价' })).toBeVisible()
  const coupons = phone.front.getByRole('button', { name: '优惠券：' })
  await expect(coupons).toHaveCount(0)
  for (const call of calls) await page.unroute(call)
  await phone.press('搜索商品')
  await phone.expectPage(SEARCH)
  await phone.press('返回')
  await expect(coupons).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: '用户评价(25)' })).toBeVisible()
})

test('a guest who doesn’t sign in for a product that only members may see is back where they came from', async ({ page, phone }) => {
  // The refusal is in the body; the response itself has status 200, the default of `fulfill`.
  await page.route('**/store/getProductDetail?*', (route) => route.fulfill({ json: { code: 410000, msg: '请登录' } }))
  await phone.open(SEARCH)
  await phone.front.locator('.recommend').getByRole('button', { name: '错题活页本' }).click()
  await phone.expectPage(LOGIN)
  await phone.press('关闭')
  // Closing the login leads past the product's page, which has nothing to show a guest, straight
  // to the search.
  await phone.expectPage(SEARCH)
})

test('a product whose pictures can’t be read says so, and the learner is back where they came from', async ({ page, phone }) => {
  await page.route('**/store/getProductDetail?*', async (route) => {
    const answer = await (await route.fetch()).json()
    // The list of pictures is JSON in a string. Curly quotes make it unreadable to a parser, while
    // the rest of the answer stays as the server gave it.
    answer.data.productInfo.sliderImage = '[“1.png”]'
    await route.fulfill({ json: answer })
  })
  await phone.open(SEARCH)
  await phone.front.locator('.recommend').getByRole('button', { name: '错题活页本' }).click()
  await expect(page.getByText('商品信息有误')).toBeVisible()
  await phone.expectPage(SEARCH)
})

test('a product without editions shows its quantity; back from the checkout the first press opens the choice again', async ({ page, phone }) => {
  await phone.signInAs('learner')
  // Nobody knows how good it is.
  await page.route('**/store/getReplyConfig?*', (route) => route.abort())
  await phone.open(`${GOODS}?id=2002`)
  await expect(phone.front.getByRole('button', { name: /^数量：\s*1本/ })).toBeVisible()
  // Without the answer about the reviews there is no share of good ones, so no percentage may
  // stand anywhere on the page.
  await expect(phone.front.getByText('%')).toHaveCount(0)
  await phone.press('立即购买')
  await pressInChoice(phone, '立即购买')
  await phone.expectPage(CHECKOUT)
  await phone.press('返回')
  await expect(choice(phone)).toBeHidden()
  // One press must be enough: the order made before the checkout may leave nothing behind that
  // still counts as under way and swallows it.
  await phone.press('加入购物车')
  await expect(choice(phone)).toBeVisible()
})

test('a film comes before the pictures, with the first of them as its cover', async ({ page, phone }) => {
  await phone.open(`${GOODS}?id=2004`)
  const pictures = phone.front.getByRole('img', { name: /^商品图片/ })
  await expect(pictures).toHaveCount(3)
  await phone.press('播放视频')
  await expect.poll(() => filmIn(page.locator('video'))).toBe('exercises')
  // Who returns doesn't find it playing.
  await phone.returnToApp()
  // Leaves time for the film to start again by mistake; `paused` read at once could be true just
  // before it does.
  await page.waitForTimeout(300)
  expect(await page.locator('video').evaluate((video: HTMLVideoElement) => video.paused)).toBe(true)
  await phone.front.getByText('查看图片').click()
  await expect(pictures.first()).toBeInViewport()
})

test('a shared link names the member, and who signs up after it belongs to them', async ({ browser, phone }) => {
  const { userId } = await phone.signInAs('learner')
  // They have it from somebody else's code.
  await phone.open(`${GOODS}?scene=${encodeURIComponent('id=2001&spread=10001')}`)
  await phone.press('分享')
  await phone.press('微信好友')
  const link = await phone.page.getByRole('link', { name: '在新窗口打开链接' }).getAttribute('href')
  // The link must carry the sharer's own number, not the 10001 that they came with.
  expect(new URL(link!).searchParams.get('spread')).toBe(String(userId))
  await phone.page.getByRole('button', { name: '发送' }).click()

  // A context of its own has its own storage, so the friend is a guest who shares nothing with the
  // first phone.
  const friend = new Phone(await (await browser.newContext()).newPage())
  await friend.store({ startFlag: true, protrolFlag: true })
  await friend.page.goto(link!)
  await expect(friend.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
  // A phone short of memory starts the app again.
  await friend.open(textbook)
  await friend.press('收藏')
  await friend.signUpThere()
  await friend.expectPage(GOODS)
  expect(await friend.stored('userInfo')).toMatchObject({ spreadPid: userId })
  await friend.page.context().close()
})

test('a scanned code tells the shop at once whose it was, unless a guest scans it', async ({ page, phone }) => {
  const told: unknown[] = []
  // Collects the body of each call that tells the shop, from the start on, so that one sent for
  // the guest would be seen as well.
  page.on('request', (request) => request.url().endsWith('/binding/spread') && told.push(request.postDataJSON()))
  const scan = async (promoter: number): Promise<void> => {
    await phone.open(`${GOODS}?scene=${encodeURIComponent(`id=2001&spread=${promoter}`)}`)
    await expect(phone.front.getByRole('heading', { name: '一级建造师通关教材' })).toBeVisible()
  }
  await scan(10001)
  await phone.signInAs('learner')
  await scan(10002)
  // Exactly one entry: the guest's scan of 10001 told nothing, and signing in didn't make up for
  // it. The number is a string because it is read from the address.
  expect(told).toEqual([{ spread: '10002' }])
})

test('a tab leads to its section, however late the one above it has come', async ({ page, phone }) => {
  let answer = (): void => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Stays in place for the whole test, but holds only until `answer()`: the promise is settled
  // from then on, and later calls, as for the product opened at the end, pass straight through.
  await page.route('**/store/getProductGood', (route) => held.then(() => route.continue()))
  await phone.open(textbook)
  const description = phone.front.getByRole('heading', { name: '产品详情' })
  await description.scrollIntoViewIfNeeded()
  const tabs = phone.front.getByRole('navigation')
  // While the recommendations are missing they have no tab either; it is there to click once the
  // answer has come.
  await expect(tabs.getByRole('button')).toHaveText(['商品', '评价', '详情'])
  answer()
  await tabs.getByRole('button', { name: '推荐' }).click()
  await expect(phone.front.getByRole('heading', { name: '优品推荐' })).toBeInViewport()
  await expect(tabs.getByRole('button', { name: '推荐' })).toHaveAttribute('aria-current', 'true')
  await expect
    .poll(async () => {
      const [section, row] = [await phone.front.locator('#recommended').boundingBox(), await tabs.boundingBox()]
      // The gap between the tabs' lower edge and the section's top: a row at 40 that is 44 high
      // and a section at 84 give 0. It is polled because scrolling takes time. Rounding can yield
      // -0, which `toBeCloseTo` accepts and `toBe` wouldn't.
      return Math.round(section!.y - row!.y - row!.height)
    })
    .toBeCloseTo(0)
  // Tapped once more, nothing moves.
  await tabs.getByRole('button', { name: '推荐' }).click()
  await page.waitForTimeout(300)
  await phone.front.locator('.page-scroller').evaluate((element) => element.scrollTo(0, 310))
  await expect(tabs.getByRole('button', { name: '商品' })).toHaveAttribute('aria-current', 'true')
  await phone.front.getByRole('button', { name: '初级会计实务随身记' }).click()
  await expect(phone.front.getByRole('heading', { name: '初级会计实务随身记' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '返回' })).toBeHidden()
})

test('the customer-service chat closes at once, whatever was opened in it', async ({ phone }) => {
  await phone.open(textbook)
  await phone.press('客服')
  const chat = phone.front.frameLocator('iframe')
  // A link followed inside the frame adds a step to the browser's history, so a plain step back
  // would only turn back the chat's page. One press of 返回 has to leave the chat altogether.
  await chat.getByRole('link').first().click()
  await expect(chat.getByRole('heading', { name: '考前冲刺月' })).toBeVisible()
  await phone.press('返回')
  // The short limit is part of the test: closing has to take less than 900 ms.
  await expect(phone.front).toHaveAttribute('data-page', GOODS, { timeout: 900 })
})

test('an activity that ends while it is looked at is offered no more by its product', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${GOODS}?id=7000120347`)
  await phone.press('参与砍价')
  await phone.expectPage(`${ACTIVITY}/goods_bargain_details/index`)
  // The activity ends while its own page covers the product's, so the product has to learn of it
  // on the return. Only the bargain goes; ordinary buying stays.
  await endActivity(phone, '2-2120347')
  await page.goBack()
  await phone.expectPage(GOODS)
  await expect(phone.front.getByRole('button', { name: '参与砍价' })).toBeHidden()
  await expect(phone.front.getByRole('button', { name: '立即购买' })).toBeVisible()
})
