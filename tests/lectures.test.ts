/*
 * Covers lectures held on site: finding and booking them, paying, signing in and out at the door,
 * comments, notes and handouts. A lecture opens by its id, and a goodsId in the address makes it
 * one that can be bought in the app. Several tests play a poor line or an impatient finger by
 * losing, holding or refusing single answers, and then check that the action counted once and that
 * the page shows the state the server has.
 */
import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT } from './shopping'

const LIST = '/packages/course/views/faceCourse/faceList/faceList'
const LECTURE = '/packages/course/views/faceCourse/faceCourse'

const RUNNING = 110157
/**
 * Its goodsId is built from it below by putting 7000 in front: 7000110158.
 */
const PAID = 110158

const rows = (phone: Phone): Locator => phone.front.locator('.course-row')
/**
 * Looked up on the whole page and not in phone.front. The same dialog reports a free booking and,
 * for what can't be bought here, shows the contact.
 */
const card = ({ page }: Phone): Locator => page.getByRole('dialog', { name: '客服' })

async function chooseSubject(phone: Phone, name: string): Promise<void> {
  await phone.front.getByRole('button', { name: /^科目/ }).click()
  await phone.front.getByRole('button', { name, exact: true }).first().click()
  await phone.expectPage(LIST)
}

test('a guest books a free lecture from the home tab, and finds it among their own', async ({ phone }) => {
  // Only provides an account; the test goes on as a guest until logIn.
  const { account } = await phone.personLike('owner')
  await phone.open()
  await expect(rows(phone).filter({ hasText: '考情说明会' })).toContainText('已结束')
  await expect(rows(phone).filter({ hasText: '上班族' })).toContainText('立即预约')
  await rows(phone).filter({ hasText: '公开讲座：上班族' }).click()
  await phone.press('立即预约')
  // Logging in leads back to the lecture but doesn't book it, so 立即预约 is pressed a second time.
  await phone.logIn(account)
  await phone.expectPage(LECTURE)
  await phone.press('立即预约')
  await expect(card(phone)).toContainText('预约成功')
  await card(phone).getByRole('button', { name: '关闭' }).click()
  await expect(phone.front.getByText('还未到签到时间')).toBeVisible()

  await phone.open('/views/study/study')
  await phone.press('我的面授')
  await phone.expectPage(LIST)
  await expect(rows(phone)).toHaveCount(1)
  await expect(rows(phone)).toContainText('上班族')

  await phone.open()
  await phone.press('更多讲座')
  await phone.expectPage(LIST)
  await expect(rows(phone).nth(4)).toBeVisible()
  // More rows come when the end is reached, so one scroll isn't enough. Each round scrolls to the
  // present end and gives the count only 500 ms, so that toPass soon scrolls again, until all
  // seven are there.
  await expect(async () => {
    await phone.front.locator('.page-scroller').evaluate((element) => element.scrollTo(0, element.scrollHeight))
    await expect(rows(phone)).toHaveCount(7, { timeout: 500 })
  }).toPass()
  await chooseSubject(phone, '项目管理')
  await expect(rows(phone)).toHaveCount(1)
  await expect(rows(phone)).toContainText('真题现场讲评')
  await expect(rows(phone)).not.toContainText('立即预约')
})

test('a lecture that a promoter shares opens with its time and place', async ({ phone }) => {
  await phone.signInAs('owner')
  await phone.open('/packages/me/views/shareProduct/shareProduct')
  const lecture = rows(phone).filter({ hasText: '考前集训面授课' })
  // The lecture may stand below the rows loaded so far, so the list is scrolled until it turns up.
  await expect(async () => {
    await phone.front.locator('.page-scroller').evaluate((element) => element.scrollTo(0, element.scrollHeight))
    await expect(lecture).toBeVisible({ timeout: 500 })
  }).toPass()
  await lecture.click()
  await phone.expectPage(LECTURE)
  await expect(phone.front.getByText('学习中心三楼301教室')).toBeVisible()
})

test('a guest signs in for the lectures, and then finds them', async ({ phone }) => {
  const { account } = await phone.personLike('learner')
  await phone.open(LIST)
  await phone.press('去登录')
  await phone.logIn(account)
  await phone.expectPage(LIST)
  await expect(rows(phone).first()).toBeVisible()
})

test('a paid lecture is booked once it is paid for', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(`${LECTURE}?id=${PAID}&goodsId=7000${PAID}`)
  // Two quick clicks must open one checkout. A second one would lie in the history and keep the
  // step back from the result from reaching the lecture.
  await phone.front.getByRole('button', { name: '立即预约' }).dblclick()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('合计')).toContainText('369')
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await page.goBack()
  await phone.expectPage(LECTURE)
  await expect(phone.front.getByText('还未到签到时间')).toBeVisible()
})

test('what can’t be bought in the app says so, and nothing is ordered', async ({ page, phone }) => {
  const orders: string[] = []
  // Listens from the start, so the empty list at the end speaks for both visits.
  page.on('request', (request) => request.url().endsWith('/preOrderApi') && orders.push(request.url()))
  await phone.signInAs('learner')
  // Without a goodsId there is nothing to pay for in the app, and the button leads to the contact
  // instead.
  await phone.open(`${LECTURE}?id=${PAID}`)
  await phone.press('立即预约')
  await expect(card(phone)).toContainText('客服微信')
  await card(phone).getByRole('button', { name: '关闭' }).click()

  // message is empty and the reason stands in msg, so the text shown has to be taken from there.
  await page.route('**/store/getProductDetail?*', (route) => route.fulfill({ json: { code: 500, message: '', msg: '商品已下架' } }))
  await phone.open(`${LECTURE}?id=${PAID}&goodsId=7000${PAID}`)
  await phone.press('立即预约')
  await expect(page.getByText('商品已下架')).toBeVisible()
  expect(orders).toEqual([])
})

test('a branch that sells nothing online says so', async ({ page, phone }) => {
  await phone.signInAs('branches')
  await phone.store({ orgDeptId: 901, lockOrgId: 901 })
  await phone.open(`${LECTURE}?id=150221&goodsId=7000150221`)
  await phone.press('立即预约')
  await expect(page.getByText('该机构暂未开通线上支付服务')).toBeVisible()
  await phone.expectPage(LECTURE)
})

test('who has booked the lecture that runs signs in, writes, reads the handouts and signs out', async ({ page, phone }) => {
  await phone.signInAs('attendee')
  await phone.open(`${LECTURE}?id=${RUNNING}`)
  // The answer to signing in is lost, yet the page must report success and go on to offer 离场退签.
  await phone.loseAnswer('**/lecture/signIn')
  await phone.press('立即签到')
  await expect(page.getByText('签到成功')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '离场退签' })).toBeVisible()

  // Comments and notes each have a text field, so a field is sought within the section whose
  // heading matches exactly.
  const block = (title: string) => phone.front.locator('section', { has: page.getByRole('heading', { name: title, exact: true }) })
  const comment = block('评价').getByRole('textbox')
  // Others comment on it too.
  const words = `现场答疑很管用（${Date.now()}）`
  // The checks come in turn: first the missing words, then the missing stars. Nothing is published
  // before both are given.
  await phone.press('发布评价')
  await expect(page.getByText('请输入你的评论内容')).toBeVisible()
  await comment.fill(words)
  await phone.press('发布评价')
  await expect(page.getByText('请选择评星')).toBeVisible()
  await block('评价').getByRole('radio', { name: '4星' }).check()
  // An impatient finger, which comes back once the field is empty again.
  await phone.front.getByRole('button', { name: '发布评价' }).click({ clickCount: 2, delay: 150 })
  await expect(page.getByText('发布成功')).toBeVisible()
  // Had the double click published twice, two articles would match here and the check would fail
  // on the ambiguity.
  await expect(block('评价').locator('article', { hasText: words }).getByRole('img', { name: '4星' })).toBeVisible()
  await expect(comment).toHaveValue('')
  await comment.fill(words)
  await block('评价').getByRole('radio', { name: '5星' }).check()
  await phone.press('发布评价')
  await expect(page.getByText('您已评价过该课程')).toBeVisible()
  // A published comment empties the field, a refused one leaves the words in it.
  await expect(comment).toHaveValue(words)

  await block('笔记').getByRole('textbox').fill('回去重做第三题')
  await phone.press('难点笔记')
  // The school has it, but its answer gets lost.
  await page.route('**/courseNotes/add', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await phone.press('发布笔记')
  // The app saw its request fail, but the note must be listed exactly once and the field emptied,
  // as after a success.
  await expect(block('笔记').locator('article')).toHaveCount(1)
  await expect(block('笔记').locator('article')).toContainText('难点笔记')
  await expect(block('笔记').getByRole('textbox')).toHaveValue('')

  await phone.press('下载讲义')
  const sheet = page.getByRole('dialog', { name: '本套讲义包含以下3个资料' })
  const file = (name: string) => sheet.getByRole('listitem').filter({ hasText: name })
  const counted: string[] = []
  page.on('request', (request) => request.url().includes('updateDownNum') && counted.push(request.url()))
  // It is fetched once, and opens from the phone from then on.
  for (const _ of [1, 2]) {
    // The wait is set before the click, since a download that starts at once would otherwise be
    // missed.
    const opened = page.waitForEvent('download')
    await file('随堂练习').getByRole('button', { name: '查看' }).click()
    expect((await opened).suggestedFilename()).toBe('exercises.docx')
  }
  await expect.poll(() => counted.length).toBe(1)
  // Reads the number behind 下载：, so 下载：12 gives 12. Only growth is asked for, which holds even if
  // others download in the meantime.
  const downloads = async () => Number(/下载：(\d+)/.exec(await file('框架与重点').innerText())![1])
  const before = await downloads()
  await file('框架与重点').getByRole('button', { name: '查看' }).click()
  await expect.poll(downloads).toBeGreaterThan(before)
  await sheet.getByRole('button', { name: '关闭' }).click()
  // At the door nobody waits for the rest of the page to hear it.
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Holds back the lecture's own data, so 签退成功 has to appear while that reload still hangs. After
  // answer() the page must catch up and show 已退签.
  await page.route('**/course/info?*', (route) => held.then(() => route.continue()))
  await phone.press('离场退签')
  await expect(page.getByText('签退成功')).toBeVisible()
  answer()
  await expect(phone.front.getByText('已退签')).toBeVisible()
})

test('on a slow line one tap too many at the door doesn’t sign out who has just signed in', async ({ page, phone }) => {
  await phone.signInAs('attendee')
  await phone.open(`${LECTURE}?id=${RUNNING}`)
  // The place is measured while 立即签到 stands there. The later taps go to the same point, where the
  // button for leaving appears.
  const box = (await phone.front.getByRole('button', { name: '立即签到' }).boundingBox())!
  const finger = [box.x + box.width / 2, box.y + box.height / 2] as const
  const types: unknown[] = []
  let answer = (): void => undefined
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Notes the type that each request carries before holding it, so a tap that gets through by
  // mistake shows up as a second entry in types.
  await page.route('**/lecture/signIn', async (route) => {
    types.push(route.request().postDataJSON().type)
    await held
    await route.continue()
  })
  await page.touchscreen.tap(...finger)
  await page.waitForTimeout(1000)
  answer()
  // Looks at the text in every frame, so the second tap falls right after the button has changed,
  // when a finger already on its way would land.
  await page.waitForFunction(() => document.body.innerText.includes('离场退签'), undefined, { polling: 'raf' })
  await page.touchscreen.tap(...finger)
  // Gives a wrongly sent request time to show up before types is compared. The next tap, made
  // after this pause, is meant and must count.
  await page.waitForTimeout(600)
  expect(types).toEqual([1])
  // Who has seen it leaves with it.
  await page.touchscreen.tap(...finger)
  await expect(phone.front.getByText('已退签')).toBeVisible()
})

test('the handouts of a lecture are for who has booked it', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${LECTURE}?id=${RUNNING}`)
  // Waits for the loaded lecture first; on a page still empty, the absence of 发布问题 would prove
  // nothing.
  await expect(phone.front.getByText('正在进行')).toBeVisible()
  await expect(phone.front.getByText('发布问题')).toBeHidden()
  await phone.press('下载讲义')
  await page.getByRole('dialog').getByRole('button', { name: '查看' }).first().click()
  await expect(page.getByText('您当前未购买该课程，请购买课程再查看讲义哦')).toBeVisible()
})

test('a lecture that can’t be loaded has no button', async ({ page, phone }) => {
  await page.route('**/course/info?*', (route) => route.fulfill({ json: { code: 500, msg: '课程服务维护中' } }))
  await phone.open(`${LECTURE}?id=${PAID}`)
  await expect(phone.front.getByText('课程服务维护中')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '立即预约' })).toHaveCount(0)
  // The refusal is lifted before 重新加载 is pressed, so the second attempt gets the real answer and
  // the button appears.
  await page.unroute('**/course/info?*')
  await phone.press('重新加载')
  await expect(phone.front.getByRole('button', { name: '立即预约' })).toBeVisible()
})
