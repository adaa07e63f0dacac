/*
 * Runs the page stack against a browser history held in memory and compares what its pages live
 * through with an expected diary. A started app queues its navigations; life() lets them finish,
 * plays the part of the frame that draws pages, and hands over the diary since the last call.
 * Stack operations go through the stack, while press() moves the history first and tells the stack
 * afterwards, as the browser's keys do. Handing the history of one run to a second start stands
 * for a reload.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { events } from '../events'
import type { BrowserHistory } from './browser-history'
import type { OpenedPage } from './opened-page'
import { createStack } from './stack'
import type { PageDefinition } from './types'
import { toPage, type Page } from './use-page'

/** A browser's history in memory, with the keys that the learner presses. */
function createHistory(address: string, first = 0) {
  // A first position above 0 stands for an app that was reloaded deep in its history, with the
  // entries beneath it dropped: createHistory('/a', 60) has one entry, at position 60.
  let entries: { position: number; address: string; isKnown: boolean; beneath?: string; guard?: boolean }[] = [{ position: first, address, isKnown: first > 0 }]
  let hasLeft = false
  let now = 0
  let moved = (): void => {}
  // A jump past either end stops at the last entry there is, so a caller has to compare positions
  // afterwards to learn whether it arrived.
  const go = (delta: number): void => void (now = Math.min(Math.max(now + delta, 0), entries.length - 1))
  const browser: BrowserHistory = {
    position: () => entries[now]!.position,
    address: () => entries[now]!.address,
    beneath: () => entries[now]!.beneath,
    isKnown: () => entries[now]!.isKnown,
    // The index is raised before the slice, so the current entry is kept and those ahead of it go,
    // as in a browser. With four entries and now at 1, two are kept and the new one becomes index
    // 2.
    push: (position, to, beneath) => void (entries = [...entries.slice(0, ++now), { position, address: to, beneath, isKnown: true }]),
    replace: (position, to) => void (entries[now] = { ...entries[now], position, address: to, isKnown: true }),
    // The copy keeps the page's position, so going back from it changes only the guard flag; the
    // stack recognises a held back key by that.
    guard: () => void (entries = [...entries.slice(0, ++now), { ...entries[now - 1]!, guard: true }]),
    isGuarded: () => Boolean(entries[now]!.guard),
    leave: () => void (hasLeft = true),
    // Unlike press, this doesn't call the listener: a move that the stack asked for must not reach
    // it as a key press.
    travel: async (delta) => go(delta),
    onMove: (listener) => (moved = listener),
  }
  return {
    browser,
    // A function, because the flag's value would be copied on return and stay false.
    hasLeft: () => hasLeft,
    press: (delta: number): void => {
      go(delta)
      moved()
    },
  }
}

const definition = (path: string, tab = false): PageDefinition => ({
  path,
  tab,
  title: '',
  buttons: [],
  component: () => Promise.resolve({ default: {} }),
})

/** A running app on an address, and a diary of its pages' lives such as "a show". */
async function start(address = '/home', history = createHistory(address)) {
  const diary: string[] = []
  // Routes in here aren't drawn, so their pages have a component but never become loaded or ready.
  const loading = new Set<string>()
  const stack = createStack({
    pages: [definition('/home', true), definition('/study', true), definition('/a'), definition('/b'), definition('/c')],
    browser: history.browser,
  })

  /** What the frame around each page does once its component is there. */
  function draw(page: OpenedPage): void {
    if (page.loaded || page.view.closed || !page.view.component || loading.has(page.route)) return
    const note = (hook: string): void => void diary.push(`${page.route} ${hook}`)
    note('load')
    for (const hook of ['show', 'ready', 'hide', 'unload', 'backPressed'] as const) page.listen(hook, () => note(hook))
    // Has to be set before show(), which does nothing on a page that isn't loaded. A page covered
    // meanwhile skips the show and gets it when it is uncovered.
    page.loaded = true
    if (page.view.front) page.show()
    page.ready = true
    // The stack listens for this too: until then it drops a second opening of the same address.
    page.tell('ready')
  }

  /** Lets everything under way come to its end, and returns what the pages went through meanwhile. */
  async function life(): Promise<string[]> {
    // A timeout lets all pending promises run first, so queued navigations and fetched components
    // are there before the drawing; further turns catch what the drawing itself sets off.
    for (let turn = 0; turn < 3; turn++) {
      await new Promise((resolve) => setTimeout(resolve))
      for (const page of stack.drawn) draw(page)
    }
    // Empties the diary as well, so each call returns only what is new.
    return diary.splice(0)
  }

  stack.start()
  const first = await life()
  return { stack, life, loading, first, history, ...history, routes: () => stack.pages().map((page) => page.route) }
}

/**
 * Silences the log line of a refused navigation and counts it; the count is cleared before each
 * test because the spy is shared by all.
 */
const info = vi.spyOn(console, 'info').mockReturnValue()
beforeEach(() => void info.mockClear())

test('a page is loaded, shown, ready; covered and uncovered; and unloaded once', async () => {
  const { stack, life, first, routes } = await start()
  expect(first).toEqual(['home load', 'home show', 'home ready'])
  void stack.open('/a', { name: '造价 & 计量' })
  // The operation is only queued at this point, so the stack hasn't changed yet.
  expect(routes()).toEqual(['home'])
  expect(await life()).toEqual(['home hide', 'a load', 'a show', 'a ready'])
  expect(stack.top()).toMatchObject({ query: { name: '造价 & 计量' }, path: '/a' })
  void stack.back()
  expect(await life()).toEqual(['a unload', 'home show'])
})

test('a replaced page unloads first; the page beneath hears nothing', async () => {
  const { stack, life, routes, browser } = await start()
  void stack.open('/a')
  await life()
  void stack.replace('/b')
  expect(await life()).toEqual(['a unload', 'b load', 'b show', 'b ready'])
  expect(routes()).toEqual(['home', 'b'])
  // The new page takes over position 1 of the replaced one, so the way back still leads to home.
  expect([browser.position(), browser.address()]).toEqual([1, '/b'])
})

test('what a closing page sends is handled before the page beneath is shown', async () => {
  const { stack, life } = await start()
  void stack.open('/a')
  await life()
  const order: string[] = []
  events.on('chosen', () => order.push('chosen'))
  stack.pages()[0]!.listen('show', () => order.push('show'))
  stack.top()!.listen('unload', () => events.emit('chosen'))
  // Closing runs the unload listeners, then the stack waits for nextTick before it shows the page
  // beneath. Without that wait the page would show before it had handled the choice.
  await stack.back()
  expect(order).toEqual(['chosen', 'show'])
})

// The pages stand at positions 0 to 3. Back by 2 goes to 3 - 2 = 1, which is "a"; back by 9 is
// held at 0. A count that isn't a number, such as '2', means one step.
test.each([
  [1, ['home', 'a', 'b']],
  [2, ['home', 'a']],
  [9, ['home']],
  ['2', ['home', 'a', 'b']],
  [undefined, ['home', 'a', 'b']],
])('back %s of three pages above the tab leaves %j', async (count, left) => {
  const { stack, life, routes } = await start()
  for (const path of ['/a', '/b', '/c']) void stack.open(path)
  await life()
  await stack.back(count)
  expect(routes()).toEqual(left)
  // The pages passed over on the way are closed without being shown.
  expect((await life()).filter((line) => line.endsWith('show'))).toEqual([`${left.at(-1)} show`])
})

test('back on the only page leads to the first tab; on a tab it does nothing', async () => {
  const { stack, life, routes } = await start('/a?id=1')
  expect(await stack.back()).toBe(true)
  expect(await life()).toEqual(['a unload', 'home load', 'home show', 'home ready'])
  expect(routes()).toEqual(['home'])
  expect(await stack.back()).toBe(false)
  expect(await life()).toEqual([])
})

test('a tab page lives on while others stand in its place, until a relaunch', async () => {
  const { stack, life, routes } = await start()
  void stack.open('/a')
  void stack.open('/b')
  await life()
  void stack.switchTab('/study')
  expect(await life()).toEqual(['b unload', 'a unload', 'study load', 'study show', 'study ready'])
  void stack.switchTab('/home')
  // Home is the same page as before, kept among the tabs, so it shows again without a load.
  expect(await life()).toEqual(['study hide', 'home show'])
  void stack.open('/a')
  await life()
  void stack.relaunch('/study', { from: 'home' })
  // A relaunch ends the tab pages too: first the stack from the top, then study, which was set
  // aside and now loads anew.
  expect(await life()).toEqual(['a unload', 'home unload', 'study unload', 'study load', 'study show', 'study ready'])
  expect(stack.top()!.query).toEqual({ from: 'home' })
  void stack.relaunch('/a')
  expect(await life()).toEqual(['study unload', 'a load', 'a show', 'a ready'])
  expect(routes()).toEqual(['a'])
})

test('a second opening is dropped while the first is still opening', async () => {
  const { stack, life, loading, routes } = await start()
  loading.add('a')
  void stack.open('/a')
  // Refused at once, before anything is queued, since the address is noted as opening in the same
  // call.
  expect(await stack.open('/a')).toBe(false)
  await life()
  expect(await stack.open('/a')).toBe(false)
  loading.clear()
  await life()
  expect(await stack.open('/a')).toBe(true)
  expect(routes()).toEqual(['home', 'a', 'a'])
})

test('a page that was overtaken moves nothing', async () => {
  const { stack, life, routes } = await start()
  void stack.open('/a')
  await life()
  const page = stack.top()!
  void stack.open('/b')
  // These wait in the queue behind the opening of "b". When their turn comes "b" is in front, not
  // the page they were sent from, so each gives false.
  const moves = [stack.back(1, page), stack.replace('/c', {}, page), stack.open('/c', {}, page), stack.switchTab('/study', page)]
  expect(await Promise.all(moves)).toEqual([false, false, false, false])
  expect(routes()).toEqual(['home', 'a', 'b'])
})

test.each([
  ['open', '/nowhere'],
  ['open', '/study'],
  ['replace', '/study'],
  ['switchTab', '/a'],
  ['switchTab', '/study?tab=1'],
] as const)('to %s %s does nothing but log one line', async (operation, address) => {
  const { stack, life, routes } = await start()
  expect(await stack[operation](address)).toBe(false)
  expect(await life()).toEqual([])
  expect(routes()).toEqual(['home'])
  expect(info).toHaveBeenCalledOnce()
})

test('a run that begins at an unknown address opens the first tab', async () => {
  const { routes, browser } = await start('/nowhere?x=1')
  expect(routes()).toEqual(['home'])
  expect(browser.address()).toBe('/home')
})

test('the browser’s keys: back, also by several entries; forward opens anew, with its query', async () => {
  const { stack, life, routes, press } = await start()
  for (const path of ['/a?id=7', '/b', '/c']) void stack.open(path)
  await life()
  press(-1)
  expect(await life()).toEqual(['c backPressed', 'c unload', 'b show'])
  // Only the page in front hears of the back key; "a", passed over on the way, just unloads.
  press(-2)
  expect(await life()).toEqual(['b backPressed', 'b unload', 'a unload', 'home show'])
  press(1)
  expect(await life()).toEqual(['home hide', 'a load', 'a show', 'a ready'])
  expect(stack.top()!.query).toEqual({ id: '7' })
  // Jumps from position 1 to 3, so the stack is home, a, c with nothing at position 2.
  press(2)
  expect(await life()).toEqual(['a hide', 'c load', 'c show', 'c ready'])
  // The page between them wasn't opened again: it is now.
  press(-1)
  expect(await life()).toEqual(['c backPressed', 'c unload', 'b load', 'b show', 'b ready'])
  expect(routes()).toEqual(['home', 'a', 'b'])
})

test('after a reload the page and those beneath it know that the learner had them open', async () => {
  const before = await start()
  for (const path of ['/a', '/b']) void before.stack.open(path)
  await before.life()
  expect(before.stack.pages().map(({ wasOpen }) => wasOpen)).toEqual([false, false, false])
  // The second stack opens only the entry that the history stands on; those beneath are opened
  // when the learner gets to them.
  const { stack, life, press } = await start(undefined, before.history)
  expect(stack.top()).toMatchObject({ path: '/b', wasOpen: true })
  press(-1)
  await life()
  expect(stack.top()).toMatchObject({ path: '/a', wasOpen: true })
  void stack.open('/c')
  await life()
  expect(stack.top()).toMatchObject({ path: '/c', wasOpen: false })
})

test.each([
  [1, ['b'], 'b load'],
  [9, ['home'], 'home load'],
])('after a reload the way back by %i leads to %j, opened anew, and from there on to what lies beneath', async (count, left, opened) => {
  const before = await start()
  for (const path of ['/a', '/b?id=7', '/c']) void before.stack.open(path)
  await before.life()
  const { stack, life, routes } = await start(undefined, before.history)
  // Read from the history entry, since the new stack holds only "c". It is the path alone, without
  // the query.
  expect(stack.beneath()).toBe('/b')
  expect(await stack.back(count)).toBe(true)
  expect(await life()).toContain(opened)
  expect(routes()).toEqual(left)
  while (await stack.back()) await life()
  expect(routes()).toEqual(['home'])
})

test('where the browser has dropped the page before, the way back leads to the first tab', async () => {
  const { stack, life, routes } = await start(undefined, createHistory('/a', 60))
  // The history can't go to 59 and stays at 60, so the stack rewrites that entry as position 59
  // with the first tab's address and settles there.
  expect(await stack.back()).toBe(true)
  await life()
  expect(routes()).toEqual(['home'])
})

test('after a reload another tab, or another start, leaves nothing beneath it', async () => {
  const before = await start()
  for (const path of ['/a', '/b']) void before.stack.open(path)
  await before.life()
  const { stack, life, browser, routes } = await start(undefined, before.history)
  void stack.switchTab('/study')
  await life()
  // The browser is taken from position 2 back to 0 before its entry is rewritten, so the old
  // entries no longer lie beneath the tab.
  expect([routes(), browser.position()]).toEqual([['study'], 0])
})

test('a page closed while it loads never runs; one that is covered meanwhile is shown when uncovered', async () => {
  const { stack, life, loading } = await start()
  loading.add('a')
  void stack.open('/a')
  await life()
  void stack.back()
  loading.clear()
  // The closed page leaves no trace in the diary, not even an unload, because it never loaded.
  expect(await life()).toEqual(['home show'])
  loading.add('a')
  void stack.open('/a')
  void stack.open('/b')
  await life()
  loading.clear()
  expect(await life()).toEqual(['a load', 'a ready'])
  void stack.back()
  expect(await life()).toEqual(['b unload', 'a show'])
})

test('a page that opens while the app is in the background is shown when the learner returns', async () => {
  const { stack, life } = await start()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  void stack.open('/a')
  expect(await life()).toEqual(['home hide', 'a load', 'a ready'])
  hidden.mockRestore()
  // Stands in for the app's return to the foreground; the page was in front all along but its show
  // was held back while the document was hidden.
  stack.top()!.show()
  expect(await life()).toEqual(['a show'])
})

test('listeners end with their component, and on a closed page nothing starts any more', async () => {
  const { stack, life } = await start()
  void stack.open('/a')
  await life()
  const [home, closing] = stack.pages().map((page) => toPage(page)) as [Page, Page]
  const heard = vi.fn()
  const component = effectScope()
  component.run(() => home.onShow(heard))
  component.stop()
  // Uncovers home, whose show would reach the listener if it had outlived its component.
  await stack.back()
  closing.after(0, heard)
  closing.on('late', heard)
  events.emit('late')
  await life()
  expect(heard).not.toHaveBeenCalled()
})

// Above another page the stack travels forward again after each press. On the only page there is
// nothing beneath to return from, so a guard entry takes the press and is then put back.
test.each([
  ['above another one', '/home', ['/a'], -1],
  ['that is the only one', '/a', [], -1],
])('a page %s that holds the back key is asked each time, until it lets go', async (_, first, above, back) => {
  const { stack, life, press, routes, hasLeft } = await start(first)
  for (const path of above) void stack.open(path)
  await life()
  const asked = vi.fn()
  toPage(stack.top()!).holdBack(asked)
  // Gives the stack time to notice the hold and push the guard entry before the key is pressed.
  await life()
  press(back)
  await life()
  press(back)
  await life()
  expect([asked.mock.calls.length, routes().at(-1), hasLeft()]).toEqual([2, 'a', false])
  toPage(stack.top()!).holdBack()
  press(back)
  await life()
  // The last press isn't asked about: either "a" has closed, or, as the only page, it stays and
  // the browser leaves the app.
  expect([asked.mock.calls.length, routes().at(-1) === 'a' && !hasLeft()]).toEqual([2, false])
})

test('for another member the pages beneath begin anew, with their queries, once they show again; tab pages live on', async () => {
  const { stack, life, routes } = await start()
  void stack.open('/a', { id: 7 })
  void stack.open('/b')
  await life()
  stack.renewBeneath()
  // Its successor already has its place in the stack, but loads only once the learner goes back to
  // it.
  expect(await life()).toEqual(['a unload'])
  expect(routes()).toEqual(['home', 'a', 'b'])
  void stack.back()
  expect(await life()).toEqual(['b unload', 'a load', 'a show', 'a ready'])
  expect(stack.top()!.query).toEqual({ id: '7' })
  void stack.back()
  expect(await life()).toEqual(['a unload', 'home show'])
})
