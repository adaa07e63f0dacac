import { requestShop, shopRecord, shopRows, type Params } from '@/calls'
import type { Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { cartSettled, changingCart } from './cart-changes'
import { changing } from './changes'

/** What a member has laid aside to buy. */
export interface CartLine {
  id: number
  productId: number
  cartNum: number
  stock?: number
  /** Its SKU is on sale; otherwise another one has to be chosen. */
  attrStatus: boolean
  price: string
  /** Of members with their own prices; it holds where it is set and not 0. */
  vipPrice?: string | null
  image: string
  storeName: string
  suk: string
}

/** `isValid` false: those whose product is no longer sold. */
export const getCartList = shopRows<CartLine>('order/getCartList', { attrStatus: 'number', cartNum: 'number', stock: 'number' })

const LIMIT = 20

/** Every line that is still sold. */
export async function readLines(): Promise<CartLine[]> {
  const lines: CartLine[] = []
  for (let page = 1; ; page++) {
    const list = await getCartList({ pageNum: page, pageSize: LIMIT, isValid: true })
    lines.push(...list)
    if (list.length < LIMIT) return uniqueBy(lines, ({ id }) => id)
  }
}

/** What is in the cart: with the `type` "total" its lines, with "sum" its pieces. `numType` is true. */
export const getCartCounts = shopRecord<{ count: number }>('order/getCartCounts', { count: 'number' }, 'count')

export const changeCartNum = (id: Id, number: number): Promise<unknown> => requestShop.post('order/changeCartNum', { id, number })

/** Comes after what is on its way already, which might otherwise bring a line back or take pieces from it. */
const changeLines = (call: 'cartDel' | 'getResetCart', params: Params): Promise<unknown> =>
  changing(changingCart(cartSettled().then(() => requestShop.post(`order/${call}`, params))))

export const cartDel = (ids: Id[]): Promise<unknown> => changeLines('cartDel', { ids })

/** Gives a line another SKU. */
export const changeCartLine = (line: { id: Id; productId: Id; num: number; unique: Id }): Promise<unknown> => changeLines('getResetCart', { ...line })
