import { computed, reactive, ref, watch, type ComputedRef, type ShallowRef } from 'vue'
import { toast, usePage } from '@/runtime'
import { useAction } from '@/services/action'
import { useAnswer } from '@/services/answers'
import { isOwned, isPackage, type CourseInfo } from '@/services/course-api'
import { isFree } from '@/services/courses'
import { useFreeClaim } from '@/services/free-claim'
import { toLogin } from '@/services/links'
import { UNANSWERED } from '@/services/request-shop'
import { shopAnswer } from '@/services/shop/answers'
import { getProductDetail } from '@/services/shop/store'
import { useLearner } from '@/store/learner'
import type { Area } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

/** The page's own course, as it is sold. */
export interface CourseOnSale {
  info: ShallowRef<CourseInfo | undefined>
  courseId: () => Id
  /** Where it is bought, for a self-study specialty. */
  area: ComputedRef<Area | undefined>
  /** The first lesson has its address: whatever else is asked for no longer delays it. */
  isSettled: () => boolean
  /** The learner has got it. */
  claimed: () => void
}

/** The way from looking at a course to owning it. */
export function useCoursePurchase({ info, courseId, area, isSettled, claimed }: CourseOnSale) {
  const page = usePage<{ goodsId: string; taskId: string }>()
  const session = useSession()
  const school = useSchool()
  const learner = useLearner()

  /** The product stays, whichever of its courses shows. */
  const goodsId = ref<Id>(page.query.goodsId ?? '')
  watch(info, (course) => (goodsId.value ||= course?.goodsId ?? ''))

  const product = useAnswer(
    shopAnswer(() => getProductDetail(goodsId.value, 'normal')),
    () => (goodsId.value ? { goodsId: goodsId.value } : undefined),
    { beside: true },
  )
  const skus = computed(() => Object.values(product.data?.productValue ?? {}))
  const sku = computed(() => skus.value[0])

  function loadShop(): void {
    if (isSettled() && !product.data) void product.load()
  }
  watch(isSettled, loadShop)
  page.onShow(loadShop)

  const isOwner = computed(() => info.value !== undefined && isOwned(info.value))
  const isForFree = computed(() => info.value !== undefined && isFree(info.value))
  /** As long as the shop hasn't answered, nothing speaks against it. */
  const isOnSale = computed(() => {
    const isKnown = product.state === 'done' || product.state === 'failed'
    return Number(school.orgInfo.isPay) === 1 && Boolean(goodsId.value) && (!isKnown || sku.value !== undefined)
  })
  /** While the app is being reviewed only what the shop surely sells has a button. */
  const hasButton = computed(() => !school.isAuditHide || sku.value !== undefined)
  /** What the foot's button offers; nothing where only the customer service can help. */
  const offer = computed(() => {
    if (!isForFree.value && !isOnSale.value) return undefined
    if (isOwner.value) return '去学习'
    return isForFree.value ? '免费领课' : '立即报名'
  })

  const free = useFreeClaim(claimed, () => area.value)

  async function toStudy(): Promise<void> {
    const course = info.value!
    if (isPackage(course)) await page.replace('/packages/me/views/myCourse/mealInfo/mealInfo', { canplay: 1, courseId: course.courseId })
    else await page.replace('/packages/course/views/coursePlay/coursePlay', { canplay: 1, id: course.courseId })
  }

  async function toConfirmDetail(): Promise<void> {
    if (!session.isLogin) return void toLogin()
    if (isForFree.value) return void (await free.claim(courseId()))
    if (Number(school.orgInfo.isPay) === 0) return void toast('该机构暂未开通线上支付服务')
    if (!sku.value) throw UNANSWERED
    const { label: areaLabel = '', value: areaValue = '' } = area.value ?? {}
    await page.open('/packages/shop/pages/users/order_confirm/index', {
      isFromCourse: 1,
      attrValueId: sku.value.id,
      productId: goodsId.value,
      ...(learner.isZk && { areaLabel, areaValue: areaValue ?? '' }),
      taskId: page.query.taskId || undefined,
    })
  }

  /** The foot's button. */
  const openSKU = useAction(async () => {
    if (!session.isLogin) return void toLogin()
    if (!product.data) await product.load()
    await (isOwner.value ? toStudy() : toConfirmDetail())
  })

  return reactive({ hasButton, offer, openSKU, free })
}
