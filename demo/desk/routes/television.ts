import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import { flag, number, text } from '../../fields'
import { ok, Refusal, remember, type Call, type Routes } from '../../topic'
import { webPage } from '../../web-page'

/** What a phone has sent to a television. */
interface Cast {
  id: string
  /** Without our own host: phone and television may have reached us by different names. */
  address: string
  /** Unknown until the television has tried. */
  plays?: boolean
  isPaused: boolean
  /** The last jump, and how many there have been. */
  second: number
  jumps: number
}

interface Television {
  /** By which phones name it. */
  id: string
  name: string
  wifi: string
  /** From 0 to 100. */
  volume: number
  /** Grows with whatever a phone changes. */
  version: number
  /** When it last asked for news, what it knew by then, and where its film was. */
  seen: number
  known: number
  playing: { second: number; isPaused: boolean }
  cast?: Cast
}

/** How long an answer waits for something new. */
const ASKS_MS = 10_000
const GONE_MS = 2 * ASKS_MS
const PLAYS_MS = 8_000
const OBEYS_MS = 3_000
const LOUDER = 10

/** By a key that only the television itself knows: what it is told leads to the film, and to whoever steers it. */
const televisions = remember('televisions', () => new Map<string, Television>())
const all = (call: Call): Television[] => Array.from(televisions(call).values())

/** Our own films. The television opens no other address. */
const FILMS = /^\/(static\/videos|demo\/video-cloud)\//

async function until(isSo: () => boolean, ms: number): Promise<void> {
  for (const end = Date.now() + ms; !isSo() && Date.now() < end;) await wait(50)
}

const isOn = ({ seen }: Television): boolean => Date.now() - seen < GONE_MS

const closed = (): Refusal => new Refusal(404, '电视已关闭', 404)

/** The one that a phone names. */
function find(call: Call): Television {
  const television = all(call).find((one) => one.id === call.params.id && isOn(one))
  if (!television) throw closed()
  return television
}

/** The one that asks. */
function own(call: Call): Television {
  const television = televisions(call).get(call.params.key!)
  if (!television) throw closed()
  return television
}

/** Another phone may have taken over since. */
function castOf(call: Call, television: Television): Cast {
  if (!television.cast || television.cast.id !== call.data.cast) throw new Refusal(409, '投屏已结束', 409)
  return television.cast
}

function filmAt({ origin, data }: Call): string {
  const address = text(data.address)
  const { pathname, search } = new URL(URL.canParse(address, origin) ? address : '', origin)
  if (!FILMS.test(pathname)) throw new Refusal(400, '电视不能播放这个视频', 400)
  return pathname + search
}

/** A television in any window, and what phones and it tell each other. */
export const routes: Routes = {
  'GET /demo/tv': () =>
    webPage(
      '电视',
      `<link rel="stylesheet" href="/static/television.css">
<form><p>打开电视后，同一个 Wi-Fi 里的手机能找到它。</p>
<label>名称 <input name="name" value="客厅电视" required maxlength="20"></label>
<label>Wi-Fi <input name="wifi" placeholder="手机默认的 Wi-Fi" maxlength="30"></label>
<button>打开电视</button></form>
<div id="screen" hidden><video playsinline></video><p role="status"></p></div>
<script src="/static/television.js"></script>`,
    ),

  'GET /demo/tv/found': (call) =>
    ok(
      all(call)
        .filter((one) => isOn(one) && text(call.data.wifi) === one.wifi)
        .map(({ id, name }) => ({ id, name })),
    ),

  'POST /demo/tv/on': (call) => {
    const key = randomUUID()
    const { name, wifi } = call.data
    const playing = { second: 0, isPaused: true }
    televisions(call).set(key, { id: randomUUID(), name: text(name), wifi: text(wifi), volume: 50, version: 0, seen: Date.now(), known: 0, playing })
    return ok(key)
  },

  'POST /demo/tv/:key/off': (call) => ok(televisions(call).delete(call.params.key!)),

  // The television asks again as soon as it has an answer, which waits until there is something new.
  'POST /demo/tv/:key/news': async (call) => {
    const television = own(call)
    const { version, second, isPaused } = call.data
    Object.assign(television, { seen: Date.now(), known: number(version), playing: { second: number(second), isPaused: flag(isPaused) } })
    await until(() => television.version !== number(version), ASKS_MS)
    return ok(television)
  },

  'POST /demo/tv/:key/tried': (call) => {
    castOf(call, own(call)).plays = flag(call.data.plays)
    return ok()
  },

  'POST /demo/tv/:id/cast': async (call) => {
    const address = filmAt(call)
    const television = find(call)
    const cast: Cast = { id: randomUUID(), address, isPaused: false, second: 0, jumps: 0 }
    television.cast = cast
    television.version++
    await until(() => cast.plays !== undefined || !all(call).includes(television), PLAYS_MS)
    if (cast.plays) return ok(cast.id)
    if (television.cast === cast) delete television.cast
    television.version++
    throw new Refusal(504, '电视没有播放', 504)
  },

  // The answer waits until the television has done so, and tells where it is then.
  'POST /demo/tv/:id/steer': async (call) => {
    const television = find(call)
    const cast = castOf(call, television)
    const { second, isPaused, louder, isOver } = call.data
    if (second !== undefined) Object.assign(cast, { second: number(second), jumps: cast.jumps + 1 })
    if (isPaused !== undefined) cast.isPaused = flag(isPaused)
    if (louder !== undefined) television.volume = Math.min(Math.max(television.volume + (flag(louder) ? LOUDER : -LOUDER), 0), 100)
    if (flag(isOver)) delete television.cast
    const version = ++television.version
    if (flag(isOver)) return ok()
    await until(() => television.known >= version, OBEYS_MS)
    if (television.known < version) throw new Refusal(504, '电视没有回应', 504)
    return ok(castOf(call, television) && television.playing)
  },
}
