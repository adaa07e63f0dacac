/*
 * Drives the learner and session stores together through sign-ins, sign-outs and a restart.
 * Storage is emptied and Pinia renewed before each test, since kept fields would otherwise carry
 * over.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { installPages } from '@/runtime'
import { pickIntention } from '@/services/school/picked-intentions'
import type { Id } from '@/utils/ids'
import { useLearner } from './learner'
import { useSession } from './session'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  installPages([])
})

test('another member starts with their own intentions; what a guest has picked becomes theirs', () => {
  const learner = useLearner()
  const session = useSession()
  const picked = (): Id[] => learner.favorMajors.map(({ value }) => value)
  pickIntention({ value: 12, label: '专业12' })
  session.setUserInfo({ userId: 1 })
  expect(picked()).toEqual([12])
  session.clearUserInfo()
  session.setUserInfo({ userId: 1 })
  expect(picked()).toEqual([12])
  session.clearUserInfo()
  pickIntention({ value: 13, label: '专业13' })
  expect(picked()).toEqual([13, 12])
  session.setUserInfo({ userId: 2 })
  // 12 has carried member 1's id since the first sign-in, so `followMember` filters it out; 13 had
  // no owner and takes member 2's, so member 3 gets neither.
  expect(picked()).toEqual([13])
  session.clearUserInfo()
  session.setUserInfo({ userId: 3 })
  expect(picked()).toEqual([])
})

test('nothing of another member stays, but the same member’s record is completed', () => {
  const session = useSession()
  session.setUserInfo({ userId: 1, phonenumber: '13900000000', nickname: '林' })
  // The id is now a string, yet counts as the same member, so the phone number survives.
  session.setUserInfo({ userId: '1', nickname: '林小满' })
  expect(session.userInfo).toMatchObject({ phonenumber: '13900000000', nickname: '林小满', isBind: true })
  session.setUserInfo({ userId: 2 })
  expect(session.userInfo).toEqual({ userId: 2, uid: 2, isBind: false })
})

test('an empty list of shortcuts stays empty at a restart', () => {
  useLearner().setIconList([])
  // A new Pinia builds the store again from storage, where [] is truthy and so outlives
  // `readKept`.
  setActivePinia(createPinia())
  expect(useLearner().iconList).toEqual([])
})
