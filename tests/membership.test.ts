/*
 * Drives the app through choosing, paying for and using exam memberships, and checks what the
 * member sees at each step. A purchase has a fixed order: an item is chosen, payBy opens the
 * payment dialog and picks a method, inWallet confirms in the wallet, and only then is the result
 * page awaited. openVip prepares the usual start for somebody without a membership, while
 * countCalls records the ordering and paying requests, so it has to run before the purchase it
 * watches. Locators are resolved anew at each use, so one kept in a constant follows the page
 * through navigation and reloads.
 */
import type { Locator } from '@playwright/test'
import { answerNext, card, dialog, node } from './attempts'
import { expect, test, type Phone } from './phone'
import { ALIPAY_RESULT, CHECKOUT, RESULT, wallet } from './shopping'

const VIP = '/packages/exam/vip/vip'
const MINE = '/packages/exam/vip/myVip/myVip'
const CONTRAST = '/packages/exam/vip/contrast/contrast'
const INTRODUCTION = '/packages/exam/vip/introduce/introduce'
const ANSWERING = '/packages/exam/begin/examBegin'
const BANK = '/views/exam/home/newHome'

const item = (phone: Phone, name: string | RegExp): Locator => phone.front.getByRole('checkbox', { name })
/**
 * Covers the checked boxes of the whole front page, whichever tier they belong to, so a count of 0
 * means that nothing is chosen anywhere on it.
 */
const chosen = (phone: Phone): Locator => phone.front.getByRole('checkbox', { checked: true })
const total = (phone: Phone): Locator => phone.front.locator('.total-bar')
const methods = ({ page }: Phone): Locator => page.getByRole('dialog', { name: '请选择支付方式' })

/**
 * Needs an item chosen beforehand: without one, 立即结算 answers 请选择科目 instead of opening the dialog.
 * The method is matched as part of the button's name, so text after it, such as a balance, does no
 * harm. It returns after the click and doesn't wait for the payment.
 */
async function payBy(phone: Phone, method: string): Promise<void> {
  await phone.press('立即结算')
  await methods(phone).getByRole('button', { name: method }).click()
}

/** By key: the wallet opens under the finger that has just chosen it, and so quick a tap would count as an impatient one. */
const inWallet = (phone: Phone, name: string): Promise<void> => wallet(phone).getByRole('button', { name, exact: true }).press('Enter')

/** On the card of the current tier. */
const pressOnCard = (phone: Phone, name: string): Promise<void> =>
  phone.front.locator('article[aria-current=true]').getByRole('button', { name }).click()

/** The purchase page, for somebody without a membership. */
async function openVip(phone: Phone): Promise<void> {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401 })
  // The question bank is opened first so that it lies beneath the purchase page. Tests rely on
  // this when they go back from the result and expect BANK.
  await phone.open(BANK)
  await phone.press('购买会员')
  await phone.expectPage(VIP)
}

/** The calls by which a membership is ordered or paid. */
function countCalls({ page }: Phone): string[] {
  const calls: string[] = []
  // The expression yields the match and its group, and slice(1) keeps the group: a URL ending in
  // /order/orderPay adds 'orderPay'. Other URLs give null and add nothing. The array goes on
  // growing after it is returned, also across reloads, because it lives in the test and not in the
  // page.
  page.on('request', (request) => calls.push(.../(buyVip|orderPay)$/.exec(request.url())?.slice(1) ?? []))
  return calls
}

test('who meets a closed question buys its subject, and goes on where they stood', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401 })
  await phone.open('/packages/exam/chapter/chapter')
  await node(phone, '第四章 非流动资产').click()
  await node(phone, '固定资产').getByRole('button', { name: '做题' }).click()
  await answerNext(phone, 3)
  // This step to the fourth question is refused with a dialog. The same press shows 4/10 further
  // down, once the subject is paid for.
  await phone.press('下一题')
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()

  await phone.expectPage(VIP)
  // Nothing is chosen for the buyer in advance, so settling at once has to ask for a subject.
  await phone.press('立即结算')
  await expect(page.getByText('请选择科目')).toBeVisible()
  await item(phone, /初级会计实务/).click()
  await payBy(phone, '微信支付')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('支付成功')
  // One step back from the result must reach the question, so the purchase page may not remain
  // between the two in the history.
  await page.goBack()
  await phone.expectPage(ANSWERING)
  await phone.press('下一题')
  await expect(card(phone)).toContainText('4/10')

  await phone.open(MINE)
  // A single pattern demands exactly one list entry, and the $ shows that no other subject follows
  // the one that was bought.
  await expect(phone.front.locator('li')).toHaveText(/单科.*已开通科目初级会计实务$/)
})

test('who lacks a benefit is led to a tier with it, and has it at once, also where they renew the one that they have', async ({ page, phone }) => {
  // Looked up by its state, so it means whichever card is current at the time of each check, on
  // the later visit too.
  const tier = phone.front.locator('article[aria-current=true]')
  await phone.signInAs('bookkeeper')
  await phone.store({ curMajorId: 2 })
  await phone.open('/packages/exam/order/order')
  await phone.press('继续练习')
  await dialog(phone).getByRole('button', { name: '立即升级' }).click()
  await expect(tier).toContainText('单科会员')
  await item(phone, /单科/).first().click()
  await payBy(phone, '微信支付')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await page.goBack()
  // The press that was met by the upgrade dialog before now goes straight on, without a reload or
  // a new login in between.
  await phone.press('继续练习')
  await phone.expectPage('/packages/exam/begin/examBeginMax')

  // The first tier of this exam assembles no papers.
  await phone.store({ curMajorId: 1404 })
  await phone.open(BANK)
  await phone.front.getByText('智能组卷').click()
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await expect(tier).toContainText('进阶会员')
})

test('who buys a course has the questions of its subject with it', async ({ phone }) => {
  await phone.signInAs('buyer')
  await phone.open('/packages/course/views/courseInfo/courseInfo?id=110103')
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  // The shop's checkout leads from here directly to the wallet, without the method dialog that
  // payBy deals with.
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)

  await phone.open('/packages/exam/chapter/chapter')
  await node(phone, '第2章 经济效果评价').click()
  await node(phone, '投资方案评价').click()
  await node(phone, '评价指标').getByRole('button', { name: '做题' }).click()
  // Four presses lead from 1/10 to 5/10. The learner of the first test was stopped at the third
  // question, so getting past it shows that the course has opened the subject.
  for (let place = 1; place <= 4; place++) {
    await expect(card(phone)).toContainText(`${place}/10`)
    await phone.press('下一题')
  }
  await expect(card(phone)).toContainText('5/10')
  await phone.open(MINE)
  await expect(phone.front.locator('li')).toHaveText(/单科.*已开通科目建设工程经济$/)
})

test('what is chosen is added up, and stays until another exam offers something else', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.store({ favorMajors: [{ value: 1101, label: '一级建造师' }] })
  await phone.open(VIP)
  await phone.front.getByRole('radio', { name: '一年' }).click()
  for (const name of [/工程经济/, /项目管理/]) await item(phone, name).click()
  // The bar's text runs together: sum, number of subjects, term, former price. A third subject
  // adds 99.9 to 199.8, which makes the 299.7 below.
  await expect(total(phone)).toContainText('¥199.8已选2科一年原价¥280')
  // Plain sums would show 299.70000000000005.
  await item(phone, /法规/).click()
  await expect(total(phone)).toContainText('¥299.7已选3科一年')

  await phone.press('权益对比')
  await phone.expectPage(CONTRAST)
  await page.goBack()
  // The choice has to survive both a visit to another page and a return to the app.
  await phone.returnToApp()
  await expect(chosen(phone)).toHaveCount(3)
  // Each term keeps a choice of its own: 半年 starts with ¥0 and no subject, and 一年 still has its
  // three subjects when it is chosen again.
  await phone.front.getByRole('radio', { name: '半年' }).click()
  await expect(total(phone)).toContainText('¥0已选0科半年')
  await phone.front.getByRole('radio', { name: '一年' }).click()
  await expect(total(phone)).toContainText('¥299.7')

  await phone.front.getByRole('button', { name: '一级建造师' }).click()
  await phone.press('财会经济')
  await phone.press('经济师')
  // A list of texts checks the number and the order of the tiers as well as their names.
  await expect(phone.front.getByRole('heading', { name: /会员$/, level: 2 })).toHaveText(['基础会员', '进阶会员', '尊享会员'])
  await expect(chosen(phone)).toHaveCount(0)
  // The third tier has no tab: a swipe leads to it.
  await phone.front.locator('article').last().evaluate((card) => card.scrollIntoView({ inline: 'center' }))
  await expect(item(phone, /^全科 经济师/)).toBeVisible()
  await pressOnCard(phone, '权益介绍')
  await page.goBack()
  await page.reload()
  // Going back and reloading must both keep the swiped tier in place. The ratio demands nearly the
  // whole card, so an edge showing beside its neighbour isn't enough.
  await expect(phone.front.locator('article').last()).toBeInViewport({ ratio: 0.9 })
  await expect(item(phone, /^全科 经济师/)).toBeVisible()
  await phone.front.locator('.major').click()
  await phone.press('职业资格')
  await phone.press('出版专业资格')
  await expect(page.getByText('当前专业会员服务暂未开放，敬请期待！')).toBeVisible()
  // Checked after the notice has appeared, since a count of 0 would also hold on a page that is
  // still loading.
  await expect(phone.front.getByRole('checkbox')).toHaveCount(0)
})

test('who chooses another exam on another phone isn’t asked to pay for nothing', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('buyer')
  await phone.open(VIP)
  await item(phone, /工程经济/).click()
  // The app's own token lets the test switch the exam at the server while the open page knows
  // nothing of it, just as another phone of the same member would.
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  await page.request.post('/api-pro/school/member/choseMajor', { headers, data: { userId, majorId: 1401 } })
  await phone.press('立即结算')
  await expect(page.getByText('当前考试已切换，请重新选择')).toBeVisible()
  // Being hidden is also true of a dialog that hasn't opened yet, so the message is awaited first.
  await expect(methods(phone)).toBeHidden()
  await expect(item(phone, /初级会计实务/)).toBeVisible()
})

test('a payment that the shop hasn’t heard of is never made again', async ({ page, phone }) => {
  const calls = countCalls(phone)
  await openVip(phone)
  await item(phone, /初级会计实务/).click()
  await payBy(phone, '微信支付')
  // The wallet takes the money but the shop isn't told, so the result page can report neither
  // success nor an unpaid order.
  await inWallet(phone, '已付款但商家未收到通知')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByRole('status')).toHaveText('订单支付异常')
  // Read before going back, because the number is only in the address of the result page. The late
  // notice below needs it.
  const orderNo = new URL(page.url()).searchParams.get('order_id')!
  await page.goBack()
  await phone.expectPage(BANK)

  await phone.press('购买会员')
  // The term is picked anew here, and the subject is refused all the same while its payment is
  // pending.
  await phone.front.getByRole('radio', { name: '一年' }).click()
  await item(phone, /初级会计实务/).click()
  await payBy(phone, '微信支付')
  await expect(page.getByText('该会员已付款，正在等待支付结果')).toBeVisible()
  await phone.expectPage(VIP)
  // The second attempt asks for an order but never gets as far as orderPay, so no money moves
  // twice.
  expect(calls).toEqual(['buyVip', 'orderPay', 'buyVip'])

  // Delivers the notice that the wallet held back. The one payment then yields exactly one
  // membership.
  await page.request.post('/demo/pay/notices', { data: { orderNo } })
  await pressOnCard(phone, '我的会员')
  await expect(phone.front.locator('li')).toHaveCount(1)
  await expect(phone.front.locator('li')).toContainText('初级会计实务')
})

test('a balance that is too small leaves an order that can still be paid in another way', async ({ page, phone }) => {
  await openVip(phone)
  await item(phone, /初级会计实务/).click()
  await payBy(phone, '余额支付')
  await expect(page.getByText('余额不足')).toBeVisible()
  // The refused payment leaves the purchase page too, and the dialog that leads to the order
  // appears over the question bank.
  await phone.expectPage(BANK)
  await phone.answer('查看订单', '订单已提交，尚未支付')
  await phone.expectPage('/packages/shop/pages/order_details/index')
  await phone.press('立即付款')
  await page.getByRole('dialog').getByRole('button', { name: /微信支付/ }).click()
  await inWallet(phone, '支付')
  await expect(page.getByText('支付成功')).toBeVisible()
  await phone.open(MINE)
  await expect(phone.front.getByText('初级会计实务')).toBeVisible()
})

/**
 * Each entry holds the words for the test's title, the way to pay, and a wait for the moment of
 * the reload. The wait is started before the payment, so it must bear that nothing has happened
 * yet.
 */
const moments: [moment: string, method: string, until: (phone: Phone) => Promise<unknown>][] = [
  ['the wallet is open', '微信支付', (phone) => expect(wallet(phone)).toBeVisible()],
  [
    'success is told',
    '微信支付',
    async (phone) => {
      await inWallet(phone, '支付')
      await expect(phone.page.getByText('支付成功')).toBeVisible()
    },
  ],
  ['the balance is being booked', '余额支付', ({ page }) => page.waitForRequest('**/order/orderPay')],
]
for (const [moment, method, until] of moments) {
  test(`a reload while ${moment} leads to the order, and never to another`, async ({ page, phone }) => {
    const calls = countCalls(phone)
    await openVip(phone)
    await item(phone, /初级会计实务/).click()
    // A handler that neither answers, continues nor aborts leaves the request pending, so the
    // balance is still being booked when the page reloads.
    if (method === '余额支付') await page.route('**/order/orderPay', () => undefined)
    // Started before payBy and awaited after it: waitForRequest only notices requests made later,
    // and a quick one would be missed otherwise.
    const reached = until(phone)
    await payBy(phone, method)
    await reached
    await page.reload()
    await phone.expectPage(RESULT)
    await page.goBack()
    await phone.expectPage(BANK)
    // One order and one payment in all, counting what the app sent after the reload.
    expect(calls).toEqual(['buyVip', 'orderPay'])
  })
}

test('ways to pay that didn’t arrive can be asked for again; an item without a name leaves the others', async ({ page, phone }) => {
  await openVip(phone)
  // Waits until the first, undisturbed load has shown its items before the answers are tampered
  // with.
  await expect(item(phone, /初级会计实务/)).toBeVisible()
  await page.route('**/org/getOrgInfo*', (route) => route.abort())
  await page.route('**/vip/getVip?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // Only the first item of each tier loses its name, and a tier without items is passed over.
    // The second subject must therefore still be there to choose.
    for (const tier of answer.data) if (tier.attrValue[0]) tier.attrValue[0].keyValues = null
    await route.fulfill({ response, json: answer })
  })
  await page.reload()
  await item(phone, /经济法基础/).click()
  await phone.press('立即结算')
  const again = methods(phone).getByRole('button', { name: '重新加载' })
  // A trial click checks that the button can be pressed without pressing it, while the request
  // behind it still fails.
  await again.click({ trial: true })
  await page.unroute('**/org/getOrgInfo*')
  // The app asks again by itself too, which may take the button away.
  await again.click({ timeout: 2000 }).catch(() => undefined)
  await expect(methods(phone).getByRole('button', { name: '微信支付' })).toBeVisible()
})

test('without a network the choice stays, and two quick taps make one order', async ({ page, phone, context }) => {
  const calls = countCalls(phone)
  await openVip(phone)
  await item(phone, /初级会计实务/).click()
  // The dialog is opened while there is still a network, so that it is the order itself that
  // fails.
  await phone.press('立即结算')
  await context.setOffline(true)
  await methods(phone).getByRole('button', { name: '微信支付' }).click()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await expect(page.getByText('加载中')).toBeHidden()
  await expect(chosen(phone)).toHaveCount(1)
  await context.setOffline(false)
  // Drops what the attempt without a network recorded. Emptying the array in place keeps the one
  // that the listener adds to.
  calls.length = 0
  await phone.press('立即结算')
  // Both clicks happen in one piece of script, so no answer can arrive between them. Two clicks by
  // Playwright would each wait for the button to be ready and could miss the second order.
  await methods(phone).getByRole('button', { name: '支付宝支付' }).evaluate((button: HTMLElement) => (button.click(), button.click()))
  await inWallet(phone, '支付')
  await phone.expectPage(ALIPAY_RESULT)
  expect(calls).toEqual(['buyVip', 'orderPay'])
  await page.goBack()
  await phone.expectPage(BANK)
  await expect(phone.front.getByRole('button', { name: '已购买' })).toBeVisible()
})

test('an iPhone pays on a page of the browser, and comes back signed in', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401, phone: { model: 'iPhone' } })
  await phone.open(VIP)
  await item(phone, /初级会计实务/).click()
  await payBy(phone, '学币支付')
  await expect(page.getByText('余额不足！请到“我的”中的“我的学币”充值')).toBeVisible()
  await phone.expectPage(VIP)
  await item(phone, /初级会计实务/).click()

  // As constants, the entries keep the type of each position, so the subject stays a RegExp and
  // the others stay strings.
  const purchases = [['微信支付', /初级会计实务/, RESULT], ['支付宝支付', /经济法基础/, ALIPAY_RESULT]] as const
  for (const [method, subject, result] of purchases) {
    await phone.open(VIP)
    await expect(item(phone, subject)).toBeVisible()
    // Reloaded so that each purchase starts from a page that has nothing of the app beneath it.
    await page.reload()
    await item(phone, subject).click()
    await phone.press('立即结算')
    await expect(methods(phone).getByRole('listitem')).toHaveText(['微信支付', '学币支付可用余额:￥0.00', '支付宝支付'])
    await methods(phone).getByRole('button', { name: method }).click()
    // Payment happens on a page here, not in the wallet dialog. The exact name matters because 支付
    // is also part of names such as 微信支付.
    await page.getByRole('button', { name: '支付', exact: true }).click()
    await phone.expectPage(result)
    await expect(phone.front.getByRole('status')).toHaveText('支付成功')
  }
  await phone.open(MINE)
  await expect(phone.front.getByText('初级会计实务')).toBeVisible()
  await expect(phone.front.getByText('经济法基础')).toBeVisible()
})

test('the pages about memberships keep their content, and none invites to buy while nobody can tell', async ({ page, phone }) => {
  await openVip(phone)
  await phone.press('权益对比')
  const rows = phone.front.locator('tbody tr')
  await expect(rows.first()).toHaveText('1章节练习前30%')
  await rows.last().scrollIntoViewIfNeeded()
  // With the last row scrolled into view, the column heads must still be visible, or the ticks
  // below couldn't be told apart.
  await expect(phone.front.getByRole('columnheader', { name: '免费' })).toBeInViewport({ ratio: 0.9 })
  await phone.press('权益介绍')
  await phone.press('随机组题')
  await expect(phone.front.getByText('暂无介绍')).toBeVisible()
  await phone.press('权益对比')
  await expect(rows).toHaveCount(12)
  // The comparison was opened a second time from the introduction, so the way back passes through
  // introduction and comparison again, each with its content and the chosen benefit intact.
  await page.goBack()
  await phone.expectPage(INTRODUCTION)
  await expect(phone.front.getByText('暂无介绍')).toBeVisible()
  await page.goBack()
  await phone.expectPage(CONTRAST)
  await expect(rows).toHaveCount(12)
  await page.goBack()

  // The error comes in the body of an answer whose HTTP status is 200, so the page has to look at
  // the code. It may not take the failure for having no membership and offer 立即开通.
  await page.route('**/vip/myVip?*', (route) => route.fulfill({ json: { code: 500, msg: '会员服务维护中' } }))
  await pressOnCard(phone, '我的会员')
  await expect(phone.front.getByText('会员服务维护中')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '立即开通' })).toHaveCount(0)
  await page.unroute('**/vip/myVip?*')
  await phone.press('重新加载')
  await expect(phone.front.getByText('暂未开通任何会员')).toBeVisible()
  await phone.press('立即开通')
  await phone.expectPage(VIP)
  await pressOnCard(phone, '我的会员')
  await phone.expectPage(MINE)
  // Nothing of the app lies beneath it now.
  await page.reload()
  await phone.press('立即开通')
  await phone.expectPage(VIP)
})

test('what belongs to an exam asks a guest for one', async ({ page, phone }) => {
  await phone.open('/?orgDeptId=300')
  await phone.expectPage('/packages/course/views/majors/newMajors')
  const exam = '/packages/exam'
  const more = [`${exam}/vip/buyAttention/buyAttention`, `${exam}/examQualifications/examQualifications`, `${exam}/everyDay/everyDay`]
  for (const address of [VIP, CONTRAST, INTRODUCTION, ...more, '/packages/course/views/majors/selectSubject/selectSubject']) {
    await phone.open(address)
    await expect(phone.front.getByRole('button', { name: '选择意向考试' })).toBeVisible()
    // Follows the check for the exam button, so that a page still empty can't pass for one that
    // offers no purchase.
    await expect(phone.front.getByRole('button', { name: '立即结算' })).toHaveCount(0)
    await phone.press('选择意向考试')
    await phone.expectPage('/packages/course/views/majors/newMajors')
  }
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '点击查询' })).toHaveCount(0)
})
