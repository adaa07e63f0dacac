/*
 * Takes an order through its invoice on a phone page: applying, cancelling, issuing and mailing at
 * the office, closing the form early, and searching. Tests that apply first read the number of an
 * order in state 未申请 and from then on find its card by that number, because the state text on the
 * card changes as the test goes on. Two of them fill the long form through one helper that stops
 * short of 申请, so the test itself decides whether the request is refused, loses its answer or
 * meets a dead network.
 */
import type { Route } from '@playwright/test'
import { choose, openAs } from './forms'
import { expect, test, type Phone } from './phone'

const LIST = '/packages/me/views/myInvoice/myInvoice'
const DETAIL = '/packages/me/views/invoiceDetail/invoiceDetail'

/**
 * Matches by the state shown, so once that state changes the same locator points to another card
 * or to none. Keep hold of a card through its number instead.
 */
const invoice = ({ front }: Phone, state: string) => front.getByRole('article').filter({ hasText: state })
/**
 * Takes the first run of at least 18 digits, which passes over shorter ones such as an 11-digit
 * phone number. Only one card may be in that state, since innerText refuses a locator with several
 * matches.
 */
const numberOf = async (phone: Phone, state: string): Promise<string> => /\d{18,}/.exec(await invoice(phone, state).innerText())![0]
const order = ({ front }: Phone, orderNo: string) => front.getByRole('article').filter({ hasText: orderNo })

/** Down to the phone number. */
async function fillIn(phone: Phone, mobile: string): Promise<void> {
  const { front } = phone
  await choose(phone, /发票类型/, '增值税专用发票')
  await front.getByLabel('单位', { exact: true }).check()
  await front.getByLabel('企业名称').fill('湖南远望建设有限公司')
  await front.getByLabel('开票必填').fill('91430100MA4L1ABC2X')
  await choose(phone, /发票内容/)
  await front.getByLabel('收件人').fill('何窈')
  // Province, city and district go in this order, because another province asks for the city anew,
  // as the first test shows.
  await choose(phone, /收件地址/, '湖南省')
  await choose(phone, '选择城市', '株洲市')
  await choose(phone, '选择地区')
  await front.getByPlaceholder('请输入详细地址').fill('天台路1号')
  await front.getByLabel('联系电话').fill(mobile)
}

test('an invoice is applied for, looked at and cancelled', async ({ page, phone }) => {
  await openAs(phone, 'applicant', LIST)
  const { front } = phone
  const orderNo = await numberOf(phone, '未申请')
  const apply = order(phone, orderNo).getByRole('button', { name: '发票申请' })
  await apply.click()
  // Twelve digits, one more than the number used further down. It stays wrong through all three
  // presses of 申请, so nothing is sent while the messages come in turn: the empty taxpayer number,
  // then the missing city, and the phone number last.
  await fillIn(phone, '138000011112')
  await front.getByLabel('开票必填').fill('')
  await phone.press('申请')
  await expect(page.getByText('请输入单位纳税人识别号')).toBeVisible()
  await front.getByLabel('开票必填').fill('91430100MA4L1ABC2X')
  // A new province drops the city chosen before, which is why the next press asks for it although
  // the form was complete.
  await choose(phone, /收件地址/, '广东省')
  await phone.press('申请')
  await expect(page.getByText('请选择城市')).toBeVisible()
  await choose(phone, '选择城市', '深圳市')
  await choose(phone, '选择地区')
  await phone.press('申请')
  await expect(page.getByText('手机号格式不正确')).toBeVisible()
  // Closing discards the entries: the reopened form has no recipient and stands on 个人 again, so
  // fillIn has to go through everything once more.
  await front.getByRole('dialog').getByRole('button', { name: '关闭' }).click()
  await apply.click()
  await expect(front.getByLabel('收件人')).toHaveValue('')
  await expect(front.getByLabel('个人')).toBeChecked()

  await fillIn(phone, '13800001111')
  // Has to be set up before the press. The form doesn't hear that its application arrived, and
  // still the order must turn to 待开票 in the list.
  await phone.loseAnswer('**/invoice/apply')
  await phone.press('申请')
  await expect(order(phone, orderNo)).toContainText('待开票')
  await order(phone, orderNo).getByRole('button', { name: '查看' }).click()
  await phone.expectPage(DETAIL)
  // The detail page joins what was chosen separately: kind and name of the buyer, then province,
  // city, district and street. fillIn names no district, so 荷塘区 rests on what choose takes when it
  // is given no entry.
  for (const text of ['单位-湖南远望建设有限公司', '增值税专用发票', '湖南省株洲市荷塘区天台路1号']) await expect(front.getByText(text)).toBeVisible()
  await page.goBack()
  await order(phone, orderNo).getByRole('button', { name: '取消' }).click()
  await expect(order(phone, orderNo)).toContainText('已取消')
  await expect(apply).toBeVisible()
})

test('an application without a network keeps its entries; the office issues and mails the invoice', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', LIST)
  const orderNo = await numberOf(phone, '未申请')
  await order(phone, orderNo).getByRole('button', { name: '发票申请' }).click()
  await fillIn(phone, '13800001111')
  // The network goes only after the form is filled, since its choices may need it, and returns
  // before the second press.
  await page.context().setOffline(true)
  await phone.press('申请')
  await expect(page.getByText('网络异常请重试！')).toBeVisible({ timeout: 15_000 })
  await page.context().setOffline(false)
  // Nothing is filled in again before the next press, so the second application is made from the
  // entries that outlived the failure.
  await expect(phone.front.getByLabel('收件人')).toHaveValue('何窈')
  await phone.press('申请')
  await expect(order(phone, orderNo)).toContainText('待开票')

  // Account and order number together pick out one entry at the desk, whoever else has applied
  // there.
  const entry = { hasText: `${account}，订单 ${orderNo}` }
  await phone.atDesk((desk) => desk.getByRole('listitem').filter(entry).getByRole('button', { name: '开票' }).click())
  // The card still offers 取消 although the desk has just issued the invoice. The refusal must also
  // bring the card up to date, to 已开票.
  await order(phone, orderNo).getByRole('button', { name: '取消' }).click()
  await expect(page.getByText('发票已开具，不能取消')).toBeVisible()
  await expect(order(phone, orderNo)).toContainText('已开票')
  await phone.atDesk(async (desk) => {
    await desk.getByRole('listitem').filter(entry).getByLabel('快递公司').fill('中通快递')
    await desk.getByRole('listitem').filter(entry).getByLabel('快递单号').fill('ZT7788')
    await desk.getByRole('listitem').filter(entry).getByRole('button', { name: '寄送' }).click()
  })
  await order(phone, orderNo).getByRole('button', { name: '查看详情' }).click()
  for (const text of ['已寄送', '中通快递', 'ZT7788']) await expect(phone.front.getByText(text)).toBeVisible()
})

// Registers two tests. In both the form is closed while its request hangs; they differ in what
// becomes of the request afterwards.
for (const isRefused of [false, true]) test(`an application whose form is closed before ${isRefused ? 'it is refused, since another phone was first,' : 'its answer comes'} shows in the list`, async ({ page, phone }) => {
  await openAs(phone, 'applicant', LIST)
  const orderNo = await numberOf(phone, '未申请')
  await order(phone, orderNo).getByRole('button', { name: '发票申请' }).click()
  await choose(phone, /发票类型/)
  await phone.front.getByLabel('姓名').fill('何窈')
  await choose(phone, /发票内容/)
  await phone.front.getByLabel('自取').check()
  // The promise's own resolve function serves as the route handler, so the request hangs until the
  // test deals with it, and awaiting sent yields its Route. Set after the press, it could miss the
  // request.
  const sent = new Promise<Route>((hold) => void page.route('**/invoice/apply', hold))
  await phone.press('申请')
  const call = await sent
  await phone.front.getByRole('dialog').getByRole('button', { name: '关闭' }).click()
  if (isRefused) {
    // fetch does deliver the application, so the order gets its invoice, while the app is told
    // code 500. The list must then show what the server holds, not what the answer said.
    await call.fetch()
    await call.fulfill({ json: { code: 500, msg: '该订单已申请过发票' } })
  } else await call.continue()
  await expect(order(phone, orderNo)).toContainText('待开票')
})

test('the list is searched by state and number; an invoice that isn’t there says so', async ({ phone }) => {
  await openAs(phone, 'applicant', LIST)
  const rows = phone.front.getByRole('article')
  await expect(rows).toHaveCount(5)
  await choose(phone, /订单状态/, '待开票')
  // Choosing a state alone leaves all five rows; only 查询 applies it.
  await expect(rows).toHaveCount(5)
  await phone.press('查询')
  await expect(rows).toHaveCount(1)
  await choose(phone, /订单状态/, '未申请')
  await phone.press('查询')
  // Given an array, toContainText also checks the number of rows: exactly one, which numberOf
  // needs below.
  await expect(rows).toContainText(['未申请'])
  await phone.open(`${DETAIL}?orderNo=${await numberOf(phone, '未申请')}`)
  await expect(phone.front.getByText('发票抬头: 无')).toBeVisible()
  // An unknown number and an address without any must end in the same message.
  for (const query of ['?orderNo=none', '']) {
    await phone.open(DETAIL + query)
    await expect(phone.front.getByText('没有找到这张发票')).toBeVisible()
  }
})
