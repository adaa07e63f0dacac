const TIME = 2000

let shown: HTMLElement | undefined

/** A short text over the whole page that goes by itself. A new one replaces the old. */
export function message(text: string): void {
  shown?.remove()
  const box = (shown = document.createElement('p'))
  box.className = 'message'
  box.setAttribute('role', 'status')
  box.textContent = text
  document.body.append(box)
  setTimeout(() => box.remove(), TIME)
}

/** For the page that `leadOn()` puts in the place of this one. */
export const messageNext = (text: string): void => sessionStorage.setItem('message', text)

export function showHandedOver(): void {
  const text = sessionStorage.getItem('message')
  if (text) message(text)
  sessionStorage.removeItem('message')
}
