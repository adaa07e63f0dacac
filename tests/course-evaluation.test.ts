/*
 * Sends evaluations of a course from two pages, the one inside the course and the one that the
 * school links to, and checks what becomes of them when they are accepted, refused, unanswered or
 * written offline. A member can evaluate a course once, so the refusals are brought about by an
 * earlier evaluation of the same member, sent either past the page or through it.
 */
import { expect, test } from './phone'

const EVALUATE = '/packages/course/views/evaluate/evaluate'
const COURSE = 110103

test('an owner evaluates a course once, and reads what others say of it', async ({ page, phone }) => {
  const { nickname } = await phone.signInAs('owner')
  await phone.open(`${EVALUATE}?courseId=${COURSE}`)
  // Finds a section by its heading. The learner's own words appear both among their own and among
  // all evaluations, and each place has to be checked by itself.
  const block = (title: string) => phone.front.locator('section', { has: page.getByRole('heading', { name: title }) })
  const average = phone.front.locator('.average > b')
  const before = await average.innerText()
  await expect(phone.front.getByText(/^共\d+条评价$/)).toBeVisible()

  const words = phone.front.getByRole('textbox', { name: '评价内容' })
  // The words are asked for before the stars, so the first attempt has neither and the second has
  // words but no stars.
  await phone.press('提交')
  await expect(page.getByText('请输入评价内容')).toBeVisible()
  await words.fill('例题讲得透，就是语速快了一点。')
  await phone.press('提交')
  await expect(page.getByText('请选择评分')).toBeVisible()

  await phone.front.getByRole('radio', { name: '1星' }).check()
  // The school has it, but its answer gets lost.
  await phone.loseAnswer('**/courseComment/add')
  await phone.press('提交')
  // The lost answer must not look like a failure to the learner, nor leave the form open for
  // another try.
  await expect(page.getByText('评价成功')).toBeVisible()
  await expect(words).toBeHidden()
  await expect(block('我的评价')).toContainText(nickname)
  await expect(block('我的评价').getByRole('img', { name: '1星' })).toBeVisible()
  await expect(average).not.toHaveText(before)
  // Others evaluate the course as well.
  await expect(block('全部评价').locator('article', { hasText: '语速快了一点' }).first()).toBeVisible()

  // Scrolling to the last article can bring more of them, so both steps are repeated until the
  // older evaluation turns up. The short timeout keeps each round quick.
  await expect(async () => {
    await block('全部评价').locator('article').last().scrollIntoViewIfNeeded()
    await expect(block('全部评价').getByText('讲得细，进度也不拖。')).toBeVisible({ timeout: 300 })
  }).toPass()
})

test('an evaluation that the school has refused, since another tab was first, isn’t said to be stored', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${EVALUATE}?courseId=${COURSE}`)
  await phone.front.getByRole('textbox', { name: '评价内容' }).fill('第二个想法')
  await phone.front.getByRole('radio', { name: '2星' }).check()
  // With the learner's own token the evaluation counts as theirs, while the open page learns
  // nothing of it and still offers the form.
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  await page.request.put('/api-pro/school/member/courseComment/add', { headers, data: { courseId: COURSE, grade: 5, content: '第一个想法' } })
  await phone.press('提交')
  await expect(page.getByText('您已评价过该课程')).toBeVisible()
  await expect(phone.front.getByText('第一个想法').first()).toBeVisible()
  await expect(page.getByText('评价成功')).toHaveCount(0)
})

test('an evaluation from a tunnel that the school refuses comes back with its words', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${EVALUATE}?courseId=${COURSE}`)
  await phone.front.getByRole('textbox', { name: '评价内容' }).fill('隧道里的想法')
  await phone.front.getByRole('radio', { name: '2星' }).check()
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  await page.request.put('/api-pro/school/member/courseComment/add', { headers, data: { courseId: COURSE, grade: 5, content: '第一个想法' } })
  // Goes offline after the other evaluation has been stored. The page then keeps its own, and
  // meets the refusal when it sends it later.
  await page.context().setOffline(true)
  await phone.press('提交')
  await expect(page.getByText('没有网络，已先存下，联网后自动发布')).toBeVisible()
  await page.context().setOffline(false)
  const refusal = page.getByRole('dialog', { name: '没有发布成功' })
  // The page sends by itself once it is online, without a tap, so this gets more time than usual.
  await expect(refusal).toContainText('您已评价过该课程', { timeout: 20_000 })
  await expect(refusal).toContainText('隧道里的想法')
})

test('the page that the school links to sends one evaluation, after a warning', async ({ page, phone }) => {
  await phone.signInAs('owner')
  const desk = await (await page.request.get('/demo')).text()
  // Takes what follows `/mobile` in the link, since `phone.open` is given addresses without that
  // part.
  const address = /href="\/mobile([^"]*)">发表评价/.exec(desk)![1]!
  const warning = page.getByRole('dialog', { name: '温馨提示' })
  const words = phone.front.getByRole('textbox', { name: '评价内容' })

  async function send(content: string, stars?: string): Promise<void> {
    await words.fill(content)
    // Without `stars` no radio is touched, so the first call confirms the warning and is still
    // turned down for want of a rating.
    if (stars) await phone.front.getByRole('radio', { name: stars }).check()
    await phone.press('提交')
    await warning.getByRole('button', { name: '确定' }).click()
  }
  await phone.open(address)
  await send('通勤路上听正好。')
  await expect(page.getByText('请选择评分')).toBeVisible()
  await expect(warning).toBeHidden()
  await send('通勤路上听正好。', '4星')
  await expect(page.getByText('评价成功')).toBeVisible()
  await phone.expectPage('/views/homes/home/home')

  await phone.open(address)
  await send('再说一句。', '5星')
  await expect(page.getByText('您已评价过该课程')).toBeVisible()
  // After a refusal the words stay in the field, so the learner doesn't lose them.
  await expect(words).toHaveValue('再说一句。')
})
