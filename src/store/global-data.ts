/** What the shop's pages and the login hand to each other for the length of a run. */
export const globalData = {
  /** The promoter whose link opened the app. */
  spread: '0',
  theme: 'theme4',
}
