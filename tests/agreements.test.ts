/*
 * Drives the app in a browser through the signing of course agreements and through applications to
 * study an expired course anew. The shared helpers lead from a course to the form and stop there,
 * with the name and mobile number filled in; a test then adds the identity number and submits.
 * Route handlers hold back, drop, trim or repeat answers of the school, so a test decides which
 * page is open when an answer arrives. The order of steps matters: a handler has to stand before
 * the request it is meant for, and going back relies on the pages opened before.
 */
import type { Locator } from '@playwright/test'
import type { Who } from '../demo/data/members'
import { addPictures } from './forms'
import { film, lesson } from './lessons'
import { expect, late, newNumber, test, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT } from './shopping'

const STUDY = '/views/study/study'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const AGREEMENTS = '/packages/me/views/agreement'
const LIST = `${AGREEMENTS}/agreement`
const FORM = `${AGREEMENTS}/writeinfo/writeinfo`
const SIGNED = `${AGREEMENTS}/signSuc/signSuc`

const COURSE = '《建设工程造价案例分析》历年真题解析班'

/**
 * Matches by part of the text, so a shortened title does as well, provided that just one entry on
 * the page contains it: Playwright refuses to act on a locator with several matches.
 */
const entry = ({ front }: Phone, course: string): Locator => front.getByRole('article').filter({ hasText: course })
const courseCard = ({ front }: Phone, course: string): Locator => front.locator('.my-course-card').filter({ hasText: course })

async function openAs(phone: Phone, who: Who, address: string): Promise<void> {
  await phone.signInAs(who)
  await phone.open(address)
}

/** From the course that waits for it to the form for the signer. */
async function acceptAgreement(phone: Phone): Promise<void> {
  // Starting at the course list puts that page at the bottom of the history; tests that go back
  // from the form or from the signed page count on it.
  await openAs(phone, 'daily', STUDY)
  await courseCard(phone, COURSE).click()
  await acceptListed(phone)
}

/**
 * Needs the list of agreements to be open or about to open. It ends on the form without an
 * identity number and without submitting, so the caller chooses the number and can set up routes
 * first.
 */
async function acceptListed(phone: Phone): Promise<void> {
  await phone.expectPage(LIST)
  await entry(phone, COURSE).getByRole('button', { name: '去签署' }).click()
  // Waits for a clause of the contract, so that the agreement is accepted only after its text has
  // come.
  await expect(phone.front.getByRole('heading', { name: '第三条' })).toBeVisible()
  await phone.press('我已阅读并同意')
  await phone.expectPage(FORM)
  // A very long name is used on purpose of the layout: it has to show in full on the signed page,
  // and sealedOver tells whether part of it ends up beneath the seal.
  await phone.front.getByLabel('真实姓名').fill('阿卜杜热合曼·买买提吐尔逊·艾合买提江')
  await phone.front.getByLabel('联系方式').fill('13800001111')
}

/** What can't be read for the seal on it. */
const sealedOver = ({ front }: Phone): Promise<(string | null)[]> =>
  front.locator('.agreement-seal').evaluate((seal: HTMLElement) => {
    // The middle of the bounding box stays the middle of the seal even when the seal is rotated.
    // The box itself grows with a rotation, which is why the radius below comes from offsetWidth,
    // which ignores transforms.
    const { x, y, width, height } = seal.getBoundingClientRect()
    const [middle, centre] = [x + width / 2, y + height / 2]
    // Measures from the seal's centre to the nearest point of a rectangle; a direction in which
    // the centre lies within the rectangle adds 0. With a seal 100 wide centred at (200, 100),
    // text from x 230 to 300 and y 90 to 110 is 30 away, less than 50, so it counts as covered.
    const isUnder = ({ left, right, top, bottom }: DOMRect): boolean =>
      Math.hypot(Math.max(left - middle, 0, middle - right), Math.max(top - centre, 0, centre - bottom)) < seal.offsetWidth / 2
    // One range serves all values, since selectNodeContents replaces its former bounds. Its
    // rectangles follow the lines of text, whereas the box of the dd would include the blank space
    // beside them.
    const words = document.createRange()
    return [...seal.parentElement!.querySelectorAll('dd')].flatMap((value) => {
      words.selectNodeContents(value)
      // An empty array vanishes in flatMap, so the result holds just the covered texts, and an
      // empty result means that everything can be read.
      return [...words.getClientRects()].some(isUnder) ? value.textContent : []
    })
  })

test('a course opens as soon as its agreement is signed, which needs a number that can be one', async ({ page, phone }) => {
  await acceptAgreement(phone)
  // The date within this number is 1992-13-04, and there is no month 13, so the form has to stay
  // and say so.
  await phone.front.getByLabel('身份证号').fill('430104199213041234')
  await phone.press('提交')
  await expect(page.getByText('请输入正确的身份证号码')).toBeVisible()
  // Here the date is 1992-12-04. The blanks around the number and the small x at its end mustn't
  // keep it from being accepted.
  await phone.front.getByLabel('身份证号').fill(' 43010419921204123x ')
  await phone.press('提交')

  await phone.expectPage(SIGNED)
  await expect(phone.front.getByText('签署成功！')).toBeVisible()
  await expect(phone.front.getByText('43010419921204123x')).toBeVisible()
  // Personal data must stay out of the address: the patterns are the beginnings of the identity
  // and mobile numbers and the encoded last character of the name.
  expect(page.url()).not.toMatch(/4301|1380|%E6%B1%9F/)
  await phone.press('开始学习')
  await phone.expectPage(PLAY)
  // Set up only now, so the first visit to the course list was untouched and just the later
  // requests for the member's courses go through this handler.
  await page.route('**/getMyCourse?*', late(3000))
  // The form is missing from this row on purpose: once it is signed, going back leads from the
  // signed page straight to the list, not to a form that could be sent again.
  for (const path of [SIGNED, LIST, STUDY]) {
    await page.goBack()
    await phone.expectPage(path)
  }
  // The same click led to the agreements at the start of the test; now it must open the player.
  await courseCard(phone, COURSE).click()
  await phone.expectPage(PLAY)
})

const reminder = ({ front }: Phone): Locator => front.getByRole('dialog', { name: '系统提示' }).filter({ hasText: '签署课程协议' })

test('however a course is opened, its agreement comes first; then the lesson plays that was meant', async ({ page, phone }) => {
  const { account } = await phone.personLike('daily')
  // The lesson's address is opened before logging in, so both the course and the moduleId have to
  // survive the login and the signing. The last check of this part looks for that lesson.
  await phone.open(`${PLAY}?id=110430&moduleId=11043004`)
  await phone.logIn(account)
  await reminder(phone).getByRole('button').click()
  await phone.expectPage(LIST)
  // Leaving the list unsigned and reloading must not get round the agreement: the reminder has to
  // come again.
  await page.goBack()
  await page.reload()
  await reminder(phone).getByRole('button').click()
  await acceptListed(phone)
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  await phone.press('提交')
  await phone.expectPage(SIGNED)
  // One step leads from the signed page to the list, the next to the player that was opened first.
  await page.goBack()
  await page.goBack()
  await phone.expectPage(PLAY)
  await expect(reminder(phone)).toHaveCount(0)
  await phone.press('播放')
  await expect(film(phone)).toBeVisible()
  await expect(phone.front.locator('.lesson-row[aria-current=true]')).toContainText('重点内容逐条讲（上）')

  // A class of a package whose contract waits.
  await phone.signInAs('unsigned')
  // The class is addressed with and without its package, and then the package by its own page. The
  // canplay=1 in two of the addresses doesn't spare the member the reminder.
  for (const address of [`${PLAY}?id=130103&mealId=130102&canplay=1`, `${PLAY}?id=130103&canplay=1`, '/packages/course/views/courseInfo/courseInfo?id=130102']) {
    await phone.open(address)
    await phone.expectPage(PLAY)
    await expect(reminder(phone)).toBeVisible()
  }
})

test('an agreement is offered as soon as its course is paid, and asked for by the course’s page', async ({ page, phone }) => {
  await openAs(phone, 'buyer', '/packages/course/views/courseInfo/courseInfo?id=110130')
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await phone.press('签署课程协议')
  await phone.expectPage(LIST)
  await expect(entry(phone, '历年真题解析班')).toBeVisible()
  // The first step back leaves the list of agreements, the second the result of the payment. The
  // page reached then has to offer the way to the lessons.
  await page.goBack()
  await page.goBack()
  await phone.press('去学习')
  await phone.expectPage(LIST)
  await page.goBack()
  await phone.front.getByRole('button', { name: '目录' }).click()
  // A single lesson in the catalogue is one more way into the course, and it leads to the
  // agreement as well while that is unsigned.
  await lesson(phone, '典型例题带练').first().click()
  await phone.expectPage(LIST)
})

test('who has paid for a course without an agreement isn’t sent to sign for another one', async ({ page, phone }) => {
  await openAs(phone, 'signer', '/packages/course/views/courseInfo/courseInfo?id=140131')
  await phone.press('立即报名')
  await phone.expectPage(CHECKOUT)
  await phone.press('立即结算')
  // The wait begins before the payment, since an answer that came sooner than the wait would be
  // missed.
  const courses = page.waitForResponse('**/member/getMyCourse?*')
  await inWallet(phone, '支付')
  await phone.expectPage(RESULT)
  await courses
  await expect(phone.front.getByRole('heading', { name: '支付成功' })).toBeVisible()
  // A button that hasn't been drawn yet is hidden too, so the last check would pass too early. The
  // courses' answer, the heading and this short pause give a wrong button the time to appear.
  await page.waitForTimeout(300)
  await expect(phone.front.getByRole('button', { name: '签署课程协议' })).toBeHidden()
})

test('a signature whose answer got lost counts, once', async ({ page, phone }) => {
  await acceptAgreement(phone)
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  let sent = 0
  await page.route('**/agreement/signAgreement?*', async (route) => {
    // The first request sees 0 and goes on below, where fetch lets the school receive the
    // signature and abort tells the page that the network failed. A later one sees 1 or more and
    // passes normally.
    if (sent++) return route.continue()
    await route.fetch()
    return route.abort()
  })
  await phone.press('提交')
  await phone.expectPage(SIGNED)
  // The button was pressed once, so the second request is the app's own repetition.
  expect(sent).toBe(2)
  await expect(phone.front.getByText('艾合买提江')).toBeVisible()
  expect(await sealedOver(phone)).toEqual([])

  await page.goBack()
  await phone.press('已签署')
  // The school has received the signature twice, yet there must be one signed agreement.
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  expect(await sealedOver(phone)).toEqual([])
  await phone.press('待签署')
  await expect(phone.front.getByText('电子协议已全部签署')).toBeVisible()
})

test('a signature that arrives after its form was left counts on the pages behind it', async ({ page, phone }) => {
  await acceptAgreement(phone)
  // Kept for the end of the test, where the order is read out of this address.
  const form = page.url()
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  let arrive = (): unknown => undefined
  // The handler keeps the request without answering and leaves its release in arrive, which does
  // nothing until a request has come. The test calls it once the page it cares about is open.
  await page.route('**/agreement/signAgreement?*', (route) => void (arrive = () => route.continue()))
  await phone.press('提交')
  await page.goBack()
  await phone.expectPage(LIST)
  await entry(phone, COURSE).getByRole('button', { name: '去签署' }).click()
  const accept = phone.front.getByRole('button', { name: '我已阅读并同意' })
  await expect(accept).toBeVisible()
  // The agreement's text is open with its button to accept. The late answer has to turn this very
  // page into the signed one, without a reload.
  arrive()
  await expect(page.getByText('签署成功', { exact: true })).toBeVisible()
  await expect(phone.front.getByText('430104199212041234')).toBeVisible()
  await expect(accept).toHaveCount(0)
  await page.goBack()
  await expect(phone.front.getByText('电子协议已全部签署')).toBeVisible()
  await page.goBack()
  await courseCard(phone, COURSE).click()
  await phone.expectPage(PLAY)

  // The form's address carries the order as JSON in orderInfo. Opening the agreement directly by
  // that orderId must show the signature, too.
  const { orderId } = JSON.parse(new URL(form).searchParams.get('orderInfo')!)
  await phone.open(`${AGREEMENTS}/agreementSign/agreementSign?orderId=${orderId}&type=0`)
  await expect(phone.front.getByText('430104199212041234')).toBeVisible()
})

test('a form that was opened anew leads to what the former one has signed', async ({ page, phone }) => {
  await acceptAgreement(phone)
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  let arrive = (): unknown => undefined
  await page.route('**/agreement/signAgreement?*', (route) => void (arrive = () => route.continue()))
  await phone.press('提交')
  await page.goBack()
  await entry(phone, COURSE).getByRole('button', { name: '去签署' }).click()
  await phone.press('我已阅读并同意')
  await phone.expectPage(FORM)
  // The new form must be there before the held answer is released; otherwise the test wouldn't
  // show what an open form does with it.
  await expect(phone.front.getByLabel('身份证号')).toBeVisible()
  arrive()
  // Nobody filled in or submitted the second form: the answer to the first one's request moves it
  // on.
  await phone.expectPage(SIGNED)
  await expect(phone.front.getByText('430104199212041234')).toBeVisible()
})

test('the next member on the phone finds neither the order nor the form of the former one', async ({ page, phone }) => {
  await acceptAgreement(phone)
  await expect(phone.front.getByText(COURSE)).toBeVisible()
  await phone.front.getByLabel('身份证号').fill('430104199212041234')
  await phone.endSession()
  // The session has ended by now, so submitting leads to the login, where another member takes
  // over the phone.
  await phone.press('提交')
  await phone.logIn((await phone.personLike('signer')).account)
  await phone.expectPage(LIST)
  // Searches the whole document and not just phone.front, so a form left behind the visible page
  // would be found as well.
  await expect(page.getByLabel('真实姓名')).toHaveCount(0)
})

test('what is to be signed shows, though the signed ones never come, and the other way round; what has expired unsigned waits for nobody', async ({ page, phone }) => {
  // A handler that neither answers nor continues leaves the request pending for good, which is
  // different from an error.
  await page.route('**/agreement/getAgreementInfo?*', () => undefined)
  await openAs(phone, 'signer', LIST)
  await expect(phone.front.getByRole('button', { name: '去签署' }).first()).toBeVisible()
  await expect(phone.front.getByText('已失效').first()).toBeVisible()

  await page.unrouteAll()
  await page.route('**/agreement/getUnSignAgreementInfo?*', () => undefined)
  await phone.open(LIST)
  await phone.press('已签署')
  await expect(phone.front.getByRole('button', { name: '查看协议' }).first()).toBeVisible()
  await page.unrouteAll()

  const dot = phone.front.getByRole('button', { name: '我的协议' }).getByRole('img', { name: '待签署' })
  await phone.open('/views/me/me')
  await expect(dot).toBeVisible()
  // The end time is compared with this as text, which gives the right order as long as both begin
  // with the year, then month and day.
  const today = new Date().toISOString()
  await page.route('**/agreement/getUnSignAgreementInfo?*', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    const agreementList = data.agreementList.filter(({ agreementEndTime }: { agreementEndTime: string }) => agreementEndTime < today)
    // Makes sure that an expired agreement is really left; with an empty list the dot would vanish
    // for another reason.
    expect(agreementList).toHaveLength(1)
    await route.fulfill({ response, json: { ...answer, data: { agreementList, contractList: [] } } })
  })
  // The changed answer takes effect only when the app asks again, which coming back to it brings
  // about.
  await phone.returnToApp()
  await expect(dot).toBeHidden()
})

/** What the school's office says to the application. */
const decide = (phone: Phone, course: string, number: string, answer: string): Promise<void> =>
  phone.atDesk((desk) =>
    desk.getByRole('listitem').filter({ hasText: course }).filter({ hasText: number }).getByRole('button', { name: answer }).click(),
  )

/** From the list of what is signed, and back to it. */
async function apply(phone: Phone, course: string, number: string, files: number): Promise<void> {
  await entry(phone, course).getByRole('button', { name: '申请重学' }).click()
  // The number also serves to find the application again: decide looks for the course together
  // with this number at the school's desk.
  await phone.front.getByLabel('手机号码').fill(number)
  await addPictures(phone, '上传图片', files)
  // They may still be on their way.
  await phone.press('提交申请')
  await phone.expectPage(LIST)
}

test('who applies to study a course anew hears what the school says; granted, the expired course plays', async ({ page, phone }) => {
  const [refused, granted] = ['《建筑工程管理与实务》历年真题解析班', '《建设工程造价案例分析》历年真题解析班']
  const number = newNumber()
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await openAs(phone, 'signer', `${LIST}?active=0`)
  // Slows down the uploads, so that apply submits while pictures are still on their way.
  await page.route('**/common/uploadIcon', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 700))
    await route.continue()
  })
  // Four pictures are offered but three are found in the application afterwards: that is the most
  // it takes.
  await apply(phone, refused, number, 4)
  await entry(phone, refused).getByRole('button', { name: '审核中' }).click()
  await expect(phone.front.getByRole('button', { name: /^查看图片/ })).toHaveCount(3)
  await page.goBack()
  await decide(phone, refused, number, '不同意')
  await phone.press('已签署')
  await expect(entry(phone, refused).getByRole('button', { name: '审核失败' })).toBeVisible()

  await apply(phone, granted, number, 1)
  await decide(phone, granted, number, '同意重学')
  await phone.press('已签署')
  await expect(entry(phone, granted)).toContainText('已申请重学')
  // Once granted, the course opens from the list straight in the player, with no new agreement in
  // between.
  await phone.open(STUDY)
  await courseCard(phone, granted).click()
  await phone.expectPage(PLAY)
})

test('a school that answers no more than text and pictures: who has signed, and for which order, is known all the same', async ({ page, phone }) => {
  const course = '《建筑工程管理与实务》历年真题解析班'
  await page.route('**/agreement/selectAgreement?*', async (route) => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    // Of the member's part just the certificate is kept. Number, course and order therefore have
    // to be known from somewhere other than this answer, even after the reload below.
    const { agreement, memberAgreement } = data
    await route.fulfill({ response, json: { ...answer, data: { agreement, memberAgreement: { certificate: memberAgreement.certificate } } } })
  })
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await openAs(phone, 'signer', `${LIST}?active=0`)
  await entry(phone, course).getByRole('button', { name: '查看协议' }).click()
  const facts = phone.front.locator('.signer')
  for (const fact of ['430104199203041236', course]) await expect(facts).toContainText(fact)
  await page.reload()
  await expect(facts).toContainText('430104199203041236')
  expect(page.url()).not.toContain('4301')
  await page.goBack()

  await entry(phone, course).getByRole('button', { name: '申请重学' }).click()
  await expect(phone.front.getByLabel('身份证号')).toHaveValue('430104199203041236')
  await expect(phone.front.getByText(course)).toBeVisible()
  await phone.front.getByLabel('手机号码').fill('13800002222')
  await addPictures(phone, '上传图片')
  const sent = page.waitForRequest('**/agreement/reSignAgreement')
  await phone.press('提交申请')
  // The trimmed answer holds no order in the member's part, so a missing orderId would show here:
  // toMatch needs a text with a digit.
  expect((await sent).postDataJSON().orderId).toMatch(/\d/)
  await phone.expectPage(LIST)
})

test('a second application to study a course anew leads to the first', async ({ page, phone }) => {
  const course = '《建筑工程管理与实务》历年真题解析班'
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await openAs(phone, 'signer', `${LIST}?active=0`)
  const fillIn = async (mobile: string): Promise<void> => {
    await entry(phone, course).getByRole('button', { name: '申请重学' }).click()
    await phone.front.getByLabel('手机号码').fill(mobile)
  }
  const picture = phone.front.getByRole('button', { name: /^查看图片/ })
  let arrive = async (): Promise<unknown> => undefined
  // The mobile number tells the two applications apart. The first is held until arrive, whose
  // fetch delivers it to the school but never passes the answer on to the page; the second
  // continues normally.
  await page.route('**/agreement/reSignAgreement', (route) =>
    route.request().postData()!.includes('13800004444') ? void (arrive = () => route.fetch()) : route.continue(),
  )
  await fillIn('13800004444')
  await addPictures(phone, '上传图片')
  await expect(picture).toHaveCount(1)
  const sent = page.waitForRequest('**/agreement/reSignAgreement')
  await phone.press('提交申请')
  // Going back before the request has left could mean that there is no first application to hold.
  await sent
  await page.goBack()
  await fillIn('13800005555')
  // No picture was added to the second form: it has to show the one chosen for the first.
  await expect(picture).toHaveCount(1)
  // The school has the first now, but its answer never comes.
  await arrive()
  await phone.press('提交申请')
  await phone.expectPage(`${AGREEMENTS}/resignDetails/resignDetails`)
  await expect(phone.front.getByText('13800004444')).toBeVisible()
})

test('an application goes out with every picture that was chosen, or not yet', async ({ page, phone }) => {
  const course = '《建筑工程管理与实务》历年真题解析班'
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await openAs(phone, 'signer', `${LIST}?active=0`)
  await entry(phone, course).getByRole('button', { name: '申请重学' }).click()
  await phone.front.getByLabel('手机号码').fill('13800002222')
  let sent = 0
  await page.route('**/common/uploadIcon', async (route) => {
    // The number is taken before the pause because uploads overlap: after 700 ms the shared
    // counter may already stand at 3 for all of them.
    const own = ++sent
    await new Promise((resolve) => setTimeout(resolve, 700))
    // Two kinds of failure: the first upload gets an HTTP error, the second an HTTP success whose
    // body reports code 500. Both pictures must drop out, which leaves one of three.
    if (own === 1) return route.fulfill({ status: 502 })
    return own === 2 ? route.fulfill({ json: { code: 500 } }) : route.continue()
  })
  await addPictures(phone, '上传图片', 3)
  await phone.press('提交申请')
  await expect(page.getByText('有图片上传失败，请重新添加')).toBeVisible()
  const pictures = phone.front.getByRole('button', { name: /^查看图片/ })
  await expect(pictures).toHaveCount(1)

  // These are uploads 4 and 5, which pass, so the application holds 1 + 2 = 3 pictures.
  await addPictures(phone, '上传图片', 2)
  await phone.press('提交申请')
  await phone.expectPage(LIST)
  await entry(phone, course).getByRole('button', { name: '审核中' }).click()
  await expect(pictures).toHaveCount(3)
})
