/*
 * Runs the purchase of a membership: the learner picks a tier, a period and the courses to buy,
 * then a way to pay. The choice is kept per major as positions and course ids, and what is shown
 * or charged is computed from it against the tiers as last loaded. Paying creates the order,
 * remembers its number and moves on to the result; while a number is remembered, the page leads
 * there instead of ordering again.
 */
import { toLogin, UNANSWERED } from '@/calls'
import { computed, ref, watch } from 'vue'
import { keptChoice, useAction, useRows } from '@/page'
import { hasWallets, isIos, notice, registerModuleCustom, toast, untilFetched, usePage } from '@/runtime'
import { hasAppStore } from '@/runtime/app-store'
import { getUserInfo } from '@/services/account/session'
import { currentMajor } from '@/services/course/catalogue'
import { buyVip, getVip, isBySubject, levelsOf, sumOf, type VipAttrValue } from '@/services/question/membership-tiers'
import { useSettings } from '@/services/school/settings'
import { fetchResultPages, needResultPages, payOrder, showPayStatus } from '@/services/shop/checkout-payment'
import type { PayChannel } from '@/services/shop/order'
import { duringPayment } from '@/services/shop/order-reminders'
import { balanceItem, payItems, type PayItem } from '@/services/shop/pay-items'
import { renewBalance } from '@/services/shop/payment'
import { restoreCoins, shortage } from '@/services/shop/study-coins'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { twoDecimals } from '@/utils/money'

const NONE = '当前专业会员服务暂未开放，敬请期待！'

interface Choice {
  /** That it belongs to. */
  majorId?: Id | null
  /** Places of the tier and of its period. Before a tier is chosen, the first with what the learner lacks. */
  type?: number
  selectIndex: number
  /** What is marked, also of other periods. */
  marked: Id[]
}

const nothing: Choice = { selectIndex: 0, marked: [] }

/** An iPhone pays on a page of the browser, as does a phone without wallets. */
const channels = (): Record<'weixin' | 'alipay', PayChannel> =>
  isIos() || !hasWallets() ? { weixin: 'weixinh5', alipay: 'weixinh5' } : { weixin: 'weixinAppAndroid', alipay: 'appAliPay' }

export const useVipModule = registerModuleCustom(() => {
  const page = usePage<{ benefit: string }>()
  const session = useSession()
  const school = useSchool()
  const learner = useLearner()

  const tiers = useRows(getVip, currentMajor)
  const resources = computed(() => tiers.rows.filter(({ isFree }) => isFree === 'N'))
  // Waits for 'done', so that an empty list during loading or after a failure doesn't count as no
  // offer.
  const hasNone = computed(() => tiers.state === 'done' && !resources.value.length)
  page.onShow(async () => {
    await tiers.load()
    if (hasNone.value && page.isFront()) void toast(NONE)
  })

  const kept = keptChoice('vip', nothing)
  // A choice kept for another major is ignored, not erased: switching back brings it back, unless
  // something was chosen in between.
  const choice = computed(() => (sameId(kept.value.majorId, learner.curMajorId) ? kept.value : nothing))
  const choose = (changes: Partial<Choice>): void => {
    // Starts from the choice that counts now, so the first change after a switch of major doesn't
    // carry over the old one's marks.
    kept.value = { ...choice.value, majorId: learner.curMajorId, ...changes }
  }

  // findIndex gives -1 when no tier has the wanted benefit, and max turns that into the first
  // tier.
  const fitting = computed(() =>
    Math.max(
      0,
      resources.value.findIndex(({ benefitList }) => benefitList.some(({ code }) => code === page.query.benefit)),
    ),
  )
  const type = computed(() => {
    const chosen = choice.value.type ?? fitting.value
    // The school may have taken it off its list.
    return resources.value[chosen] ? chosen : 0
  })
  const tier = computed(() => resources.value[type.value])
  const levelArr = computed(() => (tier.value ? levelsOf(tier.value) : []))
  const selectIndex = computed(() => (levelArr.value[choice.value.selectIndex] ? choice.value.selectIndex : 0))
  const level = computed(() => levelArr.value[selectIndex.value])

  const isSelect = ({ courseId }: VipAttrValue): boolean => choice.value.marked.some((id) => sameId(id, courseId))
  // Marks that this period doesn't offer are left out but not forgotten: with 3 and 7 marked and
  // only 3 and 5 on offer, 3 alone is counted and paid.
  const selected = computed(() => level.value?.list.filter(isSelect) ?? [])
  const price = computed(() => sumOf(selected.value, 'price'))

  function toggle(item: VipAttrValue): void {
    const others = choice.value.marked.filter((id) => !sameId(id, item.courseId))
    choose({ marked: isSelect(item) ? others : [...others, item.courseId] })
  }

  const isReviewed = computed(() => hasAppStore() && school.isReviewed)
  const cartArr = computed<PayItem[]>(() => {
    const { pay_wx_app_switch = 0, yue_pay_switch = 0, ali_pay_switch = 0 } = school.orgInfo
    const balance = { ...balanceItem(''), number: session.userInfo.nowMoney }
    // goToBuy pays with the first item without asking, so the balance has to be the only one here.
    if (isReviewed.value) return [balance]
    return payItems({ payWeixinOpen: pay_wx_app_switch, yuePayStatus: yue_pay_switch, aliPayStatus: ali_pay_switch }, balance)
  })
  const settings = useSettings({ onDemand: true })
  const showBottomModal = ref(false)
  // Nobody pays for nothing.
  watch(
    () => showBottomModal.value && !selected.value.length,
    (isGone) => {
      // Closing the sheet below turns the watched condition false and calls this once more, which
      // ends here.
      if (!isGone) return
      showBottomModal.value = false
      void toast(sameId(kept.value.majorId, learner.curMajorId) ? '所选会员已下架，请重新选择' : '当前考试已切换，请重新选择')
    },
  )
  // Set by selectPayType before buy() reads it; paying by balance leaves the last one in place.
  let payChannel = channels().weixin

  void untilFetched(fetchResultPages)

  /** Once there is one, this page could only make another: also after a reload its result takes the page's place. */
  const ordered = keptChoice('ordered', '')
  const showOrdered = (): Promise<boolean> => showPayStatus(page, ordered.value, { unsure: 1 })
  if (ordered.value) page.onReady(() => void showOrdered())

  /** The order's own page doesn't take coins: they pay it at once, or there is none. */
  async function needCoins(): Promise<void> {
    await restoreCoins()
    await getUserInfo()
    if (Number(session.userInfo.nowMoney) < Number(twoDecimals(price.value))) throw shortage()
  }

  /** Makes the order and pays it. From then on the page is over: what has become of it is told on the result's. */
  async function buy(payType: PayItem['value']): Promise<void> {
    // Price and items are taken before the first wait, so a later change of the marks can't make
    // them differ.
    const payPrice = twoDecimals(price.value)
    const items = selected.value.map(({ courseId, courseName, otPrice, price: salePrice }) => ({
      uid: session.userInfo.userId,
      courseId,
      courseName,
      productType: 11 as const,
      primaryPrice: otPrice,
      salePrice,
      payChannel,
      payType,
    }))
    // Has to come before the order is made: a shortage thrown here leaves no unpaid order behind.
    if (payType === 'yue' && hasAppStore()) await needCoins()
    await needResultPages()
    // The waits above give the learner time to leave; then no order is made.
    if (!page.isFront()) return
    const { msg, data: order } = (await buyVip(items)) ?? {}
    if (msg) throw msg
    if (!order?.orderNo) throw UNANSWERED
    const { orderNo, payType: agreed } = order
    // Kept before the payment starts, so that after a failed or broken-off one the page leads to
    // this order and doesn't make a second.
    ordered.value = orderNo
    await payOrder(page, { orderNo, payType: agreed, payChannel, payPrice, isNormal: false, isOver: true, waiting: '加载中' })
  }

  const selectPayType = useAction(async ({ value }: PayItem) => {
    if (value !== 'yue') payChannel = channels()[value]
    showBottomModal.value = false
    await duringPayment(page, () => notice.during(buy(value), '加载中'))
  })

  function goToBuy(): void {
    // Comes first, since an existing order matters more than what is marked now.
    if (ordered.value) return void showOrdered()
    if (!session.isLogin) return void toLogin()
    if (!selected.value.length) return void toast(isBySubject(tier.value!) ? '请选择科目' : '请选择专业')
    if (isReviewed.value) void selectPayType(cartArr.value[0]!)
    else {
      showBottomModal.value = true
      // A refund may have come, or a purchase on another phone.
      renewBalance()
      if (!school.isLoaded) void settings.load()
    }
  }

  return {
    tiers,
    resources,
    hasNone,
    type,
    tier,
    levelArr,
    selectIndex,
    level,
    isSelect,
    toggle,
    selected,
    price,
    cartArr,
    settings,
    showBottomModal,
    selectPayType,
    goToBuy,
    toprice: computed(() => sumOf(selected.value, 'otPrice')),
    summary: computed(() => (level.value ? `已选${selected.value.length}科${level.value.name}` : '')),
    chooseTier: (next: number): void => {
      // Tapping the current tier must not reset its period. Another tier starts at its first
      // period, while the marks stay.
      if (next !== type.value) choose({ type: next, selectIndex: 0 })
    },
    chooseLevel: (next: number): void => choose({ selectIndex: next }),
  }
})
