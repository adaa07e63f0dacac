import { toast, usePage } from '@/runtime'
import { followPromoter } from '@/services/account/session'
import { readShared } from '@/services/school/share-link'

/**
 * The product or activity that the page was opened with, by a link or a scanned code; who has sent the learner is told to the shop.
 * Without any there is nothing to see, and the courses come in its place.
 */
export function openedProduct(otherwise = ''): string {
  const page = usePage<{ id: string; scene: string; spread: string }>()
  const { id = otherwise, spread } = readShared(page.query)
  if (spread) followPromoter(spread)
  if (!id) {
    void toast('缺少参数无法查看商品')
    void page.switchTab('/views/majors/course/majorCourse')
  }
  return id
}
