/*
 * Goes through the shop's ways to a product: categories, search and sorting, articles, rankings,
 * recommendations and activities. Shared locators read the tiles, their prices and the end of a
 * paged list, and toTheEnd scrolls until there is nothing more to load. Prices and counts are
 * mostly compared with what the page itself showed before, so the reads depend on waiting first
 * for the list to have arrived.
 */
import { ACTIVITY } from './activities'
import { expect, test, type Phone } from './phone'
import { GOODS, SHOP } from './shopping'

const LIST = `${SHOP}/goods_list/index`

/**
 * Limited to the paged list, so the tiles recommended below an empty result are not counted.
 */
const tiles = (phone: Phone) => phone.front.locator('.paged-list .product-tile')
/**
 * Reads whatever is there at that moment without waiting, so a caller first has to await a tile or
 * poll.
 */
const prices = (phone: Phone) => tiles(phone).locator('.money-text').allTextContents()
const end = (phone: Phone) => phone.front.locator('.paged-list-end')

/** As far as there is anything to come. */
async function toTheEnd(phone: Phone, words: string): Promise<void> {
  // Each page that arrives pushes the end further down, so scrolling and looking are repeated
  // together. The short limit inside lets the next round scroll again instead of waiting for words
  // that can't come yet.
  await expect(async () => {
    await end(phone).scrollIntoViewIfNeeded()
    await expect(end(phone)).toHaveText(words, { timeout: 500 })
  }).toPass()
}

test('the index of categories follows the finger, and leads to each of them', async ({ phone }) => {
  await phone.follow('商品分类一')
  const marked = phone.front.locator('.side-menu [aria-current="true"]')
  await expect(marked).toHaveText('历年真题')
  // Scrolls the column itself to its third section, without touching the menu, so the mark must
  // follow the position alone.
  await phone.front.locator('main').evaluate((column) => column.scrollTo({ top: column.querySelectorAll('section')[2]!.offsetTop }))
  await expect(marked).toHaveText('习题冲刺')
  await phone.press('新书预售')
  await expect(phone.front.locator('main section').last()).toBeInViewport({ ratio: 0.9 })
  await expect(marked).toHaveText('新书预售')
})

test('products are searched, sorted and laid out; where nothing is found there is what others buy', async ({ page, phone }) => {
  await phone.open(`${SHOP}/goods_cate/components/default_cate`)
  const field = phone.front.getByRole('searchbox')
  // Blanks alone count as an empty search and stay on this page.
  await field.fill('  ')
  await field.press('Enter')
  await expect(page.getByText('请填写要搜索的产品信息')).toBeVisible()
  await field.fill('真题')
  await field.press('Enter')
  await phone.expectPage(LIST)
  await expect(tiles(phone)).toHaveCount(20)

  const unsorted = await prices(phone)
  const byPrice = phone.front.getByRole('button', { name: /^价格/ })
  // Sorted as text, which agrees with the order by price as long as the amounts have equally many
  // digits before the point.
  const upwards = unsorted.toSorted()
  await byPrice.click()
  await expect(tiles(phone).first()).toContainText(upwards[0]!)
  // The expected side is read once, before the polling begins. The wait above for the lowest price
  // is what keeps it from being taken from the old list.
  await expect.poll(() => prices(phone)).toEqual((await prices(phone)).toSorted())
  await byPrice.click()
  await expect(tiles(phone).first()).toContainText('44.00')
  // The button has three states: upwards, downwards, and back to the order the list came in.
  await byPrice.click()
  await expect.poll(() => prices(phone)).toEqual(unsorted)

  await byPrice.click()
  await phone.press('销量')
  // Sorting by sales takes the place of sorting by price; the two do not add up.
  await expect(byPrice).toHaveAttribute('aria-pressed', 'false')
  await phone.press('新品')
  await expect(tiles(phone)).toHaveCount(6)
  // Cuts off the two characters before the figure, and parseInt ignores what follows it, so the
  // sales are compared as numbers.
  const sold = (await tiles(phone).locator('.sold').allTextContents()).map((text) => parseInt(text.slice(2)))
  expect(sold).toEqual(sold.toSorted((a, b) => a - b))
  await phone.press('新品')
  await phone.press('列表显示')
  await toTheEnd(phone, '已全部加载')
  // The first page brought 20 products, and scrolling to the end adds the remaining 4.
  await expect(phone.front.locator('.good')).toHaveCount(24)

  await field.fill('没有这本书')
  await field.press('Enter')
  await expect(phone.front.getByText('~ 没有找到相关商品 ~')).toBeVisible()
  const hot = phone.front.locator('.recommend .product-tile')
  await expect(hot).toHaveCount(10)
  await hot.last().scrollIntoViewIfNeeded()
  // The wheel acts on what lies under the pointer, so the mouse is first moved over the list.
  await page.mouse.move(180, 400)
  await page.mouse.wheel(0, 4000)
  // A long turn of the wheel may bring two pages.
  await expect(hot.nth(19)).toBeAttached()
})

test('a category without products has what others buy; a product leads to its seckill', async ({ phone }) => {
  await phone.follow('商品分类四')
  await expect(tiles(phone).first()).toContainText('一级建造师通关教材')
  await phone.press('新书预售')
  await expect(phone.front.getByText('暂无商品')).toBeVisible()
  await expect(phone.front.locator('.recommend .product-tile')).toHaveCount(20)
  await phone.press('习题冲刺')
  // A product with a running seckill opens the activity's page instead of the ordinary one.
  await tiles(phone).filter({ hasText: '秒杀' }).click()
  await phone.expectPage(`${ACTIVITY}/goods_seckill_details/index`)
})

test('no price is struck through where a product never cost anything else', async ({ page, phone }) => {
  await page.route('**/store/getProductslist*', async (route) => {
    const answer = await (await route.fetch()).json()
    // The rows are taken from data.list, or from data itself where the answer is a bare list.
    const rows: object[] = answer.data.list ?? answer.data
    // Three ways of having no earlier price, one each for the first three products.
    for (const [index, otPrice] of ['', null, '0.00'].entries()) Object.assign(rows[index]!, { otPrice })
    await route.fulfill({ json: answer })
  })
  await phone.follow('商品分类四')
  // The fourth product is unchanged and still has its struck price. Finding it first also proves
  // that the tiles have loaded, as the absence checked below would hold on an empty page too.
  await expect(tiles(phone).nth(3).locator('del')).toHaveText(/^￥\d/)
  for (const index of [0, 1, 2]) await expect(tiles(phone).nth(index).locator('del')).toHaveCount(0)
})

test('articles: from a banner, down a whole category, and on to the book that one is about', async ({ page, phone }) => {
  await phone.follow('商城资讯')
  await phone.front.getByRole('button', { name: '资讯1' }).press('Enter')
  await phone.expectPage(`${SHOP}/news_details/index`)
  await expect(phone.front.getByRole('heading', { name: '一级建造师教材的三种版本' })).toBeVisible()
  await page.goBack()
  await phone.press('选书指南')
  await toTheEnd(phone, '我也是有底线的')
  await expect(phone.front.locator('.article-link')).toHaveCount(24)
  await phone.press('书店活动')
  await expect(phone.front.getByText('暂无资讯')).toBeVisible()
  await phone.press('用书技巧')
  await phone.front.getByRole('button', { name: '旧大纲的随身记' }).click()
  await expect(phone.front.getByText('旧版已经停售')).toBeVisible()
  // The article about the old edition has no product to offer; its text is awaited first, so the
  // missing link is not just one still to come.
  await expect(phone.front.getByText('查看商品')).toHaveCount(0)
  await page.goBack()
  await phone.front.getByRole('button', { name: '三种版本' }).click()
  await phone.front.getByRole('button', { name: '查看商品' }).click()
  await phone.expectPage(GOODS)
  await expect(phone.front.getByText('一级建造师通关教材').first()).toBeVisible()

  // Without saying which article is meant, the page has nothing to show and leads home.
  await phone.open(`${SHOP}/news_details/index`)
  await phone.expectPage('/views/homes/home/home')
})

test('the ranking and what the shop puts forward lead to their whole lists, also where one kind is refused', async ({ page, phone }) => {
  await phone.follow('商品排行榜')
  await expect(phone.front.locator('.product-tile').first()).toContainText('热榜TOP1')
  await phone.press('更多')
  await phone.expectPage(`${ACTIVITY}/promotionList/index`)
  await expect(phone.front.getByRole('heading', { name: '商品排行', level: 1 })).toBeVisible()
  await expect(phone.front.locator('.good')).toHaveCount(10)

  // Only one kind of recommendation is refused. Its message must appear without taking the other
  // kinds along.
  await page.route('**/store/getGroomList?*type=1*', (route) => route.fulfill({ json: { code: 500, msg: '推荐已关闭' } }))
  await phone.follow('商品推荐')
  await expect(phone.front.getByText('推荐已关闭')).toBeVisible()
  // Outer sections that contain the heading match as well; the last in document order is the
  // innermost, which holds just these books.
  const books = phone.front.locator('section', { has: page.getByRole('heading', { name: '热卖图书' }) }).last()
  await expect(books.locator('.product-tile')).toHaveCount(6)
  await books.getByRole('button', { name: '更多' }).click()
  await phone.expectPage(`${ACTIVITY}/promotionList/index`)
  await toTheEnd(phone, '😕人家是有底线的~~')
  await expect(phone.front.locator('.good')).toHaveCount(30)
})

test('the activities that stand by themselves have the prices of the course tab', async ({ phone }) => {
  const amounts = (title: string) =>
    phone.front.locator('section', { has: phone.page.getByRole('heading', { name: title, exact: true }) }).last().locator('.money-text')
  for (const [block, link] of [['限时秒杀', '正在秒杀'], ['正在拼团', '正在拼团']] as const) {
    await phone.open('/views/majors/course/majorCourse')
    // The prices are read without waiting on the next line, so the first must be visible by then.
    await expect(amounts(block).first()).toBeVisible()
    const onTab = await amounts(block).allTextContents()
    await phone.follow(link)
    // Given a list, the check asks for equally many prices with the same texts in the same order.
    await expect(amounts(block)).toHaveText(onTab)
  }
})
