/*
 * Sells study coins through the demo App Store. A purchase takes two calls: the first leaves a
 * record of the chosen product with the member, and the second brings a receipt that must fit this
 * record before the coins are booked. Two marks keep a purchase from counting twice, one on the
 * store's purchase and one on the member's record. The coins go into the wallet that the shop's
 * other routes use, so the balance and the bill are read from there.
 */
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { coinProducts } from '../../data/study-coins'
import { number, same } from '../../fields'
import { toCents } from '../../money'
import { ok, page, Refusal, rows, type Call, type Routes } from '../../topic'
import { findPurchase, openPurchases, productsNamed, sell } from '../app-store'
import { book, bookingRecord, COINS_BOUGHT, wallet } from '../wallet'

const API = '/api-pro/school/member/appleProduct'

/** A purchase that a member has begun, and the receipt that has ended it. */
interface RechargeRecord {
  appleRechargeId: string
  appleProductId: number
  receipt?: string
}

const records = rememberOfMember('study coin purchases', () => [] as RechargeRecord[])

/** It comes until its answer has got through, so only the first time counts. */
function takeReceipt(call: Call, member: Member): void {
  const { appleRechargeId, receipt } = call.data
  // Searched among the member's own records only, so the id of another member's record finds
  // nothing.
  const record = records(member).find((own) => same(own.appleRechargeId, appleRechargeId))
  const product = coinProducts.find((own) => own.appleProductId === record?.appleProductId)
  const purchase = findPurchase(call, receipt)
  if (!record || !purchase || purchase.productid !== product?.productid || !same(purchase.username, member.userId)) throw new Refusal(500, '充值凭证无效')
  // This must come before the check of the record: a repeated delivery finds its record used as
  // well, and would get an error instead of the answer it is waiting for.
  if (purchase.isTaken) return
  if (record.receipt) throw new Refusal(500, '该充值记录已使用')
  record.receipt = purchase.receipt
  purchase.isTaken = true
  // The amount comes from the product list, not from the call. It goes to the coins by name,
  // whichever phone delivers the receipt.
  book(member, 'coins', COINS_BOUGHT, toCents(product.coin))
}

/** The coins that members buy on iPhones, and what an iPhone asks of its App Store. */
export const routes: Routes = {
  // `isDefault` narrows the list only when it is asked for; `money` is a lower bound that includes
  // the price itself.
  [`GET ${API}/list`]: ({ data }) => rows(coinProducts.filter(({ isDefault, money }) => (isDefault || !number(data.isDefault)) && money >= number(data.money))),

  [`GET ${API}/account`]: (call) => ok({ studyCoin: wallet(needMember(call)).coins.balance / 100 }),

  [`POST ${API}/appleRecharge`]: (call) => {
    const member = needMember(call)
    const product = coinProducts.find(({ appleProductId }) => same(appleProductId, call.data.appleProductId))
    if (!product) throw new Refusal(500, '充值商品不存在')
    const own = records(member)
    // Records are only appended, so the count gives a new id each time: the second one of member
    // 10001 is `10001-2`.
    const record = { appleRechargeId: `${member.userId}-${own.length + 1}`, appleProductId: product.appleProductId }
    own.push(record)
    return ok(record)
  },

  [`POST ${API}/appleReceipt`]: (call) => {
    takeReceipt(call, needMember(call))
    return ok()
  },

  [`POST ${API}/flowDetails`]: (call) => page(call, wallet(needMember(call)).coins.bill.map(bookingRecord)),

  'GET /demo/app-store/products': ({ data }) => productsNamed(data.ids),
  'GET /demo/app-store/purchases': openPurchases,
  'POST /demo/app-store/purchases': sell,
}
