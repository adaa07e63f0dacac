/*
 * Half-fills forms, leaves them in several ways and looks whether the text is still there. New
 * texts have to outlast both a reload and a visit to another page; changes to something that
 * exists outlast the reload but go when the form is left by the way back. Logins keep the phone
 * number, but not the code. Each table feeds one loop, so a further form needs only a further row.
 */
import { expect, test } from './phone'

const COURSE = 110103

/** Where a learner writes for longer than a moment. */
const places: { name: string; address: string; tab?: string; field: string }[] = [
  { name: '评价课程', address: `/packages/course/views/evaluate/evaluate?courseId=${COURSE}`, field: '评价内容' },
  { name: '意见反馈', address: '/packages/me/pages/newFeedback/newFeedback', field: '问题描述' },
  { name: 'the shorter 意见反馈', address: '/packages/me/pages/feedback/feedback', field: '问题描述' },
  { name: '我要提问', address: `/packages/me/pages/sendQuestion/sendQuestion?id=${COURSE}`, field: '问题' },
  { name: 'a question on the play page', address: `/packages/course/views/coursePlay/coursePlay?id=${COURSE}&canplay=1`, tab: '提问', field: '输入你的问题' },
  { name: 'a bank card to withdraw to', address: '/packages/shop/pages/users/user_cash/index', field: '卡号' },
  { name: '申请学时证明', address: '/packages/course/views/applyCertificate/applyCertificate', field: '姓名' },
  { name: 'a new address', address: '/packages/shop/pages/users/user_address/index', field: '详细地址' },
]

for (const { name, address, tab, field } of places) {
  test(`${name}: a half-written text waits over a reload and the way back`, async ({ page, phone }) => {
    await phone.signInAs('owner')
    // A locator looks its field up anew at each use, so this one can be made before the page opens
    // and serves after every reload.
    const text = phone.front.getByLabel(field)
    await phone.open(address)
    if (tab) await phone.press(tab)
    await text.fill('写到一半')
    // The text is typed once only, so the second way of leaving also shows that reopening the form
    // didn't use the draft up.
    for (const leave of [() => page.reload(), () => phone.open('/packages/me/pages/setting/setting')]) {
      await leave()
      await phone.open(address)
      // The tab is chosen again each time, as the field lies behind it.
      if (tab) await phone.press(tab)
      await expect(text).toHaveValue('写到一半')
    }
  })
}

/** What exists already, and is changed there. */
const edits = [
  { name: 'a new name', list: '/packages/me/pages/setting/setting', edit: /^手机号/, field: '昵称' },
  { name: 'another address', list: '/packages/shop/pages/users/user_address_list/index', edit: '编辑', field: '详细地址' },
]

for (const { name, list, edit, field } of edits) {
  test(`${name}: a change waits over a reload, and is given up with its page`, async ({ page, phone }) => {
    await phone.signInAs('buyer')
    const text = phone.front.getByLabel(field)
    const openForm = () => phone.front.getByRole('button', { name: edit }).first().click()
    await phone.open(list)
    await openForm()
    // The saved value may come late. Read too early, `saved` would be empty and the last
    // comparison would be worthless.
    await expect(text).not.toHaveValue('')
    const saved = await text.inputValue()
    await text.fill('写到一半')
    await page.reload()
    await expect(text).toHaveValue('写到一半')
    // The way back gives the change up, so the form below has to show the saved value again and
    // not the draft.
    await page.goBack()
    await openForm()
    await expect(text).toHaveValue(saved)
  })
}

/** The phone may put the app away while its SMS is read. */
const logins = [
  { name: 'a login by SMS', address: '/mobile/packages/shop/pages/users/login/index?type=1', field: '输入手机号码' },
  { name: 'a forgotten password', address: '/mobile/packages/shop/pages/users/login/index?type=2', field: '请输入手机号' },
  { name: 'a web page on which people sign up', address: '/mobile/hybrid/html/register.html?orgDeptId=1184', field: '请输入您的手机号码' },
]

for (const { name, address, field } of logins) {
  test(`${name} goes on after a reload, and keeps no code`, async ({ page, phone }) => {
    await phone.store({ startFlag: true, protrolFlag: true })
    await page.goto(address)
    await page.getByPlaceholder(field).fill('13900000001')
    const code = page.getByPlaceholder('验证码')
    // Asks without waiting: a form whose code field isn't on show yet is tested with the phone
    // number alone.
    if (await code.isVisible()) await code.fill('123456')
    await page.reload()
    await expect(page.getByPlaceholder(field)).toHaveValue('13900000001')
    if (await code.isVisible()) await expect(code).toHaveValue('')
  })
}
