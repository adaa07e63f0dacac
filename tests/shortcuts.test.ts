/*
 * Changes the home page's shortcuts and the learner's exams on the pages meant for that, then goes
 * back and checks what the home page makes of it. `grid` and `part` build locators, which search
 * the page anew at each use and so stay valid across reloads. Both tests read the labels
 * beforehand and derive the expected ones from them.
 */
import { expect, test, type Phone } from './phone'

const HOME = '/views/homes/home/home'

const grid = (phone: Phone) => phone.front.getByRole('navigation', { name: '快捷入口' }).getByRole('button')
const part = (phone: Phone, name: string) => phone.front.getByRole('region', { name })

test('the home page shows the shortcuts that a learner has put there; only confirmed ones outlive the app', async ({ page, phone }) => {
  await phone.open('/?orgDeptId=600')
  await expect(grid(phone)).toHaveCount(10)
  const before = await grid(phone).allInnerTexts()
  await phone.press('更多')
  await phone.press('编辑')
  const all = part(phone, '全部功能')
  // Ten buttons are nine shortcuts and 更多, so the choice is full and one more is refused until 题库
  // has gone.
  await all.getByRole('button', { name: '添加答疑' }).click()
  await expect(page.getByText('最多选择9个')).toBeVisible()
  await part(phone, '首页定制').getByRole('button', { name: '移除题库' }).click()
  await all.getByRole('button', { name: '添加答疑' }).click()
  // Without 题库 and 更多, eight of the ten labels remain in their order; 答疑 comes behind them and 更多
  // stays last: ten again.
  const after = [...before.filter((label) => !['题库', '更多'].includes(label)), '答疑', '更多']

  await page.goBack()
  await expect(grid(phone)).toHaveText(after)
  // 确定 hasn't been pressed yet, so the change shows after going back but must not survive this
  // reload.
  await page.reload()
  await expect(grid(phone)).toHaveText(before)

  await phone.press('更多')
  await phone.press('编辑')
  await part(phone, '首页定制').getByRole('button', { name: '移除题库' }).click()
  await all.getByRole('button', { name: '添加答疑' }).click()
  await phone.press('确定')
  await phone.open()
  await phone.expectPage(HOME)
  await expect(grid(phone)).toHaveText(after)
  await grid(phone).filter({ hasText: '答疑' }).click()
  // Its questions are a member's own.
  await phone.expectPage('/packages/shop/pages/users/login/index')
})

test('an exam added to the academic info is one more on the home page', async ({ phone }) => {
  await phone.open('/packages/shop/pages/users/login/index')
  await phone.logIn((await phone.personLike('learner')).account)
  await phone.expectPage(HOME)
  await phone.follow('学业信息')
  const names = phone.front.getByRole('list').last().getByRole('listitem')
  await expect(phone.front.getByText('初级会计')).toBeVisible()
  await expect(names).toHaveCount(1)
  // `allInnerTexts` doesn't wait for the list, so the count above has to be settled first.
  const before = await names.allInnerTexts()
  await phone.front.getByRole('button', { name: '附加专业' }).click()
  await phone.expectPage('/packages/course/views/majors/newMajors')
  await phone.front.getByRole('button', { name: '一级建造师' }).click()
  await phone.expectPage('/packages/me/pages/subjectInfo/subjectInfo')
  // It is an intention, too, which comes first where the service hears of that last.
  await expect.poll(async () => (await names.allInnerTexts()).toSorted()).toEqual([...before, '一级建造师'].toSorted())
  await phone.open()
  await expect(phone.front.getByRole('navigation', { name: '考试' }).getByRole('button', { name: '一级建造师' })).toBeVisible()
})
