/*
 * Walks between a package's player and the list of its courses, and checks that the stage, the
 * last course and the filter survive the way. The list is reached from the player or by its
 * address, and what it says about progress comes from the same course that was played just before.
 * One test holds back the summary of what was studied, to compare the list before and after it
 * arrives.
 */
import { PASSWORD } from '../demo/data/members'
import { filmIn } from './films'
import { expect, test, type Phone } from './phone'

const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LIST = '/packages/me/views/myCourse/mealInfo/mealInfo'
const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const LOGIN = '/packages/shop/pages/users/login/index'
const PACKAGE = 110101

const film = (phone: Phone) => phone.front.locator('video')
/**
 * A part of the name is enough, so '精讲班' stands for all courses of that kind, and a count of zero
 * says that none is shown.
 */
const course = (phone: Phone, name: string) => phone.front.locator('.meal-course', { hasText: name })

/** Long enough for the school to hear of it. */
async function expectPlaying(phone: Phone): Promise<void> {
  const second = (): Promise<number> => film(phone).evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(() => filmIn(film(phone))).toBeTruthy()
  const before = await second()
  // Asks for more than two seconds of progress: from 307.5 the film must pass 309.5. A film that
  // merely loaded and stands still fails.
  await expect.poll(second).toBeGreaterThan(before + 2)
}

test('from a package’s course to its list, by stage to another course, and back to the same stage', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open()
  await phone.front.getByRole('button', { name: '全科通关套餐' }).click()
  await phone.expectPage(PLAY)
  await expectPlaying(phone)

  await phone.press('切换课程')
  await phone.expectPage(LIST)
  await expect(phone.front.getByText('上次播放：')).toContainText('《建设工程经济》精讲班')
  await phone.press('冲刺阶段')
  // Waiting until the other stage's courses have gone keeps the next tap off a list that is about
  // to change.
  await expect(course(phone, '精讲班')).toHaveCount(0)
  await course(phone, '《建设工程项目管理》考前串讲班').first().click()
  await phone.expectPage(PLAY)
  await expectPlaying(phone)

  await phone.press('切换课程')
  await phone.expectPage(LIST)
  // The list was left for the player and opened again from there, so the stage must have been kept
  // outside the page.
  await expect(phone.front.getByRole('button', { name: '冲刺阶段' })).toHaveAttribute('aria-current', 'true')
  await expect(phone.front.getByText('上次播放：')).toContainText('《建设工程项目管理》考前串讲班')
  await expect(course(phone, '《建设工程项目管理》考前串讲班').first()).toContainText('最近学习')
  await expect(course(phone, '精讲班')).toHaveCount(0)

  await phone.press('筛选')
  const filter = page.getByRole('dialog', { name: '筛选' })
  // The last button that consists of four digits is taken and its text read, so the test doesn't
  // depend on which years there are.
  const year = filter.getByRole('button', { name: /^\d{4}$/ }).last()
  const name = await year.innerText()
  await year.click()
  await filter.getByRole('button', { name: '确定' }).click()
  // Confirming the filter takes the list out of '冲刺阶段' and back to all stages.
  await expect(phone.front.getByRole('button', { name: '全部' })).toHaveAttribute('aria-current', 'true')
  await expect(course(phone, '串讲班').first()).toBeVisible()
  // No course may lack the chosen year. The visible course asked for just before rules out that
  // the list is simply empty.
  await expect(phone.front.locator('.meal-course').filter({ hasNotText: `${name}年` })).toHaveCount(0)
})

test('the list of a package opens after the login, and to who doesn’t own it shows what it offers', async ({ phone }) => {
  await phone.open(`${LIST}?courseId=${PACKAGE}`)
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill((await phone.personLike('learner')).account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
  // The login leads on to the list, but this member doesn't own the package, so they end at the
  // page that presents it.
  await phone.expectPage(DETAIL)
  await expect(phone.front.getByRole('main').getByText('全科通关套餐').first()).toBeVisible()
})

test('until the school tells what has been studied the list says nothing of it, and nothing moves then; a reload keeps the stage', async ({ page, phone }) => {
  await phone.signInAs('owner')
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // The summary waits for `answer`, while all other requests pass. That gives time to measure the
  // first course and to see that nothing is called '未学习' too early.
  await page.route('**/video/summary?*', (route) => held.then(() => route.continue()))
  await phone.open(`${LIST}?courseId=${PACKAGE}`)
  const first = phone.front.locator('.meal-course').first()
  const before = await first.boundingBox()
  await expect(phone.front.getByText('未学习')).toHaveCount(0)
  answer()
  await expect(phone.front.getByText('上次播放：')).toBeVisible()
  await expect(phone.front.getByText('未学习').first()).toBeVisible()
  // The line about the last course has appeared by now, and the first course must not have been
  // pushed down by it.
  expect(await first.boundingBox()).toEqual(before)

  await phone.press('冲刺阶段')
  await page.reload()
  await expect(phone.front.getByRole('button', { name: '冲刺阶段' })).toHaveAttribute('aria-current', 'true')
  await expect(course(phone, '精讲班')).toHaveCount(0)
})
