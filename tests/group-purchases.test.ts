/*
 * Drives group purchases of courses on simulated phones, from opening a group to its success, its
 * failure and its poster. openGroup takes a signed-in phone as far as the checkout, and the
 * calling test pays there in its own way. Progress is read from the exact wording on the front
 * page. Further participants come through schoolmates.
 */
import { ACTIVITY, COURSE, otherPhone, payByWechat, pressTwice, schoolmates } from './activities'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, RESULT } from './shopping'

const OFFER = `${ACTIVITY}/goods_combination_details/index`
const GROUP = `${ACTIVITY}/goods_combination_status/index`

/**
 * The exact match makes the number part of the check: a group that lacks two can't pass for one
 * that lacks one.
 */
const expectState = ({ front }: Phone, text: string): Promise<void> => expect(front.getByText(text, { exact: true })).toBeVisible()

/**
 * The phone has to be signed in before. Nothing is paid when this returns, so the group isn't
 * running until the caller has paid at the checkout.
 */
async function openGroup(phone: Phone, id: number): Promise<void> {
  await phone.open(`${OFFER}?id=${id}`)
  await pressTwice(phone, '立即开团')
  await phone.expectPage(CHECKOUT)
}

// Several learners take part, each with a phone of their own.
test.slow()

test('a course opens once its group is full', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await openGroup(phone, 3_130_346)
  await payByWechat(phone)
  await phone.press('邀请好友参团')
  await phone.expectPage(GROUP)
  await expectState(phone, '拼团中，还差2人拼团成功')
  // A second page in the same context shares the login, while the phone's own page stays on the
  // group. The course still offers enrolment although this learner has paid.
  const course = await phone.page.context().newPage()
  await course.goto(`/mobile${COURSE}?id=130346`)
  await expect(course.getByRole('button', { name: '立即报名' })).toBeVisible()

  await phone.press('邀请好友参团')
  await phone.press('微信好友')
  const link = await page.getByRole('dialog').getByText(/https?:/).innerText()
  // Cuts the link out of the message, up to the next blank. Its parameters later open the group on
  // the friend's phone, so the shared link itself is tested.
  const { searchParams } = new URL(/https?:\S+/.exec(link)![0])
  expect(searchParams.get('orgDeptId')).toBe('1184')
  await page.getByRole('button', { name: '发送', exact: true }).click()

  const friend = await otherPhone(phone)
  await friend.signInAs('buyer')
  await friend.open(`${GROUP}?${searchParams}`)
  await pressTwice(friend, '我要参团')
  await friend.expectPage(CHECKOUT)
  await payByWechat(friend)
  await friend.page.goBack()
  await friend.expectPage(GROUP)
  await expectState(friend, '拼团中，还差1人拼团成功')
  await expect(friend.front.getByRole('button', { name: '我要参团' })).toBeHidden()

  // One press fills the last place: two were lacking after the first payment, one after the
  // friend's, none after this.
  await schoolmates(phone, '临床执业医师《临床医学综合》刷题训练营', '同学参团')
  await phone.returnToApp()
  await expectState(phone, '恭喜您拼团成功')
  await phone.open(`${COURSE}?id=130346`)
  await phone.expectPage('/packages/course/views/coursePlay/coursePlay')
})

test('who is late finds the group full, and others to join', async ({ page, phone }) => {
  const leader = await otherPhone(phone)
  await leader.signInAs('buyer')
  await openGroup(leader, 3_110_353)
  await payByWechat(leader)
  await phone.signInAs('buyer')
  await phone.open(`${OFFER}?id=3110353`)
  await phone.front.getByRole('button', { name: '去拼单' }).first().click()
  await pressTwice(phone, '我要参团')
  await phone.expectPage(CHECKOUT)
  // The leader has paid and two places are left. Both are taken while this phone is already at the
  // checkout, so the refusal comes only on paying.
  await schoolmates(phone, '注册安全工程师《安全生产管理》刷题训练营', '同学参团', '同学参团')
  await phone.press('立即结算')
  await expect(page.getByText('该团已满员，请参加其他拼团')).toBeVisible()
  await page.goBack()
  await expectState(phone, '该团已满员，您可以开一个新团')
  await phone.press('更多拼团')
  await phone.expectPage(`${ACTIVITY}/goods_combination/index`)
  const end = phone.front.getByText('已全部加载')
  // Scrolling and looking are repeated together, because newly loaded entries push the end further
  // down. The short timeout lets the next scroll come soon.
  await expect(async () => {
    await phone.front.locator('.paged-list-end').scrollIntoViewIfNeeded()
    await expect(end).toBeVisible({ timeout: 500 })
  }).toPass()
})

test('a group that fails gives the money back', async ({ phone }) => {
  await phone.signInAs('buyer')
  await openGroup(phone, 3_140_246)
  // Paying from the balance makes the refund visible in the total that is read at the end.
  await phone.front.getByRole('radio', { name: /余额/ }).click()
  await phone.press('立即结算')
  await phone.expectPage(RESULT)
  await phone.press('查看订单')
  await phone.press('查看拼团')
  await expectState(phone, '拼团中，还差2人拼团成功')
  await schoolmates(phone, '中级会计《财务管理》刷题训练营', '结束拼团')
  await phone.returnToApp()
  await expectState(phone, '还差2人，拼团失败')
  await phone.press('再次开团')
  await phone.expectPage(OFFER)
  await phone.open('/packages/shop/pages/users/user_money/index')
  await expect(phone.front.getByText('总资产(元)')).toContainText('500.00')
})

test('the poster of a group is saved with a tap; one that is over has none, nor has one without its kind', async ({ page, phone }) => {
  const { userId } = await phone.signInAs('bargainer')
  await phone.open(`${ACTIVITY}/poster-poster/index?type=2&id=${userId * 1000 + 4}`)
  // Listens before the tap, as a download that starts at once would otherwise be missed.
  const saved = page.waitForEvent('download')
  await phone.press('保存海报')
  await expect(page.getByText('保存成功')).toBeVisible()
  await saved
  await phone.open(`${ACTIVITY}/poster-poster/index?type=2&id=${userId * 1000 + 1}`)
  await expectState(phone, '拼团已结束')
  await phone.open(`${ACTIVITY}/poster-poster/index?id=${userId * 1000 + 4}`)
  await expect(page.getByText('参数错误')).toBeVisible()
  await phone.expectPage('/views/homes/home/home')
})
