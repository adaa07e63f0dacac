/*
 * Checks the lists of wrong and of favourite questions: their figures, filters, chapters and the
 * papers they start. Most tests begin with `openList`, which signs in, stores the exam and opens a
 * list for one subject. `answer` then moves a question between the lists by answering it right or
 * wrong on purpose. The expected figures, such as 23 wrong questions, belong to the data of the
 * `reviewer` account and change with it.
 */
import type { Locator } from '@playwright/test'
import { call, card, dialog, question } from './attempts'
import { expect, test, textOf, type Phone } from './phone'

const ERRORS = '/packages/exam/error/error'
const HISTORY = '/packages/exam/error/hisError/hisError'
const FAVOURITES = '/packages/exam/collect/collect'
const ANSWERING = '/packages/exam/begin/examBegin'
const ACCOUNTING = { curSubjectId: '14011', curSubjectName: '初级会计实务' }

const rows = (phone: Phone): Locator => phone.front.locator('.listed-question')
/**
 * Yields the bold figure inside the tile that carries the label. Clicking the figure also works as
 * a click on its tile.
 */
const tile = (phone: Phone, label: string): Locator => phone.front.locator('.tiles > *').filter({ hasText: label }).locator('b')
const chapter = (phone: Phone, name: string): Locator => phone.front.getByRole('button', { name })

/**
 * Account and exam are set before the page opens, so that its first load already uses them. An
 * empty `query` leaves the subject out of the address.
 */
async function openList(phone: Phone, address: string, query: Record<string, string> = ACCOUNTING): Promise<void> {
  await phone.signInAs('reviewer')
  await phone.store({ curMajorId: 1401 })
  await phone.open(`${address}?${new URLSearchParams(query)}`)
}

/** Chooses the right answer, or a wrong one, of the question with one right option that shows. */
async function answer(phone: Phone, type: string, isRight: boolean): Promise<void> {
  // The address names the question, so this works on a page opened for a single one. `type` has to
  // fit the list it was opened from: `error` for the error book, `myAllError` for the history.
  const questionId = new URL(phone.page.url()).searchParams.get('questionId')
  const { questions } = await call<{ questions: { rightAnswer: string[] }[] }>(phone, 'get', 'user/getMyQuestionCard', { type, questionId })
  const right = 'ABCD'.indexOf(questions[0]!.rightAnswer[0]!)
  // With C as the right answer, `right` is 2 and the wrong choice is (2 + 1) % 2 = 1, which is B.
  // A gives B, while B and D give A. The choice thus stays within the first two options and never
  // hits the right one.
  await question(phone).getByRole('radio').nth(isRight ? right : (right + 1) % 2).click()
  // Once the solution shows, the caller may leave the page.
  await expect(question(phone).getByText('正确答案').first()).toBeVisible()
}

test('all wrong questions of a subject are there, and those of one type make a paper', async ({ phone }) => {
  await phone.signInAs('reviewer')
  await phone.store({ curMajorId: 1401, curSubjectId: 14011 })
  await phone.open('/views/exam/home/newHome')
  await phone.front.getByRole('navigation', { name: '我的题库' }).getByText('我的错题').click()
  await phone.expectPage(ERRORS)
  await expect(tile(phone, '剩余错题数')).toHaveText('23')
  // Rows arrive ten at a time as the last one scrolls into view, so 23 questions show as 10, 20
  // and then 23.
  for (const count of [10, 20, 23]) {
    await expect(rows(phone)).toHaveCount(count)
    await rows(phone).last().scrollIntoViewIfNeeded()
  }
  await phone.press('填空题')
  await expect(rows(phone)).toHaveCount(2)
  // The count alone would also pass with two rows of another type.
  await expect(rows(phone).filter({ hasText: '填空题' })).toHaveCount(2)
  await phone.press('全部重做(2)')
  await expect(card(phone)).toContainText('1/2')
  // The type chosen in the list has to travel on to the paper in its address.
  expect(new URL(phone.page.url()).searchParams.get('paperType')).toBe('101')
})

test('a question that is answered right leaves the error book, and a wrong answer brings it back', async ({ page, phone }) => {
  await openList(phone, ERRORS)
  const title = await textOf(rows(phone).first().locator('.rich-text'))
  // A locator is looked up anew at each use, so this one follows the question by its text through
  // the error book and the history.
  const row = rows(phone).filter({ hasText: title })
  await row.getByRole('button', { name: '重做' }).click()
  await answer(phone, 'error', true)
  await page.goBack()
  // The question passes from one figure to the other: 23 falls to 22, and the cleared ones, 5
  // without it, come to 6.
  await expect(tile(phone, '剩余错题数')).toHaveText('22')
  await expect(tile(phone, '累计消灭错题数')).toHaveText('6')
  await expect(row).toHaveCount(0)

  await tile(phone, '累计消灭错题数').click()
  await phone.expectPage(HISTORY)
  await expect(rows(phone)).toHaveCount(6)
  await row.getByRole('button', { name: '重做' }).click()
  // The wrong answer is given from the history, which must then lose the question to the error
  // book again.
  await answer(phone, 'myAllError', false)
  await page.goBack()
  await expect(rows(phone)).toHaveCount(5)
  await page.goBack()
  await expect(tile(phone, '剩余错题数')).toHaveText('23')
  await expect(row).toHaveCount(1)
})

test('chapters unfold to their parts, whose questions of the chosen type can be looked at', async ({ page, phone }) => {
  await openList(phone, ERRORS)
  await phone.press('按章节练习')
  await chapter(phone, '第七章').click()
  const parts = phone.front.getByRole('listitem')
  // A part without wrong questions answers with a notice and stays on the list, so the chapter can
  // be folded up afterwards.
  await parts.filter({ hasText: '错题：0' }).getByRole('button', { name: '重做' }).click()
  await expect(page.getByText('该章节没有错题')).toBeVisible()
  await chapter(phone, '第七章').click()
  await expect(parts).toHaveCount(0)

  await phone.press('单选题')
  await chapter(phone, '第一章').click()
  const part = parts.filter({ hasNotText: '错题：0' }).first()
  // Read before the click, since the list gives way to the paper. A part that says 错题：3 has to
  // open at 1/3.
  const count = /错题：(\d+)/.exec(await textOf(part))![1]
  await part.getByRole('button', { name: '查看解析' }).click()
  await expect(card(phone)).toContainText(`1/${count}`)
  await expect(phone.front.getByRole('heading', { name: '答案解析' })).toBeVisible()
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  // The chosen part needs at least two wrong questions of this type for this step to exist.
  await phone.press('下一题')
  await expect(card(phone)).toContainText(`2/${count}`)
  // The place in the paper must outlast a reload; falling back to the first question would show 1
  // again.
  await page.reload()
  await expect(card(phone)).toContainText(`2/${count}`)
})

test('the solutions of all wrong questions say what was answered, also further on', async ({ phone }) => {
  await openList(phone, ERRORS)
  await phone.press('查看全部解析')
  await expect(question(phone)).toContainText('答错了')
  await card(phone).click()
  // Jumps well past the beginning, because the given answers must be known for later questions
  // too.
  await dialog(phone).getByRole('button', { name: /^第13题/ }).click()
  await expect(question(phone)).toContainText('答错了')
})

test('list and figures follow the subject, and another exam brings its own', async ({ page, phone }) => {
  await phone.store({ favorMajors: [{ value: 1401, label: '初级会计' }, { value: 1101, label: '一级建造师' }] })
  await openList(phone, ERRORS)
  await phone.press('科目：初级会计实务')
  await phone.press('经济法基础')
  await expect(tile(phone, '剩余错题数')).toHaveText('4')
  await expect(rows(phone)).toHaveCount(4)
  // This button is found only if its label has taken over the new subject.
  await phone.press('科目：经济法基础')
  await page.reload()
  await phone.press('初级会计')
  await phone.front.getByRole('listitem').getByRole('button', { name: '一级建造师', exact: true }).click()
  await phone.expectPage('/packages/course/views/majors/selectSubject/selectSubject')
  await phone.press('返回')
  // The subject page was left without a choice, so the list covers the whole exam. The subject of
  // the former exam must not carry over.
  await expect(phone.front.getByRole('button', { name: '科目：全部' })).toBeVisible()
  await expect(tile(phone, '剩余错题数')).toHaveText('3')
  await expect(rows(phone)).toHaveCount(3)
})

test('whether a video plays depends on the membership in the subject of its question', async ({ page, phone }) => {
  // Without a subject in the address the list mixes subjects, which gives the test one video
  // without membership and one with it.
  await openList(phone, ERRORS, {})
  const video = (about: string): Locator => rows(phone).filter({ hasText: about }).getByRole('button', { name: '会员视频解析' })
  await video('增值税').click()
  await expect(dialog(phone)).toContainText('您还没有开通题库会员 暂无此服务')
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await page.goBack()
  await video('坏账准备').click()
  const film = dialog(phone).locator('video')
  await dialog(phone).getByRole('button', { name: '播放' }).click()
  // The time moves past 0 only when the film really plays; a video element that merely shows would
  // not do.
  await expect.poll(() => film.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(0)
})

test('a question marked while answering is a favourite, and all of them make a paper', async ({ phone }) => {
  await openList(phone, ERRORS)
  await rows(phone).nth(1).getByRole('button', { name: '重做' }).click()
  const star = question(phone).getByRole('button', { name: '收藏' })
  // The question must not be a favourite yet, or the click would take the mark away.
  await expect(star).toHaveAttribute('aria-pressed', 'false')
  // Listening begins before the click, and the response is awaited before the favourites open, so
  // that the new mark is counted there.
  const marked = phone.page.waitForResponse('**/editStar')
  await star.click()
  await marked
  await phone.open(`${FAVOURITES}?${new URLSearchParams(ACCOUNTING)}`)
  const title = (await call<{ titleContent: string }[]>(phone, 'get', 'user/getMyQuestionPage', { type: 'star', subjectId: 14011, pageNum: 1, pageSize: 1 }))[0]!.titleContent
  await expect(rows(phone).first()).toContainText(title)
  await expect(tile(phone, '当前收藏题数')).toHaveText('15')
  await phone.press('全部重做(15)')
  await phone.expectPage(ANSWERING)
  await expect(card(phone)).toContainText('1/15')
})

test('who opens a list signed out is led to the login once, and finds it after that', async ({ page, phone }) => {
  const { account } = await phone.personLike('reviewer')
  await phone.open(ERRORS)
  await phone.expectPage('/packages/shop/pages/users/login/index')
  // Going back must end on the list with its login button, not in another redirect to the login.
  await page.goBack()
  await phone.press('去登录')
  await phone.logIn(account)
  await phone.expectPage(ERRORS)
  // Without a subject the figure is the sum over the exam: 23 of one subject and 4 of the other.
  await expect(tile(phone, '剩余错题数')).toHaveText('27')
  await expect(rows(phone)).toHaveCount(10)
})

test('another type begins at its first question, and its chip is in view after a reload', async ({ page, phone }) => {
  await openList(phone, ERRORS)
  await expect(rows(phone)).toHaveCount(10)
  await rows(phone).last().scrollIntoViewIfNeeded()
  await expect(rows(phone)).toHaveCount(20)
  await rows(phone).last().scrollIntoViewIfNeeded()
  await phone.press('单选题')
  // Waits for the old 20 rows to go, otherwise the next check could look at the first row of the
  // former list.
  await expect(rows(phone)).not.toHaveCount(20)
  // The ratio asks for at least nine tenths of the row, so a list that starts half scrolled away
  // fails.
  await expect(rows(phone).first()).toBeInViewport({ ratio: 0.9 })
  await phone.press('简答题')
  await page.reload()
  await expect(phone.front.getByRole('button', { name: '简答题', exact: true })).toBeInViewport({ ratio: 0.9 })
})
