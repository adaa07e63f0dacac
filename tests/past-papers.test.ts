/*
 * Finds past exam questions by year and by chapter, and checks what a locked paper leads to and
 * how far a learner has got. The tests prepare storage before they open a page, then narrow a list
 * or unfold a tree, and compare row counts and progress after going back or reloading.
 */
import { answerNext, card, dialog, node } from './attempts'
import { expect, test, textOf } from './phone'

const PAST = '/packages/exam/history/history?type=3'

test('past papers by year; a locked one tells what opens it', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.store({ curMajorId: 1401 })
  await phone.open(PAST)
  const papers = phone.front.locator('.practice-row')
  await expect(papers).toHaveCount(10)
  await papers.last().scrollIntoViewIfNeeded()
  await page.mouse.wheel(0, 2000)
  await expect(papers).toHaveCount(15)

  // parseInt stops at 年, so a first row of 2027年… gives 2027 and nameOf(2) then begins with 2025年;
  // the names follow the newest year instead of a fixed one.
  const newest = parseInt(await textOf(papers.first()))
  const nameOf = (ago: number, more = ''): string => `${newest - ago}年《初级会计实务》真题${more}`
  await phone.press('筛选')
  await dialog(phone).getByRole('button', { name: String(newest - 2) }).click()
  await dialog(phone).getByRole('button', { name: '确定' }).click()
  // all() doesn't wait for rows, so the count has to settle before the loop.
  await expect(papers).toHaveCount(3)
  for (const row of await papers.all()) await expect(row).toContainText(nameOf(2))

  // exact, because nameOf(1) is also how the name with （内部整理版） begins.
  const open = (name: string): Promise<void> => papers.filter({ has: page.getByText(name, { exact: true }) }).click()
  await open(nameOf(2))
  await phone.expectPage('/packages/course/views/courseInfo/courseInfo')
  await page.goBack()
  // The year chosen before is dropped on return; the papers of the year after it can be found only
  // then.
  await expect(papers).toHaveCount(10)
  await open(nameOf(1, '（内部整理版）'))
  await expect(page.getByText('请联系招生老师开通试题包！')).toBeVisible()
  await open(nameOf(1))
  await dialog(phone).getByRole('button', { name: '立即开通' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
})

test('past questions of a point go on where they were left, with its chapter still open', async ({ page, phone }) => {
  await phone.signInAs('bookkeeper')
  await phone.store({ curMajorId: 2 })
  await phone.open(PAST)
  await phone.press('章节真题')
  await phone.press('筛选')
  await dialog(phone).getByRole('button', { name: '关闭' }).click()
  await expect(dialog(phone)).toBeHidden()
  await node(phone, '专题二 计算题').click()
  await node(phone, '历年真题计算题').getByRole('button', { name: /^历年真题计算题/ }).click()
  await node(phone, '计算题汇编').getByRole('button', { name: '做题' }).click()
  await phone.expectPage('/packages/exam/begin/examBeginMax')
  await answerNext(phone, 2)
  await page.goBack()
  await expect(node(phone, '计算题汇编')).toContainText('2/301')
  await node(phone, '计算题汇编').getByRole('button', { name: '继续' }).click()
  // Two questions were answered, and practice resumes on the second, not the third.
  await expect(card(phone)).toContainText('2/301')

  // A phone short of memory has forgotten the page meanwhile.
  await page.reload()
  await expect(card(phone)).toContainText('2/301')
  await page.goBack()
  // No node is pressed after the reload, so a visible count also proves that the chapter is still
  // unfolded.
  await expect(node(phone, '计算题汇编')).toContainText('2/301')
})

test('a package for another exam brings its papers and chapters, also to a self-study learner', async ({ phone }) => {
  await phone.signInAs('selfStudy')
  const ofPackage = 'curSubjectId=11011&curSubjectName=X&componentSpecialtyId=1101&isFromCourseInfo=1'
  await phone.open(`${PAST}&${ofPackage}`)
  await expect(phone.front.locator('.practice-row').first()).toContainText('真题')
  await phone.open(`/packages/exam/chapter/chapter?${ofPackage}`)
  await expect(phone.front.locator('.node').first()).toBeVisible()
})
