/*
 * Walks through the course tab as guests, members and self-study learners and checks which exam it
 * shows and which courses follow from it. The blocks of the tab are found by their headings, and
 * the helpers for courses and subjects build on that. The current exam is the state that matters:
 * it comes from storage, from a shared address, from the member or from a choice on the home page,
 * and several tests check which of them wins. A second look after a reload or a short pause tells
 * an exam that was kept from one that was only shown.
 */
import { expect, Phone, test } from './phone'

const TAB = '/views/majors/course/majorCourse'
const MAJORS = '/packages/course/views/majors/newMajors'
const LOGIN = '/packages/shop/pages/users/login/index'
const COURSE = '/packages/course/views/courseInfo/courseInfo'

/**
 * The exact title at level 2 keeps a block apart from others whose heading merely contains the
 * same words.
 */
const block = (phone: Phone, title: string) =>
  phone.front.locator('section', { has: phone.page.getByRole('heading', { name: title, exact: true, level: 2 }) })
const courses = (phone: Phone) => block(phone, '热门课程').locator('.course-row')
const subject = (phone: Phone) => block(phone, '热门课程').getByRole('button', { name: '科目：' })

/** Makes a major of the home page the current one, and goes to the course tab. */
async function choose(phone: Phone, major: string): Promise<void> {
  await phone.press('首页')
  await phone.front.getByLabel('考试', { exact: true }).getByRole('button', { name: major, exact: true }).click()
  await phone.press('选课')
}

test('a guest looks at the plans, signs in, and finds the course of a subject to sign up for', async ({ phone }) => {
  await phone.store({ curMajorId: 1401 })
  await phone.open(TAB)
  await expect(block(phone, '试听课程').getByRole('button')).toHaveCount(6)
  // A locator searches anew at each use, so this one still works after the way through the login
  // page.
  const signUp = block(phone, '辅导方案').getByRole('button', { name: '报名' }).first()
  await signUp.click()
  await phone.logIn((await phone.personLike('learner')).account)
  await phone.expectPage(TAB)

  // The first press only led to the login, so the sheet has to be asked for again.
  await signUp.click()
  const sheet = phone.front.getByRole('dialog', { name: '初级会计实务' })
  const price = sheet.locator('strong')
  const first = await price.innerText()
  await sheet.getByRole('button', { name: /历年真题/ }).click()
  await expect(price).not.toHaveText(first)
  await sheet.getByRole('button', { name: '立即报名' }).click()
  await phone.expectPage(COURSE)
  // The course that the sheet chose is known only from the address it led to. It is read before
  // going back and compared with the row in the list later.
  const id = new URL(phone.page.url()).searchParams.get('id')
  await phone.page.goBack()
  await phone.expectPage(TAB)
  await expect(sheet).toBeHidden()
  const row = courses(phone).filter({ hasText: '《初级会计实务》历年真题' })
  await block(phone, '热门课程').getByRole('button', { name: '基础班级' }).click()
  // The ampersand closes the number, so that an id of 1101 isn't found in 11012.
  await expect(row).toHaveAttribute('data-page', new RegExp(`id=${id}&`))
})

test('a major without a topic: its courses; one without courses: the question bank', async ({ phone }) => {
  await phone.open()
  await choose(phone, '监理工程师')
  await expect(block(phone, '精品课程').locator('.course-row').first()).toContainText('监理工程师')
  await phone.press('更多课程')
  await phone.expectPage('/packages/home/pages/courses/courses')
  expect(new URL(phone.page.url()).search).toBe('?type=1')
  await phone.page.goBack()

  await choose(phone, '出版专业资格')
  await expect(phone.front.getByText('该项目暂无课程，您可进入对应题库板块进行练习')).toBeVisible()
  await phone.front.getByRole('button', { name: '模拟考试' }).click()
  await phone.expectPage('/packages/exam/mockExams/mockExams')
  await expect(phone.front.getByRole('button', { name: /模拟卷（一）/ })).toBeVisible()
})

test('courses in demand: by kind and by subject, which another major resets', async ({ phone }) => {
  await phone.open(TAB)
  const pick = async (name: string): Promise<void> => {
    await subject(phone).click()
    await phone.press(name)
    await phone.expectPage(TAB)
    await expect(subject(phone)).toHaveText(name)
  }
  // Rows that don't name the subject. Some must be there before the choice and none after it,
  // which shows that the filter really took something away.
  const others = courses(phone).filter({ hasNotText: '工程经济' })
  await block(phone, '热门课程').getByRole('button', { name: '直播班' }).click()
  await expect(courses(phone).first()).toContainText('直播')
  await expect(others).not.toHaveCount(0)
  await pick('工程经济')
  await expect(others).toHaveCount(0)
  // An empty list would also have no other rows, so some course must be left.
  await expect(courses(phone)).not.toHaveCount(0)

  await choose(phone, '二级建造师')
  // Waiting for this major's content makes sure that it was really shown before the choice goes
  // back to the first one.
  await expect(block(phone, '试听课程')).toContainText('二级建造师')
  await choose(phone, '一级建造师')
  await expect(block(phone, '试听课程')).toContainText('一级建造师')
  await expect(subject(phone)).toHaveText('全部')
  await expect(others).not.toHaveCount(0)
  await pick('工程经济')
  await expect(others).toHaveCount(0)
})

test('a shared exam is there on a new phone, and gives way to the next choice', async ({ browser, phone }) => {
  await phone.store({ curMajorId: 1401 })
  await phone.open(TAB)
  await expect(phone.front.getByRole('heading', { name: '试听课程' })).toBeVisible()
  await phone.settings('分享本页到朋友圈')
  const address = (await phone.page.getByRole('link', { name: '在新窗口打开链接' }).getAttribute('href'))!
  expect(address).toContain('majorId=1401')

  // A new context shares no storage with the first phone, so the exam can reach it only through
  // the address.
  const context = await browser.newContext()
  const other = new Phone(await context.newPage())
  await other.store({ startFlag: true, protrolFlag: true })
  await other.page.goto(address)
  await expect(block(other, '试听课程')).toContainText('初级会计')
  // The parameter has done its work and is gone from the address. If it stayed, the reload further
  // down could bring the shared exam back over the one chosen since.
  expect(other.page.url()).not.toContain('majorId')
  await block(other, '辅导方案').getByRole('button', { name: '报名' }).first().click()
  await other.expectPage(LOGIN)
  expect(await other.stored('login_back_url')).toBe(TAB)
  await other.page.goBack()
  await choose(other, '二级建造师')
  await expect(block(other, '试听课程')).toContainText('二级建造师')
  await other.page.reload()
  await expect(block(other, '试听课程')).toContainText('二级建造师')
  // The context was made by hand and not by a fixture, so the test closes it itself.
  await context.close()
})

test('a shared exam stays when a member arrives who prepares for another', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ refresh_token_expires_in: 1 })
  const member = page.waitForResponse('**/api-shop/front/user*')
  await phone.open(`${TAB}?majorId=1102`)
  await member
  await expect(block(phone, '试听课程')).toContainText('二级建造师')
  // The member's data has arrived by now, and their own exam could still replace the shared one a
  // moment later, hence the second look.
  await page.waitForTimeout(300)
  await expect(block(phone, '试听课程')).toContainText('二级建造师')
})

test('what a self-study learner shares takes nobody’s exam away', async ({ page, phone }) => {
  await phone.store({ curMajorId: 1401 })
  const settings = page.waitForResponse('**/org/getOrgInfo?*')
  await phone.open(`${TAB}?majorId=8431101`)
  // The exam is looked at only after these settings have come, as a change that they bring would
  // otherwise go unseen. The reload then shows that the foreign exam wasn't stored either.
  await settings
  await expect(block(phone, '试听课程')).toContainText('初级会计')
  await page.reload()
  await expect(block(phone, '试听课程')).toContainText('初级会计')
})

test('a self-study learner sees the courses of their specialty', async ({ phone }) => {
  await phone.open(LOGIN)
  await phone.logIn((await phone.personLike('selfStudy')).account)
  await phone.press('选课')
  await expect(block(phone, '精品课程').locator('.course-row').first()).toContainText('汉语言文学')
})

test('who has no exam is asked for one once, and finds its courses on the way back', async ({ page, phone }) => {
  await phone.store({ phone: { outcomes: { place: '28.2,112.9' } } })
  await phone.open(`${TAB}?orgDeptId=300`)
  await phone.expectPage(MAJORS)
  await page.goBack()
  // The way back doesn't open the chooser a second time; the tab offers a button for it instead.
  await phone.press('选择意向考试')
  await phone.press('学前教育')
  await phone.press('立即开始学习')
  await phone.press('选课')
  await expect(block(phone, '精品课程')).toContainText('学前教育')
})

test('a tab that fails says so, and comes at the next try; so does a block of it', async ({ phone }) => {
  const refuse = (calls: string) => phone.once(calls, (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await refuse('**/topic/list?*')
  // This refusal has to last until the tab itself has been reloaded. Then the plans alone fail and
  // must offer a button of their own, within their block.
  await refuse('**/topic/class/list?*')
  await phone.open(TAB)
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  await phone.press('重新加载')
  const plans = block(phone, '辅导方案')
  await plans.getByRole('button', { name: '重新加载' }).click()
  await expect(plans).toContainText('科目选择')
})
