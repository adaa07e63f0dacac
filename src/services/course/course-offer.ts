import { reactive } from 'vue'
import { toLogin } from '@/calls'
import { useAction, whileOpen, type Action } from '@/page'
import { layers, usePage, type PageAddress } from '@/runtime'
import { makePreOrder, type Origin } from '@/services/shop/checkout'
import { getProductDetail } from '@/services/shop/products'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import type { Amount } from '@/utils/money'
import { isFree } from './courses'
import { useFreeClaim } from './free-claim'

/** What is given away or sold outside a course's own page, such as a lecture. */
export interface OfferedCourse {
  courseId: Id
  /** The shop product through which it is bought; without one the customer service helps. */
  goodsId?: Id
  isFreeGet?: number
  salePrice?: Amount
  primaryPrice?: Amount
}

/** The SKU of a product that has no choice. */
const ONLY_SKU = '默认'

async function order(goodsId: Id, origin: Origin): Promise<PageAddress> {
  const { productValue } = await getProductDetail({ id: goodsId, type: 'normal' })
  const sku = productValue?.[ONLY_SKU]
  if (!sku) throw '该商品暂时无法购买'
  return makePreOrder(origin, 'buyNow', [{ attrValueId: Number(sku.id), productNum: 1, productId: Number(goodsId) }])
}

/**
 * Makes it the learner's: `take()` claims what is free and leads to the checkout with all else. A learner who turns to something
 * else meanwhile isn't taken there. `card` is that of the customer service; `done` is its heading after a claim.
 */
export function useCourseOffer(done: string): { take: Action<[course: OfferedCourse]>; card: { isOpen: boolean; title?: string } } {
  const page = usePage()
  const session = useSession()
  const school = useSchool()
  const card = reactive<{ isOpen: boolean; title?: string }>({ isOpen: false })
  const showCard = (title?: string): void => void Object.assign(card, { isOpen: true, title })
  const free = useFreeClaim(() => showCard(done), { done })

  const take = useAction(async (course: OfferedCourse) => {
    if (!session.isLogin) return void toLogin()
    if (isFree(course)) return void (await free.claim(course.courseId))
    if (Number(school.orgInfo.isPay) === 0) throw '该机构暂未开通线上支付服务'
    if (!course.goodsId) return showCard()
    const over = layers.size
    const address = await whileOpen(() => page.isFront() && layers.size === over, order(course.goodsId, page.query))
    if (address) await page.open(address)
  })
  return reactive({ take, card })
}
