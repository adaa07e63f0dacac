/*
 * Plays a member's evening and the next morning at the points centre, with a faked clock and a
 * stubbed fetch, to check when the sign-in task is reported. `useDailySignIn` tells
 * `usePointsTasks` whether today is signed, and what gets reported collects in `shop.reports`, one
 * day text for each call. The night passes once with the timers running and once with the page
 * hidden.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { OpenedPage } from '@/runtime/pages/opened-page'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { schoolTime } from '@/utils/dates'
import { formatDate } from '@/utils/format-date'
import { POINTS_CENTRE, usePointsTasks } from './points-tasks'
import { useDailySignIn } from './sign-in'

afterEach(() => void vi.useRealTimers())

/** A member's points centre. The shop tells later whether they have signed in than which tasks are done. */
function openCentre() {
  vi.useFakeTimers({ now: schoolTime('2027-01-01 20:00') })
  const shop = { signed: '', reports: [] as string[] }
  const today = (): string => formatDate(new Date(), 'YYYY-MM-DD')
  const answers: Record<string, () => unknown> = {
    integralTask: () => ({ novice: [], daily: [{ id: 12, pageUrl: POINTS_CENTRE, isFinish: shop.reports.includes(today()) }] }),
    postSignUser: () => ({ isDaySign: shop.signed === today(), signNum: 1 }),
    getSignConfig: () => [{ title: '第1天', integral: 5 }],
    setSignIntegral: () => ((shop.signed = today()), { integral: 5 }),
    integralSave: () => void shop.reports.push(today()),
    user: () => ({ userId: 7 }),
  }
  vi.stubGlobal('fetch', async (url: string) => {
    const call = new URL(url, 'http://shop').pathname.split('/').at(-1)!
    const data = answers[call]?.()
    // The data is worked out before this wait, so it tells how things stood when it was asked for.
    // Meanwhile the task lists can already be those of the new day while the page still holds
    // yesterday's sign-in.
    if (call === 'postSignUser') await new Promise((resolve) => setTimeout(resolve, 500))
    return Response.json({ code: 200, data })
  })
  return { shop, ...openPage(() => {
    useSession().setUserInfo({ userId: 7 })
    const sign = useDailySignIn()
    return { sign, tasks: usePointsTasks({ hasSigned: () => sign.isDaySign }) }
  }) }
}

test.each([
  ['stays open', () => vi.advanceTimersByTimeAsync(12 * 3600_000)],
  ['sleeps with the phone', (page: OpenedPage) => {
    page.hide()
    // Setting the clock fires no timers, unlike the advance in the case above.
    vi.setSystemTime(schoolTime('2027-01-02 08:00'))
    page.show()
  }],
])('the sign-in task is reported on each day that is signed, and on no other: the page %s', async (_, passNight) => {
  const { page, result, shop } = openCentre()
  await vi.advanceTimersByTimeAsync(2000)
  void result.sign.signIn()
  await vi.advanceTimersByTimeAsync(2000)
  expect(shop.reports).toHaveLength(1)

  await passNight(page)
  await vi.advanceTimersByTimeAsync(2000)
  // A second report here would mean that yesterday's sign-in was taken for today's, as the new
  // day's list has `isFinish` false.
  expect(shop.reports).toHaveLength(1)
  void result.sign.signIn()
  await vi.advanceTimersByTimeAsync(2000)
  expect(shop.reports).toHaveLength(2)
  page.close()
})
