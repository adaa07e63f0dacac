/*
 * Exercises a member's account through the pages themselves: picture and nickname, signing out, a
 * new password, another phone number and the version check. Each test begins with its own state,
 * from `signUp`, `signInAs` or `store`, and then opens a page under `USERS` directly. Trouble is
 * staged at the network by routes that abort, replace or lose an answer, and these have to stand
 * before the press that sends the request. Expectations on the page wait and retry, so they come
 * before values that are read from storage and compared just once.
 */
import { MAY_BE_SPENT } from '../src/utils/account-rules'
import { expect, test, type Phone } from './phone'

const USERS = '/packages/shop/pages/users'
/**
 * Kept in memory, so the file chooser can be answered without a file on disk.
 */
const PICTURE = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')

/**
 * Looks through the whole page, not just `front`. The given name may be a part of the button's
 * name, and a click fails when two buttons match.
 */
const press = (phone: Phone, name: string) => phone.page.getByRole('button', { name }).click()
/**
 * Exact, because a label that merely contains the words would match too, and filling fails when
 * two fields match.
 */
const field = (phone: Phone, name: string) => phone.front.getByLabel(name, { exact: true })

async function fillInCode(phone: Phone, number: string): Promise<void> {
  // What was said of a former code may still stand there.
  const sent = phone.page.waitForResponse('**/sendCode*')
  // The wait has to begin before the press: an answer that came in between would be missed, and
  // the test would hang until its timeout.
  await press(phone, '获取验证码')
  await sent
  await expect(phone.page.getByText('验证码发送成功')).toBeVisible()
  // Fetched after the service has answered, so that it is the code this press asked for. Callers
  // need a page open that has both the button and the code field, and pass the number the code
  // goes to.
  await field(phone, '填写验证码').fill(await phone.receiveCode(number))
}

test('a new picture and nickname are there after a reload', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${USERS}/user_info/index`)
  const avatar = phone.front.getByAltText('我的头像')
  const before = await avatar.getAttribute('src')
  await press(phone, '头像')
  await phone.answer('是')
  const chooser = page.waitForEvent('filechooser')
  // Exact, since 允许 is also part of 不允许, the refusing button of the same question.
  await page.getByRole('button', { name: '允许', exact: true }).click()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: PICTURE })
  // The changed `src` is the sign that the upload is through. Read earlier, `uploaded` would still
  // hold the former picture, and the comparison after the reload would prove nothing.
  await expect(avatar).not.toHaveAttribute('src', before!)
  const uploaded = await avatar.getAttribute('src')
  await field(phone, '昵称').fill('新昵称')
  await press(phone, '保存修改')
  await expect(page.getByText('保存成功')).toBeVisible()
  await phone.expectPage('/views/homes/home/home')

  await phone.open(`${USERS}/user_info/index`)
  await expect(field(phone, '昵称')).toHaveValue('新昵称')
  await expect(avatar).toHaveAttribute('src', uploaded!)
})

test('a nickname that wasn’t saved waits: for a service in trouble, and for a login that has ended', async ({ page, phone }) => {
  const { account } = await phone.signInAs('buyer')
  await phone.open(`${USERS}/user_info/index`)
  await field(phone, '昵称').fill('新昵称')
  await phone.once('**/user/edit', (route) => route.fulfill({ status: 502, body: 'Bad Gateway' }))
  await press(phone, '保存修改')
  await expect(page.getByText('系统错误')).toBeVisible()
  await phone.endSession()
  // The same press now meets an ended session and has to lead to a login. Expected afterwards are
  // the page and the typed nickname, not that it has been saved.
  await press(phone, '保存修改')
  await phone.logIn(account)
  await phone.expectPage(`${USERS}/user_info/index`)
  await expect(field(phone, '昵称')).toHaveValue('新昵称')
})

test('without the permission no picture is chosen', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${USERS}/user_info/index`)
  await press(phone, '头像')
  await phone.answer('是')
  await press(phone, '不允许')
  await expect(page.getByText('没有获得权限')).toBeVisible()
})

test('who signs out is signed out at the service too', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${USERS}/user_info/index`)
  // Read before signing out, because the phone forgets it then, and the service is asked about
  // this very token below.
  const token = await phone.stored('token')
  await press(phone, '退出登录')
  await phone.answer('确定')
  await phone.expectPage('/views/homes/home/home')
  expect(await phone.stored('token')).toBeNull()
  // An empty storage shows just that the phone forgot the token. Asking the service directly shows
  // that a copy of it is worthless as well.
  const answer = await page.request.get('/auth/oauth/check_token', { params: { token } })
  expect(await answer.json()).toMatchObject({ active: false })
})

test('only without an answer the learner stays signed in: a service in trouble keeps nobody', async ({ page, phone }) => {
  const { userId } = await phone.signUp()
  await phone.open(`${USERS}/user_info/index`)
  // An aborted request is no answer at all, so the learner stays signed in. The status 500 further
  // down is an answer, though a bad one, and there the phone signs out.
  await phone.once('**/auth/token/logout', (route) => route.abort())
  const signOut = async (): Promise<void> => {
    await press(phone, '退出登录')
    await phone.answer('确定')
  }
  await signOut()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  expect((await phone.stored('userInfo')).userId).toBe(userId)
  await page.route('**/auth/token/logout', (route) => route.fulfill({ status: 500, body: '' }))
  await signOut()
  await phone.expectPage('/views/homes/home/home')
  expect(await phone.stored('token')).toBeNull()
})

test('a double tap on signing out asks, and takes its second tap for no answer', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${USERS}/user_info/index`)
  const signOut = await phone.front.getByRole('button', { name: '退出登录' }).boundingBox()
  // Where the question then has its "yes".
  const finger = [signOut!.x + signOut!.width * 0.6, signOut!.y + signOut!.height / 2] as const
  await page.touchscreen.tap(...finger)
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toBeVisible()
  await page.touchscreen.tap(...finger)
  // The question is visible already, so the next check would pass at once. The pause gives a
  // wrongly accepted second tap time to close it and leave the page.
  await page.waitForTimeout(500)
  await expect(question).toBeVisible()
  await phone.expectPage(`${USERS}/user_info/index`)
})

test('without a network the learner is told that no code was sent', async ({ page, phone }) => {
  await phone.signUp()
  await phone.open(`${USERS}/user_phone/index`)
  await page.route('**/sendCode*', async (route) => {
    // Without the delay the request could fail before the loading notice has been seen.
    await page.waitForTimeout(500)
    await route.abort()
  })
  await press(phone, '获取验证码')
  await expect(page.getByText('加载中')).toBeVisible()
  await expect(page.getByText('网络异常请重试！')).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '获取验证码' })).toBeEnabled()
})

test('a new password, proved by SMS, signs in, also when the member couldn’t be read at first', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  const record = '**/api-shop/front/user'
  await page.route(record, (route) => route.abort())
  await phone.open(`${USERS}/user_pwd_edit/index`)
  await expect(page.getByText('请求失败')).toBeVisible()
  // From here on the member's record can be read again, without the page being opened anew.
  await page.unroute(record)
  await fillInCode(phone, number)
  // The middle four digits are hidden: 19900001111 is shown as 199****1111.
  await expect(phone.front.getByText(`${number.slice(0, 3)}****${number.slice(7)}`)).toBeVisible()
  // One code serves for the four tries, so the refused ones must not use it up, and the accepted
  // one comes last. The first password lacks a capital, the second has 7 characters, the third 24.
  // The last has a space at either end, which must not become part of the password.
  for (const [password, answer] of [
    ['abcdefg1', '输入密码必须包含大小写和数字'],
    ['Abcdef1', '密码规则为8-20位字母加数字'],
    ['Abcdefg1Abcdefg1Abcdefg1', '密码规则为8-20位字母加数字'],
    [' Abcdefg1 ', '重置密码成功'],
  ] as const) {
    for (const name of ['8-20位英文(大小写)+数字', '确认新密码']) {
      // Besides emptying the field, this puts the focus there, and `insertText` writes to whatever
      // has the focus.
      await field(phone, name).fill('')
      await page.keyboard.insertText(password)
    }
    await press(phone, '确认修改')
    await expect(page.getByText(answer)).toBeVisible()
  }
  // Signing in without the spaces shows which password was really set.
  await phone.signIn({ grant_type: 'password', userName: number, password: 'Abcdefg1' })
})

test('a phone is changed after the old one was proved, and a name typed before can still be saved', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  // Swaps the first three digits, so 19900001111 becomes 13800001111. The number from the sign-up
  // must not begin with 138 itself, or the old and the new one would be the same.
  const next = `138${number.slice(3)}`
  await phone.open(`${USERS}/user_info/index`)
  await field(phone, '昵称').fill('新名字')
  await press(phone, '手机号码')
  await fillInCode(phone, number)
  await press(phone, '下一步')
  await field(phone, '填写手机号码').fill('12800000000')
  await press(phone, '获取验证码')
  await expect(page.getByText('请输入正确的手机号码！')).toBeVisible()
  await field(phone, '填写手机号码').fill(next)
  // The phone has put the app away while the SMS was read.
  await page.reload()
  // This field belongs to the second step, so the reload must keep both the typed number and the
  // proof of the old phone.
  await expect(field(phone, '填写手机号码')).toHaveValue(next)
  await fillInCode(phone, next)
  await press(phone, '保存')
  await phone.answer('绑定')
  await phone.expectPage(`${USERS}/user_info/index`)
  await expect(phone.front.getByText(next)).toBeVisible()
  await press(phone, '保存修改')
  await phone.expectPage('/views/homes/home/home')
  // Polled, as the record may be stored a little after the page has changed. Both values are
  // expected together: saving the nickname must not bring back the former phone.
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ nickname: '新名字', phone: next })
})

test('the present phone is no new one, and after a new login the old one is proved again', async ({ page, phone }) => {
  const { account, phone: number } = await phone.signInAs('learner')
  const next = `138${number.slice(3)}`
  await phone.open(`${USERS}/user_phone/index`)
  await fillInCode(phone, number)
  await press(phone, '下一步')
  await field(phone, '填写手机号码').fill(number)
  // No code was requested for this number. The refusal has to be about the number itself, whatever
  // stands in the code field.
  await field(phone, '填写验证码').fill('000000')
  await press(phone, '保存')
  await expect(page.getByText('您的账号已绑定该手机号')).toBeVisible()
  await field(phone, '填写手机号码').fill(next)
  await phone.endSession()
  await press(phone, '保存')
  await phone.answer('绑定')
  await phone.logIn(account)
  // The proof of the old phone ended with the login it was given under, so the journey starts over
  // at the first step instead of binding `next`.
  await expect(phone.front.getByRole('heading', { name: '验证原手机号' })).toBeVisible()
  await fillInCode(phone, number)
  await press(phone, '下一步')
  await fillInCode(phone, next)
  await press(phone, '保存')
  await phone.answer('绑定')
  await expect.poll(() => phone.stored('userInfo')).toMatchObject({ phone: next })
})

test('lost answers on the way to another phone: a new code comes at once, and what is bound is told', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  const next = `138${number.slice(3)}`
  await phone.open(`${USERS}/user_info/index`)
  await press(phone, '手机号码')
  await phone.loseAnswer('**/binding/verify')
  await fillInCode(phone, number)
  await press(phone, '下一步')
  // Compared with the application's own constant, so the test follows when the wording changes.
  await expect(page.getByText(MAY_BE_SPENT)).toBeVisible()
  await fillInCode(phone, number)
  await press(phone, '下一步')
  await field(phone, '填写手机号码').fill(next)
  await fillInCode(phone, next)
  // The record that would tell doesn't come either, so the second try finds a code that is used up, and a phone that is bound.
  await phone.loseAnswer('**/binding/phone')
  await phone.once('**/api-shop/front/user', (route) => route.abort())
  await press(phone, '保存')
  await phone.answer('绑定')
  await expect(page.getByText(MAY_BE_SPENT)).toBeVisible()
  // Pressed again with the same code. The second try has to find the phone bound already and end
  // like a success.
  await press(phone, '保存')
  await phone.answer('绑定')
  await phone.expectPage(`${USERS}/user_info/index`)
  await expect(phone.front.getByText(next)).toBeVisible()
})

test('a new password whose answer is lost may be set; with another code it is set again', async ({ page, phone }) => {
  const { phone: number } = await phone.signUp()
  await phone.open(`${USERS}/user_pwd_edit/index`)
  await field(phone, '8-20位英文(大小写)+数字').fill('Abcdefg1')
  await field(phone, '确认新密码').fill('Abcdefg1')
  await phone.loseAnswer('**/member/resetPwd')
  // The passwords are filled in once, before the loop, so they must outlast the first try. Each
  // round brings a fresh code: the first answer is lost and the result stays open, the second one
  // confirms it.
  for (const answer of ['新密码可能已生效', '重置密码成功']) {
    await fillInCode(phone, number)
    await press(phone, '确认修改')
    await expect(page.getByText(answer)).toBeVisible()
  }
})

test('the version page offers a newer version only', async ({ page, phone }) => {
  // Compared as text, 1.10.0 would come before 1.9.0, because 1 sorts before 9. The offer appears
  // only if the parts are compared as numbers.
  const latest = { appVersion: '1.10.0', androidAddress: 'about:blank', iosAddress: '', openUpgrade: 'true' }
  await page.route('**/api-shop/front/version', (route) => route.fulfill({ json: { code: 200, data: latest } }))
  await phone.store({ phone: { version: '1.9.0' } })
  await phone.open(`${USERS}/app_update/app_update`)
  await press(phone, '检查新版本')
  await expect(page.getByRole('dialog', { name: '更新提示' })).toBeVisible()
  await expect(page.getByRole('button', { name: '取消' })).toBeHidden()
  await phone.answer('确定')
  // The route reads this object at each request, so it now answers with the version the phone has,
  // and an equal version is not offered.
  latest.appVersion = '1.9.0'
  await press(phone, '检查新版本')
  await expect(page.getByText('已是最新版本')).toBeVisible()
})
