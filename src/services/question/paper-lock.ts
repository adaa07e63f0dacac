import { ifRefused, toLogin } from '@/calls'
import { toast, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'
import { useMembership } from './membership'
import { paperApi, type PaperRow } from './papers'

/** Opened by a membership; any other paper comes with a course. */
const BY_MEMBERSHIP = 2

/**
 * The lock on papers that a learner can't use yet: who taps one is led to what opens it, a membership or a course. Its page
 * draws a `<VipNotice>`. `majorId`: of the package that they come from.
 */
export function usePaperLock({ isFromPackage, majorId }: { isFromPackage: boolean; majorId?: Id }) {
  const page = usePage()
  const session = useSession()
  const membership = useMembership()

  async function showGoods(id: Id): Promise<void> {
    const goods = await paperApi.getExamGoods({ id }).catch(ifRefused)
    if (!goods?.courseId) return void toast('请联系招生老师开通试题包！')
    await page.open('/packages/course/views/courseInfo/courseInfo', { id: goods.courseId, goodsId: goods.goodsId || undefined })
  }

  async function opens({ id, canUse, isFree }: Pick<PaperRow, 'id' | 'canUse' | 'isFree'>, subjectId: Id | null | undefined): Promise<boolean> {
    if (canUse) return true
    if (!session.isLogin) {
      void toLogin()
      return false
    }
    // It may have been opened since it was last asked for.
    if ((await paperApi.getPaperInfo({ id, majorId }).catch(ifRefused))?.canUse) return true
    if (isFree === BY_MEMBERSHIP && !isFromPackage) await membership.refuse(subjectId)
    else await showGoods(id)
    return false
  }

  return { membership, opens }
}
