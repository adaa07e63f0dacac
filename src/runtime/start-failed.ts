/** With the release that the phone has kept, if there is one. */
function startAgain(): void {
  const keeper = navigator.serviceWorker?.controller
  if (keeper) keeper.postMessage('')
  else location.reload()
}

/** Until the app itself is here, nobody else can say that it couldn't be fetched. */
export function watchStart(): void {
  const tell = ({ target }: Event): void => {
    if ((target as Element).localName !== 'script') return
    const app = document.getElementById('app')!
    app.innerHTML = '<div class="page-failed" role="alert"><p>页面没有加载出来，请检查网络</p><button>重试</button></div>'
    app.querySelector('button')!.onclick = startAgain
  }
  addEventListener('error', tell, true)
}
