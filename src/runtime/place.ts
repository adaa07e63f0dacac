import { log } from './log'
import { phone } from './phone'
import { standIn, standInText } from './stand-in'

/** In WGS-84 coordinates. */
export interface Position {
  latitude: number
  longitude: number
}

const OPTIONS: PositionOptions = { timeout: 10_000, maximumAge: 300_000 }

function preset(outcome: string): Position | null {
  const [latitude = NaN, longitude = NaN] = outcome.split(',').map(Number)
  return Number.isFinite(latitude + longitude) ? { latitude, longitude } : null
}

/**
 * Where the phone is; null when it can't tell or may not. The browser asks the person by itself. `phone.outcomes.place`
 * says it beforehand: "28.2,112.9", or "refused".
 */
export function position(): Promise<Position | null> {
  const { place } = phone.outcomes
  if (place !== undefined) return Promise.resolve(preset(place))
  return new Promise((resolve) => {
    if (!navigator.geolocation) return resolve(null)
    const failed = ({ message }: GeolocationPositionError): void => {
      log.info('place', message)
      resolve(null)
    }
    navigator.geolocation.getCurrentPosition(({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }), failed, OPTIONS)
  })
}

/** Lets the person look for a place on the phone's map. Returns its address; empty when they think better of it. */
export const choosePlace = (): Promise<string> => standInText('choosePlace', { title: '选择位置', field: '地址' })

interface MapPoint extends Position {
  name: string
  address: string
}

/** The phone's map at a point, until the person closes it. */
export async function openMap({ name, address, latitude, longitude }: MapPoint): Promise<void> {
  await standIn('map', { title: name, content: `${address}\n${latitude}, ${longitude}`, answers: { closed: '关闭地图' } })
}
