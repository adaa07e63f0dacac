/*
 * Compares the catalogue's answers with each other: categories with the full list, sorting with
 * the amounts shown, cart numbers with the cart, and picture addresses with what they serve. `get`
 * unwraps an answer's data, and `search` asks for up to 99 products at once, so that page limits
 * don't distort the comparisons.
 */
import { expect, it } from 'vitest'
import { ask, logIn } from '../../testing'

const get = async (call: string, data: object = {}, token?: string) => (await ask(`GET /api-shop/front/${call}`, data, { token })).body.data

interface Row {
  id: number
  price: string
  sales: number
  ficti: number
  cartNum: number
}

const search = async (data: object, token?: string): Promise<Row[]> => (await get('store/getProductslist', { page: 1, limit: 99, ...data }, token)).list
/**
 * The default sort compares numbers as texts, which is enough here because both sides are sorted
 * alike.
 */
const idsOf = (rows: Row[]): number[] => rows.map(({ id }) => id).sort()

it('every product stands in one category, and in what lies above that', async () => {
  const categories: { id: number; child: { id: number }[] | null }[] = await get('store/getCategoryList')
  const found = await Promise.all(categories.map(({ id }) => search({ cid: id })))
  // Duplicates are kept by `flat`, so a product in two top categories would make the left side
  // longer and fail.
  expect(idsOf(found.flat())).toEqual(idsOf(await search({})))
  for (const [index, { child }] of categories.entries()) {
    const below = await Promise.all((child ?? []).map(({ id }) => search({ cid: id })))
    // The same holds one level down: the children together have exactly what their parent has.
    if (child) expect(idsOf(below.flat())).toEqual(idsOf(found[index]!))
  }
})

it.each([
  ['priceOrder', (row: Row) => Number(row.price)],
  ['salesOrder', ({ sales, ficti }: Row) => sales + ficti],
])('%s sorts by what the rows show', async (order, amountOf) => {
  const upwards = (await search({ [order]: 'asc', news: 1 })).map(amountOf)
  expect(upwards.length).toBeGreaterThan(3)
  expect(upwards).toEqual(upwards.toSorted((a, b) => a - b))
  // Amounts are compared, not ids, so rows of equal price or sales may change places.
  expect((await search({ [order]: 'desc', news: 1 })).map(amountOf)).toEqual(upwards.toReversed())
})

it('a member sees what is in their cart', async () => {
  const { access_token: token } = await logIn('shopper')
  const { list } = await get('order/getCartList', { page: 1, limit: 99, isValid: true }, token)
  // Counts pieces, not lines: a line with 3 adds 3.
  const pieces = list.reduce((sum: number, { cartNum }: Row) => sum + cartNum, 0)
  expect((await search({}, token)).reduce((sum, { cartNum }) => sum + cartNum, 0)).toBe(pieces)
})

it('articles and categories show only pictures that exist', async () => {
  const { list: categories } = await get('misc/getArticleCategoryList')
  const lists = await Promise.all(categories.map(({ id }: Row) => get('misc/getArticleList', { cid: id, page: 1, limit: 99 })))
  const ids: number[] = lists.flatMap(({ list }) => list.map(({ id }: Row) => id))
  const answers = await Promise.all([...ids.map((id) => get('misc/getArticleDetails', { id })), get('misc/getArticleBannerList'), get('store/getCategoryList')])
  // The pattern stops at a backslash too, because quotes inside an article's HTML are escaped in
  // the JSON. The set fetches each address once.
  for (const address of new Set(JSON.stringify(answers).match(/http:[^"\\]+/g))) expect((await fetch(address)).status, address).toBe(200)
})
