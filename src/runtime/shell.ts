import { shallowReactive } from 'vue'

/** What the phone itself shows over the app. */
export const shell = shallowReactive({ settings: false, quit: false })

export function openPhoneSettings(): void {
  shell.settings = true
}

/** A browser doesn't let a page close itself, so the phone shows that the app has ended. */
export function quitApp(): void {
  shell.quit = true
}
