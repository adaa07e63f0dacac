/*
 * Drives the shop's promoter side as a member, a newcomer and a guest would, and compares what the
 * pages say with what went through. The helpers form a chain: one pays for a book and leaves its
 * refund waiting, one fills in the card for a withdrawal and hands back the balance before it, and
 * one visits a page of the promoter centre and comes back. Balances are checked as differences
 * from what was read first, or from 0.00 for a learner without commission. Refunds and withdrawals
 * are settled at the desk in the middle of a test, so the steps depend on their order.
 */
import type { Locator, Route } from '@playwright/test'
import { expect, Phone, test, textOf } from './phone'
import { codeOn } from './poster'
import { buy, inWallet, RESULT, SHOP } from './shopping'

const CENTRE = `${SHOP}/users/user_spread_user/index`
const CASH = `${SHOP}/users/user_cash/index`

/**
 * The amount stands in a b inside the element with the label, so assertions compare the bare
 * number, such as 0.00.
 */
const held = (phone: Phone): Locator => phone.front.getByText('当前佣金').locator('b')
const rows = (phone: Phone): Locator => phone.front.getByRole('article')
const sum = (phone: Phone): Locator => phone.front.locator('.sum-head b')

/** From the promoter centre to one of its pages, and back. */
async function look(phone: Phone, name: string, check: () => Promise<unknown>): Promise<void> {
  await phone.press(name)
  await check()
  await phone.press('返回')
  // Waiting for the centre here lets calls follow one another: the next press needs the centre's
  // buttons, not those of the page being left.
  await phone.expectPage(CENTRE)
}

/** Pays for a book, which is sent to an address that they write down first. */
async function buyBook(phone: Phone): Promise<string> {
  // Requests made through page.request share the browser's cookies but not what the app keeps in
  // its storage, so the token has to be sent as a header by hand.
  const headers = { authorization: `Bearer ${await phone.stored('token')}` }
  const place = { province: '湖南省', city: '长沙市', district: '岳麓区', cityId: 430104 }
  const address = { id: 0, realName: '新来', phone: '13900000000', detail: '麓山南路1号', isDefault: true, address: place }
  await phone.page.request.post('/api-shop/front/user/editAddress', { headers, data: address })
  await buy(phone)
  // The wait begins before the press, since an answer that came earlier would be missed. The order
  // number is read from it afterwards.
  const made = phone.page.waitForResponse('**/orderCreate')
  await phone.press('立即结算')
  const { orderNo } = (await (await made).json()).data
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  // Asks for the money back straight away, at the API and not through the pages. The order then
  // waits for the desk, and the caller decides when the refund is granted.
  await phone.page.request.post('/api-shop/front/order/orderRefundVerify', { headers, data: { uni: orderNo, text: '其他原因' } })
  return orderNo
}

test('a member without a name or a picture has a poster all the same, and no broken picture', async ({ page, phone }) => {
  await phone.signInAs('promoter')
  // The pattern ends at user, so requests to deeper paths pass untouched. The real answer is
  // fetched and just the two fields are emptied; the rest of the profile stays as the server sent
  // it.
  await page.route('**/api-shop/front/user', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...data, nickname: null, avatar: null } } })
  })
  await phone.store({ isRecordDue: true })
  await phone.open('/views/me/me')
  // The poster is opened once the stored profile has lost its name. Opened sooner, it could still
  // be drawn from the old profile and prove nothing.
  await expect.poll(async () => (await phone.stored('userInfo')).nickname).toBeNull()
  await phone.open(`${SHOP}/users/user_spread_code/index`)
  // A data: address means that the poster has been drawn on the phone and turned into a picture.
  await expect(phone.front.getByRole('group', { name: '海报' }).getByRole('img').first()).toHaveAttribute('src', /^data:/)
  // A picture that is broken or still loading has a naturalWidth of 0. The check on the length is
  // needed because every() is true for an empty list, so a page without pictures would pass.
  const arePicturesThere = () => phone.front.locator('img').evaluateAll((all: HTMLImageElement[]) => all.length > 0 && all.every(({ naturalWidth }) => naturalWidth))
  for (const address of ['user_sgin', 'user_vip']) {
    await phone.open(`${SHOP}/users/${address}/index`)
    await expect.poll(arePicturesThere).toBe(true)
  }
})

test('whoever comes by a poster’s code earns its promoter commission, until they have their money back', async ({ browser, baseURL, page, phone }) => {
  // Triples the time limit: two phones, a sign-up, a purchase and a refund run in one test.
  test.slow()
  const { userId } = await phone.signInAs('learner')
  await phone.open('/views/me/me')
  await phone.press('佣金推广')
  await expect(held(phone)).toHaveText('0.00')
  await phone.press('推广名片')
  const posters = phone.front.getByRole('group', { name: '海报' }).getByRole('img')
  await expect(posters.first()).toHaveAttribute('src', /^data:/)
  // The second poster isn't drawn until it is swiped to, so it must not be a data: picture yet.
  await expect(posters.nth(1)).not.toHaveAttribute('src', /^data:/)
  await phone.swipeLeft()
  await expect(posters.nth(1)).toHaveAttribute('src', /^data:/)
  // Listening starts before the press, or the download could begin unnoticed. The promise is
  // awaited further down, when the code is read from the saved picture.
  const saved = page.waitForEvent('download')
  await phone.press('保存海报')
  await expect(page.getByText('保存成功')).toBeVisible()
  const { pathname, search, searchParams } = await codeOn(page, await saved, [40, 855])
  expect([searchParams.get('spread'), searchParams.get('orgDeptId')]).toEqual([String(userId), '1184'])
  await phone.press('返回')

  // A context of its own has separate cookies and storage, so the stranger isn't signed in as the
  // learner, and both phones can be used in turn.
  const stranger = new Phone(await (await browser.newContext({ baseURL, hasTouch: true, viewport: { width: 375, height: 812 } })).newPage())
  // Keeps the path and the query of the code, and with them the promoter's id, but drops its host
  // and /mobile. This visit has to come before the sign-up: nothing later tells the shop who sent
  // the stranger.
  await stranger.open((pathname + search).replace('/mobile', ''))
  await stranger.open(`${SHOP}/users/login/index`)
  await stranger.signUpThere()
  await stranger.untilSignedIn()
  const orderNo = await buyBook(stranger)

  await phone.returnToApp()
  // The refund has already been asked for in buyBook, yet the commission stands. It goes when the
  // desk agrees, not when the buyer asks.
  await expect(held(phone)).toHaveText('5.90')
  await look(phone, '推广人统计', () => expect(sum(phone)).toHaveText('1'))
  await look(phone, '推广人订单', async () => {
    await expect(sum(phone)).toHaveText('1')
    // Given a list, toContainText wants exactly one row for each entry, so this also proves that
    // there is a single order.
    await expect(rows(phone)).toContainText(['￥5.90'])
  })
  await look(phone, '佣金明细', async () => {
    await expect(sum(phone)).toHaveText('￥5.90')
    await expect(rows(phone)).toContainText(['+5.90'])
  })
  await phone.answerAtDesk(orderNo, '同意退款')
  await phone.returnToApp()
  await expect(held(phone)).toHaveText('0.00')
  // The newest entry comes first. The earning isn't deleted but balanced by a second entry: 5.90 -
  // 5.90 leaves the 0.00 seen above.
  await look(phone, '佣金明细', () => expect(rows(phone)).toContainText(['-5.90', '+5.90']))
})

/** From the promoter centre; returns the commission that there is. */
async function chooseCard(phone: Phone): Promise<number> {
  await phone.open(CENTRE)
  // innerText takes what is there at that moment. Without the wait an empty figure would be read
  // as 0, and the sums that the callers make from it would be wrong.
  await expect(held(phone)).toHaveText(/\d/)
  const before = Number(await held(phone).innerText())
  await phone.press('立即提现')
  await phone.front.getByLabel('持卡人').fill('乔木')
  await phone.front.getByLabel('卡号').fill('6222020200000000000')
  await phone.press('银行 请选择银行')
  const banks = phone.page.getByRole('dialog', { name: '银行' })
  await banks.getByRole('radio', { name: '招商银行' }).click()
  await banks.getByRole('button', { name: '确定' }).click()
  return before
}

// Both cases leave while the first request is open and then press again. Coming back within the
// app ends in the usual success message; after a reload the form says that the earlier withdrawal
// has been submitted.
for (const [way, said, leave] of [
  ['left', '提现成功', async (phone: Phone) => {
    await phone.page.goBack()
    await phone.press('立即提现')
  }],
  ['loaded anew', '上一笔提现已提交', (phone: Phone) => phone.page.reload()],
] as const)
  test(`commission is paid out once, though the page was ${way} before the answer to come`, async ({ page, phone }) => {
    await phone.signInAs('promoter')
    const before = await chooseCard(phone)
    await phone.front.getByLabel('提现金额').fill('130')
    // Lets the request reach the server but keeps the answer from the page. The promise resolves
    // with the route when the server has replied, so the payout is booked while the page still
    // waits.
    const paid = new Promise<Route>((resolve) => void phone.once('**/extractCash', (route) => route.fetch().then(() => resolve(route))))
    await phone.press('提现')
    const call = await paid
    await leave(phone)
    // Pressed without filling in the card or the amount again.
    await phone.press('提现')
    // Ends the request that was held back. The page that sent it may be gone by now, and then the
    // abort fails, which doesn't matter here.
    await call.abort().catch(() => undefined)
    await expect(page.getByText(said)).toBeVisible()
    await phone.expectPage(CENTRE)
    // With 500.00 before, 370.00 must be left; a payout made twice would leave 240.00.
    await expect(held(phone)).toHaveText((before - 130).toFixed(2))
    await look(phone, '提现记录', () => expect(rows(phone).filter({ hasText: '-130.00' })).toHaveCount(1))
  })

test('commission is withdrawn once, whatever gets lost, and returns when the shop refuses', async ({ page, phone }) => {
  const { account } = await phone.signInAs('promoter')
  const before = await chooseCard(phone)
  // Fills in an amount, presses and waits for the message. The exact match keeps a longer message
  // with the same words in it from passing.
  const withdraw = async (money: string, told: string): Promise<void> => {
    await phone.front.getByLabel('提现金额').fill(money)
    await phone.press('提现')
    await expect(page.getByText(told, { exact: true })).toBeVisible()
  }
  // The keyboard's key sends nothing: it leads on, and goes away after the last field.
  await phone.front.getByLabel('持卡人').press('Enter')
  await expect(phone.front.getByLabel('卡号')).toBeFocused()
  await phone.front.getByLabel('卡号').press('Enter')
  await phone.front.getByLabel('提现金额').fill('70')
  await phone.front.getByLabel('提现金额').press('Enter')
  await expect(phone.front.getByLabel('提现金额')).not.toBeFocused()
  await withdraw('.', '请填写提现金额')
  await withdraw('49.999', '提现金额不能低于50')
  // The third decimal is cut off, not rounded: 49.999 becomes 49.99 and stays below the minimum,
  // whereas rounding would make it 50.00 and let it through.
  await expect(phone.front.getByLabel('提现金额')).toHaveValue('49.99')
  // The answer is lost once, yet the form must arrive at its success message, and the balance may
  // fall by 70 once, not by 140.
  await phone.loseAnswer('**/extractCash')
  await withdraw('70', '提现成功')
  await phone.expectPage(CENTRE)
  await expect(held(phone)).toHaveText((before - 70).toFixed(2))
  await look(phone, '提现记录', async () => {
    await expect(rows(phone).first()).toContainText('审核中')
    await expect(rows(phone).filter({ hasText: '-70.00' })).toHaveCount(1)
  })
  await phone.open(`${SHOP}/users/user_payment/index`)
  await phone.press('佣金转入')
  await expect(phone.front.getByText('当前佣金为')).toContainText((before - 70).toFixed(2))

  // The desk finds the withdrawal by this text, which repeats the bank, card number and holder
  // from chooseCard and the amount from above. A change there has to be made here too.
  await phone.answerAtDesk(`（${account}），招商银行 6222020200000000000 乔木，￥70.00`, '拒绝提现')
  await phone.open(CENTRE)
  // The refused 70 is credited again, so the balance is back at what chooseCard read.
  await expect(held(phone)).toHaveText(before.toFixed(2))
  await look(phone, '提现记录', () => expect(rows(phone).first()).toContainText('未通过'))
})

test('the form says why nothing was withdrawn, and keeps what was filled in', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(CASH)
  await phone.press('微信')
  await phone.front.getByLabel('微信号').fill('xiaoman')
  // 60 is above the minimum of 50, so the refusal can be about nothing but the missing commission.
  await phone.front.getByLabel('提现金额').fill('60')
  await phone.press('提现')
  await expect(page.getByText('可提现佣金不足')).toBeVisible()
  await phone.expectPage(CASH)
  await expect(phone.front.getByLabel('微信号')).toHaveValue('xiaoman')
})

test('a promoter finds their people and orders, and where they stand', async ({ page, phone }) => {
  await phone.signInAs('promoter')
  await phone.open(CENTRE)
  const asked: URLSearchParams[] = []
  // Registered before the list is opened, so that its first request is recorded as well.
  page.on('request', (request) => void (request.url().includes('spreadPeople') && asked.push(new URL(request.url()).searchParams)))
  await phone.press('推广人统计')
  // Picks the texts that are a number followed by 元 and turns them into numbers: 12.50元 gives
  // 12.5.
  const amounts = async (): Promise<number[]> => (await phone.front.getByText(/^[\d.]+元$/).allTextContents()).map(Number.parseFloat)
  await expect(rows(phone)).toHaveCount(20)
  await phone.press('金额排序')
  await expect.poll(async () => (await amounts())[0]).toBeGreaterThan(1000)
  await phone.press('金额排序')
  await expect.poll(async () => (await amounts())[0]).toBe(0)
  await phone.press('金额排序')
  // The button goes through three states: largest first, smallest first, unsorted. With the first
  // load that makes four requests, and the unsorted ones carry no isAsc, hence null at both ends.
  await expect.poll(() => asked.map((query) => query.get('isAsc'))).toEqual([null, 'DESC', 'ASC', null])
  const name = await textOf(rows(phone).first().getByRole('heading'))
  await phone.front.getByPlaceholder('点击搜索会员名称').fill(name)
  await phone.press('搜索')
  await expect(rows(phone)).toHaveCount(1)
  await phone.front.getByRole('button', { name: /^二级/ }).click()
  // Changing the level empties the search field; a name left in it would go on narrowing the new
  // list.
  await expect(phone.front.getByPlaceholder('点击搜索会员名称')).toHaveValue('')
  await expect(rows(phone)).toHaveCount(10)
  await phone.press('返回')

  await phone.press('推广人订单')
  await expect(rows(phone)).toHaveCount(20)
  const count = Number(await sum(phone).innerText())
  // The first 20 orders are there at once; reaching the end of the list loads more, until the rows
  // match the total in the head.
  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect(rows(phone)).toHaveCount(count)
  const months = await phone.front.getByRole('heading', { level: 2 }).allTextContents()
  expect(months.length).toBeGreaterThan(2)
  // The month headings carry their own counts, as in ：12单. They must add up to the total: 12, 9
  // and 4 would need a head of 25. A heading without a count makes the test fail.
  expect(months.reduce((sum, month) => sum + Number(/：(\d+)单/.exec(month)![1]), 0)).toBe(count)
  await phone.press('返回')

  await phone.press('推广人排行')
  await phone.press('月榜')
  await expect(phone.front.getByRole('listitem')).toHaveCount(3)
  // The first three places are list items and not articles, so the first article starts with rank
  // 4.
  await expect(rows(phone).first()).toContainText(/^4/)
  await phone.press('返回')
  await look(phone, '佣金排行', () => expect(phone.front.getByText('您目前的排名')).toHaveText(/\d+名/))
})

test('a guest looks through what can be shared', async ({ page, phone }) => {
  await phone.open()
  await phone.follow('分享商品列表')
  const course = phone.front.getByRole('button').filter({ hasText: '立即分享' })
  await expect(course.first()).toContainText('一级建造师')
  await phone.press('筛选')
  const filter = page.getByRole('dialog', { name: '筛选' })
  await filter.getByRole('button', { name: '执业药师' }).click()
  await expect(filter).toBeHidden()
  // The choice marks two levels as current, the group and the exam within it.
  await expect(phone.front.locator('[aria-current=true]')).toHaveText(['医药卫生', '执业药师'])
  await expect(course.first()).toContainText('执业药师')
  await course.first().click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
})
