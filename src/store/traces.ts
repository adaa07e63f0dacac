import { storage, tabStorage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { SPREAD } from './global-data'

/** What members have typed, chosen and signed tells of them. It goes when they sign out. */

/** What they have half written begins so. */
export const DRAFTS = 'draft:'

/** The same of answers to questions, which lie on the phone for all tabs. */
export const ANSWER_DRAFTS = 'drafts:'

/** What a link has brought and isn't settled yet; a reload doesn't lose it. */
export const LINK = 'link'

/** When somebody has last done so, in ms; each tab keeps the one that it has followed. */
const SIGNED_OUT = 'signedOut'

/** Where a page leaves what a member has told of their education and their work. */
const TOLD = 'result'

/** What a link has brought to this tab isn't theirs. */
const clearTab = (stays: (key: string) => boolean = () => false): void => tabStorage.clear((key) => key === LINK || key === SPREAD || stays(key))

const noteSignOut = (): void => tabStorage.set(SIGNED_OUT, String(storage.get(SIGNED_OUT)))

/** Somebody may have signed out in another tab since this one was last open. */
export function followSignOut(): void {
  if (tabStorage.get(SIGNED_OUT) === String(storage.get(SIGNED_OUT))) return
  clearTab()
  noteSignOut()
}

export function forgetSignedOut(memberId: Id): void {
  const isTheirs = (key: string): boolean => sameId((storage.get<{ memberId: Id }>(key) || undefined)?.memberId, memberId)
  for (const key of [TOLD, ...storage.keys(ANSWER_DRAFTS).filter(isTheirs)]) storage.remove(key)
  storage.set(SIGNED_OUT, Date.now())
  clearTab()
  noteSignOut()
}

/** Their login had only lapsed before somebody else came: they find their drafts again. */
export function forgetLapsed(): void {
  storage.remove(TOLD)
  clearTab((key) => key === SIGNED_OUT || key.startsWith(DRAFTS))
}
