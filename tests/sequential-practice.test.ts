/*
 * Practises a subject in order and checks when the app goes on with an attempt, begins a new one
 * or refuses. The tests read progress from three places: the figures on the order page, the place
 * on the answer card and the ids in the address. Major and subject are put into the phone's store
 * before the page is opened. Where the school's settings matter, their answer is changed, aborted
 * or held back, to fix what the page knows at a given moment.
 */
import type { Locator } from '@playwright/test'
import { card, dialog, question } from './attempts'
import { expect, test, type Phone } from './phone'

const ORDER = '/packages/exam/order/order'
const ANSWERING = '/packages/exam/begin/examBegin'

/**
 * Read from the address at the moment of the call, so a result that is kept, like `begun`, still
 * tells of the earlier page. A name that is missing gives undefined.
 */
const query = ({ page }: Phone): Record<string, string | undefined> => Object.fromEntries(new URL(page.url()).searchParams)
/**
 * Finds the value beside a label: in the `div` that contains the label, the `dd`.
 */
const figure = (phone: Phone, label: string): Locator => phone.front.locator('dl div').filter({ hasText: label }).locator('dd')

test('without the benefit the membership notice shows, whichever way a learner takes', async ({ page, phone }) => {
  await phone.signInAs('bookkeeper')
  await phone.store({ curMajorId: 2 })
  await phone.open(ORDER)
  for (const way of ['继续练习', '精简试题', '随机组题']) {
    await phone.press(way)
    // The notice is closed before the next way is tried, so each way has to bring it up by itself.
    await expect(dialog(phone)).toContainText('您的题库会员 暂无此服务')
    await dialog(phone).getByRole('button', { name: '关闭' }).click()
  }
  await phone.press('继续练习')
  await dialog(phone).getByRole('button', { name: '立即升级' }).click()
  await phone.expectPage('/packages/exam/vip/vip')
  await page.goBack()
  await phone.expectPage(ORDER)
})

test('practice in order goes on where it was left until its record is cleared', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.store({ curMajorId: 1101, curSubjectId: 11013 })
  await phone.open(ORDER)
  await phone.press('开始练习')
  await phone.expectPage(ANSWERING)
  // Kept for later: the same `answerId` will prove that an attempt goes on, and `paperKnowId` that
  // other ways lead to other papers.
  const begun = query(phone)
  // Answers questions 1 to 5 and moves on after each, so the sixth is on the screen when the
  // learner leaves. The record counts 5, and going on begins at 5/, the last one answered.
  for (let place = 1; place <= 5; place++) {
    await expect(card(phone)).toContainText(`${place}/`)
    await question(phone).getByRole('radio').first().click()
    await phone.press('下一题')
  }
  await page.goBack()
  await expect(figure(phone, '已做题')).toHaveText('5')

  // What can't be told apart from no record at all begins nothing.
  await phone.once('**/getLastExamHis/**', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.press('继续练习')
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await phone.expectPage(ORDER)
  // The failure was for one call. The same button now finds the record and opens the attempt begun
  // above, not a new one.
  await phone.press('继续练习')
  await expect(card(phone)).toContainText('5/')
  expect(query(phone).answerId).toBe(begun.answerId)
  await page.goBack()

  await phone.press('清除做题记录')
  await expect(page.getByText('已清除做题记录！')).toBeVisible()
  await expect(figure(phone, '已做题')).toHaveText('0')
  await expect(phone.front.getByRole('button', { name: '清除做题记录' })).toBeHidden()
  await phone.press('开始练习')
  await expect(card(phone)).toContainText('1/')
  await page.goBack()

  // A set keeps equal ids once, so a size of 3 means that the two other ways led to papers
  // different from the first and from one another.
  const papers = new Set([begun.paperKnowId])
  for (const [way, paperType] of [['精简试题', '103'], ['随机组题', '104']] as const) {
    await phone.press(way)
    await expect(card(phone)).toContainText('1/')
    expect(query(phone).paperType).toBe(paperType)
    papers.add(query(phone).paperKnowId)
    await page.goBack()
  }
  expect(papers.size).toBe(3)
  await expect(figure(phone, '已做题')).toHaveText('0')
})

test('a school whose app is being reviewed shows no paper, and doesn’t say that there is none', async ({ page, phone }) => {
  await page.route('**/org/getOrgInfo?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // The version is the one that the phone is given below, 100, and the school is set not to
    // show. The rest of its settings stays as the service sent it.
    Object.assign(answer.data.orgConfig, { isOrgShow: '0', version: '100' })
    await route.fulfill({ response, json: answer })
  })
  await phone.store({ phone: { versionCode: 100 } })
  await phone.signInAs('owner')
  // The wait begins before the page is opened, so a quick answer isn't missed. A button that is
  // hidden proves little until the settings have come.
  const settings = page.waitForResponse('**/org/getOrgInfo?*')
  await phone.open(ORDER)
  await settings
  await expect(phone.front.getByRole('heading', { name: '...' })).toBeVisible()
  await expect(figure(phone, '未做题')).toHaveText('0')
  await expect(phone.front.getByRole('button', { name: '开始练习' })).toBeHidden()
})

test('a learner with answers is never told that there are none: the page waits for the school’s settings', async ({ page, phone }) => {
  await phone.signInAs('bookkeeper')
  await phone.store({ curMajorId: 2 })
  await phone.open(ORDER)
  await expect(figure(phone, '已做题')).not.toHaveText('0')
  let isDown = true
  // The executor of the promise runs at once and puts its `resolve` here, so `arrive` can let the
  // held calls go later.
  let arrive = (): void => undefined
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  // `isDown` is looked at anew for each call: at first it is aborted, later it waits for `arrive`
  // and then goes to the service.
  await page.route('**/org/getOrgInfo?*', (route) => (isDown ? route.abort() : arrived.then(() => route.continue())))
  await page.reload()
  await expect(phone.front.getByText('加载失败')).toBeVisible()
  await expect(phone.front.getByText('人做过')).toHaveCount(0)
  // The app also asks by itself: nothing comes before the tap.
  isDown = false
  await phone.press('重新加载')
  // Let go after the tap, so that the page has to wait for the settings once more before it shows
  // a figure.
  arrive()
  await expect(figure(phone, '已做题')).not.toHaveText('0')
})

test('from a package that a learner has bought it takes no membership', async ({ phone }) => {
  await phone.signInAs('daily')
  await phone.store({ curMajorId: 1104 })
  // The phone's major is 1104, while the address names 1101 and a subject of it. The paper has to
  // follow the address.
  await phone.open(`${ORDER}?curSubjectId=11011&curSubjectName=工程经济&componentSpecialtyId=1101&isFromCourseInfo=1`)
  await expect(phone.front.getByText('《建设工程经济》顺序练习')).toBeVisible()
  await phone.press('开始练习')
  await expect(card(phone)).toContainText('1/300')
  await expect(question(phone).getByRole('radio').first()).toBeVisible()
})
