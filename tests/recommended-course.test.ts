/*
 * Follows a recommended package from a report to its classes, and from a chosen lesson to one of
 * two places: the player for those who own it, the sales page for the others. The tests open a
 * class, choose a lesson by its position, keep its name and then look for that name in the row
 * marked as current on the next page. Some hold back or alter the answers about courses, because
 * the choice must survive when ownership is known late, in part, or after a purchase or login.
 */
import { answerNext, handIn, openPaper } from './attempts'
import { expect, test, textOf, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT } from './shopping'

const PACKAGE = 110101
/** Of its classes the owner has that for 建设工程计价. */
const WITH_OWN_CLASS = 110401
const OTHER_CLASS = '建设工程项目管理'

const lessons = (phone: Phone) => phone.front.locator('.lesson-row')

/** A tap of its own, not the second of an impatient finger. Returns the lesson's name. */
async function choose(phone: Phone, lesson: number): Promise<string> {
  await phone.page.waitForTimeout(700)
  const row = lessons(phone).nth(lesson)
  // The name is read before the tap, because the tap leaves the page and the row with it. The
  // position counts from 0, so 4 is the fifth lesson.
  const name = await textOf(row.locator('b'))
  await row.click()
  return name
}

async function openClass(phone: Phone, name: string, id = PACKAGE): Promise<void> {
  await phone.open(`/packages/exam/courseInfo/courseInfo?id=${id}`)
  await phone.press('目录')
  const own = phone.front.locator('.class-strip button').filter({ hasText: name }).first()
  await own.click()
  // Callers choose a lesson by its position next. Without this wait they could hit a row of the
  // class that was shown before.
  await expect(own).toHaveAttribute('aria-current', 'true')
}

const expectPlaying = (phone: Phone, name: string) => expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText(name)

test('a report leads to a package: its classes, their lessons and papers, and where it is sold', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1101 })
  await phone.open()
  await openPaper(phone, 'mock', 'test')
  await answerNext(phone, 1)
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  await phone.front.locator('.courses .course-row').first().click()
  await phone.expectPage('/packages/exam/courseInfo/courseInfo')
  // Kept from the address now, to be compared at the end: the sales page must be that of the same
  // package.
  const id = new URL(page.url()).searchParams.get('id')
  await phone.press('目录')

  const classes = phone.front.locator('.class-strip button')
  await expect(classes.first()).toHaveAttribute('aria-current', 'true')
  // They stand by subject.
  await expect(classes.nth(1)).toContainText('建设工程经济')
  const lessons = phone.front.locator('.lesson-row')
  const other = classes.filter({ hasText: '建设工程项目管理' }).first()
  let answer = (): void => undefined
  // The executor runs at once and puts the promise's resolve into answer. Requests for course data
  // then wait until answer() is called, which keeps the chosen class loading for as long as the
  // test needs.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/course/info?*', (route) => held.then(() => route.continue()))
  await other.click()
  // Who looks at all classes meanwhile has chosen no other.
  await phone.press('全部班级')
  answer()
  // Opening the list of classes while the answer was held must not have moved the choice.
  await expect(other).toHaveAttribute('aria-current', 'true')
  await expect(lessons.filter({ hasText: '建设工程项目管理' }).first()).toBeAttached()

  const sheet = page.getByRole('dialog', { name: '全部班级' })
  await expect(sheet.locator('.course-papers').getByRole('button').first()).toBeVisible()
  await sheet.getByRole('button', { name: '我的资料' }).click()
  await expect(sheet.locator('.handouts')).toBeVisible()
  await sheet.getByRole('button', { name: '关闭' }).click()

  await lessons.first().click()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  expect(new URL(page.url()).searchParams.get('id')).toBe(id)
})

test('who has the package studies the lesson that they have chosen, of whichever class, though the school says nothing of that one', async ({ page, phone }) => {
  await phone.signInAs('owner')
  // The lookahead leaves the package 110101 alone and catches other courses: courseId=110203 would
  // be answered with useStatus 0. Ownership is then known from the package and not from the class.
  await page.route(/course\/info\?.*courseId=(?!110101)/, async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: { ...answer.data, useStatus: 0 } } })
  })
  await openClass(phone, OTHER_CLASS)
  const name = await choose(phone, 4)
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
  await expectPlaying(phone, name)
})

test('who has one class alone studies it, and tries the others where the package is sold', async ({ phone }) => {
  await phone.signInAs('owner')
  await openClass(phone, '案例分析', WITH_OWN_CLASS)
  // The owner doesn't have this class, so the same tap leads to the sales page here and to the
  // player further down.
  const trial = await choose(phone, 1)
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await phone.front.getByRole('button', { name: '目录' }).click()
  await expectPlaying(phone, trial)
  await phone.page.goBack()
  await phone.front.locator('.class-strip button').filter({ hasText: '建设工程计价' }).first().click()
  // Waits for a lesson of the newly chosen class; the position used next would otherwise count in
  // the old list.
  await expect(lessons(phone).nth(2)).toContainText('建设工程计价')
  const own = await choose(phone, 4)
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
  await expectPlaying(phone, own)
})

test('a lesson of one’s own class is studied, though another class has been chosen before anybody knew whose it is', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await page.route(/course\/info\?.*courseId=(?!110401)/, async (route) => {
    // Holds answers about other courses for 2.5 seconds. choose() taps after 0.7, so the lesson is
    // chosen while the phone still knows of the package 110401 alone.
    await page.waitForTimeout(2500)
    await route.continue()
  })
  await phone.open(`/packages/exam/courseInfo/courseInfo?id=${WITH_OWN_CLASS}`)
  await phone.press('目录')
  await phone.front.locator('.class-strip button').filter({ hasText: '案例分析' }).first().click()
  await choose(phone, 4)
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
})

test('what was chosen before the package was bought plays then, and its locks are gone', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await openClass(phone, OTHER_CLASS)
  // The lock proves that the package isn't owned yet. Without this the player at the end could owe
  // nothing to the purchase.
  await expect(lessons(phone).nth(5).getByLabel('未解锁')).toBeVisible()
  const chosen = await choose(phone, 5)
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  // One step back from the result leads to the sales page, past the checkout; the lesson chosen
  // before paying must be the current one there.
  await page.goBack()
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await phone.front.getByRole('button', { name: '目录' }).click()
  await expectPlaying(phone, chosen)
  await page.goBack()
  await phone.expectPage('/packages/exam/courseInfo/courseInfo')
  // The package page was opened before the purchase. A lesson tapped on it now must go to the
  // player, as the page has to have learnt of the new ownership.
  const next = await choose(phone, 6)
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
  await expectPlaying(phone, next)
})

test('who turns out to own the package when they sign in studies the lesson that they had chosen as a guest', async ({ phone }) => {
  const { account } = await phone.personLike('owner')
  await openClass(phone, OTHER_CLASS)
  const chosen = await choose(phone, 5)
  await phone.press('立即报名')
  await phone.logIn(account)
  // The login ends at the player, not on the sales page where it began, and the guest's choice of
  // lesson is carried through it.
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
  await expectPlaying(phone, chosen)
})
