/*
 * Browser tests that take a member through signing electronic contracts: from the popup on the
 * home tab, over a check of their phone number, to a pad for handwriting and back to the signed
 * contract. The helpers each play one stage and expect the stage before it to be done:
 * beginSigning or openChecked first, then agree, then write. Those that take a view accept either
 * the frame inside the app or a bare page, so the same steps run in both. Lost connections, pages,
 * scripts and cookies are staged along the way to see what the member keeps.
 */
import type { FrameLocator, Locator, Page, Route } from '@playwright/test'
import { expect, Phone, test } from './phone'

const SIGNING = '/packages/home/pages/signView/signView'

const webView = (phone: Phone): FrameLocator => phone.front.frameLocator('iframe')
/**
 * The contract lies in a frame of its own inside the view, so queries on the view don't see its
 * content, and queries on the contract don't see the view's buttons.
 */
const contractIn = (view: FrameLocator | Page): FrameLocator => view.frameLocator('iframe[title=合同]')

/** From the popup on the home tab to the first page on which something is asked. */
async function beginSigning(phone: Phone): Promise<FrameLocator> {
  await phone.front.getByRole('dialog', { name: '协议待签署' }).getByRole('button', { name: '去签署' }).click()
  await phone.expectPage(SIGNING)
  return webView(phone)
}

/**
 * Ends with the tap on the login button and asserts nothing after it, because callers expect
 * different outcomes: the contract, the pad again, or a network error.
 */
async function verify(phone: Phone, view: FrameLocator | Page, number: string): Promise<void> {
  await view.getByLabel('请输入你的手机号').fill(number)
  await view.getByRole('button', { name: '获取验证码' }).click()
  // Once a code is granted the button counts down, for example 59s. Waiting for that keeps
  // receiveCode from being asked too early. The pattern fits 50s to 59s only, so it has to be seen
  // within about ten seconds.
  await expect(view.getByRole('button', { name: /^5\ds$/ })).toBeVisible()
  await view.getByLabel('请输入你的验证码').fill(await phone.receiveCode(number))
  await view.getByRole('button', { name: '验证登录' }).click()
}

/** One character of one stroke; a finger that doesn't move only taps. */
async function write({ page }: Phone, view: FrameLocator | Page, moves = 6): Promise<void> {
  // Playwright gives the box relative to the main frame's viewport, also for an element inside a
  // frame, so it can be used for raw touch events as it is. It is null for an invisible element,
  // hence the pad must be showing already.
  const { x, y, width, height } = (await view.getByLabel('签字板').boundingBox())!
  // Playwright's own touchscreen only taps; drawing a line needs raw events over the DevTools
  // protocol, which ties these tests to Chromium.
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  // The line starts at 20% of the width and 30% of the height. Each step adds 10% and 5%, so the
  // usual six moves end at 80% and 60%. More than eight would leave the pad on the right.
  const at = (step: number) => [{ x: x + width * (0.2 + step / 10), y: y + height * (0.3 + step / 20) }]
  await touch('touchStart', at(0))
  for (let step = 1; step <= moves; step++) await touch('touchMove', at(step))
  await touch('touchEnd', [])
  // So long a pause ends a character.
  await page.waitForTimeout(1100)
}

/**
 * Takes a single digit, so a tenth character would not be counted.
 */
const characters = (view: FrameLocator | Page) => view.getByRole('img', { name: /^第\d个字$/ })

async function agree(view: FrameLocator | Page): Promise<void> {
  await view.getByRole('button', { name: '我已阅读，开始签字' }).click()
  // The heading is awaited because write measures the pad at once and would find no box on the
  // page before.
  await expect(view.getByRole('heading', { name: '签字区域' })).toBeVisible()
}

test('two contracts are read, verified and signed one after the other, each by itself', async ({ phone }) => {
  // Triples the time limit. The six calls of write in here alone pause for 6.6 seconds.
  test.slow()
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  let view = await beginSigning(phone)

  // A number that isn't the signer's is answered with a message. The steps are spelled out because
  // verify would go on to wait for the countdown and enter a code.
  await view.getByLabel('请输入你的手机号').fill('13900000000')
  await view.getByRole('button', { name: '获取验证码' }).click()
  await expect(view.getByText(/^请使用签署人的手机号/)).toBeVisible()
  expect(await phone.receiveCode('13900000000')).toBe('')
  await verify(phone, view, own)
  await expect(view.getByText('验证成功')).toBeVisible()
  const contract = contractIn(view)
  await expect(contract.getByRole('cell', { name: /护航套餐/ })).toBeVisible()
  // What can't be changed here is no field.
  await expect(contract.getByText(/^发票抬头：.+　纸质教材：邮寄$/)).toBeVisible()
  await expect(contract.getByText('☑ 乙方同意')).toBeVisible()
  await expect(contract.locator('input, select')).toHaveCount(0)
  const blank = contract.locator('.blank').last()
  // With force the click skips Playwright's checks of whether the element can take it. The key
  // typed next goes to whatever has the focus, so an editable blank would receive the 8.
  await blank.click({ force: true })
  await phone.page.keyboard.type('8')
  // The pattern is anchored at both ends: three digits, four stars, four digits. One more 8
  // anywhere would break it.
  await expect(blank).toHaveText(/^\s*\d{3}\*{4}\d{4}\s*$/)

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
  // The retry starts from the pad's own button again, with the two characters that are still
  // there.
  await view.getByRole('button', { name: '确定' }).click()
  await view.getByRole('button', { name: '签字完成' }).click()
  await expect(view.getByRole('heading', { name: '签署成功' })).toBeVisible()
  await expect(view.getByText('签约成功')).toBeVisible()
  await view.getByRole('button', { name: '查看合同' }).click()
  // This locator was made before the pad was opened. Locators look their element up at each use,
  // so it now finds the signed contract.
  await expect(contract.getByRole('img', { name: '乙方签名' })).toBeVisible()
  await expect(view.getByRole('button')).toHaveCount(0)

  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')
  // The popup comes back for the second contract. The check of the phone number has to be passed
  // again, as it counted for the first contract alone.
  view = await beginSigning(phone)
  await verify(phone, view, own)
  await expect(contractIn(view).getByRole('cell', { name: /零基础直达套餐/ })).toBeVisible()
  await agree(view)
  // Zero moves make a tap. Two taps must not count as two characters, so the page still asks for a
  // signature.
  await write(phone, view, 0)
  await write(phone, view, 0)
  await view.getByRole('button', { name: '确定' }).click()
  await expect(view.getByText('请先签名')).toBeVisible()
  // One real character is refused as too short. The refusal must not discard it, since a single
  // further one is enough to go on.
  await write(phone, view)
  await view.getByRole('button', { name: '确定' }).click()
  await expect(view.getByText('签名需要2个字以上')).toBeVisible()
  await write(phone, view)
  await view.getByRole('button', { name: '确定' }).click()
  await view.getByRole('button', { name: '签字完成' }).click()
  await expect(view.getByRole('heading', { name: '签署成功' })).toBeVisible()

  // The wait is set up before the tap that causes the request; afterwards the answer could already
  // have passed.
  const asked = phone.page.waitForResponse('**/getSignContract*')
  await phone.press('返回')
  expect((await (await asked).json()).data).toEqual([])
  await expect(phone.front.getByRole('dialog', { name: '协议待签署' })).toBeHidden()
  const listed = phone.page.waitForResponse('**/getUnSignAgreementInfo*')
  // Without exact the name would also fit 我的协议, as Playwright matches parts of names.
  await phone.page.getByRole('button', { name: '我的', exact: true }).click()
  expect((await (await listed).json()).data).toEqual({ agreementList: [], contractList: [] })
  await expect(phone.front.getByRole('button', { name: '我的协议' })).toBeVisible()
  // Checked after the button beside it has appeared, so that a tab still loading can't pass for
  // one without the mark.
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
  // The new tab is wrapped in a Phone just to borrow once: the first request for the contract's
  // data fails, and the reload button has to recover from that.
  await new Phone(tab).once('**/getSignInfo', (route) => route.abort())
  await tab.goto(address)
  await expect(tab.getByText('网络异常请重试！')).toBeVisible()
  await tab.getByRole('button', { name: '重新加载' }).click()
  await expect(tab.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
  // Session storage belongs to an origin and a tab, so the mark can be set only after the first
  // visit, and it outlives the next goto.
  await tab.evaluate(() => sessionStorage.setItem('isLogin', '{"code":true}'))
  await tab.goto(address)
  await agree(tab)
  // The cast is enough because write takes nothing but page from its Phone.
  await write({ page: tab } as Phone, tab)
  await write({ page: tab } as Phone, tab)
  await tab.getByRole('button', { name: '确定' }).click()
  await tab.getByRole('button', { name: '签字完成' }).click()
  // The mark opened the pad, but sending the signature leads back to the page that asks for the
  // phone number, and not to success.
  await expect(tab.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
  // The code is read through the first phone, while the form is filled in the stranger's tab.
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
  // Only the file name changes. The query stays, while cookies and session storage have just been
  // emptied.
  await page.goto(address.replace('contract.html', 'login'))
  await verify(phone, page, own)
  await expect(contractIn(page).getByRole('cell', { name: /护航套餐/ })).toBeVisible()
  await expect(page.getByRole('button', { name: '我已阅读，开始签字' })).toBeVisible()
})

/** The first contract's pages in a tab of their own, up to the button that leads to the pad. */
async function openChecked(phone: Phone): Promise<{ own: string; address: string }> {
  const { phone: own } = await phone.signInAs('unsigned')
  await phone.open()
  await beginSigning(phone)
  const address = (await phone.front.locator('iframe').getAttribute('src'))!
  // From here the contract's page is the top document and no longer a frame, so callers pass the
  // page itself as the view.
  await phone.page.goto(address)
  await verify(phone, phone.page, own)
  await expect(phone.page.getByRole('button', { name: '我已阅读，开始签字' })).toBeVisible()
  return { own, address }
}

test('the next member on the phone finds neither the contract nor its check', async ({ page, phone }) => {
  const { address } = await openChecked(phone)
  await phone.signInAs('owner')
  await phone.open()
  // Without the query, only leftovers of the previous member could lead to a contract. With it,
  // below, the number has to be checked again.
  await page.goto(address.replace(/\?.*/, ''))
  await expect(page.getByText('没有找到这份合同，请返回应用重新打开').first()).toBeVisible()
  await page.goto(address)
  await expect(page.getByRole('heading', { name: '签署电子合同' })).toBeVisible()
})

test('a lost page, script or cookie on the way to a signature costs nothing that was written', async ({ page, phone }) => {
  test.slow()
  const { own } = await openChecked(phone)
  let asked = 0
  // What a server on the way says is no page either.
  const unreachable = async (route: Route): Promise<void> => {
    asked++
    // Holds the request long enough for the second click of the double click to fall into it and
    // for the busy state to be seen.
    await page.waitForTimeout(1000)
    await route.fulfill({ status: 502 })
  }
  await page.route('**/signContract.html', unreachable)
  const toPad = page.getByRole('button', { name: '我已阅读，开始签字' })
  await toPad.dblclick()
  await expect(toPad).toHaveAttribute('aria-busy', 'true')
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await expect(toPad).toHaveAttribute('aria-busy', 'false')
  // Two clicks, one request: the second is ignored while the first is pending.
  expect(asked).toBe(1)
  await page.unroute('**/signContract.html')

  await phone.once('**/assets/signContract-*.js', (route) => route.abort())
  await agree(page)
  // Set up after the pad has opened without its script, so the first retry meets the 502 and the
  // second goes through.
  await phone.once('**/signContract.html', unreachable)
  const notice = page.getByRole('alert')
  await notice.getByRole('button', { name: '重试' }).click()
  await expect(notice).toContainText('网络异常请重试！')
  await notice.getByRole('button', { name: '重试' }).click()
  await expect(notice).toHaveCount(0)
  await write(phone, page)
  await write(phone, page)

  // The cookies go after the writing is done, so sending fails for want of a valid check. The two
  // characters must survive the way to the login page and back.
  await page.context().clearCookies()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '签字完成' }).click()
  await expect(page.getByText('手机号验证已失效，请重新获取验证码')).toBeVisible()
  // The answer to the code is lost, and the same code entered again.
  await phone.loseAnswer('**/checkCode')
  await verify(phone, page, own)
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await page.getByRole('button', { name: '验证登录' }).click()
  await agree(page)
  await expect(characters(page)).toHaveCount(2)

  await phone.once('**/signSuccess.html', (route) => route.abort())
  // Both passes press the same two buttons. The first ends in the network message, because the
  // success page is aborted once; the second arrives there.
  for (const outcome of [page.getByText('网络异常请重试！'), page.getByRole('heading', { name: '签署成功' })]) {
    await page.getByRole('button', { name: '确定' }).click()
    await page.getByRole('button', { name: '签字完成' }).click()
    await expect(outcome).toBeVisible()
  }
})

/** How far from its left side a picture is empty, as a part of its width. */
const inkedFrom = (picture: Locator): Promise<number> =>
  picture.evaluate(async (image: HTMLImageElement) => {
    // An image that isn't decoded yet could be drawn as nothing.
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const surface = new OffscreenCanvas(width, height).getContext('2d')!
    // Transparent pixels read as 0, 0, 0, 0 and would pass for ink below. On white every channel
    // is 255 until something dark is drawn.
    surface.fillStyle = '#fff'
    surface.fillRect(0, 0, width, height)
    surface.drawImage(image, 0, 0)
    const isInked = (column: number): boolean => surface.getImageData(column, 0, 1, height).data.some((value) => value < 128)
    // The first dark column over the width: column 96 of 320 gives 0.3. A blank picture gives a
    // value just below zero, since findIndex returns -1, and so fails the comparisons below.
    return Array.from({ length: width }, (_, column) => column).findIndex(isInked) / width
  })

test('one finger or the mouse writes, whatever else touches the screen', async ({ page, phone }) => {
  await openChecked(phone)
  await agree(page)
  const { x, y, width, height } = (await page.getByLabel('签字板').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number; id: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  // A point on the pad's diagonal. The ids tell the fingers apart from event to event: 1 is the
  // thumb, 2 writes, 3 is the palm.
  const writing = (part: number) => ({ x: x + width * part, y: y + height * part, id: 2 })
  const thumbs = [
    { name: 'beside the pad', from: x - 12, slides: [] },
    { name: 'on the pad', from: x + 12, slides: [] },
    { name: 'trembling on the pad', from: x + 12, slides: Array.from({ length: 40 }, (_, index) => 1 + (index % 3)) },
    { name: 'sliding over the pad', from: x + 12, slides: [10, 20, 28] },
  ]
  for (const [index, { name, from, slides }] of thumbs.entries()) {
    const thumb = { x: from, y: y + height / 2, id: 1 }
    await touch('touchStart', thumb)
    for (const slide of slides) await touch('touchMove', { ...thumb, x: from + slide })
    // The thumb rests where its last slide ended, for the sliding one at 12 + 28 = 40 pixels from
    // the pad's edge. Without slides it stays where it came down.
    thumb.x = from + (slides.at(-1) ?? 0)
    await touch('touchStart', thumb, writing(0.3))
    for (const part of [0.4, 0.5, 0.6]) await touch('touchMove', thumb, writing(part))
    await touch('touchEnd', writing(0.6))
    await expect(characters(page), name).toHaveCount(index + 1)
    // The writing starts at 0.3 of the width, so ink further left than 0.25 would come from the
    // thumb near the edge.
    expect(await inkedFrom(characters(page).last()), name).toBeGreaterThan(0.25)
    await touch('touchEnd')
  }
  // A palm that comes while a line is being written
  const palm = { x: x + width - 9, y: y + height - 9, id: 3 }
  await touch('touchStart', writing(0.3))
  await touch('touchMove', writing(0.5))
  // Each event lists the fingers that are down, so the writing one is repeated when the palm
  // arrives.
  await touch('touchStart', writing(0.5), palm)
  await touch('touchMove', writing(0.6), palm)
  await touch('touchEnd', palm)
  await touch('touchEnd')
  await expect(characters(page)).toHaveCount(5)
  // Within 0.05 of 0.3: the part of the line written before the palm came is still in the picture.
  expect(await inkedFrom(characters(page).last())).toBeCloseTo(0.3, 1)
  // A thumb alone writes nothing, wherever it moves beside the pad.
  await touch('touchStart', { x: x - 12, y, id: 1 })
  await touch('touchMove', { x: x - 12, y: y + height, id: 1 })
  await touch('touchEnd')
  await page.mouse.move(x + 50, y + 50)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 90, { steps: 5 })
  await page.mouse.up()
  // Five from before and one by the mouse; a character made by the lone thumb would be the
  // seventh.
  await expect(characters(page)).toHaveCount(6)
})

test('a long name stays legible in the signed contract', async ({ page, phone }) => {
  const { address } = await openChecked(phone)
  const signed = await page.evaluate(async () => {
    // An empty picture eleven times as wide as it is high. It is posted straight to the server,
    // without the pad, because only its proportions matter here.
    const name = Object.assign(document.createElement('canvas'), { width: 11 * 320, height: 320 })
    const form = new URLSearchParams({ ...JSON.parse(sessionStorage.signInfo), signProof: name.toDataURL() })
    return (await fetch('/apis/prod-api/crm/crmContract/sign', { method: 'POST', body: form })).json()
  })
  expect(signed.code).toBe(0)
  await page.goto(address)
  const signature = contractIn(page).getByRole('img', { name: '乙方签名' })
  await contractIn(page).getByText('签署日期').scrollIntoViewIfNeeded()
  await expect(signature).toBeVisible()
  const { width, height } = (await signature.boundingBox())!
  // With zero digits this allows a difference below 0.5, so the picture isn't squeezed. At over
  // 300 pixels wide, it is then more than 26 high.
  expect(width / height).toBeCloseTo(11, 0)
  expect(width).toBeGreaterThan(300)
})

test('on a phone on its side every button of the way to a signature is in sight', async ({ page, phone }) => {
  // In the app its title bar lies above.
  await page.setViewportSize({ width: 568, height: 270 })
  const { address } = await openChecked(phone)
  await expect(page.getByRole('button', { name: '我已阅读，开始签字' })).toBeInViewport({ ratio: 1 })
  for (const [file, button] of [['login.html', '验证登录'], ['signContract.html', '确定'], ['signSuccess.html', '查看合同']] as const) {
    // The pattern cuts off the query along with the file name, so these pages open without it.
    await page.goto(address.replace(/contract\.html.*/, file))
    await expect(page.getByRole('button', { name: button })).toBeInViewport({ ratio: 1 })
  }
})
