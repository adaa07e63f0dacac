/** Calls each time the app leaves the screen, be it that it is closed: a phone says no more than that. */
export const whenHidden = (listener: () => void): void => document.addEventListener('visibilitychange', () => void (document.hidden && listener()))
