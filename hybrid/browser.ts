const agent = navigator.userAgent

export const isInWechat = /MicroMessenger/i.test(agent)

/** A Mac counts too. */
export const isApple = /iphone|mac|ipod|ipad|ios/i.test(agent)

/** Leads out of the page to an app or its package: inside the app's web view into a window of its own, or the app would start within itself. */
export function leaveTo(address: string): void {
  if (parent === window) return void location.assign(address)
  const opened = open(address)
  if (opened) opened.opener = null
  else alert('浏览器拦截了新窗口，请允许后重试')
}
