import { navigation, storage } from '@/runtime'

/** Where the page that sent the learner to the login is kept. */
export const BACK_URL = 'login_back_url'

const LOGIN = '/packages/shop/pages/users/login/index'

/**
 * Sends the learner to the login page and remembers where they came from. One login page at a time, whoever asks for it:
 * a late refusal never lays an empty one over the one being filled in. Returns whether it opened.
 */
export async function toLogin(): Promise<boolean> {
  if (navigation.pages().some(({ path }) => path.endsWith('login/index'))) return false
  storage.set(BACK_URL, navigation.top()?.full ?? '')
  return navigation.open(LOGIN)
}
