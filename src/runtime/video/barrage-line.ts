import { httpRequest } from '../http'

/** A viewer's comment on a film. */
export interface BarrageItem {
  content: string
  /** Its colour, such as "0xffffff". */
  fc: string
  /** Its place in the film, in ms. */
  pt: number
  /** The learner's own, which has just gone out. */
  self?: boolean
}

interface Listener {
  accept(comments: BarrageItem[]): void
  sent(isAccepted: boolean): void
}

/** In ms. Who has written a comment waits to hear of it, on a slow line for twelve seconds. */
const TIMEOUT = 15_000
/** Nobody waits for those of others. */
const AGAIN_MS = 10_000

/** The comments on the films of the video cloud: they come anew, with what others have written meanwhile, wherever a film goes on. */
export function createBarrageLine(cloud: string, { accept, sent }: Listener) {
  let film = ''
  let isKnown = false
  let latest = 0
  /** Perhaps it has arrived all the same: sent again, it is known by this id. */
  let unheard: { id: string; content: string } | undefined

  const ask = (options: { method?: string; data?: Record<string, unknown> }) =>
    httpRequest<{ data?: BarrageItem[] } | null>({ url: `${cloud}/${film}/barrage`, timeout: TIMEOUT, ...options })

  /** The film has jumped: what is on its way for its former place comes too late. */
  function askAnew(): void {
    isKnown = false
    latest++
  }

  return {
    setVideo(id: string): void {
      film = id
      askAnew()
    },

    askAnew,

    /** Where the film is. */
    async reach(second: number): Promise<void> {
      if (isKnown || !film) return
      isKnown = true
      const own = ++latest
      const answer = await ask({}).catch(() => undefined)
      if (own !== latest) return
      const comments = answer?.status === 200 && answer.body?.data
      if (Array.isArray(comments)) accept(comments.filter((item) => item?.pt >= second * 1000))
      else setTimeout(() => own === latest && askAnew(), AGAIN_MS)
    },

    async send(item: BarrageItem): Promise<void> {
      const { content } = item
      if (unheard?.content !== content) unheard = { id: String(Math.random()), content }
      const answer = await ask({ method: 'POST', data: { ...item, id: unheard.id } }).catch(() => undefined)
      const isAccepted = answer?.status === 200
      if (isAccepted) unheard = undefined
      sent(isAccepted)
    },
  }
}
