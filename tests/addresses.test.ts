/*
 * Covers delivery addresses from the list and its form to the checkout that uses them, and the
 * stores where an order can be picked up. The tests sign in as a prepared learner or buyer and
 * work through the pages; a few change addresses by direct calls, to stand for something the open
 * page hasn't heard of. Lost, late and failed answers are staged with routes, to show that nothing
 * is made, paid or overwritten twice or blindly. Locators are looked up anew at each use, so one
 * kept in a constant follows the list as it changes.
 */
import type { Locator } from '@playwright/test'
import { expect, late, test, type Phone } from './phone'
import { ADDRESSES, buy, CHECKOUT, chooseRegion, RESULT, SHOP } from './shopping'

const STORES = `${SHOP}/users/goods_details_store/index`

/**
 * Serves for the stores as well, as both lists show their entries as articles.
 */
const addresses = (phone: Phone): Locator => phone.front.getByRole('article')

/** All but its last line is filled in. */
async function beginAddress(phone: Phone): Promise<void> {
  await phone.signInAs('learner')
  await phone.open(ADDRESSES)
  await phone.press('添加新地址')
  await phone.front.getByLabel('姓名').fill('林小满')
  await phone.front.getByLabel('联系电话').fill('19900001111')
  await chooseRegion(phone, '湖北省')
}

test('a new address is checked field by field; a place brings its own region, and what is too long isn’t cut', async ({ page, phone }) => {
  // Stored before the form is opened. The place is one string, from which the form has to split
  // the region 湖北省黄石市黄石港区 off the rest.
  await phone.store({ phone: { outcomes: { permission: 'granted', choosePlace: '湖北省黄石市黄石港区湖滨大道市场路3号2单元1501室' } } })
  await phone.signInAs('learner')
  await phone.open(ADDRESSES)
  await expect(phone.front.getByText('暂无收货地址')).toBeVisible()
  await phone.press('添加新地址')

  // Each row holds the fault that a save must report and the step that mends it, so the next save
  // gets as far as the next row. The order is therefore that of the form's own checks. A number
  // beginning with 129 passes as filled in, but not as a mobile number.
  const steps: [fault: string, mend: () => Promise<void>][] = [
    ['请填写收货人姓名', () => phone.front.getByLabel('姓名').fill('林小满')],
    ['请填写联系电话', () => phone.front.getByLabel('联系电话').fill('12900001111')],
    ['请输入正确的手机号码', () => phone.front.getByLabel('联系电话').fill('19900001111')],
    ['请选择所在地区', () => chooseRegion(phone, '湖北省')],
    ['请填写详细地址', () => phone.front.getByRole('button', { name: '选择位置' }).click()],
  ]
  for (const [fault, mend] of steps) {
    await phone.press('立即保存')
    await expect(page.getByText(fault)).toBeVisible()
    await mend()
  }
  // The last mending step just opened the question about the permission; the place arrives after
  // this answer.
  await phone.answer('是')
  const detail = phone.front.getByRole('textbox', { name: '详细地址' })
  // These are 17 characters, above the limit of 14, and they have to stay whole until the learner
  // shortens them. The text filled in below has 13 and passes.
  await expect(detail).toHaveValue('湖滨大道市场路3号2单元1501室')
  await phone.press('立即保存')
  await expect(page.getByText('详细地址最多14字', { exact: true })).toBeVisible()
  await detail.fill('市场路3号2单元1501室')

  const saved = page.waitForRequest('**/editAddress')
  await phone.press('立即保存')
  // The region comes from the place, down to the district and its number, and `toEqual` allows no
  // further or missing fields.
  expect((await saved).postDataJSON().address).toEqual({ province: '湖北省', city: '黄石市', district: '黄石港区', cityId: 420202 })
  await phone.expectPage(ADDRESSES)
  await expect(addresses(phone)).toContainText('湖北省黄石市黄石港区市场路3号2单元1501室')
  // The first one is used for the next purchase.
  await expect(addresses(phone).getByLabel('设为默认')).toBeChecked()
})

test('addresses are changed, one of them is the default one, and the last can be deleted', async ({ phone }) => {
  await phone.signInAs('buyer')
  await phone.open(ADDRESSES)
  await expect(addresses(phone)).toHaveCount(2)
  // Both are positions, not fixed entries: after a deletion `first` is whichever address is left
  // at the top.
  const [first, second] = [addresses(phone).first(), addresses(phone).last()]
  await second.getByLabel('设为默认').click()
  await expect(second.getByLabel('设为默认')).toBeChecked()
  await expect(first.getByLabel('设为默认')).not.toBeChecked()

  await second.getByRole('button', { name: '编辑' }).click()
  await expect(phone.front.getByRole('heading', { name: '修改地址' })).toBeVisible()
  // The form must take over that this is the default address, or saving it would silently take
  // that away.
  await expect(phone.front.getByLabel('设置为默认地址')).toBeChecked()
  await phone.front.getByRole('textbox', { name: '详细地址' }).fill('人民路1号')
  await phone.press('立即保存')
  await phone.expectPage(ADDRESSES)
  await expect(second).toContainText('天山区人民路1号')
  await expect(second.getByLabel('设为默认')).toBeChecked()

  for (const left of [1, 0]) {
    await first.getByRole('button', { name: '删除' }).click()
    await phone.answer('确定')
    // Waits until the entry is gone. Otherwise the next round could press the button of the
    // address that is just being deleted.
    await expect(addresses(phone)).toHaveCount(left)
  }
  await expect(phone.front.getByText('暂无收货地址')).toBeVisible()
})

test('a new address stands in the list though its form was left while it was being saved', async ({ page, phone }) => {
  await beginAddress(phone)
  await phone.front.getByRole('textbox', { name: '详细地址' }).fill('市场路5号')
  // The answer is held back so that the learner is back at the list, still empty, before the
  // address is saved.
  await phone.once('**/editAddress', late(1500))
  await phone.press('立即保存')
  await page.goBack()
  await expect(phone.front.getByText('暂无收货地址')).toBeVisible()
  // An array asks for exactly as many entries as it has patterns, so this also rules out a second
  // copy. The list has to catch up by itself, as nothing reloads it here.
  await expect(addresses(phone)).toHaveText([/市场路5号/])
})

test('an address is made once, and deleted at once, though the answers get lost', async ({ page, phone }) => {
  await beginAddress(phone)
  const detail = phone.front.getByRole('textbox', { name: '详细地址' })
  await phone.loseAnswer('**/editAddress')
  // With the list lost too, the form can't find out whether the address was made and has to report
  // a failure. The second press must then recognise the address instead of adding it again.
  await phone.loseAnswer('**/getAddressList?*')
  await detail.fill('市场路5号')
  await phone.press('立即保存')
  await expect(page.getByText('请求失败')).toBeVisible()
  await phone.press('立即保存')
  await phone.expectPage(ADDRESSES)
  await expect(addresses(phone)).toHaveText([/市场路5号/])

  // This time the list can still be read, so a single press is enough to find the address gone.
  await phone.loseAnswer('**/delAddress')
  await phone.press('删除')
  await phone.answer('确定')
  await expect(phone.front.getByText('暂无收货地址')).toBeVisible()
})

test('an address that couldn’t be read isn’t written over', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  // Stays in place until `unroute`, so repeated requests fail as well.
  await page.route('**/getAddressDetail?*', (route) => route.abort())
  await phone.open(ADDRESSES)
  await addresses(phone).first().getByRole('button', { name: '编辑' }).click()
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  // A form without the stored values could overwrite the address with blanks, so it must not offer
  // to save at all.
  await expect(phone.front.getByRole('button', { name: '立即保存' })).toHaveCount(0)
  await page.unroute('**/getAddressDetail?*')
  await phone.press('重新加载')
  await expect(phone.front.getByLabel('姓名')).toHaveValue('温秋')
})

test('the nearest store for pickup comes first once the phone knows where it is', async ({ page, phone }) => {
  // Permission and position belong to the browser context and are set before the page with the
  // stores asks for them.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 22.54, longitude: 113.94 })
  await phone.signInAs('buyer')
  await phone.open(STORES)
  await expect(addresses(phone).first()).toContainText(/南山自提点.*距离1\.\d+千米/)
  await phone.front.getByRole('button', { name: '距离1.' }).click()
  await expect(page.getByText('广东省深圳市南山区-科苑路15号')).toBeVisible()
  await page.getByRole('button', { name: '关闭地图' }).click()
  await phone.expectPage(STORES)
})

test('stores that are shown keep their places until the learner wants the nearest first', async ({ page, phone }) => {
  // Runs before the page's own scripts, so the application finds the replaced function. The
  // position is held back until the test sends `located`, which lets the list appear without it
  // first.
  await page.addInitScript(() => {
    navigator.geolocation.getCurrentPosition = (tell) =>
      addEventListener('located', () => tell({ coords: { latitude: 22.54, longitude: 113.94 } } as GeolocationPosition))
  })
  await phone.signInAs('buyer')
  await phone.open(STORES)
  await expect(addresses(phone).first()).toContainText('岳麓自提点')
  await page.evaluate(() => dispatchEvent(new Event('located')))
  const nearestFirst = phone.front.getByRole('button', { name: '按距离排序' })
  await expect(nearestFirst).toBeVisible()
  // The button above is visible, so the position has arrived by now, and yet the order must be the
  // former one.
  await expect(addresses(phone).first()).toContainText('岳麓自提点')
  await nearestFirst.click()
  await expect(addresses(phone).first()).toContainText('南山自提点')
  await expect(nearestFirst).toBeHidden()
})

test('the checkout follows what happens to its address, and sends nowhere once there is none', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  const place = phone.front.locator('.place')
  await expect(place).toContainText('麓山南路12号3栋')
  const manage = async (): Promise<void> => {
    await place.click()
    await phone.press('添加或管理地址')
    await phone.expectPage(ADDRESSES)
  }

  await manage()
  await addresses(phone).last().getByRole('button', { name: '编辑' }).click()
  await phone.front.getByRole('textbox', { name: '详细地址' }).fill('人民路1号')
  await phone.press('立即保存')
  await phone.expectPage(ADDRESSES)
  await addresses(phone).getByRole('button', { name: '人民路1号' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(place).toContainText('天山区人民路1号')

  // Each row names the address to delete and what the checkout must show then: first the remaining
  // address, at last the prompt to set one.
  for (const [gone, left] of [['人民路1号', '麓山南路12号3栋'], ['麓山南路12号3栋', '设置收货地址']] as const) {
    await manage()
    await addresses(phone).filter({ hasText: gone }).getByRole('button', { name: '删除' }).click()
    await phone.answer('确定')
    // Going back sooner could show the checkout an address whose deletion is still under way.
    await expect(page.getByText('删除成功')).toBeVisible()
    await phone.press('返回')
    await expect(place).toContainText(left)
  }
  await phone.press('立即结算')
  await expect(page.getByText('请选择收货地址')).toBeVisible()
})

test('an address that another phone has deleted gives way once an order is refused for it', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  const place = phone.front.locator('.place')
  await expect(place).toContainText('麓山南路12号3栋')
  // The deletion is sent with the phone's own token but past the page, which goes on showing the
  // address. The first entry of the list has to be the one at the checkout.
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  const { data } = await (await page.request.get('/api-shop/front/user/getAddressList', { headers })).json()
  await page.request.post('/api-shop/front/user/delAddress', { headers, data: { id: data.list[0].id } })
  await phone.press('立即结算')
  await expect(page.getByText('请选择收货地址')).toBeVisible()
  await expect(place).toContainText('设置收货地址')
})

test('after an address was edited nothing is ordered at the former price, nor while nobody knows how it reads', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await buy(phone)
  const [place, total] = [phone.front.locator('.place'), phone.front.getByText('合计:')]
  await expect(place).toContainText('麓山南路12号3栋')
  await phone.front.getByRole('radio', { name: '余额支付' }).click()
  await place.click()
  await phone.press('添加或管理地址')
  await addresses(phone).first().getByRole('button', { name: '编辑' }).click()
  // Waits for the stored values; coming later, they could replace the region that is chosen next.
  await expect(phone.front.getByRole('textbox', { name: '详细地址' })).toHaveValue('麓山南路12号3栋')
  await chooseRegion(phone, '新疆维吾尔自治区')
  await phone.press('立即保存')
  await phone.expectPage(ADDRESSES)

  const orders: string[] = []
  // Records order requests from here on, so that their absence can be checked after the presses.
  page.on('request', (request) => request.url().endsWith('/orderCreate') && orders.push(request.url()))
  const detail = '**/getAddressDetail?*'
  await page.route(detail, (route) => route.fulfill({ status: 502, body: '<h1>Bad Gateway</h1>' }))
  await page.goBack()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByRole('alert')).toContainText('收货地址加载失败')
  await phone.press('立即结算')
  await expect(page.getByText('收货地址加载失败，请重试')).toBeVisible()

  await page.unroute(detail)
  // The promise hands its `resolve` to `answer` at once, as its executor runs immediately. Until
  // `answer()` is called, the route holds each request for the address.
  let answer = (): void => undefined
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route(detail, (route) => answered.then(() => route.continue()))
  await phone.press('重新加载')
  // Pressed while the address is still on its way. The total remains at ￥65.00 until then, and no
  // order may go out at that price.
  await phone.press('立即结算')
  await expect(total).toHaveText('合计:￥65.00')
  answer()
  await expect(page.getByText('合计已变为￥77.00')).toBeVisible()
  await expect(total).toHaveText('合计:￥77.00')
  // Looks just once, so it relies on the new total being shown already. The press has ended in a
  // notice, and it takes another one to order at ￥77.00.
  expect(orders).toEqual([])
  await phone.press('立即结算')
  await phone.expectPage(RESULT)
  await expect(phone.front.getByText('￥77.00')).toBeVisible()
})

test('a book is picked up at a chosen store and paid from the balance once, also when the answer gets lost', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  const balance = phone.front.getByRole('radio', { name: '余额支付' })
  // The book costs 59.00: 500.00 leaves 441.00, and that leaves 382.00. The second round loses the
  // answer to the payment, and the balance read at the end shows that it was charged once.
  for (const [left, isLost] of [['500.00', false], ['441.00', true]] as const) {
    await buy(phone)
    await expect(balance).toContainText(`可用余额:${left}`)
    await phone.press('到店自提')
    await phone.front.getByRole('button', { name: /岳麓自提点/ }).click()
    await phone.front.getByRole('button', { name: /^五一广场自提点/ }).click()
    await expect(phone.front.getByRole('button', { name: /五一广场自提点/ })).toBeVisible()
    await phone.front.getByLabel('联系人').fill('温秋')
    // The chosen store and the contact have to outlast a reload.
    await page.reload()
    await expect(phone.front.getByRole('button', { name: /五一广场自提点/ })).toBeVisible()
    await expect(phone.front.getByLabel('联系人')).toHaveValue('温秋')
    await phone.front.getByLabel('联系电话').fill('12900001111')
    await balance.click()
    await phone.press('立即结算')
    await expect(page.getByText('请填写正确的手机号')).toBeVisible()
    await expect(phone.front.getByLabel('联系电话')).toBeFocused()
    // The spaces must be dropped; the order is expected to carry 19900001111.
    await phone.front.getByLabel('联系电话').fill(' 199 0000 1111')
    if (isLost) {
      await phone.loseAnswer('**/orderPay')
    }
    const order = page.waitForRequest('**/orderCreate')
    await phone.press('立即结算')
    expect((await order).postDataJSON()).toMatchObject({ shippingType: 2, storeId: 802, phone: '19900001111' })
    await phone.expectPage(RESULT)
    await expect(phone.front.getByRole('status').getByText('支付成功')).toBeVisible()
  }
  await buy(phone)
  await expect(balance).toContainText('可用余额:382.00')
})

test('in place of a deleted address stands the default one, however far down the list', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  // The page is opened first, since the token is read from its storage.
  const token = await phone.open().then(() => phone.stored('token'))
  const post = async (call: string, data: object) =>
    (await page.request.post(`/api-shop/front/user/${call}`, { data, headers: { Authorization: `Bearer ${token}` } })).json()
  const address = { province: '广东省', city: '深圳市', district: '南山区', cityId: 440305 }
  let newest = 0
  // Made by direct calls, which is quicker than 21 forms. After the loop `newest` is the id of
  // 科苑路21号, the one that is chosen and then deleted.
  for (let number = 1; number <= 21; number++) {
    const { data } = await post('editAddress', { id: 0, realName: '温秋', phone: '19900001111', detail: `科苑路${number}号`, address })
    newest = data.id
  }
  await buy(phone)
  const place = phone.front.locator('.place')
  await expect(place).toContainText('麓山南路12号3栋')
  await place.click()
  await phone.front.getByRole('dialog', { name: '选择地址' }).getByRole('button', { name: '科苑路21号' }).click()
  await expect(place).toContainText('科苑路21号')
  await post('delAddress', { id: newest })
  // The deletion went past the page, so coming back to the app is what makes the checkout look
  // again.
  await phone.returnToApp()
  await expect(place).toContainText('麓山南路12号3栋')
})
