/*
 * Walks `reStudyText` through every review status: unknown ones fall back to whether another
 * application is allowed, and a granted one needs `isReSign` 0 to hide the button.
 */
import { expect, it } from 'vitest'
import { reStudyText } from './re-study'

it.each([
  [1, 0, '审核中'],
  [2, 0, '审核失败'],
  [2, 1, '审核失败'],
  [3, 1, '审核成功'],
  [3, 0, ''],
  [null, 1, '申请重学'],
  [0, 1, '申请重学'],
  [undefined, 0, ''],
])('an application in the state %s, where another one is allowed: %s', (status, isReSign, text) => {
  expect(reStudyText({ agreement: { status }, isReSign } as unknown as Parameters<typeof reStudyText>[0])).toBe(text)
})
