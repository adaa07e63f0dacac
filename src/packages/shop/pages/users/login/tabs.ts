/** What the login card shows; the page's address can name one by its number. */
export const Tab = { password: 0, code: 1, recovery: 2, newPassword: 3 } as const

export type TabNumber = (typeof Tab)[keyof typeof Tab]
