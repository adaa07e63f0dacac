import { navigation, storage, type Page } from '@/runtime'

/** Where the page that sent the learner to the login is kept. */
export const BACK_URL = 'login_back_url'

const LOGIN = '/packages/shop/pages/users/login/index'

/**
 * Sends the learner to the login page and remembers where they came from. One login page at a time, whoever asks for it:
 * a late refusal never lays an empty one over the one being filled in. Returns whether it opened.
 */
export const toLogin = (): Promise<boolean> => toLoginFrom(navigation)

/** The same for a page that may be closing: then nothing opens. */
export async function toLoginFrom({ open }: Pick<Page, 'open'>): Promise<boolean> {
  if (navigation.pages().some(({ path }) => path === LOGIN)) return false
  storage.set(BACK_URL, navigation.top()?.full ?? '')
  return open(LOGIN)
}
