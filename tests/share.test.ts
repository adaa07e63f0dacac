/*
 * Checks the ways into and out of the app: web pages shown in a frame, and the share panel of a
 * product with its poster, link and code. Opening the share panel is what requests the code for
 * the poster, so tests that delay or break that call set up their route before `openProduct`.
 * Posters are checked for appearing, for belonging to the member who is signed in, and by reading
 * the address out of the saved picture. Failures come in two forms, a lost connection and an
 * answer that carries an error, and in neither may the panel stop working.
 */
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'
import { codeOn } from './poster'

const PRODUCT = '/packages/shop/pages/goods_details/index'
const WEB_PAGE = '/packages/shop/pages/users/web_page/index'
const BANNER_PAGE = '/packages/home/pages/adDetail/web/h5'

/**
 * Searches the whole page, because messages are not tied to the page in front; the text picks one
 * out if several are up.
 */
const message = (phone: Phone, text: string) => phone.page.getByRole('status').filter({ hasText: text })

/**
 * Ends with the share panel open for a member. A guest is led to the login page by the same press
 * and has to press again afterwards.
 */
async function openProduct(phone: Phone): Promise<void> {
  await phone.open(`${PRODUCT}?id=2001`)
  await phone.press('分享')
}

test('a link followed in the customer-service chat leaves the way back at once', async ({ phone }) => {
  await phone.signUp()
  await phone.open('/packages/course/views/freeCourses/freeCourses')
  await phone.front.getByRole('button', { name: '免费领取' }).first().click()
  await phone.press('在线沟通')
  await phone.expectPage('/packages/home/pages/service/service')
  const chat = phone.front.frameLocator('iframe')
  // Following a link inside a frame adds a step to the browser's history. A plain step back would
  // then only return the frame to the chat, while the button must leave the page.
  await chat.getByRole('link', { name: '看看本月活动' }).click()
  await expect(chat.getByRole('heading', { name: '考前冲刺月' })).toBeVisible()
  await phone.press('返回')
  // Browsers take a second to say that they went nowhere.
  await expect(phone.front).toHaveAttribute('data-page', '/packages/course/views/freeCourses/freeCourses', { timeout: 900 })
})

test('a banner opens its web page', async ({ phone }) => {
  await phone.open('/?orgDeptId=900')
  await phone.front.getByRole('button', { name: '活动1' }).press('Enter')
  await phone.expectPage(BANNER_PAGE)
  await expect(phone.front.frameLocator('iframe').getByRole('heading', { name: '考前冲刺月' })).toBeVisible()
})

test('a web page that can’t be fetched can be tried again', async ({ baseURL, page, phone }) => {
  await page.route('**/demo/service', (route) => route.abort())
  await phone.open(`${WEB_PAGE}?${new URLSearchParams({ webUel: `${baseURL}/demo/service`, title: '客服' })}`)
  await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible()
  // The block has to be lifted before the press, so that only the retry can bring the page.
  await page.unroute('**/demo/service')
  await phone.press('重试')
  await expect(phone.front.frameLocator('iframe').getByRole('link').first()).toBeVisible()
})

test('a web page shows its address under the given title, and nothing but a web address', async ({ baseURL, phone }) => {
  const webUel = `${baseURL}/demo/service?from=app`
  await phone.open(`${WEB_PAGE}?${new URLSearchParams({ webUel, title: '客服', scene: '7' })}`)
  // The address already has a query, so the extra parameter is joined with an ampersand:
  // `?from=app` becomes `?from=app&scene=7`. The title is used for the heading and not passed on.
  await expect(phone.front.locator('iframe')).toHaveAttribute('src', `${webUel}&scene=7`)
  await expect(phone.front.getByRole('heading', { name: '客服' })).toBeVisible()
  await phone.open(`${BANNER_PAGE}?url=javascript:parent.document.body.remove()`)
  await expect(phone.front.getByRole('heading', { name: '广告详情' })).toBeVisible()
  // Shows that the page has been drawn before the frames are counted; otherwise zero frames could
  // just mean that nothing was there yet. Had the script run, the body would be gone as well.
  await expect(phone.front.locator('.custom-container')).toBeAttached()
  await expect(phone.front.locator('iframe')).toHaveCount(0)
})

test('a foreign web page is named by its host, which leads to it outside the app', async ({ baseURL, phone }) => {
  // The two pages read the address from differently named parameters, `webUel` and `url`, so both
  // are given and one query serves either page.
  for (const page of [WEB_PAGE, BANNER_PAGE]) {
    // Reaches the same server by another host name. The browser treats it as a different origin,
    // so it stands for a foreign site without needing one.
    const foreign = baseURL!.replace('localhost', '127.0.0.1') + '/demo/service'
    await phone.open(`${page}?${new URLSearchParams({ webUel: foreign, url: foreign, title: '学校官网' })}`)
    const link = phone.front.getByRole('link', { name: '127.0.0.1' })
    await expect(link).toHaveAttribute('href', foreign)
    await expect(phone.front.frameLocator('iframe').getByRole('link').first()).toBeVisible()
  }
  await phone.open(`${WEB_PAGE}?${new URLSearchParams({ webUel: `${baseURL}/demo/service`, title: '客服' })}`)
  // Waits until the framed page is there, so that the missing host link below is not just a page
  // still loading. Links inside the frame are not counted by `phone.front`.
  await expect(phone.front.frameLocator('iframe').getByRole('link').first()).toBeVisible()
  await expect(phone.front.getByRole('link')).toHaveCount(0)
})

test('the code of a saved poster opens the product for who scans it, and names the member', async ({ baseURL, browser, page, phone }) => {
  // Its pictures may come from another server than the app, which then lets the app read them.
  const host = baseURL!.replace('localhost', '127.0.0.1')
  // Must be stored before the product opens, so that picture addresses are built from the other
  // host.
  await phone.store({ config: { host } })
  await page.route(`${host}/**`, async (route) => {
    // The real answer is passed on with its own headers plus the one that allows reading across
    // origins. Without that, the browser would not let the app read the pixels it needs for the
    // poster.
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), 'access-control-allow-origin': '*' } })
  })
  const { userId } = await phone.signUp()
  await openProduct(phone)
  const poster = phone.front.getByRole('img', { name: /的海报$/ })
  await expect(poster).toBeVisible()
  // Starts listening before the press, as the download may begin at once; it is awaited only when
  // the picture is read.
  const download = page.waitForEvent('download')
  await phone.press('保存海报')
  await expect(message(phone, '保存成功')).toBeVisible()
  await expect(poster).toBeHidden()

  const address = await codeOn(page, await download)
  // `searchParams` has already decoded the value, so product and member stand in it as a small
  // query of their own, for example `id=2001&spread=57` for member 57.
  expect(address.searchParams.get('scene')).toBe(`id=2001&spread=${userId}`)

  // A separate context has no login, as for a stranger who scans the code.
  const other = await (await browser.newContext()).newPage()
  // The request goes out while the page loads, so waiting for it starts before `goto`.
  const asked = other.waitForRequest('**/store/getProductDetail?*')
  await other.goto(address.href)
  expect(new URL((await asked).url()).searchParams.get('id')).toBe('2001')
  await other.context().close()
})

test('a slow code holds up the poster alone; another member gets a poster of their own', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('learner')
  const other = await phone.personLike('buyer')
  // Collects the member for whom each code was requested; the order and the number are compared at
  // the end.
  const codes: (string | null)[] = []
  // The promise runs its function at once, so `answer` already holds the real `resolve` when it is
  // called below. The empty function only gives the variable a value before that.
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/misc/getQrcode?*', async (route) => {
    codes.push(new URL(route.request().url()).searchParams.get('pid'))
    // Holds each call until `answer` runs. After that the promise stays resolved, so the second
    // member's call passes straight through and the route can remain.
    await held
    await route.continue()
  })
  await openProduct(phone)
  await expect(phone.front.getByText('海报生成中')).toBeVisible()
  // The link can be sent although the poster is still waiting for its code.
  await phone.press('微信好友')
  await page.getByRole('button', { name: '发送' }).press('Enter')
  await expect(phone.front.getByRole('button', { name: '微信好友' })).toBeHidden()
  // Opens the panel again while the first call is still held. The final count shows that this did
  // not ask for a second code.
  await phone.press('分享')
  answer()
  const poster = phone.front.getByRole('img', { name: /的海报$/ })
  // Waits until the poster is there; its source is kept to compare with the next member's.
  const first = await poster.getAttribute('src')
  await phone.press('取消')

  // Both tokens are spoilt, so the login can't be renewed and the next press that needs a member
  // must ask for a new one.
  await page.evaluate(() => Object.assign(localStorage, { token: '"lapsed"', refresh_token: '""' }))
  await phone.press('收藏')
  await phone.front.getByLabel('请输入账号/手机号').fill(other.account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  await phone.expectPage(PRODUCT)
  await phone.press('分享')
  await expect(poster).toBeVisible()
  await expect(poster).not.toHaveAttribute('src', first!)
  // One call for each member, in this order: the first poster was reused for its owner and not
  // shown to the other.
  expect(codes).toEqual([String(userId), String((await phone.stored('userInfo')).userId)])
})

// Makes two tests, since a failure and a cancellation must both end with the same message and a
// closed panel.
for (const answer of ['失败', '取消'])
  test(`a link that wasn't sent is told as a failure: ${answer}`, async ({ page, phone }) => {
    await phone.signUp()
    await openProduct(phone)
    await phone.press('微信朋友圈')
    // By key, since the button lies where the finger has just been.
    await page.getByRole('dialog', { name: '分享到微信朋友圈' }).getByRole('button', { name: answer }).press('Enter')
    await expect(message(phone, '分享失败')).toBeVisible()
    await expect(phone.front.getByRole('button', { name: '保存海报' })).toBeHidden()
  })

test('without a code there is a reason and no poster, but the link can still be sent', async ({ page, phone }) => {
  await phone.signUp()
  // The request itself succeeds and the refusal is in the body, unlike the aborted call of the
  // next test. The server's own words are shown.
  await page.route('**/misc/getQrcode?*', (route) => route.fulfill({ json: { code: 5001, msg: '小程序码生成失败' } }))
  await openProduct(phone)
  await expect(message(phone, '小程序码生成失败')).toBeVisible()
  await expect(phone.front.getByRole('img', { name: /的海报$/ })).toHaveCount(0)
  await phone.press('微信好友')
  await page.getByRole('button', { name: '发送' }).press('Enter')
  await expect(phone.front.getByRole('button', { name: '微信好友' })).toBeHidden()
})

test('a poster whose code was lost on the way comes at the next opening', async ({ page, phone }) => {
  await phone.signUp()
  await page.route('**/misc/getQrcode?*', (route) => route.abort())
  await openProduct(phone)
  await expect(message(phone, '请求失败')).toBeVisible()
  // Nothing blocks the call any more, but the panel has to be closed and opened again for the app
  // to ask. A failed code must not be remembered as the result.
  await page.unroute('**/misc/getQrcode?*')
  await phone.press('取消')
  await phone.press('分享')
  await expect(phone.front.getByRole('img', { name: /的海报$/ })).toBeVisible()
})

test('a guest signs in before sharing, and then has a poster', async ({ phone }) => {
  const { account } = await phone.personLike('buyer')
  await openProduct(phone)
  await phone.logIn(account)
  // The login brings the guest back to the product, not into the panel, so sharing takes a second
  // press.
  await phone.press('分享')
  await expect(phone.front.getByRole('img', { name: /的海报$/ })).toBeVisible()
})
