import { modal } from './messages'

/**
 * Any other kind a browser would show as raw text, or keep under a name that says nothing. What can hold scripts, such as
 * HTML and SVG, would run them as the app's own.
 */
const isShown = ({ type }: Blob): boolean => (type === 'application/pdf' ? navigator.pdfViewerEnabled : /^image\/(?!svg)/.test(type))

/** Hands a file to the phone's own viewer. A browser shows it in a tab of its own, or keeps it under its `name` where it can't. */
export async function openDocument(file: Blob, name: string): Promise<void> {
  const href = URL.createObjectURL(file)
  if (!isShown(file)) Object.assign(document.createElement('a'), { href, download: name }).click()
  // A browser opens a tab only soon after a tap: a file that came slowly needs another one.
  else if (!open(href) && (await modal({ content: '文件已下载', confirmText: '打开' }))) open(href)
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
