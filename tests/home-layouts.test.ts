/*
 * Checks the home page as different schools and learners get it: which lists, shortcuts and prices
 * are shown, and where they lead. The school comes from a followed link, from the address or from
 * stored values, which are set before the page is opened. Lists are found by their heading through
 * block, so that counts, texts and positions are read within one list. Where loading itself
 * matters, answers are held back, altered or aborted by routes, and the last test watches all
 * requests for layout files.
 */
import { expect, test, type Phone } from './phone'

const HOME = '/views/homes/home/home'
const LOGIN = '/packages/shop/pages/users/login/index'
const COURSE = '/packages/course/views/courseInfo/courseInfo'

/**
 * Fits file names such as /Home3-abc.css or /layouts-abc.js, but not /Home1-abc.js, since the
 * digit has to be 2 to 5.
 */
const LAYOUT_FILES = /\/(Home[2-5]|layouts)-[^/]*\.(js|css)/

/** A list of the home page. */
const block = (phone: Phone, title: string) => phone.front.locator('.home-block').filter({ has: phone.page.getByRole('heading', { name: title, exact: true }) })

test('a guest at a school with a title bar: books are open, another exam needs a login', async ({ phone }) => {
  await phone.follow('远航职业培训学校')
  await expect(block(phone, '精品课程').getByRole('button', { name: /施工员取证全程班/ })).toContainText('¥')
  await phone.press('购买书籍')
  await phone.expectPage('/packages/course/views/bookCourse/bookListCourse/bookListCourse')
  await phone.page.goBack()
  await phone.press('施工员')
  await phone.expectPage(LOGIN)
})

test('an iPhone shows no price there', async ({ phone }) => {
  await phone.store({ phone: { model: 'iPhone' } })
  await phone.open('/?orgDeptId=900')
  // Waits for a course to be listed first. A block that had only its heading so far would lack the
  // price sign as well, and prove nothing.
  await expect(block(phone, '精品课程')).toContainText('主讲')
  await expect(block(phone, '精品课程')).not.toContainText('¥')
})

test('a school without a countdown asks a guest to sign in before the daily practice, and shows its teachers', async ({ phone }) => {
  await phone.follow('远航职业培训学校城东分校')
  await expect(block(phone, '热门资讯')).toContainText('人浏览')
  await expect(phone.front.getByText('考试还有')).toBeHidden()
  await phone.press('专业师资')
  await phone.expectPage('/packages/home/pages/teacherTeam/teacherTeam')
  await phone.page.goBack()
  await phone.front.getByText('坚持每日做5题').click()
  await phone.expectPage(LOGIN)
})

test('a school that sells classes: three packages, free trials, and the way to the question bank', async ({ phone }) => {
  await phone.follow('远航职业培训学校江北分校')
  // Exactly three packages, while the next line wants more than three classes: the limit holds for
  // the one list and not for the other.
  await expect(block(phone, '组合班级').getByText('人报名')).toHaveCount(3)
  expect(await block(phone, '基础班级').getByText('人报名').count()).toBeGreaterThan(3)
  await phone.front.getByText('精品课程免费听').click()
  await phone.expectPage('/packages/course/views/activityAudition/activityAudition')
  await phone.page.goBack()
  await phone.front.getByText('都在用的题库').click()
  await phone.expectPage('/views/exam/home/newHome')
})

test('a badge stays clear of the next shortcut on a narrow phone', async ({ page, phone }) => {
  await page.setViewportSize({ width: 320, height: 568 })
  await phone.open('/?orgDeptId=902')
  const daily = phone.front.getByRole('button', { name: '每日一练' })
  const badge = await daily.getByText('去打卡').boundingBox()
  const next = await phone.front.getByRole('button', { name: '资料下载' }).getByRole('presentation').boundingBox()
  // Compares the right edge of the badge with the left edge of the next icon: a badge at 60 that
  // is 30 wide ends at 90 and clears an icon at 100.
  expect(badge!.x + badge!.width).toBeLessThan(next!.x)
})

test('a school for everybody: the learner’s own exam, and all others beside it', async ({ phone }) => {
  await phone.signInAs('allRound')
  await phone.store({ orgDeptId: 600, lockOrgId: 600, curMajorId: 1301 })
  await phone.open()
  const shortcuts = phone.front.getByRole('navigation', { name: '快捷入口' }).getByRole('button')
  await expect(shortcuts).toHaveCount(10)
  await expect(shortcuts.last()).toHaveText('更多')
  // The subject has to begin with the chosen exam's number and go on for at least one digit, as
  // 13011 does for 1301.
  await expect(shortcuts.filter({ hasText: '每日一练' })).toHaveAttribute('data-page', /curSubjectId=1301\d/)
  const packages = block(phone, '组合班级').getByRole('button', { name: /人报名/ })
  await expect(packages.first()).toContainText('执业药师')
  await expect(phone.front.getByText('考试还有')).toBeVisible()

  // Counts the packages that don't name the learner's own exam and wants at least two. The texts
  // are read anew at each poll, because the list is replaced after the tab has been pressed.
  const showsOthers = () => expect.poll(async () => (await packages.allInnerTexts()).filter((text) => !text.includes('执业药师')).length).toBeGreaterThan(1)
  await phone.press('推荐')
  await expect(shortcuts).toHaveCount(8)
  await expect(phone.front.getByText('考试还有')).toBeHidden()
  await showsOthers()
  // The wait begins before the course is opened and ends after the return, so the list is checked
  // once more when a new answer has come. It must still show the other exams then, and not fall
  // back to the learner's own.
  const listed = phone.page.waitForResponse('**/course/tops?*')
  await packages.first().click()
  await phone.expectPage(COURSE)
  await phone.page.goBack()
  await phone.expectPage(HOME)
  await listed
  await showsOthers()

  await phone.press('医药卫生')
  await phone.expectPage('/packages/home/pages/courses/newCourses')
  await expect(phone.front.getByText('医药卫生')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: /执业药师.*¥/ }).first()).toBeVisible()
  await phone.page.goBack()
  await phone.press('执业药师')
  await expect(packages.first()).toContainText('执业药师')
  await expect(phone.front.getByText('考试还有')).toBeVisible()
  await phone.press('更多')
  await phone.expectPage('/packages/me/views/manage/manage')
})

test('where self-study comes first it marks no exam before one is chosen', async ({ page, phone }) => {
  // Keeps the real answer and only moves the major with the code zk to the front. The route has to
  // stand before the page is opened, since the order is read from that answer.
  await page.route('**/org/getOrgInfo?*', async (route) => {
    const answer = await (await route.fetch()).json()
    answer.data.majors.sort((one: { code: string }) => (one.code === 'zk' ? -1 : 0))
    await route.fulfill({ json: answer })
  })
  await phone.open('/?orgDeptId=600')
  await phone.expectPage('/packages/course/views/majors/newMajors')
  await page.goBack()
  await expect(phone.front.getByRole('button', { name: '选择意向考试' })).toBeVisible()
  const exams = phone.front.getByRole('navigation', { name: '考试' }).getByRole('button')
  await expect(exams).toHaveCount(2)
  // Joins both conditions on the same element: of the two buttons, none may be marked as current
  // until one is pressed.
  await expect(exams.and(page.locator('[aria-current=true]'))).toHaveCount(0)
  await exams.last().click()
  await expect(exams.last()).toHaveAttribute('aria-current', 'true')
})

test('its banners lead to the news, the countdown and the messages', async ({ phone }) => {
  await phone.signInAs('allRound')
  await phone.store({ orgDeptId: 600, lockOrgId: 600, curMajorId: 1301 })
  await phone.open()
  // The index starts at 0 and the banners' names at 1, so news/news belongs to 活动1. Enter is
  // pressed instead of a click, which shows that the banners work by keyboard too.
  for (const [index, path] of ['news/news', 'examInfo/examInfo', 'subscription/subscription'].entries()) {
    await phone.front.getByRole('button', { name: `活动${index + 1}` }).press('Enter')
    await phone.expectPage(`/packages/home/pages/${path}`)
    await phone.page.goBack()
    await phone.expectPage(HOME)
  }
})

test('who studies for a degree finds the courses of all other exams there, too', async ({ phone }) => {
  await phone.open(LOGIN)
  await phone.logIn((await phone.personLike('selfStudy')).account)
  await phone.expectPage(HOME)
  await phone.open(`${HOME}?themePageId=5`)
  await expect(block(phone, '组合班级')).toContainText('学历无忧套餐')
  await phone.press('推荐')
  // One of these words is enough, as each stands for an exam other than the degree.
  await expect(block(phone, '组合班级')).toContainText(/工程师|药师|建造师|会计/)
  await expect(block(phone, '面授讲座')).toContainText(/公开讲座|答疑讲座/)
})

test('the shortcuts are those that the learner has chosen; one that is no longer known leads nowhere', async ({ phone }) => {
  await phone.store({ iconList: ['考试时间', '打卡墙', '题库'].map((label) => ({ label, icon: '/static/images/home/tiku.svg' })) })
  await phone.open('/?orgDeptId=600')
  // A list of texts checks number and order at once. Three labels were stored and four buttons are
  // shown, because the page adds 更多 at the end.
  await expect(phone.front.getByRole('navigation', { name: '快捷入口' }).getByRole('button')).toHaveText(['考试时间', '打卡墙', '题库', '更多'])
  await phone.press('打卡墙')
  await phone.expectPage(HOME)
  await phone.press('考试时间')
  await phone.expectPage('/packages/home/pages/examination/examination')
  await phone.page.goBack()
  await phone.front.getByRole('button', { name: '题库', exact: true }).first().click()
  await phone.expectPage('/views/exam/home/newHome')
})

// Makes one test for each school. The second value names a list that arrives while the live
// lessons are still held back.
for (const [school, other] of [[1184, '面授讲座'], [900, '面授讲座'], [901, '面授讲座'], [902, '组合班级'], [600, '组合班级']] as const) {
  test(`school ${school} says that its lists are on their way, and one that comes late pushes none away`, async ({ page, phone }) => {
    let arrive = (): void => undefined
    // The function given to a Promise runs at once, so arrive already releases the requests when
    // the route is set. The empty function before it only gives the variable a first value.
    const arrived = new Promise<void>((resolve) => (arrive = resolve))
    await page.route('**/selectLatelyLiveList?*', (route) => arrived.then(() => route.continue()))
    await phone.open(`/?orgDeptId=${school}`)
    const waits = phone.front.getByRole('main').getByRole('status', { name: '加载中' })
    await expect(waits).toBeVisible()
    await expect(block(phone, other)).toBeVisible()
    // Looks again after another list has come: the sign must last as long as one list is missing,
    // not just until the first is there.
    await expect(waits).toBeVisible()
    arrive()
    await expect(block(phone, '近期直播')).toBeVisible()
    await expect(waits).toBeHidden()
    const topOf = async (title: string) => (await block(phone, title).boundingBox())!.y
    // A larger y is further down. The late list has to stand below the one that was already there,
    // so that it moves nothing that is being read.
    expect(await topOf('近期直播')).toBeGreaterThan(await topOf(other))
  })
}

test('a page whose layout is still on its way stays covered, and one that didn’t come can be asked for again', async ({ page, phone }) => {
  let arrive = (): void => undefined
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await page.route(LAYOUT_FILES, (route) => arrived.then(() => route.abort()))
  const layout = page.waitForRequest(LAYOUT_FILES)
  await phone.open('/?orgDeptId=900')
  // Makes sure that the layout has been asked for and is being held; only then does the loading
  // sign tell of the layout.
  await layout
  await expect(phone.front.getByRole('status', { name: '加载中' })).toBeVisible()
  arrive()
  await expect(phone.front.getByText('页面没有加载出来，请检查网络')).toBeVisible()
  // Has to come before the retry, which would be aborted like the first request otherwise.
  await page.unrouteAll()
  await phone.press('重试')
  await expect(phone.front.getByText('购买书籍')).toBeVisible()
})

test('no phone fetches the layout of another school', async ({ page, phone }) => {
  const fetched: string[] = []
  page.on('request', (request) => fetched.push(request.url()))
  await phone.open('/', { fresh: true })
  await page.getByRole('button', { name: '同意' }).click()
  await phone.open()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // All pages to come have been prepared for by then.
  await expect.poll(() => fetched.some((url) => /\/page-files-/.test(url))).toBe(true)
  await phone.press('选课报名')
  await phone.expectPage('/packages/home/pages/courses/courses')
  expect(fetched.filter((url) => LAYOUT_FILES.test(url))).toEqual([])
  // The service worker's script must not name these files either, or it could fetch them ahead for
  // every phone.
  expect(await (await page.request.get('/mobile/service-worker.js')).text()).not.toMatch(LAYOUT_FILES)
  await phone.open('/?orgDeptId=900')
  await expect(phone.front.getByText('购买书籍')).toBeVisible()
  // The counterpart to the empty list above: it proves that the pattern still fits the real file
  // names, without which the earlier check would pass for nothing.
  expect(fetched.filter((url) => LAYOUT_FILES.test(url))).not.toEqual([])
})
