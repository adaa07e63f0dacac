/*
 * Follows a learner through the lists of notes and of questions, whose entries are found by a
 * piece of their text with `written`. The journeys lead from the study page to a list, on to a
 * lesson or an image and back again; the last one sends a question whose first request is aborted.
 * Sign-in comes before the first page is opened, and later expectations rest on the taps before
 * them.
 */
import { second } from './lessons'
import { expect, test, type Phone } from './phone'

const NOTES = '/packages/course/views/videoNote/videoNote'
const QUESTIONS = '/packages/course/views/videoQuestion/videoQuestion'
const ASK = '/packages/me/pages/sendQuestion/sendQuestion'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const STUDY = '/views/study/study'

/**
 * A part of the card's text is enough, but it has to fit one card: assertions on a locator that
 * finds several fail.
 */
const written = (phone: Phone, text: string) => phone.front.locator('.remark-card', { hasText: text })

/**
 * The first button is found by how its name begins, whatever follows 科目. The subject must match as
 * a whole, and `first` decides if several buttons bear its name.
 */
const chooseSubject = async (phone: Phone, name: string): Promise<void> => {
  await phone.front.getByRole('button', { name: /^科目/ }).click()
  await phone.front.getByRole('button', { name, exact: true }).first().click()
}

test('a note leads back to its second of the lesson; one from a lecture has no lesson', async ({ phone }) => {
  await phone.signInAs('daily')
  await phone.open(STUDY)
  await phone.press('听课笔记')
  await phone.expectPage(NOTES)
  await expect(written(phone, '现值和终值')).toContainText('难点笔记')
  await expect(written(phone, '社保记录')).toContainText('江禾')
  await written(phone, '社保记录').getByRole('button', { name: /立即跳转/ }).click()
  await expect(phone.page.getByText('没找到该课程')).toBeVisible()

  await chooseSubject(phone, '项目管理')
  await phone.expectPage(NOTES)
  await expect(written(phone, '现值和终值')).toBeHidden()
  await written(phone, '总时差').getByRole('button', { name: '立即跳转到此刻视频时间 01:36' }).click()
  await phone.expectPage(PLAY)
  // 01:36 is 60 + 36 = 96 seconds. Polling gives the video time to get there and to move on, and
  // the limit of 106 below rules out a place much further on.
  await expect.poll(() => second(phone)).toBeGreaterThan(96)
  expect(await second(phone)).toBeLessThan(106)
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('重点内容逐条讲（上）')
})

test('who reads the answers to their questions has no badge any more', async ({ page, phone }) => {
  await phone.signInAs('daily')
  await phone.open(STUDY)
  const link = phone.front.getByRole('button', { name: /我的提问/ })
  await expect(link).toContainText('3')
  await link.click()
  await phone.expectPage(QUESTIONS)
  const answered = written(phone, '求年金')
  await expect(answered).toContainText('老师：')
  await expect(answered.getByRole('button', { name: '查看图片' })).toHaveCount(2)
  await answered.getByRole('button', { name: '查看图片' }).last().click()
  await expect(page.locator('.van-image-preview__image')).toHaveCount(1)
  // The step back may close the image only: the list of questions has to be the page still.
  await page.goBack()
  await expect(page.locator('.van-image-preview__image')).toBeHidden()
  await phone.expectPage(QUESTIONS)
  await expect(written(phone, '虚工作')).toContainText('暂无回答')
  await page.goBack()
  await phone.expectPage(STUDY)
  await expect(link).not.toContainText('3')
})

test('a question that got lost hasn’t arrived with that of a schoolmate in the same words', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open(`${ASK}?id=110103`)
  await phone.front.getByRole('textbox').fill('这一讲和教材第几章对应？')
  // Set before the tap, or the request would be gone already. The form isn't filled again between
  // the two taps, so the second one sends what is still in it.
  await phone.once('**/courseQuestion/add', (route) => route.abort())
  await phone.press('提交')
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await phone.press('提交')
  await expect(page.getByText('提交成功')).toBeVisible()
})
