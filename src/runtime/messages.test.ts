/*
 * Checks that hiding a notice goes by which one is up, not by whether any is.
 */
import { expect, test } from 'vitest'
import { messages, notice } from './messages'

test('work that ends late hides its own notice, and none that another page has shown meanwhile', async () => {
  let end = (): void => undefined
  const work = notice.during(new Promise<void>((resolve) => (end = resolve)), '正在加载中')
  notice.hide()
  const hide = notice.show('图片上传中')
  // The loading notice is already gone, so its hider finds another object and leaves it.
  end()
  await work
  expect(messages.notice?.text).toBe('图片上传中')
  hide()
  expect(messages.notice).toBe(null)
})
