import { shallowRef } from 'vue'
import { change, createOutbox, endpoint, orNothing } from '@/calls'
import { cache, events, log, navigation, PaymentCancelled, storage } from '@/runtime'
import { appStore, hasAppStore, type StorePurchase } from '@/runtime/app-store'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { renewBalance, warnOfPayingTwice } from './payment'
import type { BillRecord } from './wallet'

/** Study coins, which are bought in the App Store. */

export interface AppleProduct {
  appleProductId: Id
  /** As the store knows it. */
  productid: string
  coin: number
  /** In yuan. */
  money: number
}

const API = '/api-pro/school/member/appleProduct'

export const getMemberappleproduct = endpoint<AppleProduct[]>('GET', `${API}/list`)
export const getMemberAccount = endpoint<{ studyCoin: number }>('GET', `${API}/account`)
export const getFlowDetails = endpoint<BillRecord[]>('POST', `${API}/flowDetails`, { reads: { pm: 'number' } })
const appleRecharge = change<{ appleRechargeId: Id }>('POST', `${API}/appleRecharge`, { needed: 'appleRechargeId' })
const appleReceipt = change('POST', `${API}/appleReceipt`, { isPrivate: true, repeats: true })

/** An event: the school has heard of a purchase, or is about to. */
export const COINS_CHANGED = 'coinsChanged'
/** An event: a product was picked from all that there are. */
export const COINS_CHOSEN = 'coinsChosen'

/** A purchase that the school has recorded before it was paid. Of one that has failed the store may still say later that it was paid. */
interface Begun {
  appleRechargeId: Id
  productid: string
  memberId: Id
  time: number
  receipt?: string
}

const BEGUN = 'coinPurchase:'
const KEPT_SECONDS = 90 * 24 * 3600
const keyOf = (appleRechargeId: Id): string => `${BEGUN}${appleRechargeId}`
const keep = (begun: Begun): void => cache.set(keyOf(begun.appleRechargeId), begun, KEPT_SECONDS)
const begunPurchases = (): Begun[] => storage.keys(BEGUN).flatMap((key) => cache.get<Begun>(key) || [])

type Receipt = Required<Pick<Begun, 'appleRechargeId' | 'receipt'>>

/** What the school has said last to a receipt that it hasn't taken. */
const lastWord = shallowRef('')
/** What the school has taken in this run: a store that was asked before that may still name it. */
const taken = new Set<string>()

/** Somebody has paid for it, so no refusal is final. */
const receipts = createOutbox<Receipt, unknown>('coinReceipts', {
  send: ([paid], flags) => appleReceipt({ ...paid }, flags),
  refusal({ text }) {
    lastWord.value = text
    return 'again'
  },
  settled(sent) {
    for (const { appleRechargeId, receipt } of sent) {
      storage.remove(keyOf(appleRechargeId))
      taken.add(receipt)
    }
    lastWord.value = ''
    renewBalance()
    events.emit(COINS_CHANGED)
  },
})

/** Paid by this member, and the school hasn't taken the receipt. */
export const isAwaited = (): boolean => receipts.waiting().length > 0
/** What they are told of that: why the school hasn't, where it has said so. */
export const awaitedText = (next = '请稍候'): string => `已付款，学币${lastWord.value ? `尚未到账（${lastWord.value}）` : '正在到账'}，${next}`

function deliver(begun: Begun, receipt: string): void {
  const { memberId, time, appleRechargeId } = begun
  keep({ ...begun, receipt })
  receipts.keep(String(appleRechargeId), { appleRechargeId, receipt }, { memberId, time })
  events.emit(COINS_CHANGED)
}

/** The record of its own payment: the last that was begun before it for the same product and member. */
const recordOf = ({ productid, username, receipt, time }: StorePurchase): Begun | undefined =>
  begunPurchases()
    .filter((begun) => begun.productid === productid && sameId(begun.memberId, username) && begun.time <= time)
    .sort((one, other) => one.time - other.time)
    .findLast((begun) => !begun.receipt || begun.receipt === receipt)

/** What the store has sold on this phone, and said that it hasn't, is delivered after all. Rejects while the store can't be asked. */
async function deliverSold(): Promise<void> {
  for (const purchase of (await (await appStore())?.restore()) ?? []) {
    const begun = taken.has(purchase.receipt) ? undefined : recordOf(purchase)
    if (begun) deliver(begun, purchase.receipt)
  }
}

/** Whether the member has paid for coins that haven't come: who doesn't know pays again, or gives up their account with them. */
export async function areCoinsDue(): Promise<boolean> {
  if (begunPurchases().length)
    await deliverSold().catch((error: unknown) => {
      log.info('App Store', error)
      throw '暂时无法查询上次付款的结果，请稍后再试'
    })
  void receipts.sendAll()
  return isAwaited()
}

/** Brings what was paid for, as far as store and school can be asked. */
export async function restoreCoins(): Promise<void> {
  await areCoinsDue().catch(orNothing)
  await receipts.sendAll()
}

/** Why the balance can't pay. */
export function shortage(): string {
  if (isAwaited()) return awaitedText()
  return hasAppStore() ? '余额不足！请到“我的”中的“我的学币”充值' : '余额不足！'
}

const isUnpaid = (appleRechargeId: Id): boolean => begunPurchases().some((begun) => sameId(begun.appleRechargeId, appleRechargeId) && !begun.receipt)

/** Returns whether it is known to be paid, and rejects with what the learner is to hear of a payment that wasn't. */
export async function buyCoins({ appleProductId, productid }: AppleProduct): Promise<boolean> {
  const memberId = useSession().uid
  const page = navigation.top()
  // Without a record of its own a payment would bring nothing.
  const { appleRechargeId } = await appleRecharge({ userId: memberId, appleProductId })
  const store = await appStore().catch(() => {
    throw '支付通道失败'
  })
  const [product] = (await store?.products([productid]).catch(log.error)) ?? []
  // Who has left the page has thought better of it.
  if (!store || !product || navigation.top() !== page) return false
  const begun: Begun = { appleRechargeId, productid, memberId, time: Date.now() }
  keep(begun)
  // With the end of the app it would be gone, and the coins of a payment that the store reports late.
  if (!storage.isKept(keyOf(begun.appleRechargeId))) throw '手机存储空间不足，请清理后再充值'
  try {
    const { receipt } = await store.buy(product, String(memberId))
    deliver(begun, receipt)
  } catch (error) {
    log.info('App Store', error)
    // It may have charged all the same: who hears of a failure pays again.
    const isKnown = await deliverSold().then(
      () => true,
      () => error instanceof PaymentCancelled,
    )
    if (!isKnown) {
      void warnOfPayingTwice().then(restoreCoins)
      return false
    }
    if (isUnpaid(appleRechargeId)) throw '支付失败'
  }
  void receipts.sendAll()
  return true
}
