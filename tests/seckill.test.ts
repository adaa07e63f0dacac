/*
 * Takes learners through seckills, from a list, a link or a course to the checkout, and checks
 * that price, limits and refusals agree along the way. Prices are compared as they are shown,
 * while `endActivity` is called at a chosen moment to have a sale end under an open page. Some
 * tests rewrite the service's answer to get slots or editions that they need. Two loops run the
 * same journey for other kinds of activity, whose addresses differ in the kind and the id.
 */
import { ACTIVITY, choice, COURSE, endActivity, payByWechat, pressTwice } from './activities'
import { expect, test } from './phone'
import { CHECKOUT } from './shopping'

const DETAILS = `${ACTIVITY}/goods_seckill_details/index`

test('a course in a seckill costs at the checkout what its page says, and can be studied', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${COURSE}?id=110553&taskId=15`)
  await phone.press('立即报名')
  const sheet = phone.front.getByRole('dialog', { name: '优惠活动' })
  await expect(sheet.getByText('￥191.40')).toBeVisible()
  await sheet.getByRole('button', { name: '立即秒杀', exact: true }).click()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByText('￥191.40')).toBeVisible()
  await pressTwice(phone, '立即购买')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('￥191.40').first()).toBeVisible()
  await expect(phone.front.getByText('优惠券')).toBeHidden()
  // The wait begins before the payment, as a request that has already been sent would be missed.
  // The id expected below is the `taskId` of the course's address, carried through all pages up to
  // here.
  const task = page.waitForRequest('**/integralSave')
  await payByWechat(phone)
  expect((await task).postDataJSON()).toEqual({ id: '15' })
  // Two steps back lead to the seckill and then to the course. The checkout isn't met again, so a
  // paid order can't be made a second time from there.
  await page.goBack()
  await phone.expectPage(DETAILS)
  await page.goBack()
  await phone.expectPage(COURSE)
  await expect(phone.front.getByRole('button', { name: '去学习' })).toBeVisible()
})

test('from the list to one book, and no more than one', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.follow('限时秒杀')
  await phone.front.getByRole('button', { name: /明日开抢/ }).click()
  await expect(phone.front.getByText('未开始').first()).toBeVisible()
  await phone.front.getByRole('button', { name: /抢购中/ }).click()
  await phone.front.getByRole('button', { name: /注册安全工程师案例题集/ }).click()
  await phone.expectPage(DETAILS)
  await phone.press('立即购买')
  // Two limits are tried. Filling in 3 brings the message about one purchase; the button then
  // brings the one about a person, and closes the choice. It has to be opened anew, and 1 goes
  // through to the checkout.
  await choice(phone).getByRole('textbox', { name: '数量' }).fill('3')
  await expect(page.getByText('该商品每次限购1本')).toBeVisible()
  await choice(phone).getByRole('button', { name: '立即购买' }).click()
  await expect(page.getByText('该商品每人限购1本')).toBeVisible()
  await expect(choice(phone)).toBeHidden()
  await phone.press('立即购买')
  await choice(phone).getByRole('textbox', { name: '数量' }).fill('1')
  await choice(phone).getByRole('button', { name: '立即购买' }).click()
  await phone.expectPage(CHECKOUT)
})

test('a slot about which the shop says little is shown with the others', async ({ page, phone }) => {
  await page.route('**/getSeckillHeaderApi*', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    // From slots [a, b] the app gets [null, a, b], where a has no time and a `slide` that is no
    // valid JSON. Neither the null nor the broken slot may keep b from being shown.
    await route.fulfill({ response, json: { ...answer, data: [null, { ...data[0], time: null, slide: '[' }, ...data.slice(1)] } })
  })
  await phone.follow('限时秒杀')
  await expect(phone.front.getByRole('button', { name: '抢购中' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '10:00 明日开抢' })).toBeVisible()
})

// The id in the address belongs to the kind: 301 is opened as a seckill, 501 as a combination.
for (const kind of ['seckill', 'combination']) {
  test(`who comes by a link and signs in gets a poster, and a way on to the courses: a ${kind}`, async ({ phone }) => {
    // The account is fetched but not signed in, so that sharing has to ask for the login first.
    const { account } = await phone.personLike('buyer')
    await phone.open(`${ACTIVITY}/goods_${kind}_details/index?id=${kind === 'seckill' ? 301 : 501}`)
    await phone.press('分享')
    await phone.logIn(account)
    await phone.expectPage(`${ACTIVITY}/goods_${kind}_details/index`)
    // The login leads back to the details without going on with what was begun, so the button is
    // pressed again.
    await phone.press('分享')
    await expect(phone.front.getByRole('img', { name: /的海报$/ })).toBeVisible()
    await phone.press('取消')
    // The details were the first page opened, with no list or course before them; the way back has
    // to lead to the courses instead.
    await phone.press('返回')
    await phone.expectPage('/views/majors/course/majorCourse')
  })
}

test('the price is that of the edition that is chosen', async ({ page, phone }) => {
  await page.route(/getSeckillDetail/, async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    // One edition of the book. The two differ in id, name and price and have the same stock, so
    // that nothing but the choice can change the price.
    const sku = (id: number, suk: string, price: string) => ({ id, suk, price, image: data.storeSeckill.image, stock: 9, quota: 9, quotaShow: 1 })
    data.productAttr = [{ id: 1, attrName: '版本', attrValues: '平装,精装' }]
    // The keys have to be the names listed in `attrValues`, by which a chosen edition is matched
    // with its price. 平装 comes first and is the one shown at the start, at 31.20.
    data.productValue = { 平装: sku(1, '平装', '31.20'), 精装: sku(2, '精装', '45.60') }
    await route.fulfill({ response, json: { ...answer, data } })
  })
  await phone.open(`${DETAILS}?id=301`)
  await expect(phone.front.getByText('￥31.20')).toBeVisible()
  await phone.front.getByRole('button', { name: /已选择/ }).click()
  await choice(phone).getByRole('radio', { name: '精装' }).click()
  // Looked for within `#goods`, so that a price standing elsewhere on the page doesn't count.
  await expect(phone.front.locator('#goods').getByText('￥45.60')).toBeVisible()
})

test('a sale that ends before the order is made leaves the usual price', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${COURSE}?id=120346`)
  await phone.press('立即报名')
  await phone.front.getByRole('button', { name: '立即秒杀', exact: true }).last().click()
  await pressTwice(phone, '立即购买')
  await phone.expectPage(CHECKOUT)
  // The sale ends when the checkout is already open, so the order is the first to hear of it.
  await endActivity(phone, '1-1120346')
  await phone.press('立即结算')
  await expect(page.getByText('活动已结束')).toBeVisible()
  await phone.expectPage(CHECKOUT)
  await page.goBack()
  await phone.expectPage(DETAILS)
  await expect(phone.front.getByText('已结束')).toBeVisible()
  await page.goBack()
  await phone.press('立即报名')
  // The course itself is still for sale: past the activity it goes to the checkout at 119.00.
  await phone.press('不参加活动，直接购买')
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('￥119.00').first()).toBeVisible()
  await payByWechat(phone)
})

/**
 * In `id` the part after the dash is the id in the address: `slice(2)` makes 1140360 of 1-1140360.
 * `press` holds the taps that lead to the refusal, in their order, and `left` what the page says
 * afterwards.
 */
const ended = [
  { kind: 'seckill', id: '1-1140360', press: ['立即购买', '立即购买'], left: '已结束' },
  { kind: 'bargain', id: '2-2140360', press: ['立即参与砍价'], left: '活动已结束' },
  { kind: 'combination', id: '3-3140360', press: ['立即开团', '立即开团'], left: '已售罄' },
]
for (const { kind, id, press, left } of ended) {
  test(`what is refused because it has ended is no longer offered: a ${kind}`, async ({ page, phone }) => {
    await phone.signInAs('buyer')
    await phone.open(`${ACTIVITY}/goods_${kind}_details/index?id=${id.slice(2)}`)
    // The offer has to be on the page before it ends. Otherwise the page could load as ended, and
    // nothing would be refused.
    await expect(phone.front.getByRole('button', { name: press[0], exact: true })).toBeVisible()
    await endActivity(phone, id)
    // A name that stands twice is tapped twice. If the first tap brings up another button of that
    // name, `last` takes the one that comes later in the page.
    for (const name of press) await phone.front.getByRole('button', { name, exact: true }).last().click()
    await expect(page.getByRole('status').getByText('活动已结束')).toBeVisible()
    await expect(phone.front.getByText(left, { exact: true }).first()).toBeVisible()
    await expect(phone.front.getByRole('button', { name: press[0], exact: true })).toHaveCount(0)
  })
}
