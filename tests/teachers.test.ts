/*
 * Walks through the teacher pages from both sides: from the staff list of a school, where a
 * teacher leads on to their courses and live lessons, and from a course, where the teachers lead
 * nowhere. Both ways show `.teacher` rows at the same path, and the query or the page before
 * decides what a tap does. Lists grow as their end is scrolled into view, so counts of later rows
 * are polled.
 */
import { expect, test, textOf } from './phone'

const TEAM = '/packages/home/pages/teacherTeam/teacherTeam'
const DETAIL = '/packages/course/views/courseInfo/courseInfo'

test('from the staff to a teacher, to all that they teach, and to a course', async ({ phone }) => {
  await phone.open(`${TEAM}?orgDeptId=900&curMajorId=1501`)
  await expect(phone.front.getByRole('heading', { name: '施工员 · 师资列表' })).toBeVisible()
  const teachers = phone.front.locator('.teacher')
  await expect(teachers).toHaveCount(8)
  await teachers.filter({ hasText: '白景行' }).click()
  await expect(phone.front.getByText('岗位培训讲师')).toBeVisible()
  await expect(phone.front.locator('.course-row')).toHaveCount(4)
  // Three of the four rows give a length, in the form 12.0小时.
  await expect(phone.front.getByText(/^\d+\.0小时$/)).toHaveCount(3)

  await phone.press('更多直播')
  await expect(phone.front.getByRole('heading', { name: '名师白景行的相关课程和直播' })).toBeVisible()
  const rows = phone.front.locator('.course-row')
  await expect(rows.first()).toContainText('直播课')
  await phone.press('精选课程')
  await expect(rows.first()).not.toContainText('直播课')
  // Bringing the end of the list into view is what loads more rows; more than five prove that
  // another page has come.
  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(5)
  await phone.press('直播课堂')
  await expect(rows.first()).toContainText('直播课')
  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  // The tab changes right after the end of the live lessons was reached, when more of them may
  // still be on their way. Courses must come first all the same, and in view again although the
  // list was scrolled down.
  await phone.press('精选课程')
  await expect(rows.first()).not.toContainText('直播课')
  await expect(rows.first()).toBeInViewport()
  await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(5)
  // `nth` counts from 0, so this is the sixth row, which exists because more than five were
  // awaited.
  await rows.nth(5).click()
  await phone.expectPage(DETAIL)
})

test('of a newcomer little is known, not even how long the courses are, and no live lessons', async ({ page, phone }) => {
  // The real answer is kept but for the two lengths, which become null. The route has to stand
  // before the teacher's page asks for the courses.
  await page.route('**/teacher/courseList?*', async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, rows: answer.rows.map((row: object) => ({ ...row, hours: null, totalTimes: null })) } })
  })
  await phone.open(`${TEAM}?orgDeptId=900&curMajorId=1501`)
  await phone.front.locator('.teacher').filter({ hasText: '闻溪' }).click()
  await expect(phone.front.getByText('暂无介绍')).toBeVisible()
  await expect(phone.front.locator('.course-row')).toHaveCount(3)
  // An unknown length must leave the unit out too, not show an empty or zero number of hours.
  await expect(phone.front.getByText('小时')).toHaveCount(0)
  await expect(phone.front.getByRole('heading', { name: '近期直播' })).toHaveCount(0)
})

test('the teachers of a course tell of themselves, and lead nowhere; a reload shows no others', async ({ page, phone }) => {
  await phone.open(`${DETAIL}?id=110103`)
  await phone.press('查看更多老师')
  await phone.expectPage(TEAM)
  await expect(phone.front.getByRole('heading', { name: '查看更多授课老师' })).toBeVisible()
  const teacher = phone.front.locator('.teacher').first()
  await expect(teacher).toContainText('讲')
  // The tap must have no effect: the page stays, and the name read afterwards is still that of the
  // first teacher.
  await teacher.click()
  await phone.expectPage(TEAM)
  const name = await textOf(teacher)
  // Puts a different teacher under `moreTeachers` in `localStorage`, which tabs of one origin
  // share. After the reload the page must still show the name read before, so it cannot depend on
  // this entry.
  await page.evaluate(() => localStorage.setItem('moreTeachers', JSON.stringify([{ teacherId: 1, teacherName: '别的老师' }])))
  await page.reload()
  await expect(teacher).toHaveText(name)
})
