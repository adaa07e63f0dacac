/*
 * Listens for scripts and stylesheets that fail to load and covers the page with a notice, whose
 * button reloads once the address answers.
 */
import { isReachable } from './reachable'

/** Stands in each page itself: when a script or style of it doesn't arrive, who else could say so? */
function offerReload(): void {
  const notice = document.createElement('div')
  notice.id = 'missing-files'
  notice.setAttribute('role', 'alert')
  // Styled inline, since a stylesheet may be the very thing that is missing.
  notice.style.cssText =
    'position:fixed;inset:0;z-index:9;margin:auto;width:280px;height:fit-content;padding:24px 0;border-radius:12px;' +
    'background:#fff;color:#333;font-size:16px;text-align:center;box-shadow:0 2px 16px #0003'
  const text = document.createElement('p')
  text.textContent = '页面没有加载出来，请检查网络'
  const again = document.createElement('button')
  again.textContent = '重试'
  again.style.cssText = 'min-width:120px;min-height:44px;margin-top:16px;border:1px solid #999;border-radius:22px;font-size:16px;text-align:center'
  again.onclick = async () => {
    again.disabled = true
    if (await isReachable(location.href)) return location.reload()
    text.textContent = '网络异常请重试！'
    again.disabled = false
  }
  notice.append(text, again)
  // Goes on the root element, as there may be no body yet.
  document.documentElement.append(notice)
}

const isNeeded = (target: EventTarget | null): boolean =>
  target instanceof HTMLScriptElement || (target instanceof HTMLLinkElement && target.rel === 'stylesheet')

// Load errors of elements don't bubble, so the listener has to capture; the id keeps a second
// failure from adding another notice.
addEventListener('error', ({ target }) => isNeeded(target) && !document.getElementById('missing-files') && offerReload(), true)
