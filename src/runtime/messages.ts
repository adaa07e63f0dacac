import { reactive } from 'vue'
import { coverPage } from './layers'

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  /** Without it the modal has one button. */
  showCancel?: boolean
  /** A cross closes it without an answer, as the back key does. */
  closable?: boolean
  confirmColor?: string
  /** Once that has ended there is nothing left to answer, and it closes by itself. */
  until?: Promise<unknown>
}

interface OpenModal extends ModalOptions {
  id: number
  answer: (confirmed?: boolean) => void
}

/** What `Messages.vue` draws: three layers that come and go each by itself. */
export const messages = reactive({
  toast: null as { text: string; success: boolean } | null,
  notice: null as { text: string; busy: boolean } | null,
  modals: [] as OpenModal[],
})

const TOAST_MS = 1800
let toastTimer: ReturnType<typeof setTimeout> | undefined
let lastModal = 0

/** A short text that goes by itself. A new one replaces the old; an empty one shows nothing. Done when it has run out. */
export function toast(text: string, icon: 'none' | 'success' = 'none', ms = TOAST_MS): Promise<void> {
  clearTimeout(toastTimer)
  messages.toast = text ? { text, success: icon === 'success' } : null
  return new Promise((resolve) => {
    const own = messages.toast
    setTimeout(resolve, ms)
    toastTimer = setTimeout(() => {
      if (messages.toast === own) messages.toast = null
    }, ms)
  })
}

/** Says that something is under way, until it is hidden or its page is left. */
export const notice = {
  /** Returns the way to hide this one: a late answer mustn't hide what another page has shown meanwhile. */
  show(text = '加载中', busy = false): () => void {
    messages.notice = { text, busy }
    const own = messages.notice
    return () => {
      if (messages.notice === own) notice.hide()
    }
  },
  hide: (): void => void (messages.notice = null),
  /**
   * Up for as long as the work lasts. The page takes no taps meanwhile, but every way out of it stays free: who leaves is still
   * to hear how the work has ended.
   */
  during<Result>(work: Promise<Result>, text?: string): Promise<Result> {
    return work.finally(notice.show(text, true))
  },
}

/** Asks the learner. Who closes it without an answer, as the back key does, has neither agreed nor refused: undefined. */
export function modal({ until, ...options }: ModalOptions): Promise<boolean | undefined> {
  return new Promise((resolve) => {
    const id = ++lastModal
    const answer = (confirmed?: boolean): void => {
      uncover()
      messages.modals = messages.modals.filter((open) => open.id !== id)
      resolve(confirmed)
    }
    const uncover = coverPage(() => answer())
    messages.modals.push({ confirmText: '确定', cancelText: '取消', showCancel: true, ...options, id, answer })
    void until?.finally(() => messages.modals.some((open) => open.id === id) && answer())
  })
}
