import type { FrameLocator, Page } from '@playwright/test'
import { expect, test, type Phone } from './phone'

const SIGNING = '/packages/home/pages/signView/signView'

const webView = (phone: Phone): FrameLocator => phone.front.frameLocator('iframe')

/** From the popup on the home tab to the first page on which something is asked. */
async function beginSigning(phone: Phone): Promise<FrameLocator> {
  await phone.front.getByRole('dialog', { name: '协议待签署' }).getByRole('button', { name: '去签署' }).click()
  await phone.expectPage(SIGNING)
  return webView(phone)
}

async function verify(phone: Phone, view: FrameLocator | Page, number: string): Promise<void> {
  await view.getByLabel('请输入你的手机号').fill(number)
  await view.getByRole('button', { name: '获取验证码' }).click()
  await expect(view.getByRole('button', { name: /^5\ds$/ })).toBeVisible()
  await view.getByLabel('请输入你的验证码').fill(await phone.receiveCode(number))
  await view.getByRole('button', { name: '验证登录' }).click()
}

/** One character of one stroke; a finger that doesn't move only taps. */
async function write({ page }: Phone, view: FrameLocator | Page, moves = 6): Promise<void> {
  const { x, y, width, height } = (await view.getByLabel('签字板').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  const at = (step: number) => [{ x: x + width * (0.2 + step / 10), y: y + height * (0.3 + step / 20) }]
  await touch('touchStart', at(0))
  for (let step = 1; step <= moves; step++) await touch('touchMove', at(step))
  await touch('touchEnd', [])
  // So long a pause ends a character.
  await page.waitForTimeout(1100)
}

const characters = (view: FrameLocator | Page) => view.getByRole('img', { name: /^第\d个字$/ })

async function agree(view: FrameLocator | Page): Promise<void> {
  await view.getByRole('button', { name: '我已阅读，开始签字' }).click()
  await expect(view.getByRole('heading', { name: '签字区域' })).toBeVisible()
}

// Its warning would lie over the contract.
test.beforeEach(({ page }) => page.route('**/notice?*', (route) => route.fulfill({ json: { code: 200, data: 1 } })))

test('two contracts are read, verified and signed one after the other, each by itself', async ({ phone }) => {
  test.slow()
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  let view = await beginSigning(phone)

  await view.getByLabel('请输入你的手机号').fill('13900000000')
  await view.getByRole('button', { name: '获取验证码' }).click()
  await expect(view.getByText(/^请使用签署人的手机号/)).toBeVisible()
  expect(await phone.receiveCode('13900000000')).toBe('')
  await verify(phone, view, own)
  await expect(view.getByRole('cell', { name: /护航套餐/ })).toBeVisible()
  await expect(view.locator('[contenteditable]')).toHaveCount(0)

  await agree(view)
  await write(phone, view)
  await write(phone, view)
  await view.getByRole('button', { name: '确定' }).click()
  // No network: nothing is lost, and it can be sent again.
  await phone.page.context().setOffline(true)
  await view.getByRole('button', { name: '签字完成' }).click()
  await expect(view.getByText('网络异常请重试！')).toBeVisible()
  await expect(characters(view)).toHaveCount(2)
  await phone.page.context().setOffline(false)
  await view.getByRole('button', { name: '确定' }).click()
  await view.getByRole('button', { name: '签字完成' }).click()
  await expect(view.getByRole('heading', { name: '签署成功' })).toBeVisible()
  await view.getByRole('button', { name: '查看合同' }).click()
  await expect(view.getByRole('img', { name: '乙方签名' })).toBeVisible()
  await expect(view.getByRole('button')).toHaveCount(0)

  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')
  view = await beginSigning(phone)
  await verify(phone, view, own)
  await expect(view.getByRole('cell', { name: /零基础直达套餐/ })).toBeVisible()
  await agree(view)
  await write(phone, view, 0)
  await write(phone, view, 0)
  await view.getByRole('button', { name: '确定' }).click()
  await expect(view.getByText('请先签名')).toBeVisible()
  await write(phone, view)
  await view.getByRole('button', { name: '确定' }).click()
  await expect(view.getByText('签名需要2个字以上')).toBeVisible()
  await write(phone, view)
  await view.getByRole('button', { name: '确定' }).click()
  await view.getByRole('button', { name: '签字完成' }).click()
  await expect(view.getByRole('heading', { name: '签署成功' })).toBeVisible()

  const asked = phone.page.waitForResponse('**/getSignContract*')
  await phone.press('返回')
  expect((await (await asked).json()).data).toEqual([])
  await expect(phone.front.getByRole('dialog', { name: '协议待签署' })).toBeHidden()
  const listed = phone.page.waitForResponse('**/getUnSignAgreementInfo*')
  await phone.page.getByRole('button', { name: '我的', exact: true }).click()
  expect((await (await listed).json()).data).toEqual({ agreementList: [], contractList: [] })
  await expect(phone.front.getByRole('button', { name: '我的协议' })).toBeVisible()
  await expect(phone.front.getByRole('img', { name: '待签署' })).toBeHidden()
})

test('nobody signs by a mark that they have set in their browser', async ({ page, phone }) => {
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  await beginSigning(phone)
  const address = (await phone.front.locator('iframe').getAttribute('src'))!
  // Another browser, without what this one has done.
  const stranger = await page.context().browser()!.newContext({ hasTouch: true, viewport: { width: 375, height: 812 } })
  const tab = await stranger.newPage()
  await tab.route('**/getSignInfo', (route) => route.abort(), { times: 1 })
  await tab.goto(address)
  await expect(tab.getByText('网络异常请重试！')).toBeVisible()
  await tab.getByRole('button', { name: '重新加载' }).click()
  await expect(tab.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
  await tab.evaluate(() => sessionStorage.setItem('isLogin', '{"code":true}'))
  await tab.goto(address)
  await agree(tab)
  await write({ page: tab } as Phone, tab)
  await write({ page: tab } as Phone, tab)
  await tab.getByRole('button', { name: '确定' }).click()
  await tab.getByRole('button', { name: '签字完成' }).click()
  await expect(tab.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
  await verify(phone, tab, own)
  await expect(tab.getByRole('button', { name: '我已阅读，开始签字' })).toBeVisible()
  await stranger.close()
})

test('the verification page can be opened by itself, and leads to its contract', async ({ page, phone }) => {
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  await beginSigning(phone)
  const address = (await phone.front.locator('iframe').getAttribute('src'))!
  await page.context().clearCookies()
  await page.evaluate(() => sessionStorage.clear())
  await page.goto(address.replace('contract.html', 'login'))
  await verify(phone, page, own)
  await expect(page.getByRole('cell', { name: /护航套餐/ })).toBeVisible()
  await expect(page.getByRole('button', { name: '我已阅读，开始签字' })).toBeVisible()
})

/** The first contract's pages in a tab of their own, up to the button that leads to the pad. */
async function openChecked(phone: Phone): Promise<{ own: string; address: string }> {
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  await beginSigning(phone)
  const address = (await phone.front.locator('iframe').getAttribute('src'))!
  await phone.page.goto(address)
  await verify(phone, phone.page, own)
  await expect(phone.page.getByRole('button', { name: '我已阅读，开始签字' })).toBeVisible()
  return { own, address }
}

test('the next member on the phone finds neither the contract nor its check', async ({ page, phone }) => {
  const { address } = await openChecked(phone)
  await phone.signInAs('owner')
  await phone.open()
  await page.goto(address.replace(/\?.*/, ''))
  await expect(page.getByText('没有找到这份合同，请返回应用重新打开').first()).toBeVisible()
  await page.goto(address)
  await expect(page.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
})

test('a lost page, script or cookie on the way to a signature costs nothing that was written', async ({ page, phone }) => {
  test.slow()
  const { own } = await openChecked(phone)
  await page.route('**/signContract.html', (route) => route.abort(), { times: 1 })
  await page.getByRole('button', { name: '我已阅读，开始签字' }).click()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await page.route('**/assets/signContract-*.js', (route) => route.abort(), { times: 1 })
  await agree(page)
  await page.getByRole('alert').getByRole('button', { name: '重试' }).click()
  await write(phone, page)
  await write(phone, page)

  await page.context().clearCookies()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '签字完成' }).click()
  await expect(page.getByText('手机号验证已失效，请重新获取验证码')).toBeVisible()
  // The answer to the code is lost, and the same code entered again.
  await page.route('**/checkCode', async (route) => void (await route.fetch(), await route.abort()), { times: 1 })
  await verify(phone, page, own)
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await page.getByRole('button', { name: '验证登录' }).click()
  await agree(page)
  await expect(characters(page)).toHaveCount(2)

  await page.route('**/signSuccess.html', (route) => route.abort(), { times: 1 })
  for (const outcome of [page.getByText('网络异常请重试！'), page.getByRole('heading', { name: '签署成功' })]) {
    await page.getByRole('button', { name: '确定' }).click()
    await page.getByRole('button', { name: '签字完成' }).click()
    await expect(outcome).toBeVisible()
  }
})

test('one finger or the mouse writes, whatever else touches the screen', async ({ page, phone }) => {
  await openChecked(phone)
  await agree(page)
  const { x, y, width, height } = (await page.getByLabel('签字板').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number; id: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  const writing = (part: number) => ({ x: x + width * part, y: y + height * part, id: 2 })
  const places = { 'beside the pad': x - 12, 'on the pad': x + 12 }
  for (const [index, [place, left]] of Object.entries(places).entries()) {
    const thumb = { x: left, y: y + height / 2, id: 1 }
    await touch('touchStart', thumb)
    await touch('touchStart', thumb, writing(0.3))
    for (const part of [0.4, 0.5, 0.6]) await touch('touchMove', thumb, writing(part))
    await touch('touchEnd', writing(0.6))
    await expect(characters(page), place).toHaveCount(index + 1)
    await touch('touchEnd')
  }
  // A thumb alone writes nothing, wherever it moves beside the pad.
  await touch('touchStart', { x: x - 12, y, id: 1 })
  await touch('touchMove', { x: x - 12, y: y + height, id: 1 })
  await touch('touchEnd')
  await page.mouse.move(x + 50, y + 50)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 90, { steps: 5 })
  await page.mouse.up()
  await expect(characters(page)).toHaveCount(3)
})

test('on a phone on its side every button of the way to a signature is in sight', async ({ page, phone }) => {
  // In the app its title bar lies above.
  await page.setViewportSize({ width: 568, height: 270 })
  const { address } = await openChecked(phone)
  await expect(page.getByRole('button', { name: '我已阅读，开始签字' })).toBeInViewport({ ratio: 1 })
  for (const [file, button] of [['login.html', '验证登录'], ['signContract.html', '确定'], ['signSuccess.html', '查看合同']] as const) {
    await page.goto(address.replace(/contract\.html.*/, file))
    await expect(page.getByRole('button', { name: button })).toBeInViewport({ ratio: 1 })
  }
})
