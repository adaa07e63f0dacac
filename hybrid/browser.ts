import { isWebAddress } from '@/utils/web-address'

const agent = navigator.userAgent

export const isInWechat = /MicroMessenger/i.test(agent)

/** A Mac counts too. */
export const isApple = /iphone|mac|ipod|ipad|ios/i.test(agent)

/** With its parts, and in full where it is one of ours. */
export const linkTo = (address: string): HTMLAnchorElement => Object.assign(document.createElement('a'), { href: address })

/** Leads out of the page to an app or its package: inside the app's web view into a window of its own, or the app would start within itself. */
export function leaveTo(address: string): void {
  const { href } = linkTo(address)
  if (!isWebAddress(href)) return alert('未找到安装包！')
  if (parent === window) return void location.assign(href)
  const opened = open(href)
  if (opened) opened.opener = null
  else alert('浏览器拦截了新窗口，请允许后重试')
}
