/*
 * Runs the loading of a school against a faked `fetch` and fake timers, to tell a service in
 * trouble from a school that is gone. Trouble is waited out, while a repeated refusal moves the
 * app to another school and signs the member out.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { getOrgInfo } from './school'

const own = { orgDeptId: 900, orgConfig: {} }

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

test.each<[string, () => Response, number]>([
  ['busy', () => Response.json({ code: 500, msg: '系统繁忙，请稍后再试' }), 900],
  ['busy, without words', () => Response.json({ code: 500, msg: null }), 900],
  ['silent', () => Response.error(), 900],
  ['gone, in words', () => Response.json({ code: 500, msg: '机构不存在' }), 1184],
  ['gone, by its code', () => Response.json({ code: 404 }), 1184],
])('a school that is %s for a while', async (_, answer, served) => {
  // The fake clock drives `Date.now` too. With pauses of 1, 3, 10 and 30 s the tries fall at about
  // 0, 1, 4, 14 and 44 s, so only the fifth meets the recovered service.
  const began = Date.now()
  vi.stubGlobal('fetch', async (url: string) => {
    if (!url.includes('orgDeptId=900')) return Response.json({ code: 200, data: { ...own, orgDeptId: 1184 } })
    return Date.now() - began < 20_000 ? answer() : Response.json({ code: 200, data: own })
  })
  const school = useSchool()
  school.setOrgDeptId(900)
  school.setLockOrgId(900)
  useSession().setUserInfo({ userId: 1, orgDeptId: 900 })
  void getOrgInfo()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([school.served, school.lockOrgId, school.isLoaded, useSession().isLogin]).toEqual([served, served, true, served === 900])
})
