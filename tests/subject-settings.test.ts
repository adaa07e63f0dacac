/*
 * Plays the subject settings page in a browser and compares two views of the same list: the
 * switches on the page, read by `names`, and the stored `curSubjectList`, read by `shown`. Each
 * test signs in and opens the page first, then changes order or visibility by finger, key or
 * switch. Changes reach storage some time after the gesture, so the lists are polled wherever no
 * earlier step has waited for them.
 */
import { expect, test, type Phone } from './phone'

const SETTINGS = '/packages/exam/set/set'
const UPDATE = '**/mySubject/status/update'

/**
 * A label such as 显示项目管理 becomes 项目管理, in the order of the page. `evaluateAll` does not wait for
 * elements, so it answers an empty list before the switches are there; poll it after opening or
 * reloading.
 */
const names = (phone: Phone): Promise<string[]> =>
  phone.front.getByRole('switch').evaluateAll((switches) => switches.map((own) => own.getAttribute('aria-label')!.replace('显示', '')))

/** What every other page goes by. */
const shown = async (phone: Phone): Promise<string[]> =>
  ((await phone.stored('curSubjectList')) ?? []).filter(({ isShow }: { isShow: number }) => isShow === 0).map(({ label }: { label: string }) => label)

const toggle = (phone: Phone, name: string): Promise<void> => phone.front.getByRole('switch', { name: `显示${name}` }).click()

/** A finger takes a row by its handle, and lets go of it over the place of another one. */
async function drag(phone: Phone, name: string, over: string): Promise<void> {
  const middle = async (of: string) => {
    const { x, y, width, height } = (await phone.front.getByRole('button', { name: `移动${of}` }).boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }
  const [from, to] = [await middle(name), await middle(over)]
  const finger = await phone.page.context().newCDPSession(phone.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  // Touch events go in through the browser's debugging protocol. A `touchEnd` has to carry no
  // points, which is why the last call passes none.
  await touch('touchStart', from)
  // The finger moves straight up or down in four steps: from 300 to 100 it passes 280, 220, 160
  // and 100. The last step must land on the middle of the other row.
  for (const part of [0.1, 0.4, 0.7, 1]) await touch('touchMove', { x: from.x, y: from.y + (to.y - from.y) * part })
  await touch('touchEnd')
}

test('subjects are brought into order and hidden, and one always stays', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(SETTINGS)
  await expect.poll(() => names(phone)).toEqual(['工程经济', '项目管理', '工程法规', '建筑实务'])
  await drag(phone, '工程法规', '工程经济')
  await toggle(phone, '项目管理')
  expect(await names(phone)).toEqual(['工程法规', '工程经济', '项目管理', '建筑实务'])
  await expect.poll(() => shown(phone)).toEqual(['工程法规', '工程经济', '建筑实务'])

  // Three subjects are shown at this point. The first two presses leave one, so the third is the
  // one that must be refused.
  await toggle(phone, '工程经济')
  await toggle(phone, '建筑实务')
  await toggle(phone, '工程法规')
  await expect(page.getByText('至少保留一个科目')).toBeVisible()
  await expect(phone.front.getByRole('switch', { name: '显示工程法规' })).toBeChecked()
  await expect.poll(() => shown(phone)).toEqual(['工程法规'])

  await page.reload()
  await expect.poll(() => names(phone)).toEqual(['工程法规', '工程经济', '项目管理', '建筑实务'])
  await expect(phone.front.getByRole('switch', { checked: true })).toHaveCount(1)
})

test('a refused change says why, and changes nothing elsewhere', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(SETTINGS)
  await expect.poll(() => shown(phone)).toHaveLength(4)
  // The refusal arrives with HTTP status 200 and stands in the body's `code`, so a check of the
  // status alone would take it for success.
  await page.route(UPDATE, (route) => route.fulfill({ json: { code: 500, msg: '系统维护中，请稍后再试' } }))
  await toggle(phone, '项目管理')
  await expect(page.getByText('系统维护中，请稍后再试')).toBeVisible()
  expect(await shown(phone)).toHaveLength(4)
})

test('on a slow line the newest order wins', async ({ page, phone }) => {
  await phone.signInAs('buyer')
  await phone.open(SETTINGS)
  await expect.poll(() => names(phone)).toHaveLength(4)
  let wait = 1200
  await page.route(UPDATE, async (route) => {
    // Taken and reset before the first `await`, so the first update is held for 1200 ms and later
    // ones for none. Updates sent side by side would reach the school with the oldest last.
    const own = wait
    wait = 0
    await new Promise((resolve) => setTimeout(resolve, own))
    await route.continue()
  })
  await phone.front.getByRole('button', { name: '移动建筑实务' }).press('ArrowUp')
  // These two presses go to whatever has the focus, so the handle must keep it while its row
  // moves. Three steps take the row from fourth place to first.
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowUp')
  await expect.poll(() => shown(phone)).toEqual(['建筑实务', '工程经济', '项目管理', '工程法规'])
  await page.reload()
  await expect.poll(() => names(phone)).toEqual(['建筑实务', '工程经济', '项目管理', '工程法规'])
})
