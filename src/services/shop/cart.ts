import { requestShop } from '@/calls'
import { sendOnce } from '@/page'
import { sameId, type Id } from '@/utils/ids'
import { cartSettled, changingCart } from './cart-changes'
import { readLines } from './cart-lines'
import { changing } from './changes'

/** So many pieces of a SKU. */
interface Added {
  productId: number
  cartNum: number
  isNew: false
  productAttrUnique: Id
}

const countPieces = async (product: number): Promise<number> =>
  (await readLines()).filter(({ productId }) => sameId(productId, product)).reduce((sum, { cartNum }) => sum + cartNum, 0)

/** Puts a product into the cart. Quantities that are on their way come first: they would take the new pieces away. */
export async function putIntoCart(added: Added): Promise<void> {
  const send = () =>
    sendOnce(['cart', added.productId], {
      send: () => requestShop.post('store/postCartAdd', { ...added }),
      content: added,
      look: () => countPieces(added.productId),
      by: added.cartNum,
      each: true,
      others: true,
      former: '刚才的商品已在购物车中，未重复添加',
    })
  await changing(changingCart(cartSettled().then(send)))
}
