/*
 * Plays payments from the checkout to their end and checks what the learner reads, where the page
 * leads and whether the points task is reported. `pay` fakes the wallet's outcome, the services
 * and the page, then moves the clock on and declines each modal until `payOrder` and any reminder
 * after it are through. The table is about learners who stay at the checkout; the tests below it
 * are about those who leave, also while another payment is under way.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installPages, messages, phone, type Page } from '@/runtime'
import { payOrder } from './checkout-payment'
import type { PayType } from './order'
import { duringPayment } from './order-reminders'

/** What each service answers, by the end of its path: a body, a status with a text, or nothing at all. */
type Answers = Record<string, object | [status: number, text: string] | null>

const RESULT = '/packages/shop/pages/order_pay_status/index'
const ALIPAY_RESULT = '/packages/shop/pages/users/alipay_return/alipay_return'

const good = { code: 200, data: {} }
const weixin = { code: 200, data: { payType: 'weixin', jsConfig: { packages: 'prepaid' } } }
const alipay = { code: 200, data: { payType: 'alipay', alipayRequest: 'signed' } }
const yue = { code: 200, data: { payType: 'yue' } }
const byBalance = { payType: 'yue' } as const
const paidRecord = { code: 200, data: { orderId: '7', paid: true } }
const unheard = { code: 500, msg: '未收到支付结果' }
const result = (told = {}) => ['replace', RESULT, { order_id: '7', ...told }]
/**
 * Alipay's result is opened on top of the checkout and doesn't replace it, because `pay` never
 * sets `isOver`.
 */
const alipayResult = (told = {}) => ['open', ALIPAY_RESULT, { out_trade_no: '7', payChannel: 'appAlipay', ...told }]
const MAYBE_PAID = '订单可能已支付，请先查看支付结果，以免重复购买\n订单编号 7'
/**
 * The order number is part of the text, so a case that expects this reminder has to pay order 8.
 */
const UNPAID = '订单已提交，尚未支付\n订单编号 8'
const refused = { code: 500, msg: '余额不足' }

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  installPages([])
  // `pay` reads the toast at each step: one left over from the former case would count as said.
  messages.toast = null
})
afterEach(() => vi.useRealTimers())

/** Pays an order, asked to be paid by WeChat unless another way is named, and tells what came of it. */
async function pay(outcome: string, answers: Answers, { leavesAt = '', orderNo = '7', payType = 'weixin' as PayType } = {}) {
  const calls: string[] = []
  const moves: unknown[] = []
  const said: string[] = []
  let isFront = true
  phone.outcomes = { payment: outcome }
  vi.stubGlobal('fetch', (address: string) => {
    const path = new URL(address, 'http://school').pathname.split('/').at(-1)!
    calls.push(path)
    // The learner leaves while this request is under way, before its answer is there.
    if (path === leavesAt) isFront = false
    // `in` tells a service named with `null`, whose request fails, from one that isn't named and
    // answers `good`.
    const answer = path in answers ? answers[path] : good
    if (!answer) return Promise.reject(new TypeError('offline'))
    return Promise.resolve(Array.isArray(answer) ? new Response(answer[1], { status: answer[0] }) : Response.json(answer))
  })
  // The moves return promises because `payOrder` chains its reminder to `page.back()`.
  const move = (name: string) => (...to: unknown[]) => Promise.resolve(moves.push([name, ...to]))
  const page = { isFront: () => isFront, replace: move('replace'), open: move('open'), back: move('back'), onUnload: () => undefined } as unknown as Page

  let isDone = false
  const paid = payOrder(page, { orderNo, payType, payChannel: 'weixinAppAndroid', payPrice: '65.00', isNormal: true, taskId: '3' })
  void paid.finally(() => (isDone = true))
  // A reminder comes after the end.
  for (let later = 0; later < 20; later += Number(isDone)) {
    // Steps of 50 ms are short enough to see each message. Once the payment is done, about twenty
    // of them, a second in all, leave time for a reminder.
    await vi.advanceTimersByTimeAsync(50)
    const [modal] = messages.modals
    const text = modal?.content ?? messages.toast?.text
    // A message stays for several steps, so it is noted only when it differs from the last one.
    if (text && said.at(-1) !== text) said.push(text)
    // Without an answer a modal would stay open, and a payment that waits for it would never end.
    modal?.answer(false)
  }
  await paid
  expect(messages.notice).toBe(null)
  // Only the first move counts; it is `undefined` if the page has stayed.
  return { said, move: moves[0], tasks: calls.filter((path) => path === 'integralSave').length, calls }
}

// When `orderPay` gets no answer, an order paid from the balance may be paid already and its
// result is `unsure`; with WeChat no wallet has opened yet, so it is a plain failure. A 502 or 504
// counts as no answer, even if its body looks like the shop's own refusal.
test.each<[string, Parameters<typeof pay>, said: string[], move: unknown, tasks: number]>([
  ['WeChat has paid', ['paid', { orderPay: weixin }], ['支付成功'], result({ msg: '支付成功' }), 1],
  ['the shop hasn’t heard of it', ['held', { orderPay: weixin, wechatQueryPayResult: unheard }], ['未收到支付结果'], undefined, 0],
  ['the shop doesn’t say whether it has heard', ['paid', { orderPay: weixin, wechatQueryPayResult: null }], [], result({ unsure: 1 }), 0],
  ['WeChat was cancelled', ['cancelled', { orderPay: weixin }], [], result({ status: 2 }), 0],
  ['WeChat has failed', ['failed', { orderPay: weixin }], ['支付失败'], result({ msg: '支付失败' }), 0],
  ['Alipay was cancelled', ['cancelled', { orderPay: alipay }], [], alipayResult({ status: 2 }), 0],
  ['Alipay has paid', ['paid', { orderPay: alipay }], ['支付成功'], alipayResult({ unsure: 1 }), 1],
  ['Alipay has failed', ['failed', { orderPay: alipay }], ['支付失败'], alipayResult(), 0],
  ['the wallet’s service refuses', ['paid', { orderPay: alipay, pay: { code: 500 } }], ['支付失败'], alipayResult(), 0],
  ['the wallet’s service refuses what another window has paid', ['paid', { orderPay: alipay, pay: { code: 409 }, getOrderDetail: paidRecord }], [], result(), 0],
  ['Alipay’s service doesn’t answer', ['paid', { orderPay: alipay, pay: null }], [], alipayResult({ unsure: 1 }), 0],
  ['WeChat’s service doesn’t answer', ['paid', { orderPay: weixin, pay: [504, ''] }], [], result({ unsure: 1 }), 0],
  ['nothing was left to pay', ['paid', { orderPay: yue }], ['支付成功'], result({ status: 1 }), 1],
  ['the shop refuses', ['paid', { orderPay: refused }, { ...byBalance, orderNo: '8' }], ['余额不足', UNPAID], ['back'], 0],
  ['another window has paid', ['paid', { orderPay: { code: 500, msg: '订单已支付' }, getOrderDetail: paidRecord }], ['订单已支付'], result(), 0],
  ['WeChat hasn’t even been named', ['paid', { orderPay: null }], ['请求失败'], result(), 0],
  ['no answer comes', ['paid', { orderPay: null }, byBalance], [], result({ unsure: 1 }), 0],
  ['an answer says nothing', ['paid', { orderPay: { code: 200, data: null } }, byBalance], [], result({ unsure: 1 }), 0],
  ['a gateway answers', ['paid', { orderPay: [502, '<h1>Bad Gateway</h1>'] }, byBalance], [], result({ unsure: 1 }), 0],
  ['a gateway answers as the shop would', ['paid', { orderPay: [504, '{"code":500,"msg":"超时"}'] }, byBalance], [], result({ unsure: 1 }), 0],
])('a payment when %s', async (_, given, said, move, tasks) => {
  expect(await pay(...given)).toMatchObject({ said, move, tasks })
})

test('who has left the checkout gets no wallet over another page, but hears what has become of the order', async () => {
  // The list of calls shows that the wallet's service was never asked. `getOrderDetail` is there
  // because the reminder first checks whether the order has been paid meanwhile.
  expect(await pay('paid', { orderPay: weixin }, { leavesAt: 'orderPay', orderNo: '8' })).toMatchObject({ said: [UNPAID], move: undefined, calls: ['orderPay', 'getOrderDetail'] })
  expect(await pay('paid', { orderPay: null }, { leavesAt: 'orderPay', ...byBalance })).toMatchObject({ said: [MAYBE_PAID], move: undefined })
  // Nothing was left to pay here, so the task is reported and success is told although the learner
  // has gone.
  expect(await pay('paid', { orderPay: yue }, { leavesAt: 'orderPay' })).toMatchObject({ said: ['支付成功'], move: undefined, tasks: 1 })
})

test('nobody is reminded of an order while another one is being paid', async () => {
  let end = (): void => undefined
  // This payment stays open until `end` is called, and reminders are held back as long.
  const other = duringPayment({ isFront: () => true } as Page, () => new Promise<void>((resolve) => (end = resolve)))
  expect((await pay('paid', { orderPay: weixin }, { leavesAt: 'orderPay', orderNo: '8' })).said).toEqual([])
  end()
  await other
  await vi.advanceTimersByTimeAsync(1000)
  expect(messages.modals.map(({ content }) => content)).toEqual([UNPAID])
  messages.modals[0]!.answer(false)
})
