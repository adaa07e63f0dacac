/** Hands a file to the phone's own viewer. A browser shows it in a tab of its own, or keeps what it can't show. */
export function openDocument(file: Blob): void {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, target: '_blank' }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
