import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { installPages, messages, storage } from '@/runtime'
import { useSession } from '@/store/session'
import { uploadIcon } from './upload-image'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
  messages.toast = null
  storage.set('token', 'old')
  storage.set('refresh_token', 'old')
})

test.each([
  ['is renewed', { access_token: 'new', refresh_token: 'new' }, 'https://pictures/1.png', undefined],
  ['has ended', { code: 500, msg: '登录已过期' }, undefined, '登录已过期，请重新登录'],
])('a picture whose sender’s login %s', async (_, renewal, address, told) => {
  vi.stubGlobal('fetch', async (url: string, { headers }: { headers: Record<string, string> }) => {
    if (url.includes('/auth/')) return Response.json(renewal)
    const isKnown = headers.Authorization === 'Bearer new'
    return isKnown ? Response.json({ code: '200', data: 'https://pictures/1.png' }) : Response.json({ code: '401', msg: '登录已过期，请重新登录' }, { status: 401 })
  })
  expect(await uploadIcon(new File(['picture'], '1.png'))).toBe(address)
  expect(messages.toast?.text).toBe(told)
})

test.each([
  ['without a code', { data: 'https://pictures/1.png' }, 'https://pictures/1.png', undefined],
  ['by the code 0', { code: 0, data: 'https://pictures/1.png' }, 'https://pictures/1.png', undefined],
  ['not at all, and why', { msg: '图片太大' }, undefined, '图片太大'],
  ['not at all', { code: 200 }, undefined, '图片上传失败'],
])('a picture is stored %s', async (_, answer, address, told) => {
  vi.stubGlobal('fetch', async () => Response.json(answer))
  expect(await uploadIcon(new File(['picture'], '1.png'))).toBe(address)
  expect(messages.toast?.text).toBe(told)
})

test('a picture whose sender has signed out meanwhile changes and says nothing', async () => {
  useSession().setUserInfo({ userId: 1 })
  vi.stubGlobal('fetch', async () => {
    useSession().clearUserInfo()
    return Response.json({ code: 200, data: 'https://pictures/1.png' })
  })
  expect(await uploadIcon(new File(['picture'], '1.png'))).toBeUndefined()
  expect(messages.toast).toBeNull()
})
