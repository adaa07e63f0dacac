import { onScopeDispose } from 'vue'
import { cache, navigation, storage } from '@/runtime'
import { BACK_URL, useScreen } from '@/store/screen'
import { Debounce } from '@/utils/time'

const REDIRECTING = 'login_auth_401'

/** Sends a signed-out learner to the login page and remembers where they came from. A burst of calls opens it once. */
export const toLogin = Debounce(() => {
  cache.set(BACK_URL, navigation.top()?.full ?? '')
  return useScreen().openLogin()
}, 800)

/** Lets the next refused call open the login page again. */
export const allowLoginRedirect = (): void => storage.set(REDIRECTING, 0)

/** A service has refused the session: a burst of refusals opens the login page once. */
export async function redirectToLogin(open: () => Promise<boolean | undefined>): Promise<void> {
  if (storage.get(REDIRECTING) === 1) return
  storage.set(REDIRECTING, 1)
  if (!(await open())) return allowLoginRedirect()
  // Who goes back before the page has loaded, or where it can't be fetched, gets it again at the next refusal.
  navigation.top()?.scope.run(() => onScopeDispose(allowLoginRedirect))
}
