/*
 * Tests the shop as a client sees it: finding and showing products, what works without a login,
 * the limits of cart and order, coupons, reviews and favourites. `get` and `post` hand back only
 * the body, so the tests look at the `code` inside it and not at the HTTP status. Products, SKUs
 * and coupons are named by fixed ids and have to exist in the shop's data under these numbers.
 */
import { describe, expect, it } from 'vitest'
import { ask, logIn, signUp } from '../../testing'

const get = async (call: string, data: object = {}, token?: string) => (await ask(`GET /api-shop/front/${call}`, data, { token })).body
const post = async (call: string, data: object, token?: string) => (await ask(`POST /api-shop/front/${call}`, data, { token })).body

interface Row {
  id: number
  storeName: string
}

describe('products', () => {
  it('are found by every hot word, and open', async () => {
    // The words come from the shop itself, so a new hot word that finds nothing makes this fail.
    // `title` is passed as the message to tell which one it was.
    for (const { title } of (await get('store/getSearchKeyword')).data) {
      const { list } = (await get('store/getProductslist', { page: 1, limit: 20, keyword: title })).data
      expect(list.length, title).toBeGreaterThan(0)
      for (const { id, storeName } of list as Row[]) {
        // List and detail must name the product alike, under the same id.
        expect((await get('store/getProductDetail', { id })).data.productInfo).toMatchObject({ id, storeName })
      }
    }
  })

  it('show only pictures and films that exist', async () => {
    const { list } = (await get('store/getProductHot', { page: 1, limit: 99 })).data
    expect(list.length).toBeGreaterThan(20)
    const course = (await ask('GET /api-pro/school/course/tops')).body.data[0].goodsId
    // A course isn't taken from the list but added by its `goodsId`, so that its pictures and film
    // are checked too.
    for (const id of [...list.map(({ id }: Row) => id), course]) {
      const reviews = await get('store/getReplyList', { id, page: 1, limit: 99, type: 0 })
      const answers = [await get('store/getProductDetail', { id }), reviews]
      // The whole answer is searched as text, which also finds addresses deep inside it. An
      // address ends at a quote or a backslash, since some answers hold JSON as a text within
      // JSON. The set fetches a repeated address once.
      const shown = new Set(JSON.stringify(answers).match(/http:[^"\\]+/g))
      expect(shown.size).toBeGreaterThan(0)
      for (const address of shown) {
        // HEAD is enough to learn that a film exists, without loading it.
        const method = address.endsWith('.mp4') ? 'HEAD' : 'GET'
        expect((await fetch(address, { method })).status, address).toBe(200)
      }
    }
  })

  it('are also the courses, by their `goodsId`', async () => {
    const [course] = (await ask('GET /api-pro/school/course/tops', { majorId: 1101 })).body.data
    const { productValue } = (await get('store/getProductDetail', { id: course.goodsId, type: 'video' })).data
    // A course has a single choice called '默认', which leads back to the course and costs the same
    // as in the school.
    expect(productValue['默认']).toMatchObject({ relevanceCourseId: course.courseId, price: course.salePrice.toFixed(2) })
  })
})

describe('who looks around without a valid login', () => {
  const productId = 2001

  it.each([
    ['store/getProductDetail', { id: productId, type: 'normal' }],
    ['store/getProductGood', {}],
    ['store/getProductHot', { page: 1, limit: 20 }],
    ['store/getReplyProduct', { id: productId }],
    ['misc/getCoupons', { page: 1, limit: 20, productId, type: '' }],
  ])('gets an answer from %s', async (call, data) => {
    expect((await get(call, data)).code).toBe(200)
    // A token that isn't valid must count as none here, and not turn an open page into an error.
    expect((await get(call, data, 'worn-out')).code).toBe(200)
  })

  it.each([
    ['store/collectAdd', { id: productId }],
    ['store/postCartAdd', { productId, cartNum: 1, isNew: false, productAttrUnique: 200101 }],
    ['misc/setCouponReceive', { id: 61 }],
    ['order/preOrderApi', { preOrderType: 'buyNow', orderDetails: [{ attrValueId: 200101, productId, productNum: 1 }] }],
  ])('is sent to the login by %s', async (call, data) => {
    // This code stands in the body and means that a login is needed, unlike the 500 of a refused
    // request.
    expect((await post(call, data)).code).toBe(410000)
  })
})

describe('what can be bought', () => {
  const BOOK = 2001
  const PLAIN = 2002
  // SKU ids are read from the product by their names, so the tests don't depend on the numbers.
  const skus = async () => (await get('store/getProductDetail', { id: BOOK })).data.productValue

  it.each([
    ['a SKU of another product', PLAIN, '标准版,单本', 1],
    ['more than there is', BOOK, '大字版,单本', 9],
    ['one that is sold out', BOOK, '大字版,配题集', 1],
    ['part of one', BOOK, '标准版,单本', 1.5],
    ['less than none', BOOK, '标准版,单本', -2],
  ])('is not %s', async (_, productId, suk, count) => {
    const { access_token: token } = await logIn('learner')
    // The SKU always comes from the book, also in the case where the line names the other product.
    // This is what makes the pair wrong there.
    const { id } = (await skus())[suk]
    const line = { productId, cartNum: count, isNew: false, productAttrUnique: id }
    expect((await post('store/postCartAdd', line, token)).code).toBe(500)
    const orderDetails = [{ attrValueId: id, productId, productNum: count }]
    // Buying at once doesn't pass through the cart, so the same limits have to hold on this way
    // too.
    expect((await post('order/preOrderApi', { preOrderType: 'buyNow', orderDetails }, token)).code).toBe(500)
    // A refused line must leave nothing behind in the cart.
    expect((await get('order/getCartCounts', { type: 'total' }, token)).data.count).toBe(0)
  })

  it('isn’t more than there is when it comes in several lines', async () => {
    const { access_token: token } = await logIn('learner')
    const { id: attrValueId } = (await skus())['大字版,单本']
    const order = async (...pieces: number[]) => {
      const orderDetails = pieces.map((productNum) => ({ attrValueId, productId: BOOK, productNum }))
      return (await post('order/preOrderApi', { preOrderType: 'buyNow', orderDetails }, token)).code
    }
    // The pieces of all lines for one SKU count together: 3 + 5 = 8 are still there, 4 + 5 = 9 are
    // too many, though neither line alone is.
    expect([await order(3, 5), await order(4, 5)]).toEqual([200, 500])
  })

  it('is kept in the cart of its member, a line for each SKU and up to its stock', async () => {
    // New members start with an empty cart, so the exact counts below don't depend on other data.
    const { access_token: token } = await signUp('13600000011')
    const { access_token: other } = await signUp('13600000012')
    const { id } = (await skus())['大字版,单本']
    const add = async (productId: number, productAttrUnique: number, cartNum: number) =>
      (await post('store/postCartAdd', { productId, cartNum, isNew: false, productAttrUnique }, token)).code
    const answers = [await add(BOOK, id, 3), await add(BOOK, id, 5), await add(BOOK, id, 1), await add(PLAIN, PLAIN, 2)]
    // 3 and 5 fill the line up to the stock of 8, so one more is refused. The other product has
    // its own stock.
    expect(answers).toEqual([200, 200, 500, 200])
    const count = async (type: string, token: string) => (await get('order/getCartCounts', { numType: true, type }, token)).data.count
    // 'total' counts lines and 'sum' pieces: two lines with 8 + 2 = 10. The second member's cart
    // stays empty.
    expect([await count('total', token), await count('sum', token), await count('total', other)]).toEqual([2, 10, 0])
  })

  it('gets a number of its own', async () => {
    const { access_token: token } = await logIn('learner')
    const order = { preOrderType: 'buyNow', orderDetails: [{ attrValueId: PLAIN, productId: PLAIN, productNum: 1 }] }
    const answers = [await post('order/preOrderApi', order, token), await post('order/preOrderApi', order, token)]
    const numbers = answers.map(({ data }) => data.preOrderNo)
    // The same request sent twice makes two orders, and neither takes over the number of the
    // other.
    expect(new Set(numbers).size).toBe(2)
    expect(numbers.join('')).toMatch(/^\d+$/)
  })
})

it('gives each coupon once to a member, as long as there are any', async () => {
  const { access_token: token } = await signUp('13600000013')
  const list = async (type: number | '') => (await get('misc/getCoupons', { page: 1, limit: 20, productId: 2001, type }, token)).data
  const all: { id: number; useType: number; money: string }[] = await list('')
  // The coupon worth more comes first.
  expect(all.slice(0, 2).map(({ money }) => money)).toEqual(['8.00', '6.00'])
  expect(new Set(all.map(({ useType }) => useType))).toEqual(new Set([1, 2, 3]))
  const receive = async (id: number) => (await post('misc/setCouponReceive', { id }, token)).code
  // The second try fails because the member has the coupon already. 63 fails on the first try, as
  // there are none of it left.
  expect([await receive(all[0]!.id), await receive(all[0]!.id), await receive(63)]).toEqual([200, 500, 500])
  // Received coupons stay in the list and are marked, so the page can show them as taken.
  expect((await list(all[0]!.useType)).map(({ isUse }: { isUse: boolean }) => isUse)).toEqual([true, false])
})

it('sorts the reviews by their stars', async () => {
  const counts = (await get('store/getReplyConfig', { id: 2001 })).data
  const scores = async (type: number, page = 1): Promise<number[]> =>
    (await get('store/getReplyList', { id: 2001, page, limit: 20, type })).data.list.map(({ score }: { score: number }) => score)
  // Two pages of 20 have to hold all reviews; with more than 40 the sums below wouldn't fit.
  const all = [...(await scores(0)), ...(await scores(0, 2))]
  expect(all.length).toBeGreaterThan(20)
  expect(all.reduce((sum, score) => sum + score)).toBe(counts.replyStar)
  // Only the first page of each kind is read, so no kind may have more than 20 reviews.
  const kinds = [await scores(1), await scores(2), await scores(3)]
  expect(kinds.map(({ length }) => length)).toEqual([counts.goodCount, counts.inCount, counts.poorCount])
  // Without a comparison function numbers are sorted as text, which does no harm as both sides are
  // sorted the same way.
  expect(kinds.flat().sort()).toEqual(all.sort())
  expect(Math.min(...kinds[0]!)).toBeGreaterThan(Math.max(...kinds[2]!))
})

it('keeps the favourites of a member, also those no longer sold', async () => {
  const { access_token: token } = await logIn('owner')
  const list = async () => (await get('store/getCollectList', { page: 1, limit: 20 }, token)).data.list
  const collected = async (id: number) => (await get('store/getProductDetail', { id }, token)).data.userCollect
  const [first] = await list()
  // The first favourite can no longer be opened as a product, yet its row was in the list above.
  expect((await get('store/getProductDetail', { id: first.productId })).code).toBe(500)

  await post('store/collectAdd', { id: 2003 }, token)
  // Adding a favourite again must not make a second row, as the list below shows.
  await post('store/collectAdd', { id: 2003 }, token)
  const rows: { id: number; productId: number }[] = await list()
  // The one added last stands first.
  expect(rows.map(({ productId }) => productId)).toEqual([2003, 2007, 2102])
  expect(await collected(2003)).toBe(true)

  // The two calls take different ids: this one those of the rows, the next one that of the
  // product.
  await post('store/collectDelAll', { ids: rows.slice(1).map(({ id }) => id) }, token)
  await post('store/collectDel', { id: 2003 }, token)
  expect(await list()).toEqual([])
  expect(await collected(2003)).toBe(false)
})
