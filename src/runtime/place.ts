import { log } from './log'
import { phone } from './phone'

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
