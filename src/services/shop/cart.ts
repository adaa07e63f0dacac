import { isUnanswered } from '@/calls/refusals'
import { requestShop, type ShopReply } from '@/calls/request-shop'
import { dataOf } from '@/calls/shop-answers'
import type { Id } from '@/utils/ids'
import { cartSettled, changingCart } from './cart-changes'
import { getCartCounts } from './cart-lines'
import { changing } from './changes'

/** So many pieces of a SKU. */
interface Added {
  productId: number
  cartNum: number
  isNew: false
  productAttrUnique: Id
}

const postCartAdd = (added: Added): Promise<ShopReply> => changing(requestShop.post('store/postCartAdd', { ...added }))

const UNCLEAR = '网络不稳定，商品可能已加入购物车，请查看后再试'
const ARRIVED = '刚才的商品已在购物车中，未重复添加'

const countPieces = async (): Promise<number> => (await dataOf(getCartCounts({ numType: true, type: 'sum' }))).count

/**
 * Puts a product into the cart. The shop adds it once more each time that it is asked: where an answer is lost, the cart's
 * own count tells whether the product has arrived, at the latest before the same is sent again. Quantities that are on their
 * way come first: they would take the new pieces away.
 */
export function createCartAdding(): (added: Added) => Promise<void> {
  /** What has got no answer, and how many pieces the cart held before. */
  let unanswered: { line: string; pieces: number } | undefined

  async function add(added: Added): Promise<void> {
    const pieces = await countPieces()
    const line = JSON.stringify(added)
    const former = unanswered
    unanswered = undefined
    if (former?.line === line && pieces > former.pieces) throw ARRIVED
    try {
      await postCartAdd(added)
    } catch (refusal) {
      if (!isUnanswered(refusal)) throw refusal
      unanswered = { line, pieces }
      const now = await countPieces().catch(() => Promise.reject(UNCLEAR))
      if (now <= pieces) throw refusal
      unanswered = undefined
    }
  }

  return (added) => changingCart(cartSettled().then(() => add(added)))
}
