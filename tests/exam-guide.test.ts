/*
 * Follows a visitor through exam news, exam dates, the registration guide and the countdown page.
 * `choose` changes the province in the filter drawer, and the small locators read what the page
 * shows after that. Since dates differ by province, the tests keep the text of the exam day's row
 * and compare it after a change, a return or a late answer. Some routes hold back or replace
 * responses to see what stands there meanwhile.
 */
import { expect, test, type Phone } from './phone'

const GUIDE = '/packages/home/pages/examination/examination'
const MAJORS = '/packages/course/views/majors/newMajors'

const drawer = (phone: Phone) => phone.front.getByRole('dialog', { name: '筛选' })
const days = (phone: Phone) => phone.front.locator('.days')
const examDay = (phone: Phone) => phone.front.getByRole('listitem').filter({ hasText: '考试时间' })

/**
 * `from` is the text of the button that opens the drawer, which names the current province. With
 * `sure` false the drawer is closed by a click on the page beside it, and the choice must have no
 * effect.
 */
async function choose(phone: Phone, from: string, province: string, sure = true): Promise<void> {
  await phone.press(from)
  await drawer(phone).getByRole('button', { name: province, exact: true }).click()
  if (sure) await drawer(phone).getByRole('button', { name: '确定' }).click()
  else await phone.page.mouse.click(20, 500)
  // The drawer has to be gone before the caller presses anything it could cover.
  await expect(drawer(phone)).toBeHidden()
}

test('from the home page to an article and back: it counts as read; news of one kind, and of one province', async ({ phone }) => {
  await phone.open()
  await phone.press('更多资讯')
  await phone.expectPage(GUIDE)
  const rows = phone.front.locator('.article-row')
  const article = rows.filter({ hasText: '高频考点整理' })
  // Takes the digits in front of 阅读, so a row with 128阅读 gives 128. The text is read afresh at
  // each call, which the poll below relies on.
  const reads = async (): Promise<number> => Number(/(\d+)阅读/.exec((await article.textContent())!)![1])
  const before = await reads()
  const counted = phone.page.waitForResponse('**/news/read?*')
  await article.click()
  await phone.expectPage('/packages/home/pages/newsDetail/newsDetail')
  await expect(phone.front.getByRole('heading', { level: 1 })).toHaveText(/高频考点整理：先拿稳这些分 _ 一级建造师 - Kestrom教育$/)
  await expect(phone.front.getByText('讲师团队对近几年的')).toBeVisible()
  // The read must have been counted before the list is shown again, or the number there could
  // still be the old one.
  await counted
  await phone.page.goBack()
  // Asks for more than before, not exactly one more, so other reads of the article do no harm.
  await expect.poll(reads).toBeGreaterThan(before)

  await phone.press('学校动态')
  await expect(rows.filter({ hasText: '新班开课' })).toBeVisible()
  await expect(rows.filter({ hasText: '高频考点整理' })).toHaveCount(0)

  await phone.press('考试资讯')
  await expect(rows.filter({ hasText: '湖北' })).toHaveCount(1)
  // Counted with all provinces showing; a drawer closed without confirming must leave this number
  // as it is.
  const count = await rows.count()
  await choose(phone, '全部 筛选', '湖南', false)
  await expect(rows).toHaveCount(count)
  await choose(phone, '全部 筛选', '湖南')
  await expect(rows).toHaveCount(2)
  await expect(rows.filter({ hasText: '湖南' })).toHaveCount(2)
})

test('dates stand under their province: chosen, after another exam page, lost, and where there are none', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open()
  const countdown = phone.front.getByRole('button', { name: '考试还有' })
  const left = Number(/还有\s*(\d+)/.exec(await countdown.innerText())![1])
  await countdown.click()
  await phone.expectPage(GUIDE)
  await expect(phone.front.getByRole('button', { name: '全国' })).toBeVisible()
  // The guide pads the number to three digits: 45 on the home page is 045 here.
  await expect(days(phone)).toHaveText(String(left).padStart(3, '0'))
  await expect(phone.front.getByRole('listitem')).toHaveCount(5)
  const inCountry = await examDay(phone).innerText()

  await choose(phone, '全国', '湖南', false)
  await expect(phone.front.getByRole('button', { name: '全国' })).toBeVisible()
  await choose(phone, '全国', '湖南')
  await expect(examDay(phone)).not.toHaveText(inCountry)
  const inHunan = await examDay(phone).innerText()
  await phone.front.getByRole('button', { name: '考试报考指南' }).click()
  await phone.expectPage(MAJORS)
  // The address in `url()` is percent-encoded, so the province is encoded before it is compared.
  // Listening starts before going back, since the guide asks for the dates again on its return.
  const anew = page.waitForResponse((response) => response.url().includes('getTimeAxis') && response.url().includes(encodeURIComponent('湖南')))
  await page.goBack()
  await anew
  await expect(phone.front.getByRole('button', { name: '湖南' })).toBeVisible()
  expect(await examDay(phone).innerText()).toBe(inHunan)

  // `searchParams` decodes, so the plain name can be compared here. The function is kept in a
  // constant because `unroute` needs the same one that `route` was given.
  const isHubei = (url: URL): boolean => url.pathname.endsWith('getTimeAxis') && url.searchParams.get('province') === '湖北'
  // The failure lies in the `code` of the body; the HTTP status is still 200.
  await page.route(isHubei, (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await choose(phone, '湖南', '湖北')
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  // After the failure the dates of 湖南 must not remain under the name of 湖北.
  await expect(examDay(phone)).toHaveCount(0)
  await page.unroute(isHubei)
  await phone.press('重新加载')
  await expect(examDay(phone)).toBeVisible()

  await choose(phone, '湖北', '西藏')
  await expect(phone.front.getByText('暂无考试时间')).toBeVisible()
})

test('a late answer for one province never stands under the next', async ({ page, phone }) => {
  // The promise constructor runs at once and puts the real function here. The first value only
  // gives the variable a type that can be called.
  let arrive = (): void => undefined
  const late = new Promise<void>((resolve) => (arrive = resolve))
  // Requests for 湖南 wait until `arrive` is called; those for other provinces pass untouched.
  await page.route(
    (url) => url.searchParams.get('province') === '湖南',
    async (route) => (await late, route.continue()),
  )
  await phone.open(`${GUIDE}?tab=a`)
  await choose(phone, '全国', '湖南')
  // While the answer is under way, the dates for the whole country must already be gone.
  await expect(examDay(phone)).toHaveCount(0)
  await choose(phone, '湖南', '湖北')
  const inHubei = await examDay(phone).innerText()
  const answered = page.waitForResponse((response) => new URL(response.url()).searchParams.get('province') === '湖南')
  arrive()
  await (await answered).finished()
  // `finished` means that the body has arrived, not that the page has dealt with it. The row is
  // right already, so a retrying check would pass before a wrong change could show.
  await page.waitForTimeout(300)
  expect(await examDay(phone).innerText()).toBe(inHubei)
})

test('the guide has titles on two levels; a guest who wants another exam signs in', async ({ phone }) => {
  await phone.store({ curMajorId: 1401 })
  await phone.open(GUIDE)
  await expect(phone.front.getByRole('button', { name: /^\d{4}年初级会计-考试报考指南/ })).toBeVisible()
  await phone.press('报名流程')
  await expect(phone.front.getByText('缴费成功才算报名完成')).toBeVisible()
  await phone.front.getByRole('button', { name: '展开' }).first().click()
  await phone.press('考试科目')
  await phone.press('经济法基础')
  await expect(phone.front.getByText('《经济法基础》为初级会计考试科目之一')).toBeVisible()
  await phone.press('成绩与证书')
  await expect(phone.front.getByText('无内容')).toBeVisible()
  await phone.front.getByRole('button', { name: '考试报考指南' }).click()
  await phone.expectPage('/packages/shop/pages/users/login/index')
})

test('the countdown tells the exam with its day and hour', async ({ phone }) => {
  await phone.store({ curMajorId: 1401 })
  await phone.open('/packages/home/pages/examInfo/examInfo')
  await expect(phone.front.getByText(/距离考试还有\d+天/)).toBeVisible()
  // The year is left open because it moves on; day and hour are fixed.
  await expect(phone.front.getByText(/^\d{4}-05-17 09:00$/)).toBeVisible()
  await expect(phone.front.getByRole('listitem')).toHaveCount(5)
})
