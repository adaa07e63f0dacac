/*
 * Walks a browser through two kinds of certificate: the proof of study hours, which is applied for
 * in a form and drawn as a picture, and the yearly certificate that comes with a passed training
 * exam. The proof tests sign in as one person and go from the form to the proof page, and back
 * when something is lacking. The training tests start with openTraining, which returns the account
 * and the stored user for later steps, and then find their articles by text with entry. Failures
 * are made with routes and with the network switched off, so these have to be in place before the
 * step that sends the request.
 */
import { readFile } from 'node:fs/promises'
import { handIn, question } from './attempts'
import { expect, late, Phone, test } from './phone'

const REPORTS = '/packages/exam/reportList/reportList'
const FORM = '/packages/course/views/applyCertificate/applyCertificate'
const PROOF = '/packages/course/views/createCertificate/createCertificate'

/**
 * The text is matched as a part, so a longer message that contains it is found as well.
 */
const message = (phone: Phone, text: string) => phone.page.getByRole('status').filter({ hasText: text })
const apply = (phone: Phone) => phone.front.getByRole('button', { name: '确认申请' })

test('a proof of the hours: checked, drawn, saved, and then gone from the phone', async ({ page, phone }) => {
  await phone.signInAs('proven')
  await phone.open(REPORTS)
  await phone.press('申请学时证明')
  await phone.expectPage(FORM)
  // An array checks the number and the order of the lines too: one subject passed, one failed, two
  // without a result.
  await expect(phone.front.getByText('考试情况：')).toHaveText(['考试情况：合格', '考试情况：不合格', '考试情况：无', '考试情况：无'])
  const number = phone.front.getByLabel('电话号码')
  const card = phone.front.getByLabel('身份证')
  await expect(card).toHaveValue('430104199003072416')
  // Both fields are now wrong, and the number is complained about first. It has its eleven digits
  // but begins with 129; the same digits beginning with 199 pass further down, so length alone
  // doesn't decide. The card has 16 characters instead of 18.
  await number.fill('12900000042')
  await card.fill('4301041990030724')
  await apply(phone).click()
  await expect(message(phone, '输入的手机号格式不正确')).toBeVisible()
  await number.fill('19900000042')
  await apply(phone).click()
  await expect(message(phone, '输入的身份证格式不正确')).toBeVisible()
  // Emptying the field also leaves the focus in it, which insertText needs, as it writes to
  // whatever has the focus. The text arrives in one piece, as when pasted: 21 characters, of which
  // 18 remain once the three spaces are dropped and the x is made a capital.
  await card.fill('')
  await page.keyboard.insertText(' 430104 19900307 241x')
  await expect(card).toHaveValue('43010419900307241X')
  await apply(phone).click()

  await phone.expectPage(PROOF)
  await expect(phone.front.getByRole('img', { name: '一级建造师学时证明' })).toBeVisible()
  // The proof has to come back after a reload, so what was typed must outlive the page for as long
  // as the proof is open.
  await page.reload()
  await expect(phone.front.getByRole('img', { name: '一级建造师学时证明' })).toBeVisible()
  // The wait begins before the press and is awaited later; begun afterwards it could miss the
  // download.
  const download = page.waitForEvent('download')
  await phone.press('下载证明')
  await expect(message(phone, '保存相册成功')).toBeVisible()
  // A picture, drawn large enough for print.
  const file = await readFile(await (await download).path(), 'base64')
  // The picture is measured in the page, because Node has no Image. It travels as base64, since
  // evaluate takes only values that can be serialised, and decode() is awaited because the width
  // isn't known earlier.
  const width = await page.evaluate(async (picture) => {
    const image = Object.assign(new Image(), { src: `data:image/jpeg;base64,${picture}` })
    await image.decode()
    return image.width
  }, file)
  expect(width).toBe(1125)

  await page.goBack()
  await phone.expectPage(FORM)
  await expect(card).toHaveValue('43010419900307241X')
  // The form still shows the card number, but neither storage holds it any more once the proof has
  // been left.
  expect(await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))).not.toContain('43010419900307241X')
  // With the application forgotten there is nothing to draw from, so the proof page leads to the
  // form.
  await phone.open(PROOF)
  await phone.expectPage(FORM)
})

// The exam's name is part of the title below, which keeps the titles apart: Playwright refuses two
// tests of the same title in a file. The count is the number of subjects whose hours the form
// lists.
for (const { exam, id, subject, count } of [
  { exam: '注册安全工程师', id: 1103, subject: 11031, count: 4 },
  { exam: '汉语言文学', id: 8431101, subject: 4311011, count: 5 },
])
  test(`who comes from a package applies for the hours of its exam, whichever is their own: ${exam}`, async ({ phone }) => {
    await phone.signInAs('proven')
    await phone.open(`${REPORTS}?curSubjectId=${subject}&componentSpecialtyId=${id}`)
    await phone.press('申请学时证明')
    await expect(phone.front.getByRole('button', { name: exam })).toBeVisible()
    await expect(phone.front.getByText('完成学时：')).toHaveCount(count)
  })

test('a proof that was left open tells nobody about who has signed out', async ({ page, phone }) => {
  await phone.signInAs('proven')
  await phone.open(FORM)
  await expect(phone.front.getByLabel('姓名')).toHaveValue('纪行')
  await expect(phone.front.getByText('完成学时：').first()).toBeVisible()
  await apply(phone).click()
  await phone.expectPage(PROOF)
  await phone.open('/packages/shop/pages/users/user_info/index')
  await phone.press('退出登录')
  await phone.answer('确定')
  // Polled, because the storage may be cleared a moment after the answer. The number looked for is
  // the one that the form fills in for this person.
  await expect.poll(() => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))).not.toContain('430104199003072416')
})

test('no proof without hours: they can be asked for again, and what was typed stays', async ({ page, phone }) => {
  await phone.signInAs('proven')
  // Kept in a constant because unroute finds a route by the same function; an equal one written
  // out again would leave the route in place.
  const isHours = (url: URL): boolean => url.pathname.endsWith('/selectProofLearning')
  // The HTTP status stays 200 and the failure stands in the body alone, so the app has to read the
  // code there.
  await page.route(isHours, (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await phone.open(FORM)
  await expect(phone.front.getByLabel('姓名')).toHaveValue('纪行')
  await phone.front.getByLabel('姓名').fill('纪小行')
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  await apply(phone).click()
  await phone.expectPage(FORM)
  await page.unroute(isHours)
  // Loading again may fetch the hours but mustn't fill in the person afresh: the name would fall
  // back from 纪小行 to 纪行.
  await phone.press('重新加载')
  await expect(phone.front.getByText('完成学时：').first()).toBeVisible()
  await expect(phone.front.getByLabel('姓名')).toHaveValue('纪小行')
  // Nor does one without a name.
  await phone.front.getByLabel('姓名').fill('  ')
  await apply(phone).click()
  await phone.expectPage(FORM)
  await phone.front.getByLabel('姓名').fill('纪小行')
  // Nor of what the school refuses.
  await phone.once('**/updateProofLearningMemberInfo', (route) => route.fulfill({ json: { code: 500, msg: '姓名与身份证不符' } }))
  await apply(phone).click()
  await expect(page.getByText('姓名与身份证不符')).toBeVisible()
  await phone.expectPage(FORM)
  await apply(phone).click()
  await phone.expectPage(PROOF)
})

/** At a school for the yearly training of professionals, whose people use an edition of their own. */
async function openTraining(phone: Phone) {
  const { account } = await phone.personLike('trainee')
  await phone.store({ startFlag: true, protrolFlag: true })
  await phone.page.goto(`/demo/people/${account}`)
  await phone.press('学习')
  await phone.press('我的考试')
  // The user is read from the phone's storage after this wait; read earlier, it might lack the
  // userId that the caller needs.
  await phone.untilSignedIn()
  return { account, ...(await phone.stored('userInfo')) as { userId: number } }
}

/**
 * May match several articles, for it looks at their whole text. Callers narrow it with first() or
 * check the count.
 */
const entry = (phone: Phone, name: string) => phone.front.locator('article', { hasText: name })

test('an exam of the yearly training is sat and passed, and has its certificate', async ({ page, phone }) => {
  await openTraining(phone)
  // That of this year waits for an exam that is passed.
  await expect(entry(phone, '学时证书')).toHaveCount(1)
  await phone.press('待考试')
  // A locator is looked up anew at each use, so this one still works after the way back from the
  // exam.
  const due = entry(phone, '人工智能与数字素养').first()
  await due.getByRole('button', { name: '开始考试' }).click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  for (const answer of [/^C/, /^A/, /^B/]) {
    await question(phone).getByRole('radio', { name: answer }).click()
    await phone.press('下一题')
  }
  // Who has left it goes on where they were.
  await page.goBack()
  await phone.answer('否')
  await due.getByRole('button', { name: '开始考试' }).click()
  await phone.expectPage('/packages/exam/begin/examBegin')
  // The paper reopens at the question answered last, the third with its B, though the phone had
  // already moved on. One more step leads to the fourth.
  await expect(question(phone).getByRole('radio', { name: /^B/ })).toBeChecked()
  await phone.press('下一题')
  await question(phone).getByRole('radio').first().click()
  await handIn(phone)
  await phone.expectPage('/packages/exam/report/report')
  await page.goBack()
  await phone.expectPage('/views/study/study')
  await phone.press('已合格')
  await expect(entry(phone, '人工智能与数字素养')).toHaveCount(2)
  // Before the exam there was one certificate; passing has added the second.
  await expect(entry(phone, '学时证书')).toHaveCount(2)
  await entry(phone, '人工智能与数字素养').first().getByRole('button', { name: '查看证书' }).click()
  await expect(page.locator('.van-image-preview img')).toHaveJSProperty('complete', true)
  // A broken picture counts as complete, too. Only a width above zero shows that it has really
  // been loaded.
  await expect.poll(() => page.locator('.van-image-preview img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  // Who has failed may try again.
  await page.keyboard.press('Escape')
  await phone.press('未合格')
  await phone.press('重新考试')
  await phone.expectPage('/packages/exam/begin/examBegin')
})

test('an exam of the training that was handed in without a network doesn’t begin anew', async ({ context, phone }) => {
  await openTraining(phone)
  const exam = entry(phone, '人工智能与数字素养').first()
  await exam.getByRole('button', { name: '开始考试' }).click()
  await question(phone).getByRole('radio').first().click()
  // Cut off only now, since the paper had to be fetched first.
  await context.setOffline(true)
  await handIn(phone)
  await phone.front.getByRole('status').getByRole('button', { name: '返回' }).click({ timeout: 10_000 })
  // Tapped while still offline: the attempt that waits to be sent mustn't be replaced by a new
  // one. With the network back it is marked as failed, and its paper can be looked at.
  await exam.getByRole('button', { name: '开始考试' }).click()
  await context.setOffline(false)
  await expect(exam.getByText('未合格')).toBeVisible({ timeout: 15_000 })
  await expect(exam.getByRole('button', { name: '查看试卷' })).toBeEnabled()
  await phone.expectPage('/views/study/study')
})

test('the list that was chosen stays, also when the answer that tells who the learner is comes later', async ({ page, phone }) => {
  // Set before openTraining, because signing in there already asks for the user.
  await page.route('**/front/user', late(1500))
  await openTraining(phone)
  await expect(entry(phone, '学时证书')).toHaveCount(1)
})

test('an exam that comes without its paper says so', async ({ page, phone }) => {
  await openTraining(phone)
  // A success without content: the code is 200, so the app can notice the lack only by looking at
  // the data.
  await page.route(/getPaperInfo/, (route) => route.fulfill({ json: { code: 200, data: null } }))
  await phone.front.getByRole('button', { name: '开始考试' }).first().click()
  await expect(message(phone, '网络异常请重试！')).toBeVisible()
})

test('the certificate of a year is saved, and its courses are those that a link shows to who has no login', async ({ page, phone, browser, baseURL }) => {
  const { account, userId } = await openTraining(phone)
  const year = phone.front.locator('article', { hasText: '学时证书' }).first()
  await phone.once('**/static/certificates/**', (route) => route.abort())
  await year.getByRole('button', { name: '证书打印' }).click()
  await phone.press('重新加载')
  await expect(phone.front.getByRole('img', { name: /学时证书/ })).toBeVisible()
  const download = page.waitForEvent('download')
  await phone.press('保存相册')
  await download
  await expect(message(phone, '保存相册成功！')).toBeVisible()
  // The picture is still on the screen, yet saving it needs the network.
  await page.context().setOffline(true)
  await phone.press('保存相册')
  await expect(message(phone, '下载失败')).toBeVisible()
  await page.context().setOffline(false)
  await page.goBack()
  await year.getByRole('button', { name: '学习清单' }).click()
  // Also the wait for the list, as allInnerTexts below takes what is there at once and would
  // return an empty array from a page still loading.
  await expect(phone.front.getByText('【公需课-8学时】')).toBeVisible()
  const courses = await phone.front.locator('.fact-list div:first-child dd').allInnerTexts()

  // A context of its own shares neither cookies nor storage with the phone, so this visitor has no
  // login.
  const stranger = await (await browser.newContext({ baseURL })).newPage()
  await new Phone(stranger).openDesk()
  const link = await stranger.getByRole('link', { name: `${account}的` }).first().getAttribute('href')
  await stranger.goto(link!)
  await expect(stranger.locator('tbody td:first-child')).toHaveText(courses)
  await expect(stranger.locator('tfoot')).toContainText('8')
  await expect(stranger.getByText('沐岚')).toBeVisible()
  await stranger.goto(link!.replace(/memberId=.*/, `memberId=${userId}`))
  // Waited for before the name is looked for, since a count of zero would also hold on a page that
  // has shown nothing yet.
  await expect(stranger.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(stranger.getByText('沐岚')).toHaveCount(0)
  await stranger.context().close()
})

test('who has no exam yet chooses one before they can apply', async ({ phone }) => {
  await phone.signInAs('proven')
  await phone.store({ orgDeptId: 300, lockOrgId: 300 })
  await phone.open(FORM)
  // Once this button is there the form has been drawn, and the missing 确认申请 below means something.
  await expect(phone.front.getByRole('button', { name: '选择意向考试' })).toBeVisible()
  await expect(apply(phone)).toHaveCount(0)
})
