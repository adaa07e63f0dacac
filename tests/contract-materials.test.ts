/*
 * Follows the materials of a contract between a member's phone and the school's office. A member
 * reaches the list through a link at the desk, fills in a form, and saves it as a draft or hands
 * it in; the office then refuses or grants it. Several tests hold back a request or end the
 * session midway, to check whose data a form shows and which state the list gives. Checks on a
 * second phone rely on what the school has stored.
 */
import type { Route } from '@playwright/test'
import type { MaterialItem } from '../src/services/school/materials'
import { addPictures, choose, openAs } from './forms'
import { expect, Phone, test } from './phone'

const LIST = '/packages/material/materialList/materialList'
const FORM = '/packages/material/material'
const BASICS = '学员基本信息'

const material = ({ front }: Phone, name: string) => front.getByRole('button', { name: new RegExp(`^${name}`) })

/** By the link that only the school's page has. */
async function openList(phone: Phone, account: string): Promise<void> {
  let address = ''
  // The link already contains `/mobile`, which is taken off because `phone.open` is given paths
  // without it.
  await phone.atDesk(async (desk) => (address = (await desk.getByRole('link', { name: `${account}的合同资料` }).getAttribute('href'))!))
  await phone.open(address.replace('/mobile', ''))
  await phone.expectPage(LIST)
}

test('a material keeps what was typed, goes to a second phone as a draft, and can be read once it is handed in', async ({ page, phone, browser }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  await openList(phone, account)
  const { front } = phone
  await material(phone, BASICS).click()
  await front.getByLabel('姓名').fill('何窈')
  await front.getByLabel('身份证号').fill('430104')
  await choose(phone, /所在行业/, '其他行业')
  await front.getByLabel('职称证').check()
  await choose(phone, /方便联系/)
  await choose(phone, /最近一份工作/)
  await phone.press('提交')
  await expect(page.getByText('请输入正确的身份证号')).toBeVisible()
  await front.getByLabel('身份证号').fill('430104199203041236')
  await phone.press('保存草稿')
  await expect(page.getByText('请上传图片')).toBeVisible()
  await page.goBack()
  // `materialData` is gone from the storage once the form is left, and yet what was typed has to
  // be there when it is opened again.
  expect(await phone.stored('materialData')).toBeNull()
  await material(phone, BASICS).click()
  await expect(front.getByLabel('身份证号')).toHaveValue('430104199203041236')
  // It may still be on its way.
  await addPictures(phone, /身份证照片/)
  await phone.press('保存草稿')
  await expect(material(phone, BASICS)).toContainText('草稿')

  // A new context shares no storage with the first phone, so each value checked below must come
  // from the draft at the school.
  const other = new Phone(await (await browser.newContext({ viewport: { width: 375, height: 812 } })).newPage())
  await other.open(new URL(page.url()).pathname.replace('/mobile', '') + new URL(page.url()).search)
  await other.logIn(account)
  await material(other, BASICS).click()
  await expect(other.front.getByLabel('姓名')).toHaveValue('何窈')
  await expect(other.front.getByRole('button', { name: /所在行业/ })).toContainText('其他行业')
  await expect(other.front.getByLabel('职称证')).toBeChecked()
  await expect(other.front.getByRole('button', { name: /方便联系/ })).toContainText('09:00:00-09:00:00')
  await expect(other.front.getByRole('button', { name: /最近一份工作/ })).toContainText('至')
  const picture = other.front.getByRole('button', { name: /^查看图片/ }).getByRole('presentation')
  // A broken image can be visible too; its natural width is above zero only once it has really
  // loaded.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await other.press('提交')
  await expect(material(other, BASICS)).toContainText('待审核')
  await material(other, BASICS).click()
  await expect(other.front.getByText('430104199203041236')).toBeVisible()
  // No text field and no button to hand it in: the form can now only be read.
  await expect(other.front.getByRole('textbox')).toHaveCount(0)
  await expect(other.front.getByRole('button', { name: '提交' })).toHaveCount(0)
})

test('a draft that was saved elsewhere is newer than what was typed here, and who leaves too soon still sees what has arrived', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  await openList(phone, account)
  const headers = { Authorization: `Bearer ${await phone.stored('token')}` }
  // Posts with the member's own token but past the page, as another device would, so this phone
  // knows nothing of the change.
  const call = async (name: string, data: object) => (await page.request.post(`/api-pro/school/member/material/${name}`, { headers, data })).json()
  const forms: MaterialItem[] = (await call('getForm', { contractId: new URL(page.url()).searchParams.get('id') })).data
  const { cid, fid } = forms.find(({ pname }) => pname === '邮寄信息')!
  const address = phone.front.getByLabel('教材邮寄地址')
  await material(phone, '邮寄信息').click()
  await address.fill('旧地址')
  await page.goBack()
  const formJson = JSON.stringify({ address: '新地址', remark: '' })
  // Saved after 旧地址 was typed, so when the form is opened again the school's 新地址 has to win over
  // what this phone remembers.
  await call('save', { dataType: 1, dataId: cid, formId: fid, status: 3, formJson })
  await page.reload()
  await material(phone, '邮寄信息').click()
  await expect(address).toHaveValue('新地址')

  // Resolves with the route itself as soon as the request goes out. The save then hangs until
  // `continue`, which gives time to leave the form and see the list still at 草稿.
  const sent = new Promise<Route>((hold) => void page.route('**/material/save', hold))
  await phone.press('提交')
  const save = await sent
  await page.goBack()
  await expect(material(phone, '邮寄信息')).toContainText('草稿')
  await save.continue()
  await expect(material(phone, '邮寄信息')).toContainText('待审核')
})

test('the office refuses a material with a reason, and grants it once it is mended', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  await openList(phone, account)
  const diploma = material(phone, '学历证明')
  // Plays the office: finds the member's entry, makes sure that its picture can be fetched from
  // the desk, and decides. It waits until the entry has left the list, so the reload on the phone
  // comes after the decision.
  const review = (answer: string, reason = ''): Promise<void> =>
    phone.atDesk(async (desk) => {
      const entry = desk.getByRole('listitem').filter({ hasText: `${account}，学历证明` })
      const picture = await entry.getByRole('link', { name: '查看' }).getAttribute('href')
      await expect(await desk.request.get(picture!)).toBeOK()
      await entry.getByLabel('拒绝原因').fill(reason)
      await entry.getByRole('button', { name: answer }).click()
      await expect(entry).toHaveCount(0)
    })
  // The angle brackets show that the reason appears as plain text; as markup they would be
  // swallowed.
  await review('拒绝', '照片不清楚 <请重拍>')
  await page.reload()
  await expect(diploma).toContainText('拒绝原因:照片不清楚 <请重拍>')
  await diploma.click()
  await phone.expectPage(FORM)
  await phone.press('删除图片1')
  await addPictures(phone, /毕业证照片/)
  await phone.press('提交')
  await expect(diploma).toContainText('待审核')
  await review('通过')
  await page.reload()
  await expect(diploma).toContainText('通过')
})

test('who signs in after a lapsed login finds nothing of another one’s material, whichever way they come', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  const other = await phone.personLike('learner')
  await openList(phone, account)
  await material(phone, '从业年限说明').click()
  await phone.front.getByLabel('从业经历').fill('2015年至今任安全员')
  await phone.endSession()
  await phone.press('提交')
  await phone.expectPage('/packages/shop/pages/users/login/index')
  await page.reload()
  await phone.logIn(other.account)
  await expect(phone.front).not.toHaveAttribute('data-page', '/packages/shop/pages/users/login/index')
  // Two ways to the form that the first member left open: back through the history, and straight
  // by its address.
  for (const come of [() => page.goBack(), () => phone.open(`${FORM}?isEdit=1`)]) {
    await come()
    // The check for absence would pass at once on a page that is still empty, so the requests have
    // to settle and the page has to show first.
    await page.waitForLoadState('networkidle')
    await expect(phone.front).toBeVisible()
    await expect(page.getByLabel('从业经历')).toHaveCount(0)
  }
})

test('the file of a material opens, and that of a computer can only be added there', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  await openList(phone, account)
  await material(phone, '工作证明').click()
  const fetched = page.waitForResponse('**/outline.pdf')
  await phone.press('outline.pdf')
  expect((await fetched).status()).toBe(200)
  await phone.open('/packages/material/requirement/requirement?formId=303&courseId=110316')
  await phone.front.getByRole('button', { name: /单位证明/ }).click()
  await expect(page.getByText('文件上传请在PC端进行')).toBeVisible()
})

test('a picture that arrives after its form was left is in the draft', async ({ page, phone }) => {
  const { account } = await openAs(phone, 'applicant', '/')
  await openList(phone, account)
  await material(phone, BASICS).click()
  const sent = new Promise<Route>((hold) => void page.route('**/uploadIcon', hold))
  await addPictures(phone, /身份证照片/)
  // The upload is under way but unanswered while the form is left, so the picture can only arrive
  // after that.
  const upload = await sent
  await page.goBack()
  await phone.expectPage(LIST)
  // Set up before the upload is let go, so that its answer can't be missed. The form is opened
  // again only when the answer is there.
  const arrived = page.waitForResponse('**/uploadIcon')
  await upload.continue()
  await arrived
  await material(phone, BASICS).click()
  await expect(phone.front.getByRole('button', { name: '查看图片1' })).toBeVisible()
})

test('a field takes six pictures, and says so', async ({ page, phone }) => {
  await openAs(phone, 'applicant', '/packages/material/requirement/requirement?formId=303&courseId=110316')
  for (let count = 1; count <= 6; count++) {
    await addPictures(phone, /工作证照片/)
    // Waits for each picture to show before the next is added, so the tap after the loop is
    // certain to be the seventh.
    await expect(phone.front.getByRole('button', { name: /^查看图片/ })).toHaveCount(count)
  }
  await phone.front.getByRole('button', { name: /工作证照片/ }).click()
  await expect(page.getByText('最多上传6张')).toBeVisible()
})

test('at a computer the list stands on the desktop site', async ({ page, phone }) => {
  const elsewhere = new URL('http://127.0.0.1')
  // The route answers each request to this address itself, so no server has to listen there.
  await page.route(`${elsewhere.href}**`, (route) => route.fulfill({ body: 'desktop' }))
  await phone.store({ config: { pcUrl: elsewhere.href } })
  await openAs(phone, 'applicant', `${LIST}?id=7`)
  // The desktop address is the path of the page without `/packages`, with its query kept.
  await expect(page).toHaveURL(`${elsewhere.href}material/materialList/materialList?id=7`)
})
