/*
 * These tests bargain for courses: somebody begins and cuts once, friends cut further, and the
 * price reached is ordered or the bargain given up. The address of a bargain carries the course as
 * id and its starter as startBargainUid, which is how a friend's page knows whom to help. Friends
 * get a phone of their own, so what they do shows on the starter's page only after a reload or a
 * return to the app. Several tests also count the page sections, so that moving around doesn't
 * pile up copies of a page.
 */
import { ACTIVITY, otherPhone, schoolmates } from './activities'
import { codeOn } from './poster'
import { expect, test, type Phone } from './phone'
import { CHECKOUT, inWallet, RESULT, SHOP } from './shopping'

const DETAILS = `${ACTIVITY}/goods_bargain_details/index`
const LIST = `${ACTIVITY}/goods_bargain/index`
const RECORDS = `${ACTIVITY}/bargain/index`

/**
 * An entry counts as a cut only with an amount in it, such as 已砍69.36元, so other list items don't
 * disturb the count.
 */
const cuts = ({ front }: Phone) => front.getByRole('listitem').filter({ hasText: /已砍[\d.]+元/ })
const notice = ({ front }: Phone, title: string) => front.getByRole('dialog', { name: title })

/** Begins to bargain for that course, and has cut once. */
async function begin(phone: Phone, id: number): Promise<void> {
  // Needs somebody signed in who isn't bargaining for this course yet. Closing the notice also
  // waits for it, so the first cut is made when this returns.
  await phone.open(`${DETAILS}?id=${id}`)
  await phone.press('立即参与砍价')
  await notice(phone, '您已砍掉').getByRole('button', { name: '关闭' }).last().click()
}

// Friends have phones of their own.
test.slow()

test('a friend scans the poster, signs in and cuts the price', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.store({ startFlag: true, protrolFlag: true })
  await phone.atDesk(async (desk) => expect(desk.getByRole('link', { name: '砍价列表' })).toHaveAttribute('href', /orgDeptId=1184/))
  await phone.open(LIST)
  const item = phone.front.getByRole('button', { name: /一级建造师.*错题复盘营/ })
  await item.click()
  await phone.press('返回砍价列表')
  await phone.expectPage(LIST)
  // The button led back to the list that was already there instead of opening another on top.
  await expect(page.locator('section[data-page]')).toHaveCount(1)
  await item.click()
  await phone.expectPage(DETAILS)
  // A locator is looked up anew at each use, so the same item is now the course on the details
  // page and leads on to the shop.
  await item.click()
  await phone.expectPage(`${SHOP}/goods_details/index`)
  await expect(phone.front.getByRole('button', { name: '立即购买' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '加入购物车' })).toBeHidden()
  await page.goBack()
  await phone.expectPage(DETAILS)
  await phone.press('立即参与砍价')
  await expect(notice(phone, '您已砍掉').getByText('69.36')).toBeVisible()
  await notice(phone, '您已砍掉').getByRole('button', { name: '邀请好友帮砍价' }).click()
  await expect(phone.front.getByRole('img', { name: /海报$/ })).toBeVisible()
  // The download is awaited from before the press, or a quick one could be missed.
  const saved = page.waitForEvent('download')
  await phone.press('保存海报')
  const { pathname, search } = await codeOn(page, await saved, [370, 610])

  const friend = await otherPhone(phone)
  const { account } = await friend.personLike('learner')
  // The friend follows the address read from the saved picture. Its /mobile is taken off because
  // open is given paths without it.
  await friend.open(pathname.replace('/mobile', '') + search)
  // Still a guest, the friend sees the starter's button. After the login the same page offers to
  // help instead.
  await friend.press('立即参与砍价')
  await friend.logIn(account)
  await friend.expectPage(DETAILS)
  await friend.press('帮好友砍一刀')
  await notice(friend, '帮好友砍掉').getByRole('button', { name: '关闭' }).last().click()
  await expect(friend.front.getByText('已成功帮助好友砍价')).toBeVisible()

  await page.reload()
  // One cut is the starter's own and the other the friend's.
  await expect(cuts(phone)).toHaveCount(2)
})

test('a cut whose answer is lost counts once', async ({ page, phone }) => {
  const starter = await otherPhone(phone)
  const { userId } = await starter.signInAs('buyer')
  await begin(starter, 2_110_453)
  await phone.signInAs('learner')
  // The cut reaches the school and only its answer is dropped. The page has to find out by itself
  // that it counted: 2 cuts are right, 3 would mean it was made twice.
  await page.route('**/postBargainHelp', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await phone.open(`${DETAILS}?id=2110453&startBargainUid=${userId}`)
  await phone.press('帮好友砍一刀')
  await expect(cuts(phone)).toHaveCount(2)
  await expect(phone.front.getByText('已成功帮助好友砍价')).toBeVisible()
})

test('what is over leads a guest to no second page of it', async ({ phone }) => {
  await phone.open(`${ACTIVITY}/goods_bargain/index`)
  await expect(phone.front.getByRole('button', { name: /二级建造师历年真题详解/ })).toContainText('已结束')
  // An empty startBargainUid has to lead to the same closed page as none at all.
  for (const query of ['id=4301', 'id=4301&startBargainUid=']) {
    await phone.open(`${DETAILS}?${query}`)
    await expect(phone.front.getByRole('button', { name: '活动已结束' })).toBeDisabled()
  }
})

test('a bargain for followers alone doesn’t begin, which is no failure', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await page.route('**/postBargainStart', (route) => route.fulfill({ json: { code: 'subscribe' } }))
  await phone.open(`${DETAILS}?id=2110453`)
  const answered = page.waitForResponse('**/postBargainStart')
  await phone.press('立即参与砍价')
  // No toast is also what the page shows before the answer comes, so the last check would prove
  // nothing without this wait.
  await answered
  await expect(phone.front.getByRole('button', { name: '立即参与砍价' })).toBeEnabled()
  await expect(page.locator('.van-toast')).toHaveCount(0)
})

test('a friend is offered nothing until the bargain is known', async ({ page, phone }) => {
  const starter = await otherPhone(phone)
  const { userId } = await starter.signInAs('buyer')
  await begin(starter, 2_110_453)
  await phone.signInAs('learner')
  // Without this answer the page can't tell whose bargain it is. It may offer neither a start of
  // one's own nor an empty list of helpers, both of which could be untrue.
  await page.route('**/getBargainUser?*', (route) => route.abort())
  await phone.open(`${DETAILS}?id=2110453&startBargainUid=${userId}`)
  await expect(phone.front.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '立即参与砍价' })).toBeHidden()
  await expect(phone.front.getByText('暂无助力记录')).toBeHidden()
  await page.unroute('**/getBargainUser?*')
  await phone.front.getByRole('button', { name: '重新加载' }).click()
  await expect(phone.front.getByRole('button', { name: '帮好友砍一刀' })).toBeVisible()
})

test('the lowest price is ordered once and paid later; another bargain is given up', async ({ page, phone }) => {
  const record = (name: string) => phone.front.getByRole('article').filter({ hasText: name })
  await phone.signInAs('buyer')
  await phone.open(RECORDS)
  await phone.press('去砍价')
  await phone.expectPage(LIST)
  await begin(phone, 2_140_439)
  await schoolmates(phone, '经济师《专业知识与实务》刷题训练营', '砍到最低价')
  // The others' cuts happened outside this page, which learns of them on the return.
  await phone.returnToApp()
  await expect(phone.front.getByText('恭喜您砍价成功，快去支付吧~')).toBeVisible()
  await phone.open(RECORDS)
  await record('刷题训练营').getByRole('button', { name: '立即支付' }).click()
  await phone.expectPage(CHECKOUT)
  await expect(phone.front.getByText('￥79.60').first()).toBeVisible()
  await phone.press('立即结算')
  // Cancelling the payment leaves the order in place. The record then asks for the same ￥79.60,
  // and its button opens the ways to pay instead of the checkout, so nothing is ordered twice.
  await inWallet(phone, '取消')
  await phone.expectPage(RESULT)
  await page.goBack()
  await phone.expectPage(RECORDS)
  await expect(record('刷题训练营')).toContainText('待付款，应付￥79.60')
  await phone.press('立即支付')
  await phone.front.getByRole('dialog', { name: '选择付款方式' }).getByRole('button', { name: /余额支付/ }).click()
  await expect(page.getByText('余额支付成功')).toBeVisible()
  await expect(phone.front.getByText('已完成')).toBeVisible()

  await begin(phone, 2_140_440)
  await phone.open(RECORDS)
  await phone.press('取消砍价')
  await expect(page.getByRole('dialog')).toContainText('这件商品也不能再砍价')
  await phone.answer('确定')
  await expect(page.getByText('取消成功')).toBeVisible()
  // The record is found by 已取消, so this looks at its state after the cancellation, when a lowest
  // price no longer means anything.
  await expect(record('已取消')).not.toContainText('最低')
  await record('已取消').getByRole('button').first().click()
  await phone.expectPage(DETAILS)
  // A cancelled bargain still opens its course, but with the separate price alone.
  await expect(phone.front.getByText('单独购买: ￥')).toBeVisible()
  await expect(phone.front.getByText('最低价')).toBeHidden()
  await phone.press('查看记录')
  await phone.expectPage(RECORDS)
  await expect(page.locator('section[data-page]')).toHaveCount(1)
})

test('what is sold out or taken down leads nobody on', async ({ page, phone }) => {
  await phone.signInAs('bargainer')
  await phone.open(RECORDS)
  const record = phone.front.getByRole('article').filter({ hasText: '已售罄' })
  await expect(record.getByRole('button', { name: '取消砍价' })).toBeVisible()
  // The other button was found first, so the record is drawn and this absence is real.
  await expect(record.getByRole('button', { name: '继续砍价' })).toHaveCount(0)

  await phone.open(LIST)
  await phone.once('**/getBargainDetail?*', (route) => route.fulfill({ json: { code: 500, msg: '商品已下架' } }))
  await phone.front.getByRole('button', { name: /错题复盘营/ }).first().click()
  await expect(page.getByText('商品已下架')).toBeVisible()
  // A refused course leaves the reader on the list, with no empty details page opened above it.
  await phone.expectPage(LIST)
  await expect(page.locator('section[data-page]')).toHaveCount(1)
})
