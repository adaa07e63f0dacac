import { modal } from './messages'

/** Hands a file to the phone's own viewer. A browser shows it in a tab of its own, or keeps what it can't show. */
export async function openDocument(file: Blob): Promise<void> {
  const href = URL.createObjectURL(file)
  // A browser opens a tab only soon after a tap: a file that came slowly needs another one.
  if (!open(href) && (await modal({ content: '文件已下载', confirmText: '打开' }))) open(href)
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
