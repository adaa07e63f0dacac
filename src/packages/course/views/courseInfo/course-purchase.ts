import { toLogin, UNANSWERED } from '@/calls'
import { computed, reactive, ref, shallowRef, watch, type ShallowRef } from 'vue'
import { handOver, onGivenBack, useAction, useAnswer, whileOpen, type Loaded } from '@/page'
import { layers, usePage } from '@/runtime'
import { isOwned, isPackage, isSoldByRegion, type CourseInfo } from '@/services/course/course-info'
import { isFree, isToSign } from '@/services/course/courses'
import { useFreeClaim } from '@/services/course/free-claim'
import { getProductDetail, type ShopActivity, type Sku } from '@/services/shop/products'
import type { Area } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { useCourseActivities } from './course-activities'
import { useCourseCoupons } from './course-coupons'

/** The page's own course, as it is sold. */
export interface CourseOnSale {
  info: ShallowRef<CourseInfo | undefined>
  /** The product, where it is known before the course. */
  soldAs?: Id
  /** Where it is bought, if that matters. */
  area: () => Area | undefined
  /** Another class of it, or another region: returns whether that could be loaded. */
  choose: (change: { courseId?: Id; goodsId?: Id; area?: Area }) => Promise<boolean>
  /** Since the page was last shown the course has been asked for again: until then nobody is sold what they have just paid for. */
  renewed: () => Promise<void>
  /** The learner has got it. */
  claimed: () => void
}

/** In ms. The page waits no longer for what the shop adds to it. */
const PATIENCE = 1500

/** The way from looking at a course to owning it. */
export function useCoursePurchase({ info, soldAs = '', area, choose, renewed, claimed }: CourseOnSale) {
  const page = usePage<{ taskId: string }>()
  const session = useSession()
  const school = useSchool()

  /** The product stays, whichever of its classes shows. */
  const goodsId = ref<Id>(soldAs)
  watch(info, (course) => (goodsId.value ||= course?.goodsId ?? ''))

  const product = useAnswer(getProductDetail, () => (goodsId.value ? { id: goodsId.value, type: 'normal' } : undefined))
  const productValueList = computed(() => Object.values(product.data?.productValue ?? {}))
  const sku = computed(() => {
    const fits = ({ relevanceCourseId }: Sku): boolean => sameId(relevanceCourseId, info.value?.courseId)
    // One that names another course would sell that.
    return productValueList.value.findLast(fits) ?? productValueList.value.find(({ relevanceCourseId }) => !relevanceCourseId)
  })

  const running = computed<ShopActivity[]>((before = []) => (product.state === 'loading' ? before : (product.data?.activityAllH5 ?? [])))
  const activities = useCourseActivities(() => running.value, product.load)
  const coupons = useCourseCoupons(
    () => goodsId.value,
    () => info.value?.salePrice,
  )

  /** What the shop adds stands there with the course, so that nothing moves beneath a finger. */
  const isComplete = ref(false)
  const hasAnswered = ({ state }: Pick<Loaded, 'state'>): boolean => state === 'done' || state === 'failed'
  watch(
    () => info.value !== undefined && (!goodsId.value || (hasAnswered(product) && hasAnswered(coupons))),
    (isThere) => (isComplete.value ||= isThere),
  )
  watch(info, () => page.after(PATIENCE, () => (isComplete.value = true)), { once: true })

  const isOwner = computed(() => info.value !== undefined && isOwned(info.value))
  const isForFree = computed(() => info.value !== undefined && isFree(info.value))
  /** As long as the shop hasn't said what it sells, nothing speaks against it. */
  const isOnSale = computed(() => Number(school.orgInfo.isPay) === 1 && Boolean(goodsId.value) && (!product.data || sku.value !== undefined))
  /** While the app is being reviewed only what the shop surely sells has a button. */
  const hasButton = computed(() => !school.isReviewed || sku.value !== undefined)
  /** What the foot's button offers; nothing where only the customer service can help. */
  const offer = computed(() => {
    if (isOwner.value) return '去学习'
    if (isForFree.value) return '免费领课'
    return isOnSale.value ? '立即报名' : undefined
  })

  const isClassOpen = ref(false)
  const free = useFreeClaim(claimed, { area })

  /** Another class or region is on its way: nothing is ordered until it is known what that would be. */
  const changing = shallowRef<Promise<boolean>>()
  /** The page marks it at once, though it counts only together with its course. */
  const tapped = shallowRef<{ sku?: Sku; area?: Area }>({})
  async function change(wanted: Parameters<typeof choose>[0], mark: typeof tapped.value): Promise<void> {
    const own = choose(wanted)
    changing.value = own
    tapped.value = { ...tapped.value, ...mark }
    await own
    if (changing.value !== own) return
    changing.value = undefined
    tapped.value = {}
  }

  /** The last tap counts: what still shows may be chosen again while another one is on its way. */
  function changeCourseSku(wanted: Sku): void {
    const { relevanceCourseId: courseId, productId } = wanted
    if (changing.value || !sameId(courseId, info.value!.courseId)) void change({ courseId, goodsId: productId ?? goodsId.value }, { sku: wanted })
  }

  function goToSelectArea(): void {
    const { courseId, regionList } = info.value!
    handOver('regionList', courseId, regionList)
    void page.open('/packages/course/views/selectArea/selectArea', { areaId: area()?.value ?? undefined, courseId })
  }
  onGivenBack<Area>(
    'selectArea',
    (chosen) => {
      if (changing.value || !sameId(chosen.value, area()?.value)) void change({ area: chosen }, { area: chosen })
    },
    { isOwn: true },
  )

  async function toStudy(): Promise<void> {
    const { courseId } = info.value!
    if (isToSign(info.value!)) await page.open('/packages/me/views/agreement/agreement')
    else if (isPackage(info.value!)) await page.replace('/packages/me/views/myCourse/mealInfo/mealInfo', { canplay: 1, courseId })
    else await page.replace('/packages/course/views/coursePlay/coursePlay', { canplay: 1, id: courseId })
  }

  /** Ends at the checkout, or with a free course that is the learner's. */
  async function toConfirmDetail(): Promise<void> {
    if (!session.isLogin) return void toLogin()
    if (isForFree.value) return void (await free.claim(info.value!.courseId))
    // What it costs depends on that.
    if (isSoldByRegion(info.value!) && !area()) return goToSelectArea()
    if (Number(school.orgInfo.isPay) === 0) throw '该机构暂未开通线上支付服务'
    if (!sku.value) throw product.reason || UNANSWERED
    await page.open('/packages/shop/pages/users/order_confirm/index', {
      isFromCourse: 1,
      attrValueId: sku.value.id,
      productId: goodsId.value,
      areaLabel: area()?.label,
      areaValue: area()?.value ?? undefined,
      taskId: page.query.taskId || undefined,
      // What the page has told is what the checkout asks for.
      couponId: coupons.best?.id,
      couponName: coupons.best?.name,
    })
  }

  const isSheetOpen = (): boolean => isClassOpen.value || activities.isOpen
  /** The learner has turned to nothing else: neither to another page nor to what lies over this one. */
  const isWaiting = (): boolean => page.isFront() && !layers.size

  const goOn = useAction(async () => {
    if (changing.value && !(await whileOpen(isSheetOpen() ? isSheetOpen : isWaiting, changing.value))) return
    isClassOpen.value = activities.isOpen = false
    await (isOwner.value ? toStudy() : toConfirmDetail())
  })

  /** What is sold is known, as it is now. */
  async function isReady(): Promise<true> {
    await renewed()
    if (!product.data && !isForFree.value) await product.load()
    return true
  }

  /** The foot's button. */
  const openSKU = useAction(async () => {
    if (!session.isLogin) return void toLogin()
    if (!(await whileOpen(isWaiting, isReady()))) return
    if (productValueList.value.length > 1) isClassOpen.value = true
    else if (activities.preferentialList.length && !isOwner.value) activities.isOpen = true
    else await goOn()
  })

  return reactive({
    goodsId,
    isComplete,
    hasButton,
    offer,
    openSKU,
    free,
    activities,
    coupons,
    goToSelectArea,
    area: computed(() => tapped.value.area ?? area()),
    markedSku: computed(() => tapped.value.sku ?? sku.value),
    isChanging: computed(() => changing.value !== undefined),
    isOwner,
    productValueList,
    sku,
    isClassOpen,
    changeCourseSku,
    goOn,
    isBusy: computed(() => changing.value !== undefined || openSKU.busy || goOn.busy),
  })
}
