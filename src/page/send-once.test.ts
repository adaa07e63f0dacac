/*
 * Plays a shop that pays each time it is asked, and checks when `sendOnce` lets a payment go out,
 * holds it back or asks the learner first. `start` loads the modules anew while `localStorage` and
 * `paid` stay, as when the app is opened again on the same phone. `pay` then sends one payment
 * with a chosen fate, answers the question if one is expected, and returns what the learner hears.
 * The length of `paid` shows what has really happened at the shop.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { refusalText, UNANSWERED } from '@/calls'

/** What a shop has paid out: it does so each time that it is asked. */
const paid: { memberId: number; card: string }[] = []

/** What is heard where another one has arrived. */
const FORMER = '上一笔已付'

/** What comes of a call; "left": the app ends before its answer, with the call at the shop or still on its way there. */
type Fate = 'answered' | 'lost' | 'lost on the way there' | 'refused' | 'left' | 'left on the way there'

/** Starts the app anew on the same phone. */
async function start(memberId = 7) {
  // This also forgets the calls under way, so only what is in `localStorage` outlasts it. The
  // imports below have to follow it to get the new modules.
  vi.resetModules()
  const { createPinia, setActivePinia } = await import('pinia')
  setActivePinia(createPinia())
  const { useSession } = await import('@/store/session')
  useSession().setUserInfo({ userId: memberId })
  const { installPages } = await import('@/runtime')
  installPages([])
  const { sendOnce } = await import('./send-once')
  const { messages } = await import('@/runtime/messages')

  /** "sent", or what the learner hears in place of that; `agrees`: what the learner answers if they are asked. */
  async function pay(card: string, fate: Fate, { agrees = undefined as boolean | undefined, looks = true, each = false } = {}): Promise<unknown> {
    const send = async (): Promise<void> => {
      if (fate === 'refused') throw '余额不足'
      // The two fates that end in "there" don't reach the shop, so `paid` stays as it was.
      if (!fate.endsWith('there')) paid.push({ memberId, card })
      if (fate.startsWith('left')) await new Promise(() => undefined)
      if (fate.startsWith('lost')) throw UNANSWERED
    }
    // It grows by one with each payment of this member: 1 after a noted 0 means that it has
    // arrived.
    const look = async () => paid.filter((own) => own.memberId === memberId).length
    const asked = sendOnce(['pay'], { send, look: looks ? look : undefined, content: card, each, maybe: '可能已付', former: FORMER } as Parameters<typeof sendOnce>[1])
      .then(() => 'sent')
      .catch(refusalText)
    // Time for the call to end or to open its question, so that the modals can be counted.
    await new Promise((resolve) => setTimeout(resolve))
    expect(messages.modals.length).toBe(agrees === undefined ? 0 : 1)
    messages.modals[0]?.answer(agrees)
    // The `send` of a call that is left never settles, so waiting for it would hang the test.
    return fate.startsWith('left') ? undefined : asked
  }
  return { pay, signOut: () => useSession().clearUserInfo() }
}

beforeEach(() => {
  localStorage.clear()
  paid.length = 0
})

// A lost answer still ends as sent, since looking finds 1 payment after 0. A refusal removes the
// note, so the next try goes out unasked.
test.each<[Fate, unknown, unknown, number]>([
  ['answered', 'sent', 'sent', 2],
  ['lost', 'sent', 'sent', 2],
  ['refused', '余额不足', 'sent', 1],
])('a call that is %s ends as %s, and the next one as %s', async (fate, first, second, times) => {
  const { pay } = await start()
  expect([await pay('6222', fate), await pay('6222', 'answered')]).toEqual([first, second])
  expect(paid.length).toBe(times)
})

test.each([
  ['isn’t sent again', 7, '6222', false, 'sent', 1],
  ['is told of where another one is wanted', 7, '6333', false, FORMER, 1],
  ['is told of where two alike are two', 7, '6222', true, FORMER, 1],
  ['is nothing to another member', 8, '6222', true, 'sent', 2],
])('what has arrived before the app ended %s', async (_, memberId, card, each, outcome, times) => {
  await (await start()).pay('6222', 'left')
  const { pay } = await start(memberId)
  expect(await pay(card, 'answered', { each })).toBe(outcome)
  expect(paid.length).toBe(times)
  // Whatever came of the last try, its note is gone, so this one goes out.
  expect(await pay(card, 'answered')).toBe('sent')
  expect(paid.length).toBe(times + 1)
})

test.each<[string, Fate, string]>([
  ['the app has ended', 'left on the way there', '6222'],
  ['the answer got lost', 'lost on the way there', '6222'],
  ['something else is wanted', 'lost on the way there', '6333'],
])('while it may still arrive the learner is asked, also when %s, and after that it goes out', async (_, fate, card) => {
  await (await start()).pay('6222', fate)
  const { pay } = await start()
  expect(await pay(card, 'answered', { agrees: false })).toBe('')
  expect(paid.length).toBe(0)
  // A note counts as on its way for 60 seconds. At 61, with the shop's count still 0, it goes out
  // without a question.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000)
  expect(await pay('6222', 'answered')).toBe('sent')
  vi.restoreAllMocks()
})

test('where nothing shows whether it has arrived, the learner decides, once for each doubt', async () => {
  const looks = false
  const { pay } = await start()
  expect(await pay('6222', 'lost', { looks })).toBe('没有收到答复，可能已付')
  expect(await pay('6222', 'answered', { looks, agrees: false })).toBe('')
  // The answer to this call clears the doubt, so the one after it goes out unasked.
  expect(await pay('6222', 'answered', { looks, agrees: true })).toBe('sent')
  expect(await pay('6222', 'answered', { looks })).toBe('sent')
})

test('who leaves the page and taps again there waits for the same call', async () => {
  const { pay } = await start()
  expect(await Promise.all([pay('6222', 'lost'), pay('6222', 'lost')])).toEqual(['sent', 'sent'])
  expect(paid.length).toBe(1)
})

test('it is remembered when its member signs out, and tells nobody anything', async () => {
  const { pay, signOut } = await start()
  await pay('6222', 'left')
  signOut()
  expect(JSON.stringify(localStorage)).not.toContain('6222')
  expect(await (await start()).pay('6222', 'answered')).toBe('sent')
  expect(paid.length).toBe(1)
})

test('what two alike are two of goes out without a note only if the learner agrees', async () => {
  const { pay } = await start()
  // With a full storage the note can't be kept, and for payments that alone is reason to ask.
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  expect(await pay('6222', 'answered', { each: true, agrees: false })).toBe('')
  expect(paid.length).toBe(0)
  expect(await pay('6222', 'answered', { each: true, agrees: true })).toBe('sent')
  setItem.mockRestore()
})
