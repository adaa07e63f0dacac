import { tabStorage } from '@/runtime'
import { useScreen } from './screen'

/** Whose link has opened the app. */
export const SPREAD = 'spread'

/** The shop's themes nearest to the schools' own. */
const nearest: Record<string, string> = { red: 'theme1', orange: 'theme2', green: 'theme3', purple: 'theme6' }

/** What the shop's pages and the login hand to each other for the length of a run. */
export const globalData = {
  /** The promoter whose link opened the app. */
  spread: tabStorage.get(SPREAD) || '0',
  /** Every other school has the usual one. */
  get theme() {
    return nearest[useScreen().themeName] ?? 'theme4'
  },
}

/** Who reads the SMS for their login may come back to an app that has started again. */
export function setSpread(spread: string): void {
  globalData.spread = spread
  tabStorage.set(SPREAD, spread)
}
