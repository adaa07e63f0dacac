import { decodeQuery, encodeQuery, toAddress, type Query } from './pages/address'
import { BASE, navigation } from './pages/navigation'
import { phone } from './phone'
import { findWhatIsPlayed } from './played'

/** In ms. A server that needs longer for a mere sign of life brings no app. */
const PATIENCE = 5000

export interface AppHooks {
  /** Once for each run, with the query of its first address. */
  launch(query: Query): void
  /** At start and at each return to the foreground (then with an empty query), always before any page's show. */
  show(query: Query): void
}

let hooks: AppHooks

export function startApp(app: AppHooks): void {
  hooks = app
  findWhatIsPlayed()
  const query = decodeQuery(location.search)
  app.launch(query)
  app.show(query)
  document.addEventListener('visibilitychange', () => (document.hidden ? leaveForeground() : returnToForeground()))
}

export function leaveForeground(): void {
  navigation.top()?.hide()
}

export function returnToForeground(): void {
  hooks.show({})
  navigation.top()?.show()
}

/** Takes parameters out of the address in front, so that they aren't shared, bookmarked or applied again. */
export function forgetLaunchQuery(names: string[]): void {
  const query = decodeQuery(location.search)
  const kept = Object.fromEntries(Object.entries(query).filter(([name]) => !names.includes(name)))
  const text = encodeQuery(kept)
  history.replaceState(history.state, '', location.pathname + (text && `?${text}`))
  const page = navigation.top()
  if (page) page.full = toAddress(page.path, kept).full
}

/** Whether the app could start again now: without an answer the browser's error page would be all that is left. */
export async function isAppThere(): Promise<boolean> {
  if (phone.network === 'none') return false
  const answer = await fetch(BASE, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) }).catch(() => null)
  return Boolean(answer?.ok)
}

/** The app starts again on the page in front. */
export const reloadApp = (): void => location.reload()

/** The app starts again at its base address. Without a network it stays as it is, and this returns false. */
export async function restartApp(): Promise<boolean> {
  if (!(await isAppThere())) return false
  await navigation.rewind()
  location.replace(BASE)
  return true
}
