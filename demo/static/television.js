/** The television at /demo/tv. It does what the server says that its phone wants. */
const form = document.querySelector('form')
const screen = document.getElementById('screen')
const video = document.querySelector('video')
const words = screen.querySelector('p')

const AGAIN_MS = 1000

async function ask(path, data) {
  const options = { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(data) }
  const response = await fetch(`/demo/tv/${path}`, options)
  return { status: response.status, data: (await response.json()).data }
}

const switchOn = async () => (await ask('on', Object.fromEntries(new FormData(form)))).data

/** Only this television knows it. */
let key
let playing
let jumps = 0

function clear() {
  video.removeAttribute('src')
  video.load()
  words.textContent = `${form.elements.name.value}，等待投屏`
}

async function begin({ id: cast, address }) {
  playing = cast
  jumps = 0
  words.textContent = ''
  video.src = address
  const plays = await video.play().then(
    () => true,
    () => false,
  )
  // The phone waits to hear of it.
  await ask(`${key}/tried`, { cast, plays })
}

function obey({ cast, volume }) {
  video.volume = volume / 100
  if (!cast) {
    if (playing) clear()
    playing = undefined
    return
  }
  const isNew = cast.id !== playing
  if (isNew) begin(cast).catch(() => undefined)
  if (cast.jumps !== jumps) {
    jumps = cast.jumps
    video.currentTime = cast.second
  }
  if (cast.isPaused) video.pause()
  else if (!isNew && video.paused && !video.ended) video.play().catch(() => undefined)
}

/** What the phones hear of the film. */
const told = () => ({ second: video.currentTime, isPaused: video.paused && !video.ended })

async function follow() {
  let version = 0
  while (key) {
    try {
      const { status, data } = await ask(`${key}/news`, { version, ...told() })
      // The server has been started anew.
      if (status === 404) key = await switchOn()
      else {
        version = data.version
        obey(data)
      }
    } catch {
      await new Promise((resolve) => setTimeout(resolve, AGAIN_MS))
    }
  }
}

// A browser plays sound only after a click.
form.addEventListener('submit', async (event) => {
  event.preventDefault()
  key = await switchOn()
  form.hidden = true
  screen.hidden = false
  clear()
  void follow()
})

addEventListener('pagehide', () => key && navigator.sendBeacon(`/demo/tv/${key}/off`))
// Back from the browser's store of closed pages.
addEventListener('pageshow', ({ persisted }) => persisted && location.reload())
