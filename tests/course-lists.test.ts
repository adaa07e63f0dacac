/*
 * Drives the app through the `phone` fixture and checks what the lists of courses, lives and free
 * courses show and what they ask of the service. Evidence comes from two sides: the rows on the
 * front page, and the query of the requests that a choice sends. Where a single request matters,
 * its wait is created before the action that sends it and awaited after, since a wait begun later
 * could miss it. The helpers at the top hold the scroll, drawer and subject steps that several
 * tests share.
 */
import type { Locator } from '@playwright/test'
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'

const COURSE = '/packages/course/views/courseInfo/courseInfo'
const LOGIN = '/packages/shop/pages/users/login/index'
const LISTS = '/packages/home/pages/courses'
const FREE = '/packages/course/views/freeCourses/freeCourses'

/**
 * A locator is looked up anew at each use, so the same expression follows the list through
 * reloads, choices and newly loaded rows.
 */
const rows = (phone: Phone): Locator => phone.front.locator('.course-row')

/**
 * The list scrolls inside its own element, not in the window. The height is read at the moment of
 * the call, so rows that load afterwards need another call.
 */
const toBottom = (phone: Phone) =>
  phone.front.locator('.page-scroller').evaluate((element) => element.scrollTo(0, element.scrollHeight))

/** Chooses one thing after the other in the drawer behind that button. */
async function chooseIn(phone: Phone, button: string, ...names: string[]): Promise<void> {
  // Found by role alone, without a name, so just one dialog may stand in front while this runs; a
  // second would make the clicks ambiguous.
  const drawer = phone.front.getByRole('dialog')
  await phone.press(button)
  // The confirming tap is added here, so callers pass only their choices, from the outer level to
  // the inner. Exact matching keeps a short name from also hitting a longer one that contains it.
  for (const name of [...names, '确定']) await drawer.getByText(name, { exact: true }).click()
  // Callers look at the list next, and the drawer must be out of their way by then.
  await expect(drawer).toBeHidden()
}

/**
 * The button bears the subject now in force, so the caller must know it: '全部' as long as none is
 * chosen. The wait for the new name at the end shows that the choice has reached the list's page
 * before the caller reads rows.
 */
async function chooseSubject(phone: Phone, subject: string, next: string): Promise<void> {
  await phone.press(`科目：${subject}`)
  await phone.press(next)
  await expect(phone.front.getByRole('button', { name: `科目：${next}` })).toBeVisible()
}

test('a learner scrolls through the packages, opens one, and returns to the same place', async ({ phone }) => {
  await phone.open()
  await phone.press('选课报名')
  // Each round waits for its count before it scrolls on. Five rows come first, five more after one
  // scroll and four after the next, so the list ends at 14.
  for (const count of [5, 10, 14]) {
    await expect(rows(phone)).toHaveCount(count)
    await toBottom(phone)
  }
  // Counted from zero, this is the twelfth row. It belongs to the third batch, so on the way back
  // it is there only if everything loaded before is there again.
  const row = rows(phone).nth(11)
  await row.scrollIntoViewIfNeeded()
  // Measured after the scrolling and before the tap, as this is the place that the row must have
  // again at the end.
  const place = await row.boundingBox()
  // The row carries its target as an address with a query; what follows the question mark is
  // parsed to compare it with the page that really opens.
  const address = new URLSearchParams((await row.getAttribute('data-page'))!.split('?')[1])
  await row.click()
  await phone.expectPage(COURSE)
  const opened = new URL(phone.page.url()).searchParams
  for (const name of ['id', 'goodsId']) expect(opened.get(name)).toBe(address.get(name))
  await expect(phone.front.getByText('授课老师')).toBeVisible()
  // Coming back asks for the list again. The place is compared only after that answer is in and
  // the loading text has gone, or a jump caused by the refresh would go unnoticed.
  const refreshed = phone.page.waitForResponse('**/course/list?*')
  await phone.press('返回')
  await refreshed
  await expect(phone.front.getByText('加载中…')).toBeHidden()
  // The locator finds the row again, and all four numbers of its box must be equal: a shift by one
  // pixel fails.
  expect(await row.boundingBox()).toEqual(place)
})

test('a type that the service refuses shows its message and nothing of the former type', async ({ page, phone }) => {
  await phone.open(`${LISTS}/courses?type=5`)
  await expect(rows(phone).first()).toContainText('套餐')
  // The refusal stands in the body, while the HTTP status stays 200, the default of `fulfill`. It
  // is staged for one request, so the retry below gets the service's real answer.
  await phone.once('**/course/list?*', (route) => route.fulfill({ json: { code: 500, msg: '课程服务维护中' } }))
  await phone.press('精选课堂')
  await expect(page.getByText('课程服务维护中')).toBeVisible()
  // The rows of '套餐' were on screen a moment ago; they must not remain under the type that failed.
  await expect(rows(phone)).toHaveCount(0)
  await phone.press('重新加载')
  await expect(rows(phone).first()).toContainText('精讲班')
})

test('without a type all courses are listed, and each knows the points task that led to it', async ({ page, phone }) => {
  const asked = page.waitForRequest('**/course/list?*')
  await phone.open(`${LISTS}/courses?taskId=31`)
  // The parameter has to be absent altogether; an empty `courseType=` would fail here too.
  expect(new URL((await asked).url()).searchParams.has('courseType')).toBe(false)
  await expect(phone.front.locator('[aria-current=true]')).toHaveCount(0)
  await rows(phone).first().click()
  await phone.expectPage(COURSE)
  expect(new URL(page.url()).searchParams.get('taskId')).toBe('31')
})

test('an iPad asks for more courses at once', async ({ page, phone }) => {
  await phone.store({ phone: { model: 'iPad' } })
  // The sizes are strings because they are compared with query values. Each round creates its own
  // wait, as one wait yields one request only.
  for (const [list, pageSize] of [['courses', '8'], ['newCourses', '5']]) {
    const asked = page.waitForRequest('**/course/list?*')
    await phone.open(`${LISTS}/${list}?type=5`)
    expect(new URL((await asked).url()).searchParams.get('pageSize')).toBe(pageSize)
  }
})

test('an industry, one of its majors and a type are chosen in drawers', async ({ page, phone }) => {
  await phone.open(`${LISTS}/newCourses?industryId=11&industryName=建筑工程`)
  // A plain string as name matches a part of the label, so '科目' covers '科目：全部' and any other
  // subject. With an industry but no major there is no such button.
  await expect(phone.front.getByRole('button', { name: '科目' })).toHaveCount(0)
  await expect(rows(phone).filter({ hasText: '一级建造师' }).first()).toBeVisible()
  // The drawer's button is named after the present choice, here the industry's name taken from the
  // address.
  await chooseIn(phone, '建筑工程', '二级建造师')
  await expect(rows(phone).first()).toContainText('二级建造师')
  await chooseIn(phone, '热门套餐', '精选课堂')
  await expect(rows(phone).first()).toContainText('精讲班')
  // The major chosen before must survive the change of type, and after the reload below both must
  // still hold.
  await expect(rows(phone).first()).toContainText('二级建造师')
  await page.reload()
  await expect(rows(phone).first()).toContainText('精讲班')
  await expect(rows(phone).first()).toContainText('二级建造师')
})

test('each choice of what the list is about drops the former one, with its subject', async ({ page, phone }) => {
  await phone.open(`${LISTS}/newCourses?type=1`)
  await chooseSubject(phone, '全部', '项目管理')
  await expect(rows(phone).first()).toContainText('建设工程项目管理')
  const asked: Record<string, string>[] = []
  // The listener stays on the page through all rounds and keeps the query of each list request as
  // a plain object.
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith('/course/list')) asked.push(Object.fromEntries(searchParams))
  })
  // The rounds depend on their order: `from` is the label that the former round left on the
  // button. The third needs two taps because it leaves the industry as well as the major.
  for (const [from, choice, about] of [
    ['一级建造师', ['职业资格'], { industryId: '12' }],
    ['职业资格', ['法律职业资格'], { majorId: '1204' }],
    ['法律职业资格', ['建筑工程', '一级建造师'], { majorId: '1101' }],
  ] as const) {
    // Emptied in place, since the listener goes on pushing to this same array.
    asked.length = 0
    await chooseIn(phone, from, ...choice)
    await expect.poll(() => asked.length).toBeGreaterThan(0)
    const { industryId, majorId, subjectId } = asked[0]!
    // What isn't named in `about` is expected to be undefined. In the second round that makes
    // majorId '1204' with no industryId, so the '12' of the first round must be gone, and so must
    // the subject chosen at the start.
    expect({ industryId, majorId, subjectId }).toEqual({ industryId: undefined, majorId: undefined, subjectId: undefined, ...about })
    // Only the last choice, major '1101', brings the subject button back. The `in` check comes
    // first because the first round has no majorId at all.
    await expect(phone.front.getByRole('button', { name: '科目' })).toHaveCount('majorId' in about && about.majorId === '1101' ? 1 : 0)
  }
})

test('another exam chosen on the way to a subject: all of its courses', async ({ phone }) => {
  await phone.store({ favorMajors: [{ value: 1101, label: '一级建造师' }] })
  await phone.open(`${LISTS}/courses?type=1`)
  await chooseSubject(phone, '全部', '项目管理')
  await expect(rows(phone).first()).toContainText('建设工程项目管理')
  await phone.press('科目：项目管理')
  await phone.press('一级建造师')
  await phone.press('二级建造师')
  // Choosing the other exam leads to its subjects. The learner goes back from there without
  // choosing one, so the old subject must be dropped and the new exam kept.
  await phone.expectPage('/packages/course/views/majors/selectSubject/selectSubject')
  await phone.press('返回')
  await expect(phone.front.getByRole('button', { name: '科目：全部' })).toBeVisible()
  await expect(rows(phone).first()).toContainText('二级建造师')
})

test('a year of the public course has a list of its own, without subjects', async ({ page, phone }) => {
  await phone.open('/packages/course/views/majors/newMajors?orgDeptId=900')
  await phone.press('公需课')
  const year = phone.front.getByRole('main').getByRole('button').first()
  // The year is read from the page rather than written down, so the test holds whichever year
  // stands first.
  const name = (await year.innerText()).trim()
  await year.click()
  await phone.expectPage(`${LISTS}/courses`)
  await expect(rows(phone).first()).toContainText(name)
  await expect(phone.front.getByRole('button', { name: '科目' })).toHaveCount(0)

  await phone.open(`${LISTS}/newCourses?industryId=15&industryName=岗位`)
  // The pattern names industryId=20, so a late request of the list just opened with 15 can't be
  // taken for the one that the drawer causes.
  const asked = page.waitForRequest('**/course/list?*industryId=20*')
  await chooseIn(phone, '岗位', '公需课', name)
  expect(Object.fromEntries(new URL((await asked).url()).searchParams)).toMatchObject({ industryId: '20', year: name })
  await expect(rows(phone).first()).toContainText(name)
})

test('a list on a new phone waits for the school before it says that there is nothing', async ({ page, phone }) => {
  let answer = (): void => {}
  // The promise's function runs at once, so `answer` is already the real resolver when the route
  // starts to wait. Until it is called, the request for the school stays open.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/org/getOrgInfo?*', async (route) => {
    await held
    await route.continue()
  })
  const asked = page.waitForRequest('**/org/getOrgInfo?*')
  await phone.open(`${LISTS}/courses?type=5`)
  await asked
  // A count of zero holds at once on a page that is still blank. Seeing the loading state first
  // makes the next check say something.
  await expect(phone.front.getByRole('status', { name: '加载中' }).first()).toBeVisible()
  await expect(phone.front.getByText('暂无数据')).toHaveCount(0)
  answer()
  await expect(rows(phone).first()).toContainText('套餐')
})

test('a free course is claimed with one tap, and stays claimed', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open()
  await phone.front.getByRole('button', { name: '免费领课' }).click()
  const card = (name: string): Locator => phone.front.locator('.free-card', { hasText: name })
  await card('零基础入门课').getByRole('button', { name: '免费领取' }).click()
  await expect(page.getByRole('heading', { name: '领课成功' })).toBeVisible()
  await phone.press('关闭')
  await expect(card('零基础入门课').getByRole('button', { name: '已领取' })).toBeDisabled()
  // The second claim is refused, and its button must go on offering the course. The reload below
  // drops what the page itself remembers, so both states have to come from what outlives it.
  await card('小班体验营').getByRole('button', { name: '免费领取' }).click()
  await expect(page.getByText('领取失败！')).toBeVisible()
  await expect(page.getByRole('heading', { name: '领课成功' })).toHaveCount(0)
  await page.reload()
  await expect(card('零基础入门课').getByRole('button', { name: '已领取' })).toBeVisible()
  await expect(card('小班体验营').getByRole('button', { name: '免费领取' })).toBeVisible()
})

test('a guest sees the free courses, and signs in to claim one', async ({ page, phone }) => {
  const claims: string[] = []
  page.on('request', (request) => request.url().includes('addFreeOrder') && claims.push(request.url()))
  await phone.open(FREE)
  await phone.front.getByRole('button', { name: '免费领取' }).first().click()
  await phone.expectPage(LOGIN)
  // Checked once the login is open: the tap must lead there without having sent a claim first.
  expect(claims).toEqual([])
})

test('lives stand by day and in one long list, and a subject filters both', async ({ phone }) => {
  await phone.open()
  await phone.press('更多直播')
  const days = phone.front.getByRole('heading', { level: 2 })
  await expect(days.first()).toHaveText(/^\d+月\d+日$/)
  expect(await days.count()).toBeGreaterThan(3)
  await phone.press('全部直播')
  await expect(days).toHaveCount(0)
  await expect(rows(phone)).toHaveCount(10)
  await toBottom(phone)
  // Polled, because the next rows arrive some time after the scroll; reading the count once could
  // still give 10.
  await expect.poll(() => rows(phone).count()).toBeGreaterThan(10)
  await chooseSubject(phone, '全部', '项目管理')
  // Counts the rows that lack the subject. An empty list would pass as well, which is why a
  // visible row is asked for next.
  await expect(rows(phone).filter({ hasNotText: '建设工程项目管理' })).toHaveCount(0)
  await expect(rows(phone).first()).toBeVisible()
  await phone.press('近期直播')
  await expect(days.first()).toBeVisible()
  // Going over to the days must keep the subject that was chosen in the long list.
  await expect(rows(phone).filter({ hasNotText: '建设工程项目管理' })).toHaveCount(0)
  await phone.press('全部直播')
  await rows(phone).first().click()
  await phone.expectPage(COURSE)
})

test('a guest signs in before a recent live opens', async ({ phone }) => {
  await phone.open('/packages/home/pages/live/live?index=0')
  await rows(phone).first().click()
  await phone.expectPage(LOGIN)
})

test('a self-study learner finds and claims the courses of their specialty', async ({ page, phone }) => {
  await phone.open(LOGIN)
  await phone.front.getByPlaceholder('请输入账号/手机号').fill((await phone.personLike('selfStudy')).account)
  await phone.front.getByPlaceholder('请输入密码').fill(PASSWORD)
  await phone.front.getByLabel('我已阅读并同意').check()
  await phone.press('立即登录')
  await phone.front.getByRole('button', { name: '免费领课' }).click()
  const card = phone.front.locator('.free-card', { hasText: '自考第一步' })
  await expect(card).toContainText('汉语言文学')
  const claim = page.waitForRequest('**/member/addFreeOrder')
  await card.getByRole('button', { name: '免费领取' }).click()
  // `expect.anything()` takes every value but null and undefined, so the claim must carry some
  // region, whichever it is.
  expect((await claim).postDataJSON()).toMatchObject({ regionId: expect.anything() })
  await expect(page.getByRole('heading', { name: '领课成功' })).toBeVisible()
  await phone.open(`${LISTS}/courses?type=5`)
  await expect(rows(phone).first()).toContainText('汉语言文学')
})
