/*
 * Opens and closes pages around keptDraft and keptForm to check who finds a stored text again, and
 * what a page that has been left may still change. Drafts lie in the tab's storage by name and
 * member, so a second opening reads what the first one wrote.
 */
import { expect, test } from 'vitest'
import { useSession } from '@/store/session'
import { openPage } from '@/testing'
import { keptDraft, keptForm } from './kept-draft'

test('a draft waits for its member; a guest’s becomes theirs who signs in, and nobody else’s', () => {
  const { result: text } = openPage(() => keptDraft('note').text)
  const signIn = (userId: number): void => useSession().setUserInfo({ userId })
  text.value = 'written as a guest'
  signIn(7)
  // Reading as member 7 moves the guest's text to that member's key and empties the guest's, so
  // member 8 finds none.
  expect(text.value).toBe('written as a guest')
  signIn(8)
  expect(text.value).toBe('')
  text.value = 'somebody else’s'
  signIn(7)
  expect(text.value).toBe('written as a guest')
  // Signing out leaves nothing of theirs.
  useSession().clearUserInfo()
  expect(text.value).toBe('')
  signIn(7)
  expect(text.value).toBe('')
})

test('what arrives after a form was left is in it when it opens again, beside what has been written there since', () => {
  const opened = () => keptForm('review', { text: '', pictures: [] as string[] }).form
  const { page, result: left } = openPage(opened)
  left.text = 'good'
  page.close()
  const again = opened()
  again.text = 'very good'
  // The left form merges its change into what is stored now: `pictures` is replaced, the newer
  // text survives.
  left.pictures = [...left.pictures, '/a.png']
  expect(again).toEqual({ text: 'very good', pictures: ['/a.png'] })
})

test('what has been sent goes, also where its page opens again meanwhile, but not what is written there since', () => {
  const opened = () => keptDraft('feedback')
  for (const [since, stays] of [[undefined, ''], ['second', 'second']] as const) {
    for (const end of ['forget', 'clear'] as const) {
      const { page, result: sent } = openPage(opened)
      sent.text.value = 'first'
      page.close()
      const { text } = opened()
      expect(text.value).toBe('first')
      if (since) text.value = since
      // The closed draft remembers 'first' and empties the store only while it still reads that,
      // so 'second' stays.
      sent[end]()
      expect(text.value).toBe(stays)
    }
  }
})
