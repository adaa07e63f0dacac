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
