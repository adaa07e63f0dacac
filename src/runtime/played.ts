import { shallowRef } from 'vue'
import { onNetworkChange } from './device'
import { httpRequest, isFromGateway } from './http'

/** Nobody waits longer for it, in ms. */
const PATIENCE = 5000

const isThere = shallowRef(true)
let asked: Promise<void> | undefined

/**
 * A browser has no plugins, no wallets, no App Store and no televisions. The demo school plays them, at addresses below `/demo`; on
 * any other server the phone does without.
 */
export const isPlayed = (): boolean => isThere.value

/** Done when that is known, as far as it can be; undefined after that. */
export const untilPlayedIsKnown = (): Promise<void> | undefined => asked

async function ask(): Promise<boolean> {
  const { status, body } = await httpRequest<{ plays?: boolean } | null>({ url: '/demo/phone', timeout: PATIENCE })
  if (isFromGateway(status)) return false
  isThere.value = status === 200 && body?.plays === true
  return true
}

/** At the start of the app, and until there is an answer whenever the network returns. */
export function findWhatIsPlayed(): void {
  const look = (): void => {
    asked = ask()
      .then(
        (isKnown) => void (isKnown && stop()),
        () => undefined,
      )
      .finally(() => (asked = undefined))
  }
  const stop = onNetworkChange((type) => type !== 'none' && look())
  look()
}
