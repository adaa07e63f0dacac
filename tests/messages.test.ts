/*
 * Follows what passes between members and their school: notices, feedback and questions about
 * courses. The member acts on the phone and the school through atDesk, and a reply given there is
 * then looked for in the member's message list. Opening a message marks it as read, which lowers
 * the count on the me tab. Two tests put the current time into what they send, so that the desk
 * finds that very entry among older ones.
 */
import { addPictures } from './forms'
import { expect, test, textOf, type Phone } from './phone'

const ME = '/views/me/me'
const MESSAGES = '/packages/me/pages/message/message'
const DETAIL = '/packages/me/pages/messageDetail/messageDetail'
const BY_ID = '/packages/me/views/messageDetail/messageDetail'

const unread = ({ front }: Phone) => front.getByRole('button', { name: '我的消息' })
const rows = ({ front }: Phone) => front.locator('.paged-list .card')
const text = ({ front }: Phone) => front.locator('.rich-text')

test('what the school tells a member counts until it is read, and the list keeps its place', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('daily')
  await phone.open(ME)
  await expect(unread(phone)).toContainText('13')
  // The order number is recognised by the end of the member's id followed by two more digits: for
  // an id of 1234567 it ends in 4567 and two digits. Leading zeros lost by the remainder are taken
  // up by the \\d+ before it.
  await phone.atDesk((desk) =>
    desk.getByRole('listitem').filter({ hasText: new RegExp(`订单 \\d+${userId % 10_000}\\d\\d，`) }).getByRole('button', { name: '快递发货' }).click(),
  )
  await phone.returnToApp()
  await expect(unread(phone)).toContainText('14')

  await unread(phone).click()
  await phone.expectPage(MESSAGES)
  await expect(rows(phone).first()).toContainText('已发货')
  // Reaching the end of the list fetches more, so scrolling is repeated until all 14 are there.
  // The short timeout lets the next scroll follow soon.
  await expect(async () => {
    await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
    await expect(rows(phone)).toHaveCount(14, { timeout: 500 })
  }).toPass()
  // The way back is quicker than the answer.
  await page.route('**/readNotice?*', async (route) => {
    await page.waitForTimeout(1500)
    await route.continue()
  })
  // Counted from 0, so this is the eleventh row, far enough down for the later check to show that
  // the list has kept its place.
  const eleventh = rows(phone).nth(10)
  const title = await textOf(eleventh.locator('b'))
  await eleventh.click()
  await phone.expectPage(DETAIL)
  await expect(phone.front.getByRole('heading', { name: title })).toBeVisible()
  await expect(text(phone)).not.toBeEmpty()
  // Whoever takes the phone after them doesn't find it there.
  const told = await textOf(text(phone))
  // All stored values are joined and searched at once for the first eight characters. The text
  // must have arrived before, since an empty piece is contained in every string and would fail the
  // check.
  expect(await page.evaluate(() => Object.values(localStorage).join())).not.toContain(told.slice(0, 8))
  await page.goBack()
  await phone.expectPage(MESSAGES)
  await expect(eleventh).toBeInViewport()
  await page.goBack()
  await phone.expectPage(ME)
  // The message was counted as the fourteenth, and reading one brings the count back to 13.
  await expect(unread(phone)).toContainText('13')
})

test('a message opens by its address for its member alone, on every page that shows one', async ({ page, phone }) => {
  await phone.signInAs('daily')
  // Waiting begins before the page opens, or the answer that carries the ids could slip by.
  const listed = page.waitForResponse('**/getSystemNotice?*')
  await phone.open(MESSAGES)
  const notices: { id: string; noticeFiles: string }[] = (await (await listed).json()).data.data
  const { id } = notices.find(({ noticeFiles }) => noticeFiles.includes('课程提纲'))!

  // Three pages show the same message, two of them by msgId and one by id.
  const addresses = [`${DETAIL}?msgFlag=1&msgId=${id}`, `/packages/home/pages/newsDetail/newsDetail?msgFlag=1&msgId=${id}`, `${BY_ID}?id=${id}`]
  for (const address of addresses) {
    await phone.open(address)
    await expect(text(phone)).toContainText('提纲在附件里')
  }
  // The page open now is the last of the three addresses. One failed answer must leave a way to
  // try again, and the retry then reaches the real server.
  await phone.once('**/readNotice?*', (route) => route.fulfill({ json: { code: 500, msg: '系统繁忙' } }))
  await page.reload()
  await expect(phone.front.getByText('系统繁忙')).toBeVisible()
  await phone.press('重新加载')
  await expect(text(phone)).toContainText('提纲在附件里')
  const file = page.waitForResponse('**/outline.pdf')
  await phone.press('课程提纲.pdf')
  expect((await file).status()).toBe(200)

  await phone.signInAs('owner')
  // The ids are valid but belong to the other member, so each page must deny the message and leave
  // for the home page.
  for (const address of addresses) {
    await phone.open(address)
    await expect(page.getByText('消息不存在')).toBeVisible()
    await phone.expectPage('/views/homes/home/home')
  }

  // A guest is shown the way to the login, and the way back.
  await phone.open('/packages/me/pages/setting/setting')
  await phone.press('退出登录')
  await expect(phone.front.getByRole('button', { name: '去登录' })).toBeVisible()
  await phone.open(addresses[0])
  await phone.press('去登录')
  // Going back from the login must rest on the prompt and not lead to the login again.
  await page.goBack()
  await expect(phone.front.getByText('登录后才能查看')).toBeVisible()
})

test('the help centre answers, takes feedback from who has signed in meanwhile, and the answer comes as a message', async ({ page, phone }) => {
  await phone.store({ phone: { outcomes: { permission: 'granted' } } })
  await phone.open('/packages/me/pages/help/help')
  await phone.press('线下活动')
  await expect(phone.front.getByText('暂无问题')).toBeVisible()
  await page.goBack()
  await phone.press('怎样申请退款？')
  await phone.press('图书什么时候发货？')
  await expect(phone.front.getByRole('heading', { name: '图书什么时候发货？' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '怎样申请退款？' })).toBeVisible()
  // Two questions were opened one after the other, yet a single step back reaches the help page:
  // the second took the place of the first in the history.
  await page.goBack()
  await phone.expectPage('/packages/me/pages/help/help')

  await phone.press('意见反馈')
  const words = `夜里看题眼睛累（${Date.now()}）`
  await phone.press('其他')
  await phone.front.getByLabel('问题描述').fill(words)
  await phone.press('提交')
  // Sending as a guest leads to signing up, after which the form must still hold the words.
  await phone.signUpThere()
  await phone.expectPage('/packages/me/pages/newFeedback/newFeedback')
  await expect(phone.front.getByLabel('问题描述')).toHaveValue(words)
  // Pictures are added one at a time, and with the third the button for more disappears.
  for (const count of [1, 2, 3]) {
    await addPictures(phone, '上传图片')
    await expect(phone.front.getByRole('button', { name: /^查看图片/ })).toHaveCount(count)
  }
  await expect(phone.front.getByRole('button', { name: '上传图片' })).toBeHidden()
  const contact = phone.front.getByLabel('联系方式')
  // One digit short of a mobile number, so it is refused. A mail address is accepted below.
  await contact.fill('1380000111')
  await phone.press('提交')
  await expect(page.getByText('请输入正确的手机号码')).toBeVisible()
  await contact.fill('xiaoman@example.com')
  // The school has it, but its answer gets lost, and no list tells.
  await phone.loseAnswer('**/member/feedback')
  await phone.press('提交')
  await expect(page.getByText('没有收到答复，反馈可能已提交')).toBeVisible()
  // After a lost answer the form can't know whether it was sent, so sending again asks for
  // confirmation first.
  await phone.press('提交')
  await phone.answer('确定')
  await expect(page.getByText('提交成功')).toBeVisible()
  await expect(phone.front.getByLabel('问题描述')).toHaveValue('')
  await expect(phone.front.getByRole('button', { name: /^查看图片/ })).toHaveCount(0)

  await phone.atDesk(async (desk) => {
    // Must match a single entry, as Playwright's text check refuses two. Feedback sent twice would
    // therefore be noticed here.
    const asked = desk.getByRole('listitem').filter({ hasText: words })
    await expect(asked).toContainText('其他')
    await expect(asked.getByRole('link', { name: '查看' })).toHaveCount(3)
    await asked.getByLabel('回复').fill('下个版本会有深色模式。')
    await asked.getByRole('button', { name: '回复' }).click()
  })
  await phone.open(MESSAGES)
  await rows(phone).first().click()
  await expect(text(phone)).toContainText('下个版本会有深色模式。')
})

test('a question about a course stands beside its lessons, and the teacher’s answer is told', async ({ page, phone }) => {
  await phone.signInAs('owner')
  await phone.open('/packages/me/pages/sendQuestion/sendQuestion?id=110103')
  const words = `讲义第三页的公式怎么来的？（${Date.now()}）`
  // Blanks alone count as no question.
  await phone.front.getByRole('textbox').fill('  ')
  await phone.press('提交')
  await expect(page.getByText('请输入你的问题')).toBeVisible()
  await phone.front.getByRole('textbox').fill(words)
  await phone.press('提交')
  await phone.expectPage('/views/homes/home/home')
  await phone.atDesk(async (desk) => {
    const asked = desk.getByRole('listitem').filter({ hasText: words })
    await asked.getByLabel('回复').fill('由第二页的定义推出。')
    await asked.getByRole('button', { name: '回答' }).click()
  })
  await phone.open(MESSAGES)
  await expect(rows(phone).first()).toContainText('老师回答了您的提问')
  await rows(phone).first().click()
  await expect(text(phone)).toContainText('由第二页的定义推出。')
  await phone.open('/packages/course/views/coursePlay/coursePlay?id=110103&canplay=1')
  await phone.press('提问')
  // The question carries its answer beside the lessons too, not only in the message.
  await expect(phone.front.locator('.remark-card, article').filter({ hasText: words })).toContainText('由第二页的定义推出。')
})

test('the shorter form closes once the school has what it needs', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open('/packages/me/pages/feedback/feedback')
  await phone.press('提交')
  await expect(page.getByText('请输入问题描述')).toBeVisible()
  await phone.front.getByLabel('问题描述').fill('字有点小')
  await phone.press('提交')
  await expect(page.getByText('请输入您的联系方式')).toBeVisible()
  // This form asks for the description first and then for a contact, and takes words that are no
  // number at all.
  await phone.front.getByLabel('联系方式').fill('微信同号')
  await phone.press('提交')
  await expect(page.getByText('提交成功')).toBeVisible()
  await phone.expectPage('/views/homes/home/home')
})
