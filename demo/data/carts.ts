import { goods } from './products'

/** What somebody has in their cart: a product, its SKU or itself without any, and how many pieces. */
export type Carted = [productId: number, skuId: number, count?: number]

const plain = goods.filter(({ stock, skus, withdrawn }) => stock && !skus.length && !withdrawn)

/** Over a page of lines; one of a SKU that is gone, and one of a product that is no longer sold. */
export const fullCart: Carted[] = [
  [2007, 2007],
  ...plain.slice(0, 20).map(({ id }, index): Carted => [id, id, 1 + (index % 2)]),
  [2101, 210102, 2],
  [2001, 200199],
  [2001, 200101],
]
