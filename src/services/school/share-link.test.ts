/*
 * Checks how share links are built and how a page reads back what it was opened with. Reading
 * takes nothing but the query, while building also takes the member and the school from Pinia
 * stores. The tests that build therefore activate a fresh Pinia first, so that no school or member
 * set in one reaches the other.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { browserAddress } from '@/runtime'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { courseLink, readShared, siteAddress } from './share-link'

test.each([
  ['a shared link', { id: '2001', spread: '7' }, { id: '2001', spread: '7' }],
  ['a scanned code', { scene: 'id=2001&spread=10001' }, { id: '2001', spread: '10001' }],
  ['a scanned page that somebody else has shared on', { scene: 'id=2001&spread=10001', spread: '7' }, { id: '2001', spread: '7' }],
])('%s names the product and who has brought the learner', (_, query, shared) => {
  expect(readShared(query)).toMatchObject(shared)
})

test('the link of a course names the class that shows, and not the points task of who shares it', () => {
  setActivePinia(createPinia())
  useSession().setUserInfo({ userId: 7 })
  useSchool().setOrgDeptId('1184')
  // The id 13 replaces 12 in its place, taskId 5 drops out and spread 3 gives way to the session's
  // 7.
  const link = courseLink('/packages/course/views/courseInfo/courseInfo?id=12&goodsId=34&taskId=5&spread=3', 13)
  expect(link).toMatch(/courseInfo\?id=13&goodsId=34&spread=7&orgDeptId=1184$/)
})

test('without a web site of the school a link opens where the app does', () => {
  setActivePinia(createPinia())
  expect(siteAddress('/views/me/me', 'https')).toBe(browserAddress('/views/me/me'))
  useSchool().setOrgInfo({ school_domain_name: 'school.example' })
  expect(siteAddress('/views/me/me', 'https')).toBe('https://school.example/mobile/views/me/me')
})
