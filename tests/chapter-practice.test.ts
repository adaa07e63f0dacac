/*
 * Practises by chapter as a learner would: from the tree of chapters into the questions of a
 * point, on to the report, and back to a tree that shows the progress. Most steps go through the
 * shared helpers, with node finding a place in the tree and card showing the position among the
 * questions. The people differ in what they bring along: the learner starts without practice,
 * while the owner already has some to go on with. Whether going on has made a second record is
 * asked of the server through attempts, not read from the page.
 */
import { answerNext, call, card, dialog, handIn, node, question } from './attempts'
import { expect, late, Phone, test } from './phone'

const CHAPTERS = '/packages/exam/chapter/chapter'
const ANSWERING = '/packages/exam/begin/examBegin'
const REPORT = '/packages/exam/report/report'

/**
 * Looks at one page of 50 records, so it can't count beyond that.
 */
const attempts = async (phone: Phone): Promise<number> => (await call<unknown[]>(phone, 'get', 'user/getExamHis', { pageNum: 1, pageSize: 50 })).length

/** On 初级会计实务. */
async function openChapters(phone: Phone): Promise<void> {
  await phone.store({ curMajorId: 1401 })
  await phone.open(CHAPTERS)
}

test('a guest looks around, signs in to practise, and later goes on where they stood', async ({ page, phone }) => {
  const { account } = await phone.personLike('learner')
  await openChapters(phone)
  await node(phone, '第四章 非流动资产').click()
  await node(phone, '固定资产').getByRole('button', { name: '做题' }).click()
  // Signing in leads back to the chapters and not into the questions, which is why 做题 is pressed a
  // second time.
  await phone.logIn(account)
  await phone.expectPage(CHAPTERS)
  await node(phone, '固定资产').getByRole('button', { name: '做题' }).click()
  await answerNext(phone, 3)

  await page.goBack()
  await phone.expectPage(CHAPTERS)
  await expect(node(phone, '固定资产')).toContainText('3/10')
  await expect(node(phone, '固定资产')).toContainText('上次练习到')
  // A chapter adds up its points: the same 3 answers, but out of 12 questions, 10 of which are in
  // 固定资产.
  await expect(node(phone, '第四章 非流动资产')).toContainText('3/12')
  await node(phone, '固定资产').getByRole('button', { name: '继续' }).click()
  // It goes on at the third question, the last one answered, with its answer in sight, and not at
  // the fourth.
  await expect(card(phone)).toContainText('3/10')
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  expect(await attempts(phone)).toBe(1)

  // A phone short of memory has forgotten the page meanwhile.
  await page.reload()
  await expect(card(phone)).toContainText('3/10')
  await page.goBack()
  await expect(node(phone, '固定资产')).toContainText('3/10')
})

test('a section and its points are one practice, and the page opens where it was left', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await openChapters(phone)
  // Looked up when used, so it can be named before its chapter has been opened.
  const section = node(phone, '会计基本假设与会计基础')
  await node(phone, '第一章 会计概述').click()
  await section.getByRole('button', { name: '做题' }).click()
  await answerNext(phone, 2)
  await page.goBack()
  await expect(section).toContainText('2/5')
  // Anchored at the start because a node's text includes that of the nodes inside it; the 2 has to
  // follow the chapter's own name.
  await expect(node(phone, '第一章 会计概述')).toContainText(/^第一章 会计概述\s*2\//)
  await section.getByRole('button', { name: '继续' }).click()
  await expect(card(phone)).toContainText('2/5')
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  expect(await attempts(phone)).toBe(1)

  // Nobody opens the chapter this time: the page itself has to unfold it and scroll to the
  // section.
  await openChapters(phone)
  await expect(section).toContainText('上次练习到')
  await expect(section).toBeInViewport()
})

test('who is here before the school has said what it teaches isn’t asked for a subject', async ({ page, phone }) => {
  await phone.signInAs('owner')
  // The delay has to be set before the page opens. No subject is stored here, unlike in
  // openChapters.
  await page.route('**/org/getOrgInfo*', late(1000))
  await phone.open(CHAPTERS)
  await expect(phone.front.getByText('上次练习到')).toBeVisible()
})

test('who goes on in an older edition reads which one it is', async ({ phone }) => {
  await phone.signInAs('learner')
  await openChapters(phone)
  // An empty list of editions would make this line throw. The id goes into the link, and the year
  // must then show on the filter and be the pressed choice in its dialog.
  const [{ id, year }] = await call<[{ id: number; year: string }]>(phone, 'get', 'know/knowYear/14011', {})
  await phone.open(`${CHAPTERS}?curSubjectId=14011&eId=${id}`)
  await phone.press(`筛选：${year}`)
  await expect(phone.page.getByRole('dialog').getByRole('button', { name: year, pressed: true })).toBeVisible()
})

test('a section goes on with what was answered in its points', async ({ phone }) => {
  await phone.signInAs('owner')
  // So low a screen that the page has to scroll to bring the last point into view.
  await phone.page.setViewportSize({ width: 375, height: 300 })
  await phone.open(CHAPTERS)
  // The way to the last point stands open, also where it lies further down.
  await expect(phone.front.getByText('上次练习到')).toBeInViewport()
  await phone.page.setViewportSize({ width: 375, height: 812 })
  const section = node(phone, '投资方案评价')
  // The rate is taken from what was answered, not from all 13: 2 right out of 3 make 66.67%.
  await expect(section).toContainText('3/13正确率66.67%')
  await section.getByRole('button', { name: '继续' }).click()
  await expect(question(phone).getByText('您的答案')).toBeVisible()
  await card(phone).click()
  await expect(dialog(phone).getByRole('button', { name: /^第\d+题，(正确|错误|部分答对)$/ })).toHaveCount(3)
})

test('after a point the next one follows by itself, until the last', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await openChapters(phone)
  await node(phone, '第四章 非流动资产').click()
  await node(phone, '固定资产').getByRole('button', { name: '做题' }).click()
  // Two rounds hand in 固定资产 and 无形资产, and the third point is left open after the loop. The second
  // round reloads the report first, so the way to the next point can't depend on what the page
  // remembers.
  for (let points = 0; points < 2; points++) {
    await answerNext(phone, 1)
    await handIn(phone)
    await phone.expectPage(REPORT)
    if (points) await page.reload()
    await phone.press('下一章节')
    await phone.expectPage(ANSWERING)
  }
  await answerNext(phone, 1)
  await page.goBack()
  // The walk has opened the next chapter.
  for (const name of ['固定资产', '无形资产', '应付职工薪酬']) await expect(node(phone, name)).toContainText(/1\/\d/)
  await expect(node(phone, '应付职工薪酬')).toContainText('上次练习到')

  await node(phone, '第八章 财务报告').click()
  await node(phone, '资产负债表').getByRole('button', { name: '做题' }).click()
  // Nothing is answered here, so the wait makes sure that there is a paper to hand in.
  await question(phone).first().waitFor()
  await handIn(phone)
  await phone.press('下一章节')
  await expect(page.getByText('已经是最后章节')).toBeVisible()
  await phone.expectPage(CHAPTERS)
})

test('a package opens all questions of its subject to whoever owns it', async ({ browser, phone }) => {
  const query = new URLSearchParams({ curSubjectId: '11013', curSubjectName: '工程法规', componentSpecialtyId: '1101', isFromCourseInfo: '1' })
  // A second context keeps its own login, so both people can be signed in side by side.
  const other = new Phone(await (await browser.newContext({ viewport: { width: 375, height: 812 } })).newPage())
  for (const [who, visitor] of [['daily', phone], ['surveyed', other]] as const) {
    await visitor.signInAs(who)
    await visitor.open(`${CHAPTERS}?${query}`)
    await expect(visitor.front.getByText('工程法规')).toBeVisible()
    await expect(visitor.front.getByRole('button', { name: /^科目/ })).toHaveCount(0)
    await node(visitor, '第2章 施工许可与发承包').click()
    await node(visitor, '承发包制度').getByRole('button', { name: '做题' }).click()
    await expect(card(visitor)).toContainText('1/')
  }
  const next = (visitor: Phone): Promise<void> => visitor.press('下一题')
  await question(phone).getByRole('radio').first().click()
  // Five steps lead from the first question to the sixth, past the point where the other person is
  // stopped.
  for (let place = 1; place < 6; place++) await next(phone)
  await expect(card(phone)).toContainText('6/6')
  await expect(question(phone).getByText('共用题干题')).toBeVisible()

  // So it goes on from the records, and in the review, which don't name the package.
  await phone.open('/packages/exam/record/record')
  await phone.front.getByRole('button', { name: /章节练习.*继续/ }).first().click()
  for (let place = 1; place < 6; place++) await next(phone)
  await expect(question(phone).getByText('共用题干题')).toBeVisible()
  await handIn(phone)
  await phone.front.getByRole('button', { name: '第6题，未做' }).click()
  await expect(question(phone).getByText('共用题干题')).toBeVisible()

  // Two of six are for everybody. What a swipe brings into sight says so, too.
  await next(other)
  // Attached rather than visible: after one step the second question is in sight, and the notice
  // belongs to the third, which waits beside it. The next step brings the dialog.
  await expect(other.front.getByText('开通题库会员后可练习本题')).toBeAttached()
  await next(other)
  await expect(dialog(other)).toContainText('快去开通题库会员吧')
})
