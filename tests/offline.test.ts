import { expect, Phone, test } from './phone'
import { startOwnSchool } from './release'

const CATALOGUE = '/views/majors/course/majorCourse'
const KEPT = '/packages/course/views/downloadPage/downloadPage'

test.use({ serviceWorkers: 'allow' })

/** From then on the app starts without a network. */
const untilKept = (phone: Phone) => phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))

test('a page that a release has replaced comes after another try, and without a network the app starts all the same', async ({ browser }) => {
  const school = await startOwnSchool()
  const context = await browser.newContext({ baseURL: school.origin })
  const phone = new Phone(await context.newPage())
  try {
    await phone.open()
    await untilKept(phone)
    await phone.page.reload()
    await expect(phone.front.getByText('近期直播').first()).toBeVisible()
    school.release()
    await phone.press('选课')
    await phone.press('重试')
    await expect(phone.front.getByText('页面没有加载出来')).toBeHidden()
    await phone.expectPage(CATALOGUE)
    await expect(phone.front.getByRole('button', { name: /精讲班/ }).first()).toBeVisible()

    await context.setOffline(true)
    await phone.open()
    await phone.press('去看离线视频')
    await phone.expectPage(KEPT)
  } finally {
    await context.close()
    school.end()
  }
})
