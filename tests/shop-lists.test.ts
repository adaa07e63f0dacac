/*
 * Covers the shop's lists: the coupons of a product, favourites, search and reviews. The small
 * locator functions at the top are evaluated anew at each use, so they follow a list as it grows,
 * shrinks or changes its kind. Tests go in as a visitor would and then compare the number of rows
 * or their text. Calls are held or aborted by routes where a slow or lost answer is the point. The
 * reviews rest on a page size of 20, which the products were chosen around.
 */
import type { Locator } from '@playwright/test'
import { expect, test, textOf, type Phone } from './phone'

const SHOP = '/packages/shop/pages'
const PRODUCT = `${SHOP}/goods_details/index`
const FAVOURITES = `${SHOP}/users/user_goods_collection/index`
const REVIEWS = `${SHOP}/users/goods_comment_list/index`
const LOGIN = `${SHOP}/users/login/index`

/** A book with 25 reviews and with coupons of every kind. */
const BOOK = 2001

const hotProducts = (phone: Phone): Locator => phone.front.locator('.recommend').getByRole('button')
const reviews = (phone: Phone): Locator => phone.front.locator('.user-evaluation')
const found = (phone: Phone): Locator => phone.front.locator('.good-list').getByRole('button')

/**
 * The page scrolls inside its own element, not the window, so the window's scroll position would
 * change nothing. Reaching the bottom is what brings the next reviews.
 */
const toBottom = (phone: Phone) =>
  phone.front.locator('.page-scroller').evaluate((element) => element.scrollTo(0, element.scrollHeight))

/**
 * Replaces what the field holds, so an empty string clears the search and brings the hot products
 * back.
 */
async function search(phone: Phone, words: string): Promise<void> {
  await phone.front.getByPlaceholder('点击搜索商品').fill(words)
  await phone.press('搜索')
}

/** The popup opens with the kind of the best coupon. */
async function openGeneral({ front, page }: Phone): Promise<void> {
  // The coupon line on the product page opens the popup. The name of the tab must match exactly,
  // because coupons such as '全场通用券' contain it too.
  await front.getByRole('button', { name: '优惠券：' }).click()
  await page.getByRole('dialog', { name: '优惠券' }).getByRole('button', { name: '通用券', exact: true }).click()
}

test('a coupon is received once, a refused one says why, and each kind has its tab', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${PRODUCT}?id=${BOOK}`)
  // Matches by part of the name, within the popup only. It stays usable after the popup has been
  // closed and opened again.
  const coupon = (name: string): Locator => page.getByRole('dialog', { name: '优惠券' }).getByRole('button', { name })
  await openGeneral(phone)
  await coupon('限量通用券').click()
  await expect(page.getByText('优惠券已领完')).toBeVisible()
  // A refusal leaves the popup open and the coupon on offer, so the next one can be pressed
  // without opening it again.
  await expect(coupon('限量通用券')).toContainText('立即领取')
  await coupon('全场通用券').click()
  await expect(page.getByText('领取成功')).toBeVisible()
  // Receiving a coupon closes the popup, unlike the refusal above, so it has to be opened again to
  // see the new state.
  await openGeneral(phone)
  await expect(coupon('全场通用券')).toContainText('已领取')
  await expect(coupon('全场通用券')).toBeDisabled()
  await coupon('商品券').click()
  await expect(coupon('建造师教材券')).toContainText('领取后15天内可用')
  // The tabs do not mix: a general coupon is not listed among those for products.
  await expect(coupon('全场通用券')).toHaveCount(0)
})

test('while the shop hangs nothing else is received, but the coupons and their page can be left', async ({ page, phone }) => {
  let answer = (): void => undefined
  const answered = new Promise<void>((resolve) => (answer = resolve))
  const asked: string[] = []
  await page.route('**/misc/setCouponReceive', (route) => {
    // Each call is noted before it is held, so the list also shows a call that never got an
    // answer.
    asked.push(route.request().url())
    return answered.then(() => route.continue())
  })
  await phone.signInAs('learner')
  await phone.open(`${PRODUCT}?id=${BOOK}`)
  await openGeneral(phone)
  const coupons = page.getByRole('dialog', { name: '优惠券' })
  await coupons.getByRole('button', { name: '全场通用券' }).click()
  await expect(page.getByText('加载中', { exact: true })).toBeVisible()
  await page.waitForTimeout(500)
  // A raw click at the middle of the button, for example x 20 and width 100 give 70. `click()` on
  // the locator would wait until the button can be reached, while a finger simply hits whatever
  // lies on top.
  const other = (await coupons.getByRole('button', { name: '限量通用券' }).boundingBox())!
  await page.mouse.click(other.x + other.width / 2, other.y + other.height / 2)
  await expect(coupons).toBeVisible()
  // A point outside the popup, which closes it even though the call still hangs.
  await page.mouse.click(100, 60)
  await expect(coupons).toBeHidden()
  await phone.press('更多')
  await phone.press('我的收藏')
  await phone.expectPage(FAVOURITES)
  // The answer comes when the member is already on another page, and the message must reach them
  // there.
  answer()
  await expect(page.getByText('领取成功')).toBeVisible()
  // The press on the second coupon sent nothing while the first was still under way.
  expect(asked).toHaveLength(1)
})

test('a marked product is among the favourites; without any there are products that others buy', async ({ phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${PRODUCT}?id=${BOOK}`)
  await phone.press('收藏')
  await expect(phone.front.getByRole('button', { name: '收藏', pressed: true })).toBeVisible()
  await phone.press('更多')
  await phone.press('我的收藏')
  await phone.expectPage(FAVOURITES)
  const rows = phone.front.getByRole('article')
  // A list given to `toHaveText` also fixes the number of rows: exactly one here.
  await expect(rows).toHaveText([/一级建造师通关教材￥59.00/])
  await phone.press('删除')
  await expect(phone.front.getByText('暂无收藏商品')).toBeVisible()
  await expect(rows).toHaveCount(0)
  await phone.press('返回')
  // The product page was left with the mark set; on return it must show that the favourite has
  // been removed elsewhere.
  await expect(phone.front.getByRole('button', { name: '收藏', pressed: false })).toBeVisible()
  await phone.press('更多')
  await phone.press('我的收藏')
  // Other products are offered here because the list is empty. The name is read before the click,
  // as this page is left by it.
  const hot = hotProducts(phone).first()
  const name = await textOf(hot.locator('.name'))
  await hot.click()
  await phone.expectPage(PRODUCT)
  await expect(phone.front.getByRole('heading', { name })).toBeVisible()
})

test('a favourite that is no longer sold says so, and can be removed together with the others', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(FAVOURITES)
  await phone.front.getByRole('button', { name: '旧大纲' }).click()
  await expect(page.getByText('商品已下架')).toBeVisible()
  // A product that is off sale must not open; the member stays on the list.
  await phone.expectPage(FAVOURITES)
  await phone.front.getByLabel('全选').check()
  // Unticking one row also clears the tick for all, but the remaining rows stay ticked and are
  // removed together.
  await phone.front.getByLabel('选择答题卡专用铅笔套装').uncheck()
  await expect(phone.front.getByLabel('全选')).not.toBeChecked()
  await phone.press('取消收藏')
  await expect(phone.front.getByRole('article')).toHaveText([/答题卡专用铅笔套装/])
})

test('on a slow line favourites are removed one after the other; one unmarked on its own page isn’t ticked any more', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${PRODUCT}?id=${BOOK}`)
  await phone.press('收藏')
  await phone.press('更多')
  await phone.press('我的收藏')
  const rows = phone.front.getByRole('article')
  // Ticked here and then unmarked on its own page, so the tick belongs to a row that no longer
  // exists on return.
  await phone.front.getByLabel('选择一级建造师通关教材').check()
  await phone.front.getByRole('button', { name: '一级建造师通关教材' }).click()
  await phone.front.getByRole('button', { name: '收藏', pressed: true }).click()
  await expect(phone.front.getByRole('button', { name: '收藏', pressed: false })).toBeVisible()
  await phone.press('返回')
  await expect(rows).toHaveCount(2)
  // Two rows remain and neither was ticked, so the app must ask for a choice. A leftover tick
  // would have sent a removal instead.
  await phone.press('取消收藏')
  await expect(page.getByText('请选择商品')).toBeVisible()

  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Holds the removals until `answer` runs, so the second row is pressed while the first removal
  // is still unanswered.
  await page.route('**/collectDelAll', (route) => held.then(() => route.continue()))
  const asked: string[] = []
  page.on('request', (request) => request.url().endsWith('/collectDelAll') && asked.push(request.url()))
  // `all()` takes the rows as they are at that moment without waiting; the count of two was
  // awaited above.
  for (const row of await rows.all()) await row.getByRole('button', { name: '删除' }).click()
  // Both calls must be sent before either is answered. The second press may be neither swallowed
  // nor made to wait for the first.
  await expect.poll(() => asked).toHaveLength(2)
  answer()
  await expect(phone.front.getByText('暂无收藏商品')).toBeVisible()
})

test('a guest signs in to see favourites', async ({ phone }) => {
  await phone.open(FAVOURITES)
  await phone.expectPage(LOGIN)
  // Closing the login returns to the favourites, which must explain why they are empty instead of
  // asking again.
  await phone.press('关闭')
  await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
})

test('products are found by typed and by hot words, and lead to what runs on them', async ({ page, phone }) => {
  // Each of the two calls fails once, so the page opens with nothing to offer and one press has to
  // load both.
  for (const call of ['getProductHot?*', 'getSearchKeyword']) await phone.once(`**/store/${call}`, (route) => route.abort())
  await phone.open(`${SHOP}/goods_search/index`)
  await expect(phone.front.getByPlaceholder('点击搜索商品')).toBeFocused()
  await phone.press('重新加载')
  await expect(hotProducts(phone).first()).toBeVisible()
  await search(phone, '案例题集')
  await expect(found(phone)).toHaveText([/秒杀.*注册安全工程师案例题集.*已售1290本/])
  await expect(hotProducts(phone)).toHaveCount(0)
  // Run twice, since the results must still be there after the return and lead to the same place
  // again.
  for (let time = 0; time < 2; time++) {
    await found(phone).click()
    await phone.expectPage(`${SHOP}/activity/goods_seckill_details/index`)
    await expect(phone.front.getByText('￥31.20')).toBeVisible()
    await phone.press('返回')
    await phone.expectPage(`${SHOP}/goods_search/index`)
  }
  await phone.press('荧光笔')
  await expect(found(phone)).toHaveText([/四色荧光笔/])
  // The hot word survives a reload both as the text in the field and as the search that was run.
  await page.reload()
  await expect(found(phone)).toHaveText([/四色荧光笔/])
  await expect(phone.front.getByPlaceholder('点击搜索商品')).toHaveValue('荧光笔')
  await search(phone, '')
  await expect(hotProducts(phone).first()).toBeVisible()
  await expect(found(phone)).toHaveCount(0)
  await search(phone, '飞机票')
  await expect(phone.front.getByText('没有找到相关商品')).toBeVisible()
  await expect(found(phone)).toHaveCount(0)
  // Hot products come back when nothing was found, while a successful search hides them.
  await expect(hotProducts(phone).first()).toBeVisible()
})

test('the reviews of a product are read by kind, down to the last', async ({ page, phone }) => {
  await phone.open(`${PRODUCT}?id=${BOOK}`)
  await phone.front.getByRole('button', { name: '好评' }).click()
  await phone.expectPage(REVIEWS)
  const end = phone.front.getByText('😕人家是有底线的~~')
  // The first page holds 20 of the 25; scrolling down adds the last 5, and only then does the end
  // appear.
  await expect(reviews(phone)).toHaveCount(20)
  // 56% of 25 is 14 good reviews; with the 6 bad ones below, 5 are left in between.
  await expect(phone.front.getByText('56%好评率')).toBeVisible()
  await toBottom(phone)
  await expect(reviews(phone)).toHaveCount(25)
  await expect(end).toBeVisible()
  await phone.press('差评(6)')
  await expect(reviews(phone)).toHaveCount(6)
  // None of the bad reviews may have three stars or more, so the tab filters the list as well as
  // showing a number.
  await expect(reviews(phone).getByRole('img', { name: /[345]星/ })).toHaveCount(0)
  await toBottom(phone)
  await expect(end).toBeVisible()
  await phone.press('全部(25)')
  // Changing the kind starts again from the first page, so 20 are shown although all 25 had been
  // loaded before.
  await expect(reviews(phone)).toHaveCount(20)
  await phone.front.getByRole('button', { name: '查看图片' }).first().click()
  await expect(page.getByText('1 / 2')).toBeVisible()
  // The step back closes the picture and leaves the list where it is.
  await page.goBack()
  await expect(page.getByText('1 / 2')).toBeHidden()
  await phone.expectPage(REVIEWS)
})

test('reviews that were lost on the way come with their numbers at another try', async ({ page, phone }) => {
  // The pattern covers the calls for the reviews and for their numbers, so both are lost.
  await page.route('**/store/getReply*', (route) => route.abort())
  await phone.open(`${REVIEWS}?productId=${BOOK}`)
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await page.unroute('**/store/getReply*')
  // By key, since the list may try once more by itself.
  await phone.front.getByRole('button', { name: '重新加载' }).press('Enter', { timeout: 2000 }).catch(() => undefined)
  // The press above may find no button if the list has already recovered, so its failure is
  // ignored; what counts is that the reviews are here.
  await expect(reviews(phone)).toHaveCount(20)
  await expect(phone.front.getByRole('button', { name: '好评(' })).toBeVisible()
})

test('who returns to the reviews gets the next ones; after exactly one page only the end comes', async ({ phone }) => {
  // This product has exactly 20 reviews. The first page is full, so nothing yet shows that it is
  // the last.
  await phone.open(`${REVIEWS}?productId=2003`)
  await expect(reviews(phone)).toHaveCount(20)
  await expect(phone.front.getByText('加载更多')).toBeAttached()
  // Coming back to the app sets off the next load. It brings no rows, so the number stays at 20
  // and the end is shown.
  await phone.returnToApp()
  await expect(reviews(phone)).toHaveCount(20)
  await expect(phone.front.getByText('😕人家是有底线的~~')).toBeVisible()
})

test('a product that nobody has reviewed has three stars', async ({ phone }) => {
  await phone.open(`${REVIEWS}?productId=2006`)
  await expect(phone.front.getByText('暂无评价')).toBeVisible()
  // With no reviews there is no average to show, and the page falls back to three stars beside a
  // count of 0.
  await expect(phone.front.getByRole('img', { name: '3星' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '全部(0)' })).toBeVisible()
})
