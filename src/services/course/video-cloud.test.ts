/*
 * Checks which account id a lesson gets, and after how long, depending on whose accounts are
 * known.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSchool } from '@/store/school'
import { accountIdOf } from './video-cloud'

const SCHOOL = 1184
/**
 * `platform` is never expected: with `isLeader` '0' the school's own id has to be picked.
 */
const last = { orgDeptId: SCHOOL, ccLeaderAppId: 'platform', ccOrgAppId: 'former' }

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})

test.each([
  ['is the school’s, once its settings are there', SCHOOL, last, 'own', 0],
  ['is until then that of the last run', '', last, 'former', 0],
  ['isn’t another school’s, and nobody waits for it without end', '', { ...last, orgDeptId: 7 }, '', 15],
])('the account of a lesson %s', async (_, accountsOf, lastAccounts, account, seconds) => {
  const school = useSchool()
  school.setOrgDeptId(SCHOOL)
  school.setAccountsOf(accountsOf)
  school.setLastAccounts(lastAccounts)
  if (school.areAccountsRead) school.setCCPlay({ ccOrgAppId: 'own' })
  const begun = Date.now()
  const found = accountIdOf({ isLeader: '0', serviceProvider: 3 }, new AbortController().signal)
  // The time is noted when the answer comes. Running all timers also runs out the 15-second
  // patience, so reading the clock afterwards would show 15000 even for an immediate answer.
  const answer = found.then((id) => [id, Date.now() - begun])
  await vi.runAllTimersAsync()
  expect(await answer).toEqual([account, seconds * 1000])
})
