import { computed, watch } from 'vue'
import { formerText, giveWay, keptChoice, useAction, useAnswer } from '@/page'
import { isIos, modal, notice, registerModuleCustom, toast, usePage } from '@/runtime'
import { haveSettings } from '@/services/school/settings'
import { useAccountBalance } from '@/services/shop/account-balance'
import { getPayConfig, type PayType } from '@/services/shop/order'
import { useOwnFigures } from '@/services/shop/own-figures'
import { payItems, wechatChannel } from '@/services/shop/pay-items'
import { payWithoutOrder, warnOfPayingTwice } from '@/services/shop/payment'
import { alipayFull, appWechat, getRechargeApi, transferIn } from '@/services/shop/wallet'
import { useSchool } from '@/store/school'
import { amountFault, wholeYuan } from './amount'

const ACCOUNT = '/packages/shop/pages/users/user_money/index'

const UNSURE = '支付结果确认中'

export const RECHARGE = 0
export const TRANSFER = 1

/** Offered until the shop has said what it takes, which it may fail to. */
const wallets = { payWeixinOpen: 1, yuePayStatus: 0, aliPayStatus: 1 }

/** Money for the member's balance: paid in, or earned as commission. */
export const useUserPaymentModule = registerModuleCustom(() => {
  const page = usePage()
  const school = useSchool()
  const options = useAnswer(getRechargeApi, undefined, { covers: true, whenMissing: true })
  /** A school without amounts of its own may answer nothing at all. */
  const isReady = computed(() => Boolean(options.data) || options.state === 'done')
  const switches = useAnswer(getPayConfig, undefined, { whenMissing: true })
  const account = useAccountBalance()

  const active = keptChoice('active', RECHARGE)
  const picList = computed(() => options.data?.rechargeQuota ?? [])
  /** The place of the chosen amount; behind the last one stands the learner's own. */
  const activePic = keptChoice('quota', 0)
  /** The learner's own amount, and the commission to transfer, as they are typed. */
  const money = keptChoice('money', '')
  const number = keptChoice('commission', '')
  /** None where they have typed one: the school may offer others by now, and another one would stand in that place. */
  const quota = computed(() => (money.value ? undefined : picList.value[activePic.value]))

  const cartArr = computed(() => payItems({ ...wallets, ...switches.data, yuePayStatus: 0 }))
  const payType = keptChoice<PayType | ''>('payType', 'weixin')
  watch(cartArr, (items) => {
    if (!items.some(({ value }) => value === payType.value)) payType.value = items[0]?.value ?? ''
  })

  function picCharge(place: number): void {
    activePic.value = place
    if (picList.value[place]) money.value = ''
  }
  const addMoney = (): void => void (money.value = wholeYuan(money.value))

  /** With its new figures, and only once among the opened pages. */
  async function showAccount(told: string, icon: 'success' | 'none' = 'success'): Promise<void> {
    await toast(told, icon)
    await giveWay(page, ACCOUNT)
  }

  async function recharge(): Promise<void> {
    if (isIos() && !(await haveSettings())) return
    if (isIos() && school.isReviewed) {
      return void modal({ title: '提示', content: '由于相关规范，ios功能暂不可用', showCancel: false })
    }
    // A phone may leave the field focused.
    addMoney()
    const fault = quota.value ? '' : amountFault(money.value)
    if (fault) throw fault
    if (!payType.value) throw '请选择支付方式'

    const before = await notice.during(account.soFar())
    if (account.isAwaited && !(await modal({ content: '上一笔充值的结果还在确认中，确定要再充值一笔吗？' }))) return

    const order = { price: quota.value?.price ?? Number(money.value), rechar_id: quota.value?.id ?? 0 }
    const ask = async () => {
      if (payType.value === 'alipay') return { payType: payType.value, ...(await alipayFull({ ...order, from: 'appAliPay', payType: payType.value })) }
      return { payType: 'weixin' as const, ...(await appWechat({ ...order, from: wechatChannel(), type: 0 })) }
    }
    // The phone may end the app while another one has the wallet open.
    const { former } = account
    account.awaitMore(before)
    let outcome: Awaited<ReturnType<typeof payWithoutOrder>>['outcome'] = 'failed'
    try {
      outcome = (await notice.during(payWithoutOrder(page, ask), '正在支付')).outcome
    } finally {
      if (outcome !== 'paid' && outcome !== 'unclear') account.awaitMore(former)
    }
    if (outcome === 'paid') {
      return (await notice.during(account.hasArrived(before), '正在支付')) ? showAccount('支付成功') : showAccount(UNSURE, 'none')
    }
    if (outcome === 'unclear') return void warnOfPayingTwice()
    if (outcome !== 'left') void toast(outcome === 'cancelled' ? '取消支付' : '支付失败')
  }

  async function transfer(): Promise<void> {
    const price = Number(number.value)
    if (!number.value.trim() || !Number.isFinite(price) || price < 0) throw '请输入金额'
    const coins = isIos() ? '。苹果设备上转入的是学币，不能在其他设备上使用' : ''
    const isSure = await modal({ title: '转入余额', content: `转入余额后无法再次转出，确认是否转入余额${coins}` })
    if (!isSure) throw '已取消'
    await showAccount(await notice.during(transferIn(price)).then(() => '转入成功', formerText))
  }

  const submitSub = useAction(() => (active.value === TRANSFER ? transfer() : recharge()))

  useOwnFigures()

  return { options, isReady, account, active, picList, activePic, quota, money, number, cartArr, payType, picCharge, addMoney, submitSub }
})
