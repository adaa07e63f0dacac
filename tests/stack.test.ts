/*
 * Checks the stack of pages: what a page keeps when the learner goes back, forward or reloads, and
 * what shows while its code or first answer is missing. Several tests open the sample page and
 * from it a second one; the heading tells them apart, 没有名称 on the first and `NAME` on the second.
 * Routes that hold, refuse or drop a request decide what arrives when, so each is in place before
 * the step that sends the request.
 */
import { expect, test, type Phone } from './phone'

/**
 * Space, `&`, `#` and `%` mean something in a URL: put into a query unencoded, this name would be
 * cut at the `&` and the heading would show just its beginning.
 */
const NAME = '造价 & 计量 #1 100%'

const scroller = (phone: Phone) => phone.front.locator('.page-scroller')
const offset = (phone: Phone) => scroller(phone).evaluate((element) => element.scrollTop)
/**
 * The callback runs in the browser and can't see this scope, so `top` is handed over as its
 * argument `to`.
 */
const scrollTo = (phone: Phone, top: number) => scroller(phone).evaluate((element, to) => element.scrollTo(0, to), top)
const heading = (phone: Phone) => phone.front.getByRole('heading', { level: 2 })

test('each page comes back as it was left; forward opens it anew', async ({ page, phone }) => {
  await phone.open()
  await phone.openSample()
  await phone.front.getByLabel('写点什么').fill('第一页')
  await phone.press('再打开一页')
  await expect(heading(phone)).toHaveText(NAME)
  await phone.front.getByLabel('写点什么').fill('第二页')
  // What comes above later would move the place.
  await expect(phone.front.getByText('本校专业：')).toContainText('一级建造师')
  await scrollTo(phone, 500)
  // Not a click: that would scroll to the button first.
  await phone.front.getByRole('button', { name: '再打开一页' }).dispatchEvent('click')
  // The empty field tells that a third page is in front; the second would still show 第二页.
  await expect(phone.front.getByLabel('写点什么')).toHaveValue('')

  await phone.press('返回')
  await expect(phone.front.getByLabel('写点什么')).toHaveValue('第二页')
  // Read once, without retrying: the place has to be back as soon as the field is.
  expect(await offset(phone)).toBe(500)
  await page.goBack()
  await expect(phone.front.getByLabel('写点什么')).toHaveValue('第一页')
  await page.goForward()
  await expect(heading(phone)).toHaveText(NAME)
  await expect(phone.front.getByLabel('写点什么')).toHaveValue('')
  await page.goBack()
  await page.goBack()
  await phone.expectPage('/views/homes/home/home')
})

test('a reloaded page keeps its query and its way back, by its arrow as by the back key', async ({ page, phone }) => {
  await phone.open()
  await phone.openSample()
  await phone.press('再打开一页')
  await expect(heading(phone)).toHaveText(NAME)
  await page.reload()
  await expect(heading(phone)).toHaveText(NAME)
  await page.goBack()
  await expect(heading(phone)).toHaveText('没有名称')
  await page.goForward()
  await expect(heading(phone)).toHaveText(NAME)
  // A reload drops what the running app held in memory. Both arrows below, to the first page and
  // then home, have to work from what outlives it.
  await page.reload()
  await phone.press('返回')
  await expect(heading(phone)).toHaveText('没有名称')
  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')
})

test('an answer that comes after the learner has left closes no other page', async ({ page, phone }) => {
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await phone.open()
  await phone.openSample()
  await phone.press('再打开一页')
  await expect(heading(phone)).toHaveText(NAME)
  let answer = (): void => {}
  // The executor runs at once, so `answer` is already the real resolver when the route begins to
  // wait for `held`.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/getHotMajor*', async (route) => {
    await held
    await route.fallback()
  })
  await phone.press('询问后返回')
  await page.goBack()
  await expect(heading(phone)).toHaveText('没有名称')
  // Waiting starts before `answer()` lets the call go, or the response could slip by unnoticed.
  const answered = page.waitForResponse('**/getHotMajor*')
  answer()
  await answered
  // The page expected next is in front already, so that check would pass at once. The pause gives
  // a late answer the time to close it, if it were to.
  await page.waitForTimeout(300)
  await phone.expectPage('/sample/sample')
  expect(errors).toEqual([])
})

test('what can’t be opened leaves the learner where they are, with one log line', async ({ page, phone }) => {
  await phone.open()
  await phone.openSample()
  await phone.expectPage('/sample/sample')
  // What the first screen still asks for may have something to say, too.
  await phone.untilQuiet()
  const lines: string[] = []
  // The browser warns by itself, of the service worker that journeys do without.
  page.on('console', (line) => line.type() !== 'warning' && lines.push(line.text()))
  for (const name of ['打开不存在的页面', '把标签页当普通页打开', '把普通页当标签页打开']) {
    // Emptied in place, because the listener goes on pushing to this same array.
    lines.length = 0
    await phone.press(name)
    await expect.poll(() => lines.length).toBe(1)
    await phone.expectPage('/sample/sample')
  }
})

test('toast, notice and modal come and go each by itself', async ({ page, phone }) => {
  await phone.open()
  await phone.openSample()
  await phone.press('三种消息')
  const message = (text: string) => page.getByText(text, { exact: true })
  await expect(message('第一条')).toBeVisible()
  await expect(message('正在加载')).toBeVisible()
  await expect(message('三层消息')).toBeVisible()
  // The toast goes by itself while the notice stays; the notice goes after the modal has been
  // answered.
  await expect(message('第一条')).toBeHidden()
  await expect(message('正在加载')).toBeVisible()
  await phone.answer('确定')
  await expect(message('正在加载')).toBeHidden()

  await phone.press('三种消息')
  await phone.answer('取消')
  await phone.press('再来一条')
  await expect(message('第二条')).toBeVisible()
  await expect(message('第一条')).toBeHidden()
})

test('a page can be left when it can’t be fetched, and while it waits for its first answer', async ({ page, phone }) => {
  await phone.open()
  await page.route(/assets\/newMajors-.*\.js/, (route) => route.abort())
  await phone.press('选择考试')
  await expect(phone.front.getByRole('heading', { name: '选择考试' })).toBeVisible()
  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')

  // A handler that neither answers nor passes the request on leaves it open, so the page keeps
  // waiting under its cover.
  await page.route('**/org/getHotMajor?*', () => {})
  await phone.openSample()
  await expect(phone.front.locator('.waiting-cover')).toBeVisible()
  await phone.press('返回')
  await phone.expectPage('/views/homes/home/home')
})

test('a page that can’t draw what it was answered says that it has failed, and begins anew', async ({ phone }) => {
  await phone.store({ curMajorId: 1101 })
  // The code says success, but the single condition has nothing except its id: the call succeeds
  // and the drawing fails.
  const odd = { code: 200, data: { projectId: 1, conditions: [{ conditionId: 1 }] } }
  await phone.once('**/exam/project/getProject?*', (route) => route.fulfill({ json: odd }))
  await phone.open('/packages/exam/examQualifications/examQualifications')
  await expect(phone.front.getByText('页面没有加载出来')).toBeVisible()
  await phone.press('重试')
  await expect(phone.front.getByRole('button', { name: '最高学历' })).toBeVisible()
})

test.describe('a page that can’t be fetched', () => {
  const chunk = /assets\/sample-.*\.js/

  test('is there after another try', async ({ page, phone }) => {
    await phone.open()
    await page.route(chunk, (route) => route.abort())
    await phone.openSample()
    await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible()
    await page.unroute(chunk)
    await phone.press('重试')
    await expect(heading(phone)).toHaveText('没有名称')
  })

  test('without a network is there when that returns', async ({ context, phone }) => {
    await phone.open()
    await expect(phone.front.getByRole('button', { name: '选择考试' })).toBeVisible()
    await context.setOffline(true)
    await phone.press('选课')
    await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible()
    // Nobody presses 重试 here; the network's return alone has to bring the page.
    await context.setOffline(false)
    await expect(phone.front.getByRole('heading', { name: '试听课程' })).toBeVisible()
  })

  test('in time counts as missing, and is there when it comes after all', async ({ page, phone }) => {
    await phone.open()
    let arrive = (): void => undefined
    const arrival = new Promise<void>((resolve) => (arrive = resolve))
    await page.route(chunk, (route) => arrival.then(() => route.fallback()))
    await phone.openSample()
    // The request is neither refused nor answered, so the message has to come from a time limit
    // within the app. Hence the longer timeout.
    await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible({ timeout: 15_000 })
    arrive()
    await expect(heading(phone)).toHaveText('没有名称')
  })

  test('since a release has replaced it is there once the app has started anew', async ({ page, phone }) => {
    await phone.open()
    let isNew = false
    await page.route(chunk, (route) => (isNew ? route.fallback() : route.fulfill({ status: 404 })))
    // A retry within the running app would get the 404 again. The flag turns with a navigation, so
    // the heading below proves that the app has loaded anew. The listener comes after
    // `phone.open()`, whose own navigation would otherwise turn it too early.
    page.on('request', (request) => (isNew ||= request.isNavigationRequest()))
    await phone.openSample()
    await phone.press('重试')
    await expect(heading(phone)).toHaveText('没有名称')
  })
})

test('the title and the focus follow the page in front, and the focus returns to where it was', async ({ page, phone }) => {
  await phone.open()
  const opener = phone.front.getByRole('button', { name: '免费领课' })
  await opener.tap()
  await phone.expectPage('/packages/shop/pages/users/login/index')
  await expect(page).toHaveTitle('登录 - Kestrom教育')
  await expect(phone.front).toBeFocused()
  await phone.press('关闭')
  await expect(page).toHaveTitle('首页 - Kestrom教育')
  await expect(opener).toBeFocused()
  // No ring for a finger.
  expect(await opener.evaluate((button) => button.matches(':focus-visible'))).toBe(false)
})
