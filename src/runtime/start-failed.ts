/** With the release that the phone has kept, if there is one. */
function startAgain(): void {
  const keeper = navigator.serviceWorker?.controller
  if (keeper) keeper.postMessage('')
  else location.reload()
}

/** In ms: from then on the release that the phone has kept starts sooner than the one that is on its way. */
const PATIENCE = 4000

/** Not where the app's files are here already, and only the phone is slow. */
async function overtake(): Promise<void> {
  if (!navigator.serviceWorker?.controller) return
  const isHere = await caches.match(document.querySelector<HTMLScriptElement>('script[type=module]')!.src)
  if (!isHere && document.querySelector('#app > .spinner')) startAgain()
}

/** Until the app itself is here, nobody else can say that it couldn't be fetched, or takes long. */
export function watchStart(): void {
  setTimeout(overtake, PATIENCE)
  const tell = ({ target }: Event): void => {
    if ((target as Element).localName !== 'script') return
    const app = document.getElementById('app')!
    app.innerHTML = '<div class="page-failed" role="alert"><p>页面没有加载出来，请检查网络</p><button>重试</button></div>'
    app.querySelector('button')!.onclick = startAgain
  }
  addEventListener('error', tell, true)
}
