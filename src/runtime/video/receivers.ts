import { networkType } from '../device'
import { httpRequest } from '../http'
import { phone } from '../phone'
import { isPlayed } from '../played'
import { standIn } from '../stand-in'

/** A television in the phone's Wi-Fi. Any window that shows the page /demo/tv plays one. */
export interface Receiver {
  id: string
  /** As Android calls it. */
  name: string
  /** The same, as an iPhone does. */
  friendlyName: string
}

/** What a television is told while it plays the phone's film. */
type Change = Record<string, never> | { second: number } | { isPaused: boolean } | { louder: boolean } | { isOver: true }

/** What a television does. One that has played the film to its end counts as playing. */
export interface Playing {
  second: number
  isPaused: boolean
}

/** Each resolves once the television has done so, with where it is then, and rejects when it is gone, or plays for another phone. */
export type Cast = (change: Change) => Promise<Playing>

const WIFI = '教室 Wi-Fi'

async function ask<Data>(path: string, data: Record<string, unknown>, method = 'POST'): Promise<Data> {
  const { status, body } = await httpRequest<{ data: Data }>({ url: `/demo/tv/${path}`, method, data, timeout: 15_000 })
  if (status !== 200) throw new Error(`television ${status}`)
  return body.data
}

/** Empty without one. */
export const wifiName = async (): Promise<string> => ((await networkType()) === 'wifi' ? phone.outcomes.wifi || WIFI : '')

export async function findReceivers(): Promise<Receiver[]> {
  if (!isPlayed() || !(await wifiName())) return []
  const found = await ask<{ id: string; name: string }[]>('found', { wifi: phone.outcomes.wifi ?? '' }, 'GET')
  return found.map((one) => ({ ...one, friendlyName: one.name }))
}

/**
 * Resolves once the television plays what lies at the address. Who closes the app stops it, since nothing steers it then; a
 * phone that ends the app by itself lets it play on. `onClose` is called as the app closes.
 */
export async function castTo({ id }: Receiver, address: string, onClose: () => void): Promise<Cast> {
  const cast = await ask<string>(`${id}/cast`, { address })
  const steer: Cast = (change) => ask<Playing>(`${id}/steer`, { cast, ...change })
  const stop = (): void => {
    void steer({ isOver: true }).catch(() => undefined)
    onClose()
  }
  addEventListener('pagehide', stop, { once: true })
  return steer
}

/** An iPhone's own choice of a screen. Returns whether the person has chosen one. */
export const chooseAirPlay = async (): Promise<boolean> =>
  (await standIn('airPlay', { title: 'AirPlay', content: '选择播放画面的设备', answers: { chosen: '卧室电视', cancelled: '取消' } })) === 'chosen'
