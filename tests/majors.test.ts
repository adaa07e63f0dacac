/*
 * Drives the exam chooser through a browser as guests, new members and returning ones would, and
 * compares what the page shows, what the phone has stored and what the service is told. On first
 * use several exams are ticked and saved together; with intentions stored, one pick takes effect
 * at once and closes the page. Self-study adds a province that has to be settled before the
 * specialties. Waits for a request are set up before the tap that sends it, and routes stand in
 * for slow, failing or reduced answers.
 */
import { PASSWORD } from '../demo/data/members'
import { otherPhone } from './activities'
import { expect, late, test, type Phone } from './phone'

const MAJORS = '/packages/course/views/majors/newMajors'
const SUBJECTS = '/packages/course/views/majors/selectSubject/selectSubject'
const HOME = '/views/homes/home/home'

const button = (phone: Phone, name: string) => phone.front.getByRole('button', { name, exact: true })
async function tap(phone: Phone, ...names: string[]): Promise<void> {
  // One after the other, since a later name may belong to a page or tab that an earlier tap opens.
  for (const name of names) await button(phone, name).click()
}
const currentTab = (phone: Phone) => phone.front.getByLabel('考试', { exact: true }).locator('[aria-current=true]')
const choices = (phone: Phone) => phone.front.locator('main').getByRole('button')
const selected = (phone: Phone) => phone.front.getByRole('button', { pressed: true })

/** A phone in 长沙, or one that doesn't tell where it is. */
const locate = (phone: Phone, place = '28.2,112.9') => phone.store({ phone: { outcomes: { place } } })

const slow = (phone: Phone, calls: string) =>
  phone.page.route(calls, async (route) => {
    await phone.page.waitForTimeout(300)
    // Hands the call on to a route set earlier, if there is one, where continue would go straight
    // to the network.
    await route.fallback()
  })

const intentions = [
  { value: 1101, label: '一级建造师' },
  { value: 1104, label: '一级造价工程师' },
  { value: 1401, label: '初级会计' },
]

test('first use: what is ticked is saved together, and the first becomes current', async ({ page, phone }) => {
  await phone.signUp()
  await locate(phone)
  await phone.open(MAJORS)
  await tap(phone, '立即开始学习')
  await expect(page.getByText('请选择意向考试')).toBeVisible()
  // The second tap on 二级建造师 takes its tick away again, so three ticks leave two, in the order they
  // were made.
  await tap(phone, '注册安全工程师', '二级建造师', '监理工程师', '二级建造师')
  await expect(selected(phone)).toHaveText(['注册安全工程师', '监理工程师'])
  await tap(phone, '自考')
  // The phone has put the app away meanwhile.
  await page.reload()
  // No tab is tapped after the reload, so the self-study tab must have come back by itself, along
  // with the ticks checked below.
  await tap(phone, '地区 湖南省')
  await expect(button(phone, '湖南省')).toBeVisible()
  await tap(phone, '湖南', '职业考试')
  await expect(selected(phone)).toHaveText(['注册安全工程师', '监理工程师'])

  const saved = page.waitForRequest('**/choseMultIntentionMajor')
  const chosen = page.waitForRequest('**/choseMajor')
  await tap(phone, '立即开始学习')
  expect((await saved).postDataJSON().majorIds).toEqual([1103, 1105])
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('注册安全工程师')
  expect((await chosen).postDataJSON().majorId).toBe(1103)
  await page.reload()
  await expect(currentTab(phone)).toHaveText('注册安全工程师')
})

test('what a guest has chosen stays when they sign in, and the service hears of it', async ({ page, phone }) => {
  await phone.open(MAJORS)
  await tap(phone, '财会经济', '税务师', '立即开始学习')
  await phone.expectPage(HOME)
  await phone.open('/packages/shop/pages/users/login/index')
  // Starts listening after the guest's own choice, so the request caught here is one that signing
  // in brings about.
  const told = page.waitForRequest('**/choseMajor')
  await phone.logIn((await phone.personLike('buyer')).account)
  expect((await told).postDataJSON().majorId).toBe(1403)
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('税务师')
  await tap(phone, '选择考试')
  await expect(phone.front.getByRole('listitem')).toHaveText(['税务师', '一级建造师'])
})

test('self-study: province, specialties, and from then on everything names the first one', async ({ page, phone }) => {
  await phone.signUp()
  await locate(phone)
  await phone.open(`${MAJORS}?active=2`)
  await expect(button(phone, '地区 湖南省')).toBeVisible()
  await tap(phone, '地区 湖南省', '广东')
  await phone.expectPage(MAJORS)
  await tap(phone, '法学', '工程管理', '职业考试', '一级建造师', '立即开始学习')
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('法学')
  await expect(phone.front.getByText('法学').nth(1)).toBeVisible()

  await tap(phone, '选择考试', '地区 广东')
  await expect(selected(phone)).toHaveText(['广东'])
  // The specialties were picked for 广东. With 湖北 set they no longer fit and closing is refused;
  // going back to 广东 lifts that without a new pick.
  await tap(phone, '湖北', '关闭')
  await expect(page.getByText('您已更换了地区，请重新选择专业')).toBeVisible()
  await tap(phone, '地区 湖北', '广东', '关闭')
  await phone.expectPage(HOME)

  await page.goto(`/mobile${SUBJECTS}`)
  await expect(button(phone, '法学')).toBeVisible()
  await expect(choices(phone)).toHaveText(['宪法学', '民法学', '刑法学', '行政法与行政诉讼法', '国际法'])
})

/** A page over another one that isn't the home tab, so that closing one too many shows. */
async function openOverSample(phone: Phone, path: string): Promise<void> {
  // The sample page finds the path in these stored arguments and opens it on top of itself, so
  // going back once has to end at the sample.
  await phone.store({ phone: { launchArguments: JSON.stringify({ page: path }) } })
  await phone.open('/sample/sample')
  await phone.expectPage(path)
}

test('on a new phone a self-study learner finds the way back from another exam to their own specialties', async ({ phone }) => {
  await phone.open('/packages/shop/pages/users/login/index')
  await phone.logIn((await phone.personLike('selfStudy')).account)
  await tap(phone, '二级建造师')
  await expect(currentTab(phone)).toHaveText('二级建造师')
  // For this learner the tap doesn't switch yet: it opens the chooser, and the pick in their own
  // list does.
  await tap(phone, '工商管理')
  await expect(button(phone, '地区 湖南')).toBeVisible()
  await phone.front.getByRole('listitem').getByText('工商管理').click()
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('工商管理')
})

test('a self-study learner finds their own specialties also where the provinces can’t be loaded', async ({ page, phone }) => {
  await phone.open('/packages/shop/pages/users/login/index')
  await phone.logIn((await phone.personLike('selfStudy')).account)
  // Without the province tree the region can't be filled in, yet the learner's own list must still
  // work.
  await page.route('**/zk/getMajorTree*', (route) => route.abort())
  await tap(phone, '选择考试')
  await phone.front.getByRole('listitem').getByText('工商管理').click()
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('工商管理')
})

test('a picked subject is kept, and an impatient finger closes one page only', async ({ page, phone }) => {
  await phone.signUp()
  await openOverSample(phone, SUBJECTS)
  const membership = page.waitForRequest('**/exam/vip/index?*')
  await button(phone, '项目管理').dblclick()
  expect((await membership).url()).toContain('subjectId=11012')
  await phone.expectPage('/sample/sample')
  // A second close would come late, and expectPage has already passed once. The pause gives it
  // time to show.
  await page.waitForTimeout(600)
  await phone.expectPage('/sample/sample')
  // The chooser is opened again through the history to see that the pick was kept.
  await page.goForward()
  await expect(selected(phone)).toHaveText(['项目管理'])
})

test('an exam chosen without a network stays, and the service hears of it at the next start', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ favorMajors: intentions })
  await phone.open(MAJORS)
  await page.route('**/choseMajor', (route) => route.abort())
  const failed = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/choseMajor'))
  await tap(phone, '初级会计')
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('初级会计')
  // The call must have failed before the route is lifted, or it might still get through and the
  // next start would have nothing to tell.
  await failed
  await phone.store({ refresh_token_expires_in: 1 })
  const told = page.waitForRequest('**/choseMajor')
  await page.unroute('**/choseMajor')
  await page.reload()
  expect((await told).postDataJSON().majorId).toBe(1401)
  await expect(currentTab(phone)).toHaveText('初级会计')
})

test('what is chosen on one phone is there on the other, and stays among the exams of both', async ({ phone }) => {
  const { account } = await phone.signInAs('learner')
  const tablet = await otherPhone(phone)
  await tablet.signIn({ grant_type: 'password', userName: account, password: PASSWORD })
  await phone.open()
  await tablet.open()
  for (const [one, other, exam] of [
    [phone, tablet, '监理工程师'],
    [tablet, phone, '二级建造师'],
    [phone, tablet, '监理工程师'],
  ] as const) {
    await expect(currentTab(one)).toBeVisible()
    await tap(one, '选择考试')
    // Set up before the taps and awaited before the other phone returns, which otherwise could
    // read the list from before this save.
    const isSaved = one.page.waitForResponse('**/choseMultIntentionMajor')
    await tap(one, '建筑工程')
    await one.front.locator('main').getByRole('button', { name: exam }).click()
    await isSaved
    await one.expectPage(HOME)
    await other.returnToApp()
    await expect(currentTab(other)).toHaveText(exam)
  }
  await tap(tablet, '选择考试')
  // The three rounds put 监理工程师, then 二级建造师, then 监理工程师 in front again. An exam picked twice moves
  // and isn't doubled; the last two were the account's already.
  await expect(tablet.front.getByRole('listitem')).toHaveText(['监理工程师', '二级建造师', '初级会计', '经济师'])
  await tablet.page.context().close()
})

test('a specialty that the service only names can be gone on with', async ({ page, phone }) => {
  await page.route('**/member/major/list?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // Leaves an id and a name of each entry; whatever else the page needs to open the specialty it
    // has to find elsewhere.
    answer.data = answer.data.map(({ majorId, majorName }: Record<string, unknown>) => ({ majorId, majorName }))
    await route.fulfill({ response, json: answer })
  })
  await phone.signInAs('selfStudy')
  await phone.open()
  await expect(currentTab(phone)).toHaveText('汉语言文学')
  await tap(phone, '工商管理')
  await phone.front.getByRole('listitem').getByText('工商管理').click()
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('工商管理')
})

test('later use: a pick is current at once and goes back; of two quick ones the first counts', async ({ page, phone }) => {
  await phone.store({ favorMajors: intentions })
  await openOverSample(phone, MAJORS)
  await slow(phone, '**/exam/config/menu?*')
  await expect(button(phone, '立即开始学习')).toBeHidden()
  const second = await button(phone, '二级建造师').elementHandle()
  // Both clicks run in one go inside the page. Two Playwright clicks would leave time between
  // them, and the first might have closed the page already.
  await button(phone, '初级会计').evaluate((first: HTMLElement, next) => {
    first.click()
    ;(next as HTMLElement).click()
  }, second)
  await phone.expectPage('/sample/sample')
  // Twice the 300 ms by which the menu is held back, so that a second pick or close would have had
  // time to show.
  await page.waitForTimeout(600)
  await phone.expectPage('/sample/sample')
  expect(await phone.stored('curMajorId')).toBe(1401)
  expect(await phone.stored('curSubjectList')).toMatchObject([{ label: '会计实务' }, { label: '经济法基础' }])
  // 1401 moves from third to first and the other two keep their order.
  expect(await phone.stored('favorMajors')).toMatchObject([{ value: 1401 }, { value: 1101 }, { value: 1104 }])
})

test('intentions are deleted one by one, also in quick succession, down to the last', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(MAJORS)
  await tap(phone, '一级建造师', '二级建造师', '监理工程师', '立即开始学习', '选择考试')
  await expect(phone.front.getByText('已选考试意向(3)')).toBeVisible()
  await slow(phone, '**/choseMultIntentionMajor')
  const saved: number[][] = []
  // Added after the first save, so the list with three ids isn't among those collected.
  page.on('request', (request) => {
    if (request.url().endsWith('/choseMultIntentionMajor')) saved.push(request.postDataJSON().majorIds)
  })
  await tap(phone, '编辑')
  await phone.front.getByRole('listitem').getByText('监理工程师').click()
  await phone.expectPage(MAJORS)
  await tap(phone, '删除一级建造师', '删除监理工程师')
  await expect(phone.front.getByText('已选考试意向(1)')).toBeVisible()
  // The last intention has to stay, so the buttons for editing and deleting go.
  await expect(phone.front.getByRole('button', { name: /编辑|取消|删除/ })).toHaveCount(0)
  // From 1101, 1102 and 1105 the first deletion leaves 1102 and 1105, the second 1102. Were the
  // second worked out from the list before the first was saved, it would bring 1101 back.
  await expect.poll(() => saved).toEqual([[1102, 1105], [1102]])
  await expect.poll(async () => (await phone.stored('favorMajors')).length).toBe(1)
  await page.reload()
  await expect(phone.front.getByRole('listitem')).toHaveText(['二级建造师'])
})

test('where the phone tells no place, every province can still be chosen', async ({ phone }) => {
  await locate(phone, 'refused')
  await phone.open(`${MAJORS}?active=2`)
  await phone.page.route('**/zk/getMajorTree*', (route) => route.abort())
  await tap(phone, '地区 请选择')
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  await phone.page.unroute('**/zk/getMajorTree*')
  await tap(phone, '重新加载')
  // Seven buttons for six provinces: 湖南 stands in front once more as a choice of its own.
  await expect(choices(phone)).toHaveText(['湖南', '湖南', '湖北', '广东', '河南', '江苏', '四川'])
  await tap(phone, '四川')
  await expect(button(phone, '地区 四川')).toBeVisible()
  await expect(button(phone, '法学')).toBeVisible()
})

test('the place where somebody is can be chosen before the provinces have come', async ({ page, phone }) => {
  await locate(phone, 'refused')
  await phone.open(`${MAJORS}?active=2`)
  await expect(phone.front.getByText('请先选择地区，再选择专业')).toBeVisible()
  await page.route('**/zk/getMajorTree*', late(1500))
  await tap(phone, '地区 请选择')
  // Tapped without waiting for the tree, which the route above holds back; this first choice
  // doesn't depend on it.
  await choices(phone).first().click()
  await phone.expectPage(MAJORS)
  await expect(button(phone, '法学')).toBeVisible()
})

test('a school with ordinary majors only: no tabs, and a year of public courses leads to its courses', async ({ phone }) => {
  await phone.open(`${MAJORS}?orgDeptId=900`)
  await expect(phone.front.getByRole('heading', { name: '选择专业' })).toBeVisible()
  await expect(button(phone, '自考')).toBeHidden()
  await tap(phone, '公需课')
  const year = choices(phone).first()
  // Read before the tap, because that leaves the page. No fixed year is expected, just the one
  // offered first.
  const label = (await year.innerText()).trim()
  await year.click()
  await phone.expectPage('/packages/home/pages/courses/courses')
  const query = new URL(phone.page.url()).searchParams
  // Compares the whole query, so a parameter too many fails as well.
  expect(Object.fromEntries(query)).toEqual({ industryId: '20', year: label, type: '1' })
})

test('where there are only public courses no tab asks for an exam, and each leads to their years', async ({ page, phone }) => {
  await page.route('**/org/getOrgInfo?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    answer.data.majors = answer.data.majors.filter(({ code }: { code: string }) => code === 'gx')
    await route.fulfill({ response, json: answer })
  })
  for (const tab of [HOME, '/views/majors/course/majorCourse', '/views/exam/home/newHome']) {
    await phone.open(`${tab}?orgDeptId=900`)
    await tap(phone, '查看公需课')
    await phone.expectPage(MAJORS)
    await expect(choices(phone).first()).toBeVisible()
    await expect(button(phone, '立即开始学习')).toBeHidden()
    await tap(phone, '关闭')
    await phone.expectPage(tab)
  }
})

test('a school with self-study only: its chooser opens once, and nobody leaves it without a major', async ({ page, phone }) => {
  await locate(phone)
  await phone.open('/?orgDeptId=300')
  await phone.expectPage(MAJORS)
  await expect(phone.front.getByRole('heading', { name: '选择专业' })).toBeVisible()
  await tap(phone, '关闭')
  await expect(page.getByText('请选择专业')).toBeVisible()
  // The refused close must not have put a second chooser over the first.
  await expect(page.locator(`[data-page="${MAJORS}"]`)).toHaveCount(1)

  // The phone's back key leads out all the same.
  await expect(async () => {
    // One step back may not be enough, and getAttribute doesn't wait for a value, so the whole
    // step is repeated until the home tab is in front.
    await page.goBack()
    await page.waitForTimeout(400)
    expect(await phone.front.getAttribute('data-page')).toBe(HOME)
  }).toPass()
  await tap(phone, '选择考试')
  await tap(phone, '学前教育', '立即开始学习')
  await phone.expectPage(HOME)
  await expect(currentTab(phone)).toHaveText('学前教育')

  // They had to choose something: their own exam is another one.
  await phone.open('/packages/shop/pages/users/login/index')
  await phone.logIn((await phone.personLike('withoutWechat')).account)
  await phone.expectPage(HOME)
  // Here the account's exam wins over the choice made before signing in, unlike for the guest
  // above who chose 税务师 unasked.
  await expect(currentTab(phone)).toHaveText('汉语言文学')
})
