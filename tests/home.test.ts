/*
 * Follows a learner through the start of the app and the home tab: agreement and guide, finding a
 * school, choosing an exam, and what the page says when its data is empty, late or failing.
 * Answers are altered by routes set before the load that is to meet them, and phone.once is used
 * where a second try has to get through. Checks that something is absent mostly come after a wait
 * for visible content, since an unfinished page would pass them too.
 */
import { PASSWORD } from '../demo/data/members'
import { expect, test, type Phone } from './phone'

const HOME = '/views/homes/home/home'
const LOGIN = '/packages/shop/pages/users/login/index'

/**
 * Expects the agreement to be on screen. It leaves the first picture by a tap and the second by a
 * swipe, so both ways are tried. Before each next gesture at least 90 % of the button must be in
 * view, because a slide that is still moving could miss the tap or the swipe.
 */
async function finishGuide(phone: Phone): Promise<void> {
  const { page } = phone
  await page.getByRole('button', { name: '同意' }).click()
  await page.getByRole('button', { name: '引导图1' }).click()
  await expect(page.getByRole('button', { name: '引导图2' })).toBeInViewport({ ratio: 0.9 })
  await phone.swipeLeft()
  await expect(page.getByRole('button', { name: '开始使用' })).toBeInViewport({ ratio: 0.9 })
  await page.getByRole('button', { name: '开始使用' }).click()
}

test('the first start: agreement, guide, home; never again', async ({ page, phone }) => {
  await phone.open('/', { fresh: true })
  await expect(page.getByText('用户协议和隐私权政策')).toBeVisible()
  await expect(phone.front.getByRole('navigation')).toBeHidden()
  await finishGuide(phone)
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '题库', exact: true })).toBeVisible()
  // A reload keeps what the app has stored, so neither the agreement nor the guide may come back.
  await page.reload()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  await expect(page.locator('.start-page')).toBeHidden()
})

test('who has to choose an exam first sees the guide before', async ({ page, phone }) => {
  const settings = page.waitForResponse('**/org/getOrgInfo?*')
  await phone.open('/?orgDeptId=300', { fresh: true })
  // Lets the school's settings arrive while the guide is still waiting. They call for the choice
  // of an exam, and that page must not take the guide's place.
  await settings
  await finishGuide(phone)
  await phone.expectPage('/packages/course/views/majors/newMajors')
})

test('a learner without a school finds it by name; an unknown code changes nothing', async ({ page, phone }) => {
  await phone.store({ config: { lockOrgId: '' } })
  await phone.open()
  await expect(phone.front.getByText('扫网校二维码进入学习')).toBeVisible()
  // One code is a link whose school number isn't accepted, the other isn't a link at all. Both get
  // the same message and leave the learner on the same page.
  for (const [text, message] of [
    ['https://school.example/app?orgDeptId=123456&iswx=1', '二维码错误，请扫描APP下载二维码!'],
    ['WIFI:S:cafe', '二维码错误，请扫描APP下载二维码!'],
  ] as const) {
    await phone.front.getByRole('button', { name: '扫一扫绑定机构' }).click()
    await page.getByLabel('码里的内容').fill(text)
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText(message)).toBeVisible()
    await expect(phone.front.getByText('扫网校二维码进入学习')).toBeVisible()
  }
  await phone.front.getByRole('button', { name: '搜索方式进入' }).click()
  await phone.front.getByLabel('网校平台名称').fill('没有这所学校')
  await phone.front.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请输入正确的网校平台名称！')).toBeVisible()
  await expect(page.getByText('请输入正确的网校平台名称！')).toBeHidden()
  await phone.front.getByLabel('网校平台名称').fill('学习平台')
  const found = page.waitForResponse('**/getOrgInfoByName?*')
  await phone.front.getByRole('button', { name: '确定' }).click()
  // The navigation is hidden before the answer as well. Only when the answer is in and the page is
  // no longer busy does its absence show that this name opened no school.
  await found
  await expect(phone.front.locator('[aria-busy=true]')).toBeHidden()
  await expect(phone.front.getByRole('navigation')).toBeHidden()
  await phone.front.getByLabel('网校平台名称').fill('远航职业培训学校')
  await phone.front.getByRole('button', { name: '确定' }).click()
  await expect(phone.front.getByRole('button', { name: '施工员', exact: true })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '题库', exact: true })).toBeVisible()
})

test('free courses ask a guest to sign in, and then open', async ({ phone }) => {
  await phone.open()
  await phone.front.getByRole('button', { name: '免费领课' }).click()
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill((await phone.personLike('learner')).account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.front.getByRole('button', { name: '立即登录' }).click()
  // Signing in leads back to the home page and not on to the free courses, so the button is
  // pressed a second time.
  await phone.expectPage(HOME)
  await phone.front.getByRole('button', { name: '免费领课' }).click()
  await phone.expectPage('/packages/course/views/freeCourses/freeCourses')
})

test('another major: the service knows, the page follows, and it stays first', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open()
  const majors = phone.front.getByRole('navigation', { name: '考试' }).getByRole('button')
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // The eighth exam. Its name is kept because the position won't do later: after the choice the
  // same exam stands first.
  const other = await majors.nth(7).innerText()
  const chosen = page.waitForRequest('**/member/choseMajor')
  const course = phone.front.locator('.home-block', { hasText: '精品课程' })
  // The name must be missing here before the switch, or finding it afterwards would prove nothing.
  await expect(course).not.toContainText(other)
  await majors.nth(7).click()
  await chosen
  await expect(course).toContainText(other)
  await expect(phone.front.locator('.home-block', { hasText: '热门资讯' })).toContainText(other)
  await expect(majors.first()).toBeInViewport()
  // The order has to survive a reload, so the choice can't live in the open page alone.
  await page.reload()
  await expect(majors.first()).toHaveText(other)
  await expect(majors.first()).toHaveAttribute('aria-current', 'true')
})

test('a contract that waits is offered for signing', async ({ page, phone }) => {
  await phone.signInAs('unsigned')
  await phone.open()
  await expect(page.getByText('您有一份协议待签署')).toBeVisible()
  await page.getByRole('button', { name: '去签署' }).click()
  await phone.expectPage('/packages/home/pages/signView/signView')
})

test('lists that come as null hide their blocks, and a slow carousel holds up none', async ({ page, phone }) => {
  // A handler that neither answers nor passes the request on leaves it pending for good. The
  // blocks below must not wait for it.
  await page.route('**/org/getBanner?*', () => undefined)
  // The question mark at the end ties the pattern to the calls themselves. Both data and rows are
  // null, whichever of them a list reads.
  await page.route(/(course\/tops|LatelyLiveList|hot\/list|top\/list|getTimeAxis)\?/, (route) =>
    route.fulfill({ json: { code: 200, data: null, rows: null } }),
  )
  await phone.open()
  await expect(phone.front.getByText('该项目暂无课程，您可进入对应题库板块进行练习')).toBeVisible()
  await expect(phone.front.getByRole('heading')).toHaveCount(0)
})

test('an exam without a year has no countdown, and a lesson without a picture one all the same', async ({ page, phone }) => {
  // The entry has no year, and its date is null, so there is nothing to count down to.
  await page.route('**/org/getTimeAxis?*', (route) => route.fulfill({ json: { code: 200, data: [{ overTime: null }] } }))
  await page.route('**/member/getLastVideoLog?*', async (route) => {
    const response = await route.fetch()
    // Takes the real answer apart and puts it together again with only the picture changed, so the
    // lesson itself stays as the service gave it.
    const { data, ...answer } = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...data, icon: '' } } })
  })
  await phone.signInAs('daily')
  await phone.open()
  const picture = phone.front.getByRole('complementary', { name: '上次播放' }).locator('img')
  // naturalWidth stays 0 until an image has loaded, and for a broken one too. Being present in the
  // page isn't enough.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  await expect(phone.front.getByText('考试还有')).toBeHidden()
})

test('an exam that is over isn’t awaited any more', async ({ page, phone }) => {
  await page.route('**/org/getTimeAxis?*', (route) =>
    route.fulfill({ json: { code: 200, data: [{ year: 2024, majorName: '一级建造师', overTime: '2024-09-08', startTime: '2024-09-08 09:00:00' }] } }),
  )
  await phone.store({ curMajorId: 1101 })
  await phone.open()
  await expect(phone.front.getByText('2024年一级建造师考试已结束')).toBeVisible()
  // The route still stands for these pages, so all of them get the same past date and must word it
  // alike.
  for (const address of ['/views/exam/home/newHome', '/packages/home/pages/examInfo/examInfo', '/packages/home/pages/examination/examination?tab=a']) {
    await phone.open(address)
    await expect(phone.front.getByText(/考试已结束$/)).toBeVisible()
  }
})

test('a school without exams, and a learner without a school, find the same words on the home tab and in the lists of courses', async ({ page, phone }) => {
  const addresses = ['/', '/views/majors/course/majorCourse', '/packages/home/pages/courses/courses?type=5']
  for (const address of addresses) {
    // Adds the school with the right sign: "/" becomes "/?orgDeptId=200", while the address that
    // already has "?type=5" goes on with "&orgDeptId=200".
    await phone.open(`${address}${address.includes('?') ? '&' : '?'}orgDeptId=200`)
    await expect(phone.front.getByText('扫网校二维码进入学习')).toBeVisible()
  }
  // Set only after the first round, which needs the real settings of school 200. From here on a
  // school keeps its data but has no majors.
  await page.route('**/org/getOrgInfo?*', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    await route.fulfill({ response, json: { ...answer, data: { ...data, majors: [] } } })
  })
  for (const address of addresses) {
    await phone.open(`${address}${address.includes('?') ? '&' : '?'}orgDeptId=600`)
    await expect(phone.front.getByText('该项目暂无课程，您可进入对应题库板块进行练习')).toHaveCount(1)
  }
})

test('a home page that fails says so, and comes at the next try', async ({ phone }) => {
  await phone.once('**/org/getHomeTemplate?*', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.open()
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  await phone.press('重新加载')
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
})

test('a block that fails offers another try, and the others stand', async ({ phone }) => {
  await phone.once('**/news/hot/list?*', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.open()
  const news = phone.front.locator('.home-block', { hasText: '热门资讯' })
  await expect(news.getByText('系统繁忙')).toBeVisible()
  // The failure has to stay within its own block: the courses still come with their prices.
  await expect(phone.front.locator('.home-block', { hasText: '精品课程' })).toContainText('¥')
  await news.getByRole('button', { name: '重新加载' }).click()
  await expect(news).toContainText('备考')
})

test('what keeps all blocks away is said once, and one button brings them all', async ({ page, phone }) => {
  await phone.open()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  // Fits the calls for courses, teachers, news and the time axis, but not the one for the home
  // template. So the page itself stands, and only what fills it fails.
  const calls = /\/school\/(course|teacher|org\/(news|getTimeAxis))/
  await page.route(calls, (route) => route.fulfill({ json: { code: 500, msg: '系统维护中' } }))
  await page.reload()
  // Several calls fail with the same message, which must not be repeated in each block.
  await expect(phone.front.getByText('系统维护中')).toHaveCount(1)
  // Must come before the button is pressed, or the new calls would fail again.
  await page.unroute(calls)
  await phone.press('重新加载')
  for (const title of ['热门资讯', '精品课程']) await expect(phone.front.locator('.home-block', { hasText: title })).toBeVisible()
})

test('who has signed out leaves no practice subject behind', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open()
  const daily = phone.front.getByRole('button', { name: '每日一练' }).first()
  await expect(daily).toHaveAttribute('data-page', /curSubjectId=/)
  // Opens the controls that take launch parameters. The app is left and entered again at the page
  // with the sign-out button.
  await page.keyboard.press('F2')
  await page.getByLabel('启动参数').fill(JSON.stringify({ page: '/packages/shop/pages/users/user_info/index' }))
  await page.getByRole('button', { name: '离开应用再返回' }).click()
  await phone.front.getByRole('button', { name: '退出登录' }).click()
  await phone.answer('确定')
  await phone.expectPage(HOME)
  // The address has to end with everyDay, so no subject of the former learner may follow it.
  await expect(daily).toHaveAttribute('data-page', /everyDay$/)
})

test('the notice of a maintenance says when that ends, also without a picture, and stays closed', async ({ page, phone }) => {
  await page.route('**/org/getOrgInfo?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // Overwrites just these three settings. The end lies far ahead, so the maintenance is still
    // going on whenever the test runs.
    Object.assign(answer.data.orgConfig, { isSysUpdating: '1', sysUpdatingTime: '2099-01-01T02:00:00.000Z', sysUpdatingIcon: '' })
    await route.fulfill({ response, json: answer })
  })
  await phone.open()
  const notice = phone.front.getByRole('dialog', { name: '系统维护通知' })
  // The hour is shown as it stands in the answer, 02:00. A shift to a zone eight hours ahead would
  // make it 10:00.
  await expect(notice).toContainText('2099-01-01 02:00')
  await notice.getByRole('button', { name: '关闭' }).click()
  await expect(notice).toBeHidden()
  // The answer still reports the maintenance, so only the memory of having closed the notice keeps
  // it away, both on coming back and after a reload.
  await phone.returnToApp()
  await page.reload()
  await expect(phone.front.getByText('近期直播').first()).toBeVisible()
  await expect(notice).toBeHidden()
})
