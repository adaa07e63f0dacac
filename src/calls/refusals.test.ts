/*
 * Sends rejections through the window as if no caller had caught them, and checks who hears: a
 * loud refusal or a plain text reaches the toast, a quiet refusal nobody, and an Error the log
 * alone.
 */
import { expect, test, vi } from 'vitest'
import { log, messages, onUnheard } from '@/runtime'
import { refuse, tellUnheard } from './refusals'

onUnheard(tellUnheard)

test.each([
  ['a refusal', refuse('refused', '余额不足'), { text: '余额不足' }, 0],
  ['a text of the app’s own', '请输入姓名', { text: '请输入姓名' }, 0],
  ['a lapsed login, whose page has opened', refuse('login', '请重新登录'), null, 0],
  ['a fault of ours', new TypeError('broken'), null, 1],
])('what nobody has dealt with is told, unless it says nothing to the learner: %s', (_, reason, toast, logged) => {
  messages.toast = null
  const error = vi.spyOn(log, 'error').mockReset()
  dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason }))
  expect(messages).toMatchObject({ toast })
  expect(error).toHaveBeenCalledTimes(logged)
})
