/*
 * Follows an order after it was paid: sending, arrival, review, buying again and refund.
 * `openPaidOrder` leads to the details of a paid order and returns its number, with which the
 * tests then act for the shop through `answerAtDesk`. After such an act `returnToApp` brings the
 * page up to date. The last two tests deal with entries that don't exist and with answers that got
 * lost.
 */
import type { Locator, Route } from '@playwright/test'
import { addPictures } from './forms'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, SHOP } from './shopping'

const ORDERS = `${SHOP}/users/order_list/index`
const DETAILS = `${SHOP}/order_details/index`
const REVIEW = `${SHOP}/users/goods_comment_con/index`
const FORM = `${SHOP}/users/goods_return/index`
const REFUNDS = `${SHOP}/users/user_return_list/index`

/** Opens their order of notebooks, paid from the balance, and returns its number. */
async function openPaidOrder(phone: Phone): Promise<string> {
  // Granted beforehand, so that adding pictures isn't held up by the question for permission.
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await phone.signInAs('shopper')
  await phone.open(ORDERS)
  // Only the beginning of the name is fixed, so something may follow it.
  await phone.front.getByRole('button', { name: /^待发货/ }).click()
  await phone.front.getByRole('article').filter({ hasText: '错题活页本' }).getByRole('button', { name: '查看详情' }).click()
  await phone.expectPage(DETAILS)
  // Read after the page has changed, as the address of the list doesn't carry the number. Without
  // `order_id` this would be null despite the type.
  return new URL(phone.page.url()).searchParams.get('order_id')!
}

const pictures = ({ front }: Phone): Locator => front.getByRole('button', { name: /^查看图片/ })

async function addPicture(phone: Phone): Promise<void> {
  // Counts first, so it works with any number of pictures already there. Waiting for one more
  // keeps two uploads from overlapping when it is called in a loop.
  const before = await pictures(phone).count()
  await addPictures(phone, '上传图片')
  await expect(pictures(phone)).toHaveCount(before + 1)
}

test('an order is sent, arrives and is reviewed with pictures; bought again, it is one checkout', async ({ page, phone }) => {
  const orderNo = await openPaidOrder(phone)
  await phone.answerAtDesk(orderNo, '快递发货')
  await phone.returnToApp()
  await phone.press('查看物流')
  await expect(phone.front.getByText('快递单号：SF')).toBeVisible()
  await expect(phone.front.getByRole('list', { name: '物流进度' }).getByRole('listitem')).toHaveCount(1)
  await page.goBack()
  await phone.press('确认收货')
  await phone.answer('确定')
  await expect(page.getByText('操作成功')).toBeVisible()
  await phone.front.getByRole('button', { name: /去评价/ }).click()
  await phone.expectPage(REVIEW)

  // The end of the order number sets this review apart, so that it can be found again among others
  // of the same product.
  const words = `纸张厚实，拆装顺手，订单尾号${orderNo.slice(-6)}`
  await phone.press('立即评价')
  await expect(page.getByText('请填写你对宝贝的心得！')).toBeVisible()
  await phone.front.getByLabel('评价内容').fill(words)
  // `force` skips Playwright's checks on whether the radio itself can receive the click.
  await phone.front.getByRole('group', { name: '商品质量' }).getByRole('radio', { name: '4星' }).check({ force: true })
  // Four pictures less the deleted one leave three, and this count has to hold after the reload
  // and in the published review.
  for (let count = 0; count < 4; count++) await addPicture(phone)
  await phone.press('删除图片2')
  await expect(pictures(phone)).toHaveCount(3)
  // What has been written waits.
  await page.reload()
  await expect(pictures(phone)).toHaveCount(3)
  await phone.press('立即评价')
  await expect(page.getByText('感谢您的评价!')).toBeVisible()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByRole('heading', { name: '已完成' })).toBeVisible()

  const made: string[] = []
  page.on('request', (request) => request.url().endsWith('/preOrderApi') && made.push(request.url()))
  await phone.front.getByRole('button', { name: '再次购买' }).dblclick()
  await phone.expectPage(CHECKOUT)
  // Both clicks are over and the checkout is open, so a second request would have been recorded.
  // Going back once must lead to the details, which shows that a single checkout was opened.
  expect(made).toHaveLength(1)
  await page.goBack()
  await phone.expectPage(DETAILS)
  await page.goBack()
  await phone.expectPage(ORDERS)

  // The product itself shows the newest review alone, which may be somebody else's by now.
  await phone.open(`${SHOP}/users/goods_comment_list/index?productId=2101`)
  const review = phone.front.getByRole('article').filter({ hasText: words })
  await expect(review.getByRole('img', { name: '4星' })).toBeVisible()
  await expect(review.getByRole('button', { name: '查看图片' })).toHaveCount(3)
})

test('a refund that is refused leaves the order as it was; asked for again and granted, the money is back', async ({ page, phone }) => {
  const orderNo = await openPaidOrder(phone)
  // Starts at the order's details and ends at the list of refunds. Halfway it leaves the form and
  // returns, because reason, words and picture have to be kept. The second call again expects a
  // single picture, so nothing may remain from the application sent before.
  const apply = async (): Promise<void> => {
    await phone.press('申请退款')
    await phone.front.getByRole('button', { name: /^退款原因/ }).click()
    const reasons = page.getByRole('dialog', { name: '退款原因' })
    await reasons.getByRole('radio', { name: '与描述不符' }).click()
    await reasons.getByRole('button', { name: '确定' }).click()
    await phone.front.getByLabel('退款说明').fill('颜色和图片差得太多')
    await addPicture(phone)
    await page.goBack()
    await phone.press('申请退款')
    await expect(phone.front.getByRole('button', { name: /^退款原因/ })).toContainText('与描述不符')
    await expect(pictures(phone)).toHaveCount(1)
    await phone.press('申请退款')
    await expect(page.getByText('申请成功')).toBeVisible()
    await phone.expectPage(REFUNDS)
  }
  const refund = phone.front.getByRole('button').filter({ hasText: orderNo })
  // Asks the service instead of a page, so the amount can't be an old one still on display.
  const balance = async (): Promise<string> => {
    const token = await phone.stored('token')
    const headers = { authorization: `Bearer ${token}`, 'admin-token': token }
    return (await (await page.request.get('/api-shop/front/user', { headers })).json()).data.nowMoney
  }

  await apply()
  await expect(refund).toContainText('退款中')
  await refund.click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByText('颜色和图片差得太多')).toBeVisible()
  // While the refund is undecided, the order can be neither refunded again, confirmed nor bought
  // again.
  await expect(phone.front.getByRole('button', { name: /退款|收货|购买/ })).toHaveCount(0)
  await phone.answerAtDesk(orderNo, '拒绝退款')
  await phone.returnToApp()
  await expect(phone.front.getByText('商家拒绝退款')).toBeVisible()
  await expect(phone.front.getByRole('heading', { name: '待发货' })).toBeVisible()

  // Taken after the refusal and before the second application, so that the difference is this
  // refund alone.
  const before = await balance()
  // Whatever the shop tells of the order.
  await page.route('**/order/applyRefund?*', (route) => route.fulfill({ json: { code: 200, data: { orderId: orderNo } } }))
  await apply()
  await page.unroute('**/order/applyRefund?*')
  await phone.answerAtDesk(orderNo, '同意退款')
  await phone.returnToApp()
  await expect(refund).toContainText('已退款')
  // 100.00 has to become 145.80. Sums of such fractions are not exact in floating point, so the
  // comparison allows a tiny difference.
  expect(Number(await balance())).toBeCloseTo(Number(before) + 45.8)
  await phone.open(ORDERS)
  await phone.press('退货列表')
  await expect(refund).toContainText('已退款')

  // Opened by its address, the form must still turn away an order that already has its refund.
  await phone.open(`${FORM}?orderId=${orderNo}`)
  await expect(page.getByText('该订单已申请退款')).toBeVisible()
  await expect(phone.front).not.toHaveAttribute('data-page', FORM)
})

test('a parcel and a review that don’t exist lead back, with the shop’s reason', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  // Both are opened directly, with an order that doesn't exist, and have to end at the home page.
  for (const address of [`${SHOP}/users/goods_logistics/index?orderId=1`, `${REVIEW}?unique=1&orderId=1&id=1`]) {
    await phone.open(address)
    await expect(page.getByText('订单不存在')).toBeVisible()
    await phone.expectPage('/views/homes/home/home')
  }
})

test('a review and a refund whose answers got lost end as if they had come', async ({ page, phone }) => {
  const loseAnswer = async (route: Route): Promise<void> => {
    // The request does reach the service and takes effect there; the page just never learns of it.
    await route.fetch()
    await route.abort()
  }
  const orderNo = await openPaidOrder(phone)
  await phone.answerAtDesk(orderNo, '快递发货')
  // Not every shop numbers the lines of an order.
  await page.route('**/order/getOrderDetail*', async (route) => {
    const response = await route.fetch()
    // Works on the raw text: `"unique":123,"id":1` becomes `"id":1`. The pattern needs digits and
    // a comma after them, so the rest stays valid JSON.
    await route.fulfill({ response, body: (await response.text()).replace(/"unique":\d+,/g, '') })
  })
  await phone.returnToApp()
  await phone.press('确认收货')
  await phone.answer('确定')
  await phone.front.getByRole('button', { name: /去评价/ }).click()
  await phone.front.getByLabel('评价内容').fill('纸张厚实')
  await page.route('**/order/orderComment', loseAnswer)
  await phone.press('立即评价')
  await expect(page.getByText('感谢您的评价!')).toBeVisible()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByRole('heading', { name: '已完成' })).toBeVisible()

  await page.route('**/order/orderRefundVerify', loseAnswer)
  // Nor can the order be asked for: the next try finds out.
  await page.route('**/order/getOrderDetail*', (route) => route.abort())
  await phone.press('申请退款')
  await phone.expectPage(FORM)
  // The reason has to be filled in already, although the order can't be read at this moment.
  await expect(phone.front.getByRole('button', { name: /^退款原因/ })).not.toContainText('请选择')
  await phone.press('申请退款')
  await expect(page.getByText('请求失败')).toBeVisible()
  // Without a handler given, `unroute` removes both routes of this pattern, so the order's real
  // answer comes through again.
  await page.unroute('**/order/getOrderDetail*')
  await page.unroute('**/order/orderRefundVerify')
  // The first try did reach the service. The second has to find that refund and end as a success,
  // not as a refusal.
  await phone.press('申请退款')
  await expect(page.getByText('申请成功')).toBeVisible()
  await phone.expectPage(REFUNDS)
})
