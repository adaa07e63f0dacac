import { tabStorage } from '@/runtime'

const SPREAD = 'spread'

/** What a link has brought and isn't settled yet; a reload doesn't lose it. */
export const LINK = 'link'

/** What the shop's pages and the login hand to each other for the length of a run. */
export const globalData = {
  /** The promoter whose link opened the app. */
  spread: tabStorage.get(SPREAD) || '0',
  theme: 'theme4',
}

/** Who reads the SMS for their login may come back to an app that has started again. */
export function setSpread(spread: string): void {
  globalData.spread = spread
  tabStorage.set(SPREAD, spread)
}
