/*
 * Measures where things stand on the screen: spinners, failures, empty lists, headings under late
 * content, the foot of a short page, and what is left in view on a phone turned sideways. Where
 * timing matters, a route handler waits for a promise that the test resolves itself, so a position
 * can be taken before the answers arrive and compared with the one after. Small shifts of less
 * than ten pixels are allowed in these comparisons.
 */
import { expect, test } from './phone'

test('all pages wait and fail at one height, whatever heads them', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1101 })
  const heights: number[] = []
  // Records the vertical middle of the first visible match. An element without a box counts as 0,
  // so the poll goes on until it is really laid out.
  const note = async (selector: string): Promise<void> => {
    const middle = async (): Promise<number> => {
      const box = await phone.front.locator(selector).filter({ visible: true }).first().boundingBox()
      return box ? box.y + box.height / 2 : 0
    }
    await expect.poll(middle).toBeGreaterThan(0)
    heights.push(await middle())
  }
  const heads = ['/packages/home/pages/live/live', '/packages/exam/examInfo/examInfo?id=1', '/packages/shop/pages/users/goods_comment_list/index?productId=2001']
  for (const path of heads) {
    let refuse = (): void => undefined
    // Each path gets its own promise. The spinner is measured while the calls hang on it, the
    // failure text once refuse() has let them all end with code 500.
    const refused = new Promise<void>((resolve) => (refuse = resolve))
    // The lookahead leaves out addresses with getOrgInfo, so that call keeps its real answer.
    await page.route(/\/api-(pro|shop)\/(?!.*getOrgInfo)/, (route) => refused.then(() => route.fulfill({ json: { code: 500, msg: '' } })))
    await phone.open(path)
    await note('.custom-container .spinner')
    refuse()
    await note('.load-failed > p')
    // Takes the route away before the next path sets its own; errors of handlers still running
    // must not fail the test.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  }
  // Three paths with two heights each: all six lie within ten pixels, so a page neither jumps when
  // it fails nor differs from the others.
  expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(10)
})

test('pages that have nothing to show say so at one height, however they list it', async ({ phone }) => {
  await phone.signInAs('learner')
  const heights: number[] = []
  for (const path of ['/packages/me/views/studyList/studyList', '/packages/me/pages/message/message', '/packages/exam/vip/myVip/myVip']) {
    await phone.open(path)
    const picture = phone.front.locator('.no-rows img')
    await expect(picture).toBeVisible()
    // Here the upper edge of the picture is compared, not its middle.
    heights.push((await picture.boundingBox())!.y)
  }
  expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(10)
})

// Each row holds a page, the request whose answer is held back, and a heading that must not be
// pushed away when that answer is drawn.
for (const [path, late, below] of [
  ['/packages/shop/pages/users/new_integral/index', '**/user/postSignUser*', '新手任务'],
  ['/packages/me/pages/help/help', '**/help/list*', '热门问题'],
  ['/packages/me/pages/newFeedback/newFeedback', '**/selectIdeaTypeList*', '联系方式'],
] as const)
  test(`what comes late leaves “${below}” under the finger`, async ({ page, phone }) => {
    await phone.signInAs('owner')
    let answer = (): void => undefined
    const asked = new Promise<void>((resolve) => (answer = resolve))
    await page.route(late, (route) => asked.then(() => route.continue()))
    await phone.open(path)
    const title = phone.front.getByRole('heading', { name: below })
    const top = async (): Promise<number> => (await title.boundingBox())!.y
    await expect(title).toBeVisible()
    const before = await top()
    // The wait starts before answer() lets the request go, or the response might slip by
    // unnoticed.
    const arrived = page.waitForResponse(late)
    answer()
    await arrived
    // A response that has arrived isn't drawn yet. Once no status element is left, the heading can
    // be measured again.
    await expect(phone.front.getByRole('status')).toHaveCount(0)
    expect(Math.abs((await top()) - before)).toBeLessThan(10)
  })

test('a short page stands still, with its foot at the lower edge', async ({ phone }) => {
  await phone.signInAs('owner')
  await phone.open('/packages/me/pages/cancel/cancel')
  const foot = await phone.front.getByRole('contentinfo').boundingBox()
  // With precision 0 the foot may miss 812 by less than half a pixel.
  expect(foot!.y + foot!.height).toBeCloseTo(812, 0)
  // Content and visible area are equally high, so there is nothing to scroll.
  expect(await phone.front.locator('.page-scroller').evaluate((area) => area.scrollHeight - area.clientHeight)).toBe(0)
})

test('at the end of a course its last chapter folds away at its arrow: the way back to the top lies beside it', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open('/packages/course/views/coursePlay/coursePlay?id=110103&canplay=1')
  const chapter = phone.front.getByRole('button', { name: '延伸阅读' })
  await phone.untilQuiet()
  await phone.front.locator('main').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(phone.front.getByRole('button', { name: '回到顶部' })).toBeVisible()
  const { x, y, width, height } = (await chapter.boundingBox())!
  // Aims at the arrow, 12 pixels inside the right edge. A bare mouse click goes to whatever lies
  // on top at that point, so 回到顶部 would take it if it covered the arrow, and the chapter would
  // stay open.
  await page.mouse.click(x + width - 12, y + height / 2)
  await expect(phone.front.getByText('备考时间表')).toBeHidden()
})

for (const [name, path, below] of [
  ['the banner', '/', '我的课程'],
  ['a product', '/packages/shop/pages/goods_details/index?id=2001', '一级建造师通关教材'],
  ['what is announced', '/packages/shop/pages/news_list/index', '热门'],
  ['a book', '/packages/course/views/bookCourse/bookDetailCourse/bookDetailCourse?id=2001', '一级建造师通关教材'],
  ['a lecture', '/packages/course/views/faceCourse/faceCourse?id=110113', '下载讲义'],
  ['the film of a course', '/packages/course/views/courseInfo/courseInfo?id=110103', '课后答疑'],
  ['an activity', '/packages/course/views/activeInfo/activeInfo?id=9001&orgDeptId=900', '限时报名'],
] as const)
  test(`a phone on its side has room for more than ${name}`, async ({ page, phone }) => {
    await page.setViewportSize({ width: 812, height: 375 })
    await phone.open(path)
    // The picture must be there first: until it takes up its room, the text below could be in view
    // for that reason alone.
    await expect(phone.front.locator('img').first()).toBeVisible()
    await expect(phone.front.getByText(below).first()).toBeInViewport()
  })

test('what draws the texts of the services is there before their answers, so that nothing below them moves', async ({ page, phone }) => {
  let answer = (): void => undefined
  const drawn = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/help/**', (route) => drawn.then(() => route.continue()))
  const part = page.waitForResponse(/assets\/RichText-.*\.js/)
  await phone.open('/packages/me/pages/helpDetail/helpDetail?helpId=101&helpTypeId=1')
  // The script has to arrive while the answers are still held. If it were asked for only after
  // them, this wait would run out of time.
  await part
  answer()
  await expect(phone.front.getByText('您的课程和直播都在那里')).toBeVisible()
})

test('in a narrow window with large text an ID number can be read to its end, and its row doesn’t jump while it is typed', async ({ page, phone }) => {
  await page.setViewportSize({ width: 320, height: 568 })
  await phone.signInAs('proven')
  await phone.open('/packages/course/views/applyCertificate/applyCertificate')
  // The doubled :root outweighs a plain :root rule, whichever comes later.
  await page.addStyleTag({ content: ':root:root { --font-l: 21px }' })
  const number = phone.front.getByLabel('身份证')
  // Waits for the stored number, since one arriving later could overwrite what is filled in next.
  await expect(number).toHaveValue('430104199003072416')
  await number.fill('43010419900307241X')
  // A difference of 0 means that no part of the 18 characters is cut off at the edge of the field.
  await expect.poll(() => number.evaluate((field) => field.scrollWidth - field.clientWidth)).toBe(0)
  const mobile = phone.front.getByLabel('电话号码')
  await mobile.fill('')
  const below = await mobile.boundingBox()
  await mobile.fill('1')
  // Only the corner is compared; the field may change its width between empty and typed.
  expect(await mobile.boundingBox()).toMatchObject({ x: below!.x, y: below!.y })
})
