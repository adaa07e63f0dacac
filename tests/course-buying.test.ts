import { PASSWORD } from '../demo/data/members'
import { filmIn } from './films'
import { expect, test, type Phone } from './phone'
import { CHECKOUT } from './shopping'

const DETAIL = '/packages/course/views/courseInfo/courseInfo'
const PLAY = '/packages/course/views/coursePlay/coursePlay'
const LOGIN = '/packages/shop/pages/users/login/index'

const FREE = 110107
const PAID = 110103

const film = (phone: Phone) => phone.front.locator('video')
const second = (phone: Phone): Promise<number> => film(phone).evaluate((video: HTMLVideoElement) => video.currentTime)

async function logIn(phone: Phone, account: string): Promise<void> {
  await phone.expectPage(LOGIN)
  await phone.front.getByLabel('请输入账号/手机号').fill(account)
  await phone.front.getByLabel('请输入密码').fill(PASSWORD)
  await phone.front.getByRole('checkbox').check()
  await phone.press('立即登录')
}

/** The query of the page in front, also of one that took another's place. */
const queryOf = ({ page }: Phone): Record<string, string> => Object.fromEntries(new URL(page.url()).searchParams)

test('a free course is claimed with a tap, and its lesson plays on', async ({ page, phone }) => {
  await phone.signInAs('learner')
  await phone.open(`${DETAIL}?id=${FREE}`)
  await expect(film(phone)).toBeVisible()
  await expect.poll(() => second(phone)).toBeGreaterThan(3)
  const playing = await filmIn(film(phone))
  await phone.press('免费领课')
  const card = page.getByRole('dialog', { name: '客服' })
  await expect(card.getByText('领课成功')).toBeVisible()
  await card.getByRole('button', { name: '关闭' }).click()
  expect(await second(phone)).toBeGreaterThan(3)
  expect(await filmIn(film(phone))).toBe(playing)
  await phone.press('去学习')
  await phone.expectPage(PLAY)
  expect(queryOf(phone)).toMatchObject({ canplay: '1', id: String(FREE) })
})

test('a guest signs in to buy and is back at the course; however often they tap, it is one checkout', async ({ page, phone }) => {
  const { account } = await phone.personLike('buyer')
  await phone.open(`${DETAIL}?id=${PAID}&taskId=7`)
  await phone.press('立即报名')
  await logIn(phone, account)
  await phone.expectPage(DETAIL)
  const orders: unknown[] = []
  page.on('request', (request) => request.url().endsWith('/preOrderApi') && orders.push(request.postDataJSON()))
  await phone.front.getByRole('button', { name: '立即报名' }).dblclick()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('合计')).toBeVisible()
  expect(orders).toMatchObject([{ orderDetails: [{ attrValueId: 700011010301, productId: 7000110103, productNum: 1 }] }])
  expect(queryOf(phone)).toMatchObject({ taskId: '7' })
  await page.goBack()
  await phone.expectPage(DETAIL)
})
