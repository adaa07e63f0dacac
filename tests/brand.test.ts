/*
 * Visits the platform's public pages as a phone and as a computer, checking that each is sent to
 * the form made for it and that the menus lead to the right part. The trial form is taken through
 * a wrong number, two kinds of failure and a double tap. Device settings belong to the describe
 * blocks, so a new test has to go into the block whose device it needs.
 */
import { expect, test } from './phone'

const BRAND = '/mobile/hybrid/html/brand'
const PHONE = 'Mozilla/5.0 (Linux; Android 13; Pixel 7) AppleWebKit/537.36 Chrome/120.0 Mobile Safari/537.36'

test.describe('on a phone', () => {
  test.use({ userAgent: PHONE })

  test('the platform’s site opens in its own form and takes one trial request for two taps', async ({ page }) => {
    await page.goto(`${BRAND}/pc`)
    await expect(page).toHaveURL(/brand\/mobile\.html$/)
    // Used up from the front: a refusal with its own words, then a server error without usable
    // ones. With the list empty, requests go through to the server.
    const refusals = [{ json: { code: 500, msg: '今日申请已满' } }, { status: 500, json: { error: 'Internal Server Error' } }]
    const sent: string[] = []
    await page.route('**/common/addOrgfree', async (route) => {
      sent.push(route.request().postData()!)
      await (refusals.length ? route.fulfill(refusals.shift()) : route.continue())
    })
    await page.getByRole('button', { name: '免费试用' }).first().click()
    const form = page.getByRole('dialog', { name: '免费试用' })
    const send = form.getByRole('button', { name: '提交' })
    await form.getByLabel('姓名').fill('试用者')
    await form.getByLabel('手机号').fill('1380000000')
    await send.click()
    await expect(form.getByText('请输入正确的手机号')).toBeVisible()
    // The number has ten digits, one too few, so it must be stopped before anything is sent.
    expect(sent).toEqual([])
    await form.getByLabel('手机号').fill('13800000000')
    await form.getByLabel('手机号').press('Enter')
    // Enter in a field moves on to the next one and must not send the form.
    await expect(form.getByLabel('备注')).toBeFocused()
    expect(sent).toEqual([])
    await send.click()
    await expect(form.getByText('今日申请已满')).toBeVisible()
    await expect(form.getByLabel('姓名')).toHaveValue('试用者')
    await send.click()
    await expect(form.getByText('提交失败，请稍后再试')).toBeVisible()
    await send.dblclick()
    await expect(form).toBeHidden()
    await expect(page.getByText('提交成功')).toBeVisible()
    // Two failed requests and one that succeeded: the double click added a single request, not
    // two.
    expect(sent).toHaveLength(3)
    await page.getByRole('button', { name: '免费试用' }).first().click()
    await expect(form.getByLabel('姓名')).toHaveValue('')
  })

  test('the menu comes from the side and leads to a part of the page', async ({ page }) => {
    await page.goto(`${BRAND}/mobile`)
    await page.getByRole('button', { name: '菜单' }).click()
    await page.getByRole('button', { name: '合作案例' }).click()
    await expect(page.getByRole('heading', { name: '合作案例' })).toBeInViewport()
    // The entry is hidden again, so choosing it also closed the menu.
    await expect(page.getByRole('button', { name: '合作案例' })).toBeHidden()
  })
})

test.describe('on a computer', () => {
  test.use({ viewport: { width: 1024, height: 700 }, hasTouch: false })

  test('both pages of the site lead to the same cases, and every text can be read', async ({ page }) => {
    await page.goto(`${BRAND}/mobile`)
    await expect(page).toHaveURL(/brand\/pc\.html$/)
    const cases = page.getByRole('heading', { name: '合作案例' })
    await page.getByRole('button', { name: '合作案例' }).click()
    await expect(cases).toBeInViewport()
    await page.getByRole('link', { name: '关于我们' }).click()
    await page.getByRole('link', { name: '合作案例' }).click()
    await expect(page).toHaveURL(/pc\.html#nav5$/)
    await expect(cases).toBeInViewport()
    // Takes in each element below body, also those without text of their own, so a single size
    // under 12 pixels anywhere fails the test.
    const sizes = await page.evaluate(() => Array.from(document.querySelectorAll('body *'), (element) => parseFloat(getComputedStyle(element).fontSize)))
    expect(Math.min(...sizes)).toBeGreaterThanOrEqual(12)
  })

  test('a narrow window has the phones’ menu, and a wide one the computers’ again', async ({ page }) => {
    await page.goto(`${BRAND}/pc`)
    await page.setViewportSize({ width: 740, height: 700 })
    await page.getByRole('button', { name: '菜单' }).click()
    await page.getByRole('button', { name: '联系方式' }).click()
    await expect(page.getByRole('heading', { name: '联系我们' })).toBeInViewport()
    // A scroll width equal to the window's 740 means that nothing sticks out sideways.
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(740)
    await page.setViewportSize({ width: 1024, height: 700 })
    await expect(page.getByRole('button', { name: '合作案例' })).toBeVisible()
  })

  test('the introduction ends with its dialog', async ({ page }) => {
    await page.goto(`${BRAND}/about`)
    await page.getByRole('button', { name: '看一节示范课' }).click()
    await expect(page.locator('video')).toHaveAttribute('src', /\.mp4$/)
    await page.keyboard.press('Escape')
    // The video has to leave the page altogether, since a merely hidden one could go on playing.
    await expect(page.locator('video')).toHaveCount(0)
  })
})
