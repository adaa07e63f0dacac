/*
 * Checks the study tab: its list of courses, its list of live lessons and its figures on learning,
 * for guests, members and those who change places. The tests either store a login through `openAs`
 * or go through the login page with `signIn`, then read the cards, the marks of the filters and
 * the query of the address that a tap leads to. Several hold back, refuse or redate the server's
 * answers, since what the tab shows in the meantime counts as much as the end result. Dates are
 * worked out in the test process, whose clock stays real even where the page's clock is moved.
 */
import type { Locator, Route } from '@playwright/test'
import { PASSWORD, type Who } from '../demo/data/members'
import { jump, second, studyFor } from './lessons'
import { expect, test, type Phone } from './phone'

const STUDY = '/views/study/study'
const LOGIN = '/packages/shop/pages/users/login/index'
const PROFILE = '/packages/shop/pages/users/user_info/index'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const FORM = '/packages/material/requirement/requirement'

const DAY = 86_400_000

const query = ({ page }: Phone): Record<string, string> => Object.fromEntries(new URL(page.url()).searchParams)
const cards = (phone: Phone): Locator => phone.front.locator('.my-course-card')
/**
 * `hasText` looks for a part of the card's text, so a short word such as '安全' can match several
 * courses.
 */
const card = (phone: Phone, name: string): Locator => cards(phone).filter({ hasText: name })
const major = (phone: Phone, name: string): Locator => phone.front.getByRole('navigation', { name: '专业' }).getByRole('button', { name })

/** The seven days that end so many days after today, as the tab writes them. */
function week(after: number): string {
  // The en-CA locale writes year-month-day with leading zeros. The fixed time zone keeps the
  // result the same wherever the tests run.
  const dayText = (days: number): string =>
    new Date(Date.now() + days * DAY).toLocaleDateString('en-CA', { timeZone: 'Asia/Shanghai' }).replaceAll('-', '.')
  // Both ends count. If today is the 20th, 0 gives the 14th to the 20th, and -7 gives the 7th to
  // the 13th.
  return `${dayText(after - 6)}-${dayText(after)}`
}

/**
 * Waits for a first card, so it suits only people who have courses.
 */
async function openAs(phone: Phone, who: Who): Promise<void> {
  await phone.signInAs(who)
  await phone.open(STUDY)
  await expect(cards(phone).first()).toBeVisible()
}

/**
 * Needs a page that shows 立即登录, and ends on the tab without waiting for a card, so it also serves
 * a learner who has none.
 */
async function signIn(phone: Phone, who: Who): Promise<void> {
  const { account } = await phone.personLike(who)
  await phone.press('立即登录')
  await phone.expectPage(LOGIN)
  await phone.front.getByPlaceholder('请输入账号/手机号').fill(account)
  await phone.front.getByPlaceholder('请输入密码').fill(PASSWORD)
  await phone.front.getByLabel('我已阅读并同意').check()
  await phone.press('立即登录')
  await phone.expectPage(STUDY)
}

/** Notes from now on whether the tab, in front, ever shows one of these texts. */
const lookOutFor = (phone: Phone, texts: string[]): Promise<void> =>
  phone.page.evaluate(
    ([path, wanted]) => {
      // Kept on `window` so that a later `evaluate` can read it. A full page load in between would
      // lose it.
      const seen = new Set<string>()
      Object.assign(window, { seen })
      const look = (): void => {
        // A page that lies behind another is marked inert and doesn't count, as nobody can see it.
        const text = document.querySelector(`[data-page="${path}"]:not([inert])`)?.textContent ?? ''
        for (const one of wanted) if (text.includes(one)) seen.add(one)
        // Looks again in each frame, so that even a brief flash is caught. `look` returns after
        // booking the next frame, so `evaluate` ends while the watch goes on.
        requestAnimationFrame(look)
      }
      look()
    },
    [STUDY, texts] as const,
  )

test('a guest signs in to their courses; who signs in after them finds nothing of theirs, not for a moment', async ({ page, phone }) => {
  await phone.open(STUDY)
  await expect(phone.front.getByText('~登录后展示课程内容~')).toBeVisible()
  await phone.press('离线缓存')
  await phone.expectPage('/packages/course/views/downloadPage/downloadPage')
  await page.goBack()

  await signIn(phone, 'daily')
  await expect(cards(phone)).toHaveCount(12)
  const expired = (await cards(phone).allTextContents()).map((text) => text.includes('课程已过期'))
  // Ten open courses come first and the two expired ones last, so this checks the order as well as
  // the number.
  expect(expired).toEqual([...Array(10).fill(false), true, true])
  // Narrowing the list and then turning to the figures leaves the tab in a state that the next
  // person must not inherit.
  await major(phone, '一级建造师').click()
  await expect(cards(phone)).toHaveCount(3)
  await phone.press('数据')

  await page.keyboard.press('F2')
  await page.getByLabel('启动参数').fill(JSON.stringify({ page: PROFILE }))
  await page.getByRole('button', { name: '离开应用再返回' }).click()
  await phone.expectPage(PROFILE)
  // Starts while the profile page is in front, before signing out, so that the tab's first frame
  // for the next person is already watched.
  await lookOutFor(phone, ['今日直播', '上次播放', '高频考点十五讲', '造价'])
  await phone.press('退出登录')
  await phone.answer('确定')
  await signIn(phone, 'learner')
  await expect(phone.front.getByText('~暂无课程~')).toBeVisible()
  await phone.press('去选课')
  await phone.expectPage('/views/majors/course/majorCourse')
  expect(await page.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen])).toEqual([])
})

test('a course is watched for a while: its progress, the last played one and the minutes follow', async ({ page, phone }) => {
  const name = '一级建造师高频考点十五讲'
  // Installed before the app loads, so that its timers and dates run on the clock that the test
  // can control.
  await page.clock.install()
  await openAs(phone, 'daily')
  // Without a percentage on the card this gives NaN. No comparison with NaN succeeds, so the poll
  // below goes on until a number is there.
  const progress = async (): Promise<number> => Number(/已学(\d+)%/.exec(await card(phone, name).innerText())?.[1])
  const before = await progress()
  await card(phone, name).click()
  await phone.expectPage(PLAY)
  expect(query(phone)).toEqual({ canplay: '1', id: '110136', goodsId: '7000110136' })
  await expect.poll(() => second(phone)).toBeGreaterThan(0)
  // Jumps ahead from wherever the film stands, so that the progress can rise by more than the
  // short time watched.
  await jump(phone, (await second(phone)) + 150)
  await studyFor(phone, 10)
  await page.goBack()

  await phone.expectPage(STUDY)
  await expect(phone.front.getByRole('button', { name: `上次播放：${name}` })).toBeVisible()
  await expect.poll(progress).toBeGreaterThan(before)
  await phone.press('数据')
  // The pattern takes 0.1 to 0.9 minutes. The 150 seconds jumped over would make 2.5, so they must
  // not count as watched.
  await expect(phone.front.locator('dd').first()).toHaveText(/^0\.[1-9] 分钟$/)
  await expect(phone.front.locator('.week-chart li').last()).toHaveText(/^0\.[1-9].$/)
})

test('what comes late moves nothing that can be tapped, and holds back no course', async ({ page, phone }) => {
  // The promise runs its function at once, so `release` is the real one before any request can
  // wait for it. The first value only satisfies the type.
  let release = (): void => undefined
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  for (const late of ['getMyLiveCourse', 'getLastVideoLog']) {
    await page.route(`**/member/${late}?*`, async (route) => {
      await isReleased
      await route.continue()
    })
  }
  // This returns only once a card is visible, while both answers are still held: the courses don't
  // wait for them.
  await openAs(phone, 'daily')
  const places = () => Promise.all([phone.front.getByRole('button', { name: '听课记录' }), cards(phone).first()].map((one) => one.boundingBox()))
  const before = await places()
  const late = ['今日直播:', '上次播放：'].map((name) => phone.front.getByRole('button', { name }))
  // Without this the places might have been measured with the late buttons already there, and the
  // comparison would prove nothing.
  for (const one of late) await expect(one).toBeHidden()
  release()
  for (const one of late) await expect(one).toBeVisible()
  // Compares position and size, so a shift of even one pixel fails.
  expect(await places()).toEqual(before)
})

test('links to the courses lead to them, whatever the tab has shown last; its own button leads back to that', async ({ phone }) => {
  const tab = (name: string) => phone.front.locator('.tab-bar').getByRole('button', { name }).click()
  const figures = phone.front.getByText('累计学习')
  await openAs(phone, 'daily')
  for (const other of ['首页', '我的']) {
    await phone.press('数据')
    await tab(other)
    // The tab's own button brings back the figures shown last, whereas the link named 我的课程 has to
    // switch to the courses.
    await tab('学习')
    await expect(figures).toBeVisible()
    await tab(other)
    await phone.press('我的课程')
    await phone.expectPage(STUDY)
    await expect(cards(phone).first()).toBeVisible()
    await expect(figures).toBeHidden()
  }
})

test('over a reload the learner finds the list that they had chosen', async ({ page, phone }) => {
  await openAs(phone, 'daily')
  await phone.press('我的直播')
  await page.reload()
  await expect(phone.front.getByRole('button', { name: '我的直播' })).toHaveAttribute('aria-current', 'true')
  await expect(phone.front.getByText('正在直播')).toBeVisible()
})

test('nobody is told that they have learnt nothing before that is known', async ({ page, phone }) => {
  await phone.open(STUDY)
  await phone.press('数据')
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()

  const failing = ['**/videoLog/statistics?*', '**/learn/record']
  for (const call of failing) await page.route(call, (route) => route.fulfill({ json: { code: 500, msg: '统计正在更新' } }))
  await openAs(phone, 'daily')
  await phone.press('数据')
  await expect(phone.front.getByText('统计正在更新')).toBeVisible()
  // Dashes, not zeros: a refused answer must not read as nothing learnt.
  await expect(phone.front.locator('dd b')).toHaveText(['–', '–', '–', '–'])
  for (const call of failing) await page.unroute(call)
  await phone.press('重新加载')
  await expect(phone.front.locator('dd b').last()).toHaveText('10')
})

test('what keeps a course closed is said, or leads to what has to be done first', async ({ page, phone }) => {
  await openAs(phone, 'daily')
  await card(phone, '《建设工程技术与计量》精讲班').click()
  await expect(page.getByText('该课程已过期')).toBeVisible()
  await card(phone, '《建设工程计价》新教材精讲班').click()
  await expect(page.getByText('暂时无法学习课程，课程还在录制中哦')).toBeVisible()

  await card(phone, '《建设工程造价案例分析》历年真题解析班').click()
  await phone.expectPage('/packages/me/views/agreement/agreement')
  await page.goBack()

  await card(phone, '《建设工程造价管理》精讲班').click()
  // The dialog and the button within it bear the same name, so the button is sought inside the
  // dialog.
  await page.getByRole('dialog', { name: '系统提示' }).getByRole('button', { name: '系统提示' }).click()
  await phone.expectPage(FORM)
  // The form's number is left open, but a digit is required, so that 'null' or 'undefined' in the
  // address fails.
  expect(query(phone)).toEqual({ formId: expect.stringMatching(/\d/), courseId: '110403' })
  await page.goBack()

  await card(phone, '全科通关套餐').click()
  await phone.expectPage('/packages/me/views/myCourseInfo/myCourseInfo')
  expect(query(phone)).toEqual({ courseId: '110101', goodsId: '7000110101', process: '2' })
})

test('the mark among the majors is the one that filters, in the other list too', async ({ phone }) => {
  await openAs(phone, 'owner')
  await major(phone, '注册安全工程师').click()
  await expect(cards(phone)).toHaveCount(1)
  await phone.press('我的直播')
  await expect(major(phone, '注册安全工程师')).toHaveAttribute('aria-current', 'true')
  await expect(cards(phone).first()).toBeVisible()
  // As many cards name the subject as there are cards, so none from another major has slipped in.
  await expect(card(phone, '安全')).toHaveCount(await cards(phone).count())
  await phone.press('我的课程')
  // They have waited there.
  expect(await cards(phone).count()).toBe(1)
  await major(phone, '一级造价工程师').click()
  await expect(card(phone, '一级造价工程师')).toHaveCount(3)
  // Nothing live belongs to it.
  await phone.press('我的直播')
  // A major without live lessons can't stay chosen in this list, so the mark moves to 全部 and the
  // rows have to match it.
  await expect(major(phone, '全部')).toHaveAttribute('aria-current', 'true')
  await expect(card(phone, '一级建造师').first()).toBeVisible()
})

test('a member of whom the phone has only the login finds their courses there', async ({ phone }) => {
  await phone.signInAs('daily')
  // Emptied after signing in but before the tab opens, so that the courses must be found from the
  // login alone.
  await phone.store({ userInfo: {} })
  await phone.open(STUDY)
  await expect(cards(phone)).toHaveCount(12)
  await expect(phone.front.getByRole('button', { name: '上次播放：' })).toBeVisible()
})

test('one year’s courses; a refused list says why, without the former rows, and offers another try', async ({ page, phone }) => {
  await openAs(phone, 'daily')
  await phone.press('筛选')
  await page.getByRole('button', { name: '2026', exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(cards(phone)).toHaveCount(1)
  // Nothing is lost: the filter says so, and one tap takes it away.
  await major(phone, '一级建造师').click()
  await expect(phone.front.getByText('~暂无课程~')).toBeVisible()
  await phone.front.getByRole('main').getByRole('button', { name: '全部' }).last().click()
  await expect(cards(phone)).toHaveCount(12)
  await phone.press('筛选')
  await page.getByRole('button', { name: '2026', exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(phone.front.getByRole('button', { name: '2026年' }).first()).toBeVisible()
  // Refuses a single request. The filter's tap uses it up, and the button for another try gets the
  // real answer.
  await phone.once('**/member/getMyCourse?*', (route) => route.fulfill({ json: { code: 500, msg: '课程正在整理，请稍后再来' } }))
  await major(phone, '一级造价工程师').click()
  await expect(phone.front.getByText('课程正在整理，请稍后再来')).toBeVisible()
  // The rows of the former major must be gone, or they would pass for the result of the new
  // choice.
  await expect(cards(phone)).toHaveCount(0)
  await phone.press('重新加载')
  await expect(card(phone, '2026年一级造价工程师')).toBeVisible()
})

test('today’s live lesson is one tap away, and past midnight it is over', async ({ page, phone }) => {
  await page.clock.install()
  await openAs(phone, 'daily')
  const tip = phone.front.getByRole('button', { name: '今日直播:' })
  await phone.press('数据')
  await tip.click()
  await phone.expectPage(PLAY)
  expect(query(phone)).toMatchObject({ id: '110108' })
  await page.goBack()
  await expect(phone.front.getByText(week(0))).toBeVisible()

  // Moves the page's clock only. `Date.now()` in the test still gives the real day, which is why
  // the new week is `week(1)` and not `week(0)`.
  await page.clock.setSystemTime(Date.now() + DAY)
  // The server still lives in the real day, so its `date` header is moved along; otherwise page
  // and server would name different days.
  const tellDay = async (route: Route): Promise<void> => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), date: new Date(Date.now() + DAY).toUTCString() } })
  }
  await phone.once(/\/api-/, tellDay)
  await phone.returnToApp()
  await expect(phone.front.getByText(week(1))).toBeVisible()
  await expect(tip).toBeHidden()
})

test('the days of learning: a week back and forward again, and from a marked day of a month to its week', async ({ phone }) => {
  await openAs(phone, 'daily')
  await phone.press('数据')
  const columns = phone.front.locator('.week-chart li')
  // Waits for the figures to be drawn, since `allInnerTexts` reads at once whatever is there.
  await expect(columns.first()).toContainText('.')
  const now = await columns.allInnerTexts()
  const forward = phone.front.getByRole('button', { name: '后七天' })
  await expect(forward).toBeHidden()
  const asked = phone.page.waitForRequest('**/videoLog/statistics?*')
  await phone.press('前七天')
  const { searchParams } = new URL((await asked).url())
  // Puts the two dates asked for into the form that `week` writes, start and end joined by a dash,
  // to compare them in one go.
  expect(['startTime', 'endTime'].map((name) => searchParams.get(name)!.replaceAll('-', '.')).join('-')).toBe(week(-7))
  await expect(phone.front.getByText(week(-7))).toBeVisible()
  await expect(columns.first()).toContainText('.')
  expect(await columns.allInnerTexts()).not.toEqual(now)
  await forward.click()
  await expect(phone.front.getByText(week(0))).toBeVisible()
  // `innerText` puts breaks between the parts of a column, while `toHaveText` reads the plain text
  // content, which has none. Hence all white space is taken out.
  await expect(columns).toHaveText(now.map((text) => text.replaceAll(/\s/g, '')))
  await expect(forward).toBeHidden()

  await phone.front.getByRole('button', { name: /^\d\d月$/ }).click()
  await phone.press('上个月')
  const day = phone.front.locator('.month-calendar .marked').first()
  const [year, month] = (await phone.front.getByRole('heading', { level: 3 }).innerText()).match(/\d+/g)!
  // The calendar writes 9 where the range has 09, so the day and the month are padded to two
  // digits.
  const date = (await day.innerText()).padStart(2, '0')
  await expect(day).toHaveAccessibleName(/有学习记录/)
  await day.press('Enter')
  // The leading dash ties the date to the end of the range: the marked day is the last of the
  // seven, and so has the last column.
  await expect(phone.front.getByText(`-${year}.${month!.padStart(2, '0')}.${date}`)).toBeVisible()
  await expect(columns.last()).toHaveText(/[1-9]/)
  await expect(phone.front.getByRole('button', { name: '日', exact: true })).toBeFocused()
  // Pressed by key, so that the focus is on the button when it vanishes. The marked day need not
  // lie whole weeks back, yet the last step has to land on the week that ends today.
  while (await forward.isVisible()) await forward.press('Enter')
  await expect(phone.front.getByText(week(0))).toBeVisible()
  // The focus must pass to a button that is still there, or someone using the keyboard would lose
  // their place.
  await expect(phone.front.getByRole('button', { name: '前七天' })).toBeFocused()
})
