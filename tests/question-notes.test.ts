/*
 * Follows a learner's notes and questions to the teachers from the paper to their lists, and then
 * the page that shows a single question with its solution. Notes and questions share the same rows
 * and the same sheet with a text field, so one set of locators serves both. Texts that were begun
 * or refused must outlive the sheet and the page, which is why the tests close, leave and open
 * them again. Where the test needs a record, a paper or a favourite, it asks the API for one and
 * opens the page with the ids found.
 */
import type { Locator } from '@playwright/test'
import { call, dialog, openPaper, PAPERS, question } from './attempts'
import { expect, test, type Phone } from './phone'

const NOTES = '/packages/exam/note/note'
const QUESTIONS = '/packages/exam/answer/answer'
const DETAIL = '/packages/exam/questionInfo/questionInfo'
const LOGIN = '/packages/shop/pages/users/login/index'

const rows = (phone: Phone): Locator => phone.front.locator('.question-remark')
const field = (phone: Phone): Locator => dialog(phone).getByRole('textbox')
const send = (phone: Phone): Promise<void> => dialog(phone).getByRole('button', { name: '提交' }).click()

async function answerFirst(phone: Phone): Promise<void> {
  await question(phone).getByRole('radio').first().click()
  // The solution appears when the tap has been taken as an answer; the caller goes on in the same
  // question after that.
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
}

test('a note opens with its own text, and what was begun for a new one waits', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  await openPaper(phone, 'mock', 'test')
  // Waits until the paper is drawn, so that the presses on 下一题 meet a loaded question.
  await question(phone).getByRole('radio').first().waitFor()
  await phone.press('下一题')
  await phone.press('下一题')
  await answerFirst(phone)
  await question(phone).getByRole('button', { name: '笔记' }).click()
  await phone.expectPage(NOTES)
  await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()

  await phone.press('添加笔记')
  await expect(field(phone)).toBeFocused()
  await expect(dialog(phone)).toContainText('试题难度')
  // The text needs more than five characters: this one has four and the next has five, and both
  // are refused. 先看清楚题干 has six and goes through.
  await field(phone).fill('先看题干')
  await send(phone)
  await expect(page.getByText('解析内容必须大于5个字')).toBeVisible()
  await field(phone).fill('先看清题干')
  await send(phone)
  await expect(field(phone)).toHaveValue('先看清题干')
  await field(phone).fill('先看清楚题干')
  // Enter sends the note just as the button does.
  await field(phone).press('Enter')
  await expect(rows(phone)).toHaveCount(1)
  await expect(page.getByRole('dialog')).toBeHidden()

  await phone.press('添加笔记')
  await expect(field(phone)).toHaveValue('')
  // Left unsent on purpose. Opening the saved note must show that note's text and not this draft,
  // and the draft must be back when a new note is begun.
  await field(phone).fill('另一条还没有写完的笔记')
  await dialog(phone).getByRole('button', { name: '取消' }).click()
  await rows(phone).getByRole('button', { name: '先看清楚题干' }).click()
  await expect(field(phone)).toHaveValue('先看清楚题干')
  await field(phone).fill('先看清楚题干，再看选项')
  await send(phone)
  // Still one row: sending from an opened note replaces it and adds no second.
  await expect(rows(phone)).toHaveCount(1)
  await expect(rows(phone)).toContainText('先看清楚题干，再看选项')
  await phone.press('添加笔记')
  await expect(field(phone)).toHaveValue('另一条还没有写完的笔记')
  await dialog(phone).getByRole('button', { name: '取消' }).click()

  await rows(phone).getByRole('button', { name: '查看题目解析' }).click()
  await phone.expectPage(DETAIL)
  await expect(phone.front.getByText('正确答案').first()).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '笔记' })).toHaveCount(0)
  await page.goBack()
  await phone.press('删除笔记')
  await expect(phone.front.getByText('~ 暂无记录 ~')).toBeVisible()
})

test('with one question to the teachers left it is listed, and the next one is refused', async ({ page, phone }) => {
  await phone.signInAs('bookkeeper')
  // The phone stands at subject 22, while the record opened below belongs to subject 21.
  await phone.store({ curMajorId: 2, curSubjectId: 22 })
  await phone.open()
  // Takes the first record that the API returns; the account needs at least one in this subject,
  // or the test fails on the next line.
  const [record] = await call<{ paperId: number; answerId: string }[]>(phone, 'get', 'user/getExamHis', { subjectId: 21, isEnd: 1, paperType: 8 })
  await phone.open(`/packages/exam/begin/examBegin?examType=test&lookAnalysis=true&answerId=${record!.answerId}&paperKnowId=${record!.paperId}`)
  const ask = question(phone).getByRole('button', { name: '提问' })
  await ask.click()
  await phone.expectPage(QUESTIONS)
  await phone.press('添加问题')
  await field(phone).fill('为什么不能选另一个选项？')
  // The first answer gets lost on its way: asking again takes no second use.
  await phone.loseAnswer('**/questionQa/add')
  await send(phone)
  // One row, although the first answer was lost: the question was not stored twice.
  await expect(rows(phone)).toHaveCount(1)
  await expect(rows(phone)).toContainText('为什么不能选另一个选项？')
  await expect(rows(phone)).toContainText('暂无回答')
  await expect(page.getByRole('dialog')).toBeHidden()

  await phone.press('添加问题')
  await expect(field(phone)).toHaveValue('')
  await field(phone).fill('还有一个问题想问老师')
  await send(phone)
  await expect(page.getByText('答疑次数已用完')).toBeVisible()
  await expect(field(phone)).toHaveValue('还有一个问题想问老师')
  // Waits until the message has gone. The same words are expected again after the return, and an
  // old message must not be taken for the new one.
  await expect(page.getByText('答疑次数已用完')).toBeHidden()
  // The first step back closes the sheet and stays on the page; the second leaves for the paper.
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.goBack()
  // What was asked, and what has been written since, are still there.
  await ask.click()
  // Now the message comes on the way in, before anything is sent, and the list opens nevertheless.
  await expect(page.getByText('答疑次数已用完')).toBeVisible()
  await phone.expectPage(QUESTIONS)
  await expect(rows(phone)).toContainText('为什么不能选另一个选项？')
  await phone.press('添加问题')
  await expect(field(phone)).toHaveValue('还有一个问题想问老师')
})

test('without a question all of the current subject are listed, with what the teachers have said', async ({ phone }) => {
  const { account } = await phone.personLike('owner')
  await phone.open(QUESTIONS)
  await phone.logIn(account)
  await phone.expectPage(QUESTIONS)
  await expect(rows(phone).filter({ hasText: '老师：' })).toHaveCount(1)
  // The page was opened without a question, so there is none that a new text could belong to.
  await expect(phone.front.getByRole('button', { name: '添加问题' })).toHaveCount(0)
})

test('signed out the notes offer the login, and load after it', async ({ page, phone }) => {
  const { account } = await phone.personLike('subjectMember')
  await phone.open(NOTES)
  await phone.expectPage(LOGIN)
  // Going back from the login must end at the notes with their offer to sign in, not at the login
  // once more.
  await page.goBack()
  await phone.press('去登录')
  await phone.logIn(account)
  await phone.expectPage(NOTES)
  await expect(rows(phone)).toHaveCount(2)
})

test('the sheet stays above the keyboard', async ({ page, phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open(NOTES)
  await rows(phone).first().getByRole('button').nth(1).click()
  const button = dialog(phone).getByRole('button', { name: '提交' })
  await button.waitFor()
  await page.evaluate(() => {
    // Stands in for a keyboard 336 pixels high. An own property hides the real height, and since
    // nothing has really changed size, the resize event has to be sent by hand.
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 336 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
  // The lower edge of the button is its y plus its height. It must lie above 812 - 336 = 476,
  // where the keyboard would begin.
  await expect.poll(async () => (await button.boundingBox())!.y + (await button.boundingBox())!.height).toBeLessThan(812 - 336)
})

interface Card {
  items: { name: string; questionItems: { questionId: number }[] }[]
}

test('a question of any type is drawn with its solution, and takes no answer', async ({ phone }) => {
  await phone.signInAs('subjectMember')
  await phone.open()
  const answerId = await call(phone, 'post', 'paper/startAnswer', { paperId: PAPERS.mock, paperType: 2, examType: 0 })
  const { items } = await call<Card>(phone, 'get', 'paper/getAnswerCard', { answerId })
  expect(items).toHaveLength(8)
  // The card groups its questions, and the first of each group is enough. The group's name goes
  // into the assertion, so a failure tells which one wasn't drawn.
  for (const { name, questionItems } of items) {
    await phone.open(`${DETAIL}?questionId=${questionItems[0]!.questionId}`)
    await expect(phone.front.getByText('正确答案', { exact: true }).first(), name).toBeVisible()
    await expect(phone.front.getByRole('button', { name: '确定' })).toHaveCount(0)
  }
})

/** Opens one of the learner's favourites with a video on a page of its own, and asks for that. */
async function openFilmed(phone: Phone, subjectId: number): Promise<void> {
  // materialId is an empty string for a question without a video, which find() passes over. One
  // with a video has to be among the 50 favourites asked for.
  const stars = await call<{ questionId: number; materialId: number | '' }[]>(phone, 'get', 'user/getMyQuestionPage', { type: 'star', subjectId, pageSize: 50 })
  await phone.open(`${DETAIL}?questionId=${stars.find(({ materialId }) => materialId)!.questionId}`)
  await phone.press('会员视频解析')
}

test('the membership in the subject of the question opens its video, whatever the phone knows of another', async ({ phone }) => {
  await phone.signInAs('subjectMember')
  // The stored data claims an open membership with a benefit. The sheet must offer the upgrade all
  // the same, so this claim can't be what opens the video.
  await phone.store({ curMajorId: 1401, curSubjectId: 14011, examAuthInfo: { benefits: [{ code: 'A101' }], openVip: true, finishTime: null } })
  await phone.open()
  await openFilmed(phone, 14011)
  await dialog(phone).getByRole('button', { name: '立即升级' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
})

test('a member watches the video of a question from any subject of theirs', async ({ phone }) => {
  await phone.signInAs('owner')
  // The current subject is 11013, while the question comes from 11011: the membership has to hold
  // for the question's own subject.
  await phone.store({ curMajorId: 1101, curSubjectId: 11013 })
  await phone.open()
  await openFilmed(phone, 11011)
  const film = dialog(phone).locator('video')
  // A readyState above 0 means that at least the film's metadata has arrived; a video element that
  // is merely visible could still have nothing to play.
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.readyState)).toBeGreaterThan(0)
})
