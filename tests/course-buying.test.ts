/*
 * Browser tests of the course page and the ways that lead from it: claiming, buying, choosing a
 * class, a province or a coupon, and going on to the lessons. Each opens a course by its id, acts
 * on the page in front, and checks which page, price or order follows. Many faults of timing are
 * staged by holding an answer back behind a promise that the test resolves itself, or by delaying,
 * dropping or never answering a request. A purchase runs through the checkout, the wallet and the
 * result page, in that order.
 */
import { filmIn } from './films'
import { film, jump, lesson, second } from './lessons'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT, SHOP } from './shopping'

const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const PLAY = '/packages/course/views/coursePlay/coursePlay'

const FREE = 110107
/**
 * The course with the plain way to buy: its main button goes to the checkout without asking for a
 * class or a province.
 */
const PAID = 110103
/** Sold in two classes; the other one is the next course. */
const CLASSES = 110151
const REGIONAL = 43110102
/** Its like of 湖北, which isn’t sold in 湖南. */
const ELSEWHERE = 42110102
/** Costs the same everywhere. */
const NATIONWIDE = 43110101
const SECKILL = 110153
const BARGAIN = 110154

/**
 * With a coupon the text holds both prices in one, such as ￥549劵后¥529. The two currency signs are
 * different characters, and the exact comparisons below depend on that.
 */
const price = (phone: Phone) => phone.front.locator('.price').first()

/** The query of the page in front, also of one that took another's place. */
const queryOf = ({ page }: Phone): Record<string, string> => Object.fromEntries(new URL(page.url()).searchParams)

test('as long as nobody knows whether the school sells in the app, the main button waits', async ({ page, phone }) => {
  // The first visit shows that this course is normally on sale, so the waiting seen after the
  // reload comes from the held answer alone.
  await phone.open(`${DETAIL}?id=${PAID}`)
  await expect(phone.front.getByRole('button', { name: '立即报名' })).toBeVisible()
  // A promise runs its executor at once, so arrive is replaced before anybody can call it. The
  // empty function only gives the variable a value to start with.
  let arrive = (): void => undefined
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/org/getOrgInfo?*', (route) => arrived.then(() => route.continue()))
  await page.reload()
  await expect(phone.front.getByRole('button', { name: '加载中' })).toBeVisible()
  // While the answer is out, neither way is offered, so nobody taps a button that is about to
  // change.
  await expect(phone.front.getByRole('button', { name: '联系客服' })).toHaveCount(0)
  arrive()
  await expect(phone.front.getByRole('button', { name: '立即报名' })).toBeVisible()
})

test('a free course is claimed with a tap, and its lesson plays on', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${FREE}`)
  await expect(film(phone)).toBeVisible()
  await expect.poll(() => second(phone)).toBeGreaterThan(3)
  // Remembers which film is on, to prove afterwards that the claim neither swapped nor restarted
  // it.
  const playing = await filmIn(film(phone))
  await expect(phone.front.getByRole('button', { name: /^优惠/ })).toHaveCount(0)
  await phone.press('免费领课')
  const card = page.getByRole('dialog', { name: '客服' })
  await expect(card.getByText('领课成功')).toBeVisible()
  await card.getByRole('button', { name: '关闭' }).click()
  expect(await second(phone)).toBeGreaterThan(3)
  expect(await filmIn(film(phone))).toBe(playing)
  await phone.press('去学习')
  await phone.expectPage(PLAY)
  expect(queryOf(phone)).toMatchObject({ canplay: '1', id: String(FREE) })
})

test('a claim that hangs keeps nobody on the page, and who has left hears how it ended', async ({ page, phone }) => {
  let answer = (): void => undefined
  const answered = new Promise<void>((resolve) => (answer = resolve))
  // The claim is held until the member has gone back to the home tab, so its answer arrives on a
  // page that didn't ask for it.
  await page.route('**/member/addFreeOrder', (route) => answered.then(() => route.continue()))
  await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${FREE}`)
  await phone.press('免费领课')
  const notice = page.getByText('加载中', { exact: true })
  await expect(notice).toBeVisible()
  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')
  await expect(notice).toBeHidden()
  answer()
  await expect(page.getByText('领课成功')).toBeVisible()
  // The late answer may show its message here, but must not pull the member back to the course.
  await phone.expectPage('/views/homes/home/home')
})

test('a guest signs in to buy and is back at the course; however often they tap, it is one checkout', async ({ page, phone }) => {
  const { account } = await phone.personLike('buyer')
  // The query carries the word null for the goods, which must not be taken for an id: the order
  // below still names the right product. The taskId has to travel on to the checkout.
  await phone.open(`${DETAIL}?id=${PAID}&goodsId=null&taskId=7`)
  const coupons = phone.front.getByRole('button', { name: /^优惠/ })
  await expect(coupons).toBeVisible()
  await phone.press('立即报名')
  // The handler does nothing, so these requests stay open. The coupons have to be in sight after
  // signing in without waiting for a new answer.
  await page.route('**/misc/getCoupons?*', () => undefined)
  await phone.logIn(account)
  await phone.expectPage(DETAIL)
  await expect(coupons).toBeVisible()
  await page.unroute('**/misc/getCoupons?*')
  const orders: unknown[] = []
  // Collects the body of each order request; the condition before && stands for an if.
  page.on('request', (request) => request.url().endsWith('/preOrderApi') && orders.push(request.postDataJSON()))
  await phone.front.getByRole('button', { name: '立即报名' }).dblclick()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('合计')).toBeVisible()
  // An array in toMatchObject must have the same length, so this also proves that the double click
  // made one order and not two.
  expect(orders).toMatchObject([{ orderDetails: [{ attrValueId: 700011010301, productId: 7000110103, productNum: 1 }] }])
  expect(queryOf(phone)).toMatchObject({ taskId: '7' })
  // One step back reaches the course, so the double click has not stacked a second checkout.
  await page.goBack()
  await phone.expectPage(DETAIL)
})

test('a trial that a guest watches plays on after they have signed in to buy', async ({ page, phone }) => {
  const { account } = await phone.personLike('buyer')
  await phone.open(`${DETAIL}?id=${PAID}`)
  await phone.front.getByRole('button', { name: '目录' }).click()
  await lesson(phone, '怎样听一节课').click()
  await expect.poll(() => filmIn(film(phone))).toBe('listen')
  await jump(phone, 80)
  // Beyond 81 after a jump to 80: the film is running and not just set to that place.
  await expect.poll(() => second(phone)).toBeGreaterThan(81)
  await phone.press('立即报名')
  await phone.logIn(account)
  await phone.expectPage(DETAIL)
  await expect.poll(() => filmIn(film(phone))).toBe('listen')
  await expect.poll(() => second(phone)).toBeGreaterThan(81)
  // The upper bound excludes a film that went on somewhere else or kept running during the login.
  expect(await second(phone)).toBeLessThan(95)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('怎样听一节课')
  await page.waitForTimeout(2000)

  // What they have bought goes on there too.
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await page.goBack()
  // One step back from the result lies the course and not the checkout. The lesson then opens in
  // the player at the film and the place of the trial.
  await phone.press('去学习')
  await phone.expectPage(PLAY)
  await expect.poll(() => filmIn(film(phone))).toBe('listen')
  await expect.poll(() => second(phone)).toBeGreaterThan(81)
})

test('who turns to something else while the course is on its way isn’t taken to the checkout', async ({ page, phone }) => {
  await phone.signInAs('selfStudy')
  await phone.open(`${DETAIL}?id=${REGIONAL}`)
  await expect(price(phone)).toHaveText('￥399')
  // Each request for the course now takes two seconds, which leaves time to tap and then turn to
  // the province before the answer is there.
  await page.route('**/course/info?*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 2000))
    await route.continue()
  })
  await phone.returnToApp()
  await phone.press('立即报名')
  await phone.front.getByRole('button', { name: /^地区/ }).click()
  await phone.press('广东')
  await phone.expectPage(DETAIL)
  // The longer limit makes up for the two seconds that each answer is held.
  await expect(price(phone)).toHaveText('￥459', { timeout: 10_000 })
  // Gives the abandoned tap time to act after all, before the page is checked once more. A new tap
  // then has to work as usual.
  await page.waitForTimeout(1000)
  await phone.expectPage(DETAIL)
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
})

test('who has just paid and taps once more studies, and doesn’t pay twice', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${DETAIL}?id=${PAID}`)
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Held only after the payment, so the page that comes back still shows the course as it was
  // before it was bought.
  await page.route('**/course/info?*', async (route) => {
    await held
    await route.continue()
  })
  await page.goBack()
  await phone.expectPage(DETAIL)
  await phone.press('立即报名')
  await page.waitForTimeout(500)
  // With the answer out, the tap decides nothing yet. Once the answer tells that the course is
  // owned, the same tap leads to the player.
  await phone.expectPage(DETAIL)
  answer()
  await phone.expectPage(PLAY)
})

test('another class of a course shows with its price and chapters, and is the one that is bought', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  await phone.press('立即报名')
  const classes = phone.front.getByRole('dialog', { name: '班级种类' })
  await classes.getByRole('button', { name: '督学班' }).click()
  await expect(classes.getByText('考点通关·每周督学')).toBeVisible()
  // Closing the sheet without confirming keeps the chosen class: price and chapters on the page
  // are now those of 督学班.
  await classes.getByRole('button', { name: '关闭' }).click()
  // A coupon takes 5 off: 919 - 5 = 914, and the checkout must come to the same sum.
  await expect(price(phone)).toHaveText('￥919劵后¥914')
  await phone.front.getByRole('button', { name: '目录' }).click()
  await expect(phone.front.getByText('制定你的周计划')).toBeVisible()

  await phone.press('立即报名')
  await classes.getByRole('button', { name: '确定' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('督学班')).toBeVisible()
  await expect(phone.front.getByText('合计')).toContainText('914')
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await page.goBack()
  await phone.expectPage(DETAIL)
  await phone.press('去学习')
  // With one of two classes bought, the way to the lessons goes through the sheet again.
  await classes.getByRole('button', { name: '去学习' }).click()
  await phone.expectPage(PLAY)
})

test('a sheet that was closed while its class was on the way leads nowhere; a reload keeps the class', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  await phone.press('立即报名')
  const classes = phone.front.getByRole('dialog', { name: '班级种类' })
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // CLASSES + 1 is 110152, the id of the other class. Requests for the first one pass untouched.
  await page.route(`**/course/info?*courseId=${CLASSES + 1}*`, async (route) => {
    await held
    await route.continue()
  })
  await classes.getByRole('button', { name: '督学班' }).click()
  // The choice shows as pressed before its data has come, so it can be confirmed while still
  // loading, which the next step does.
  await expect(classes.getByRole('button', { name: '督学班' })).toHaveAttribute('aria-pressed', 'true')
  await classes.getByRole('button', { name: '确定' }).click()
  await classes.getByRole('button', { name: '关闭' }).click()
  await expect(classes).toBeHidden()
  // The sheet is open again when the answer arrives. The earlier confirmation ended with the
  // closing and must not be carried out now.
  await phone.press('立即报名')
  await expect(classes).toBeVisible()
  answer()
  await expect(classes.getByText('考点通关·每周督学')).toBeVisible()
  await page.waitForTimeout(500)
  await phone.expectPage(DETAIL)

  await page.reload()
  // The pattern leaves the end open, as the price with the coupon may or may not have been added
  // yet.
  await expect(price(phone)).toHaveText(/^￥919/)
  await phone.press('立即报名')
  await expect(classes.getByRole('button', { name: '督学班' })).toHaveAttribute('aria-pressed', 'true')
})

test('a shop that gives no answer at first sells the course all the same', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  // Listens before the page opens, so that the failure can't be missed. Awaiting it below makes
  // sure that the tap comes after the failure, and that the sale needs a further request.
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('getProductDetail'))
  await phone.once('**/store/getProductDetail?*', (route) => route.abort())
  await phone.open(`${DETAIL}?id=${PAID}`)
  await failed
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
})

test('what the shop adds to a course stands there with it: nothing moves beneath the finger', async ({ page, phone }) => {
  await page.route('**/store/getProductDetail?*', async (route) => {
    // Holds the shop back long enough to measure the tab before anything from the shop is there.
    await new Promise((resolve) => setTimeout(resolve, 600))
    await route.continue()
  })
  await phone.open(`${DETAIL}?id=${SECKILL}`)
  const tab = phone.front.getByRole('button', { name: '讲义', exact: true })
  await tab.waitFor()
  const place = await tab.boundingBox()
  // Both rows must have appeared before the second measurement, or it would compare the page with
  // itself.
  await expect(phone.front.getByRole('button', { name: /^活动/ })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: /^优惠/ })).toBeVisible()
  expect(await tab.boundingBox()).toEqual(place)
})

test('of two classes tapped quickly the second is bought, also when it is the one that still shows', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  await phone.press('立即报名')
  const classes = phone.front.getByRole('dialog', { name: '班级种类' })
  // This class never gets an answer, so a purchase that waited for it, or for both, would hang.
  await page.route(`**/course/info?*courseId=${CLASSES + 1}*`, () => undefined)
  await classes.getByRole('button', { name: '督学班' }).click()
  // Lets the first tap's request get under way. The second tap goes back to the class still on the
  // page, which must not be mistaken for no change.
  await page.waitForTimeout(500)
  await classes.getByRole('button', { name: '自学班' }).click()
  await classes.getByRole('button', { name: '确定' }).click()
  await phone.expectPage(CHECKOUT)
  // 549 without their coupon.
  await expect(phone.front.getByText('合计')).toContainText('544')
})

test('a class that can’t be loaded isn’t the one that is bought', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  await phone.press('立即报名')
  const classes = phone.front.getByRole('dialog', { name: '班级种类' })
  let fail = (): void => undefined
  const tapped = new Promise<void>((resolve) => (fail = resolve))
  await page.route(`**/course/info?*courseId=${CLASSES + 1}*`, async (route) => {
    await tapped
    // The request itself succeeds with status 200; the failure is only in the code of the body, as
    // distinct from an aborted connection.
    await route.fulfill({ json: { code: 500, msg: '课程正在更新' } })
  })
  await classes.getByRole('button', { name: '督学班' }).click()
  await classes.getByRole('button', { name: '确定' }).click()
  fail()
  await expect(page.getByText('课程正在更新')).toBeVisible()
  await phone.expectPage(DETAIL)
  // The choice falls back to the class that is loaded, and the confirmation given for the other
  // one lapses. It takes a new one to reach the checkout.
  await expect(classes.getByRole('button', { name: '自学班' })).toHaveAttribute('aria-pressed', 'true')
  await classes.getByRole('button', { name: '确定' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('自学班')).toBeVisible()
})

test('a self-study course costs what it does in the chosen province, on that page alone', async ({ page, phone }) => {
  await phone.signInAs('selfStudy')
  // The locator looks its button up at each use, so it can be made before the page is opened and
  // serves both courses.
  const area = phone.front.getByRole('button', { name: /^地区/ })
  const chooseArea = async (name: string): Promise<void> => {
    await area.click()
    await phone.press(name)
    await phone.expectPage(DETAIL)
    await expect(area).toContainText(name)
  }
  await phone.open(`${DETAIL}?id=${REGIONAL}`)
  await expect(price(phone)).toHaveText('￥399')
  await chooseArea('湖北')
  await expect(price(phone)).toHaveText('￥359')
  // The chosen province has to outlast a reload, and the price with it.
  await page.reload()
  await expect(price(phone)).toHaveText('￥359')

  await page.keyboard.press('F2')
  // Leaves the app and comes back with start parameters that name the next course, which then lies
  // on top of the first.
  await page.getByLabel('启动参数').fill(JSON.stringify({ page: `${DETAIL}?id=${REGIONAL + 1}` }))
  await page.getByRole('button', { name: '离开应用再返回' }).click()
  await expect(phone.front.getByRole('main').getByText('自考《外国文学史》精讲串讲班')).toBeVisible()
  await chooseArea('广东')
  await expect(price(phone)).toHaveText('￥459')
  await page.goBack()
  await expect(phone.front.getByRole('main').getByText('自考《古代汉语》精讲串讲班')).toBeVisible()
  // 广东 was chosen on the other course and must not reach this one. The checkout takes 359 as well,
  // the price in 湖北.
  await expect(area).toContainText('湖北')

  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('合计')).toContainText('359')
})

test('a self-study learner pays what their own province does, wherever they have looked, and is asked where that isn’t sold', async ({ page, phone }) => {
  await phone.open('/packages/home/pages/subscription/subscription')
  await phone.logIn((await phone.personLike('selfStudy')).account)
  // 湖南 is the learner's own province; 湖北 is merely looked at. The price must be 399 and not the
  // 359 of 湖北.
  await phone.press('湖南')
  await phone.press('湖北')
  await expect(phone.front.getByRole('button', { name: '湖北' })).toBeVisible()
  await phone.open(`${DETAIL}?id=${REGIONAL}`)
  await expect(price(phone)).toHaveText('￥399')
  await phone.press('立即报名')
  await expect(phone.front.getByText('合计')).toContainText('399')

  await phone.open(`${DETAIL}?id=${NATIONWIDE}`)
  const ordered = page.waitForRequest('**/preOrderApi')
  await phone.press('立即报名')
  // The price is the same everywhere, yet the order must name the learner's province.
  expect((await ordered).postDataJSON().orderDetails).toMatchObject([{ regionId: '43', regionName: '湖南' }])

  await phone.open(`${DETAIL}?id=${ELSEWHERE}`)
  await expect(phone.front.getByRole('button', { name: /^地区/ })).toContainText('请选择')
  // Without a province there is no price to buy at, so the tap asks for one and stays on the page.
  // Only the next tap goes to the checkout.
  await phone.press('立即报名')
  await phone.press('河南')
  await phone.expectPage(DETAIL)
  await expect(price(phone)).toHaveText('￥459')
  await phone.press('立即报名')
  await expect(phone.front.getByText('合计')).toContainText('459')
})

test('a received coupon lowers the price; one for dearer courses doesn’t', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  const receive = async (type: string, name: string): Promise<void> => {
    await phone.front.getByRole('button', { name: /^优惠/ }).click()
    const coupons = phone.front.getByRole('dialog', { name: '优惠券' })
    // Needs exact, because 通用券 is also a part of the coupon's name 新学期通用券.
    await coupons.getByRole('button', { name: type, exact: true }).click()
    await coupons.getByRole('button', { name }).click()
    await expect(page.getByText('领取成功')).toBeVisible()
    await expect(coupons).toBeHidden()
  }
  // The best one leads.
  await expect(phone.front.getByRole('button', { name: /^优惠/ })).toHaveText(/^优惠满500减50/)
  await receive('通用券', '新学期通用券')
  await expect(price(phone)).toHaveText('￥549劵后¥529')
  await receive('品类券', '团报课程券')
  // The price should not change here, so the pause gives a wrong change time to show before the
  // check.
  await page.waitForTimeout(500)
  await expect(price(phone)).toHaveText('￥549劵后¥529')
  await receive('品类券', '课程品类券')
  // Coupons don't add up, the better one counts: 549 - 50 = 499. Together with the 20 of the first
  // it would be 479.
  await expect(price(phone)).toHaveText('￥549劵后¥499')

  await phone.press('立即报名')
  await phone.press('确定')
  await phone.expectPage(CHECKOUT)
  const total = phone.front.getByText('合计')
  await expect(total).toContainText('499.00')
  await page.reload()
  await expect(total).toContainText('499.00')
  await phone.front.getByRole('button', { name: '优惠券 课程品类券' }).click()
  // Declining the coupon is a choice of its own: the reload below must not put it back, just as
  // the one above kept it.
  await phone.front.getByRole('button', { name: /课程品类券.*不使用/ }).click()
  await expect(total).toContainText('549.00')
  await expect(phone.front.getByRole('button', { name: '优惠券 请选择' })).toBeVisible()
  await page.reload()
  await expect(total).toContainText('549.00')
})

test('a coupon that was received though no answer came is shown as received, and lowers the price', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await page.route('**/misc/setCouponReceive', async (route) => {
    // The request does reach the server, which grants the coupon; the abort then hides the answer
    // from the page. It has to find out for itself that the coupon is there.
    await route.fetch()
    await route.abort()
  })
  await phone.open(`${DETAIL}?id=${CLASSES}`)
  await phone.front.getByRole('button', { name: /^优惠/ }).click()
  const coupons = phone.front.getByRole('dialog', { name: '优惠券' })
  await coupons.getByRole('button', { name: '通用券', exact: true }).click()
  const coupon = coupons.getByRole('button', { name: '新学期通用券' })
  await coupon.click()
  await expect(coupon).toContainText('已领取')
  await expect(price(phone)).toHaveText('￥549劵后¥529')
})

test('a seckill counts down and leads to its page', async ({ page, phone }) => {
  await phone.open(`${DETAIL}?id=${SECKILL}`)
  const clock = phone.front.getByRole('timer')
  const before = await clock.innerText()
  // Any change of the text will do: it shows that the clock is running without depending on the
  // time left.
  await expect(clock).not.toHaveText(before)
  await phone.front.getByRole('button', { name: /^活动/ }).click()
  await phone.front.getByRole('dialog', { name: '优惠活动' }).getByRole('button', { name: '立即秒杀', exact: true }).click()
  await phone.expectPage(`${SHOP}/activity/goods_seckill_details/index`)
  await page.goBack()
  await phone.expectPage(DETAIL)
  // The sheet that led away must not be open again on the way back.
  await expect(phone.front.getByRole('dialog')).toBeHidden()
})

test('a guest who buys without the bargain signs in, and is back at the course', async ({ phone }) => {
  const { account } = await phone.personLike('buyer')
  await phone.open(`${DETAIL}?id=${BARGAIN}`)
  await phone.front.getByRole('button', { name: /^活动/ }).click()
  // Declining the bargain still needs an account, so the guest is sent to the login first.
  await phone.press('不参加活动，直接购买')
  await phone.logIn(account)
  await phone.expectPage(DETAIL)
  await phone.press('立即报名')
  // After signing in, the main button offers the bargain again, so it has to be declined once more
  // before the checkout.
  await phone.press('不参加活动，直接购买')
  await phone.expectPage(CHECKOUT)
})

test('what buyers say of a course stands beside it', async ({ phone }) => {
  // The query's tabIndex opens the page directly on the reviews, without a tap on their tab.
  await phone.open(`${DETAIL}?id=${PAID}&tabIndex=7`)
  await expect(phone.front.getByText('用户评价(4)')).toBeVisible()
  await expect(phone.front.getByText('老师讲得清楚')).toBeVisible()
  await phone.press('好评75%')
  await phone.expectPage(`${SHOP}/users/goods_comment_list/index`)
})
